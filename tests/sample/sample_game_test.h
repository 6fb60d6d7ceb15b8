// The packed sample game on a headless machine: every window of its layout can be opened, filled and looked at.
#pragma once

#include "media/resources/shell_resource_cache.h"
#include "support/ui_test.h"

class ldl_DataBlock;
class ozu_DirectMovieResource;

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
    void Decorate(const ldl_DataBlock& block, ozu_Region& region);

    std::unique_ptr<ShellResourceCache> m_cache;
    std::vector<const ldl_DataBlock*> m_controls; // of the open windows
    ozu_Image* m_background = nullptr;            // a use of the image cache
};
