#include "support/source_folder.h"

#include <gtest/gtest.h>

// The leak check reads its list of exceptions however the test is started.
extern "C" __attribute__((visibility("default"))) const char* __lsan_default_options()
{
    return "suppressions=" KX3_SOURCE_DIR "/tests/lsan.supp:print_suppressions=0";
}

std::string GetSourceFolder()
{
    return KX3_SOURCE_DIR;
}

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
