#pragma once

#include "PlugIns/Raster/Tables/Elements.h"

#include <cstring>

// What the samplers know about each kind of texel. All channels of one are blended in one register.

using NiChannels = float __attribute__((vector_size(16)));

inline NiChannels NiMix(NiChannels from, NiChannels to, float fraction)
{
    return (1 - fraction) * from + fraction * to;
}

// The lowest byte is the first channel. Spelled as two interleavings with zeros, which are one instruction each.
inline NiChannels NiChannelsOfBytes(uint32_t word)
{
    using Bytes = uint8_t __attribute__((vector_size(16)));
    using Shorts = uint16_t __attribute__((vector_size(16)));
    using Words = int32_t __attribute__((vector_size(16)));
    const Bytes bytes = Bytes(Words{int32_t(word)});
    const Shorts shorts =
        Shorts(__builtin_shufflevector(bytes, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23));
    return __builtin_convertvector(Words(__builtin_shufflevector(shorts, Shorts{}, 0, 8, 1, 9, 2, 10, 3, 11)),
                                   NiChannels);
}

struct NiRGBA8Texels {
    static constexpr int kBytes = sizeof(NiRGBA8);
    static constexpr int kChannels = 4;
    static constexpr int kAlpha = 3;
    static constexpr float kNearlyOpaque = 254.5f;

    static NiChannels Load(const uint8_t* texel)
    {
        uint32_t word;
        std::memcpy(&word, texel, sizeof word);
        return NiChannelsOfBytes(word);
    }

    // Rounding in a blend must not make an opaque surface one to look through.
    static NiChannels Settle(NiChannels blend)
    {
        if (blend[kAlpha] > kNearlyOpaque)
            blend[kAlpha] = kNiOpaqueAlpha;
        return blend;
    }
};

struct NiOpaqueRGBA8Texels : NiRGBA8Texels {
    static NiChannels Settle(NiChannels blend)
    {
        blend[kAlpha] = kNiOpaqueAlpha;
        return blend;
    }
};

struct NiRGB8Texels : NiOpaqueRGBA8Texels {
    static constexpr int kBytes = sizeof(NiRGB8);

    static NiChannels Load(const uint8_t* texel)
    {
        return NiChannelsOfBytes(texel[0] | texel[1] << 8 | texel[2] << 16);
    }
};

struct NiBumpTexels {
    static constexpr int kBytes = sizeof(NiBumpTexel);
    static constexpr int kChannels = 2;

    static NiChannels Load(const uint8_t* texel)
    {
        NiBumpTexel slopes;
        std::memcpy(&slopes, texel, sizeof slopes);
        return NiChannels{slopes.u, slopes.v};
    }

    static NiChannels Settle(NiChannels blend) { return blend; }
};

template<class Texels>
void NiStoreChannels(NiChannels channels, void* out)
{
    std::memcpy(out, &channels, Texels::kChannels * sizeof(float));
}
