/*
 * Writes pictures of 3 by 2 pixels in several file forms, loads them and compares the pixels with
 * the source colours packed for the current screen. ImageTest covers single images, from loose
 * files and from archives, whole and damaged. ImageBaseTest covers the sets of images that a
 * control takes from its layout block, and how they are counted, shared and drawn. Both need the
 * root that the fixture makes first, since its screen decides the pixel layout and its cache holds
 * the shared images.
 */
#include "media/resources/image.h"

#include "core/layout/layout.h"
#include "media/pixels/blitter.h"
#include "media/resources/file_formats.h"
#include "media/resources/image_base.h"
#include "media/resources/named_cache.h"
#include "media/resources/record_archive.h"
#include "packer/record_archive_writer.h"
#include "picture_files.h"
#include "support/machine_test.h"
#include "support/mutation.h"
#include "support/pixels.h"
#include "ui/ui.h"

// A UI root whose screen has the pixel layout that a test wants.
class TestRoot : public ozu_UI
{
public:
    explicit TestRoot(i32* result)
        : ozu_UI(result, 0, 64, 48, 16, nullptr)
    {
        SetFileFormats(&m_files);
        SetBlitter(&m_blitter);
    }

    void UseRgb555()
    {
        i32 result;
        // A plain ozu_Surface has 5-5-5 pixels, while the root starts with 5-6-5. Loading follows
        // the screen surface, so images loaded from now on take the new layout.
        SetScreenSurface(std::unique_ptr<ozu_Surface>(Make<ozu_Surface>(&result, 64u, 48u, 16u)));
    }

private:
    ozu_FileFormats m_files;
    ozu_Blitter m_blitter;
};

class ImageTest : public MachineTest
{
protected:
    ImageTest()
        : m_root(Make<TestRoot>(&m_result))
    { }

    std::unique_ptr<ozu_Image> Load(const char* path, i32 expected = result::k_Ok)
    {
        i32 result = result::k_Ok;
        std::unique_ptr<ozu_Image> image(Make<ozu_Image>(&result, path));
        if (image != nullptr) {
            result = image->Load();
            // A failed picture is not taken for a loaded one the second time.
            EXPECT_EQ(image->Load(), result) << path;
            EXPECT_EQ(image->GetSurface() != nullptr, result == result::k_Ok) << path;
        }
        EXPECT_EQ(result, expected) << path;
        return image;
    }

    static void ExpectPicture(const ozu_Image& image, const std::string& what, bool flipped = false)
    {
        ASSERT_EQ(image.GetWidth(), k_PictureWidth) << what;
        ASSERT_EQ(image.GetHeight(), k_PictureHeight) << what;
        for (u32 y = 0; y < k_PictureHeight; y++) {
            for (u32 x = 0; x < k_PictureWidth; x++) {
                const u32 colour = PixelOf(x, y, !flipped);
                EXPECT_EQ(GetPixel(*image.GetSurface(), x, y), RgbToScreenPixel(colour >> 16, colour >> 8, colour))
                    << what << ", pixel " << x << ", " << y;
            }
        }
    }

    // Must stay above m_root: members are initialised in this order, and making the root writes
    // its result here.
    i32 m_result = result::k_Ok;
    std::unique_ptr<TestRoot> m_root;
};

