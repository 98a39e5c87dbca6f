/*
 * Checks how a device turns a single paint colour into its own components, and how calibrations
 * are made, stamped and set. Conversion runs spotColorProc once and keeps the result; the tests
 * compare it with exact values, with rounded ones or with a second Conversion. Default
 * calibrations and the built-in values of devices are shared by the whole program, so the tests
 * that replace them put them back at the end.
 */
#include "Tests/Graphics/Devices/DeviceImage.h"

#include <cstdlib>

namespace {

constexpr Fixed F(double value)
{
    // Cuts off what does not fit. Halves, quarters and eighths come out exact, which lets the
    // uncalibrated cases ask for a tolerance of zero.
    return Fixed(value * kFixedOne);
}

// What a device makes of a colour: as many components as it has.
struct Conversion {
    Conversion(DeviceImage& image, const PVXColor& color, const void* calibration = nullptr)
    {
        image.device->spotColorProc(image.device, &color, calibration, out);
    }

    void ExpectNear(std::initializer_list<Fixed> expected, Fixed tolerance, const char* what) const
    {
        const Fixed* actual = out;
        // Only the components listed are compared, so a gray device needs just one value. The
        // pointer has moved on by the time the message is written, hence the - 1 there.
        for (const Fixed value : expected)
            EXPECT_LE(std::abs(*actual++ - value), tolerance) << what << ", component " << actual - out - 1;
    }

    // Components that a device does not write stay at -1, so that two results can be compared over
    // all four whatever the device.
    Fixed out[4] = {-1, -1, -1, -1};
};

class SpotColor : public DeviceTest {
protected:
    DeviceImage gray{kPVXGray, 8, 4, 4};
    DeviceImage rgb{kPVXRGB, 32, 4, 4};
    DeviceImage inks{kPVXCMYK, 32, 4, 4};
};

} // namespace

TEST_F(SpotColor, UncalibratedColorsConvertByRule)
{
    const struct {
        const char* what;
        DeviceImage& device;
        // A tint thins the colour towards white. Gray 0.25 at one half gives 1 - 0.5 * 0.75 =
        // 0.625, while inks are simply multiplied, 0.25 to 0.125.
        Fixed tint;
        uint32_t model;
        Fixed in[4];
        // The weights of red, green and blue add up to 65535, one short of F(1), which is why full
        // inks without black leave 1. Inks subtract with black added: 1 - (0.25 + 0.25) = 0.5, and
        // 1 - (1 + 0.25) ends at 0. Black from an unknown model is full black ink on the ink
        // device, not zeros.
        std::initializer_list<Fixed> out;
    } cases[] = {
        {"the weights of white", gray, F(1), kPVXRGB, {F(1), F(1), F(1)}, {65535}},
        {"no ink", gray, F(1), kPVXCMYK, {0, 0, 0, 0}, {F(1)}},
        {"all inks but black", gray, F(1), kPVXCMYK, {F(1), F(1), F(1), 0}, {1}},
        {"black ink", gray, F(1), kPVXCMYK, {0, F(0.5), 0, F(1)}, {0}},
        {"half the lightness", gray, F(1), kPVXLab, {F(50)}, {F(0.5)}},
        {"gray to light", rgb, F(1), kPVXGray, {F(0.25)}, {F(0.25), F(0.25), F(0.25)}},
        {"inks to light", rgb, F(1), kPVXCMYK, {F(0.25), F(0.5), F(1), F(0.25)}, {F(0.5), F(0.25), 0}},
        {"light to inks", inks, F(1), kPVXRGB, {F(1), F(0.5), F(0.25)}, {0, F(0.5), F(0.75), 0}},
        {"gray to ink", inks, F(1), kPVXGray, {F(0.25)}, {0, 0, 0, F(0.75)}},
        {"a tint of gray", gray, F(0.5), kPVXGray, {F(0.25)}, {F(0.625)}},
        {"a tint of inks",
         inks,
         F(0.5),
         kPVXCMYK,
         {F(0.25), F(0.5), F(0.75), F(1)},
         {F(0.125), F(0.25), F(0.375), F(0.5)}},
        {"an unknown model is black", gray, F(1), 4, {F(1), F(1), F(1)}, {0}},
        {"an unknown model is black", rgb, F(1), 9, {F(1), F(1), F(1)}, {0, 0, 0}},
        {"an unknown model is black", inks, F(1), 4, {F(1), F(1), F(1)}, {0, 0, 0, F(1)}},
    };
    for (const auto& c : cases) {
        const PVXColor color = {"", c.tint, c.model, 0, {c.in[0], c.in[1], c.in[2], c.in[3]}, F(1)};
        Conversion(c.device, color).ExpectNear(c.out, 0, c.what);
    }
}

