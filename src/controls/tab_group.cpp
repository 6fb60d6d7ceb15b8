#include "controls/tab_group.h"

#include "controls/static.h"
#include "controls/tab.h"
#include "core/base/rect.h"
#include "core/base/text.h"
#include "core/layout/layout.h"

#include <algorithm>
#include <utility>

ozu_TabGroup::ozu_TabGroup(i32* result, i32 id, const char* block)
    : ozu_SwitchGroup(result, id, block)
{
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

ozu_TabGroup::ozu_TabGroup(i32* result, i32 id, i32 x, i32 y, Alignment alignment, bool autoArrange)
    : ozu_SwitchGroup(result, id, x, y, 0, 0)
    , m_alignment(alignment)
    , m_autoArrange(autoArrange)
    , m_fitsSize(true)
{ }

i32 ozu_TabGroup::InitFromLdl(const char* name)
{
    static constexpr std::pair<const char*, Alignment> k_Words[]
        = { { "left", Alignment::Left }, { "right", Alignment::Right }, { "bottom", Alignment::Bottom } };

    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;
    for (const auto& [word, alignment] : k_Words) {
        if (block->IsWord("alignment", word))
            m_alignment = alignment;
    }
    m_autoArrange = block->GetBool("autoarrange", m_autoArrange);
    return result::k_Ok;
}

ozu_TabGroup::Alignment ozu_TabGroup::SetAlignment(Alignment alignment)
{
    const Alignment previous = std::exchange(m_alignment, alignment);
    Arrange();
    return previous;
}

i32 ozu_TabGroup::AddChild(ozu_Region* child)
{
    const i32 result = ozu_SwitchGroup::AddChild(child);
    if (result != result::k_Ok)
        return result;
    Arrange();
    if (!SyncChildren()) {
        auto* first = static_cast<ozu_Tab*>(m_children.GetHead());
        m_currentId = first->GetId();
        first->SetState(1);
    }
    return result;
}

void ozu_TabGroup::RemoveChild(i32 id)
{
    ozu_SwitchGroup::RemoveChild(id);
    Arrange();
}

// ---- places -----------------------------------------------------------------------------------------------------

// The tabs share nine tenths of the pages' side, and begin a twentieth from its end. All pages lie in one place; each
// is placed from its tab.
void ozu_TabGroup::Arrange()
{
    POINT tabSize, pageSize;
    for (ozu_Region* child : m_children) {
        tabSize = { std::max(tabSize.x, child->GetWidth()), std::max(tabSize.y, child->GetHeight()) };
        if (const ozu_Static* pane = static_cast<ozu_Tab*>(child)->GetPane())
            pageSize = { std::max(pageSize.x, pane->GetWidth()), std::max(pageSize.y, pane->GetHeight()) };
    }

    const bool inColumn = m_alignment == Alignment::Left || m_alignment == Alignment::Right;
    const i32 side = inColumn ? pageSize.y : pageSize.x;
    const i32 step = static_cast<i32>(0.9 * side / std::max(m_children.GetCount(), 1u) + 0.5);
    i32 along = static_cast<i32>(0.05 * side + 0.5);
    // Where the tabs stand across their row, and where the pages do.
    const i32 tabLine = m_alignment == Alignment::Right ? pageSize.x
        : m_alignment == Alignment::Bottom              ? pageSize.y
                                                        : 0;
    const i32 pageLine = m_alignment == Alignment::Left ? tabSize.x : m_alignment == Alignment::Top ? tabSize.y : 0;

    for (ozu_Region* child : m_children) {
        if (m_autoArrange) {
            child->Move(inColumn ? tabLine : along, inColumn ? along : tabLine);
            child->Resize(inColumn ? tabSize.x : step, inColumn ? step : tabSize.y);
        } else {
            along = inColumn ? child->GetY() : child->GetX();
        }
        if (ozu_Static* pane = static_cast<ozu_Tab*>(child)->GetPane()) {
            pane->Move(inColumn ? pageLine - tabLine : -along, inColumn ? -along : pageLine - tabLine);
            pane->Resize(pageSize.x, pageSize.y);
        }
        along += step;
    }
    if (m_fitsSize)
        FitSize();
}

void ozu_TabGroup::FitSize()
{
    POINT size;
    const auto include = [&](const RECT& rect) {
        size = { std::max(size.x, rect.right), std::max(size.y, rect.bottom) };
    };
    for (ozu_Region* child : m_children) {
        include(child->GetRect());
        if (const ozu_Static* pane = static_cast<ozu_Tab*>(child)->GetPane())
            include(ozu_Rect::Offset(pane->GetRect(), child->GetX(), child->GetY()));
    }
    Resize(size.x, size.y);
}
