/*
 * Plays a film by fetching the picture that is due and stretching it into a rectangle of a
 * surface. Open creates the platform's film, Play runs it, and the owner then calls NextFrame
 * again and again to draw. Pausing halts the film but leaves m_playing set, so a film counts as
 * playing while it is paused. m_playing is set only while m_film exists, which is why the other
 * methods use m_film after testing that flag alone.
 */
#include "media/video/movie.h"

#include "core/base/rect.h"
#include "media/devices.h"
#include "media/pixels/blitter.h"
#include "media/pixels/surface.h"
#include "media/resources/file_formats.h"

#include <utility>

static constexpr i32 k_OpenFailed = 1;
static constexpr i32 k_ResumeFailed = 9;

static RECT GetWholeRect(const ozu_Surface& surface)
{
    return { 0, 0, static_cast<i32>(surface.GetWidth()), static_cast<i32>(surface.GetHeight()) };
}

ozu_DirectMovie::ozu_DirectMovie(i32* result, const char* name)
    : m_name(name != nullptr ? name : "")
{
    // The format object serves only to learn whether the name stands for a film; it is gone when
    // the constructor ends.
    const auto format = g_Devices.fileFormats->CreateFileFormat(name);
    if (name == nullptr)
        *result = result::k_Missing;
    else
        *result = dynamic_cast<ozu_MovieFormat*>(format.get()) != nullptr ? result::k_Ok : result::k_NoMemory;
}

ozu_DirectMovie::~ozu_DirectMovie() = default;

// The film player reads the file while it plays.
i32 ozu_DirectMovie::LoadResource()
{
    return result::k_Ok;
}

// ---- the player -----------------------------------------------------------------------------------------------

i32 ozu_DirectMovie::Open(u32 flags, ozu_Surface* target, const RECT* rect)
{
    // A film that is open keeps its flags, surface and rectangle; the arguments are then ignored.
    if (IsOpen())
        return result::k_Ok;
    m_flags = flags;
    // The surface comes before the rectangle, or the new rectangle would be clipped to the former
    // surface as well.
    if (target != nullptr)
        SetSurface(target);
    if (rect != nullptr)
        SetRect(rect);
    // Draw wraps each picture as a 16-bit surface, so the film is told here whether the devices
    // use Rgb565.
    m_film = plat::Current().OpenFilm(m_name, g_Devices.format == PixelFormat::Rgb565);
    return IsOpen() ? result::k_Ok : k_OpenFailed;
}

void ozu_DirectMovie::Close()
{
    // Stop needs the film to halt it, so it must run before the reset.
    Stop();
    m_film.reset();
}

i32 ozu_DirectMovie::Play()
{
    if (m_playing)
        return result::k_Ok;
    // This does nothing to a film that is open already. One that is not gets opened with flags 0,
    // so it neither loops nor is modal.
    Open(0, nullptr, nullptr);
    if (!IsOpen() || !m_film->Run())
        return result::k_Failed;
    m_playing = true;
    return result::k_Ok;
}

void ozu_DirectMovie::Stop()
{
    if (m_playing)
        m_film->Halt();
    m_playing = m_paused = false;
}

// Play does not wake a paused film, since m_playing is still set and it returns at once; that
// takes Resume.
void ozu_DirectMovie::Pause()
{
    if (m_playing && !m_paused) {
        m_film->Halt();
        m_paused = true;
    }
}

i32 ozu_DirectMovie::Resume()
{
    if (!m_playing || !m_paused)
        return result::k_Ok;
    // On failure m_paused stays set, so the caller can try Resume again.
    if (!m_film->Run())
        return k_ResumeFailed;
    m_paused = false;
    return result::k_Ok;
}

// The film keeps its own time: each call shows the picture that is due, whether it is new or not.
bool ozu_DirectMovie::NextFrame()
{
    if (!m_playing || m_paused || m_finished)
        return false;

    const plat::Pixels* picture = m_film->Picture();
    if (picture != nullptr)
        Draw(*picture);
    // The end is looked at after drawing, so that the last picture still reaches the surface
    // before the film rewinds or halts.
    if (m_film->AtEnd()) {
        if (m_flags & k_Loop) {
            m_film->Rewind();
        } else {
            m_film->Halt();
            m_finished = true;
        }
    }
    return picture != nullptr;
}

void ozu_DirectMovie::Draw(const plat::Pixels& picture)
{
    // There is no screen while another program has the foreground.
    ozu_Surface* target = m_flags & k_Modal ? g_Devices.screen : m_target;
    if (target == nullptr)
        return;
    i32 result = result::k_Ok;
    ozu_Surface frame(&result, picture.width, picture.height, 16, picture.pitch, picture.bits);
    const RECT whole = GetWholeRect(frame);
    g_Devices.blitter->Stretch(target, &m_rect, &frame, &whole, blt::k_Copy);
}

i32 ozu_DirectMovie::GetVolume(i32* volume)
{
    if (!IsOpen() || !m_film->HasSound() || volume == nullptr)
        return result::k_Failed;
    *volume = m_film->Volume();
    return result::k_Ok;
}

// Values outside the range are refused, not clamped: 1 or -10001 gives k_Failed and leaves the
// volume as it was.
i32 ozu_DirectMovie::SetVolume(i32 volume)
{
    if (!IsOpen() || !m_film->HasSound() || volume < -10000 || volume > 0)
        return result::k_Failed;
    m_film->SetVolume(volume);
    return result::k_Ok;
}

// ---- where it shows -------------------------------------------------------------------------------------------

ozu_Surface* ozu_DirectMovie::SetSurface(ozu_Surface* target)
{
    // The present rectangle is clipped again for the new surface. What an earlier, smaller surface
    // cut off does not come back; for that SetRect must be called anew.
    ozu_Surface* previous = std::exchange(m_target, target);
    const RECT rect = m_rect;
    SetRect(&rect);
    return previous;
}

void ozu_DirectMovie::SetRect(const RECT* rect)
{
    m_rect = rect != nullptr ? *rect : RECT();
    if (m_target != nullptr) {
        const RECT whole = GetWholeRect(*m_target);
        ozu_Rect::Clip(&m_rect, &whole);
    }
}
