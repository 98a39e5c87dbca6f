#pragma once

#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Raster/Matrix.h"

#include <cstdint>

class PVXPort;
struct PVXRasterDevice;
struct PVXSegment;

// Values of PVXServer::flags.
enum PVXServerFlags : uint32_t {
    kPVXServerInvertGray = 2,
    kPVXServerCalibrated = 4,
    kPVXServerFullStrength = 8, // the paint colour's alpha and the opacity are ignored
    kPVXServerHasAlpha = 0x100,
    kPVXServerHardAlpha = 0x200, // its alpha is all or nothing
};

// The flags word of GetRow: what the caller takes, and what it got.
enum PVXRowFlags : uint32_t {
    kPVXRowDeviceWanted = 2, // device pixels are welcome; the row's first two bytes hold the device image's x0
    kPVXRowIsDevice = 4,     // the row came as device pixels
    kPVXRowIsKept = 8,       // the caller still has what became of the last row, for the same pixels
    kPVXRowRepeats = 16,     // that would be the same again, so nothing was written
};

// What hands out rows of samples, already in device pixels: the paint of an image, a soft mask, a pattern.
// Rows: gray and alpha 1 byte a pixel; RGB and Lab pad, c1, c2, c3; CMYK C, M, Y, K.
struct PVXServer {
    // Prepares for painting under a matrix.
    void (*Begin)(PVXServer* server, const PVXMatrix* current);
    // Prepares for one paint on one device. The calibration is that of the server's model, or null.
    void (*SetUp)(void* data, PVXRasterDevice* device, const PVXRect16* bounds, void* calibration);
    // Row y from *x on: skips to the first pixel it has, says how many there are, and where.
    void (*GetRow)(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t* alphaRow, uint8_t** row,
                   uint32_t* flags);
    // The image behind the server, or null in place of the proc.
    void (*GetImage)(void* data, PVXImageRecord** image, PVXMatrix** combined, PVXMatrix** inverse,
                     bool* translationOnly);
    // Fills the path that a PostScript port has just written; null for images. The kind is a PVXPaintKind.
    void (*PSPaint)(uint32_t kind, const PVXSegment* segments, int32_t count, uint32_t overPrint, PVXPort* port,
                    void (*writeText)(PVXPort* port, const char* text));
    void (*Detach)(void* data); // takes private copies of what belongs to the client
    void (*AddRef)(PVXServer* server);
    void (*Release)(PVXServer* server);
    void* data;
    PVXMatrix matrix; // image space to user space
    uint32_t model;   // format bits of a PVXColorSpace
    uint32_t flags;
    int32_t refCount;
};

// One soft clip of a graphics state, shared by the states copied from it.
struct PVXClipAlphaNode {
    PVXServer* server;
    uint32_t refCount;
    PVXClipAlphaNode* next; // the older one
};
