/*
 * Checks how a text object stores its characters, takes its style from a layout block and holds on
 * to a font. MakeText writes the attributes into a new block and builds the text from that block's
 * name, so the tests see what the keys in a layout lead to. Fonts come from the cache of the
 * test's UI, whose count shows when one is loaded or given back. A last test covers the search for
 * separator characters.
 */
#include "media/text/text_base.h"

#include "media/resources/named_cache.h"
#include "media/text/font.h"
#include "support/ui_test.h"

namespace {

class TextBaseTest : public UiTest
{
protected:
    // A text from a layout block with these attributes.
    std::unique_ptr<ozu_TextBase> MakeText(const std::string& attributes)
    {
        // A new number for each block keeps a text from finding the attributes of an earlier one.
        const std::string name = "text" + std::to_string(++m_blocks);
        AddLayout(name + " {\n" + attributes + "}\n");
        return std::make_unique<ozu_TextBase>(name.c_str());
    }

private:
    i32 m_blocks = 0;
};

} // namespace

TEST_F(TextBaseTest, ATextIsCutToItsLength)
{
    ozu_TextBase text(nullptr, 5);
    EXPECT_EQ(text.SetText(nullptr), result::k_Missing);
    text.SetText("armour", 3);
    EXPECT_STREQ(text.GetText(), "arm");
    // The limit of 5 leaves room for two more characters after "arm", so "chair" is cut to "ch".
    text.AppendText("chair");
    EXPECT_STREQ(text.GetText(), "armch");
    text.SetText(text.GetText() + 1);
    EXPECT_STREQ(text.GetText(), "rmch") << "a text may be set to a part of itself";
    text.SetMaskedText(9);
    EXPECT_STREQ(text.GetText(), "*****");

    // A limit of 0 or below stands for the default of 256.
    EXPECT_EQ(ozu_TextBase(std::string(300, 'x').c_str(), 0u).GetTextLength(), 256u);
    EXPECT_EQ(MakeText("int\tmaxlength\t-1\nstring\ttext\t\"abc\"\n")->GetMaxLength(), 256u);
}

TEST_F(TextBaseTest, JustificationComesFromItsKeys)
{
    using namespace text_format;
    // Without keys a text is centred both ways. The value Fill counts only in that letter case, so
    // "fill" adds nothing to vertcenter, whereas just takes CENTER as well as left.
    const struct
    {
        const char* attributes;
        u32 format;
    } k_Cases[] = {
        { "", k_Center | k_VertCenter },
        { "string\ttextblttype\t\"Fill\"\n", k_Left | k_WordWrap },
        { "string\ttextblttype\t\"fill\"\nbool\tvertcenter\tTRUE\n", k_VertCenter },
        { "string\tjust\t\"CENTER\"\n", k_Center },
        { "string\tjust\t\"left\"\nbool\twordwrap\tTRUE\n", k_Left | k_WordWrap },
        { "string\tjust\t\"right\"\nbool\tvertcenter\tTRUE\n", k_Right | k_VertCenter },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(MakeText(c.attributes)->GetTextStyle().format, c.format) << c.attributes;
}

TEST_F(TextBaseTest, SizeAndColourComeFromTheirKeys)
{
    // One colour key is enough to turn the missing parts to 0 instead of white. Red is the lowest
    // byte, and parts are cut to a byte: blue 258 becomes 2, which with green 1 gives 0x020100. A
    // plain fontsize wins over the list by screen size, and a list without a fitting entry gives
    // 0.
    const struct
    {
        const char* attributes;
        u32 size, colour;
    } k_Cases[] = {
        { "", 12, 0xFFFFFF },
        { "int\tfontcolorred\t255\n", 12, 0x0000FF },
        { "int\tfontcolorgreen\t1\nint\tfontcolorblue\t258\n", 12, 0x020100 },
        { "int\tfontsize\t14\nstring\tfontsizedependent\t\"640x480?10\"\n", 14, 0xFFFFFF },
        { "string\tfontsizedependent\t\"800x600?14:640x480?10\"\n", 10, 0xFFFFFF },
        { "string\tfontsizedependent\t\"800x600?14\"\n", 0, 0xFFFFFF },
    };
    for (const auto& c : k_Cases) {
        const auto text = MakeText(c.attributes);
        EXPECT_EQ(text->GetTextStyle().fontSize, c.size) << c.attributes;
        EXPECT_EQ(text->GetTextStyle().colour, c.colour) << c.attributes;
    }
}

TEST_F(TextBaseTest, AFontIsLoadedWhenItIsNeededAndGivenBack)
{
    const ozu_FontCache& fonts = *m_ui.GetFontCache();
    {
        ozu_TextBase text("walker", 20);
        text.SetFontSize(10);
        text.SetFontSize(11);
        EXPECT_EQ(fonts.GetCount(), 0u);
        ASSERT_NE(text.GetFont(), nullptr);
        // Changing the style makes the loaded font unfit; the next GetFont gives it back and loads
        // another, so the cache still holds one.
        text.SetBold(1);
        text.GetFont();
        EXPECT_EQ(fonts.GetCount(), 1u);
    }
    EXPECT_EQ(fonts.GetCount(), 0u);
}

TEST(FindAnyOf, GivesTheLastOneWhenThereAreFewer)
{
    const char* text = "a b\tc";
    // The last argument says which match is wanted, counted from 1. The space at 1 and the tab at
    // 3 are the only ones, so asking for the fifth gives the tab.
    EXPECT_EQ(FindAnyOf(text, " \t", 1), text + 1);
    EXPECT_EQ(FindAnyOf(text, "\t ", 2), text + 3);
    EXPECT_EQ(FindAnyOf(text, " \t", 5), text + 3);
    EXPECT_EQ(FindAnyOf(text, "\n", 1), nullptr);
    EXPECT_EQ(FindAnyOf(nullptr, "\n", 1), nullptr);
}
