/*
 * Turns one stream of port calls into the same calls on a list of member ports. Each override
 * hands a pointer to the matching PVXPort method, with its arguments, to Tell, which runs through
 * the members in order. No drawing state is kept here, so a member added later does not learn of
 * earlier calls. A PVXPort method without an override here does not go through Tell, so a new
 * drawing call needs an override to reach the members.
 */
#pragma once

#include "Graphics/Ports/PVXPort.h"
#include "Graphics/Raster/ClientArray.h"

// A port that makes each call on all of its members, in their order. They stay the client's, and keep their errors.
class PVXMultiPlexPort final : public PVXPort {
public:
    explicit PVXMultiPlexPort(const PVXMemRecord& memory);
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    // False for a member through which calls would come back here, and without memory.
    bool Append(PVXPort* member);
    // Later calls skip the member, but nothing is undone in it: its path, state and saved levels
    // stay as the calls so far left them.
    bool Remove(PVXPort* member); // its first place; false when it has none

    void NewPath() override { Tell(&PVXPort::NewPath); }
    void MoveTo(const PVXPoint* point) override { Tell(&PVXPort::MoveTo, point); }
    // The offset is passed on as it is, not turned into a point, since this port knows no current
    // point.
    void RMoveTo(const PVXPoint* offset) override { Tell(&PVXPort::RMoveTo, offset); }
    void LineTo(const PVXPoint* point) override { Tell(&PVXPort::LineTo, point); }
    void CurveTo(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3) override
    {
        Tell(&PVXPort::CurveTo, p1, p2, p3);
    }
    void CurveToV(const PVXPoint* p2, const PVXPoint* p3) override { Tell(&PVXPort::CurveToV, p2, p3); }
    void ClosePath() override { Tell(&PVXPort::ClosePath); }
    void MoveToFloat(float x, float y) override { Tell(&PVXPort::MoveToFloat, x, y); }
    void LineToFloat(float x, float y) override { Tell(&PVXPort::LineToFloat, x, y); }
    void CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3) override
    {
        Tell(&PVXPort::CurveToFloat, x1, y1, x2, y2, x3, y3);
    }
    void CurveToVFloat(float x2, float y2, float x3, float y3) override
    {
        Tell(&PVXPort::CurveToVFloat, x2, y2, x3, y3);
    }
    void HintedMoveTo(const PVXHintedPoint* point) override { Tell(&PVXPort::HintedMoveTo, point); }
    void HintedLineTo(const PVXHintedPoint* point) override { Tell(&PVXPort::HintedLineTo, point); }
    void HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3) override
    {
        Tell(&PVXPort::HintedCurveTo, p1, p2, p3);
    }

    // Saved levels are the members' own affair. A member appended between a GSave and its GRestore
    // is told of the GRestore alone, so the list should change where the two balance.
    void GSave() override { Tell(&PVXPort::GSave); }
    void GRestore() override { Tell(&PVXPort::GRestore); }
    // matrix and isFloat travel together, because the flag says how a member must read the
    // pointer.
    void Concat(const void* matrix, bool isFloat) override { Tell(&PVXPort::Concat, matrix, isFloat); }
    void Translate(Fixed tx, Fixed ty) override { Tell(&PVXPort::Translate, tx, ty); }
    void Scale(Fixed sx, Fixed sy) override { Tell(&PVXPort::Scale, sx, sy); }
    void SetLineWidth(Fixed width) override { Tell(&PVXPort::SetLineWidth, width); }
    void SetLineDash(Fixed phase, int32_t count, const Fixed* values) override
    {
        Tell(&PVXPort::SetLineDash, phase, count, values);
    }
    void SetLineCap(int32_t cap) override { Tell(&PVXPort::SetLineCap, cap); }
    void SetLineJoin(int32_t join) override { Tell(&PVXPort::SetLineJoin, join); }
    void SetMiterLimit(Fixed limit) override { Tell(&PVXPort::SetMiterLimit, limit); }

    // Every member reads the same record, so it must stay valid and unchanged until the last one
    // has returned.
    void SetColor(const PVXColor* color) override { Tell(&PVXPort::SetColor, color); }
    void SetColorAlpha(const PVXColor* color) override { Tell(&PVXPort::SetColorAlpha, color); }
    void SetGray(Fixed gray) override { Tell(&PVXPort::SetGray, gray); }
    void SetRGBColor(Fixed r, Fixed g, Fixed b) override { Tell(&PVXPort::SetRGBColor, r, g, b); }
    void SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k) override { Tell(&PVXPort::SetCMYKColor, c, m, y, k); }
    void SetCalGray(Fixed gray) override { Tell(&PVXPort::SetCalGray, gray); }
    void SetCalRGBColor(Fixed r, Fixed g, Fixed b) override { Tell(&PVXPort::SetCalRGBColor, r, g, b); }
    void SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k) override { Tell(&PVXPort::SetCalCMYKColor, c, m, y, k); }
    void SetLabColor(Fixed lightness, Fixed a, Fixed b) override { Tell(&PVXPort::SetLabColor, lightness, a, b); }
    void SetOpacity(const Fixed* opacity) override { Tell(&PVXPort::SetOpacity, opacity); }
    void SetOverPrint(uint32_t flag) override { Tell(&PVXPort::SetOverPrint, flag); }
    void SetGrayCalibration(const PVXGrayCalibrationHead* calibration) override
    {
        Tell(&PVXPort::SetGrayCalibration, calibration);
    }
    void SetRGBCalibration(const PVXRGBCalibrationHead* calibration) override
    {
        Tell(&PVXPort::SetRGBCalibration, calibration);
    }
    void SetCMYKCalibration(const PVXCMYKCalibrationHead* calibration) override
    {
        Tell(&PVXPort::SetCMYKCalibration, calibration);
    }
    void SetLabCalibration(const PVXLabCalibrationHead* calibration) override
    {
        Tell(&PVXPort::SetLabCalibration, calibration);
    }
    // This port takes no reference to the server. A member that keeps it must take its own, as
    // PVXGState does, and the caller's reference must last until all members have been told.
    void SetColorServer(PVXServer* server) override { Tell(&PVXPort::SetColorServer, server); }
    void SetAlphaServer(PVXServer* server) override { Tell(&PVXPort::SetAlphaServer, server); }

    void Clip() override { Tell(&PVXPort::Clip); }
    void EOClip() override { Tell(&PVXPort::EOClip); }
    void StrokePathClip() override { Tell(&PVXPort::StrokePathClip); }
    void ClipAlpha(const Fixed* factor) override { Tell(&PVXPort::ClipAlpha, factor); }
    void ClipAlphaServer(PVXServer* server) override { Tell(&PVXPort::ClipAlphaServer, server); }
    void ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags) override
    {
        Tell(&PVXPort::ClipAlphaImage, image, matrix, flags);
    }
    // Goes to every member, including one appended after the matching ClipAlphaServer, which then
    // has no such clip to pop. PVXGState does nothing when its list is empty.
    void PopClipAlphaServer() override { Tell(&PVXPort::PopClipAlphaServer); }

    void Fill() override { Tell(&PVXPort::Fill); }
    void EOFill() override { Tell(&PVXPort::EOFill); }
    void Stroke() override { Tell(&PVXPort::Stroke); }
    void ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags) override
    {
        Tell(&PVXPort::ImageAlpha, image, matrix, flags);
    }
    void Show(const PVXShowRecord* records, uint32_t flags) override { Tell(&PVXPort::Show, records, flags); }
    void StartTransparencyGroup(const PVXRect* bounds) override { Tell(&PVXPort::StartTransparencyGroup, bounds); }
    void AddComment(uint32_t kind, const void* data, int32_t length) override
    {
        Tell(&PVXPort::AddComment, kind, data, length);
    }
    // Tell discards what members return, so this override gives its own result: true, even with no
    // members or when one of them returns false.
    bool SetPattern(PVXPort* pattern, const void* matrix, bool isFloat) override;

private:
    // The operation is a pointer to a PVXPort method, so the call is still virtual: each member
    // runs its own override, and a nested port of this class passes the call on to its members in
    // turn. Arguments are copied for each call, but pointers among them lead to the same data. A
    // port appended twice is told twice, and an empty list makes no call.
    template<class Operation, class... Arguments>
    void Tell(Operation operation, Arguments... arguments)
    {
        for (int32_t i = 0; i < members.Count(); ++i)
            (members[i]->*operation)(arguments...);
    }
    // True when port is this one or holds it at any depth. Append asks before it adds, since a
    // loop would make Tell call itself without end.
    bool IsReachedThrough(PVXPort* port) const;

    // Plain pointers without a reference: a member must outlive its place in the list, so remove
    // it before it is destroyed.
    ClientArray<PVXPort*> members;
};
