/*
 * Gives the library's C functions their bodies. A drawing call goes straight to the virtual method
 * of its port, so the kind of port decides what happens, and a failure stays in the port until
 * PVXGetError asks for it. Arguments are handed on unchecked, and the port must be a live one;
 * only the calibration calls accept null for it. More than forwarding is done for calibrations,
 * which may go to the library's default, for PVXImage, which builds a shorter record's full form,
 * and for the modes of PVXSetPortModalUpdate.
 */
#include "Graphics/PVX.h"

// The calls that every kind of port answers. Those for raster ports alone are in PVXRasterCalls.cpp.

uint32_t PVXDeletePort(PVXPort* port)
{
    // The caller's pointer is spent after this, whatever the result. The port itself may live on
    // through other holders, such as a display list that refers to it as a pattern.
    return port->Release();
}

uint32_t PVXPortType(PVXPort* port)
{
    return port->GetPortType();
}

PVXPort* PVXGetPortInterface(PVXPort* port)
{
    // The same pointer, with no reference added, so it needs no PVXDeletePort of its own.
    return port;
}

void PVXAttachCallbackData(PVXPort* port, void* data)
{
    // Only the pointer is kept, in place of the previous one. What it points to stays the
    // client's.
    port->callbackData = data;
}

void* PVXGetPortCallbackData(PVXPort* port)
{
    return port->callbackData;
}

bool PVXGetError(PVXPort* port)
{
    // Asking resets the answer, so a caller who needs it twice has to keep it.
    return port->GetError();
}

void PVXSetError(PVXPort* port)
{
    port->SetError();
}

PVXPort* PVXNewFilterPort()
{
    return nullptr;
}

PVXPort* PVXNewResourcePort()
{
    return nullptr;
}

void* PVXGetShadingServer()
{
    return nullptr;
}

int32_t PVXGetSysFontServerErrors()
{
    return 0;
}

int32_t PVXSetCacheFlush()
{
    return 0;
}

// ---- The path

void PVXNewPath(PVXPort* port)
{
    port->NewPath();
}

void PVXMoveTo(PVXPort* port, const PVXPoint* point)
{
    port->MoveTo(point);
}

void PVXRMoveTo(PVXPort* port, const PVXPoint* offset)
{
    port->RMoveTo(offset);
}

void PVXLineTo(PVXPort* port, const PVXPoint* point)
{
    port->LineTo(point);
}

void PVXCurveTo(PVXPort* port, const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3)
{
    port->CurveTo(p1, p2, p3);
}

void PVXCurveToV(PVXPort* port, const PVXPoint* p2, const PVXPoint* p3)
{
    port->CurveToV(p2, p3);
}

void PVXClosePath(PVXPort* port)
{
    port->ClosePath();
}

void PVXHintedMoveTo(PVXPort* port, const PVXHintedPoint* point)
{
    // Goes on by pointer because a hinted point has a size of its own, which the display list asks
    // for and copies. All of those bytes must be readable.
    port->HintedMoveTo(point);
}

void PVXHintedLineTo(PVXPort* port, const PVXHintedPoint* point)
{
    port->HintedLineTo(point);
}

void PVXHintedCurveTo(PVXPort* port, const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3)
{
    port->HintedCurveTo(p1, p2, p3);
}

// ---- The graphics state

void PVXGSave(PVXPort* port)
{
    port->GSave();
}

void PVXGRestore(PVXPort* port)
{
    port->GRestore();
}

void PVXTranslate(PVXPort* port, Fixed tx, Fixed ty)
{
    port->Translate(tx, ty);
}

void PVXScale(PVXPort* port, Fixed sx, Fixed sy)
{
    port->Scale(sx, sy);
}

void PVXConcat(PVXPort* port, const void* matrix, bool isFloat)
{
    // The flag must fit the data, as nothing else tells the forms apart: a float 1.0 is
    // 0x3F800000, which read as 16.16 would be 16256.
    port->Concat(matrix, isFloat);
}

void PVXSetLineWidth(PVXPort* port, Fixed width)
{
    port->SetLineWidth(width);
}

void PVXSetLineDash(PVXPort* port, Fixed phase, int32_t count, const Fixed* values)
{
    // The count is not checked here; the display list port takes a negative one as 0.
    port->SetLineDash(phase, count, values);
}

void PVXSetLineCap(PVXPort* port, int32_t cap)
{
    port->SetLineCap(cap);
}

void PVXSetLineJoin(PVXPort* port, int32_t join)
{
    port->SetLineJoin(join);
}

void PVXSetMiterLimit(PVXPort* port, Fixed limit)
{
    port->SetMiterLimit(limit);
}

void PVXSetStrokeAdjust(PVXPort* port, uint32_t flag)
{
    port->SetStrokeAdjust(flag);
}

void PVXSetColor(PVXPort* port, const PVXColor* color)
{
    port->SetColor(color);
}

void PVXSetColorAlpha(PVXPort* port, const PVXColor* color)
{
    port->SetColorAlpha(color);
}

// In 16.16 a component of 1.0 is 0x10000 and one half is 0x8000.
void PVXSetGray(PVXPort* port, Fixed gray)
{
    port->SetGray(gray);
}

void PVXSetRGBColor(PVXPort* port, Fixed r, Fixed g, Fixed b)
{
    port->SetRGBColor(r, g, b);
}

void PVXSetCMYKColor(PVXPort* port, Fixed c, Fixed m, Fixed y, Fixed k)
{
    port->SetCMYKColor(c, m, y, k);
}

void PVXSetCalGray(PVXPort* port, Fixed gray)
{
    port->SetCalGray(gray);
}

void PVXSetCalRGBColor(PVXPort* port, Fixed r, Fixed g, Fixed b)
{
    port->SetCalRGBColor(r, g, b);
}

