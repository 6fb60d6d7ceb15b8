/*
 * Keeps the pointer's place, pictures and queue of records, and runs the ticker that moves it. On
 * every tick RunPass steps the animation, polls the device, draws, and queues a copy of the state,
 * which TakeEvents later hands over in one go. The state and the queue are shared between the two
 * sides under m_lock, while pictures, frames and the clip are changed with the ticker paused.
 * StartThread must have run before Suspend and Resume do anything but return k_NoThread.
 */
#include "media/input/mouse.h"

#include "core/layout/layout.h"
#include "media/devices.h"
#include "media/resources/file_formats.h"
#include "media/resources/image.h"
#include "media/resources/named_cache.h"

#include <algorithm>

namespace {

// The ticker rests while what it reads is changed.
class Rest
{
public:
    // A null ticker is allowed, so the setters work the same before StartThread and after
    // StopThread.
    explicit Rest(plat::Ticker* ticker)
        : m_ticker(ticker)
    {
        if (m_ticker != nullptr)
            m_ticker->Pause();
    }
    // A copy would resume the ticker a second time for a single pause.
    Rest(const Rest&) = delete;
    Rest& operator=(const Rest&) = delete;
    ~Rest()
    {
        if (m_ticker != nullptr)
            m_ticker->Resume();
    }

private:
    plat::Ticker* const m_ticker;
};

bool IsSlot(i32 slot)
{
    return slot >= 0 && slot < ozu_Mouse::k_CursorSlots;
}

} // namespace

// ---- life ---------------------------------------------------------------------------------------------------------

ozu_Mouse::ozu_Mouse(i32* result, const char* block)
{
    // No ticker exists yet, so this only fills m_clip, which SetPositionXY needs for its limits.
    SetClipRect(nullptr);
    const POINT pointer = plat::Current().GetWindows().PointerPosition();
    m_state.x = pointer.x;
    m_state.y = pointer.y;
    *result = InitFromLdl(block);
}

i32 ozu_Mouse::InitFromLdl(const char* name)
{
    if (name == nullptr)
        return result::k_Ok;
    const ldl_DataBlock* block = FindBlock(name);
    if (block == nullptr)
        return result::k_Failed;

    // key("cursor", 3) gives "cursor3".
    const auto key = [](const char* start, i32 slot) { return start + std::to_string(slot); };
    i32 count = block->GetInt("numcursors");
    // A count of 0 is replaced by probing cursor0, cursor1 and so on up to the first gap. With
    // cursor0, cursor1 and cursor3 the count is 2 and cursor3 is never read.
    if (count == 0) {
        while (block->HasAttribute(key("cursor", count).c_str()))
            ++count;
    }
    for (i32 slot = 0; slot < std::min(count, k_CursorSlots); ++slot) {
        const char* picture = block->GetString(key("cursor", slot).c_str());
        if (picture == nullptr)
            continue;
        // A picture that fails ends the reading. The slots filled so far keep their pictures until
        // the destructor gives them back.
        if (const i32 result = SetCursorImage(slot, picture); result != result::k_Ok)
            return result;
        // This must follow the picture, because the hot spot is stored in the image and an empty
        // slot has nowhere to keep it.
        SetHotSpot(block->GetInt(key("hotspotx", slot).c_str()), block->GetInt(key("hotspoty", slot).c_str()), slot);
    }

    if (const i32 delay = block->GetInt("animdelay"); delay > 0)
        SetAnimDelay(static_cast<u32>(delay));
    // SetFrameRange ignores a pair that does not fit, and then the range stays at slot 0 alone.
    SetFrameRange(block->GetInt("firstindex"), block->GetInt("lastindex"));
    return result::k_Ok;
}

ozu_Mouse::~ozu_Mouse()
{
    // The ticker must be gone before the pictures are, since its passes draw them.
    StopThread();
    for (i32 slot = 0; slot < k_CursorSlots; ++slot)
        SetCursorImage(slot, nullptr);
}

// ---- pictures and their animation ---------------------------------------------------------------------------------

void ozu_Mouse::SetClipRect(const RECT* rect)
{
    const RECT screen { 0, 0, g_Devices.width, g_Devices.height };
    const RECT wanted = rect != nullptr ? *rect : screen;
    const Rest rest(m_ticker.get());
    m_clip = { std::max(wanted.left, 0), std::max(wanted.top, 0), std::min(wanted.right, screen.right),
        std::min(wanted.bottom, screen.bottom) };
}

