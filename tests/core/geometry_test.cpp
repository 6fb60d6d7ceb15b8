/*
 * Checks rectangle arithmetic and the list of dirty rectangles built on it. Besides fixed
 * examples, whole ranges of positions are tried by painting the results on a grid of cells: a gap
 * shows as 0 and an overlap as 2, so equal grids mean that the pieces fit exactly. The right and
 * bottom edges lie outside a rectangle.
 */
#include "core/base/rect.h"
#include "support/rects.h"
#include "ui/codes.h"
#include "ui/dirty_list.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

constexpr RECT k_Square = { 10, 10, 20, 20 };

// Keeps the order of the list, which the tests compare too.
std::vector<RECT> GetRects(const ozu_DirtyList& list)
{
    std::vector<RECT> rects;
    for (const RECT& rect : list)
        rects.push_back(rect);
    return rects;
}

// Counts on a grid how many of the rectangles cover each cell.
std::vector<int> GetCoverage(const std::vector<RECT>& rects)
{
    // Rectangles must lie within 0 to 40. A column beyond that would be counted in the next row,
    // since at() objects only outside the whole grid.
    constexpr i32 size = 40;
    std::vector<int> cells(size * size);
    for (const RECT& rect : rects) {
        for (i32 y = rect.top; y < rect.bottom; ++y) {
            for (i32 x = rect.left; x < rect.right; ++x)
                ++cells.at(static_cast<std::size_t>(y * size + x));
        }
    }
    return cells;
}

} // namespace

TEST(Geometry, ClipKeepsATouchingEdgeAsInside)
{
    // A rectangle outside collapses onto the nearest edge or corner and gives 0. One that ends at
    // 10, where the square begins, gives 1 although the clipped part is empty too.
    const struct
    {
        RECT rect, clipped;
        i32 result;
    } k_Cases[] = {
        { { 5, 12, 15, 30 }, { 10, 12, 15, 20 }, 1 },
        { { 0, 12, 9, 15 }, { 10, 12, 10, 15 }, 0 },
        { { 0, 12, 10, 15 }, { 10, 12, 10, 15 }, 1 },
        { { 25, 25, 30, 30 }, { 20, 20, 20, 20 }, 0 },
    };
    for (const auto& c : k_Cases) {
        // Clip changes its first argument, so it gets a copy.
        RECT rect = c.rect;
        EXPECT_EQ(ozu_Rect::Clip(&rect, &k_Square), c.result) << testing::PrintToString(c.rect);
        EXPECT_EQ(rect, c.clipped);
    }
}

TEST(Geometry, SubtractLeavesWhatIsNotCovered)
{
    const RECT hole = { 12, 13, 16, 17 };
    RECT pieces[4];
    ASSERT_EQ(ozu_Rect::Subtract(&k_Square, &hole, pieces), 4);
    // The strips above and below have the full width; the pieces left and right are only as high
    // as the hole.
    const RECT expected[] = { { 10, 10, 20, 13 }, { 10, 13, 12, 17 }, { 16, 13, 20, 17 }, { 10, 17, 20, 20 } };
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(pieces[i], expected[i]);

    EXPECT_EQ(ozu_Rect::Subtract(&k_Square, &k_Square, pieces), 0);
    // A missing rectangle gives -1, so that it differs from 0, where nothing is left.
    EXPECT_EQ(ozu_Rect::Subtract(&k_Square, nullptr, pieces), -1);

    // Whatever lies over the square: the pieces and the part covered fill it exactly once.
    for (i32 left = 6; left < 22; left += 3) {
        for (i32 top = 6; top < 22; top += 3) {
            // Sizes 2 to 14 from 6 to 21 give covers inside, across each side and wholly outside.
            // The largest ends at 36, within the grid.
            for (i32 size = 2; size < 16; size += 4) {
                const RECT cover = { left, top, left + size, top + size + 1 };
                const i32 count = ozu_Rect::Subtract(&k_Square, &cover, pieces);
                std::vector<RECT> parts(pieces, pieces + count);
                RECT common = cover;
                // If the cover misses the square, the pieces alone must fill it. A cover that only
                // touches adds an empty rectangle, which paints no cell.
                if (ozu_Rect::Clip(&common, &k_Square) != 0)
                    parts.push_back(common);
                ASSERT_EQ(GetCoverage(parts), GetCoverage({ k_Square })) << testing::PrintToString(cover);
            }
        }
    }
}