TEST_F(SpotColor, CalibratedColorsLookTheSameOnTheDefaultDevices)
{
    PVXGrayCalibration grayCalibration;
    PVXRGBCalibration rgbCalibration;
    PVXCMYKCalibration inkCalibration;
    PVXLabCalibration labCalibration;
    MakeGrayCalibration(nullptr, &grayCalibration);
    MakeRGBCalibration(nullptr, &rgbCalibration);
    MakeCMYKCalibration(nullptr, &inkCalibration);
    MakeLabCalibration(nullptr, &labCalibration);
    // Entry 128 stands for one half and entry 256 for one. Entry 255, the largest byte, has to be
    // one as well, or white samples would come out slightly dark.
    EXPECT_EQ(grayCalibration.gammaTable[128], Fixed(0.28717458 * 65536)); // 0.5 ^ 1.8
    EXPECT_EQ(grayCalibration.gammaTable[255], F(1));
    EXPECT_EQ(grayCalibration.gammaTable[256], F(1));

    const struct {
        const char* what;
        DeviceImage& device;
        uint32_t model;
        Fixed in[4];
        const void* calibration;
        std::initializer_list<Fixed> out;
    } cases[] = {
        {"white", gray, kPVXGray, {F(1)}, &grayCalibration, {F(1)}},
        {"half gray", gray, kPVXGray, {F(0.5)}, &grayCalibration, {F(0.5)}},
        {"white light", gray, kPVXRGB, {F(1), F(1), F(1)}, &rgbCalibration, {F(1)}},
        {"full lightness", gray, kPVXLab, {F(100)}, &labCalibration, {F(1)}},
        {"half gray", rgb, kPVXGray, {F(0.5)}, &grayCalibration, {F(0.5), F(0.5), F(0.5)}},
        {"a light", rgb, kPVXRGB, {F(0.75), F(0.5), F(0.25)}, &rgbCalibration, {F(0.75), F(0.5), F(0.25)}},
        {"full lightness", rgb, kPVXLab, {F(100)}, &labCalibration, {F(1), F(1), F(1)}},
        {"no ink", rgb, kPVXCMYK, {0, 0, 0, 0}, &inkCalibration, {F(1), F(1), F(1)}},
        {"black ink", rgb, kPVXCMYK, {F(0.5), 0, 0, F(1)}, &inkCalibration, {0, 0, 0}},
    };
    for (const auto& c : cases) {
        const PVXColor color = {"", F(1), c.model, 1, {c.in[0], c.in[1], c.in[2], c.in[3]}, F(1)};
        // Calibrated colours go there and back through gamma and matrices, so they are allowed
        // about three levels of 255.
        Conversion(c.device, color, c.calibration).ExpectNear(c.out, F(0.012), c.what);
    }

    // Yellow ink reflects red and green, and hardly any blue.
    const Conversion yellow(rgb, {"", F(1), kPVXCMYK, 1, {0, 0, F(1), 0}, F(1)}, &inkCalibration);
    EXPECT_GT(yellow.out[0], F(0.9));
    EXPECT_LT(yellow.out[2], F(0.2));
}

TEST_F(SpotColor, ComponentsOutsideTheirRangeCountAsItsEnds)
{
    PVXGrayCalibration grayCalibration;
    PVXRGBCalibration rgbCalibration;
    PVXLabCalibration labCalibration;
    MakeGrayCalibration(nullptr, &grayCalibration);
    MakeRGBCalibration(nullptr, &rgbCalibration);
    MakeLabCalibration(nullptr, &labCalibration);
    // Indexed by the model's number, so the order must follow the values of the constants. The
    // null fills the place of the model that the loop below leaves out.
    const void* const calibrations[] = {&grayCalibration, &rgbCalibration, nullptr, &labCalibration};

    for (const uint32_t model : {kPVXGray, kPVXRGB, kPVXLab}) {
        for (const uint32_t calibrated : {0u, 1u}) {
            // A colour with wild components must convert just like one at the end of the range, on
            // all three devices. The second colour has a tint of one, so a tint beyond one must
            // count as one too.
            const auto expect = [&](Fixed wild, Fixed end, Fixed tint) {
                // For Lab only the lightness goes wild. The other two components stay 0, which is
                // neutral.
                const Fixed a = model == kPVXLab ? 0 : wild, b = model == kPVXLab ? 0 : end;
                const PVXColor outside = {"", tint, model, calibrated, {wild, a, a, a}, F(1)};
                const PVXColor inside = {"", F(1), model, calibrated, {end, b, b, b}, F(1)};
                for (DeviceImage* device : {&gray, &rgb, &inks}) {
                    const Conversion actual(*device, outside, calibrations[model]);
                    const Conversion expected(*device, inside, calibrations[model]);
                    EXPECT_TRUE(std::equal(actual.out, actual.out + 4, expected.out)) << model << calibrated << wild;
                }
                // Limiting has to work on a copy: the caller's colour keeps its wild value.
                EXPECT_EQ(outside.component[0], wild);
            };
            const Fixed top = model == kPVXLab ? F(100) : F(1);
            expect(INT32_MAX, top, F(1));
            expect(INT32_MIN, 0, F(1));
            // With neither value limited, the rule for tints would give 1 - 2 * (1 + 1) = -3.
            // Black is expected.
            if (model != kPVXLab)
                expect(F(-1), 0, F(2)); // the tint leaves the range
        }
    }
}