i32 ozu_Mouse::SetCursorImage(i32 slot, const char* name)
{
    if (!IsSlot(slot))
        return result::k_Missing;

    // The picture is fetched before the ticker rests, so the pointer keeps moving meanwhile and a
    // failure leaves the slot as it was.
    ozu_CursorImageCache* cache = g_Devices.cursorImages;
    ozu_CursorImage* image = nullptr;
    if (name != nullptr) {
        image = cache->Load(name);
        if (image == nullptr)
            return ozu_ImageFormat::k_Undecodable;
        // A larger picture would not fit m_background, which is k_CursorSize in both directions.
        // The use just taken is given back.
        if (image->GetWidth() > k_CursorSize || image->GetHeight() > k_CursorSize) {
            cache->Release(image);
            return result::k_OutOfRange;
        }
    }

    const Rest rest(m_ticker.get());
    // The new picture is in its slot before Draw runs, so Draw can no longer pick the old one from
    // here.
    ozu_CursorImage* previous = std::exchange(m_cursors[static_cast<std::size_t>(slot)], image);
    if (previous == nullptr)
        return result::k_Ok;
    if (m_drawn == previous)
        Draw(); // without it: it may go with this use
    cache->Release(previous);
    return result::k_Ok;
}

void ozu_Mouse::SetCursorIndex(i32 slot)
{
    const Rest rest(m_ticker.get());
    // Draw indexes m_cursors with m_current unchecked. Keeping it within the frame range, which
    // itself lies within the slots, is what makes that valid.
    if (slot >= m_firstFrame && slot <= m_lastFrame)
        m_current = slot;
}

void ozu_Mouse::SetAnimDelay(u32 ms)
{
    const Rest rest(m_ticker.get());
    m_frameDelay = ms;
}

void ozu_Mouse::SetFrameRange(i32 first, i32 last)
{
    if (!IsSlot(first) || !IsSlot(last) || first > last)
        return;

    const Rest rest(m_ticker.get());
    m_firstFrame = first;
    m_lastFrame = last;
    // A frame that is still in range goes on: with 4 to 7, a current 5 stays and a current 2
    // becomes 4.
    if (m_current < first || m_current > last)
        m_current = first;
}

i32 ozu_Mouse::GetHotSpot(i32* x, i32* y, i32 slot) const
{
    if (!IsSlot(slot))
        return result::k_Missing;
    const ozu_CursorImage* image = m_cursors[static_cast<std::size_t>(slot)];
    // An empty slot also returns k_Ok but leaves x and y untouched, so a caller should set them
    // beforehand.
    if (image != nullptr)
        image->GetHotSpot(x, y);
    return result::k_Ok;
}

i32 ozu_Mouse::SetHotSpot(i32 x, i32 y, i32 slot)
{
    if (!IsSlot(slot))
        return result::k_Missing;
    const Rest rest(m_ticker.get());
    ozu_CursorImage* image = m_cursors[static_cast<std::size_t>(slot)];
    // Draw works out the corner from the hot spot, so a changed one moves the picture at the next
    // pass even if the pointer rests.
    if (image != nullptr)
        image->SetHotSpot(x, y);
    return result::k_Ok;
}

void ozu_Mouse::Animate()
{
    const u32 now = plat::NowMs();
    // The unsigned difference stays right when the clock wraps: from 0xFFFFFFF0 to 0x70 is 128 ms.
    // A range of one frame never steps.
    if (m_firstFrame == m_lastFrame || now - m_lastFrameTime <= m_frameDelay)
        return;

    m_current = m_current == m_lastFrame ? m_firstFrame : m_current + 1;
    m_lastFrameTime = now;
}

// ---- the ticker ---------------------------------------------------------------------------------------------------

void ozu_Mouse::StartThread()
{
    if (m_ticker != nullptr)
        return;

    // The surface outlives StopThread and is reused by the next start. It has the screen's depth
    // because the blitter refuses surfaces of different pixel sizes.
    if (m_background == nullptr) {
        i32 result;
        m_background.reset(Make<ozu_DirectSurface>(
            &result, static_cast<u32>(k_CursorSize), static_cast<u32>(k_CursorSize), g_Devices.depth));
    }
    // Everything a pass reads is set before the ticker is made. The suspend depth that StopThread
    // left behind is cleared here too.
    m_current = m_firstFrame;
    m_lastFrameTime = plat::NowMs();
    m_suspendDepth = 0;
    Acquire();
    m_interrupted = false;
    m_ticker = plat::Current().GetClock().Every(k_Period, [this] { RunPass(); });
}

