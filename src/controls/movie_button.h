// A button that shows a film instead of pictures and text. Reads "movie" from its layout block. The film runs in a loop
// while the window has a surface.
#pragma once

#include "controls/button.h"

class ozu_DirectMovie;

class ozu_MovieButton : public ozu_Button
{
public:
    ozu_MovieButton(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);
    ozu_MovieButton(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, const char* movie,
        ozu_ControlCallback callback, ozu_Action* action);
    ~ozu_MovieButton() override;

    void SetMovie(const char* name); // null: none; when it cannot be had, the previous one stays
    ozu_DirectMovie* GetMovie() const { return m_movie; }

    void Tick() override;
    void Draw(const PaintRequest&) override { } // the film does

protected:
    // Has the film play into the window's surface of now: call it before the film is opened and before each frame.
    // False while there is no surface.
    bool AimMovie();

    // The next picture, and the window shows it.
    void ShowNextFrame();

private:
    void ReleaseMovie();

    ozu_DirectMovie* m_movie = nullptr; // one use of the movie manager
    bool m_unplayable = false;          // not tried again
};
