#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Devices/PVXRasterDevice.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Images/PVXServer.h"
#include "Graphics/Ports/PVXCacheRecord.h"
#include "Graphics/Ports/PVXMaskProcs.h"
#include "Graphics/Ports/PVXPort.h"
#include "Graphics/Ports/PVXShowRecord.h"
#include "Graphics/PostScript/PVXObjectFilter.h"
#include "Graphics/PostScript/PVXPSOutputRecord.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/PixelAccess.h"
#include "Graphics/Raster/RunSet.h"

// The 2D graphics library PVXVsc as its clients see it: these functions are all that it exports, and they are
// bound by name.
//
// A drawing call takes its port first. It reports no failure of its own: PVXGetError tells whether anything
// failed since it was asked last. Coordinates and colour components are 16.16. A matrix is six Fixed, or six
// floats with the flag behind it. Calls that a kind of port does not know do nothing and answer 0.
//
// Inside, a port (Ports) turns paths, images and text into runs of pixels (Raster) and hands them to its devices
// (Devices), which fill them with a colour of theirs (Color) or with what a server gives out row by row (Images).
// Other ports record what is drawn (Lists), repeat it as paint (Patterns) or write it for a printer (PostScript).
#define PVX_EXPORT extern "C" __attribute__((visibility("default")))

// ---- Start and end. Calls are counted: the library lives until every start has had its end.

PVX_EXPORT bool PVXInit();
PVX_EXPORT void PVXCleanup();
PVX_EXPORT uint32_t PVXVersion();

// The drawing calls as a table of addresses, for clients that do not link to the library.
constexpr uint32_t kPVXProcsVersion = 1;
constexpr uint32_t kPVXFirstProcs = 42;
constexpr uint32_t kPVXAllProcs = 54;

using PVXProc = void (*)();

struct PVXProcs {
    uintptr_t version;
    uintptr_t count; // kPVXFirstProcs or kPVXAllProcs
    PVXProc procs[kPVXAllProcs];
};

PVX_EXPORT bool PVXInstallStdProcs(PVXProcs* procs);

// ---- Ports. They copy the client's memory record and take everything they own through it.

PVX_EXPORT PVXPort* PVXNewScreenPortV1(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify);
PVX_EXPORT PVXPort* PVXNewScreenPort(const PVXMemRecord* memory, uint32_t flags, PVXDeleteNotifyProc deleteNotify);
PVX_EXPORT PVXPort* PVXNewRasterPortV1(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify,
                                       PVXRasterDevice* device);
PVX_EXPORT PVXPort* PVXNewRasterPort(const PVXMemRecord* memory, uint32_t flags, PVXDeleteNotifyProc deleteNotify,
                                     PVXRasterDevice* device);
// Ports that paint into a device context of the platform, and into a window through its context. They need the
// platform's procs, which stay the platform's.
PVX_EXPORT void PVXSetPixelAccess(const PixelAccessProcs* procs);
PVX_EXPORT PVXPort* PVXNewBitmapPort(const PVXMemRecord* memory, void* context);
PVX_EXPORT PVXPort* PVXNewWindowPort(const PVXMemRecord* memory, void* window, void* callbackData);
// Stores the context to draw on (0), null when there is none now, or takes it back (1).
using PVXWinDCProc = void (*)(uint32_t release, void* clientData, void** context);
// In place of the window's own context.
PVX_EXPORT void PVXSetWinDCProc(PVXPort* port, PVXWinDCProc proc, void* clientData);
// Kinds of port that do not exist: always null.
PVX_EXPORT PVXPort* PVXNewFilterPort();
PVX_EXPORT PVXPort* PVXNewResourcePort();
PVX_EXPORT void* PVXGetShadingServer();

PVX_EXPORT uint32_t PVXDeletePort(PVXPort* port); // drops one reference, returns those left
PVX_EXPORT uint32_t PVXPortType(PVXPort* port);
PVX_EXPORT PVXPort* PVXGetPortInterface(PVXPort* port);
PVX_EXPORT void PVXAttachCallbackData(PVXPort* port, void* data);
PVX_EXPORT void* PVXGetPortCallbackData(PVXPort* port);
PVX_EXPORT bool PVXGetError(PVXPort* port); // also clears it
PVX_EXPORT void PVXSetError(PVXPort* port);

