/*
 * Checks the progress bar from its layout attributes through its value and extent to the drawn
 * pixels and the clock. The value and the maximum decide where the coloured block starts and ends,
 * as fractions of the length, and drawing turns these into a filled or a cut-out stretch. Each
 * check of pixels or animation has to run the UI first, since nothing is drawn or advanced in
 * between.
 */
#include "controls/progress_bar.h"

#include "media/resources/image.h"
#include "media/resources/named_cache.h"
#include "support/ui_test.h"

namespace {

class ProgressBarTest : public ControlTest
{
protected:
    ProgressBarTest() { m_player.MoveTo({ 400, 300 }); }

    // The colours along the middle of a bar that lies at (10, 10), from its start to its end.
    std::string Look(const ozu_ProgressBar& bar, bool vertical = false)
    {
        Run(10);
        std::string look;
        const i32 length = vertical ? bar.GetHeight() : bar.GetWidth();
        for (i32 i = 0; i < length; ++i) {
            // A vertical bar is read from its bottom row upwards, because that is where it starts.
            const u32 colour = vertical ? ColorAt(20, 10 + length - 1 - i) : ColorAt(10 + i, 20);
            // A full channel of 255 is read back as 0xF8, so red and blue are compared with that
            // and not with 0xFF.
            look += colour == 0 ? '.' : colour == 0xF80000 ? 'r' : colour == 0x0000F8 ? 'b' : '?';
        }
        return look;
    }
};

} // namespace

TEST_F(ProgressBarTest, LayoutSaysWhatItStartsWith)
{
    const struct
    {
        const char* attributes;
        // A maximum below the value is not taken: 80 with a maximum of 50 keeps the value 80 and
        // leaves the maximum at 100. Negative numbers leave 0 and 100.
        i32 value, maximum, speed;
        // Blue is the high byte and red the low one. Naming one channel sets the others to 0, and
        // only the low byte counts: red 257 becomes 1, which with green 2 gives 0x000201.
        u32 colour;
    } k_Cases[] = {
        { "", 0, 100, 50, 0xC0C0C0 },
        { "int maxvalue 50\nint curvalue 80\n", 80, 100, 50, 0xC0C0C0 },
        { "int maxvalue -1\nint curvalue -5\n", 0, 100, 50, 0xC0C0C0 },
        { "int barcolorblue 255\n", 0, 100, 50, 0xFF0000 },
        { "int barcolorred 257\nint barcolorgreen 2\nint valuespersecond 7\n", 0, 100, 7, 0x000201 },
        { "string valuespersecond \"fast\"\n", 0, 100, 50, 0xC0C0C0 },
    };
    for (const auto& c : k_Cases) {
        const auto& bar = Make<ozu_ProgressBar>(c.attributes);
        EXPECT_EQ(bar.GetValue(), c.value) << c.attributes;
        EXPECT_EQ(bar.GetMaxValue(), c.maximum) << c.attributes;
        EXPECT_EQ(bar.GetValuesPerSecond(), c.speed) << c.attributes;
        EXPECT_EQ(bar.GetBarColor(), c.colour) << c.attributes;
    }
}