void PVXSetCalCMYKColor(PVXPort* port, Fixed c, Fixed m, Fixed y, Fixed k)
{
    port->SetCalCMYKColor(c, m, y, k);
}

void PVXSetLabColor(PVXPort* port, Fixed lightness, Fixed a, Fixed b)
{
    port->SetLabColor(lightness, a, b);
}

bool PVXSetPattern(PVXPort* port, PVXPort* pattern, const void* matrix, bool isFloat)
{
    // One of the few calls with an answer. A display list port, for one, refuses itself as its
    // pattern: it answers false and sets its error.
    return port->SetPattern(pattern, matrix, isFloat);
}

void PVXSetColorServer(PVXPort* port, PVXServer* server)
{
    port->SetColorServer(server);
}

void PVXSetAlphaServer(PVXPort* port, PVXServer* server)
{
    port->SetAlphaServer(server);
}

void PVXSetOpacity(PVXPort* port, const Fixed* opacity)
{
    port->SetOpacity(opacity);
}

void PVXSetOverPrint(PVXPort* port, uint32_t flag)
{
    port->SetOverPrint(flag);
}

namespace {

// Shared by the four calibration calls. A port gets the client's head as it is, null included, and
// the library's default stays untouched. Without a port, make completes the head to a full record,
// and that becomes the default.
template<class Head, class Record>
void SetCalibration(PVXPort* port, void (PVXPort::*set)(const Head*), const Head* calibration,
                    void (*make)(const Head*, Record*), void (*setDefault)(const Record*))
{
    if (port) {
        (port->*set)(calibration);
        return;
    }
    // Lives only until the return, so setDefault must not keep its address.
    Record record;
    make(calibration, &record);
    setDefault(&record);
}

} // namespace

void PVXSetGrayCalibration(PVXPort* port, const PVXGrayCalibrationHead* calibration)
{
    // A call through a pointer to a virtual method still reaches the override of the port's own
    // class.
    SetCalibration(port, &PVXPort::SetGrayCalibration, calibration, MakeGrayCalibration, SetDefaultGrayCalibration);
}

void PVXSetRGBCalibration(PVXPort* port, const PVXRGBCalibrationHead* calibration)
{
    SetCalibration(port, &PVXPort::SetRGBCalibration, calibration, MakeRGBCalibration, SetDefaultRGBCalibration);
}

void PVXSetCMYKCalibration(PVXPort* port, const PVXCMYKCalibrationHead* calibration)
{
    SetCalibration(port, &PVXPort::SetCMYKCalibration, calibration, MakeCMYKCalibration, SetDefaultCMYKCalibration);
}

void PVXSetLabCalibration(PVXPort* port, const PVXLabCalibrationHead* calibration)
{
    SetCalibration(port, &PVXPort::SetLabCalibration, calibration, MakeLabCalibration, SetDefaultLabCalibration);
}

// ---- Clip and paint

void PVXClip(PVXPort* port)
{
    port->Clip();
}

void PVXEOClip(PVXPort* port)
{
    port->EOClip();
}

void PVXStrokePathClip(PVXPort* port)
{
    port->StrokePathClip();
}

void PVXClipAlpha(PVXPort* port, const Fixed* factor)
{
    port->ClipAlpha(factor);
}

void PVXClipAlphaServer(PVXPort* port, PVXServer* server)
{
    port->ClipAlphaServer(server);
}

void PVXClipAlphaImage(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    port->ClipAlphaImage(image, matrix, flags);
}

void PVXFill(PVXPort* port)
{
    port->Fill();
}

void PVXEOFill(PVXPort* port)
{
    port->EOFill();
}

void PVXStroke(PVXPort* port)
{
    port->Stroke();
}

void PVXImage(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    // Nothing behind the colour table may be read: the client's record may end there.
    PVXImageRecord opaque = {};
    // Copied field by field, since assigning the whole record would read behind the colour table.
    // The alpha fields keep the zeros from the initialization, and a null alphaBase is what tells
    // ImageAlpha that there is no alpha. A field added ahead of the colour table has to be copied
    // here too, or it arrives as zero.
    opaque.bounds = image->bounds;
    opaque.base = image->base;
    opaque.rowBytes = image->rowBytes;
    opaque.colorSpace = image->colorSpace;
    opaque.bitsPerPixel = image->bitsPerPixel;
    opaque.decode = image->decode;
    opaque.colorCount = image->colorCount;
    opaque.colorTable = image->colorTable;
    // The record is a local one, so a port may not keep its address beyond the call. The samples
    // and tables it points to are still the client's.
    port->ImageAlpha(&opaque, matrix, flags);
}

void PVXImageAlpha(PVXPort* port, const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    port->ImageAlpha(image, matrix, flags);
}

void PVXShow(PVXPort* port, const PVXShowRecord* records, uint32_t flags)
{
    // Records are a chain linked by next. For a display list port an empty chain leaves no trace.
    port->Show(records, flags);
}

void PVXStartTransparencyGroup(PVXPort* port, const PVXRect* deviceBounds)
{
    port->StartTransparencyGroup(deviceBounds);
}

void PVXAddComment(PVXPort* port, uint32_t kind, const void* data, int32_t length)
{
    port->AddComment(kind, data, length);
}

bool PVXSetPortModalUpdate(PVXPort* port, int32_t mode)
{
    // Only mode 3 has an answer of its own; the others report true whatever the port did.
    switch (mode) {
    case 0:
        port->EndModalUpdate();
        return true;
    case 1:
        port->BeginModalUpdate();
        return true;
    case 2:
        port->ModalUpdateNotify();
        return true;
    case 3:
        return port->ModalUpdateRevalidate();
    }
    // An unknown mode, such as 4 or -1, does nothing and counts as success.
    return true;
}
