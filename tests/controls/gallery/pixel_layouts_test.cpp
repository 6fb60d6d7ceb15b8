// Both kinds of 16-bit screens show the same page.
#include "controls/gallery/gallery.h"
#include "controls/static.h"

#include <cstdlib>

namespace {

class Page : public GalleryTest
{
public:
    explicit Page(bool green6)
        : GalleryTest({ .display = { .green6 = green6 } })
    { }

    // Buttons and texts with half a note before them. Colours as 0xRRGGBB.
    std::vector<u32> Show(const std::string& picture)
    {
        Open("simple");
        AddLayout("veil {\nbool\ttranslucent\tTRUE\nint\txpix\t170\nint\typix\t90\nint\twidthpix\t290\n"
                  "int\theightpix\t176\nnote :panel {\nint\typix\t0\nstring\ttext\t\"A note on glass\"\n}\n}\n");
        // The layout must be added before this, as the window and its note are made from the
        // blocks of these names.
        auto& window = New<ozu_Window>(ozu_UniqueId(), "veil", 0u, 0u);
        window.AddChild(&New<ozu_Static>(ozu_UniqueId(), "veil.note"));
        m_ui.AddWindow(&window);
        Run(20);
        Save(picture);

        std::vector<u32> colours;
        for (i32 y = 0; y < 480; ++y) {
            for (i32 x = 0; x < 640; ++x)
                colours.push_back(MachineTest::ColorAt(x, y));
        }
        return colours;
    }

private:
    // A gtest fixture is abstract without a body. An empty one lets the test below make pages
    // itself, one for each kind of screen.
    void TestBody() override { }
};

i32 GetDistance(u32 a, u32 b, u32 shift)
{
    return std::abs(static_cast<i32>(a >> shift & 0xFF) - static_cast<i32>(b >> shift & 0xFF));
}

} // namespace

TEST(PixelLayouts, APageLooksTheSameInBoth)
{
    // The first Page is a temporary that is gone before the second is built, so the two never
    // exist at the same time.
    const std::vector<u32> wide = Page(true).Show("page_565"), narrow = Page(false).Show("page_555");
    for (std::size_t i = 0; i < wide.size(); ++i) {
        // A step of a five-bit channel is 8 of 256, so that much may differ. Show stores row by
        // row, which gives the place: index 1285 is 5, 2.
        for (const u32 shift : { 0, 8, 16 })
            ASSERT_LE(GetDistance(wide[i], narrow[i], shift), 8) << i % 640 << ", " << i / 640;
    }
}