TEST_F(ImageTest, EveryFormOfAFileShowsTheSamePicture)
{
    // The last argument of WriteBmp is where the pixels begin: 54 is right behind the two headers,
    // 71 leaves a gap of 17 bytes, and 1078 and 54 + 24 make room for 256 and 6 colours of four
    // bytes. The second argument of WriteTga holds the flags, where 0x10 puts the top row first
    // and 0x08 stands for eight bits of alpha.
    const struct
    {
        const char* name;
        std::vector<u8> file;
        bool alpha = false;
    } k_Cases[] = {
        { "bottom-up.bmp", WriteBmp(24, false, 54) },
        { "top-down.bmp", WriteBmp(24, true, 54) },
        { "later pixels.bmp", WriteBmp(24, false, 71) },
        { "all colours.bmp", WriteBmp(8, false, 1078) },
        { "six colours.bmp", WriteBmp(8, true, 54 + 24) },
        { "bottom-up.tga", WriteTga(24, 0x00, false, 5) },
        { "bit 5 says nothing.tga", WriteTga(24, 0x20, false) },
        { "top-down.tga", WriteTga(24, 0x10, false) },
        { "packed.tga", WriteTga(24, 0x00, true) },
        { "alpha.tga2", WriteTga(32, 0x08, false), true },
        { "packed alpha.TGA", WriteTga(32, 0x18, true), true },
    };
    for (const bool rgb555 : { false, true }) {
        if (rgb555)
            m_root->UseRgb555();
        for (const auto& c : k_Cases) {
            WriteGameFile(c.name, c.file);
            const auto image = Load(c.name);
            ExpectPicture(*image, c.name);
            const ozu_Surface* alpha = image->GetAlphaSurface();
            EXPECT_EQ(alpha, image->GetSurface()->GetAlphaSurface());
            ASSERT_EQ(alpha != nullptr, c.alpha) << c.name;
            if (alpha != nullptr) {
                // Index 1 is the second pixel of the top row, and one pitch further begins the
                // second row with the fourth pixel. Alpha grows by 0x40 per pixel, so they have
                // 0x40 and 3 * 0x40 = 0xC0.
                EXPECT_EQ(alpha->GetBits()[1], 0x40);
                EXPECT_EQ(alpha->GetBits()[alpha->GetPitch()], 0xC0);
            }
        }
    }

    WriteGameFile("as it is.tga", WriteTga(16, 0x10, false));
    // Pixels of 16 bits are taken over unchanged, here the low half of the fourth colour, though
    // the screen has 5-5-5 by now.
    EXPECT_EQ(GetPixel(*Load("as it is.tga")->GetSurface(), 0, 1), static_cast<u16>(k_Picture[3]));
}

TEST_F(ImageTest, WhatCannotBeShownIsRefused)
{
    // file is a copy, so one changed byte gives a case of its own. In a bitmap, byte 30 belongs to
    // the compression and bytes 22 to 25 are the height: 3 asks for a row that is not there, and
    // 0x80 in the top byte makes the height hugely negative.
    const auto changed = [](std::vector<u8> file, std::size_t offset, u8 value) {
        file[offset] = value;
        return file;
    };
    auto cut = WriteTga(24, 0, true);
    cut.pop_back();
    const struct
    {
        const char* name;
        std::vector<u8> file;
        i32 result;
    } k_Cases[] = {
        { "magic.bmp", changed(WriteBmp(24, false, 54), 0, 'b'), 1 },
        { "compressed.bmp", changed(WriteBmp(24, false, 54), 30, 1), 1 },
        { "16.bmp", WriteBmp(16, false, 54), 1 },
        { "too high.bmp", changed(WriteBmp(24, false, 54), 22, 3), 1 },
        { "hugely high.bmp", changed(WriteBmp(24, false, 54), 25, 0x80), 1 },
        { "colour map.tga", changed(WriteTga(24, 0, false), 2, 1), 1 },
        { "8.tga", WriteTga(8, 0, false), 4 },
        { "15.tga", changed(WriteTga(16, 0, false), 16, 15), 1 },
        { "too wide.tga", changed(WriteTga(24, 0, false), 12, 4), 1 },
        { "too wide, packed.tga", changed(WriteTga(24, 0, true), 13, 0xFF), 3 },
        { "cut.tga", cut, 3 },
        { "empty.tga", {}, 1 },
        { "picture.png", {}, 3 },
        { "sound.avi", {}, 1 },
    };
    for (const auto& c : k_Cases) {
        WriteGameFile(c.name, c.file);
        Load(c.name, c.result);
    }
    Load(nullptr, 4);
    Load("missing.bmp", 1);
}

