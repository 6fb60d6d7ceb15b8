/*
 * Turns raw text into its backslash form and back; both directions share two tables in which a
 * code and its letter stand at the same position, so new entries must go into both at once.
 */
#include "core/layout/escape.h"

static constexpr std::string_view k_Codes = "\a\b\f\n\r\t\v\"\\";
static constexpr std::string_view k_Letters = "abfnrtv\"\\";

std::string ldl_EscapeString(std::string_view text)
{
    std::string escaped;
    for (const char c : text) {
        const std::size_t code = k_Codes.find(c);
        if (code != k_Codes.npos)
            (escaped += '\\') += k_Letters[code];
        else
            escaped += c;
    }
    return escaped;
}

std::string ldl_UnescapeString(std::string_view text)
{
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\') {
            plain += text[i];
        } else if (++i < text.size()) {
            // A lone backslash at the end never gets here and is dropped.
            const std::size_t letter = k_Letters.find(text[i]);
            plain += letter != k_Letters.npos ? k_Codes[letter] : text[i];
        }
    }
    return plain;
}
