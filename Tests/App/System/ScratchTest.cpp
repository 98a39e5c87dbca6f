/*
 * Checks what happens to memory blocks when an operation ends, is aborted or is suspended, and
 * when a request is refused. Three tests go through single cases with fixed calls. The last runs a
 * ledger of marked blocks through 200 random rounds, in which the ledger has to forget exactly the
 * blocks that an abort takes away.
 */
#include "App/System/Scratch.h"
#include "App/System/Allocation.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"

#include <cstring>
#include <gtest/gtest.h>
#include <random>
#include <vector>

TEST(Scratch, WhatIsMadeWhileSuspendedOutlivesTheAbort)
{
    BeginScratch();
    BeginScratch();
    char* small;
    char* large;
    {
        // The suspension lasts until the closing brace. Meanwhile the level reads 0, and
        // afterwards it is back at 2, so the blocks made here belong to neither open operation.
        ScratchSuspension lasting;
        EXPECT_EQ(GetScratchLevel(), 0u);
        small = static_cast<char*>(AllocateBlock(40));
        large = static_cast<char*>(AllocateBlock(4000));
    }
    EXPECT_EQ(GetScratchLevel(), 2u);
    // One abort closes both levels at once, from 2 to 0.
    AbortScratch();
    EXPECT_EQ(GetScratchLevel(), 0u);
    // Both blocks are written over their whole length and then released, which is only allowed if
    // the abort has left them alone.
    std::memset(small, 1, 40);
    std::memset(large, 1, 4000);
    ReleaseBlock(small);
    ReleaseBlock(large);
}

TEST(Scratch, ARefusedHeapBlockLeavesTheOthersInOrder)
{
    // Without scratch mode a heap block is one request, within it two: the list needs a place first.
    for (int successes = 0; successes < 6; ++successes) {
        void* kept[3] = {};
        const int code = FailureTrap::Run([&] {
            // Three blocks at two requests each make six, so with 0 to 5 successes one of them is
            // refused, either the place in the list or the block itself.
            AllocationFault fault(successes);
            for (void*& block : kept)
                block = AllocateBlock(1000);
        });
        EXPECT_EQ(code, kFailOutOfMemory) << successes;
        EXPECT_EQ(GetScratchLevel(), 0u);
    }
    // Outside a trap and an operation, a refused request gives null instead of a failure code.
    AllocationFault fault(0);
    EXPECT_EQ(AllocateBlock(1000), nullptr);
}

TEST(Scratch, ThePicturesOfAnOperationAreReleasedOrForgottenBeforeItsMemoryGoes)
{
    // The vector is static because lambdas without captures could not reach a local one.
    static std::vector<std::pair<char, unsigned>> calls;
    SetRasterArtListProcedures([] { calls.emplace_back('r', GetScratchLevel()); },
                               [] { calls.emplace_back('f', GetScratchLevel()); });
    BeginScratch();
    BeginScratch();
    EndScratch();
    AbortScratch();
    BeginScratch();
    EndScratch();
    // No level is open any more, so this abort must add no call. The two expected are 'r' while
    // one level is still open and 'f' when none is.
    AbortScratch();
    SetRasterArtListProcedures(nullptr, nullptr);
    EXPECT_EQ(calls, (std::vector<std::pair<char, unsigned>>{{'r', 1}, {'f', 0}}));
}

namespace {

// Blocks filled with a mark of their own: memory that is handed out twice or given back too early
// shows up as a changed mark.
struct Ledger {
    struct Entry {
        unsigned char* block;
        std::size_t size;
        unsigned char mark;
        // True if the block must outlive an abort of the operation it was made in.
        bool lasting;
    };

    void Allocate(bool lasting)
    {
        // Three of four blocks have 0 to 192 bytes, the others 0 to 1999, so empty blocks occur
        // too.
        const std::size_t size = random() % 4 ? random() % 193 : random() % 2000;
        auto* block = static_cast<unsigned char*>(AllocateBlock(size));
        const auto mark = static_cast<unsigned char>(random());
        std::memset(block, mark, size);
        entries.push_back({block, size, mark, lasting});
    }

    void Release()
    {
        if (entries.empty())
            return;
        // Swapping the chosen entry to the end lets pop_back remove it; the order of the entries
        // means nothing.
        std::swap(entries[random() % entries.size()], entries.back());
        Check(entries.back());
        ReleaseBlock(entries.back().block);
        entries.pop_back();
    }

    static void Check(const Entry& entry)
    {
        ASSERT_EQ(GetBlockSize(entry.block), entry.size);
        for (std::size_t i = 0; i < entry.size; ++i)
            ASSERT_EQ(entry.block[i], entry.mark);
    }

    void Work(int steps, bool lasting)
    {
        // The share of releases is drawn once for a run: with 0 it only allocates, with 9 about
        // nine steps in ten release.
        const unsigned releases = random() % 10;
        for (int step = 0; step < steps; ++step)
            random() % 10 < releases ? Release() : Allocate(lasting);
    }

    void Operation()
    {
        const bool aborted = random() % 2;
        BeginScratch();
        for (int part = 0; part < 3; ++part) {
            Work(200, !aborted);
            // Lives to the end of the loop's turn, so the 50 steps after it make blocks that last
            // even if the operation is aborted.
            ScratchSuspension suspension;
            Work(50, true);
        }
        if (aborted) {
            AbortScratch();
            // The abort has already taken these blocks back, so their entries are dropped without
            // checking or releasing them.
            std::erase_if(entries, [](const Entry& entry) { return !entry.lasting; });
        } else {
            EndScratch();
        }
    }

    // The fixed seed makes a failing run repeatable.
    std::mt19937 random{7};
    std::vector<Entry> entries;
};

} // namespace

TEST(Scratch, NoBlockIsLostOrSharedOverManyOperations)
{
    Ledger ledger;
    for (int round = 0; round < 200; ++round) {
        ledger.Work(200, true);
        ledger.Operation();
        for (const auto& entry : ledger.entries)
            Ledger::Check(entry);
        ASSERT_FALSE(HasFailure());
    }
    while (!ledger.entries.empty())
        ledger.Release();
}