// ---- Ports that hand on what is drawn

// Records into the stream, which stays the client's, or without one into memory. The list keeps its servers and
// patterns alive; fonts must outlive it.
PVX_EXPORT PVXPort* PVXNewDisplayListPort(const PVXMemRecord* memory, PVXStream* stream);
using PVXCommentProc = void (*)(PVXPort* target, uint32_t kind, const void* data, int32_t length);
// Of a list or a pattern. The target and the proc may be null.
PVX_EXPORT void PVXPlayDisplayList(PVXPort* port, PVXPort* target, PVXCommentProc commentProc);

// The cell takes the colour that is current where it is used. Other flags mean nothing to the library.
constexpr uint32_t kPVXPatternUncolored = 0x20;
// Records one cell, for PVXSetPattern.
PVX_EXPORT PVXPort* PVXNewPatternPort(const PVXMemRecord* memory, const PVXRect* bounds, const PVXPoint* step,
                                      uint32_t flags);

// Draws on all its members, which the client keeps alive. The first may be null.
PVX_EXPORT PVXPort* PVXNewMultiPlexPort(const PVXMemRecord* memory, PVXPort* firstPort);
PVX_EXPORT bool PVXAppendPort(PVXPort* port, PVXPort* member);
PVX_EXPORT bool PVXRemovePort(PVXPort* port, PVXPort* member);

// ---- PostScript. The text that frames a document and its pages, "showpage" too, is the client's.

PVX_EXPORT PVXPSDevice* PVXNewPSDevice(const PVXMemRecord* memory, PVXPSOutputRecord* output);
PVX_EXPORT void PVXDeletePSDevice(PVXPSDevice* device);
// The port is the device's, and the same for every page; null when there is no memory.
PVX_EXPORT PVXPort* PVXBeginPSPage(PVXPSDevice* device);
// Writes what the port has held back, and restores what it has saved. False when anything failed that the client has
// not asked about.
PVX_EXPORT bool PVXEndPSPage(PVXPSDevice* device);
// A port of the client's own, which must end before the device.
PVX_EXPORT PVXPort* PVXNewPSPort(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify,
                                 PVXPSOutputRecord* output, PVXPSDevice* device);

PVX_EXPORT PVXPSResource* PVXFindPSResource(PVXPSDevice* device, const void* key);
PVX_EXPORT bool PVXRegisterPSResource(PVXPSDevice* device, PVXPSResource* resource); // the device releases it
// Every resource is sent again when it is next needed.
PVX_EXPORT void PVXFlushPSResources(PVXPSDevice* device, bool keep);
PVX_EXPORT void PVXMakePSVMAvail(PVXPSDevice* device, int32_t bytes); // printers are taken to have room

// The filter gets what is painted in the current graphics state, and hands it on to the previous one as it likes.
PVX_EXPORT bool PVXInstallObjectFilter(PVXPort* port, PVXObjectFilter* filter, bool strokesAsOutlines,
                                       PVXObjectFilter** previous);

// ---- The path

PVX_EXPORT void PVXNewPath(PVXPort* port);
PVX_EXPORT void PVXMoveTo(PVXPort* port, const PVXPoint* point);
PVX_EXPORT void PVXRMoveTo(PVXPort* port, const PVXPoint* offset);
PVX_EXPORT void PVXLineTo(PVXPort* port, const PVXPoint* point);
PVX_EXPORT void PVXCurveTo(PVXPort* port, const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3);
PVX_EXPORT void PVXCurveToV(PVXPort* port, const PVXPoint* p2, const PVXPoint* p3);
PVX_EXPORT void PVXClosePath(PVXPort* port);
PVX_EXPORT void PVXHintedMoveTo(PVXPort* port, const PVXHintedPoint* point);
PVX_EXPORT void PVXHintedLineTo(PVXPort* port, const PVXHintedPoint* point);
PVX_EXPORT void PVXHintedCurveTo(PVXPort* port, const PVXHintedPoint* p1, const PVXHintedPoint* p2,
                                 const PVXHintedPoint* p3);

