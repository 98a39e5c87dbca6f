/*
 * Checks the converters that a raster device offers for rows of image samples. Convert asks a
 * gray, RGB or ink device for the converter of a source model and runs it on one pixel. The tests
 * compare the result with fixed bytes, with what spotColorProc makes of the same colour, and with
 * an earlier result after the calibration's table has changed. Calibrations are built first, as
 * the converters take them by pointer.
 */
#include "Graphics/Color/ConvertRows.h"
#include "Tests/Graphics/Devices/DeviceImage.h"

namespace {

class ColorConversion : public DeviceTest {
protected:
    static std::vector<uint8_t> Convert(DeviceImage& image, uint32_t model, void* calibration,
                                        std::vector<uint8_t> sample)
    {
        // A null converter means that samples can be used as they are, so the sample itself is the
        // result. A gray device otherwise yields one byte a pixel, the others four.
        const PVXRowConverter convert = image.device->getColorConversionProc(image.device, model, calibration);
        if (!convert)
            return sample;
        std::vector<uint8_t> out((image.record.colorSpace & kPVXModelMask) == kPVXGray ? 1 : 4);
        convert(image.device, calibration, sample.data(), out.data(), 1);
        return out;
    }

    DeviceImage gray{kPVXGray, 8, 4, 1};
    DeviceImage rgb{kPVXRGB, 32, 4, 1};
    DeviceImage inks{kPVXCMYK, 32, 4, 1};
};

using Bytes = std::vector<uint8_t>;

} // namespace

