// Whole records from and to a buffer, counted down in left. New code reads with ByteReader and writes with ByteWriter.
#pragma once

#include "core/base/heap_string.h"

// Return how many records fitted and were copied; a part of one never is.
u32 MemRead(void* destination, u32 size, u32 count, const u8** cursor, u32* left);
u32 MemWrite(const void* source, u32 size, u32 count, u8** cursor, u32* left);

// A u32 length and the characters. A length of 0 leaves the target as it was; one beyond the end gives what is left.
u32 MemReadString(HeapString* target, const u8** cursor, u32* left);
u32 MemWriteString(const HeapString& source, u8** cursor, u32* left);
