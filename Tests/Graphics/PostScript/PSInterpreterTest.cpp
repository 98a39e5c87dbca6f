#include "Tests/Graphics/PostScript/PSDocument.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

// What a real interpreter makes of the library's PostScript.

namespace {

class PSInterpreter : public PSDocument {
protected:
    // The rows run downward, as on a raster port. Fails the test when the interpreter complains.
    void Interpret(Pixels& painted)
    {
        ASSERT_TRUE(PVXEndPSPage(device));
        const auto [x0, y0, width, height] = painted.record.bounds;
        const std::string file = std::filesystem::temp_directory_path() / ("page" + std::to_string(getpid()));
        std::ofstream(file + ".ps") << "%!\n0 " << height << " translate 1 -1 scale 0 0 .setfilladjust2\n"
                                    << stream.bytes << "count 0 ne {operands-are-left} if showpage\n";
        const std::string command = "gs -q -dBATCH -dNOPAUSE -dUseFastColor -sDEVICE=ppmraw -r72 -g" +
                                    std::to_string(width) + "x" + std::to_string(height) + " -o " + file + ".ppm " +
                                    file + ".ps";
        EXPECT_EQ(std::system(command.c_str()), 0);
        std::ifstream picture(file + ".ppm");
        picture.seekg(-std::streamoff(painted.bytes.size()), std::ios::end);
        EXPECT_TRUE(picture.read(reinterpret_cast<char*>(painted.bytes.data()), std::streamsize(painted.bytes.size())));
        std::filesystem::remove(file + ".ps");
        std::filesystem::remove(file + ".ppm");
    }
};

bool AreAlike(uint32_t a, uint32_t b)
{
    return std::ranges::all_of(std::array{0, 8, 16},
                               [&](int shift) { return std::abs(int(a >> shift & 255) - int(b >> shift & 255)) <= 4; });
}

// Whether the one has the colour of the other there or right beside it: edges may differ by a pixel.
bool IsNear(const Pixels& one, const Pixels& other, int x, int y)
{
    for (int i = 0; i < 9; ++i)
        if (AreAlike(one.At(x - 1 + i % 3, y - 1 + i / 3), other.At(x, y)))
            return true;
    return false;
}

} // namespace

TEST_F(PSInterpreter, PaintsThePageAsARasterPortDoes)
{
    Page direct(kSampleWidth, kSampleHeight);
    DrawSamplePage(direct, font);
    for (const bool isPlain : {true, false}) {
        output.colorLevel = isPlain ? kPVXPSColor : kPVXPSColorUnknown;
        output.isBinary = !isPlain;
        PVXFlushPSResources(device, true);
        PVXBeginPSPage(device);
        stream = {};
        DrawSamplePage(page, font);
        Page printed(kSampleWidth, kSampleHeight, kPVXRGB, 24);
        Interpret(printed.pixels);
        printed.Look("sample-page-printed", 3);
        std::string wrong;
        for (int y = 1; y < kSamplePrintedHeight; ++y)
            for (int x = 1; x < kSampleWidth - 1; ++x)
                if (!IsNear(direct.pixels, printed.pixels, x, y) || !IsNear(printed.pixels, direct.pixels, x, y))
                    wrong += " " + std::to_string(x) + "," + std::to_string(y);
        EXPECT_EQ(wrong.substr(0, 400), "");
    }
}

TEST_F(PSInterpreter, SkipsAGrayVersionOfAnyLength)
{
    output.colorLevel = kPVXPSColorUnknown;
    for (const bool isBinary : {true, false}) {
        output.isBinary = isBinary;
        for (int16_t width = 100; width < 400; ++width) {
            const Pixels image(width, 1, kPVXRGB, 24, 0x40);
            PVXImage(page, &image.record, &kIdentityFixedMatrix, 0);
        }
    }
    Pixels painted(4, 4, kPVXRGB, 24);
    Interpret(painted);
    EXPECT_EQ(painted.At(1, 0), 0x404040u);
}
