/*
 * Checks that a block keeps its handle and content as it grows. A lock pins the block, since its
 * address is in use, so a locked block can grow just as far as there is room where it lies.
 */
#include "Platform/Kernel/GlobalMemory.h"

#include <cstring>
#include <gtest/gtest.h>

TEST(GlobalMemory, GrowsFromNothingAndKeepsItsContent)
{
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, 0);
    EXPECT_EQ(GlobalSize(block), 0u);
    EXPECT_NE(GlobalLock(block), nullptr);
    GlobalUnlock(block);
    EXPECT_EQ(GlobalReAlloc(block, 5, GMEM_MOVEABLE), block);
    std::memcpy(GlobalLock(block), "text", 5);
    // The lock taken for memcpy is still held. After the unlock below, the same size is granted.
    EXPECT_EQ(GlobalReAlloc(block, 1 << 20, GMEM_MOVEABLE), nullptr) << "it would have to move";
    EXPECT_EQ(GlobalSize(block), 5u);
    GlobalUnlock(block);
    EXPECT_EQ(GlobalReAlloc(block, 1 << 20, GMEM_MOVEABLE | GMEM_ZEROINIT), block);
    const char* const data = static_cast<const char*>(GlobalLock(block));
    EXPECT_STREQ(data, "text");
    // The text and its end take bytes 0 to 4, so this is the first new one.
    EXPECT_EQ(data[5], 0);
    EXPECT_EQ(data[(1 << 20) - 1], 0);
    GlobalFree(block);
    // A freed handle has to be recognized, even when it is freed twice.
    EXPECT_EQ(GlobalLock(block), nullptr);
    EXPECT_EQ(GlobalSize(block), 0u);
    GlobalFree(block);
    EXPECT_EQ(GlobalLock(nullptr), nullptr);
}

TEST(GlobalMemory, WhatGrowsHasRoomToGrowAgain)
{
    constexpr size_t kSize = 1 << 20, kStep = 1 << 13;
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, kSize);
    EXPECT_EQ(GlobalReAlloc(block, kSize + kStep, GMEM_MOVEABLE), block);
    GlobalLock(block);
    // Grows by a third of 1 MB while locked. That works because the small step before, of 8 KB,
    // already left room for it.
    EXPECT_EQ(GlobalReAlloc(block, kSize + kSize / 3, GMEM_MOVEABLE), block) << "without a move";
    GlobalFree(block);
}
