/*
 * Puts a picture on the switches at the head of list columns. A switch takes one use of an image
 * from the cache of the user interface when it is built, paints it over the plain switch, and
 * gives it back when it is destroyed. The header passes its base a function that makes such a
 * switch for a named block.
 */
#include "multiplayer/lists/icon_header.h"

#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "ui/ui.h"

ozu_IconSwitch::ozu_IconSwitch(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_StepSwitch(result, id, block, std::move(callback), action)
{
    constexpr i32 k_States = 3;
    // After a failure m_icon stays null, which both Draw and the destructor allow for.
    if (*result != result::k_Ok)
        return;
    SetNumStates(k_States);
    m_icon = g_pUI->GetImageCache()->Load(FindBlock(block)->GetString("icon"));
}

ozu_IconSwitch::~ozu_IconSwitch()
{
    // The cache is reached through g_pUI, which may already be gone.
    if (m_icon != nullptr && g_pUI != nullptr)
        g_pUI->GetImageCache()->Release(m_icon);
}

void ozu_IconSwitch::Draw(const PaintRequest& paint)
{
    ozu_StepSwitch::Draw(paint);
    if (m_icon == nullptr || !paint.HasPictures())
        return;
    const RECT place = GetSurfaceRect(paint.dx, paint.dy);
    // The whole picture is taken at its own size and laid at the top left corner.
    const RECT whole { 0, 0, static_cast<i32>(m_icon->GetWidth()), static_cast<i32>(m_icon->GetHeight()) };
    g_pUI->GetBlitter()->Blt(paint.surface, place.left, place.top, m_icon->GetSurface(), &whole, blt::k_ColourKey);
}

ozu_IconHeader::ozu_IconHeader(i32* result, i32 id, const char* block)
    : ozu_Header(result, id, block, [](i32* switchResult, const char* name) -> ozu_Switch* {
        return Make<ozu_IconSwitch>(switchResult, ozu_UniqueId(), name, nullptr, nullptr);
    })
{ }
