/*
 * Measures and draws text with fonts from the cache and reads the result back from small surfaces.
 * FindInk turns a drawn surface into the rectangle of its coloured pixels, and the tests compare
 * that with positions worked out from the font's own widths, ascent and line height. Courier
 * serves where equal widths make columns countable. GetFont notes each font it loads, and the
 * destructor gives them back to the cache.
 */
#include "media/text/font.h"

#include "media/pixels/surface.h"
#include "media/text/text_base.h"
#include "support/pixels.h"
#include "support/rects.h"
#include "support/ui_test.h"

#include <cstring>
#include <set>
#include <thread>

using namespace text_format;

class FontTest : public UiTest
{
protected:
    static constexpr u32 k_White = 0xFFFFFF;

    ~FontTest() override
    {
        // A font loaded twice stands here twice, since each Load needs a Release of its own.
        for (ozu_Font* font : m_fonts)
            m_ui.GetFontCache()->Release(font);
    }

    ozu_Font& GetFont(const char* key)
    {
        ozu_Font* font = m_ui.GetFontCache()->Load(key);
        if (font == nullptr)
            throw std::runtime_error(std::string("no font ") + key);
        m_fonts.push_back(font);
        return *font;
    }

    std::string ReadFace(const char* name)
    {
        const auto bytes = m_machine.GetFiles().Read(m_machine.GetFiles().FontPath(name));
        return { bytes->begin(), bytes->end() };
    }

    ozu_Surface& MakeSurface() { return New<ozu_DirectSurface>(200u, 100u, 16u); }

    // The smallest rectangle that holds all pixels that are not black.
    static RECT FindInk(const ozu_Surface& surface, RECT where)
    {
        // Starts inside out, so the first coloured pixel sets all four sides. With no such pixel
        // it stays so: an empty surface gives 200, 100, 0, 0, not an empty rectangle at the
        // origin.
        RECT ink { where.right, where.bottom, where.left, where.top };
        for (i32 y = where.top; y < where.bottom; ++y) {
            for (i32 x = where.left; x < where.right; ++x) {
                if (GetPixel(surface, x, y) != 0)
                    ink = { std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
                        std::max(ink.bottom, y + 1) };
            }
        }
        return ink;
    }
    static RECT FindInk(const ozu_Surface& surface) { return FindInk(surface, { 0, 0, 200, 100 }); }

private:
    std::vector<ozu_Font*> m_fonts;
};

TEST_F(FontTest, FacesComeFromTheGameOrTheMachine)
{
    ozu_FontCache& fonts = *m_ui.GetFontCache();
    // The file is Courier under another name, so the equal widths further down prove that this
    // very file was opened and no substitute face.
    WriteGameFile("FACES\\HAND.TTF", ReadFace("cour.ttf"));
    WriteGameFile("FACES\\BROKEN.TTF", ReadFace("cour.ttf").substr(0, 1000));
    fonts.AddSearchPath("faces\\");

    // The third to fifth keys have a size of zero, below zero or far too large; the last two lack
    // the fields after the name.
    for (const char* key : { "nosuch.ttf|12|0|0", "broken.ttf|12|0|0", "arial.ttf|0|0|0", "arial.ttf|-3|0|0",
             "arial.ttf|99999|0|0", "arial.ttf", "" })
        EXPECT_EQ(fonts.Load(key), nullptr) << key;

    const std::string path = m_gameFolder.GetPath() / "FACES/HAND.TTF";
    EXPECT_EQ(fonts.Load((path + "|12|0|0").c_str()), nullptr);
    EXPECT_EQ(fonts.Load("faces\\hand.ttf|12|0|0"), nullptr);

    ozu_Font& hand = GetFont(ozu_Font::MakeKey("hand.ttf", 12, 0, 0).c_str());
    EXPECT_EQ(hand.GetPointSize(), 12);
    EXPECT_EQ(hand.GetStringWidth("ill"), hand.GetStringWidth("WWW")) << "not the face of the folder";
    EXPECT_EQ(&hand, &GetFont("hand.ttf|12|0|0"));
    EXPECT_NE(&hand, &GetFont("hand.ttf|12|1|0"));
    EXPECT_GT(GetFont("hand.ttf|24|0|0").GetLineHeight(), hand.GetLineHeight());
}

