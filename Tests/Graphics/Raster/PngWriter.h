#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A picture to look at: 8-bit red, green and blue, row by row from the top.
struct PngImage {
    PngImage(int width, int height, uint32_t background = 0xFFFFFF)
        : width(width),
          height(height),
          pixels(size_t(width) * size_t(height), background)
    {
    }

    uint32_t& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }

    int width;
    int height;
    std::vector<uint32_t> pixels; // 0xRRGGBB
};

// Each pixel is written `zoom` times as wide and high. False when the file cannot be written.
bool WritePng(const std::string& file, const PngImage& image, int zoom = 1);

// Where pictures go: the folder that the environment variable PICTURES names, or nowhere (an empty string).
std::string PictureFile(const std::string& name);
