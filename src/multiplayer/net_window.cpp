/*
 * Gives the network's windows what they share: set-up from a layout block, ownership of the
 * controls, callbacks cut down to single events, the message loop and the painted background. A
 * derived constructor runs after this one and adds its controls through Add, which hands them to
 * Adopt; a failure stays in *result and stops all further building. The picture is held as one use
 * of the image cache, from SetBackground until it is replaced or the window goes.
 */
#include "multiplayer/net_window.h"

#include "controls/button.h"
#include "controls/list_box.h"
#include "core/base/debug_log.h"
#include "core/base/rect.h"
#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "multiplayer/lists/net_row_list.h"
#include "net/net_func.h"
#include "ui/registry.h"

NetWindow::NetWindow(i32* result, const char* block, u32 layer)
    : ozu_Window(result, ozu_UniqueId(), block, 0, layer)
    , m_block(block)
{
    // The block is read only when the base window stands. A missing block turns the result into a
    // failure, which the derived constructor finds at its first Add.
    if (*result == result::k_Ok)
        *result = InitFromLdl();
    if (*result != result::k_Ok)
        DebugLog("The layout gives no usable \"%s\": result %d", block, *result);
}

NetWindow::~NetWindow()
{
    SetBackground(nullptr);
}

i32 NetWindow::InitFromLdl()
{
    const ldl_DataBlock* block = FindBlock(m_block.c_str());
    if (block == nullptr)
        return result::k_Failed;
    m_stretches = block->GetBool("stretch");
    if (block->GetBool("retired"))
        g_ldl->WriteFiles();
    // The answer is not looked at: without a picture the window still works, and Draw fills it
    // with a plain colour.
    SetBackground(block->GetString("tile"));
    SetReleaseWhenHidden(true);
    return result::k_Ok;
}

void NetWindow::SetParent(ozu_Region* parent)
{
    ozu_Window::SetParent(parent);
    if (parent != nullptr)
        CountAsNew(); // a second click was meant for the page that has gone
}

void NetWindow::Adopt(i32 result, ozu_Control* control, const std::string& block)
{
    if (control == nullptr) {
        DebugLog("The layout gives no usable \"%s\": result %d", block.c_str(), result);
        return;
    }
    // From here the window owns the control. The pointers that derived classes keep are valid as
    // long as the window is.
    m_controls.emplace_back(control);
    // The parent is the block's name without its last part: "lobbywindow.chatbox" gives
    // "lobbywindow", and a control named "panel.list" there would go into "lobbywindow.panel".
    // Without such a region the window itself takes it.
    ozu_Region* parent = ozu_Ldl::GetRegion(block.substr(0, block.rfind('.')).c_str());
    (parent != nullptr ? parent : this)->AddChild(control);
}

ozu_ControlCallback NetWindow::On(i32 event, Act act)
{
    // The callback owns its copy of act, so what act has captured must live as long as the control
    // can report events.
    return [event, act = std::move(act)](ozu_Control*, i32 reported, std::intptr_t) {
        if (reported == event)
            act();
    };
}

ozu_ControlCallback NetWindow::OnClick(Act act)
{
    return On(ozu_Button::k_Clicked, std::move(act));
}

void NetWindow::OnRows(ozu_ListBox& list, Act choose, Act goOn)
{
    const auto answer
        = [&list, choose = std::move(choose), goOn = std::move(goOn)](ozu_Control*, i32 event, std::intptr_t data) {
              if (event == ozu_ListBox::k_Chosen || event == NetRowList::k_RightClicked)
                  choose();
              if (event == ozu_ListBox::k_DoubleClicked) {
                  // The row is selected first, because goOn works on the selected record. For this
                  // event data is the number of the row.
                  list.SelectItem(static_cast<i32>(data));
                  goOn();
              }
          };
    list.SetCallback(answer, nullptr);
}

void NetWindow::ReceiveMessages(const std::function<void(const NetMessage& message)>& react)
{
    // Goes on until the session layer has nothing left, so one call may run react many times or
    // not at all.
    while (const auto message = g_pNETFunc->Idle()) {
        NETFunc::Broadcast(*message);
        react(*message);
    }
}

// ---- the picture ----------------------------------------------------------------------------------------------------

bool NetWindow::SetBackground(const char* name)
{
    ozu_ImageCache* images = g_pUI->GetImageCache();
    ozu_Image* image = images->Load(name);
    if (image == nullptr && name != nullptr)
        return false;
    // Released only after the new picture has been loaded, so setting the same name again never
    // gives up the last use in between. A name that fails has returned above and left the old
    // picture in place.
    if (m_background != nullptr)
        images->Release(m_background);
    m_background = image;
    return true;
}

void NetWindow::Say(const char* block)
{
    NETFunc::SendSystemText(ReadLdlText(block));
}

void NetWindow::SayError(const char* block)
{
    NETFunc::SendErrorText(ReadLdlText(block));
}

void NetWindow::Draw(const PaintRequest& paint)
{
    if (IsHidden() || !paint.HasPictures())
        return;
    constexpr u32 k_Bare = 0x7F7F7F;
    const RECT all { 0, 0, GetWidth(), GetHeight() };
    // In the window's own coordinates; target is the same rectangle moved to where the surface
    // wants it.
    const RECT part = paint.clip != nullptr ? *paint.clip : all;
    const RECT target = ozu_Rect::Offset(part, paint.dx, paint.dy);
    ozu_Blitter& blitter = *g_pUI->GetBlitter();
    if (m_background == nullptr) {
        blitter.Fill(paint.surface, &target, k_Bare, blt::k_Copy);
    } else {
        // A part of the window shows the same part of the picture.
        const RECT whole { 0, 0, static_cast<i32>(m_background->GetWidth()),
            static_cast<i32>(m_background->GetHeight()) };
        // With a clip of {10, 20, 110, 70} that same rectangle is read from the picture. Without
        // one the whole picture is stretched or tiled over the whole window.
        const RECT& source = paint.clip != nullptr ? part : whole;
        if (m_stretches)
            blitter.Stretch(paint.surface, &target, m_background->GetSurface(), &source, blt::k_Copy);
        else
            blitter.Tile(paint.surface, &target, m_background->GetSurface(), &source, 0, 0, blt::k_Copy);
    }
    // Only painting on the window's own surface has to be passed on to the screen, and for that
    // the unmoved part is needed.
    if (paint.surface == GetColourSurface())
        Invalidate(&part);
}
