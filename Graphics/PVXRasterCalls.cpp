/*
 * Turns plain function calls on a port into method calls on PVXRasterPort. Most functions go
 * through Tell, when there is no answer, or Ask, which supplies a fallback answer; both rely on
 * AsRaster to check the kind of port. The creation functions share NewRasterPort, which hands out
 * a port without an error or null. The device iterators at the end work on their own state
 * instead: one walks the devices for a port, the other counts through the global screen devices.
 */
#include "Graphics/Devices/GlobalScreenDevices.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"
#include "Graphics/Raster/Strokes/Stroker.h"

#include <type_traits>

// The calls that only raster ports answer. On other kinds of port they do nothing, or give the answer of a port
// that has nothing.

namespace {

// The type tag is what makes the static_cast valid. The port is dereferenced to read it, so it
// must not be null.
PVXRasterPort* AsRaster(PVXPort* port)
{
    return port->GetPortType() == kPVXRasterPort ? static_cast<PVXRasterPort*>(port) : nullptr;
}

// Parameters and Arguments are deduced separately, so an argument may differ from the method's
// parameter type and is converted at the call. With one shared pack such a difference would not
// compile.
template<class... Parameters, class... Arguments>
void Tell(PVXPort* port, void (PVXRasterPort::*operation)(Parameters...), Arguments... arguments)
{
    if (PVXRasterPort* raster = AsRaster(port))
        (raster->*operation)(arguments...);
}

// type_identity_t keeps the fallback out of deduction, so Answer comes from the method alone. That
// lets a plain 0 serve for uint32_t, -1 for int8_t and nullptr for a pointer; otherwise int and
// uint32_t would conflict.
template<class Answer, class... Parameters, class... Arguments>
Answer Ask(PVXPort* port, std::type_identity_t<Answer> otherwise, Answer (PVXRasterPort::*operation)(Parameters...),
           Arguments... arguments)
{
    PVXRasterPort* raster = AsRaster(port);
    return raster ? (raster->*operation)(arguments...) : otherwise;
}

// Null also when a part of the port could not be made.
template<class... Arguments>
PVXPort* NewRasterPort(const PVXMemRecord* memory, Arguments... arguments)
{
    // The arguments keep their static types on the way, and those types select the constructor. A
    // nullptr still converts to any pointer type here, while a literal 0 would arrive as an int
    // and would not.
    PVXRasterPort* port = NewPort<PVXRasterPort>(memory, arguments...);
    // A constructor can't return a failure, so the port records it and it is read here, before any
    // caller sees the port.
    if (port && port->GetError()) {
        port->Destroy(true);
        return nullptr;
    }
    return port;
}

} // namespace

PVXPort* PVXNewScreenPortV1(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify)
{
    return NewRasterPort(memory, deleteNotify, nullptr);
}

// The unnamed number is accepted but ignored, so the result is the same as from
// PVXNewScreenPortV1.
PVXPort* PVXNewScreenPort(const PVXMemRecord* memory, uint32_t, PVXDeleteNotifyProc deleteNotify)
{
    return NewRasterPort(memory, deleteNotify, nullptr);
}

PVXPort* PVXNewRasterPortV1(const PVXMemRecord* memory, PVXDeleteNotifyProc deleteNotify, PVXRasterDevice* device)
{
    return NewRasterPort(memory, deleteNotify, device);
}

// Here too the number has no effect; only the notification and the device reach the port.
PVXPort* PVXNewRasterPort(const PVXMemRecord* memory, uint32_t, PVXDeleteNotifyProc deleteNotify,
                          PVXRasterDevice* device)
{
    return NewRasterPort(memory, deleteNotify, device);
}

PVXPort* PVXNewBitmapPort(const PVXMemRecord* memory, void* context)
{
    return NewRasterPort(memory, context, nullptr);
}

PVXPort* PVXNewWindowPort(const PVXMemRecord* memory, void* window, void* callbackData)
{
    // The window goes last and the first argument stays null, the reverse of PVXNewBitmapPort,
    // which puts its context first.
    PVXPort* port = NewRasterPort(memory, nullptr, window);
    // Creation can fail, hence the check. The data is stored only after construction, so the
    // constructor can't find it in the port.
    if (port)
        port->callbackData = callbackData;
    return port;
}