TEST_F(ColorConversion, TakesPlainSamplesToEveryModel)
{
    const struct {
        const char* what;
        DeviceImage& image;
        uint32_t model;
        // RGB and Lab samples are four bytes with an unused one in front. Red weighs 0.3 in gray,
        // 76 of 255. Black ink adds to each other ink before the sum is taken from 255: cyan 255
        // and black 10 leave no red, while green and blue keep 245.
        Bytes from, to;
    } cases[] = {
        {"gray to gray", gray, kPVXGray, {77}, {77}},
        {"white RGB to gray", gray, kPVXRGB, {0, 255, 255, 255}, {255}},
        {"red to gray", gray, kPVXRGB, {0, 255, 0, 0}, {76}},
        {"black ink to gray", gray, kPVXCMYK, {0, 0, 0, 255}, {0}},
        {"no ink to gray", gray, kPVXCMYK, {0, 0, 0, 0}, {255}},
        {"lightness to gray", gray, kPVXLab, {0, 99, 1, 2}, {99}},
        {"gray to RGB", rgb, kPVXGray, {77}, {0, 77, 77, 77}},
        {"cyan ink to RGB", rgb, kPVXCMYK, {255, 0, 0, 10}, {0, 0, 245, 245}},
        {"lightness to RGB", rgb, kPVXLab, {0, 99, 1, 2}, {0, 99, 99, 99}},
        {"gray to inks", inks, kPVXGray, {77}, {0, 0, 0, 178}},
        {"red to inks", inks, kPVXRGB, {0, 255, 0, 0}, {0, 255, 255, 0}},
        {"a gray RGB to inks", inks, kPVXRGB, {0, 128, 128, 128}, {0, 0, 0, 127}},
        {"Lab to inks", inks, kPVXLab, {0, 1, 2, 3}, {0, 1, 2, 3}},
        {"a model with the flag for alpha", rgb, kPVXGray | kPVXHasAlpha, {77}, {0, 77, 77, 77}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Convert(c.image, c.model, nullptr, c.from), c.to) << c.what;
    // An unknown model also gets null. The device is asked directly here, since Convert would just
    // hand the sample back.
    EXPECT_EQ(rgb.device->getColorConversionProc(rgb.device, 4, nullptr), nullptr);
}

TEST_F(ColorConversion, NeedsNothingWhereCalibrationsCancelOut)
{
    PVXGrayCalibration grayDefault;
    PVXRGBCalibration rgbDefault;
    MakeGrayCalibration(nullptr, &grayDefault);
    MakeRGBCalibration(nullptr, &rgbDefault);
    // The default calibration of a source undoes that of a device of the same model, so no
    // converter is needed.
    EXPECT_EQ(gray.device->getColorConversionProc(gray.device, kPVXGray, &grayDefault), nullptr);
    EXPECT_EQ(rgb.device->getColorConversionProc(rgb.device, kPVXRGB, &rgbDefault), nullptr);
}

// A paint colour and the samples of an image come out alike.
TEST_F(ColorConversion, AgreesWithTheConversionOfPaintColors)
{
    PVXGrayCalibration grays;
    PVXRGBCalibration colors;
    PVXCMYKCalibration full;
    PVXLabCalibration lab;
    PVXGrayCalibrationHead grayHead;
    MakeGrayCalibration(nullptr, &grays);
    grayHead = grays;
    // Only the head is changed. The tables follow from it, so the full record has to be made
    // again.
    grayHead.gamma = 2 * kFixedOne;
    MakeGrayCalibration(&grayHead, &grays);
    MakeRGBCalibration(nullptr, &colors);
    MakeCMYKCalibration(nullptr, &full);
    MakeLabCalibration(nullptr, &lab);
    PVXRGBCalibrationHead warm = colors, steep = colors;
    // Both variants must differ from the default, or the RGB device would return null and no
    // conversion would be tested.
    warm.matrix[0] += 5000;
    warm.matrix[4] -= 5000;
    steep.gamma[0] = steep.gamma[1] = steep.gamma[2] = 2 * kFixedOne;
    PVXRGBCalibration warmColors, steepColors;
    MakeRGBCalibration(&warm, &warmColors);
    MakeRGBCalibration(&steep, &steepColors);
    const struct {
        const char* what;
        uint32_t model;
        void* calibration;
        Bytes sample;
    } cases[] = {
        {"gray", kPVXGray, &grays, {100}},
        {"RGB of another matrix", kPVXRGB, &warmColors, {0, 200, 90, 40}},
        {"RGB of another gamma", kPVXRGB, &steepColors, {0, 200, 90, 40}},
        {"inks", kPVXCMYK, &full, {60, 120, 200, 30}},
        {"inks with all black", kPVXCMYK, &full, {60, 120, 200, 255}},
        {"Lab", kPVXLab, &lab, {0, 150, 160, 100}},
        {"the lightest Lab", kPVXLab, &lab, {0, 255, 128, 128}},
    };
    for (const auto& c : cases) {
        PVXColor color = {"", kFixedOne, c.model, 1, {}, kFixedOne};
        const size_t first = c.model == kPVXRGB || c.model == kPVXLab ? 1 : 0;
        // Widens a byte to a Fixed such that 255 is exactly one: 255 * 257 + 1 = 65536, while 100
        // gives 25700. The unused first byte of RGB and Lab is skipped.
        for (size_t i = first; i < c.sample.size(); ++i)
            color.component[i - first] = c.sample[i] * 257 + (c.sample[i] >> 7);
        if (c.model == kPVXLab) {
            // Lightness runs to 100 in steps of 100 / 256, with 255 taken as the full 100. The
            // other two run from -100 in steps of 200 / 256, so that 128 is 0 and 160 is 25.
            color.component[0] = c.sample[1] == 255 ? 100 * kFixedOne : c.sample[1] * 25600;
            for (int i : {1, 2})
                color.component[i] = -100 * kFixedOne + c.sample[1 + i] * 51200;
        }
        for (DeviceImage* image : {&gray, &rgb}) {
            Fixed spot[4] = {};
            image->device->spotColorProc(image->device, &color, c.calibration, spot);
            const Bytes row = Convert(*image, c.model, c.calibration, c.sample);
            // A spot component of one shifts down to 256, hence the limit of 255. In a row of four
            // bytes the first is not a colour.
            for (size_t i = 0; i < (image == &gray ? 1 : 3); ++i)
                EXPECT_NEAR(row[row.size() == 4 ? 1 + i : 0], std::min(spot[i] >> 8, 255), 2)
                    << c.what << (image == &gray ? " to gray" : " to RGB") << ", component " << i;
        }
    }
}

TEST_F(ColorConversion, KeepsItsTablesForOneCalibration)
{
    PVXGrayCalibration source;
    MakeGrayCalibration(nullptr, &source);
    const Bytes before = Convert(rgb, kPVXGray, &source, {100});
    source.gammaTable[100] = 0; // not looked at again
    EXPECT_EQ(Convert(rgb, kPVXGray, &source, {100}), before);
    const PVXRGBDevCalibrationHead head = *static_cast<PVXRGBDevCalibration*>(rgb.device->calibration);
    // The values are the device's own, so the call changes no colour by itself. It discards the
    // tables kept, and the next conversion reads the zero put into the source above.
    ASSERT_TRUE(PVXCalibrateRGBDev(rgb.device, &head));
    EXPECT_EQ(Convert(rgb, kPVXGray, &source, {100}), (Bytes{0, 0, 0, 0}));
}