TEST(Geometry, RectanglesMergeWhenThatCostsNothing)
{
    // Two may be joined only if the result covers nothing that neither had. Heights of 10 and 11
    // side by side would make 20 x 11 = 220 cells out of 100 + 110, so they stay apart.
    const struct
    {
        RECT a, b;
        i32 result;
        RECT joined;
    } k_Cases[] = {
        { { 0, 0, 10, 10 }, { 10, 0, 20, 10 }, 1, { 0, 0, 20, 10 } },
        { { 0, 10, 10, 20 }, { 0, 0, 10, 10 }, 1, { 0, 0, 10, 20 } },
        { { 0, 0, 10, 10 }, { 5, 0, 15, 10 }, 1, { 0, 0, 15, 10 } },
        { { 0, 0, 10, 10 }, { 5, 5, 100, 100 }, 0, {} },
        { { 0, 0, 10, 10 }, { 10, 0, 20, 11 }, 0, {} },
        { { 0, 0, 10, 10 }, { 20, 20, 30, 30 }, 0, {} },
    };
    for (const auto& c : k_Cases) {
        RECT joined;
        EXPECT_EQ(ozu_Rect::Merge(&joined, &c.a, &c.b), c.result) << testing::PrintToString(c.b);
        if (c.result != 0) {
            EXPECT_EQ(joined, c.joined);
        }
    }

    RECT all;
    const RECT empty = { 5, 5, 5, 9 }, other = { 0, 0, 4, 4 };
    // The empty rectangle, from 5 to 5, must not stretch the result, which is the other one alone.
    EXPECT_EQ(ozu_Rect::Union(&all, &empty, &other), 0);
    EXPECT_EQ(all, other);
}

TEST(Geometry, AMovedRectangleUncoversItsOldPlaceOnly)
{
    // The moves go one beyond the width of 8 and the height of 6, so they include no move at all
    // and moves that leave the old place completely.
    for (i32 dx = -9; dx <= 9; ++dx) {
        for (i32 dy = -7; dy <= 7; ++dy) {
            const RECT now = { 16, 16, 24, 22 }; // 8 x 6
            const RECT before = ozu_Rect::Offset(now, -dx, -dy);
            RECT a, b;
            EXPECT_EQ(ozu_Rect::ScrollExposure(&a, &b, now.left, now.top, dx, dy, 8, 6), 1);

            // What is exposed and what old and new place share must make up the old place, without
            // overlap even at the corner of a slanting move.
            std::vector<RECT> parts = { a, b };
            RECT common = before;
            if (ozu_Rect::Clip(&common, &now) != 0)
                parts.push_back(common);
            ASSERT_EQ(GetCoverage(parts), GetCoverage({ before })) << "moved by " << dx << ", " << dy;
        }
    }
}

TEST(DirtyList, PiecesStayWhereTheirRectangleWas)
{
    ozu_DirtyList list;
    // Has no width, so it is not added.
    list.AddCoords(5, 5, 5, 10);
    EXPECT_TRUE(list.IsEmpty());
    EXPECT_EQ(list.AddRect(nullptr), result::k_Missing);

    list.AddCoords(0, 0, 5, 5);
    list.AddRect(&k_Square);
    list.AddCoords(30, 30, 35, 35);
    // Passes between the first two, from 6 to 9, and so changes nothing.
    EXPECT_EQ(list.SubtractCoords(6, 0, 9, 40), input::k_Unhandled);
    EXPECT_EQ(list.SubtractCoords(12, 13, 16, 17), input::k_Handled);
    // The four pieces stand where the square stood, in the order in which Subtract gives them, and
    // its neighbours keep their places.
    const std::vector<RECT> cut = { { 0, 0, 5, 5 }, { 10, 10, 20, 13 }, { 10, 13, 12, 17 }, { 16, 13, 20, 17 },
        { 10, 17, 20, 20 }, { 30, 30, 35, 35 } };
    EXPECT_EQ(GetRects(list), cut);

    EXPECT_EQ(list.SubtractCoords(0, 0, 25, 25), input::k_Handled);
    EXPECT_EQ(GetRects(list), std::vector<RECT>({ { 30, 30, 35, 35 } }));
}

TEST(DirtyList, MergeGoesOnUntilNothingFits)
{
    // The third joins the second only after the fourth has: every join starts the search again.
    ozu_DirtyList list;
    list.AddCoords(0, 0, 10, 10);
    list.AddCoords(30, 30, 35, 35);
    list.AddCoords(10, 0, 20, 5);
    list.AddCoords(10, 5, 20, 10);
    // The first and third share only half an edge. Third and fourth make { 10, 0, 20, 10 }, which
    // has a full edge in common with the first, and the result stays ahead of the one that fits
    // nowhere.
    list.Merge();
    EXPECT_EQ(GetRects(list), std::vector<RECT>({ { 0, 0, 20, 10 }, { 30, 30, 35, 35 } }));
}