// All characters of this face are equally wide.
TEST_F(FontTest, LinesBreakWhereReadersExpectIt)
{
    ozu_Font& font = GetFont("cour.ttf|10|0|0");
    const i32 width = font.GetStringWidth("m");
    using Lines = std::vector<std::string>;
    // With room for 8 the first line takes its blank in, with room for 7 the blank hangs over and
    // the break is the same. A word longer than the line is cut every 6 characters if breakWords
    // is set and stays whole otherwise. With no room at all one character is still taken, so
    // measuring goes on.
    const struct
    {
        const char* text;
        i32 room; // in characters
        bool breakWords, charWrap;
        Lines lines;
    } k_Cases[] = {
        { "one two three", 8, true, false, { "one two ", "three" } },
        { "one two three", 7, true, false, { "one two ", "three" } }, // a blank may hang over
        { "one\n\ntwo", 8, true, false, { "one\n", "\n", "two" } },
        { "one\r\ntwo", 3, true, false, { "one\r\n", "two" } },
        { "to internationalise", 6, true, false, { "to ", "intern", "ationa", "lise" } },
        { "to internationalise it", 6, false, false, { "to ", "internationalise ", "it" } },
        { "one two", 5, true, true, { "one t", "wo" } },
        { "one", 0, true, false, { "o", "n", "e" } },
    };
    for (const auto& c : k_Cases) {
        Lines lines;
        const char* end = c.text + std::strlen(c.text);
        // MeasureText moves cursor to the start of the next line, so begin to cursor is one line.
        // The limit of nine lines ends the loop should the cursor not move.
        for (const char* cursor = c.text; cursor != end && lines.size() < 9;) {
            const char* begin = cursor;
            RECT rect { 0, 0, c.room * width, 0 };
            POINT pen;
            EXPECT_EQ(font.MeasureText(&rect, &pen, nullptr, nullptr, &cursor, end, c.breakWords, c.charWrap), 0);
            lines.emplace_back(begin, cursor);
        }
        EXPECT_EQ(lines, c.lines) << c.text;
    }
    EXPECT_EQ(font.GetStringWidth("one\ntwo"), 6 * width) << "one line where nobody wraps";
    EXPECT_EQ(font.GetStringWidth(nullptr), 0);
}

TEST_F(FontTest, TabsLeadToTheSameStopsInMeasuringAndDrawing)
{
    ozu_Font& font = GetFont("cour.ttf|10|0|0");
    const i32 width = font.GetStringWidth("m");
    // Stops lie four characters apart: after two letters the tab leads to 4 and the last letter
    // ends at 5. A tab that stands on a stop goes on to the next, so four letters, a tab and a
    // letter end at 9.
    EXPECT_EQ(font.GetStringWidth("mm\tm"), 5 * width);
    EXPECT_EQ(font.GetStringWidth("mmmm\tm"), 9 * width);

    ozu_Surface& surface = MakeSurface();
    RECT rect { 3, 0, 200, 20 };
    font.DrawString(&surface, &rect, nullptr, "\tm", k_Left, k_White, 0);
    POINT end;
    EXPECT_TRUE(font.GetEndPosition(&end));
    // Stops are counted from the rectangle's left side, 3, not from the surface's.
    EXPECT_EQ(end.x, 3 + 5 * width);
    EXPECT_GE(FindInk(surface).left, 3 + 4 * width);

    font.SetTabWidth(0);
    EXPECT_EQ(font.GetStringWidth("mm\tm"), 3 * width);

    const char* line = "m\tm";
    POINT pen;
    i32 top = 0;
    font.MeasureText(nullptr, &pen, &top, nullptr, &line, line + 3, false, false);
    // top is measured from the baseline and is negative above it, so adding the ascent gives the
    // row of the surface.
    EXPECT_EQ(font.GetAscent() + top, FindInk(surface).top) << "a tab is as low as a blank";
}

