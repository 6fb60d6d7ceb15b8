// No sound file can be read.
#include "core/base/result.h"
#include "media/resources/file_formats.h"

i32 ozu_WavFormat::Load(const char*, std::span<const u8>*)
{
    return result::k_Failed;
}
