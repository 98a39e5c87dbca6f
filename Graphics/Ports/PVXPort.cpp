/*
 * Carries drawing calls from a port to its current graphics state. Most operations go through
 * Tell, which asks CurrentGState() afresh on each call and drops the call when the answer is null.
 * TranslateFloat and ScaleFloat have a second route for a port without a state: they turn into the
 * virtual fixed calls or Concat, so a kind that overrides those still receives them. The last few
 * operations have empty bodies and take effect only in a kind that overrides them. Lifetime runs
 * from a count of one through Release to Destroy, and the base destructor ends in NotifyDeleted.
 */
#include "Graphics/Ports/PVXPort.h"

#include "Graphics/Ports/PVXGState.h"

#include <cmath>

namespace {

// Has the port's graphics state do it, when there is one.
template<class... Parameters, class... Arguments>
void Tell(PVXPort& port, void (PVXGState::*operation)(Parameters...), const Arguments&... arguments)
{
    // The method's parameter types and the call's argument types are deduced as separate packs, so
    // they need not match exactly; the arguments convert in this call.
    if (PVXGState* state = port.CurrentGState())
        (state->*operation)(arguments...);
}

// Both values must lie within the limit, the bounds included. A NaN fails the comparison too, so
// it takes the float route and is never converted to fixed.
bool FitFixed(float a, float b)
{
    return std::fabs(a) <= kDeviceLimit && std::fabs(b) <= kDeviceLimit;
}

// Taking the matrix by reference lets a caller pass a braced list. That temporary lives only until
// Concat returns, so an override of Concat must copy the values it keeps.
void ConcatValues(PVXPort& port, const PVXFloatMatrix& matrix)
{
    port.Concat(&matrix, true);
}

} // namespace

// Every request is refused, and the out pointer is left unwritten.
uint32_t PVXPort::QueryInterface(const void*, void**)
{
    return kPVXNoInterface;
}

uint32_t PVXPort::AddRef()
{
    return ++references;
}

uint32_t PVXPort::Release()
{
    // The count is kept in a local because Destroy(true) frees the block that holds the port;
    // after it, no member may be touched.
    const uint32_t left = --references;
    if (left == 0)
        Destroy(true);
    return left;
}

uint32_t PVXPort::GetPortType()
{
    return type;
}

// Runs from the base destructor, when the parts of the derived kind are already gone. The proc
// therefore gets callbackData and not the port.
void PVXPort::NotifyDeleted()
{
    if (deleteNotify)
        deleteNotify(callbackData);
}

// ---- What the port's graphics state does, when there is one

void PVXPort::NewPath()
{
    Tell(*this, &PVXGState::NewPath);
}

// The floats reach the state unconverted and do not pass through MoveTo, so a kind that overrides
// only MoveTo does not see this call. The other float path calls work the same way.
void PVXPort::MoveToFloat(float x, float y)
{
    Tell(*this, &PVXGState::MoveToFloat, x, y);
}

void PVXPort::LineToFloat(float x, float y)
{
    Tell(*this, &PVXGState::LineToFloat, x, y);
}

void PVXPort::CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3)
{
    Tell(*this, &PVXGState::CurveToFloat, x1, y1, x2, y2, x3, y3);
}

void PVXPort::CurveToVFloat(float x2, float y2, float x3, float y3)
{
    Tell(*this, &PVXGState::CurveToVFloat, x2, y2, x3, y3);
}

void PVXPort::ClosePath()
{
    Tell(*this, &PVXGState::ClosePath);
}

void PVXPort::MoveTo(const PVXPoint* point)
{
    // The point is dereferenced before the state is looked up, so it must not be null even for a
    // port without a state. The same holds for the other calls that take points.
    Tell(*this, &PVXGState::MoveTo, *point);
}

void PVXPort::RMoveTo(const PVXPoint* offset)
{
    Tell(*this, &PVXGState::RMoveTo, *offset);
}

void PVXPort::LineTo(const PVXPoint* point)
{
    Tell(*this, &PVXGState::LineTo, *point);
}

void PVXPort::CurveTo(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3)
{
    Tell(*this, &PVXGState::CurveTo, *p1, *p2, *p3);
}

void PVXPort::CurveToV(const PVXPoint* p2, const PVXPoint* p3)
{
    Tell(*this, &PVXGState::CurveToV, *p2, *p3);
}

void PVXPort::Concat(const void* matrix, bool isFloat)
{
    Tell(*this, &PVXGState::Concat, matrix, isFloat);
}

void PVXPort::ConcatFloat(const PVXFloatMatrix* matrix)
{
    // Goes through the virtual Concat, so a kind that overrides Concat handles this form as well.
    Concat(matrix, true);
}

void PVXPort::Translate(Fixed tx, Fixed ty)
{
    Tell(*this, &PVXGState::Translate, tx, ty);
}

// With a state the floats keep their precision. Without one, (0.5, 2) becomes a fixed Translate,
// while a value beyond kDeviceLimit goes out as the matrix {1, 0, 0, 1, tx, ty}, since floats can
// hold what Fixed cannot.
void PVXPort::TranslateFloat(float tx, float ty)
{
    if (PVXGState* state = CurrentGState())
        state->TranslateFloat(tx, ty);
    else if (FitFixed(tx, ty))
        Translate(FixedFromDouble(tx), FixedFromDouble(ty));
    else
        ConcatValues(*this, {1, 0, 0, 1, tx, ty});
}

void PVXPort::Scale(Fixed sx, Fixed sy)
{
    Tell(*this, &PVXGState::Scale, sx, sy);
}

