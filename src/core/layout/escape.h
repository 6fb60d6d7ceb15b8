#pragma once

#include <string>
#include <string_view>

// Texts in layout files: a backslash before '"', '\' and the letters of control characters (a, b, f, n, r, t, v).
std::string ldl_EscapeString(std::string_view text);
std::string ldl_UnescapeString(std::string_view text); // a backslash before anything else is dropped
