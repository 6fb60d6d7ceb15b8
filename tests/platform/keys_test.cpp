/*
 * Checks that the entries of the key table can be told apart by name and by SDL code, and that the
 * lookups by name, scan code and key code agree with one another. An unknown name gives a null
 * pointer. The last test covers the names and offsets that a stick's parts get.
 */
#include "platform/keys.h"

#include <gtest/gtest.h>

#include <set>

// Names are written into bindings files between quotation marks and braces, and looked up there again.
TEST(Keys, EveryKeyIsFoundByItsOwnWordOnly)
{
    std::set<std::string> names;
    std::set<plat::u32> sdlCodes;
    for (const auto& key : plat::Keys()) {
        EXPECT_TRUE(names.insert(key.name).second) << key.name;
        EXPECT_TRUE(sdlCodes.insert(key.sdl).second) << key.name;
        EXPECT_EQ(std::string(key.name).find_first_of("\"{}\n"), std::string::npos) << key.name;
        // Compares addresses: the lookup has to return the table's own entry, not a copy.
        EXPECT_EQ(plat::FindKeyByScanCode(key.scanCode), &key);
    }
}

TEST(Keys, OneTableJoinsAllCodesOfAKey)
{
    const struct
    {
        const char* name;
        plat::u32 scanCode, code;
    } k_Cases[] = {
        { "escape", 1, 27 },
        { "1", 2, '1' },
        { "0", 11, '0' },
        { "Tab", 15, 9 },
        { "ENTER", 28, 13 },
        { "Left Ctrl", 0x1D, 17 },
        { "a", 30, 'A' },
        { "Space", 57, 32 },
        { "Right Ctrl", 0x9D, 17 },
        { "Right Alt", 0xB8, 18 },
        { "Up", 0xC8, 38 },
        { "Page Up", 0xC9, 33 },
        { "Down", 0xD0, 40 },
    };
    for (const auto& c : k_Cases) {
        const plat::Key* key = plat::FindKeyByName(c.name);
        ASSERT_NE(key, nullptr) << c.name;
        EXPECT_EQ(key->scanCode, c.scanCode) << c.name;
        EXPECT_EQ(key->code, c.code) << c.name;
    }
    // A key code may belong to two keys, as 17 does to both Ctrl keys.
    EXPECT_EQ(plat::FindKeyByCode(13)->scanCode, 28);
    EXPECT_EQ(plat::FindKeyByName("Left"), plat::FindKeyByScanCode(0xCB));
    EXPECT_EQ(plat::FindKeyByName("no such key"), nullptr);
}

TEST(Keys, AStickListsOnlyWhatItHas)
{
    // Bits 0, 1 and 6 of the mask are axes of four bytes each, so bit 6 lies at 24. The buttons
    // are listed before the hat, though their offsets are higher.
    const auto objects = plat::StickObjects(0b1000011, 1, 2);
    const std::pair<plat::u32, const char*> k_Expected[] = { { 0, "X Axis" }, { 4, "Y Axis" }, { 24, "Slider 0" },
        { 48, "Button 0" }, { 49, "Button 1" }, { 32, "POV 0" } };
    ASSERT_EQ(objects.size(), std::size(k_Expected));
    for (std::size_t i = 0; i < objects.size(); i++) {
        EXPECT_EQ(objects[i].offset, k_Expected[i].first);
        EXPECT_EQ(objects[i].name, k_Expected[i].second);
    }
}
