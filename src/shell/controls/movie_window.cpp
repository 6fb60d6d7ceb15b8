/*
 * Plays a queued film from within Tick and holds up the shell's music and sounds around it.
 * QueueMovie stores name and place; PlayQueued stops the track, mutes the sounds, plays, hides the
 * window and restores the sound level. The track is kept in m_musicAfterwards and started again by
 * a later Tick.
 */
#include "shell/controls/movie_window.h"

#include "media/audio/sound_manager.h"
#include "media/video/movie.h"
#include "shell/shell_app.h"
#include "ui/modal_movie.h"
#include "ui/ui.h"

#include <algorithm>
#include <utility>

MovieWindow::MovieWindow(i32* result, i32 id, const char* block, u32 depth)
    : ozu_Window(result, id, block, depth, 3)
{ }

void MovieWindow::QueueMovie(const char* name, i32 left, i32 top, i32 right, i32 bottom)
{
    m_movieName = name;
    m_movieRect = { left, top, right, bottom };
    m_bMovieQueued = true;
}

void MovieWindow::Tick()
{
    // This stands before PlayQueued, which sets m_musicAfterwards: the other way round, the music
    // would start in the same Tick as the film.
    if (m_musicAfterwards != Music::k_NoTrack)
        ResumeMusic();
    if (m_bMovieQueued)
        PlayQueued();
}

// One frame after the film: whoever closed the program during it has gone by then.
void MovieWindow::ResumeMusic()
{
    const i32 track = std::exchange(m_musicAfterwards, Music::k_NoTrack);
    // A track that was started in the meantime is left to play.
    if (m_pApp->GetMusic().GetTrack() == Music::k_NoTrack)
        m_pApp->GetMusic().PlayTrack(track, true);
}

void MovieWindow::PlayQueued()
{
    // Without an app or with m_bStopMusic off, there is no track to stop or to resume.
    const i32 track = m_bStopMusic && m_pApp != nullptr ? m_pApp->GetMusic().GetTrack() : Music::k_NoTrack;
    if (track != Music::k_NoTrack)
        m_pApp->GetMusic().StopTrack();

    // A shell without a sound manager was told to hush.
    ozu_SoundManager* sounds = g_pUI->GetSoundManager();
    const u32 level = sounds != nullptr ? sounds->GetVolumeLevel() : 0;
    if (sounds != nullptr)
        sounds->SetVolumeLevel(0);

    Play(level);
    HideTree(); // it is modal: left open, it would keep the mouse from the page
    m_bMovieQueued = false;

    if (sounds != nullptr)
        sounds->SetVolumeLevel(level);
    m_musicAfterwards = track;
}

void MovieWindow::Play(u32 volumeLevel)
{
    static constexpr i32 k_Volumes[] = { -10000, -1500, -1000, -500, -250, 0 };

    ozu_DirectMovieResource* movies = g_pUI->GetMovieManager();
    ozu_DirectMovie* movie = movies != nullptr ? movies->Load(m_movieName.c_str()) : nullptr;
    if (movie == nullptr)
        return;
    const bool ready = movie->Open(ozu_DirectMovie::k_Modal, nullptr, &m_movieRect) == result::k_Ok;
    // The level is the one from before the muting: 2 gives -1000, and 9 is held at the last entry,
    // 0.
    movie->SetVolume(k_Volumes[std::min<std::size_t>(volumeLevel, std::size(k_Volumes) - 1)]);
    if (ready)
        PlayModalMovie(*movie);
    // A film that was loaded is given back even if it could not be opened.
    movies->Release(movie);
}
