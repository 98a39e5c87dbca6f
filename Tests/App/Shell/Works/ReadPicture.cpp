/*
 * Turns files into pixels with the help of Ghostscript and tifftopnm, and compares pictures by
 * their colours. Every reader ends in OutputOf, which runs a command in the temporary folder and
 * decodes the PPM data it has written. The comparisons start from ColoredRect, so gray
 * surroundings drop out, and judge what remains with a tolerance per channel.
 */
#include "Tests/App/Shell/Works/ReadPicture.h"

#include "Tests/Platform/Screen/PngFile.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

constexpr int kGraySpread = 24;    // the channels of a gray are closer than this
constexpr int kPlainlyUnlike = 48; // in one channel
constexpr int32_t kPatchesAcross = 48;

using Channels = std::array<int, 3>;

Channels ChannelsOf(uint32_t color)
{
    // The casts cut off the higher bytes: 0xE82018 gives 232, 32 and 24. As int the channels can
    // be summed and subtracted.
    return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8), static_cast<uint8_t>(color)};
}

bool IsColored(uint32_t color)
{
    // 0x68B0E0 spreads over 224 - 104 = 120 and is coloured; 0x808890 spreads over 16 and is gray.
    const auto [low, high] = std::ranges::minmax(ChannelsOf(color));
    return high - low > kGraySpread;
}

bool IsNear(const Channels& a, const Channels& b)
{
    return std::ranges::equal(a, b, [](int first, int second) { return std::abs(first - second) < kPlainlyUnlike; });
}

Channels MeanOfPatch(const ReadPicture& picture, const PixelRect& all, PixelPoint patch, int32_t patchesDown)
{
    const auto edge = [&](PixelPoint at) {
        // Multiplying before dividing makes neighbours share their edges without a gap: 100 pixels
        // are cut at 0, 2, 4 and so on, and at last at 100.
        return all.TopLeft() + PixelPoint{at.x * all.Width() / kPatchesAcross, at.y * all.Height() / patchesDown};
    };
    const PixelPoint first = edge(patch), end = edge(patch + PixelPoint{1, 1});
    Channels sum = {};
    for (int32_t y = first.y; y < end.y; ++y)
        for (int32_t x = first.x; x < end.x; ++x)
            std::ranges::transform(sum, ChannelsOf(picture.At(x, y)), sum.begin(), std::plus());
    // In a rectangle less than 48 pixels wide some patches hold no pixel; the divisor 1 leaves
    // them black.
    for (int& channel : sum)
        channel /= std::max((end.x - first.x) * (end.y - first.y), 1);
    return sum;
}

// The command writes a PPM file to its output.
ReadPicture OutputOf(const TemporaryFolder& folder, const std::string& command)
{
    const std::string output = "runtime/picture.ppm";
    EXPECT_EQ(RunIn(folder, command + " > " + output), 0) << command;
    const std::string file = folder.Read(output);
    std::istringstream header(file.substr(0, 200));
    std::string line;
    // Skips the magic number and any comments, up to the line with the sizes.
    while (std::getline(header, line) && !std::isdigit(line[0])) {
    }
    size_t width = 0, height = 0;
    std::istringstream(line) >> width >> height;

    std::vector<uint32_t> pixels(width * height);
    // The pixels are the last 3 * width * height bytes, so the rest of the header needs no
    // parsing.
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data() + file.size() - 3 * pixels.size());
    for (uint32_t& pixel : pixels) {
        pixel = bytes[0] << 16 | bytes[1] << 8 | bytes[2];
        bytes += 3;
    }
    return {static_cast<int32_t>(width), std::move(pixels)};
}

ReadPicture Interpreted(const TemporaryFolder& folder, const std::string& arguments, int pixelsPerInch)
{
    // -q keeps messages out of the standard output, where the picture goes; -dBATCH ends the
    // interpreter after the file, and -dNOPAUSE keeps it from waiting after a page.
    return OutputOf(folder, "gs -q -dBATCH -dNOPAUSE -sDEVICE=ppmraw -sOutputFile=- -r" +
                                std::to_string(pixelsPerInch) + ' ' + arguments);
}

} // namespace

