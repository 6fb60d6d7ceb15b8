/*
 * Runs a film inside a page as a small state machine driven by Tick. SetPlaying only records the
 * wish; PlayOn then shows the loading text, silences the shell, waits for the delay, opens the
 * film and shows its frames. When m_bPlaying drops while a film is still set, the next Tick calls
 * Finish, which gives the film back and restores text and volume. The saved volume is shared by
 * all screens and by SetShellVolume.
 */
#include "shell/controls/movie_screen.h"

#include "core/base/run_reset.h"
#include "core/layout/layout.h"
#include "media/audio/sound_manager.h"
#include "media/video/movie.h"
#include "ui/modal_movie.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

static i32 g_nMovieSavedVolume = -1; // the shell's own, while a film plays

static const RunReset k_Reset { [] { g_nMovieSavedVolume = -1; } };

MovieScreen::MovieScreen(i32* result, i32 id, const char* name, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_MovieButton(result, id, name, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    const ldl_DataBlock& block = *FindBlock(name);
    m_nDelay = block.GetInt("delay", m_nDelay);
    m_bLastMovieFrame = block.GetBool("lastmovieframe");
    m_strInstruct = block.GetString("instruct");
    m_strLoading = block.GetString("loading");
    ShowText(m_strInstruct);
}

void MovieScreen::ShowText(const HeapString& text)
{
    // An empty text leaves the present one standing.
    if (text.c_str() != nullptr && *text.c_str() != '\0')
        SetText(text.c_str());
}

bool MovieScreen::SetPlaying(bool playing, i32 delay)
{
    // 0 means not begun: PlayOn sets the time on its first Tick.
    m_dwStartTime = 0;
    m_nStartDelay = delay < 0 ? m_nDelay : delay;
    return std::exchange(m_bPlaying, playing);
}

void MovieScreen::Hide()
{
    // At once: the next page may show the screen again, with words of its own.
    m_bPlaying = false;
    // Finish uses the film without a check, so it needs one to be set.
    if (GetMovie() != nullptr)
        Finish();
    ozu_MovieButton::Hide();
}

void MovieScreen::Draw(const PaintRequest& paint)
{
    // A playing film draws itself.
    if (GetMovie() == nullptr || !GetMovie()->IsPlaying())
        ozu_Button::Draw(paint);
}

void MovieScreen::Tick()
{
    if (g_pModalMovie != nullptr)
        return;
    if (GetMovie() == nullptr)
        m_bPlaying = false; // nothing to play: the next start is a new one
    else if (m_bPlaying)
        PlayOn();
    else
        Finish();
}

void MovieScreen::PlayOn()
{
    // Opening a film takes a while. First the player sees why.
    const u32 now = plat::NowMs();
    if (m_dwStartTime == 0)
        m_dwStartTime = now;
    // The loading picture is drawn in one Tick and the film opened in a later one, so the picture
    // is seen during the opening.
    if (!m_loading) {
        ShowLoading();
        return;
    }

    ozu_SoundManager* sounds = g_pUI->GetSoundManager();
    // Saved only once: a later Tick would otherwise save the 0 that was set here.
    if (sounds != nullptr && g_nMovieSavedVolume < 0) {
        g_nMovieSavedVolume = static_cast<i32>(sounds->GetVolumeLevel());
        sounds->SetVolumeLevel(0);
    }
    if (now - m_dwStartTime <= static_cast<u32>(m_nStartDelay) || !AimMovie())
        return;

    ozu_DirectMovie& movie = *GetMovie();
    if (!movie.IsOpen()) {
        static constexpr i32 k_Volumes[] = { -10000, -3000, -2000, -1200, -500, 0 };
        if (movie.Open(0, nullptr, nullptr) != result::k_Ok) {
            // The next Tick then calls Finish, which also brings the volume back.
            m_bPlaying = false;
            return;
        }
        // Level 3 gives -1200; levels above 5 are held at the last entry, 0.
        if (g_nMovieSavedVolume >= 0)
            movie.SetVolume(k_Volumes[std::min<std::size_t>(g_nMovieSavedVolume, std::size(k_Volumes) - 1)]);
    }
    if (movie.Play() == result::k_Ok && !movie.IsFinished())
        ShowNextFrame();
    m_bPlaying = !movie.IsFinished();
}

void MovieScreen::ShowLoading()
{
    m_loading = true;
    ShowText(m_strLoading);
    DrawTree({});
}

void MovieScreen::Finish()
{
    GetMovie()->Stop();
    GetMovie()->Close();
    // Without a film, later Ticks do nothing but keep m_bPlaying false.
    SetMovie(nullptr);
    m_dwStartTime = 0;
    m_nStartDelay = 0;
    m_loading = false;
    if (!m_bLastMovieFrame) {
        ShowText(m_strInstruct);
        DrawTree({});
    }
    // Back to -1, so that the next film saves the volume anew.
    if (g_pUI->GetSoundManager() != nullptr && g_nMovieSavedVolume >= 0)
        g_pUI->GetSoundManager()->SetVolumeLevel(static_cast<u32>(std::exchange(g_nMovieSavedVolume, -1)));
}

void SetShellVolume(u32 level)
{
    // During a film only the saved level changes; Finish applies it.
    if (g_nMovieSavedVolume >= 0)
        g_nMovieSavedVolume = static_cast<i32>(level);
    else if (ozu_SoundManager* sounds = g_pUI->GetSoundManager())
        sounds->SetVolumeLevel(level);
}
