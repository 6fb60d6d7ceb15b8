#pragma once

#include <exception>
#include <string>

#include <gtest/gtest.h>

// What the packer says while it does this: its warnings, and the fault that stopped it.
template <class Work> std::string ListenTo(Work work)
{
    testing::internal::CaptureStderr();
    std::string error;
    try {
        work();
    } catch (const std::exception& exception) {
        error = exception.what();
    }
    return testing::internal::GetCapturedStderr() + error;
}