int RunIn(const TemporaryFolder& folder, const std::string& command)
{
    return std::system(("cd " + folder.Real("") + " && " + command).c_str());
}

ReadPicture::ReadPicture(int32_t width, std::vector<uint32_t> pixels) : width(width), pixels(std::move(pixels))
{
}

ReadPicture ReadPicture::OfEps(const TemporaryFolder& folder, const std::string& name, int pixelsPerInch)
{
    constexpr std::string_view kBoxComment = "%%BoundingBox:";
    const std::string file = folder.Read(name);
    int left = 0, bottom = 0, right = 0, top = 0;
    std::istringstream(file.substr(file.find(kBoxComment) + kBoxComment.size())) >> left >> bottom >> right >> top;
    std::ostringstream arguments;
    // The page gets the size of the box, and the shift brings the box's lower left corner to the
    // origin. A box of 100 200 400 350 gives 300 by 150 points moved by -100 -200, thus 900 by 450
    // pixels at 216 per inch.
    arguments << "-dFIXEDMEDIA -dDEVICEWIDTHPOINTS=" << right - left << " -dDEVICEHEIGHTPOINTS=" << top - bottom
              << " -c '" << -left << ' ' << -bottom << " translate' -f " << name;
    return Interpreted(folder, arguments.str(), pixelsPerInch);
}

ReadPicture ReadPicture::OfPage(const TemporaryFolder& folder, const std::string& name, int pixelsPerInch)
{
    return Interpreted(folder, name, pixelsPerInch);
}

ReadPicture ReadPicture::OfTiff(const TemporaryFolder& folder, const std::string& name)
{
    return OutputOf(folder, "tifftopnm -quiet -byrow " + name);
}

PixelRect ReadPicture::ColoredRect() const
{
    // Starts inside out, so that the first coloured pixel sets all four sides. Right and bottom
    // are exclusive; as the rows come from top to bottom, the latest one is the bottom without a
    // comparison.
    PixelRect rect = {width, Height(), 0, 0};
    for (int32_t y = 0, height = Height(); y < height; ++y)
        for (int32_t x = 0; x < width; ++x)
            if (IsColored(At(x, y)))
                rect = {std::min(rect.left, x), std::min(rect.top, y), std::max(rect.right, x + 1), y + 1};
    return rect;
}

double ReadPicture::ShareNear(uint32_t color) const
{
    const PixelRect rect = ColoredRect();
    double count = 0;
    for (int32_t y = rect.top; y < rect.bottom; ++y)
        for (int32_t x = rect.left; x < rect.right; ++x)
            count += IsNear(ChannelsOf(At(x, y)), ChannelsOf(color));
    return count / (rect.Width() * rect.Height());
}

double ReadPicture::Mismatch(const ReadPicture& other) const
{
    const PixelRect mine = ColoredRect(), theirs = other.ColoredRect();
    if (mine.IsEmpty() || theirs.IsEmpty())
        return 1;
    // Keeps the patches about square in this picture: 600 by 300 gives 24 rows. The other picture
    // is cut into as many, so a difference in size or proportions alone does not count.
    const int32_t patchesDown = std::max(kPatchesAcross * mine.Height() / mine.Width(), 1);
    double count = 0;
    for (int32_t y = 0; y < patchesDown; ++y)
        for (int32_t x = 0; x < kPatchesAcross; ++x)
            count +=
                !IsNear(MeanOfPatch(*this, mine, {x, y}, patchesDown), MeanOfPatch(other, theirs, {x, y}, patchesDown));
    return count / (kPatchesAcross * patchesDown);
}

void ReadPicture::WritePng(const std::string& path) const
{
    // In a const method the pixels are const; the copy gives writable ones. Without the :: below,
    // the name would find this method instead.
    std::vector<uint32_t> copy = pixels;
    ::WritePng({copy.data(), width, {width, Height()}}, path);
}
