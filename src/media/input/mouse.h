// The pointer: its pictures, its place and the queue of what it did. A ticker of its own moves and draws it, so it
// stays smooth while the program works. The main thread touches the screen only between Suspend and Resume.
#pragma once

#include "core/ui/dirty_list.h"
#include "media/input/input.h"
#include "media/pixels/surface.h"

#include <atomic>
#include <mutex>
#include <span>

class ozu_CursorImage;
class ozu_Image;
class ozu_Window;

class ozu_Mouse : public ozu_Base, public virtual ozu_Input
{
public:
    static constexpr i32 k_CursorSlots = 64;
    static constexpr i32 k_CursorSize = 64; // the largest picture
    static constexpr i32 k_QueueSize = 48;
    static constexpr u32 k_Period = 10; // milliseconds

    ozu_Mouse(i32* result, const char* block); // null: no pictures
    ~ozu_Mouse() override;

    const ozu_MouseEvent& GetState() const { return m_state; }
    void SetClipRect(const RECT* rect); // null: the screen

    // ---- pictures and their animation
    i32 SetCursorImage(i32 slot, const char* name);
    void SetCursorIndex(i32 slot);
    void SetAnimDelay(u32 ms) { m_frameDelay = ms; }
    void SetFrameRange(i32 first, i32 last);
    i32 GetHotSpot(i32* x, i32* y, i32 slot) const;
    i32 SetHotSpot(i32 x, i32 y, i32 slot);
    i32 Animate(); // input::k_Handled when the picture changed

    // ---- the ticker
    i32 StartThread();
    i32 StopThread();
    i32 Suspend(bool release); // nests; release takes the pointer off the screen
    i32 Resume();
    i32 GetSuspendDepth() const { return m_suspendDepth; }
    i32 GetVisibility() const { return m_visibility; } // drawn while 0 or more
    void SetVisibility(i32 visibility) { m_visibility = visibility; }
    i32 SetPositionXY(i32 x, i32 y);
    i32 SetPosition(const POINT* point);

    i32 PostEvent(const ozu_MouseEvent& event);
    i32 TakeEvents(std::span<ozu_MouseEvent, k_QueueSize> events); // empties the queue; returns how many

    // ---- drawing
    i32 Draw() override;
    virtual i32 EraseCursor();
    // Copy or fill what the frame has queued, the pointer drawn in.
    i32 PresentWindowRects(ozu_Window* window);
    i32 PresentListRects();
    i32 PresentColorRects(u32 colour, const ozu_DirtyList* rects);
    i32 PresentImageRects(ozu_Image* image, POINT origin, const ozu_DirtyList* rects);

protected:
    ozu_MouseEvent m_state;
    std::mutex m_queueLock;
    std::array<ozu_MouseEvent, k_QueueSize> m_queue;
    i32 m_queued = 0;

    RECT m_clip;
    std::array<ozu_CursorImage*, k_CursorSlots> m_cursors {}; // each is one use of the cursor cache
    i32 m_current = 0;
    i32 m_firstFrame = 0, m_lastFrame = 0;
    u32 m_frameDelay = 100;
    u32 m_lastFrameTime = 0;
    std::atomic<i32> m_suspendDepth = 0;
    std::atomic<i32> m_visibility = 0;
    std::unique_ptr<plat::Ticker> m_ticker;

    std::unique_ptr<ozu_Surface> m_composition, m_freshBackground, m_savedBackground;
    bool m_onScreen = false;
    POINT m_drawnAt; // top left of the cell that the saved background belongs to
};
