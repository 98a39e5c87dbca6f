/*
 * Describes one test picture and the size of its rows. The defaults make a small RGB file, and
 * tests override single fields.
 */
#pragma once

#include <cstdint>
#include <string>
#include <tiffio.h>

// A file as libtiff writes it.
struct WitnessFile {
    std::size_t RowBytes() const { return (std::size_t{width} * (isPlanar ? 1 : samples) * bits + 7) / 8; }
    std::size_t Size() const { return RowBytes() * height * (isPlanar ? samples : 1); }
    void Write(const std::string& path, std::string rows) const; // plane after plane

    // The cast wraps at 256: index 100 in channel 1 gives 540, which becomes 28.
    static uint8_t PaletteLevel(int channel, int index) { return static_cast<uint8_t>(index * (2 * channel + 3) + 40); }

    uint16_t photometric = PHOTOMETRIC_RGB, bits = 8, samples = 3;
    bool isPlanar = false;
    uint16_t compression = COMPRESSION_NONE, predictor = 1, fillOrder = FILLORDER_MSB2LSB;
    uint32_t width = 13, height = 7, rowsPerStrip = 4;
    bool isBigEndian = false;
};
