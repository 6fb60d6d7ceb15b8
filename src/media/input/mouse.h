// The pointer: its pictures, its place and the queue of what it did. A ticker of its own moves and draws it, so it
// stays smooth while the program works. The main thread touches the screen only between Suspend and Resume.
#pragma once

#include "media/input/input.h"
#include "media/pixels/surface.h"

#include <atomic>
#include <mutex>
#include <span>

class ozu_CursorImage;

class ozu_Mouse : public ozu_Base, public virtual ozu_Input
{
public:
    static constexpr i32 k_CursorSlots = 64;
    static constexpr i32 k_CursorSize = 64; // the largest picture
    static constexpr i32 k_QueueSize = 48;
    static constexpr u32 k_Period = 10; // milliseconds
    static constexpr i32 k_NoThread = 46;

    ozu_Mouse(i32* result, const char* block); // null: no pictures
    ~ozu_Mouse() override;

    ozu_MouseEvent GetState() const;    // where the pointer is and what it does now
    void SetClipRect(const RECT* rect); // null: the screen

    // ---- pictures and their animation
    i32 SetCursorImage(i32 slot, const char* name); // null: none; a picture that cannot be had changes nothing
    void SetCursorIndex(i32 slot);
    void SetAnimDelay(u32 ms);
    void SetFrameRange(i32 first, i32 last);
    i32 GetHotSpot(i32* x, i32* y, i32 slot) const;
    i32 SetHotSpot(i32 x, i32 y, i32 slot);
    void Animate();

    // ---- the ticker
    void StartThread();
    void StopThread();         // suspended or not
    i32 Suspend(bool release); // nests; release takes the pointer off the screen
    i32 Resume();
    i32 GetSuspendDepth() const { return m_suspendDepth; }
    i32 GetVisibility() const { return m_visibility; } // drawn while 0 or more
    void SetVisibility(i32 visibility) { m_visibility = visibility; }
    i32 SetPositionXY(i32 x, i32 y); // the system's pointer goes along
    i32 SetPosition(const POINT* point);

    // Whether the device was away since the last question: nobody has seen what it did there.
    bool TakeInterruption() { return m_interrupted.exchange(false); }

    i32 PostEvent(const ozu_MouseEvent& event);                    // 0: the queue is full
    i32 TakeEvents(std::span<ozu_MouseEvent, k_QueueSize> events); // empties the queue; returns how many

    // ---- drawing
    void Draw(); // a pointer that rests touches no pixel
    virtual void EraseCursor();
    // The screen has new pixels in this rectangle. Where it lies below the pointer they are what the pointer covers
    // now. Call it while the ticker rests.
    void DrawOver(const RECT& fresh);

protected:
    mutable std::mutex m_lock; // of the state and the queue
    ozu_MouseEvent m_state;
    std::atomic<bool> m_interrupted = false;

private:
    i32 InitFromLdl(const char* block);
    void RunPass();

    std::array<ozu_MouseEvent, k_QueueSize> m_queue;
    i32 m_queued = 0;

    // What follows changes only while the ticker rests.
    RECT m_clip;
    std::array<ozu_CursorImage*, k_CursorSlots> m_cursors {}; // each is one use of the cursor cache
    i32 m_current = 0;
    i32 m_firstFrame = 0, m_lastFrame = 0;
    u32 m_frameDelay = 100;
    u32 m_lastFrameTime = 0;
    i32 m_suspendDepth = 0;
    std::atomic<i32> m_visibility = 0;

    // The pointer as it stands on the screen, and what it covers there.
    ozu_CursorImage* m_drawn = nullptr;        // null: it is not on the screen
    POINT m_drawnAt;                           // top left corner of the whole picture
    RECT m_drawnRect;                          // the part of it that shows
    std::unique_ptr<ozu_Surface> m_background; // from that corner on

    std::unique_ptr<plat::Ticker> m_ticker; // last: it uses all of the above
};
