/*
 * Runs the PostScript that a test has collected through Ghostscript and reads the picture back,
 * then compares pictures while forgiving edges that lie a pixel apart. Interpret ends the page,
 * wraps the stream in a small program, and replaces the pixels of the picture it is given.
 * Differences turns two pictures into a list of places, empty when they agree.
 */
#include "Tests/Graphics/PostScript/PSInterpreter.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace {

bool AreAlike(uint32_t a, uint32_t b)
{
    // Each of the three channels may be off by 4, so 0x404040 matches 0x444444 but not 0x454545.
    return std::ranges::all_of(std::array{0, 8, 16},
                               [&](int shift) { return std::abs(int(a >> shift & 255) - int(b >> shift & 255)) <= 4; });
}

// Whether the one has the colour of the other there or right beside it.
bool IsNear(const Pixels& one, const Pixels& other, int x, int y)
{
    // Walks the 3 by 3 square around the place, so callers must keep one pixel away from the
    // borders.
    for (int i = 0; i < 9; ++i)
        if (AreAlike(one.At(x - 1 + i % 3, y - 1 + i / 3), other.At(x, y)))
            return true;
    return false;
}

} // namespace

void PSInterpreter::Interpret(Pixels& painted)
{
    ASSERT_TRUE(PVXEndPSPage(device));
    // The bounds hold edges, which serve as the size because the picture starts at 0, 0.
    const auto [x0, y0, width, height] = painted.record.bounds;
    const std::string file = std::filesystem::temp_directory_path() / ("page" + std::to_string(getpid()));
    // Flips the axes so that rows run downward, and turns off the widening of fills. Operands left
    // on the stack run an undefined name, which makes the interpreter fail. The temporary stream
    // closes at the end of the statement, before the command reads the file.
    std::ofstream(file + ".ps") << "%!\n0 " << height << " translate 1 -1 scale 0 0 .setfilladjust2\n"
                                << stream.bytes << "count 0 ne {operands-are-left} if showpage\n";
    const std::string command = "gs -q -dBATCH -dNOPAUSE -dUseFastColor -sDEVICE=ppmraw -r72 -g" +
                                std::to_string(width) + "x" + std::to_string(height) + " -o " + file + ".ppm " + file +
                                ".ps";
    EXPECT_EQ(std::system(command.c_str()), 0);
    std::ifstream picture(file + ".ppm");
    // The header varies in length, so the pixels are found from the end. This needs 24 bits per
    // pixel and rows without padding.
    picture.seekg(-std::streamoff(painted.bytes.size()), std::ios::end);
    EXPECT_TRUE(picture.read(reinterpret_cast<char*>(painted.bytes.data()), std::streamsize(painted.bytes.size())));
    std::filesystem::remove(file + ".ps");
    std::filesystem::remove(file + ".ppm");
}

std::string Differences(const Pixels& one, const Pixels& other, int height)
{
    std::string places;
    // Both directions are needed: a line missing from one picture is noticed only when looking for
    // the other's pixels in it.
    for (int y = 1; y < height; ++y)
        for (int x = 1; x < one.record.bounds.Width() - 1; ++x)
            if (!IsNear(one, other, x, y) || !IsNear(other, one, x, y))
                places += " " + std::to_string(x) + "," + std::to_string(y);
    return places.substr(0, 400);
}