void PVXSetWinDCProc(PVXPort* port, PVXWinDCProc proc, void* clientData)
{
    Tell(port, &PVXRasterPort::SetWinDCProc, proc, clientData);
}

// ---- The graphics state

void PVXIteratePathSegs(PVXPort* port, PVXPathPointProc moveTo, PVXPathPointProc lineTo, PVXPathCurveProc curveTo,
                        PVXPathCloseProc closePath, void* data)
{
    Tell(port, &PVXRasterPort::IteratePathSegs, moveTo, lineTo, curveTo, closePath, data);
}

void PVXGRestoreAll(PVXPort* port)
{
    Tell(port, &PVXRasterPort::GRestoreAll);
}

int32_t PVXCurrentGStateLevel(PVXPort* port)
{
    return Ask(port, 0, &PVXRasterPort::CurrentGStateLevel);
}

void PVXSetMatrix(PVXPort* port, const void* matrix, bool isFloat)
{
    Tell(port, &PVXRasterPort::SetMatrix, matrix, isFloat);
}

// On another kind of port the answer is 0 and neither matrix is written.
int32_t PVXCurrentMatrix(PVXPort* port, PVXFixedMatrix* fixedMatrix, PVXFloatMatrix* floatMatrix)
{
    return Ask(port, 0, &PVXRasterPort::CurrentMatrix, fixedMatrix, floatMatrix);
}

// When the port isn't a raster port, the point keeps its coordinates and the answer is false.
bool PVXMapPoint(PVXPort* port, PVXPoint* point)
{
    return Ask(port, false, &PVXRasterPort::MapPoint, point);
}

bool PVXInverseMapPoint(PVXPort* port, PVXPoint* point)
{
    return Ask(port, false, &PVXRasterPort::InverseMapPoint, point);
}

void PVXKeepThinParts(PVXPort* port, uint32_t flag)
{
    Tell(port, &PVXRasterPort::KeepThinParts, flag);
}

void PVXCurrentStrokeParams(PVXPort* port, Fixed* width, Fixed* phase, int32_t* count, const Fixed** values,
                            int32_t* cap, int32_t* join, Fixed* limit, uint32_t* adjust)
{
    // The defaults below serve two cases: a port of another kind, and a raster port that answers
    // false. They describe a solid line of width 1 with butt caps, miter joins and a miter limit
    // of 10. They are written through all eight pointers unchecked, so none may be null.
    PVXRasterPort* raster = AsRaster(port);
    if (raster && raster->CurrentStrokeParams(width, phase, count, values, cap, join, limit, adjust))
        return;
    *width = kFixedOne;
    *phase = 0;
    *count = 0;
    *values = nullptr;
    *cap = kButtCap;
    *join = kMiterJoin;
    *limit = 10 * kFixedOne;
    *adjust = 1;
}

void PVXSetXORMode(PVXPort* port, uint32_t flag)
{
    Tell(port, &PVXRasterPort::SetXORMode, flag);
}

void PVXEnableHalftoning(PVXPort* port, uint32_t flag)
{
    Tell(port, &PVXRasterPort::EnableHalftoning, flag);
}

const PVXColor* PVXCurrentSrcColor(PVXPort* port)
{
    return Ask(port, nullptr, &PVXRasterPort::CurrentSrcColor);
}

// Nothing is written to out for other ports, so a caller that reads it regardless has to set it
// first.
void PVXCurrentDstColor(PVXPort* port, PVXRasterDevice* device, Fixed* out)
{
    Tell(port, &PVXRasterPort::CurrentDstColor, device, out);
}

// ---- Clip and paint

void PVXInitClip(PVXPort* port)
{
    Tell(port, &PVXRasterPort::InitClip);
}

void PVXCacheClip(PVXPort* port, const PVXCacheRecord* record)
{
    Tell(port, &PVXRasterPort::CacheClip, record);
}

