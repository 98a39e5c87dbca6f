#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Images/PVXImageRecord.h"

// What an image's decode array does to its samples: tables for the components that it changes.
class PVXImageDecode {
public:
    // `invert` swaps light and dark. The values of a Lab image are those of the calibration's range, without which they
    // stay as they are.
    void Build(const PVXImageRecord& image, bool invert, const PVXLabCalibration* calibration);

    // A copy of the array, with the inversion in it; null when there is nothing to decode.
    const Fixed* Array() const { return hasValues ? values : nullptr; }
    void Apply(uint8_t* samples, uint8_t* alpha, int32_t count) const;

    // Whether a gray image keeps the ends of its range, in whatever order.
    static bool IsBlackAndWhite(const Fixed* decode);
    static bool IsInverted(const Fixed* decode) { return decode && decode[0] == kFixedOne; }

private:
    bool hasValues = false;
    bool changesAlpha = false;
    int32_t changed = 0; // components with a table
    int32_t firstByte;   // of them in a sample
    int32_t sampleBytes;
    Fixed values[10]; // a pair for each component and the alpha
    uint8_t table[4][256];
    uint8_t alphaTable[256];
};
