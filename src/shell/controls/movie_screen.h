// A film inside a page, the briefing's: a still picture with the text "instruct" until it is started; the second
// picture with the text "loading" for "delay" milliseconds; then the film, while the shell's own sounds are silent;
// then the still picture again, unless "lastmovieframe" is true.
#pragma once

#include "controls/movie_button.h"
#include "core/base/heap_string.h"

class MovieScreen : public ozu_MovieButton
{
public:
    MovieScreen(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action);

    bool IsPlaying() const { return m_bPlaying; }
    // A negative delay is the layout's. The film is given back when it ends: SetMovie comes before the next start.
    bool SetPlaying(bool playing, i32 delay);

    void Hide() override;
    void Tick() override;
    void Draw(const PaintRequest& paint) override;

protected:
    i32 GetImageGroup() const override { return m_loading ? 1 : 0; }

private:
    void PlayOn();
    void ShowLoading();
    void Finish();
    void ShowText(const HeapString& text);

    bool m_bPlaying = false;
    bool m_loading = false;
    i32 m_nDelay = 0;
    i32 m_nStartDelay = 0;
    u32 m_dwStartTime = 0;
    bool m_bLastMovieFrame = false;
    HeapString m_strInstruct;
    HeapString m_strLoading;
};

// The shell is silent while such a film plays, and as loud as this afterwards.
void SetShellVolume(u32 level);