// The fallback is -1, not 0, so callers must keep the result signed.
int8_t PVXClipClass(PVXPort* port, const PVXRect* userRectangle)
{
    return Ask(port, -1, &PVXRasterPort::ClipClass, userRectangle);
}

int8_t PVXClipClassDev(PVXPort* port, const PVXRect16* deviceRectangle)
{
    return Ask(port, -1, &PVXRasterPort::ClipClassDev, deviceRectangle);
}

void PVXCacheFill(PVXPort* port, const PVXCacheRecord* record)
{
    Tell(port, &PVXRasterPort::CacheFill, record);
}

void PVXMask(PVXPort* port, PVXMaskProcs* procs, void* data, uint32_t flags)
{
    Tell(port, &PVXRasterPort::Mask, procs, data, flags);
}

// ---- What the path and the clip cover

uint32_t PVXCurrentFillCacheSize(PVXPort* port, uint32_t options)
{
    return Ask(port, 0, &PVXRasterPort::CurrentFillCacheSize, options);
}

// On other ports PVXCurrentFillCacheSize answers 0 and this leaves the buffer alone, so the two
// agree that there is nothing to read. The stroke and clip pairs below behave alike.
void PVXCurrentFillCache(PVXPort* port, uint32_t options, PVXCacheRecord* buffer)
{
    Tell(port, &PVXRasterPort::CurrentFillCache, options, buffer);
}

// Bounds stay unwritten on other ports and there is no answer to tell so; set them beforehand if
// they are read afterwards.
void PVXCurrentFillBounds(PVXPort* port, PVXRect16* bounds)
{
    Tell(port, &PVXRasterPort::CurrentFillBounds, bounds);
}

uint32_t PVXCurrentStrokeCacheSize(PVXPort* port, uint32_t clipped)
{
    return Ask(port, 0, &PVXRasterPort::CurrentStrokeCacheSize, clipped);
}

void PVXCurrentStrokeCache(PVXPort* port, uint32_t clipped, PVXCacheRecord* buffer)
{
    Tell(port, &PVXRasterPort::CurrentStrokeCache, clipped, buffer);
}

void PVXCurrentStrokeBounds(PVXPort* port, PVXRect16* bounds)
{
    Tell(port, &PVXRasterPort::CurrentStrokeBounds, bounds);
}

uint32_t PVXCurrentClipCacheSize(PVXPort* port)
{
    return Ask(port, 0, &PVXRasterPort::CurrentClipCacheSize);
}

void PVXCurrentClipCache(PVXPort* port, PVXCacheRecord* buffer)
{
    Tell(port, &PVXRasterPort::CurrentClipCache, buffer);
}

void PVXCurrentClipBounds(PVXPort* port, PVXRect16* bounds)
{
    Tell(port, &PVXRasterPort::CurrentClipBounds, bounds);
}

bool PVXInFill(PVXPort* port, const PVXRect16* rectangle)
{
    return Ask(port, false, &PVXRasterPort::InFill, rectangle);
}

bool PVXInEOFill(PVXPort* port, const PVXRect16* rectangle)
{
    return Ask(port, false, &PVXRasterPort::InEOFill, rectangle);
}

bool PVXInStroke(PVXPort* port, const PVXRect16* rectangle)
{
    return Ask(port, false, &PVXRasterPort::InStroke, rectangle);
}

bool PVXInShow(PVXPort* port, const PVXRect16* rectangle, const PVXShowRecord* records, uint32_t flags)
{
    return Ask(port, false, &PVXRasterPort::InShow, rectangle, records, flags);
}

bool PVXInMask(PVXPort* port, const PVXRect16* rectangle, PVXMaskProcs* procs, void* data)
{
    return Ask(port, false, &PVXRasterPort::InMask, rectangle, procs, data);
}

bool PVXInCache(PVXPort* port, const PVXRect16* rectangle, const PVXCacheRecord* record)
{
    return Ask(port, false, &PVXRasterPort::InCache, rectangle, record);
}

// ---- Devices

void PVXSetPortVerifyVisProc(PVXPort* port, PVXVerifyVisProc proc)
{
    Tell(port, &PVXRasterPort::SetPortVerifyVisProc, proc);
}