using PVXPathPointProc = bool (*)(const PVXPoint* point, void* data);
using PVXPathCurveProc = bool (*)(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3, void* data);
using PVXPathCloseProc = bool (*)(void* data);
// Walks the path in device space until a proc answers false.
PVX_EXPORT void PVXIteratePathSegs(PVXPort* port, PVXPathPointProc moveTo, PVXPathPointProc lineTo,
                                   PVXPathCurveProc curveTo, PVXPathCloseProc closePath, void* data);

// ---- The graphics state

PVX_EXPORT void PVXGSave(PVXPort* port);
PVX_EXPORT void PVXGRestore(PVXPort* port);
PVX_EXPORT void PVXGRestoreAll(PVXPort* port);
PVX_EXPORT int32_t PVXCurrentGStateLevel(PVXPort* port);

PVX_EXPORT void PVXTranslate(PVXPort* port, Fixed tx, Fixed ty);
PVX_EXPORT void PVXScale(PVXPort* port, Fixed sx, Fixed sy);
PVX_EXPORT void PVXConcat(PVXPort* port, const void* matrix, bool isFloat);
PVX_EXPORT void PVXSetMatrix(PVXPort* port, const void* matrix, bool isFloat);
// 1: the first was written, 2: the second.
PVX_EXPORT int32_t PVXCurrentMatrix(PVXPort* port, PVXFixedMatrix* fixedMatrix, PVXFloatMatrix* floatMatrix);
PVX_EXPORT bool PVXMapPoint(PVXPort* port, PVXPoint* point);
PVX_EXPORT bool PVXInverseMapPoint(PVXPort* port, PVXPoint* point);

PVX_EXPORT void PVXSetLineWidth(PVXPort* port, Fixed width);
PVX_EXPORT void PVXSetLineDash(PVXPort* port, Fixed phase, int32_t count, const Fixed* values);
PVX_EXPORT void PVXSetLineCap(PVXPort* port, int32_t cap);
PVX_EXPORT void PVXSetLineJoin(PVXPort* port, int32_t join);
PVX_EXPORT void PVXSetMiterLimit(PVXPort* port, Fixed limit);
PVX_EXPORT void PVXSetStrokeAdjust(PVXPort* port, uint32_t flag);
// While the flag is on, fills and clips of a raster port have no gaps: where the shape is thinner than a pixel it is one
// pixel wide, and as long as it is; all else stays as without the flag. It is for what somebody drew, since thin
// leftovers of a calculation would show, too. A new port has it off; it is saved and restored with the state.
PVX_EXPORT void PVXKeepThinParts(PVXPort* port, uint32_t flag);
PVX_EXPORT void PVXCurrentStrokeParams(PVXPort* port, Fixed* width, Fixed* phase, int32_t* count, const Fixed** values,
                                       int32_t* cap, int32_t* join, Fixed* limit, uint32_t* adjust);

PVX_EXPORT void PVXSetColor(PVXPort* port, const PVXColor* color);
PVX_EXPORT void PVXSetColorAlpha(PVXPort* port, const PVXColor* color);
PVX_EXPORT void PVXSetGray(PVXPort* port, Fixed gray);
PVX_EXPORT void PVXSetRGBColor(PVXPort* port, Fixed r, Fixed g, Fixed b);
PVX_EXPORT void PVXSetCMYKColor(PVXPort* port, Fixed c, Fixed m, Fixed y, Fixed k);
PVX_EXPORT void PVXSetCalGray(PVXPort* port, Fixed gray);
PVX_EXPORT void PVXSetCalRGBColor(PVXPort* port, Fixed r, Fixed g, Fixed b);
PVX_EXPORT void PVXSetCalCMYKColor(PVXPort* port, Fixed c, Fixed m, Fixed y, Fixed k);
PVX_EXPORT void PVXSetLabColor(PVXPort* port, Fixed lightness, Fixed a, Fixed b);
PVX_EXPORT bool PVXSetPattern(PVXPort* port, PVXPort* pattern, const void* matrix, bool isFloat);
PVX_EXPORT void PVXSetColorServer(PVXPort* port, PVXServer* server);
PVX_EXPORT void PVXSetAlphaServer(PVXPort* port, PVXServer* server);
PVX_EXPORT void PVXSetOpacity(PVXPort* port, const Fixed* opacity);
PVX_EXPORT void PVXSetOverPrint(PVXPort* port, uint32_t flag);
PVX_EXPORT void PVXSetXORMode(PVXPort* port, uint32_t flag);
PVX_EXPORT void PVXEnableHalftoning(PVXPort* port, uint32_t flag);
PVX_EXPORT const PVXColor* PVXCurrentSrcColor(PVXPort* port);
PVX_EXPORT void PVXCurrentDstColor(PVXPort* port, PVXRasterDevice* device, Fixed* out);

