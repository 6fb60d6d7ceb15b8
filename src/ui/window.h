// A top-level window: a child of the UI root with surfaces of its own, into which its controls draw and from which the
// compositor copies what changed.
#pragma once

#include "ui/dirty_list.h"
#include "ui/region.h"

#include <memory>

class ozu_Surface;

class ozu_Window : public ozu_Region
{
public:
    static constexpr u32 k_TipLayer = 6; // drawn in front of all others, never sees the mouse

    // Depth 0 is the screen's. A larger layer lies nearer the front.
    ozu_Window(i32* result, i32 id, const char* block, u32 depth, u32 layer);
    ozu_Window(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height, u32 depth, u32 layer);
    ~ozu_Window() override;

    u32 GetLayer() const { return m_layer; }
    void SetLayer(u32 layer) { m_layer = layer; } // from when it comes on the screen next
    u32 GetShownTime() const { return m_shownTime; }
    void CountAsNew(); // as if it had come on the screen just now
    u32 GetDepth() const { return m_depth; }
    bool IsTransparent() const { return m_transparent; }
    bool IsTranslucent() const { return m_translucent; }
    bool IsAlphaChannel() const { return m_alphaChannel; }
    bool IsBlended() const { return m_transparent || m_translucent || m_alphaChannel; }
    bool IsModal() const { return m_modal; }
    bool IsCloseOnOutsideClick() const { return m_closeOnOutsideClick; }
    bool HasOpaqueControls() const { return m_opaqueControls; }

    // opaqueControls: the controls are drawn unblended on top. All return the old value.
    bool SetTransparent(bool on, bool opaqueControls);
    bool SetTranslucent(bool on, bool opaqueControls);
    bool SetAlphaChannel(bool on, bool opaqueControls);
    bool SetModal(bool on); // excludes the next one
    bool SetCloseOnOutsideClick(bool on);
    bool SetDraggable(bool on);
    void BeginDrag(POINT grab) // the point of the window that stays under the pointer until the button is released
    {
        m_dragging = true;
        m_grab = grab;
    }
    void EndDrag() { m_dragging = false; }
    bool SetReleaseWhenHidden(bool on);
    void SetChromaKey(u8 red, u8 green, u8 blue); // on the colour and the composition surface, and on those made later

    // Null while the window has none: everybody who draws skips a missing surface.
    ozu_Surface* GetColourSurface() const { return m_colourSurface.get(); }
    ozu_Surface* GetAlphaSurface() const { return m_alphaSurface.get(); }
    ozu_Surface* GetCompositionSurface() const { return m_compositionSurface.get(); }
    i32 CreateSurfaces();   // what is missing
    void ReleaseSurfaces(); // when the window is marked release-when-hidden

    ozu_DirtyList& GetDirtyList() { return m_dirtyList; }
    void Invalidate(const RECT* rect); // null: the whole window
    void InvalidateRect(i32 left, i32 top, i32 right, i32 bottom);
    void Redraw(const RECT* rect);

    // Draws a part anew, from the back to the front. upTo and what lies in front of it are left out.
    void Repaint(const RECT& rect, const ozu_Region* upTo = nullptr);

    void Move(i32 x, i32 y) override;
    void Offset(i32 dx, i32 dy) override;
    void Resize(i32 width, i32 height) override;
    void Show() override;
    void Hide() override;
    void ResetMouseState() override;
    void DrawTree(const PaintRequest& paint) override;
    void Draw(const PaintRequest& paint) override;
    i32 AddChild(ozu_Region* child) override;
    void RemoveChild(i32 id) override;

    void OnInput(const ozu_MouseEvent& event) override;
    void OnLeftDragEnter(const ozu_MouseEvent& event) override;
    void OnLeftDragLeave(const ozu_MouseEvent& event) override;
    void OnLeftDragInside(const ozu_MouseEvent& event) override;
    void OnLeftDragOutside(const ozu_MouseEvent& event) override;
    void OnLeftDownInside(const ozu_MouseEvent& event) override;
    void OnLeftDownOutside(const ozu_MouseEvent& event) override;
    void OnLeftUpInside(const ozu_MouseEvent& event) override;
    void OnLeftUpOutside(const ozu_MouseEvent& event) override;

protected:
    virtual i32 CreateColourSurface();
    virtual i32 CreateAlphaSurface();
    virtual i32 CreateCompositionSurface();

private:
    void Init(u32 depth, u32 layer);
    i32 InitFromLdl(const char* name);
    bool SetBlending(bool* kind, bool on, bool opaqueControls);
    void DeleteSurfaces();
    void DeleteAlphaSurface();
    void DeleteCompositionSurface();
    void InvalidateScreen(const RECT& before); // where the window was and where it is

    std::unique_ptr<ozu_Surface> m_colourSurface;
    std::unique_ptr<ozu_Surface> m_alphaSurface;
    std::unique_ptr<ozu_Surface> m_compositionSurface;
    ozu_DirtyList m_dirtyList; // in window coordinates
    u32 m_depth = 0;
    u32 m_layer = 0;
    u32 m_shownTime = 0;
    bool m_opaqueControls = false;
    bool m_transparent = false;
    bool m_translucent = false;
    bool m_alphaChannel = false;
    bool m_modal = false;
    bool m_closeOnOutsideClick = false;
    bool m_draggable = false;
    bool m_releaseWhenHidden = false;
    u32 m_colourKey = 0, m_compositionKey = 0; // remembered while there are no surfaces

    bool m_dragging = false;
    POINT m_grab;
    RECT m_dragArea; // the window's extent at construction
};