void ozu_Mouse::RunPass()
{
    // Polling comes before drawing, so the picture goes to the newest place. GetState has released
    // m_lock by the time PostEvent takes it, which matters because the mutex is not recursive.
    Animate();
    Poll();
    Draw();
    PostEvent(GetState());
}

// The depth stays: by it the UI root knows that the system's pointer must show.
void ozu_Mouse::StopThread()
{
    const bool wasRunning = m_ticker != nullptr;
    m_ticker.reset();
    Unacquire();
    // The system's pointer takes over where this one stood. If a Suspend has already erased the
    // picture, EraseCursor finds nothing to do.
    if (wasRunning) {
        EraseCursor();
        plat::Current().GetWindows().MovePointer({ m_state.x, m_state.y });
    }
}

i32 ozu_Mouse::Suspend(bool release)
{
    if (m_ticker == nullptr)
        return k_NoThread;
    // Only the outermost call pauses, and only its release counts: Suspend(true) inside
    // Suspend(false) leaves the pointer on the screen.
    if (m_suspendDepth++ != 0)
        return result::k_Ok;

    m_ticker->Pause();
    if (release) {
        EraseCursor();
        Unacquire();
    }
    return result::k_Ok;
}

i32 ozu_Mouse::Resume()
{
    if (m_ticker == nullptr)
        return k_NoThread;
    // After two Suspends the first Resume lowers the depth to 1 and the second to 0, which
    // restarts the ticker. A surplus Resume changes nothing.
    if (m_suspendDepth == 0 || --m_suspendDepth != 0)
        return result::k_Ok;

    // The device is taken back before the ticker runs, so the next pass has something to poll.
    if (!IsAcquired())
        Acquire();
    m_ticker->Resume();
    return result::k_Ok;
}

// ---- place and queue ----------------------------------------------------------------------------------------------

ozu_MouseEvent ozu_Mouse::GetState() const
{
    const std::scoped_lock lock(m_lock);
    return m_state;
}

i32 ozu_Mouse::SetPositionXY(i32 x, i32 y)
{
    // The right and bottom edges lie outside the clip: with 0 to 800, 900 becomes 799 and -5
    // becomes 0. The lower limit is applied last and wins if the clip is empty.
    const POINT place { std::max(std::min(x, m_clip.right - 1), m_clip.left),
        std::max(std::min(y, m_clip.bottom - 1), m_clip.top) };
    // Without a ticker the place is still stored, though the result is then k_NoThread.
    Suspend(false);
    {
        const std::scoped_lock lock(m_lock);
        m_state.x = place.x;
        m_state.y = place.y;
    }
    // The device tells distances: both pointers must start from the same place.
    if (m_ticker != nullptr)
        plat::Current().GetWindows().MovePointer(place);
    return Resume();
}

i32 ozu_Mouse::SetPosition(const POINT* point)
{
    return point != nullptr ? SetPositionXY(point->x, point->y) : result::k_Missing;
}

i32 ozu_Mouse::PostEvent(const ozu_MouseEvent& event)
{
    const auto isSame = [&](const ozu_MouseEvent& queued) {
        return queued.x == event.x && queued.y == event.y && queued.leftButton == event.leftButton
            && queued.rightButton == event.rightButton;
    };
    const std::scoped_lock lock(m_lock);
    const auto end = m_queue.begin() + m_queued;
    // A pointer that rests keeps two records: since when, and the newest time.
    if (m_queued >= 2 && isSame(end[-1]) && isSame(end[-2]))
        --m_queued;
    if (m_queued == k_QueueSize)
        return 0;
    m_queue[static_cast<std::size_t>(m_queued++)] = event;
    return 1;
}

i32 ozu_Mouse::TakeEvents(std::span<ozu_MouseEvent, k_QueueSize> events)
{
    const std::scoped_lock lock(m_lock);
    // Copying and emptying under one lock means that no record is lost or delivered twice. The
    // span's fixed size always holds the whole queue.
    std::copy_n(m_queue.begin(), m_queued, events.begin());
    return std::exchange(m_queued, 0);
}
