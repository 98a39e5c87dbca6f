#pragma once

#include "Graphics/Raster/Fixed.h"

#include <cstdint>

// A paint colour. Components are 16.16 in 0..1; Lab has L in 0..100 and a, b in natural units.
struct PVXColor {
    const char* name;    // of a spot colour; "" for process colours
    Fixed tint;          // 1.0: full strength
    uint32_t model;      // kPVXGray to kPVXLab
    uint32_t calibrated; // the components are read through the calibration record of the model
    Fixed component[4];
    Fixed alpha;
};

// 0 to 255 as 0 to 1.0.
constexpr Fixed FixedOfByte(uint8_t value)
{
    return value * 257 + (value >> 7);
}

// How calibrated values of a colour model become CIE XYZ. A client passes the head; the library keeps the
// full record, with tables computed from it.
//
// The conversion tables that a device derives from a record are current while the record's cacheKey is the
// device's calibration and that calibration's stamp for the model equals the record's stamp.

struct PVXGrayCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed gamma;
};

struct PVXGrayCalibration : PVXGrayCalibrationHead {
    Fixed gammaTable[257];
    const void* cacheKey;
    uint32_t stamp; // a serial number of the contents; copies keep it; never 0
};

struct PVXRGBCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed gamma[3];
    Fixed matrix[9]; // XYZ of red, of green, of blue
};

struct PVXRGBCalibration : PVXRGBCalibrationHead {
    Fixed gammaTable[3][257];
    const void* cacheKey;
    uint32_t stamp;
};

struct PVXCMYKCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed corner[16][3]; // XYZ of the full inks C * 8 + M * 4 + Y * 2 + K
};

struct PVXCMYKCalibration : PVXCMYKCalibrationHead {
    const void* cacheKey;
    uint32_t stamp;
};

struct PVXLabCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed range[4]; // a from, a to, b from, b to
};

struct PVXLabCalibration : PVXLabCalibrationHead {
    const Fixed* lightnessTable; // 257 entries, shared by all records
    const void* cacheKey;
    uint32_t stamp;
};

// How XYZ becomes the components of one raster device, which owns the record.

struct PVXGrayDevCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed gamma;
};

struct PVXGrayDevCalibration : PVXGrayDevCalibrationHead {
    uint8_t outputTable[257];
    uint32_t stamp[3]; // of the source record that the device's tables were built from: gray, RGB, Lab; 0 none
};

struct PVXRGBDevCalibrationHead {
    Fixed white[3];
    Fixed black[3];
    Fixed gamma[3];
    Fixed matrix[9]; // device R = X m0 + Y m3 + Z m6, G = X m1 + Y m4 + Z m7, B = X m2 + Y m5 + Z m8
};

struct PVXRGBDevCalibration : PVXRGBDevCalibrationHead {
    uint8_t outputTable[3][257];
    uint32_t stamp[4]; // gray, RGB, Lab, CMYK
};

// The library's defaults and the L* table, made at its start.
bool InitColorDefaults();
void FreeColorDefaults();

// Fills the full record from a head; without one it becomes a copy of the default.
void MakeGrayCalibration(const PVXGrayCalibrationHead* head, PVXGrayCalibration* out);
void MakeRGBCalibration(const PVXRGBCalibrationHead* head, PVXRGBCalibration* out);
void MakeCMYKCalibration(const PVXCMYKCalibrationHead* head, PVXCMYKCalibration* out);
void MakeLabCalibration(const PVXLabCalibrationHead* head, PVXLabCalibration* out);

// Whether the heads are the same, word for word.
bool SameGrayCalibration(const PVXGrayCalibrationHead* a, const PVXGrayCalibrationHead* b);
bool SameRGBCalibration(const PVXRGBCalibrationHead* a, const PVXRGBCalibrationHead* b);
bool SameCMYKCalibration(const PVXCMYKCalibrationHead* a, const PVXCMYKCalibrationHead* b);
bool SameLabCalibration(const PVXLabCalibrationHead* a, const PVXLabCalibrationHead* b);

void SetDefaultGrayCalibration(const PVXGrayCalibration* record);
void SetDefaultRGBCalibration(const PVXRGBCalibration* record);
void SetDefaultCMYKCalibration(const PVXCMYKCalibration* record);
void SetDefaultLabCalibration(const PVXLabCalibration* record);

// Without a head: the parameters built last, else the built-in ones. False for a white Y other than 1.0 or
// without memory; `out` is then untouched.
bool MakeGrayDevCalibration(const PVXGrayDevCalibrationHead* head, PVXGrayDevCalibration* out);
bool MakeRGBDevCalibration(const PVXRGBDevCalibrationHead* head, PVXRGBDevCalibration* out);