TEST_F(SpotColor, EveryCalibrationHasAStampOfItsOwnAndCopiesKeepIt)
{
    PVXGrayCalibration record, copy;
    MakeGrayCalibration(nullptr, &record);
    MakeGrayCalibration(nullptr, &copy);
    // Both are made from the default, so they share its stamp: equal stamps mean equal contents.
    EXPECT_EQ(record.stamp, copy.stamp);

    PVXGrayCalibrationHead head = record;
    head.gamma = F(2);
    MakeGrayCalibration(&head, &record);
    const uint32_t first = record.stamp;
    head.gamma = F(2.5);
    // The record is filled a second time in place. An address therefore cannot tell two
    // calibrations apart, and whatever is kept for one has to go by the stamp.
    MakeGrayCalibration(&head, &record); // at the same address
    EXPECT_NE(record.stamp, first);
    EXPECT_NE(first, copy.stamp);
    // A record made anew starts without a cache key, even where it overwrites an older one.
    EXPECT_EQ(record.cacheKey, nullptr);

    // Copied before the default is replaced, as nothing else here holds the old values. The checks
    // in between are EXPECTs, which do not leave the test, so the last line always puts the
    // default back.
    const PVXGrayCalibration original = copy;
    SetDefaultGrayCalibration(&record);
    MakeGrayCalibration(nullptr, &copy);
    EXPECT_EQ(copy.gamma, F(2.5));
    EXPECT_EQ(copy.stamp, record.stamp);
    SetDefaultGrayCalibration(&original);
}

TEST_F(SpotColor, OnlyTheDevicesModelCalibratesItAndARefusalChangesNothing)
{
    // Points to the device's own record, which a successful call rewrites in place; the checks
    // below read the new tables through it. The copy on the next line is what restores the device.
    const auto* calibration = static_cast<const PVXGrayDevCalibration*>(gray.device->calibration);
    const PVXGrayDevCalibration before = *calibration;
    PVXGrayDevCalibrationHead head = before;
    // The middle value of the white point is its luminance, which must be exactly one. The refusal
    // must come before anything is written, as the two checks after it show.
    head.white[1] = F(0.99);
    EXPECT_FALSE(PVXCalibrateGrayDev(gray.device, &head));
    EXPECT_EQ(calibration->white[1], F(1));
    EXPECT_EQ(calibration->gamma, before.gamma);

    head = before;
    head.gamma = F(1);
    EXPECT_FALSE(PVXCalibrateGrayDev(rgb.device, &head));
    EXPECT_TRUE(PVXCalibrateGrayDev(gray.device, &head));
    // With a gamma of one the table is a straight line, 128 to 128. Its last entry, for a full
    // one, is held at 255 so that it fits a byte.
    EXPECT_EQ(calibration->outputTable[128], 128);
    EXPECT_EQ(calibration->outputTable[256], 255);
    head = before;
    EXPECT_TRUE(PVXCalibrateGrayDev(gray.device, &head)); // the built-in values again, for the next device

    const PVXRGBDevCalibrationHead rgbHead = *static_cast<const PVXRGBDevCalibration*>(rgb.device->calibration);
    EXPECT_TRUE(PVXCalibrateRGBDev(rgb.device, &rgbHead));
    EXPECT_FALSE(PVXCalibrateRGBDev(gray.device, &rgbHead));
    // The devices for inks refuse even the calls for inks and Lab, so only gray and RGB devices
    // can be calibrated.
    EXPECT_FALSE(PVXCalibrateCMYKDev(inks.device, &rgbHead));
    EXPECT_FALSE(PVXCalibrateLabDev(inks.device, &rgbHead));
}
