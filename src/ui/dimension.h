// The placement rule of a region: each value in pixels or per cent of the parent, the position counted from one of its
// edges or from the middle.
#pragma once

#include "core/base/object.h"

#include <optional>

class ozu_Region;

class ozu_Dimension : public ozu_Base
{
public:
    enum class Anchor { Start, Center, End };

    explicit ozu_Dimension(ozu_Region* parent);

    ozu_Region* GetParent() const { return m_parent; }
    ozu_Region* SetParent(ozu_Region* parent); // returns the previous one

    void SetXAnchorLeft() { m_x.anchor = Anchor::Start; }
    void SetXAnchorCenter() { m_x.anchor = Anchor::Center; }
    void SetXAnchorRight() { m_x.anchor = Anchor::End; }
    void SetYAnchorTop() { m_y.anchor = Anchor::Start; }
    void SetYAnchorCenter() { m_y.anchor = Anchor::Center; }
    void SetYAnchorBottom() { m_y.anchor = Anchor::End; }

    // true: pixels, false: per cent. The stored value is not converted.
    void SetXPix(bool pixels) { m_x.percentPosition = !pixels; }
    void SetYPix(bool pixels) { m_y.percentPosition = !pixels; }
    void SetWidthPix(bool pixels) { m_x.percentSize = !pixels; }
    void SetHeightPix(bool pixels) { m_y.percentSize = !pixels; }
    bool IsXPix() const { return !m_x.percentPosition; }
    bool IsYPix() const { return !m_y.percentPosition; }
    bool IsWidthPix() const { return !m_x.percentSize; }
    bool IsHeightPix() const { return !m_y.percentSize; }

    // As stored, in their own units.
    void SetValues(i32 x, i32 y, i32 width, i32 height);
    i32 GetXValue() const { return m_x.position; }
    i32 GetYValue() const { return m_y.position; }
    i32 GetWidthValue() const { return m_x.size; }
    i32 GetHeightValue() const { return m_y.size; }

    // In pixels; the setters convert back into the stored unit and anchor.
    i32 GetX() const;
    i32 GetY() const;
    i32 GetWidth() const;
    i32 GetHeight() const;
    void Compute(i32* x, i32* y, i32* width, i32* height) const;
    void SetX(i32 pixels);
    void SetY(i32 pixels);
    void SetWidth(i32 pixels);
    void SetHeight(i32 pixels);

private:
    // One direction. extent is the parent's size in it; without a parent the stored values are pixels.
    struct Axis
    {
        i32 GetPosition(std::optional<i32> extent) const;
        i32 GetSize(std::optional<i32> extent) const;
        void SetPosition(i32 pixels, std::optional<i32> extent);
        void SetSize(i32 pixels, std::optional<i32> extent);

        Anchor anchor = Anchor::Start;
        bool percentPosition = false;
        bool percentSize = false;
        i32 position = 0;
        i32 size = 0;
    };

    std::optional<i32> GetParentWidth() const;
    std::optional<i32> GetParentHeight() const;

    Axis m_x, m_y;
    ozu_Region* m_parent = nullptr;
};
