/*
 * Builds a slider's labels once, in the constructor, from the value range and orientation that the
 * base has already read. The labels are children of the slider but owned by its smart pointers,
 * and they lie outside its own rectangle.
 */
#include "shell/controls/labeled_ranger.h"

#include "controls/static.h"
#include "core/layout/layout.h"
#include "ui/ui.h"

#include <utility>

LabeledRanger::LabeledRanger(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Ranger(result, id, block, std::move(callback), action)
{
    if (*result == result::k_Ok)
        *result = AddLabels(block);
}

LabeledRanger::~LabeledRanger() = default;

// Without a block of that name the label is an empty one of no size, so a layout may leave out
// labels.
std::unique_ptr<ozu_Static> LabeledRanger::MakeLabel(const std::string& block)
{
    i32 result = result::k_Ok;
    std::unique_ptr<ozu_Static> label(LdlBlockExists(block.c_str())
            ? Make<ozu_Static>(&result, ozu_UniqueId(), block.c_str())
            : Make<ozu_Static>(&result, ozu_UniqueId(), 0, 0, 0, 0, nullptr, 0));
    if (label != nullptr)
        AddChild(label.get());
    return label;
}

i32 LabeledRanger::AddLabels(const std::string& block)
{
    constexpr i32 k_MostLabels = 1000; // a range of the layout's making; nobody reads more
    const bool horizontal = GetOrientation() == Orientation::Horizontal;
    const POINT least = GetMinValue();
    const POINT most = GetMaxValue();
    // Both ends count: 0 to 4 gives 5 positions. The subtraction is done in 64 bits, as the
    // distance between two i32 values may not fit in 32.
    const i64 positions = (horizontal ? i64 { most.x } - least.x : i64 { most.y } - least.y) + 1;
    if (positions > k_MostLabels)
        return result::k_OutOfRange;

    m_pTitleStatic = MakeLabel(block + ".titlestatic");
    if (m_pTitleStatic == nullptr)
        return result::k_NoMemory;
    m_pTitleStatic->Move((GetWidth() - m_pTitleStatic->GetWidth()) / 2, -m_pTitleStatic->GetHeight());

    // Whole pixels between the labels, so that all gaps are the same.
    const i32 gap = positions > 1 ? GetWidth() / static_cast<i32>(positions - 1) : 0;
    // A width of 202 and 5 positions give a gap of 50: the labels are centred at 0, 50, 100, 150
    // and 200, and the 2 pixels left over stay at the right.
    for (i32 i = 0; i < positions; ++i) {
        auto label = MakeLabel(block + ".valuestatic" + std::to_string(i));
        if (label == nullptr)
            return result::k_NoMemory;
        const i32 middle = positions > 1 ? gap * i : GetWidth() / 2;
        label->Move(middle - label->GetWidth() / 2, GetHeight());
        m_valueStatics.push_back(std::move(label));
    }
    return result::k_Ok;
}
