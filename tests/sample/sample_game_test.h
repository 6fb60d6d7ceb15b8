// The packed sample game on a headless machine: every window of its layout can be opened and looked at.
#pragma once

#include "media/resources/shell_resource_cache.h"
#include "support/ui_test.h"

class ldl_DataBlock;

class SampleGameTest : public UiTest
{
protected:
    SampleGameTest();
    ~SampleGameTest() override;

    // Windows lie one over the other in the order given.
    void Open(std::initializer_list<const char*> windows);
    void Save(const std::string& name) const; // the screen, as sample/NAME.png beside the test program
    ozu_Control& Find(const std::string& path);
    POINT PointAt(const std::string& path);

    void ShowBackground(i32 number);

private:
    ozu_Control& BuildControl(const ldl_DataBlock& block);
    void Build(const ldl_DataBlock& block, ozu_Region& parent);

    std::unique_ptr<ShellResourceCache> m_cache;
};
