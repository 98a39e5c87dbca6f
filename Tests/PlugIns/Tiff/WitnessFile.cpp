/*
 * Writes the test pictures through libtiff, so that the reader is checked against an independent
 * encoder. Fields go first, then an optional palette, then the rows one by one, plane after plane.
 */
#include "Tests/PlugIns/Tiff/WitnessFile.h"

#include <gtest/gtest.h>

static void SetPalette(TIFF* tiff)
{
    // TIFF palettes have 16-bit levels. The real level is in the high byte, and 0x55 below it
    // shows up if a reader takes the wrong byte.
    uint16_t levels[3][256];
    for (int channel = 0; channel < 3; ++channel) {
        for (int index = 0; index < 256; ++index)
            levels[channel][index] = WitnessFile::PaletteLevel(channel, index) << 8 | 0x55;
    }
    TIFFSetField(tiff, TIFFTAG_COLORMAP, levels[0], levels[1], levels[2]);
}

void WitnessFile::Write(const std::string& path, std::string rows) const
{
    TIFF* const tiff = TIFFOpen(path.c_str(), isBigEndian ? "wb" : "wl");
    ASSERT_TRUE(tiff);
    const std::pair<uint32_t, uint32_t> fields[] = {
        {TIFFTAG_IMAGEWIDTH, width},
        {TIFFTAG_IMAGELENGTH, height},
        {TIFFTAG_BITSPERSAMPLE, bits},
        {TIFFTAG_SAMPLESPERPIXEL, samples},
        {TIFFTAG_PHOTOMETRIC, photometric},
        {TIFFTAG_PLANARCONFIG, isPlanar ? PLANARCONFIG_SEPARATE : PLANARCONFIG_CONTIG},
        {TIFFTAG_COMPRESSION, compression},
        {TIFFTAG_FILLORDER, fillOrder},
        {TIFFTAG_ROWSPERSTRIP, rowsPerStrip},
    };
    for (const auto& [tag, value] : fields)
        TIFFSetField(tiff, tag, value);
    TIFFSetField(tiff, TIFFTAG_XRESOLUTION, 144.0);
    TIFFSetField(tiff, TIFFTAG_YRESOLUTION, 36.0);
    // The predictor belongs to the codec, so the compression must be set before it.
    if (predictor != 1)
        TIFFSetField(tiff, TIFFTAG_PREDICTOR, predictor);
    if (photometric == PHOTOMETRIC_PALETTE)
        SetPalette(tiff);
    // For planar files the rows run on through all planes: with a height of 7, row 9 is row 2 of
    // plane 1.
    for (uint32_t row = 0; row < rows.size() / RowBytes(); ++row)
        EXPECT_EQ(TIFFWriteScanline(tiff, &rows[row * RowBytes()], row % height, row / height), 1);
    TIFFClose(tiff);
}