TEST_F(ProgressBarTest, TheBarRunsFromOneEdgeToTheOther)
{
    auto& bar = Make<ozu_ProgressBar>();
    const struct
    {
        i32 value;
        // The block has no width at either end and is widest in the middle, 0.55 of the length.
        // The two halves mirror each other: 0.025 to 0.085 at 125 becomes 0.915 to 0.975 at 875.
        f64 start, end;
    } k_Cases[]
        = { { 0, 0, 0 }, { 125, 0.025, 0.085 }, { 250, 0.0625, 0.2125 }, { 375, 0.1125, 0.4975 }, { 500, 0.225, 0.775 },
              { 625, 0.5025, 0.8875 }, { 750, 0.7875, 0.9375 }, { 875, 0.915, 0.975 }, { 1000, 1, 1 } };
    bar.SetMaxValue(1000);
    for (const auto& c : k_Cases) {
        f64 start = -1, end = -1;
        EXPECT_GE(bar.SetValue(c.value), 0);
        bar.GetBarExtent(&start, &end);
        EXPECT_DOUBLE_EQ(start, c.start) << c.value;
        EXPECT_DOUBLE_EQ(end, c.end) << c.value;
    }
    EXPECT_EQ(bar.SetValue(1001), result::k_Missing);
    EXPECT_EQ(bar.SetMaxValue(999), result::k_Missing);
    EXPECT_EQ(bar.GetValue(), 1000);

    // Nothing to do at all, and a value that the layout put above the maximum.
    f64 start = -1, end = -1;
    // The value has to drop first, as a maximum below the current value is refused.
    bar.SetValue(0);
    bar.SetMaxValue(0);
    bar.GetBarExtent(&start, &end);
    EXPECT_EQ(end, 0);
    Make<ozu_ProgressBar>("int curvalue 500\n").GetBarExtent(&start, &end);
    EXPECT_EQ(start, 1);
}

TEST_F(ProgressBarTest, ABarIsFilledOrCutOutOfItsPicture)
{
    WritePicture("bar.tga", 40, 40, [](u32 x, u32 y) { return x < y ? 0xFFFF0000 : 0xFF0000FF; });
    const struct
    {
        const char* attributes;
        bool vertical;
        // Half of the maximum spans 0.225 to 0.775, which is pixels 9 to 30 of 40. Across, the
        // picture is read in its row 10, so only pixel 9 is red. Upwards it is read in column 10
        // from row 30 to row 9, so the last two are blue. A missing picture falls back to the
        // plain colour.
        std::string look;
    } k_Cases[] = {
        { "", false, std::string(9, '.') + std::string(22, 'r') + std::string(9, '.') },
        { "string orientation \"vertical\"\n", true, std::string(9, '.') + std::string(22, 'r') + std::string(9, '.') },
        { "string barimage \"bar.tga\"\n", false,
            std::string(9, '.') + std::string(1, 'r') + std::string(21, 'b') + std::string(9, '.') },
        { "string barimage \"bar.tga\"\nstring orientation \"vertical\"\n", true,
            std::string(9, '.') + std::string(20, 'r') + std::string(2, 'b') + std::string(9, '.') },
        { "string barimage \"none.tga\"\n", false, std::string(9, '.') + std::string(22, 'r') + std::string(9, '.') },
    };
    for (const auto& c : k_Cases) {
        auto& bar = Make<ozu_ProgressBar>(
            std::string("int widthpix 40\nint heightpix 40\nint curvalue 50\nint barcolorred 255\n") + c.attributes);
        EXPECT_EQ(Look(bar, c.vertical), c.look) << c.attributes;
        // The next bar takes the same place, and the picture must be released before the cache is
        // counted.
        delete &bar;
    }
    EXPECT_EQ(m_ui.GetImageCache()->GetCount(), 0u) << "pictures stay behind";
}

TEST_F(ProgressBarTest, AnimatedBarsKeepTheirOwnTime)
{
    auto& back = Make<ozu_ProgressBar>("string type \"BackAndForth\"\nint curvalue 98\n");
    auto& loop = Make<ozu_ProgressBar>("string type \"loop\"\nint curvalue 99\nint valuespersecond 100\n");
    auto& still = Make<ozu_ProgressBar>("int curvalue 5\n");
    RunFrame();
    Run(10); // half a step for the first
    EXPECT_EQ(back.GetValue(), 98);
    EXPECT_EQ(loop.GetValue(), 100);
    Run(50);
    EXPECT_EQ(back.GetValue(), 100); // 99, 100, and 101 is the way back
    EXPECT_EQ(back.GetValuesPerSecond(), -50);
    // One step every 10 ms: from 100 the five steps are 0, 1, 2, 3 and 4.
    EXPECT_EQ(loop.GetValue(), 4);
    Run(200);
    EXPECT_EQ(back.GetValue(), 90);
    EXPECT_EQ(still.GetValue(), 5);
}