TEST_F(FontTest, TextStandsWhereItsFlagsSay)
{
    ozu_Font& font = GetFont("arial.ttf|10|0|0");
    const RECT box { 50, 10, 150, 90 };
    const char* line = "HHH";
    const i32 width = font.GetStringWidth(line);
    const i32 middle = 10 + (80 - font.GetLineHeight()) / 2;
    const struct
    {
        const char* text;
        // With both k_Left and k_Right set, left wins; with no flag the text stands at the top
        // left.
        u32 flags;
        i32 x, y; // top left corner of the text
    } k_Cases[] = {
        { line, 0, 50, 10 },
        { line, k_Left | k_Right, 50, 10 },
        { line, k_Right, 150 - width, 10 },
        { line, k_Center, 50 + (100 - width) / 2, 10 },
        { line, k_Center | k_VertCenter, 50 + (100 - width) / 2, middle },
        { "HHH\nHHH", k_Left | k_VertCenter | k_WordWrap, 50, 10 + (80 - 2 * font.GetLineHeight()) / 2 },
    };
    // A letter's ink need not begin exactly where its text begins. Taking that distance from one H
    // drawn at the origin lets the cases compare the corner of the text itself.
    const POINT letter = [&] {
        ozu_Surface& surface = MakeSurface();
        font.DrawString(&surface, nullptr, nullptr, "H", 0, k_White, 0);
        const RECT ink = FindInk(surface);
        return POINT { ink.left, ink.top };
    }();
    for (const auto& c : k_Cases) {
        ozu_Surface& surface = MakeSurface();
        RECT rect = box;
        EXPECT_EQ(font.DrawString(&surface, &rect, nullptr, c.text, c.flags, k_White, 0), 0);
        const RECT ink = FindInk(surface);
        EXPECT_EQ(POINT(ink.left - letter.x, ink.top - letter.y), POINT(c.x, c.y)) << c.text << c.flags;
    }

    ozu_Surface& surface = MakeSurface();
    RECT rect = box;
    EXPECT_EQ(font.DrawString(&surface, &rect, nullptr, line, k_Full, k_White, 0), 0);
    EXPECT_EQ(FindInk(surface), RECT(200, 100, 0, 0)) << "nobody spreads text over the line";
}

// Each line ends at the edge, and none runs out on the other side, wherever the rectangle lies.
TEST_F(FontTest, WrappedLinesKeepToTheRightEdge)
{
    ozu_Font& font = GetFont("cour.ttf|9|0|0");
    ozu_Surface& surface = MakeSurface();
    RECT rect { 100, 0, 180, 100 };
    font.DrawString(&surface, &rect, nullptr, "HHHH HH  HHHHHHHH HHHHH H", k_Right | k_WordWrap, k_White, 0);
    const RECT all = FindInk(surface);
    EXPECT_GE(all.left, 100);
    EXPECT_LE(all.right, 180);
    // Blanks at a break must not push the letters away from the edge, so the first three lines
    // have to end on the same column.
    for (i32 line = 0; line < 3; ++line) {
        const i32 top = line * font.GetLineSpacing();
        EXPECT_EQ(FindInk(surface, { 0, top, 200, top + font.GetLineSpacing() }).right, all.right) << line;
    }
}

TEST_F(FontTest, OnlyTheClipIsTouched)
{
    ozu_Font& font = GetFont("arialbd.ttf|24|0|0");
    ozu_Surface& surface = MakeSurface();
    RECT rect { -20, -10, 400, 300 };
    RECT clip { 15, 12, 33, 21 };
    EXPECT_EQ(font.DrawString(&surface, &rect, &clip, "MMMMMM\nMMMM", k_Left | k_WordWrap, k_White, 3), 0);
    const RECT ink = FindInk(surface);
    EXPECT_TRUE(ink.left >= 15 && ink.top >= 12 && ink.right <= 33 && ink.bottom <= 21) << testing::PrintToString(ink);
    // An undrawn surface would pass the check above, as its inside-out rectangle 200, 100, 0, 0
    // meets all four conditions; this one demands some ink.
    EXPECT_LT(ink.left, ink.right);

    ozu_Surface& bytes = New<ozu_Surface>(20u, 20u, 8u);
    EXPECT_EQ(font.DrawString(&bytes, nullptr, nullptr, "M", 0, k_White, 0), result::k_Missing);
}