// Chooses its route as TranslateFloat does; the fallback matrix has the factors on its diagonal
// and no offset.
void PVXPort::ScaleFloat(float sx, float sy)
{
    if (PVXGState* state = CurrentGState())
        state->ScaleFloat(sx, sy);
    else if (FitFixed(sx, sy))
        Scale(FixedFromDouble(sx), FixedFromDouble(sy));
    else
        ConcatValues(*this, {sx, 0, 0, sy, 0, 0});
}

void PVXPort::SetLineWidth(Fixed width)
{
    Tell(*this, &PVXGState::SetLineWidth, width);
}

// The values may lie in a temporary buffer of SetLineDashFloat, which is gone after the call, so
// whoever keeps the dashes must copy them.
void PVXPort::SetLineDash(Fixed phase, int32_t count, const Fixed* values)
{
    Tell(*this, &PVXGState::SetLineDash, phase, count, values);
}

void PVXPort::SetLineCap(int32_t cap)
{
    Tell(*this, &PVXGState::SetLineCap, cap);
}

void PVXPort::SetLineJoin(int32_t join)
{
    Tell(*this, &PVXGState::SetLineJoin, join);
}

void PVXPort::SetMiterLimit(Fixed limit)
{
    Tell(*this, &PVXGState::SetMiterLimit, limit);
}

void PVXPort::SetStrokeAdjust(uint32_t flag)
{
    Tell(*this, &PVXGState::SetStrokeAdjust, flag);
}

void PVXPort::SetColor(const PVXColor* color)
{
    Tell(*this, &PVXGState::SetColor, color);
}

void PVXPort::SetColorAlpha(const PVXColor* color)
{
    Tell(*this, &PVXGState::SetColorAlpha, color);
}

void PVXPort::SetGray(Fixed gray)
{
    Tell(*this, &PVXGState::SetGray, gray);
}

void PVXPort::SetRGBColor(Fixed r, Fixed g, Fixed b)
{
    Tell(*this, &PVXGState::SetRGBColor, r, g, b);
}

void PVXPort::SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k)
{
    Tell(*this, &PVXGState::SetCMYKColor, c, m, y, k);
}

void PVXPort::SetCalGray(Fixed gray)
{
    Tell(*this, &PVXGState::SetCalGray, gray);
}

void PVXPort::SetCalRGBColor(Fixed r, Fixed g, Fixed b)
{
    Tell(*this, &PVXGState::SetCalRGBColor, r, g, b);
}

void PVXPort::SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k)
{
    Tell(*this, &PVXGState::SetCalCMYKColor, c, m, y, k);
}

void PVXPort::SetLabColor(Fixed lightness, Fixed a, Fixed b)
{
    Tell(*this, &PVXGState::SetLabColor, lightness, a, b);
}

void PVXPort::SetOpacity(const Fixed* opacity)
{
    Tell(*this, &PVXGState::SetOpacity, opacity);
}

void PVXPort::SetOverPrint(uint32_t flag)
{
    // Sets a field of the state directly; Tell can only call methods.
    if (PVXGState* state = CurrentGState())
        state->overPrint = flag;
}

void PVXPort::SetGrayCalibration(const PVXGrayCalibrationHead* calibration)
{
    Tell(*this, &PVXGState::SetGrayCalibration, calibration);
}

void PVXPort::SetRGBCalibration(const PVXRGBCalibrationHead* calibration)
{
    Tell(*this, &PVXGState::SetRGBCalibration, calibration);
}

void PVXPort::SetCMYKCalibration(const PVXCMYKCalibrationHead* calibration)
{
    Tell(*this, &PVXGState::SetCMYKCalibration, calibration);
}

void PVXPort::SetLabCalibration(const PVXLabCalibrationHead* calibration)
{
    Tell(*this, &PVXGState::SetLabCalibration, calibration);
}

bool PVXPort::SetPattern(PVXPort* pattern, const void* matrix, bool isFloat)
{
    PVXGState* state = CurrentGState();
    // Tell would lose the result, so the state is checked here. False means that there was no
    // state or that it did not take the pattern.
    return state && state->SetPattern(pattern, matrix, isFloat);
}

void PVXPort::SetColorServer(PVXServer* server)
{
    Tell(*this, &PVXGState::SetColorServer, server);
}

void PVXPort::SetAlphaServer(PVXServer* server)
{
    Tell(*this, &PVXGState::SetAlphaServer, server);
}

void PVXPort::ClipAlpha(const Fixed* factor)
{
    Tell(*this, &PVXGState::ClipAlpha, factor);
}

void PVXPort::ClipAlphaServer(PVXServer* server)
{
    Tell(*this, &PVXGState::ClipAlphaServer, server);
}

void PVXPort::PopClipAlphaServer()
{
    Tell(*this, &PVXGState::PopClipAlphaServer);
}

// ---- What a port does only when its kind knows how

void PVXPort::AddComment(uint32_t, const void*, int32_t)
{
}
void PVXPort::ClipAlphaImage(const PVXImageRecord*, const void*, uint32_t)
{
}
// ImageFloat and ImageFromServer end here, so a kind without an override draws nothing for them
// either.
void PVXPort::ImageAlpha(const PVXImageRecord*, const void*, uint32_t)
{
}
// ShowFloat passes a list that it frees on return; an override must not keep pointers to the
// records or their extras.
void PVXPort::Show(const PVXShowRecord*, uint32_t)
{
}
void PVXPort::StartTransparencyGroup(const PVXRect*)
{
}
