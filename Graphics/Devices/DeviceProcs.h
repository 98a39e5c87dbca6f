#pragma once

#include "Graphics/Devices/DeviceWork.h"

// The procs that the devices in memory are set up with. PVXRasterDevice tells what each is asked to do.

// ---- Kinds of device

bool LowResMemDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);
bool HiResMemDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);
// For the pixels of the platform's device contexts; these devices are never reset.
bool WinDCDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);
bool WinHiResDCDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);
bool WinPrinterDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void* extra);

// Chooses the procs for the image's format and makes the work area. False, and nothing left, for a format or
// a size that no device has, and without memory.
bool SetUpRasterDevice(PVXRasterDevice* device, bool highResolution);
// To another image of the same colour model. False: the device paints where it did.
bool ResetRasterDevice(PVXRasterDevice* device, PVXImageRecord* image);
bool ResetRasterDevice(PVXRasterDevice* device, const PVXDevicePixels& pixels);
void FreeRasterDeviceWork(PVXRasterDevice* device);

// ---- Solid colours

bool SetPaintGray(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                  uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin);
bool SetPaintRGB(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                 uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin);
bool SetPaintCMYK(PVXRasterDevice* device, uint32_t mode, bool oneRun, const PVXColor* color, void* calibration,
                  uint32_t flags, const PVXRect16* bounds, const PVXPoint16* origin);

bool RunFillPacked(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount);
bool RunFill24(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount); // 24 and 40 bits
bool RunFillOneRun(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount);
// Fills the part of the runs inside the rectangle in one go, with a solid colour of 32 bits; false, and nothing done,
// when the device has been set up for another paint. The runs are no rectangle, and the image holds `rectangle`.
bool FillRunRows32(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRect16& rectangle);

// Prepares the paint's mask rows, which begin at bounds.x0. False without memory for a row.
bool SetUpMaskRows(PVXRasterDevice* device, const PVXRect16& bounds);
void EndDevicePaint(PVXRasterDevice* device);
bool MaskFillPacked(PVXRasterDevice* device, int32_t firstRow, int32_t rowCount, const uint8_t* mask,
                    int32_t maskRowBytes);
bool MaskFill16(PVXRasterDevice* device, int32_t firstRow, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes);
bool MaskFill24(PVXRasterDevice* device, int32_t firstRow, int32_t rowCount, const uint8_t* mask,
                int32_t maskRowBytes); // 24 and 40 bits
bool MaskFill32(PVXRasterDevice* device, int32_t firstRow, int32_t rowCount, const uint8_t* mask, int32_t maskRowBytes);

// ---- Rows

// None where samples are pixels already.
decltype(PVXRasterDevice::packRowProc) PickPackRowProc(const PVXImageRecord& image, uint32_t deviceFlags);
decltype(PVXRasterDevice::unpackRowProc) PickUnpackRowProc(const PVXImageRecord& image);
// Gray samples, a byte each, into the pixels of an RGB device with a colour table.
void PackGrayRowToIndexedRGB(PVXRasterDevice* device, const uint8_t* source, uint8_t* destination, int32_t count);

bool PutRowPacked(PVXRasterDevice* device, const uint8_t* row, int32_t x, int32_t count, int32_t y, uint8_t* imageRow);
bool PutRow24(PVXRasterDevice* device, const uint8_t* row, int32_t x, int32_t count, int32_t y, uint8_t* imageRow);

// Ordered dither of rows outside a paint: chooses ditherRowProc for the device's format, or none.
bool RowConverterSetup(PVXRasterDevice* device, const PVXPoint16* spanOrigin, const PVXPoint16* ditherOrigin);

// CMYK samples to pad, R, G, B; with a calibration through the corner colours in the work area.
void ConvertCMYKRowToRGB(PVXRasterDevice* device, const void* calibration, const uint8_t* source, uint8_t* destination,
                         int32_t count);

// ---- Colours

// Converts one paint colour to the components of a device of the model; none for Lab.
decltype(PVXRasterDevice::spotColorProc) PickSpotColorProc(uint32_t model);
// What turns the samples of a server into device samples, or none where they are those already.
PVXRowConverter GetColorConversionProc(PVXRasterDevice* device, uint32_t model, void* calibration);

// ---- Painting through servers

bool PaintThroughServers(PVXRasterDevice* device, const PVXRunArray* shape, const PVXRunArray* clip,
                         const Fixed* clipAlpha, const PVXClipAlphaNode* softClips, PVXServer* alphaServer,
                         PVXServer* colorServer, const PVXPoint16* origin, const PVXColor* color, void* calibration,
                         uint32_t flags, const PVXMatrix* current);
// Fills the part of the runs inside the rectangle, which lies within their rows. The runs are no rectangle themselves.
bool FillRunsInRect(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRect16& rectangle);
// Copies the part of an image that needs no conversion; false when it does.
bool DirectBlitImage(PVXRasterDevice* device, const PVXImageRecord* image, const PVXRect16* rectangle, int32_t x,
                     int32_t y, const PVXMatrix* matrix);

// ---- Blending

// Prepares a blended paint; `constant` as in PVXBlendState, without a meaning unless the paint is solid.
void SetUpBlendPaint(PVXRasterDevice* device, const uint8_t* constant, bool solid);
// Fills runs with the solid colour at one alpha, on 32-bit pixels; on some processors a faster proc does the same.
bool RunFillBlended(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount);
decltype(PVXRasterDevice::runFillProc) PickBlendedRunFill();
// Makes that the device's runFillProc; false for a device whose rows are blended otherwise.
bool BlendRunsFromNowOn(PVXRasterDevice* device, uint8_t alpha);
bool BeginDeviceBlend(PVXRasterDevice* device);
bool BlendDeviceRow(PVXRasterDevice* device, int32_t y, int32_t x, int32_t count, const uint8_t* colorRow,
                    uint8_t* coverage);

void BlendGrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow, int32_t x,
                  int32_t count);
void BlendIndexedRGBRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                        int32_t x, int32_t count);
void Blend555Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                 int32_t count, uint32_t byteOrder);
void Blend565Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                 int32_t count, uint32_t byteOrder);
void Blend24Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                int32_t count, uint32_t byteOrder);
void Blend32Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                int32_t count, uint32_t byteOrder);
void BlendCMYKRow(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                  int32_t count, uint32_t byteOrder);
void BlendCMYK40Row(const uint8_t* colorRow, const uint8_t* coverage, const uint8_t* constant, uint8_t* firstPixel,
                    int32_t count, uint32_t byteOrder);
// For a solid gray, of which most comes to lie on white.
void Blend555GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                     int32_t x, int32_t count);
void Blend565GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                     int32_t x, int32_t count);
void Blend32GrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow, int32_t x,
                    int32_t count);
void BlendRowAlpha(uint8_t* coverage, uint8_t* firstAlpha, int32_t stride, int32_t count);