// Without a port: the library's default.
PVX_EXPORT void PVXSetGrayCalibration(PVXPort* port, const PVXGrayCalibrationHead* calibration);
PVX_EXPORT void PVXSetRGBCalibration(PVXPort* port, const PVXRGBCalibrationHead* calibration);
PVX_EXPORT void PVXSetCMYKCalibration(PVXPort* port, const PVXCMYKCalibrationHead* calibration);
PVX_EXPORT void PVXSetLabCalibration(PVXPort* port, const PVXLabCalibrationHead* calibration);

// ---- The clip

PVX_EXPORT void PVXInitClip(PVXPort* port);
PVX_EXPORT void PVXClip(PVXPort* port);
PVX_EXPORT void PVXEOClip(PVXPort* port);
PVX_EXPORT void PVXStrokePathClip(PVXPort* port);
PVX_EXPORT void PVXCacheClip(PVXPort* port, const PVXCacheRecord* record);
PVX_EXPORT void PVXClipAlpha(PVXPort* port, const Fixed* factor);
PVX_EXPORT void PVXClipAlphaServer(PVXPort* port, PVXServer* server);
PVX_EXPORT void PVXClipAlphaImage(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags);
// 1 inside the clip, 0 partly, -1 outside.
PVX_EXPORT int8_t PVXClipClass(PVXPort* port, const PVXRect* userRectangle);
PVX_EXPORT int8_t PVXClipClassDev(PVXPort* port, const PVXRect16* deviceRectangle);

// ---- Painting

PVX_EXPORT void PVXFill(PVXPort* port);
PVX_EXPORT void PVXEOFill(PVXPort* port);
PVX_EXPORT void PVXStroke(PVXPort* port);
PVX_EXPORT void PVXCacheFill(PVXPort* port, const PVXCacheRecord* record);
// The record may end behind its colour table.
PVX_EXPORT void PVXImage(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags);
PVX_EXPORT void PVXImageAlpha(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags);
PVX_EXPORT void PVXMask(PVXPort* port, PVXMaskProcs* procs, void* data, uint32_t flags);
PVX_EXPORT void PVXShow(PVXPort* port, const PVXShowRecord* records, uint32_t flags);
PVX_EXPORT void PVXStartTransparencyGroup(PVXPort* port, const PVXRect* deviceBounds); // ends with PVXGRestore
PVX_EXPORT void PVXAddComment(PVXPort* port, uint32_t kind, const void* data, int32_t length);

// ---- What the path, or the clip, covers: as records to draw again, and as bounds

PVX_EXPORT uint32_t PVXCurrentFillCacheSize(PVXPort* port, uint32_t options);
PVX_EXPORT void PVXCurrentFillCache(PVXPort* port, uint32_t options, PVXCacheRecord* buffer);
PVX_EXPORT void PVXCurrentFillBounds(PVXPort* port, PVXRect16* bounds);
PVX_EXPORT uint32_t PVXCurrentStrokeCacheSize(PVXPort* port, uint32_t clipped);
PVX_EXPORT void PVXCurrentStrokeCache(PVXPort* port, uint32_t clipped, PVXCacheRecord* buffer);
PVX_EXPORT void PVXCurrentStrokeBounds(PVXPort* port, PVXRect16* bounds);
PVX_EXPORT uint32_t PVXCurrentClipCacheSize(PVXPort* port);
PVX_EXPORT void PVXCurrentClipCache(PVXPort* port, PVXCacheRecord* buffer);
PVX_EXPORT void PVXCurrentClipBounds(PVXPort* port, PVXRect16* bounds);

