#pragma once

#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"
#include "PlugIns/Raster/Library/Core/Vector.h"

#include <array>
#include <span>

// The values of parameters and options, read from numbers between commas, whatever the locale.

constexpr int kNiBatch = 32; // the most samples that are shaded at once

enum NiParamType : uint16_t {
    PT_NONE = 0,
    PT_BYTE,
    PT_SHORT,
    PT_INT,
    PT_LONG,
    PT_CHAR,
    PT_FLOAT,
    PT_FIXED,
    PT_FIXED3,
    PT_FLOAT3,
    PT_FLOAT2,
    PT_COLOR_BYTES,
    PT_COLOR_FIXED,
    PT_COLOR,
    PT_COLOR_SAMPLE,
    PT_INT2,

    // kNiBatch values of the same, one for each sample.
    PT_BYTE_ARRAY = 21,
    PT_SHORT_ARRAY,
    PT_INT_ARRAY,
    PT_LONG_ARRAY,
    PT_STRING,
    PT_FLOAT_ARRAY,
    PT_FIXED_ARRAY,
    PT_FIXED3_ARRAY,
    PT_FLOAT3_ARRAY,
    PT_FLOAT2_ARRAY,
    PT_COLOR_BYTES_ARRAY,
    PT_COLOR_FIXED_ARRAY,
    PT_COLOR_ARRAY,
    PT_COLOR_SAMPLE_ARRAY,
    PT_INT2_ARRAY,

    PT_MATRIX3 = 40,
    PT_MATRIX3_ALIAS = 41,
};

constexpr bool NiIsPerSample(NiParamType type)
{
    return type >= PT_BYTE_ARRAY && type <= PT_INT2_ARRAY;
}

// Bytes of one value; 0 for what is no type, and for matrices.
size_t NiParamTypeSize(NiParamType type);

// Reads into the storage of a parameter of any type; every sample gets the same value. A string is cut to `capacity`
// bytes with its terminator.
void NiGetValue(NiParamType type, const char* text, void* storage, size_t capacity = kNiBatch);

// What is missing or no number is 0,
uint8_t NiGetByte(const char* text);
int16_t NiGetShort(const char* text);
int32_t NiGetInt(const char* text);
std::array<int32_t, 2> NiGetInt2(const char* text);
float NiGetFloat(const char* text);
NiVector2 NiGetFloat2(const char* text);
NiVector NiGetFloat3(const char* text);
NiFixed NiGetFixed(const char* text);
std::array<NiFixed, 3> NiGetFixed3(const char* text);
std::array<uint8_t, 4> NiGetColorBytes(const char* text);

// but 1 here. A missing second colour is the first.
std::array<int16_t, 4> NiGetColorFixed(const char* text);
NiColor NiGetColor(const char* text);
NiColorSample NiGetColorPair(const char* text);

// Without its quotes.
void NiGetString(const char* text, std::span<char> out);
// The text goes down the columns of `out`; the identity shows where it has no number.
void NiGetMatrix(const char* text, float* out, int n, int m);
