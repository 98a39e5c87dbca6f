/*
 * Lets Ghostscript judge the library's output, by its exit code and by the picture it paints. One
 * test compares a whole sample page with the raster port's version, the other stresses the
 * skipping of image data.
 */
#include "Tests/Graphics/PostScript/PSInterpreter.h"

// What a real interpreter makes of the library's PostScript.

TEST_F(PSInterpreter, PaintsThePageAsARasterPortDoes)
{
    Page direct(kSampleWidth, kSampleHeight);
    DrawSamplePage(direct, font);
    for (const bool isPlain : {true, false}) {
        output.colorLevel = isPlain ? kPVXPSColor : kPVXPSColorUnknown;
        output.isBinary = !isPlain;
        // The stream is emptied below, so the device has to forget the procset it wrote before, or
        // the new page would rely on definitions that are gone.
        PVXFlushPSResources(device, true);
        PVXBeginPSPage(device);
        stream = {};
        DrawSamplePage(page, font);
        Page printed(kSampleWidth, kSampleHeight, kPVXRGB, 24);
        Interpret(printed.pixels);
        printed.Look("sample-page-printed", 3);
        EXPECT_EQ(Differences(direct.pixels, printed.pixels, kSamplePrintedHeight), "");
    }
}

TEST_F(PSInterpreter, SkipsAGrayVersionOfAnyLength)
{
    output.colorLevel = kPVXPSColorUnknown;
    for (const bool isBinary : {true, false}) {
        output.isBinary = isBinary;
        // Each width gives the gray version another length. A skip that is off by a few bytes
        // would run image data as operators or swallow the operators after it, and the interpreter
        // would fail.
        for (int16_t width = 100; width < 400; ++width) {
            const Pixels image(width, 1, kPVXRGB, 24, 0x40);
            PVXImage(page, &image.record, &kIdentityFixedMatrix, 0);
        }
    }
    Pixels painted(4, 4, kPVXRGB, 24);
    Interpret(painted);
    EXPECT_EQ(painted.At(1, 0), 0x404040u);
}
