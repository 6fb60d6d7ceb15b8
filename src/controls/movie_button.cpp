/*
 * Plays a film in the area of a button. SetMovie exchanges the film; each Tick aims it at the
 * window's present surface, opens and plays it, and invalidates the window when there is a new
 * frame. The film is one use taken from the movie manager, so every exchange and the destructor
 * give it back through ReleaseMovie.
 */
#include "controls/movie_button.h"

#include "core/layout/layout.h"
#include "media/video/movie.h"
#include "ui/ui.h"
#include "ui/window.h"

ozu_MovieButton::ozu_MovieButton(
    i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Button(result, id, block, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    SetDirtyMask(0); // only the film's pictures ask for a redraw
    SetMovie(FindBlock(block)->GetString("movie"));
}

ozu_MovieButton::ozu_MovieButton(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* movie,
    ozu_ControlCallback callback, ozu_Action* action)
    : ozu_Button(result, id, x, y, width, height, std::move(callback), action)
{
    if (*result != result::k_Ok)
        return;
    SetDirtyMask(0);
    SetMovie(movie);
}

ozu_MovieButton::~ozu_MovieButton()
{
    ReleaseMovie();
}

void ozu_MovieButton::SetMovie(const char* name)
{
    ozu_DirectMovieResource* movies = g_pUI->GetMovieManager();
    // Loaded before the old film is released, so that a failure changes nothing. A null name
    // passes on and leaves the button without a film.
    ozu_DirectMovie* movie = name != nullptr && movies != nullptr ? movies->Load(name) : nullptr;
    if (movie == nullptr && name != nullptr)
        return;
    ReleaseMovie();
    m_movie = movie;
    m_unplayable = false;
}

// Others may hold the film, and this window's surface may go before they do.
void ozu_MovieButton::ReleaseMovie()
{
    if (m_movie == nullptr)
        return;
    m_movie->SetSurface(nullptr);
    if (g_pUI != nullptr && g_pUI->GetMovieManager() != nullptr)
        g_pUI->GetMovieManager()->Release(m_movie);
    m_movie = nullptr;
}

void ozu_MovieButton::Tick()
{
    if (m_movie == nullptr || m_unplayable || !AimMovie())
        return;

    // Tick opens the film each time it gets here. One failure ends the attempts until SetMovie
    // clears the flag.
    m_unplayable = m_movie->Open(ozu_DirectMovie::k_Loop, nullptr, nullptr) != result::k_Ok;
    if (!m_unplayable && m_movie->Play() == result::k_Ok)
        ShowNextFrame();
}

bool ozu_MovieButton::AimMovie()
{
    ozu_Surface* surface = GetWindowSurface();
    const RECT rect = GetSurfaceRect(0, 0);
    m_movie->SetSurface(surface);
    m_movie->SetRect(&rect);
    return surface != nullptr;
}

void ozu_MovieButton::ShowNextFrame()
{
    if (m_movie->NextFrame())
        m_ownerWindow->Invalidate(&m_movie->GetRect());
}
