/*
 * Copies records between the caller's memory and a buffer. The caller owns the cursor and the
 * count of bytes left, and each successful copy moves both by the same amount. When nothing can be
 * copied, neither changes.
 */
#include "core/base/memory_stream.h"

#include <algorithm>
#include <cstring>

// The bytes of the whole records that fit, 0 for a missing argument.
static u32 CountBytes(const void* memory, u32 size, u32 count, const void* cursor, const u32* left)
{
    if (memory == nullptr || cursor == nullptr || left == nullptr || size == 0)
        return 0;
    // Dividing first keeps the product within left, so it cannot overflow. For 3 records of 4
    // bytes with 10 left, 2 fit and the result is 8.
    return std::min(count, *left / size) * size;
}

u32 MemRead(void* destination, u32 size, u32 count, const u8** cursor, u32* left)
{
    const u32 bytes = CountBytes(destination, size, count, cursor != nullptr ? *cursor : nullptr, left);
    if (bytes == 0)
        return 0;
    std::memcpy(destination, *cursor, bytes);
    *cursor += bytes;
    *left -= bytes;
    return bytes / size;
}

u32 MemWrite(const void* source, u32 size, u32 count, u8** cursor, u32* left)
{
    const u32 bytes = CountBytes(source, size, count, cursor != nullptr ? *cursor : nullptr, left);
    if (bytes == 0)
        return 0;
    std::memcpy(*cursor, source, bytes);
    *cursor += bytes;
    *left -= bytes;
    return bytes / size;
}

u32 MemReadString(HeapString* target, const u8** cursor, u32* left)
{
    u32 length = 0;
    const u32 records = MemRead(&length, sizeof(length), 1, cursor, left);
    // Zero here means either a stored empty text or a length that could not be read; records tells
    // them apart, 1 or 0.
    if (length == 0)
        return records;
    *target = "";
    // The target was emptied first because Reserve leaves it alone when nothing is left. The
    // result counts the length as one record and each character as another: "abc" gives 4.
    length = target->Reserve(std::min(length, *left));
    return records + MemRead(target->Data(), 1, length, cursor, left);
}

u32 MemWriteString(const HeapString& source, u8** cursor, u32* left)
{
    const u32 length = source.GetLength();
    return MemWrite(&length, sizeof(length), 1, cursor, left) + MemWrite(source.c_str(), 1, length, cursor, left);
}
