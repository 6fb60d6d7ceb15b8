/*
 * Checks how objects are made on the shell heap and counted, and how a linked list behaves while
 * it is changed during a walk. Make passes on the result that a constructor writes through its
 * first argument, and a result other than zero means no object. The object tests run between
 * CreateShellHeap and DestroyShellHeap, while the list test needs no heap set up.
 */
#include "core/base/list.h"
#include "core/base/object.h"
#include "core/base/run_reset.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct Part : ozu_Base
{
    Part(i32* result, i32 answer) { *result = answer; }
    i32 payload[20] {};
};

struct Tagged
{
    virtual ~Tagged() = default;
    i32 tag = 7;
};

// Two bases and a member put further objects at addresses inside the block, so IsLive has to
// answer for inner addresses too.
struct Whole : Part, Tagged
{
    Whole(i32* result, i32 answer)
        : Part(result, answer)
    { }
    Part member { &inner, 0 };
    i32 inner = 0;
};

class ObjectTest : public testing::Test
{
protected:
    void SetUp() override { CreateShellHeap(); }
    void TearDown() override { DestroyShellHeap(); }
};

} // namespace

TEST_F(ObjectTest, TheHeapKnowsWhichObjectsLive)
{
    // Enough for a second chunk of the heap.
    std::vector<Whole*> objects;
    i32 result = 0;
    for (int i = 0; i < 20000; ++i)
        objects.push_back(Make<Whole>(&result, 0));

    // Freeing objects 0, 7, 14 and so on leaves holes between live neighbours, which must not be
    // taken for one another.
    for (std::size_t i = 0; i < objects.size(); i += 7)
        delete objects[i];

    for (std::size_t i = 0; i < objects.size(); ++i) {
        const auto* address = reinterpret_cast<const u8*>(objects[i]);
        const bool live = i % 7 != 0;
        ASSERT_EQ(IsLive(address), live) << i;
        ASSERT_EQ(IsLive(address + sizeof(Part)), live) << "a base or member of " << i;
        ASSERT_EQ(IsLive(address + sizeof(Whole) - 1), live) << "the last byte of " << i;
    }

    // An object outside the heap counts as live, a null pointer does not.
    Part onStack(&result, 0);
    EXPECT_TRUE(IsLive(&onStack));
    EXPECT_FALSE(IsLive(nullptr));
}

TEST_F(ObjectTest, AFailedConstructionIsReportedAndLeavesNoObject)
{
    const i32 before = g_nLiveObjects;
    i32 result = 0;
    EXPECT_EQ(Make<Part>(&result, result::k_NoBlock), nullptr);
    EXPECT_EQ(result, result::k_NoBlock);
    EXPECT_EQ(g_nLiveObjects, before);

    // Without a heap Make reports k_NoMemory, and destroying it once more returns false, so the
    // call in TearDown does no harm.
    DestroyShellHeap();
    EXPECT_EQ(Make<Part>(&result, 0), nullptr);
    EXPECT_EQ(result, result::k_NoMemory);
    EXPECT_FALSE(DestroyShellHeap());
}

TEST_F(ObjectTest, EveryRunStartsWithoutLiveObjects)
{
    i32 result = 0;
    Make<Part>(&result, 0);
    ASSERT_NE(g_nLiveObjects, 0);
    // The object is still there; only the count goes back to zero.
    RunReset::RunAll();
    EXPECT_EQ(g_nLiveObjects, 0);
}

TEST(List, PositionsStayValidWhileNodesComeAndGo)
{
    ozu_List<i32> list;
    for (i32 i = 0; i < 100; ++i)
        list.AddTail(i);

    // A walk that removes the node it stands on, and adds others behind it.
    auto position = list.GetHeadPosition();
    while (position != nullptr) {
        const auto node = position;
        // GetNext moves position on before the node is removed, so the walk never stands on a
        // freed node. New values go in at the head, behind the walk, and are not visited.
        const i32 value = list.GetNext(position);
        if (value % 2 != 0) {
            list.RemoveAt(node);
        } else if (value < 100) {
            list.AddHead(value + 1000);
        }
    }

    std::vector<i32> values;
    for (auto at = list.GetTailPosition(); at != nullptr;)
        values.push_back(list.GetPrev(at));
    // Fifty even numbers remain and fifty were added. From the tail that reads 98 down to 0, then
    // 1000 up to 1098.
    ASSERT_EQ(values.size(), 100u);
    EXPECT_EQ(values.front(), 98);
    EXPECT_EQ(values[49], 0);
    EXPECT_EQ(values[50], 1000);
    EXPECT_EQ(list.GetCount(), 100u);
    EXPECT_EQ(list.RemoveHead(), 1098);

    list.RemoveAll();
    EXPECT_EQ(list.GetHead(), 0);
    EXPECT_EQ(list.GetTailPosition(), nullptr);
}
