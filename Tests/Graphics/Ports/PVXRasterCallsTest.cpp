/*
 * Checks two edges of the port calls: what the raster queries answer for a port that is no raster
 * port, and what a screen port leaves behind when memory runs out while it is being made. Both
 * tests work between PVXInit and PVXCleanup and hand a TestMemory to the port.
 */
#include "Graphics/PVX.h"
#include "Tests/Graphics/Ports/PlainPort.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <gtest/gtest.h>

TEST(RasterCalls, GiveOtherKindsOfPortTheAnswersOfAnEmptyOne)
{
    ASSERT_TRUE(PVXInit());
    TestMemory memory;
    PVXPort* port = NewPort<PlainPort>(memory, kPVXDisplayListPort);
    const PVXRect16 everywhere = kWholePlane;
    const PVXRect user = {0, 0, kFixedOne, kFixedOne};
    EXPECT_FALSE(PVXInFill(port, &everywhere));
    EXPECT_EQ(PVXClipClass(port, &user), -1);
    EXPECT_EQ(PVXClipClassDev(port, &everywhere), -1);
    EXPECT_EQ(PVXCurrentGStateLevel(port), 0);
    EXPECT_EQ(PVXCurrentSrcColor(port), nullptr);
    PVXFixedMatrix matrix;
    EXPECT_EQ(PVXCurrentMatrix(port, &matrix, nullptr), 0);

    Fixed width, phase, limit;
    // Points at something to begin with, so the nullptr expected below must come from the call.
    const Fixed* dashes = &width;
    int32_t count, cap, join;
    uint32_t adjust;
    PVXCurrentStrokeParams(port, &width, &phase, &count, &dashes, &cap, &join, &limit, &adjust);
    EXPECT_EQ(width, kFixedOne);
    EXPECT_EQ(phase, 0);
    EXPECT_EQ(count, 0);
    EXPECT_EQ(dashes, nullptr);
    EXPECT_EQ(cap, 0);
    EXPECT_EQ(join, 0);
    EXPECT_EQ(limit, 10 * kFixedOne);
    EXPECT_EQ(adjust, 1u);
    PVXDeletePort(port);
    PVXCleanup();
}

TEST(RasterCalls, MakeAWholePortOrNone)
{
    ASSERT_TRUE(PVXInit());
    TestMemory memory;
    PVXPort* port = nullptr;
    int failures = 0;
    // Allows one block more on each round, from 0 up, until the port is made.
    for (memory.allowed = 0; !port; memory.allowed = ++failures) {
        ASSERT_LT(failures, 100);
        port = PVXNewScreenPort(memory, 0, nullptr);
        if (!port) {
            ASSERT_EQ(memory.blocks, 0) << "after " << failures << " blocks";
        }
    }
    // Allowances of 0, 1 and 2 must all have failed, so the rounds also stopped part of the way
    // through.
    EXPECT_GT(failures, 2);
    EXPECT_EQ(PVXPortType(port), kPVXRasterPort);
    EXPECT_EQ(PVXDeletePort(port), 0u);
    EXPECT_EQ(memory.blocks, 0);
    PVXCleanup();
}