void PVXSetPortCursorProc(PVXPort* port, PVXCursorProc proc)
{
    Tell(port, &PVXRasterPort::SetPortCursorProc, proc);
}

void PVXSetPortDevResourceProc(PVXPort* port, PVXDevResourceProc proc)
{
    Tell(port, &PVXRasterPort::SetPortDevResourceProc, proc);
}

void PVXSetPortVisRun(PVXPort* port, const PVXRunArray* visible)
{
    Tell(port, &PVXRasterPort::SetPortVisRun, visible);
}

void PVXSetHalftoneOrigin(PVXPort* port, const PVXPoint16* origin)
{
    Tell(port, &PVXRasterPort::SetHalftoneOrigin, origin);
}

void PVXSetGlobalDeviceOffset(PVXPort* port, const PVXPoint16* offset)
{
    Tell(port, &PVXRasterPort::SetGlobalDeviceOffset, offset);
}

void PVXSetAntiAliasPolicy(PVXPort* port, uint32_t* policy, uint32_t* level)
{
    Tell(port, &PVXRasterPort::SetAntiAliasPolicy, policy, level);
}

bool PVXAppendRasterDevice(PVXPort* port, PVXRasterDevice* device)
{
    return Ask(port, false, &PVXRasterPort::AppendRasterDevice, device);
}

bool PVXRemoveRasterDevice(PVXPort* port, PVXRasterDevice* device)
{
    return Ask(port, false, &PVXRasterPort::RemoveRasterDevice, device);
}

void PVXEnableGlobalDevices(PVXPort* port)
{
    Tell(port, &PVXRasterPort::EnableGlobalDevices);
}

void PVXDisableGlobalDevices(PVXPort* port)
{
    Tell(port, &PVXRasterPort::DisableGlobalDevices);
}

// Read the three results only after true: for another kind of port they are not written.
bool PVXNewRasDevIter(PVXPort* port, const PVXRect16* rectangle, PVXRasDevIter** iterator,
                      const PVXRunSet** effectiveClip, const PVXRunSet** clip)
{
    return Ask(port, false, &PVXRasterPort::NewRasDevIter, rectangle, iterator, effectiveClip, clip);
}

// The step comes first because IsOnScreen is asked about the walk after it has moved. At the end
// the device is null, the && skips that question, and isGlobal becomes false.
bool PVXNextRasDev(PVXRasDevIter* iterator, PVXRasterDevice** device, bool* isGlobal)
{
    *device = iterator->walk.Next();
    *isGlobal = *device && iterator->walk.IsOnScreen();
    // The pointer converts to bool, so false means the walk is over.
    return *device;
}

void PVXDeleteRasDevIter(PVXRasDevIter* iterator)
{
    // The iterator itself leads to the port that has to delete it, so delete it while that port
    // still exists.
    if (iterator)
        iterator->port.DeleteRasDevIter(iterator);
}

// Holds a position and no copy of the device list, so changes to the list between two calls show
// up in the walk.
struct PVXGlobalRasDevIter {
    // Index of the device to return next; it equals the count once all have been returned.
    int32_t next;
};

PVXGlobalRasDevIter* PVXNewGlobalRasDevIter()
{
    // The block comes from LibAlloc and must go back through LibFree, not delete. When there is no
    // memory the caller gets null, which PVXNextGlobalRasDev accepts as an empty walk.
    void* const block = LibAlloc(sizeof(PVXGlobalRasDevIter));
    return block ? new (block) PVXGlobalRasDevIter{0} : nullptr;
}

PVXRasterDevice* PVXNextGlobalRasDev(PVXGlobalRasDevIter* iterator)
{
    // Count is asked anew each time, and >= also ends the walk if the list has shrunk below the
    // index. With two devices the calls return devices 0 and 1, then null, and next stays at 2.
    if (!iterator || !gScreenDevices || iterator->next >= gScreenDevices->Count())
        return nullptr;
    return gScreenDevices->Device(iterator->next++);
}

void PVXDeleteGlobalRasDevIter(PVXGlobalRasDevIter* iterator)
{
    // The struct holds just an integer, so no destructor has to run before its block is freed.
    LibFree(iterator);
}
