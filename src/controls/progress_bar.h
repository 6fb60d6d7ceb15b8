// Shows that something goes on: a piece of colour or picture that grows out of the left or lower edge, runs across and
// shrinks into the far one while the value goes from 0 to the maximum. Subclasses that show how far something has come
// replace GetBarExtent.
#pragma once

#include "media/forward.h"
#include "ui/control.h"

class ozu_ProgressBar : public ozu_Control
{
public:
    enum class Orientation { Horizontal, Vertical };
    enum class Type { Still, Looping, BackAndForth }; // how the value moves by itself

    ozu_ProgressBar(i32* result, i32 id, const char* block);
    ozu_ProgressBar(i32* result, i32 id, i32 x, i32 y, i32 width, i32 height);
    ~ozu_ProgressBar() override;

    // The setters return the previous value, these two also k_Missing for a value above the maximum or below 0.
    i32 GetValue() const { return m_value; }
    i32 GetMaxValue() const { return m_maximum; }
    i32 SetValue(i32 value);
    i32 SetMaxValue(i32 value); // below 1 the bar is empty and stands still

    Orientation SetOrientation(Orientation orientation);
    Type SetType(Type type);
    i32 SetValuesPerSecond(i32 speed); // a bar that goes back and forth turns the sign at each end
    i32 GetValuesPerSecond() const { return m_valuesPerSecond; }
    u32 SetBarColor(u32 colour); // 0x00BBGGRR, where the bar has no picture
    u32 GetBarColor() const { return m_colour; }
    const void* SetBarImage(const char* name); // null: none. Returns the previous picture, only to compare

    void Draw(const PaintRequest& paint) override;
    void Tick() override;

    // Where the bar begins and ends, as parts of its length.
    virtual void GetBarExtent(f64* start, f64* end) const;
    virtual i32 DrawBar(ozu_Surface* surface, const RECT& rect); // the bar alone

protected:
    f64 GetFraction() const; // the value as a part of the maximum, 0 to 1

private:
    i32 InitFromLdl(const char* block);

    Orientation m_orientation = Orientation::Horizontal;
    Type m_type = Type::Still;
    i32 m_value = 0;
    i32 m_maximum = 100;
    i32 m_valuesPerSecond = 50;
    ozu_Image* m_image = nullptr; // one use of the image cache
    u32 m_colour = 0xC0C0C0;
    u32 m_lastUpdate = 0;
    bool m_ticked = false;
};
