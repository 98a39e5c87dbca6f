#pragma once

#include "Graphics/Raster/Fixed.h"

#include <cstddef>
#include <cstdint>

// Values of PVXImageRecord::colorSpace: a model in the low four bits, the rest are flags.
enum PVXColorSpace : uint16_t {
    kPVXGray = 0,
    kPVXRGB = 1,
    kPVXCMYK = 2,
    kPVXLab = 3,
    kPVXModelMask = 0x0F,
    kPVXHasAlpha = 0x10,
    kPVXFormatMask = 0xFF,    // model and alpha: what decides the layout of a pixel together with its depth
    kPVXLittleEndian = 0x100, // 32 bits: B, G, R, pad in memory; 24 bits: B, G, R; 16 bits: low byte first
    kPVXAlphaLast = 0x200,
    kPVX565 = 0x400, // 16-bit RGB is 5-6-5, else 5-5-5
};

constexpr int ComponentsOf(uint32_t model)
{
    return model == kPVXGray ? 1 : model == kPVXCMYK ? 4 : 3;
}

// Of a decode array: one for each component, and one for an alpha channel among them. 0 for an unknown model.
constexpr int DecodePairsOf(uint32_t colorSpace)
{
    const uint32_t model = colorSpace & kPVXModelMask;
    return model > kPVXLab ? 0 : ComponentsOf(model) + (colorSpace & kPVXHasAlpha ? 1 : 0);
}

// The bytes of an entry in a colour table.
constexpr size_t ColorEntrySize(uint32_t colorSpace)
{
    return ComponentsOf(colorSpace & kPVXModelMask) == 3 ? 4 : size_t(DecodePairsOf(colorSpace));
}

// Pixels in memory. The client owns the record, the pixels and the tables it points to.
struct PVXImageRecord {
    PVXRect16 bounds; // of the pixels, in device or image space; the first row is y0
    uint8_t* base;
    uint32_t rowBytes;
    uint16_t colorSpace;
    int16_t bitsPerPixel;
    const Fixed* decode;       // null, or for each component the values of the smallest and the largest sample
    uint32_t colorCount;       // 0: direct colour
    const uint8_t* colorTable; // 4 bytes an entry (pad, R, G, B; C, M, Y, K; pad, L, a, b); gray 1, with alpha 2;
                               // CMYK with alpha 5
    // A separate alpha channel of an image that a port draws; zero in the image of a device.
    uint8_t* alphaBase;
    uint32_t alphaRowBytes;
    uint32_t alphaBits;
    const Fixed* alphaDecode;
};

// The same for the float calls.
struct PVXFloatImageRecord {
    uint32_t kind; // 0; nothing is drawn for any other
    PVXRect16 bounds;
    uint8_t* base;
    uint32_t rowBytes;
    uint16_t colorSpace;
    int16_t bitsPerPixel;
    const float* decode;
    uint32_t colorCount;
    const uint8_t* colorTable;
    uint8_t* alphaBase;
    uint32_t alphaRowBytes;
    uint32_t alphaBits;
    const float* alphaDecode;
};

// A client's object that lends its image for the time of one call.
class PVXImageSource {
public:
    virtual int32_t QueryInterface(const void* interfaceId, void** out) = 0;
    virtual uint32_t AddRef() = 0;
    virtual uint32_t Release() = 0;
    virtual PVXFloatImageRecord* GetImage() = 0; // null when there is none
    virtual void ReturnImage(PVXFloatImageRecord* image) = 0;

protected:
    ~PVXImageSource() = default;
};

// The flags that go with an image and its matrix.
enum PVXImageFlags : uint32_t {
    kPVXImageFloatMatrix = 1,
    kPVXImageMask = 2,       // the samples are alpha under the current paint
    kPVXImageCalibrated = 4, // read the samples through the state's calibration for their colour space
};