TEST_F(ImageTest, PicturesWithoutAFileComeFromTheArchives)
{
    auto newer = WriteRim(3, 2, 8, 0);
    newer[4] = 2;
    // WriteRim takes the width, the height, the bytes per row and the value of the first pixel.
    // Three pixels need 6 bytes, so a row of 4 is refused, as are negative sizes; a row of 8 has
    // one pixel of padding.
    WriteGameFile("rim565.zfs",
        WriteZfs({ { "panel.rim", WriteRim(3, 2, 8, 0x1000) }, { "opaque.rim", WriteRim(3, 2, 6, 0x2000) },
            { "loose.rim", WriteRim(1, 1, 2, 0x3000) }, { "narrow.rim", WriteRim(3, 2, 4, 0) },
            { "inside.rim", WriteRim(-3, -2, -6, 0) }, { "header.rim", { 'R', 'I', 'M', 'F' } },
            { "newer.rim", newer } }));
    WriteGameFile("rim555.zfs", WriteZfs({ { "panel.rim", WriteRim(3, 2, 8, 0x7000) } }));
    WriteGameFile(
        "alp.zfs", WriteZfs({ { "panel.alp", WriteAlp({ 1, 2, 3, 4, 5, 6 }) }, { "opaque.alp", WriteAlp({ 1, 2 }) } }));
    WriteGameFile("loose.bmp", WriteBmp(24, false, 54));

    {
        // No such file lies in the folder, so the name is looked up as panel.rim, without its
        // folders and ending and regardless of case.
        const auto panel = Load("ART\\shell/PANEL.tga");
        EXPECT_EQ(panel->GetWidth(), 3u);
        // The values count on through the padding: a row of 8 bytes holds four pixels, so pixel 1,
        // 1 is 4 + 1 = 5.
        EXPECT_EQ(GetPixel(*panel->GetSurface(), 1, 1), 0x1005);
        ASSERT_NE(panel->GetSurface()->GetAlphaSurface(), nullptr);
        EXPECT_EQ(panel->GetAlphaSurface()->GetBits()[4], 5);
        EXPECT_EQ(Load("opaque.bmp")->GetAlphaSurface(), nullptr); // its record is too short
        ExpectPicture(*Load("loose.bmp"), "loose.bmp");
        for (const char* name : { "narrow.bmp", "inside.bmp", "header.bmp", "newer.bmp", "missing.bmp" })
            Load(name, 1);
    }

    EXPECT_EQ(g_pImageArchive, nullptr); // closed with the last image
    // The block above has given up its images, and with them the archive was closed. The next
    // image therefore opens the archive for 5-5-5, whose panel begins with 0x7000.
    m_root->UseRgb555();
    EXPECT_EQ(GetPixel(*Load("panel.bmp")->GetSurface(), 0, 0), 0x7000);
}

TEST_F(ImageTest, PixelsAtOddAddressesAreCopied)
{
    // A row of 7 bytes puts the second row at an odd distance from the first, so pixels of one of
    // them lie at odd addresses. The surface's own pitch must be even again.
    WriteGameFile("rim565.zfs", WriteZfs({ { "panel.rim", WriteRim(3, 2, 7, 0x1000) } }));
    const auto panel = Load("panel.bmp");
    EXPECT_EQ(panel->GetSurface()->GetPitch() % 2, 0);
    EXPECT_EQ(GetPixel(*panel->GetSurface(), 2, 0), 0x1002);
}

TEST_F(ImageTest, DamagedPicturesAreRefused)
{
    WriteGameFile("empty.bmp", "");
    // A damaged file may still be a valid picture, so the result is not checked: loading just has
    // to come back. The inner function keeps name by value because it outlives the call that makes
    // it.
    const auto read = [this](const char* name) {
        return [this, name](std::span<const u8> file) {
            WriteGameFile(name, file);
            i32 result;
            std::unique_ptr<ozu_Image> image(Make<ozu_Image>(&result, name));
            image->Load();
        };
    };
    ReadDamaged(WriteBmp(24, false, 54), read("a.bmp"));
    ReadDamaged(WriteBmp(8, true, 78), read("a.bmp"));
    ReadDamaged(WriteTga(32, 0, false), read("a.tga"));
    ReadDamaged(WriteTga(24, 0, true), read("a.tga"));
    ReadDamaged(WriteZfs({ { "b.rim", WriteRim(3, 2, 6, 0) }, { "b.alp", WriteAlp({ 1, 2, 3, 4, 5, 6 }) } }),
        [&](std::span<const u8> file) {
            WriteGameFile("rim565.zfs", file);
            i32 result;
            // The image goes at the end of each round, which closes the archive, so the next
            // damaged file is opened anew.
            std::unique_ptr<ozu_Image> image(Make<ozu_Image>(&result, "b.bmp"));
            image->Load();
        });
}

// ---- the pictures of a control

