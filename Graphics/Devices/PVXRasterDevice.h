#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Images/PVXServer.h"
#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/RunArray.h"

#include <cstdint>

struct PVXDeviceWork; // the device's work area

// What a device proc is asked to do.
enum PVXDeviceCode : uint32_t {
    kPVXDeviceSetUp = 0,
    kPVXDeviceReset = 1,     // argument: the new PVXImageRecord, of the same colour model
    kPVXDeviceResetLite = 2, // argument: a PVXDevicePixels; same format, other pixels
    kPVXDeviceCleanUp = 3,   // argument: the device
    kPVXDeviceOverPrint = 4, // argument: not null to enable
};

struct PVXDevicePixels {
    const PVXRect16* bounds;
    uint8_t* base;
    uint32_t rowBytes;
};

enum PVXDeviceFlags : uint32_t {
    kPVXDevicePacked = 1,   // any format but 24 bits; 8-bit gray rows go through the gray level table
    kPVXDeviceCanBlend = 4, // a blended paint on a device without it fails
};

// How a paint is applied; the mode of a set-paint proc.
enum PVXPaintMode : uint32_t {
    kPVXPaintMaskRows = 0,
    kPVXPaintBlend = 1,
    kPVXPaintRuns = 2, // or rows of a server
};

// The paint mode word that goes with every paint.
enum PVXPaintFlags : uint32_t {
    kPVXPaintOverPrint = 1,
    kPVXPaintXOR = 2,
    kPVXPaintSolid = 4, // the paint is the PVXColor; the device sets it when there is no colour server
    kPVXPaintDither = 8,
};

// Converts `count` samples of a server's row into device samples.
using PVXRowConverter = void (*)(PVXRasterDevice* device, const void* calibration, const uint8_t* source,
                                 uint8_t* destination, int32_t count);

// Pixels in memory and the procs that paint into their format. A calibration is the full record of its
// colour model (PVXGrayCalibration to PVXLabCalibration), or null.
struct PVXRasterDevice {
    bool (*deviceProc)(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);
    void (*cleanupProc)(PVXRasterDevice* device); // the client's, called first at the end; may be null
    PVXImageRecord* image;                        // the client's
    PVXMemRecord memory;
    PVXFixedMatrix matrix;
    PVXDeviceWork* work;
    void* reserved13;
    uintptr_t installed; // 1 once the record has been filled

    // Paints what lies in both run arrays; false when something failed.
    bool (*paintProc)(PVXRasterDevice* device, const PVXRunArray* shape, const PVXRunArray* clip,
                      const Fixed* clipAlpha, const PVXClipAlphaNode* softClips, PVXServer* alphaServer,
                      PVXServer* colorServer, const PVXPoint16* origin, const PVXColor* color, void* calibration,
                      uint32_t flags, const PVXMatrix* current);
    bool (*setPaintProc)(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                         uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin);
    bool (*maskFillProc)(PVXRasterDevice* device, int32_t firstRow, int32_t rowCount, const uint8_t* mask,
                         int32_t maskRowBytes);
    bool (*blendRowsProc)(PVXRasterDevice* device, int32_t y, int32_t x, int32_t count, const uint8_t* colorRow,
                          uint8_t* coverage);
    // A run row is a count and that many half-open pairs.
    bool (*runFillProc)(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount);
    void (*endPaintProc)(PVXRasterDevice* device);
    void (*solidRowProc)(); // none
    void (*packRowProc)(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count);
    void (*unpackRowProc)(PVXRasterDevice* device, const PVXImageRecord* image, const uint8_t* pixels, uint8_t* samples,
                          int32_t first, int32_t count);
    bool (*blitImageProc)(PVXRasterDevice* device, const PVXImageRecord* image, const PVXRect16* rectangle, int32_t x,
                          int32_t y, const PVXMatrix* matrix);
    // Draws an image under a translation all by itself, or answers false; none for devices in memory.
    bool (*drawImageProc)(PVXRasterDevice* device, const PVXImageRecord* image, const PVXRunArray* area,
                          const PVXRect16* bounds, const PVXMatrix* matrix, uint32_t serverFlags);
    PVXRowConverter (*getColorConversionProc)(PVXRasterDevice* device, uint32_t model, void* calibration);
    void (*reserved27)(PVXRasterDevice* device);
    bool (*beginRowsProc)(PVXRasterDevice* device, const PVXRect16* bounds);
    bool (*putRowProc)(PVXRasterDevice* device, const uint8_t* row, int32_t x, int32_t count, int32_t y,
                       uint8_t* imageRow);
    void (*endRowsProc)(PVXRasterDevice* device);
    // `constant` holds the paint's four colour bytes and its alpha, for where there is no row.
    void (*blendRowProc)(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                         int32_t count, uint32_t byteOrder);
    void (*blendIndexedRowProc)(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage,
                                uint8_t* imageRow, int32_t x, int32_t count);
    // Updates the destination's alpha, and the coverage to what the colours are to be mixed with.
    void (*blendRowAlphaProc)(uint8_t* coverage, uint8_t* firstAlpha, int32_t stride, int32_t count);
    // Converts a paint colour to 1 (gray), 3 (RGB) or 4 (CMYK) components of the device.
    void (*spotColorProc)(PVXRasterDevice* device, const PVXColor* color, const void* calibration, Fixed* out);
    void* calibration; // PVXGrayDevCalibration or PVXRGBDevCalibration, or null
    uintptr_t reserved36;
    uintptr_t reserved37;
    bool (*beginBlendProc)(PVXRasterDevice* device);
    void (*endBlendProc)(PVXRasterDevice* device, uint32_t done);
    uint32_t flags;
    // Ordered dither: the set-up proc chooses the row converter for the device's format.
    bool (*ditherSetUpProc)(PVXRasterDevice* device, const PVXPoint16* spanOrigin, const PVXPoint16* ditherOrigin);
    bool (*ditherReadyProc)(PVXRasterDevice* device);
    void (*ditherRowProc)(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count);
    void (*ditherEndProc)(PVXRasterDevice* device);
};