// Whether painting would touch a pixel of the device rectangle.
PVX_EXPORT bool PVXInFill(PVXPort* port, const PVXRect16* rectangle);
PVX_EXPORT bool PVXInEOFill(PVXPort* port, const PVXRect16* rectangle);
PVX_EXPORT bool PVXInStroke(PVXPort* port, const PVXRect16* rectangle);
PVX_EXPORT bool PVXInShow(PVXPort* port, const PVXRect16* rectangle, const PVXShowRecord* records, uint32_t flags);
PVX_EXPORT bool PVXInMask(PVXPort* port, const PVXRect16* rectangle, PVXMaskProcs* procs, void* data);
PVX_EXPORT bool PVXInCache(PVXPort* port, const PVXRect16* rectangle, const PVXCacheRecord* record);

// ---- Raster ports: their devices and how they draw to them

// True from a proc: the screen is still as the port last saw it.
using PVXVerifyVisProc = bool (*)(void* callbackData);
using PVXCursorProc = void (*)(uint32_t phase, const PVXRect16* rectangle, void* callbackData); // 0 before, 1 after
enum PVXDeviceResource : uint32_t { kPVXAcquire = 0, kPVXRelease = 1, kPVXNotify = 2, kPVXRevalidate = 3 };
using PVXDevResourceProc = void (*)(uint32_t code, PVXRasterDevice* device, void* callbackData);

PVX_EXPORT void PVXSetPortVerifyVisProc(PVXPort* port, PVXVerifyVisProc proc);
PVX_EXPORT void PVXSetPortCursorProc(PVXPort* port, PVXCursorProc proc);
PVX_EXPORT void PVXSetPortDevResourceProc(PVXPort* port, PVXDevResourceProc proc);
// 1 begins and 0 ends an update that takes its devices once for all that is drawn; 2 notifies, 3 revalidates.
PVX_EXPORT bool PVXSetPortModalUpdate(PVXPort* port, int32_t mode);
PVX_EXPORT void PVXSetPortVisRun(PVXPort* port, const PVXRunArray* visible);
PVX_EXPORT void PVXSetHalftoneOrigin(PVXPort* port, const PVXPoint16* origin);
PVX_EXPORT void PVXSetGlobalDeviceOffset(PVXPort* port, const PVXPoint16* offset);
// 0 off, 1 on, 2 on with a level above 1; the previous values are written back. The level may be null.
PVX_EXPORT void PVXSetAntiAliasPolicy(PVXPort* port, uint32_t* policy, uint32_t* level);

PVX_EXPORT bool PVXAppendRasterDevice(PVXPort* port, PVXRasterDevice* device);
PVX_EXPORT bool PVXRemoveRasterDevice(PVXPort* port, PVXRasterDevice* device);
PVX_EXPORT void PVXEnableGlobalDevices(PVXPort* port);
PVX_EXPORT void PVXDisableGlobalDevices(PVXPort* port);

// The devices that a drawing within the rectangle reaches. The iterator keeps the drawing open.
struct PVXRasDevIter;
PVX_EXPORT bool PVXNewRasDevIter(PVXPort* port, const PVXRect16* rectangle, PVXRasDevIter** iterator,
                                 const PVXRunSet** effectiveClip, const PVXRunSet** clip);
PVX_EXPORT bool PVXNextRasDev(PVXRasDevIter* iterator, PVXRasterDevice** device, bool* isGlobal);
PVX_EXPORT void PVXDeleteRasDevIter(PVXRasDevIter* iterator);

