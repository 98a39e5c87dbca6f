#pragma once

#include "Platform/Kernel/PixelRect.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <vector>

// What the program has shown or written, as pixels to compare. Files are read by other programs than ours.
class ReadPicture {
public:
    ReadPicture(int32_t width, std::vector<uint32_t> pixels); // 0xRRGGBB, from the top left

    // Of an EPS file, what lies in its bounding box.
    static ReadPicture OfEps(const TemporaryFolder& folder, const std::string& name, int pixelsPerInch = 72);
    static ReadPicture OfPage(const TemporaryFolder& folder, const std::string& name, int pixelsPerInch = 72);
    static ReadPicture OfTiff(const TemporaryFolder& folder, const std::string& name);

    int32_t Width() const { return width; }
    int32_t Height() const { return width ? static_cast<int32_t>(pixels.size()) / width : 0; }
    uint32_t At(int32_t x, int32_t y) const { return pixels[static_cast<size_t>(y) * width + x]; }

    // The rectangle around what is painted in colours; paper and axes are gray.
    PixelRect ColoredRect() const;
    double ShareNear(uint32_t color) const; // of the pixels in that rectangle
    // With the coloured rectangles laid over each other: the share of small patches whose colours plainly differ.
    double Mismatch(const ReadPicture& other) const;

    void WritePng(const std::string& path) const;

private:
    int32_t width;
    std::vector<uint32_t> pixels;
};

int RunIn(const TemporaryFolder& folder, const std::string& command); // answers 0 for success
