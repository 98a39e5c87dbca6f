#pragma once

#include "PlugIns/Raster/Tables/Elements.h"

// One pixel or colour-map entry of a TGA file, blue first.

constexpr int kTGAMostPixelBytes = 4;

constexpr bool TGAIsDepth(int bits)
{
    return bits == 8 || bits == 15 || bits == 16 || bits == 24 || bits == 32;
}

constexpr int TGAPixelBytes(int bits)
{
    return (bits + 7) / 8;
}

// A field of `bits` bits as a byte: the bits below it are ones, unless it is 0.
constexpr uint8_t TGAWiden(unsigned field, int bits)
{
    field &= (1 << bits) - 1;
    return field == 0 ? 0 : uint8_t(field << (8 - bits) | 0xff >> bits);
}

// One byte is a grey.
inline NiRGBA8 TGADecodePixel(const uint8_t* bytes, int byteCount)
{
    if (byteCount == 1)
        return {bytes[0], bytes[0], bytes[0], kNiOpaqueAlpha};
    if (byteCount == 2) {
        const unsigned word = bytes[0] | bytes[1] << 8;
        return {TGAWiden(word >> 10, 5), TGAWiden(word >> 5, 5), TGAWiden(word, 5), kNiOpaqueAlpha};
    }
    return {bytes[2], bytes[1], bytes[0], byteCount == kTGAMostPixelBytes ? bytes[3] : kNiOpaqueAlpha};
}

// One byte of an image in colour: two bits a channel, of which green has only the higher.
inline NiRGBA8 TGADecodeColorByte(uint8_t byte)
{
    return {TGAWiden(byte >> 4, 2), TGAWiden(byte >> 2 & 2, 2), TGAWiden(byte, 2), kNiOpaqueAlpha};
}

// Answers the byte behind the pixel.
inline uint8_t* TGAEncodePixel(NiRGBA8 pixel, int byteCount, uint8_t* out)
{
    if (byteCount == 1)
        out[0] = pixel.r;
    else if (byteCount == 2) {
        const unsigned word = pixel.r >> 3 << 10 | pixel.g >> 3 << 5 | pixel.b >> 3;
        out[0] = uint8_t(word);
        out[1] = uint8_t(word >> 8);
    } else {
        out[0] = pixel.b;
        out[1] = pixel.g;
        out[2] = pixel.r;
        if (byteCount == kTGAMostPixelBytes)
            out[3] = pixel.a;
    }
    return out + byteCount;
}