struct PVXGlobalRasDevIter;
PVX_EXPORT PVXGlobalRasDevIter* PVXNewGlobalRasDevIter();
PVX_EXPORT PVXRasterDevice* PVXNextGlobalRasDev(PVXGlobalRasDevIter* iterator);
PVX_EXPORT void PVXDeleteGlobalRasDevIter(PVXGlobalRasDevIter* iterator);

// ---- Raster devices

PVX_EXPORT bool PVXRasterDevAvail(const char* kindName);
// Sets up a record of the client's own; it ends with PVXCleanupRasterDev.
PVX_EXPORT bool PVXInstallRasterDev(PVXRasterDevice* device, const char* kindName, const PVXMemRecord* memory,
                                    PVXImageRecord* image, void (*cleanupProc)(PVXRasterDevice* device));
PVX_EXPORT void PVXCleanupRasterDev(PVXRasterDevice* device);
// Makes a device that paints into the image; it ends with PVXDeleteRasterDev.
PVX_EXPORT PVXRasterDevice* PVXNewRasterDev(const PVXMemRecord* memory, PVXImageRecord* image, bool highResolution);
PVX_EXPORT void PVXDeleteRasterDev(PVXRasterDevice* device);
PVX_EXPORT bool PVXResetRasterDev(PVXRasterDevice* device, PVXImageRecord* image);
PVX_EXPORT bool PVXResetRasterDevLite(PVXRasterDevice* device, const PVXRect16* bounds, void* base, uint32_t rowBytes);
PVX_EXPORT bool PVXEnableOverPrint(PVXRasterDevice* device, bool enable);
PVX_EXPORT PVXImageRecord* PVXGetRasDevImage(PVXRasterDevice* device);
PVX_EXPORT bool PVXCalibrateGrayDev(PVXRasterDevice* device, const PVXGrayDevCalibrationHead* head);
PVX_EXPORT bool PVXCalibrateRGBDev(PVXRasterDevice* device, const PVXRGBDevCalibrationHead* head);
PVX_EXPORT bool PVXCalibrateCMYKDev(PVXRasterDevice* device, const void* head);
PVX_EXPORT bool PVXCalibrateLabDev(PVXRasterDevice* device, const void* head);

// Each puts a proc of the client's in place of the device's own and returns the previous one.
using PVXSpotColorProc = decltype(PVXRasterDevice::spotColorProc);
using PVXGetColorConversionProc = decltype(PVXRasterDevice::getColorConversionProc);
using PVXBlendRowProc = decltype(PVXRasterDevice::blendRowProc);
using PVXBlendRowAlphaProc = decltype(PVXRasterDevice::blendRowAlphaProc);
PVX_EXPORT PVXSpotColorProc PVXSwapRasDevCnvrtSptClrProc(PVXRasterDevice* device, PVXSpotColorProc proc);
PVX_EXPORT PVXGetColorConversionProc PVXSwapRasDevGetClrCnvrtProc(PVXRasterDevice* device,
                                                                  PVXGetColorConversionProc proc);
PVX_EXPORT PVXBlendRowProc PVXSwapRasDevBlendRowProc(PVXRasterDevice* device, PVXBlendRowProc proc);
PVX_EXPORT PVXBlendRowAlphaProc PVXSwapRasDevBlendRowAlphaProc(PVXRasterDevice* device, PVXBlendRowAlphaProc proc);

// ---- Images

// A server of the image's rows, for PVXSetColorServer and PVXSetAlphaServer; its Release frees it.
PVX_EXPORT PVXServer* PVXGetImageServer(const PVXMemRecord* memory, const PVXImageRecord* image,
                                        const PVXMatrix* matrix, uint32_t flags);
// Copies the rectangle so that its corner lands on (x, y) of the destination, cut to the destination's bounds.
PVX_EXPORT bool PVXBlitImageRecord(const PVXImageRecord* source, const PVXImageRecord* destination,
                                   const PVXRect16* rectangle, int32_t x, int32_t y);

// ---- Kept for clients that call them; they answer 0.

PVX_EXPORT int32_t PVXGetSysFontServerErrors();
PVX_EXPORT int32_t PVXSetCacheFlush();
