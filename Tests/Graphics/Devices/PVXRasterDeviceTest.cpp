/*
 * Makes raster devices over small images in memory and checks when that is refused, which images a
 * device accepts later and how one of its procs can be exchanged. DeviceImage brings together the
 * image record, the pixels and the device, while TestMemory limits and counts the blocks. The
 * tests of resets and swaps paint through Fill and read stored pixels back, so they see the effect
 * of a call and not only its return value.
 */
#include "Tests/Graphics/Devices/DeviceImage.h"

class RasterDevice : public DeviceTest {};

TEST_F(RasterDevice, IsMadeForItsFormatsOnlyAndLeavesNothingBehind)
{
    for (const auto& format : kDeviceFormats)
        EXPECT_NE(DeviceImage(format.colorSpace, format.bits, 5, 2).device, nullptr) << format.name;
    const FormatCase refused[] = {
        {"two bits of colour", kPVXRGB, 2},
        {"inks of 40 bits without alpha", kPVXCMYK, 40},
        {"Lab", kPVXLab, 32},
        {"gray with alpha", kPVXGray | kPVXHasAlpha, 16},
        {"no bits", kPVXRGB, 0},
    };
    for (const auto& format : refused)
        EXPECT_EQ(DeviceImage(format.colorSpace, format.bits, 5, 2).device, nullptr) << format.name;
}

TEST_F(RasterDevice, IsNotMadeWithoutMemoryOrForRowsThatDoNotHoldTheirPixels)
{
    DeviceImage image(kPVXRGB, 32, 5, 2);
    TestMemory memory;
    // With 0, 1 and 2 blocks allowed, the making has to fail at a later block each time and give
    // back those it already holds.
    for (const int allowed : {0, 1, 2}) {
        memory.allowed = allowed;
        EXPECT_EQ(PVXNewRasterDev(memory, &image.record, true), nullptr) << allowed;
        EXPECT_EQ(memory.blocks, 0) << allowed;
    }

    memory.allowed = 100;
    PVXImageRecord hostile = image.record;
    hostile.bounds = {-32768, 0, 32767, 2}; // 65535 pixels: 262140 bytes
    // One byte short of 65535 * 4. The width, 32767 + 32768, is itself beyond a signed 16-bit
    // number, so the sizes must be worked out in wider integers for the refusal to come.
    hostile.rowBytes = 262139;
    EXPECT_EQ(PVXNewRasterDev(memory, &hostile, false), nullptr);
    EXPECT_FALSE(PVXResetRasterDev(image.device, &hostile));
    EXPECT_FALSE(PVXResetRasterDevLite(image.device, &hostile.bounds, hostile.base, 262139));
    EXPECT_EQ(image.record.bounds.Width(), 5);
    EXPECT_EQ(memory.blocks, 0);
}

TEST_F(RasterDevice, KindsAreKnownByName)
{
    for (const char* name : {"ZENTU_WinDCDevice", "ZENTU_WinHiResDCDevice", "ZENTU_WinPrinter", "ZENTU_LowResMemDevice",
                             "ZENTU_HiResMemDevice"}) {
        EXPECT_TRUE(PVXRasterDevAvail(name));
        DeviceImage image(kPVXRGB, 32, 5, 2);
        PVXRasterDevice device;
        EXPECT_TRUE(PVXInstallRasterDev(&device, name, image.memory, &image.record, nullptr)) << name;
        PVXCleanupRasterDev(&device);
    }
    PVXRasterDevice device;
    DeviceImage image(kPVXRGB, 32, 5, 2);
    // The first name is only the beginning of a known one and must not match. The cast gives the
    // list a single element type, which a bare nullptr would prevent.
    for (const char* name : {"ZENTU_WinDC", "", static_cast<const char*>(nullptr)}) {
        EXPECT_FALSE(PVXRasterDevAvail(name));
        EXPECT_FALSE(PVXInstallRasterDev(&device, name, image.memory, &image.record, nullptr));
    }
    PVXDeleteRasterDev(nullptr);
}

TEST_F(RasterDevice, ResetsToImagesOfItsModel)
{
    const PVXColor white = UncalibratedRGB(kFixedOne, kFixedOne, kFixedOne);
    DeviceImage image(kPVXRGB, 32, 5, 2, 0);
    DeviceImage gray(kPVXGray, 8, 5, 2, 0);
    DeviceImage indexed(kPVXRGB, 8, 5, 2, 0, nullptr, kSixColors);

    EXPECT_FALSE(PVXResetRasterDev(image.device, &gray.record));
    EXPECT_EQ(PVXGetRasDevImage(image.device), &image.record);
    image.Fill(white);
    EXPECT_EQ(image.Pixel(4, 1), 0x00FFFFFFu);

    ASSERT_TRUE(PVXResetRasterDev(image.device, &indexed.record));
    image.Fill(white);
    EXPECT_EQ(indexed.Pixel(4, 1), 1u);

    // The client may change the colours of its image in place.
    std::swap_ranges(&indexed.colorTable[0], &indexed.colorTable[4], &indexed.colorTable[4]);
    // The swap exchanged entries 0 and 1 of four bytes each, so white is now index 0. The record's
    // address is the same as before; the reset must still read the table anew.
    ASSERT_TRUE(PVXResetRasterDev(image.device, &indexed.record));
    image.Fill(white);
    EXPECT_EQ(indexed.Pixel(4, 1), 0u);
}

TEST_F(RasterDevice, MovesToOtherPixelsOfTheSameFormat)
{
    DeviceImage image(kPVXGray, 1, 5, 2, 0);
    std::vector<uint8_t> other(3 * 4);
    // 32 pixels of 1 bit fill exactly 4 bytes, and 3 rows make the 12 bytes that turn to 0xFF.
    const PVXRect16 bounds = {-2, -1, 30, 2};
    ASSERT_TRUE(PVXResetRasterDevLite(image.device, &bounds, other.data(), 4));
    image.Fill(UncalibratedGray(kFixedOne));
    EXPECT_EQ(other, std::vector<uint8_t>(12, 0xFF));
    EXPECT_EQ(image.pixels, std::vector<uint8_t>(2));
}

TEST_F(RasterDevice, SwapsItsProcsAgainstThoseOfAClient)
{
    DeviceImage image(kPVXRGB, 32, 5, 2, 0);
    const PVXSpotColorProc allRed = [](PVXRasterDevice*, const PVXColor*, const void*, Fixed* out) {
        out[0] = kFixedOne;
        out[1] = out[2] = 0;
    };
    const PVXSpotColorProc own = PVXSwapRasDevCnvrtSptClrProc(image.device, allRed);
    image.Fill(UncalibratedGray(0));
    EXPECT_EQ(image.Pixel(0, 0), 0xFF0000u);
    EXPECT_EQ(PVXSwapRasDevCnvrtSptClrProc(image.device, own), allRed);
    image.Fill(UncalibratedGray(0));
    EXPECT_EQ(image.Pixel(0, 0), 0u);
}
