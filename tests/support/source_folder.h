// Where the checkout lies, for tests that read files of their own.
#pragma once

#include <string>

std::string GetSourceFolder();
