// The packed sample game on a headless machine: every window of its layout can be opened, filled and looked at.
#pragma once

#include "media/resources/shell_resource_cache.h"
#include "multiplayer/lists/net_row_list.h"
#include "support/ui_test.h"

class ldl_DataBlock;
class ozu_DirectMovieResource;

// A list of the network, for rows without a record.
class NetRows : public NetRowList
{
public:
    NetRows(i32* result, i32 id, const char* block, ozu_ControlCallback callback, ozu_Action* action)
        : NetRowList(result, id, block, std::move(callback), action)
    { }
    using NetRowList::AddListRow;
};

class SampleGameTest : public UiTest
{
protected:
    SampleGameTest();
    ~SampleGameTest() override;

    // Windows lie one over the other in the order given.
    void Open(std::initializer_list<const char*> windows);
    void CloseAll();
    void Save(const std::string& name) const; // the screen, as sample/NAME.png beside the test program
    ozu_Control& Find(const std::string& path);
    POINT PointAt(const std::string& path);

    void ShowBackground(i32 number);

    // What is shown in the open windows lies inside them and has room for its words.
    void ExpectNothingIsCut();

    std::unique_ptr<ozu_DirectMovieResource> m_films;

private:
    void Build(const ldl_DataBlock& block, ozu_Region& parent);

    std::unique_ptr<ShellResourceCache> m_cache;
    std::vector<const ldl_DataBlock*> m_controls; // of the open windows
    ozu_Image* m_background = nullptr;            // a use of the image cache
};
