/*
 * Builds a tip from its layout block and, if there is a block for it, a label that fills the
 * window.
 */
#include "ui/tip_window.h"

#include "core/layout/layout.h"
#include "ui/control.h"
#include "ui/registry.h"
#include "ui/ui.h"

ozu_TipWindow::ozu_TipWindow(i32* result, i32 id, const char* block)
    : ozu_Window(result, id, block, 0, k_TipLayer)
{
    if (*result == result::k_Ok)
        *result = InitFromLdl(block);
}

ozu_TipWindow::~ozu_TipWindow() = default;

i32 ozu_TipWindow::InitFromLdl(const char* block)
{
    SetReleaseWhenHidden(true);

    const std::string name = std::string(block) + ".tip";
    // No label is no error: m_label stays null.
    if (!LdlBlockExists(name.c_str()))
        return result::k_Ok;
    i32 result = result::k_Ok;
    m_label.reset(Make<ozu_Control>(&result, ozu_UniqueId(), name.c_str(), nullptr, nullptr));
    if (m_label == nullptr)
        return result;

    // Added by hand below; out of the registry, AttachChildren does not hang it elsewhere by its
    // name.
    ozu_Ldl::Unregister(m_label.get());
    AddChild(m_label.get());
    m_label->Move(0, 0);
    m_label->Resize(GetWidth(), GetHeight());
    return result::k_Ok;
}