// The bar under a blank has the text's own colour; an edge of a letter mixes it with what lies below in four steps.
TEST_F(FontTest, ColoursAreThoseOfTheSurface)
{
    const struct
    {
        bool direct; // in the screen's layout, else 5-5-5
        // The colour 0x5080FF is red 0xFF, green 0x80 and blue 0x50. In 5-6-5 that is 31, 32 and
        // 10, packed as 0xFC0A; in 5-5-5 it is 31, 16 and 10, packed as 0x7E0A.
        u16 colour;
    } k_Cases[] = { { true, 0xFC0A }, { false, 0x7E0A } };
    ozu_Font& font = GetFont("arial.ttf|18|0|0");
    for (const auto& c : k_Cases) {
        ozu_Surface& surface = c.direct ? MakeSurface() : New<ozu_Surface>(200u, 100u, 16u);
        EXPECT_EQ(font.DrawString(&surface, nullptr, nullptr, " S", 0, 0x5080FF, 2), 0);
        const i32 bar = font.GetAscent() + 2;
        EXPECT_EQ(FindInk(surface, { 0, bar, 4, 100 }), RECT(0, bar, 4, bar + 2));
        EXPECT_EQ(GetPixel(surface, 0, bar), c.colour);

        std::set<u16> shades;
        for (i32 y = 0; y < 30; ++y) {
            for (i32 x = 0; x < 40; ++x)
                shades.insert(GetPixel(surface, x, y));
        }
        // These are black, three mixtures and the full colour.
        EXPECT_EQ(shades.size(), 5u);
    }
}

TEST_F(FontTest, TextGoesOntoASurfaceThatItsCallerHasLocked)
{
    ozu_Font& font = GetFont("arial.ttf|10|0|0");
    ozu_Surface& surface = MakeSurface();
    // The lock covers 5 by 5 pixels and the text is wider, so drawing must reach beyond the
    // caller's rectangle and still not end the caller's lock.
    const RECT corner { 0, 0, 5, 5 };
    u8* pixels = nullptr;
    ASSERT_EQ(surface.Lock(&corner, &pixels), 0);
    EXPECT_EQ(font.DrawString(&surface, nullptr, nullptr, "text", 0, k_White, 1), 0);
    EXPECT_NE(surface.GetLockedBits(), nullptr) << "the lock is still the caller's";
    surface.Unlock(pixels, &corner);
    EXPECT_GT(FindInk(surface).right, 5);
}

// The loading screen writes beside the main thread, some of it under a lock of its own.
using FontThreadsTest = FontTest;

TEST_F(FontThreadsTest, TwoThreadsWriteWithOneFont)
{
    ozu_Font& font = GetFont("arial.ttf|10|0|0");
    ozu_Surface& shared = MakeSurface();
    const auto write = [&](i32 y) {
        for (i32 i = 0; i < 200; ++i) {
            const RECT row { 0, y, 200, y + 20 };
            u8* pixels = nullptr;
            // Odd rounds draw under a lock of the thread's own row and even ones leave locking to
            // DrawString, so both ways meet in the two threads. The rows do not overlap, and each
            // round repeats the same text in the same place, so the end result must not depend on
            // timing.
            const bool locks = i % 2 != 0;
            if (locks) {
                ASSERT_EQ(shared.Lock(&row, &pixels), 0);
            }
            RECT rect = row;
            EXPECT_EQ(font.DrawString(&shared, &rect, nullptr, "loading \t...", k_Center, 0xFFFFFF, 0), 0);
            EXPECT_GT(font.GetStringWidth("loading"), 0);
            if (locks)
                shared.Unlock(pixels, &row);
        }
    };
    std::thread other(write, 0);
    write(50);
    other.join();

    const RECT above = FindInk(shared, { 0, 0, 200, 50 });
    const RECT below = FindInk(shared, { 0, 50, 200, 100 });
    EXPECT_EQ(RECT(above.left, above.top + 50, above.right, above.bottom + 50), below);
}
