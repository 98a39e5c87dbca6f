#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/Images/PVXServer.h"
#include "Graphics/Ports/PVXShowRecord.h"
#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/Path.h"

#include <cstdint>

class PVXGState;

enum PVXPortKind : uint32_t {
    kPVXRasterPort = 0,
    kPVXPostScriptPort = 1,
    kPVXDisplayListPort = 3,
    kPVXMultiplexPort = 4,
    kPVXPatternPort = 5,
    kPVXGDIPort = 6,
};

using PVXDeleteNotifyProc = void (*)(void* callbackData);

constexpr uint32_t kPVXNoInterface = 0x80000004;

// A drawing target. Clients that hold a port's interface call its table of 91 operations directly, so their
// order and number must stay. Here every operation has its plain behaviour: what changes the graphics state is
// handed to the current one, if the kind of port has any; the float and server calls become the fixed ones;
// what paints does nothing.
class PVXPort {
public:
    virtual uint32_t QueryInterface(const void* interfaceId, void** out);
    virtual uint32_t AddRef();
    virtual uint32_t Release(); // the last reference destroys the port
    virtual uint32_t GetPortType();
    virtual bool GetError() { return false; } // returns and clears the error flag
    virtual void SetError() {}
    virtual void NewPath();
    virtual void MoveToFloat(float x, float y);
    virtual void LineToFloat(float x, float y);
    virtual void CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3);
    virtual void CurveToVFloat(float x2, float y2, float x3, float y3);
    virtual void ClosePath();
    virtual void HintedMoveTo(const PVXHintedPoint* point);
    virtual void HintedLineTo(const PVXHintedPoint* point);
    virtual void HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3);
    virtual void Clip() {}
    virtual void EOClip() {}
    virtual void StrokePathClip() {}
    virtual void Reserved18(uintptr_t) {}
    virtual void ClipAlphaImageFromServer(PVXImageSource* source, const PVXFloatMatrix* matrix, uint32_t flags);
    virtual void ClipAlpha(const Fixed* factor);
    virtual void GSave() {}
    virtual void GRestore() {}
    virtual void TranslateFloat(float tx, float ty);
    virtual void ScaleFloat(float sx, float sy);
    virtual void ConcatFloat(const PVXFloatMatrix* matrix);
    virtual void SetLineWidthFloat(float width);
    virtual void SetLineDashFloat(float phase, int32_t count, const float* values);
    virtual void SetLineCap(int32_t cap);
    virtual void SetLineJoin(int32_t join);
    virtual void SetMiterLimitFloat(float limit);
    virtual void SetStrokeAdjust(uint32_t flag);
    virtual void SetColor(const PVXColor* color);
    virtual void SetColorAlpha(const PVXColor* color);
    virtual void SetGrayFloat(float gray);
    virtual void SetRGBColorFloat(float r, float g, float b);
    virtual void SetCMYKColorFloat(float c, float m, float y, float k);
    virtual void SetCalGrayFloat(float gray);
    virtual void SetCalRGBColorFloat(float r, float g, float b);
    virtual void SetCalCMYKColorFloat(float c, float m, float y, float k);
    virtual void SetLabColorFloat(float lightness, float a, float b);
    virtual void Reserved41(uintptr_t, uintptr_t) {}
    virtual void Reserved42(uintptr_t) {}
    virtual void SetOpacity(const Fixed* opacity);
    virtual void Reserved44(uintptr_t) {}
    virtual void SetOverPrint(uint32_t flag);
    virtual void SetGrayCalibration(const PVXGrayCalibrationHead* calibration);
    virtual void SetRGBCalibration(const PVXRGBCalibrationHead* calibration);
    virtual void SetCMYKCalibration(const PVXCMYKCalibrationHead* calibration);
    virtual void SetLabCalibration(const PVXLabCalibrationHead* calibration);
    virtual void Fill() {}
    virtual void EOFill() {}
    virtual void Stroke() {}
    virtual void ImageFloat(const PVXFloatImageRecord* image, const PVXFloatMatrix* matrix, uint32_t flags);
    virtual void ImageFromServer(PVXImageSource* source, const PVXFloatMatrix* matrix, uint32_t flags);
    virtual void ShowFloat(const PVXFloatShowRecord* records, uint32_t flags);
    virtual void StartTransparencyGroupFloat(float x0, float y0, float x1, float y1);
    virtual void AddComment(uint32_t kind, const void* data, int32_t length);
    // Ends the port: its parts, then the delete-notify proc, then (with the flag) its block. Every kind
    // overrides this with DestroyAs(this, freeBlock).
    virtual void Destroy(bool freeBlock) = 0;
    virtual PVXGState* CurrentGState() { return nullptr; } // null when there is none
    virtual void MoveTo(const PVXPoint* point);
    virtual void RMoveTo(const PVXPoint* offset);
    virtual void LineTo(const PVXPoint* point);
    virtual void CurveTo(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3);
    virtual void CurveToV(const PVXPoint* p2, const PVXPoint* p3);
    virtual void Concat(const void* matrix, bool isFloat); // six Fixed, or six floats with the flag
    virtual void Translate(Fixed tx, Fixed ty);
    virtual void Scale(Fixed sx, Fixed sy);
    virtual void SetLineWidth(Fixed width);
    virtual void SetLineDash(Fixed phase, int32_t count, const Fixed* values);
    virtual void SetMiterLimit(Fixed limit);
    virtual void SetGray(Fixed gray);
    virtual void SetRGBColor(Fixed r, Fixed g, Fixed b);
    virtual void SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k);
    virtual void SetCalGray(Fixed gray);
    virtual void SetCalRGBColor(Fixed r, Fixed g, Fixed b);
    virtual void SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k);
    virtual void SetLabColor(Fixed lightness, Fixed a, Fixed b);
    virtual bool SetPattern(PVXPort* pattern, const void* matrix, bool isFloat);
    virtual void SetColorServer(PVXServer* server);
    virtual void SetAlphaServer(PVXServer* server);
    virtual void ClipAlphaServer(PVXServer* server);
    // The matrix of an image is a PVXFixedMatrix, or a PVXFloatMatrix when the flags say so.
    virtual void ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags);
    virtual void PopClipAlphaServer();
    virtual void ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags);
    virtual void Show(const PVXShowRecord* records, uint32_t flags);
    virtual void StartTransparencyGroup(const PVXRect* bounds);
    virtual void BeginModalUpdate() {}
    virtual void ModalUpdateNotify() {}
    virtual bool ModalUpdateRevalidate() { return true; }
    virtual void EndModalUpdate() {}

    const PVXMemRecord* Memory() const { return &memory; }
    void* callbackData = nullptr;

protected:
    PVXPort(const PVXMemRecord& memory, uint32_t type, PVXDeleteNotifyProc deleteNotify)
        : memory(memory),
          type(type),
          deleteNotify(deleteNotify)
    {
    }
    PVXPort(const PVXPort&) = delete;
    PVXPort& operator=(const PVXPort&) = delete;
    ~PVXPort() { NotifyDeleted(); }

    template<class Kind>
    static void DestroyAs(Kind* port, bool freeBlock)
    {
        if (freeBlock)
            PVXDelete(&port->memory, port);
        else
            port->~Kind();
    }

private:
    void NotifyDeleted();

    uint32_t references = 1;
    PVXMemRecord memory;
    uint32_t type;
    PVXDeleteNotifyProc deleteNotify;
};

// Makes a port in a block of the client's memory; null when there is none. A kind of port is a final class whose
// constructor takes the memory record first.
template<class Kind, class... Arguments>
Kind* NewPort(const PVXMemRecord* memory, Arguments&&... arguments)
{
    return PVXNew<Kind>(memory, *memory, std::forward<Arguments>(arguments)...);
}
