/*
 * Checks how the registry ties names to regions, hangs regions below one another by those names,
 * picks a value by the screen size and writes an edited place into a layout block. A name may
 * stand for several regions and a region may have several names, so both directions are tested
 * when entries go.
 */
#include "core/layout/layout.h"
#include "support/ui_test.h"
#include "ui/registry.h"

class RegistryTest : public UiTest
{
protected:
    ozu_Region& NewRegion(const char* name)
    {
        auto& region = New<ozu_Region>(ozu_UniqueId(), 1, 2, 30, 40);
        EXPECT_EQ(ozu_Ldl::Register(&region, name), 0);
        return region;
    }
};

TEST_F(RegistryTest, RegionsOfOneNameDoNotTakeEachOtherAway)
{
    auto& first = NewRegion("list.row");
    auto& second = NewRegion("list.row");
    EXPECT_EQ(ozu_Ldl::GetRegion("list.row"), &first);
    EXPECT_STREQ(ozu_Ldl::GetName(&second), "list.row");

    // Only the entry of this region goes, and the second one of that name is found from now on.
    // Taking the first out again finds nothing and gives -1.
    EXPECT_EQ(ozu_Ldl::Unregister(&first), 0);
    EXPECT_EQ(ozu_Ldl::GetRegion("list.row"), &second);
    EXPECT_EQ(ozu_Ldl::Unregister(&first), -1);
    delete &second;
    EXPECT_EQ(ozu_Ldl::GetRegion("list.row"), nullptr);
}

TEST_F(RegistryTest, ARegionTakesAllItsNamesWithIt)
{
    auto& region = NewRegion("old");
    EXPECT_EQ(ozu_Ldl::Register(&region, "new"), 0);
    EXPECT_EQ(ozu_Ldl::GetRegion("new"), &region);
    delete &region;
    EXPECT_EQ(ozu_Ldl::GetRegion("old"), nullptr);
    EXPECT_EQ(ozu_Ldl::GetRegion("new"), nullptr);
    EXPECT_EQ(ozu_Ldl::Register(nullptr, "new"), result::k_Missing);
}

TEST_F(RegistryTest, ControlsHangWhereTheirNamesPoint)
{
    auto& window = NewRegion("w");
    auto& panel = NewRegion("w.a");
    auto& button = NewRegion("w.a.b");
    auto& lost = NewRegion("w.none.b");
    auto& other = NewRegion("wx");
    auto& behind = NewRegion("wx.a");
    // The part before the last dot names the parent, so w.a.b goes below w.a. There is no w.none
    // for w.none.b to hang on, and wx only starts with the same letter.
    EXPECT_EQ(ozu_Ldl::AttachChildren("w"), 0);
    EXPECT_EQ(panel.GetParent(), &window);
    EXPECT_EQ(button.GetParent(), &panel);
    EXPECT_EQ(lost.GetParent(), nullptr);
    EXPECT_EQ(other.GetParent(), nullptr);
    EXPECT_EQ(behind.GetParent(), nullptr);
}

TEST_F(RegistryTest, ValuesDependOnTheSizeOfTheScreen)
{
    // Pairs of size and value are separated by colons, and the x may be a capital. A list without
    // the current size gives 0, and so does a bare number.
    const struct
    {
        const char* text;
        i32 value;
    } k_Cases[] = {
        { "640x480?10:800x600?12", 10 },
        { "800x600?12:640X480?11", 11 },
        { "800x600?12", 0 },
        { "12", 0 },
        { nullptr, result::k_Missing },
    };
    for (const auto& c : k_Cases)
        EXPECT_EQ(ParseResolutionValue(c.text), c.value) << (c.text != nullptr ? c.text : "no text");
}

TEST_F(RegistryTest, AnEditedPlaceGoesIntoTheLayout)
{
    AddLayout("panel {\n double xpix 7\n int widthpix 5\n}\n");
    ozu_Dimension place(nullptr);
    place.SetValues(10, 20, 30, 40);
    place.SetHeightPix(false);
    EXPECT_EQ(ozu_Ldl::SaveRegionGeometry("panel", &place), 1);
    const ldl_DataBlock& panel = *FindBlock("panel");
    // xpix can still be read as the double it was, ypix is new in the block, and the height is
    // stored as heightpct because it was set to per cent.
    EXPECT_EQ(panel.GetDouble("xpix"), 10.0);
    EXPECT_EQ(panel.GetInt("ypix"), 20);
    EXPECT_EQ(panel.GetInt("widthpix"), 30);
    EXPECT_EQ(panel.GetInt("heightpct"), 40);
    EXPECT_EQ(ozu_Ldl::SaveRegionGeometry("nothing", &place), 0);
}