class ImageBaseTest : public ImageTest
{
protected:
    ImageBaseTest()
    {
        for (const char* name : { "a.bmp", "b.bmp" })
            WriteGameFile(name, WriteBmp(24, false, 54));
        WriteGameFile("alpha.tga", WriteTga(32, 0, false));
    }

    static ldl_DataBlock& MakeBlock(const std::vector<std::pair<const char*, const char*>>& attributes)
    {
        static int s_count = 0;
        ldl_DataBlock* block = g_ldl->CreateBlock("control" + std::to_string(++s_count));
        for (const auto& [name, value] : attributes)
            block->DefineString(name, value);
        return *block;
    }

    static u32 CountLoaded() { return g_pUI->GetImageCache()->GetCount(); }
};

TEST_F(ImageBaseTest, GroupsAreCountedFromThePictures)
{
    // Counting stops at the first number without a picture, so image3 after a gap at 2 is neither
    // counted nor loaded. A positive numimagegroups takes the place of the count, up to a limit of
    // 1000, while -1 falls back to counting. A picture that is missing does not spoil the others.
    const struct
    {
        std::vector<std::pair<const char*, const char*>> attributes;
        i32 count, groups;
        u32 pictures;
    } k_Cases[] = {
        { {}, 0, 1, 0 },
        { { { "image0", "a.bmp" }, { "DisabledImage1", "b.bmp" }, { "image3", "alpha.tga" } }, 0, 2, 2 },
        { { { "image0", "a.bmp" } }, 4, 4, 1 },
        { { { "image0", "a.bmp" }, { "activeimage0", "missing.bmp" } }, -1, 1, 1 },
        { { { "image0", "a.bmp" } }, 2'000'000'000, 1000, 1 },
    };
    for (const auto& c : k_Cases) {
        ldl_DataBlock& block = MakeBlock(c.attributes);
        if (c.count != 0)
            block.DefineInt("numimagegroups", c.count);
        const ozu_ImageBase images(block.GetFullName().c_str());
        EXPECT_EQ(images.GetGroupCount(), c.groups);
        EXPECT_EQ(CountLoaded(), c.pictures);
    }
    EXPECT_EQ(CountLoaded(), 0u);
    EXPECT_EQ(ozu_ImageBase("no such block").GetImage(0, ImageState::Normal), nullptr);
}

TEST_F(ImageBaseTest, APictureIsSharedAndGivenBack)
{
    ozu_ImageBase one(2, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy);
    // SetImage returns the picture that was there before, null at first, and puts the new one in
    // its place. On failure it returns null and the old picture stays.
    EXPECT_EQ(one.SetImage("a.bmp", 0, ImageState::Normal), nullptr);
    ozu_Image* image = one.GetImage(0, ImageState::Normal);
    {
        ozu_ImageBase two(1, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy);
        two.SetImage("a.bmp", 0, ImageState::Disabled);
        EXPECT_EQ(two.GetImage(0, ImageState::Disabled), image);
    }
    EXPECT_EQ(one.SetImage("a.bmp", 0, ImageState::Normal), image); // stays loaded
    EXPECT_EQ(one.GetImage(0, ImageState::Normal), image);
    EXPECT_EQ(one.SetImage("missing.bmp", 0, ImageState::Normal), nullptr);
    EXPECT_EQ(one.GetImage(0, ImageState::Normal), image);

    for (const i32 group : { -1, 2 }) {
        EXPECT_EQ(one.SetImage("b.bmp", group, ImageState::Normal), nullptr);
        EXPECT_EQ(one.GetImage(group, ImageState::Normal), nullptr);
    }
    EXPECT_EQ(one.SetImage("b.bmp", 0, static_cast<ImageState>(5)), nullptr);
    EXPECT_EQ(CountLoaded(), 1u);
    EXPECT_EQ(one.SetImage(nullptr, 0, ImageState::Normal), image);
    EXPECT_EQ(CountLoaded(), 0u);
}

TEST_F(ImageBaseTest, TheLayoutSaysHowAPictureIsDrawn)
{
    // Red, green, blue over white, black, gray; with weights that grow from 0 to 255.
    const struct
    {
        // Plain copies start at the rectangle's corner and keep the picture's size, and ChromaKey
        // leaves out black. Tile repeats the picture and cuts it at the rectangle, here 5 by 3.
        // The word tiled is not recognised and gives a plain copy. Stretch doubles 3 by 2 to 6 by
        // 4.
        const char *type, *flag;
        RECT rect;
        const char* picture; // of 6 x 4: the letter of a pixel, '.' where nothing is drawn
    } k_Cases[] = {
        { "plain", "", { 1, 1, 6, 4 },
            "......"
            ".rgb.."
            ".wkx.."
            "......" },
        { "plain", "ChromaKey", { 1, 1, 6, 4 },
            "......"
            ".rgb.."
            ".w.x.."
            "......" },
        { "Tile", "", { 0, 0, 5, 3 },
            "rgbrg."
            "wkxwk."
            "rgbrg."
            "......" },
        { "tiled", "", { 0, 0, 5, 3 },
            "rgb..."
            "wkx..."
            "......"
            "......" },
        { "stretch", "", { 0, 0, 6, 4 },
            "rrggbb"
            "rrggbb"
            "wwkkxx"
            "wwkkxx" },
    };
    static constexpr u16 k_Untouched = 0x1234;
    for (const auto& c : k_Cases) {
        ozu_ImageBase images(
            MakeBlock({ { "image0", "a.bmp" }, { "imageblttype", c.type }, { "imagebltflag", c.flag } })
                .GetFullName()
                .c_str());
        i32 result;
        const std::unique_ptr<ozu_Surface> surface(Make<ozu_DirectSurface>(&result, 6u, 4u, 16u));
        // Fills 24 pixels in one run, which needs rows of 6 pixels without padding. The value is
        // none of the six colours, so pixels that drawing left alone can be told apart.
        std::fill_n(reinterpret_cast<u16*>(surface->GetBits()), 24, k_Untouched);
        EXPECT_EQ(images.DrawImage(surface.get(), &c.rect, 0, ImageState::Normal, nullptr), result::k_Ok);

        std::string drawn;
        for (u32 i = 0; i < 24; i++) {
            const u16 pixel = GetPixel(*surface, i % 6, i / 6);
            char letter = pixel == k_Untouched ? '.' : '?';
            for (u32 n = 0; n < 6; n++) {
                if (pixel == RgbToScreenPixel(k_Picture[n] >> 16, k_Picture[n] >> 8, k_Picture[n]))
                    letter = "rgbwkx"[n];
            }
            drawn += letter;
        }
        EXPECT_EQ(drawn, c.picture) << c.type << ' ' << c.flag;
    }
}

TEST_F(ImageBaseTest, APictureWithoutAlphaIsOpaque)
{
    ozu_ImageBase images(2, ImageBltType::Copy, ImageBltFlag::Copy, ImageBltFlag::Copy);
    images.SetImage("a.bmp", 0, ImageState::Normal);
    images.SetImage("alpha.tga", 1, ImageState::Normal);
    i32 result;
    const std::unique_ptr<ozu_Surface> alpha(Make<ozu_DirectSurface>(&result, 4u, 1u, 8u));
    const RECT k_Rect { 1, 0, 3, 1 };
    const auto draw = [&](i32 group, ImageState state) {
        std::fill_n(alpha->GetBits(), 4, u8 { 7 });
        EXPECT_EQ(images.DrawAlpha(alpha.get(), &k_Rect, group, state, nullptr), result::k_Ok);
        return std::vector<int>(alpha->GetBits(), alpha->GetBits() + 4);
    };
    EXPECT_EQ(draw(0, ImageState::Normal), (std::vector<int> { 7, 255, 255, 7 }));
    // A copied alpha starts at the rectangle's left side but keeps the picture's width of 3, so
    // column 3 is written too, while the 255 above stops at the rectangle.
    EXPECT_EQ(draw(1, ImageState::Normal), (std::vector<int> { 7, 0, 0x40, 0x80 }));
    EXPECT_EQ(draw(0, ImageState::Active), (std::vector<int> { 7, 7, 7, 7 }));
    images.SetAlphaBltFlag(ImageBltFlag::ChromaKey);
    // With ChromaKey an alpha of 0 is left out, so column 1 keeps its 7.
    EXPECT_EQ(draw(1, ImageState::Normal), (std::vector<int> { 7, 7, 0x40, 0x80 }));
}
