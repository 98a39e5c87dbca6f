/*
 * Turns paint, paths and groups into operators, operands first, on the attached stream. paintState
 * holds what was last written: the setters update it as they write, and SetPaintStyle compares
 * with it to leave out what hasn't changed. In kWriteNative a paint is only its index and art has
 * names; the other modes get the values themselves. A stream must be attached before anything is
 * written, since Text dereferences it.
 */
#include "App/IO/Export/PsOutput.h"

#include "App/Art/ArtFlags.h"
#include "App/IO/Export/PostScriptString.h"

#include <algorithm>

constexpr int kArtDecimals = 4;
constexpr int kDocumentDecimals = 6;
constexpr float kFaintestInk = 0.005f; // less is written as none

void PsOutput::AttachStream(std::ostream& attached)
{
    stream = &attached;
    // Fixed notation keeps small values free of exponents: 0.00001 is written as 0.0000.
    stream->setf(std::ios_base::fixed, std::ios_base::floatfield);
    stream->precision(kArtDecimals);
}

void PsOutput::DetachStream()
{
    stream->precision(kDocumentDecimals);
    stream = nullptr;
}

// --- Paint

void PsOutput::SetPaintStyle(const PaintAttribute& paint, int32_t styleId)
{
    // Both members are updated even when nothing gets written. An unchanged index ends the matter
    // without a look at the values, so after a direct SetFillColor the same styleId won't bring
    // the old colour back unless ResetPaintState was called.
    const bool all = std::exchange(forceFullPaint, false);
    if (std::exchange(lastStyleId, styleId) == styleId && !all)
        return;
    // The index stands for the whole paint here, and paintState stays as it was.
    if (mode == kWriteNative)
        return (Text() << styleId << " lm").EndLine();

    if (all || paint.fillColor.NotEquals(paintState.fillColor))
        SetFillColor(paint.fillColor);
    if (all || paint.strokeColor.NotEquals(paintState.strokeColor))
        SetStrokeColor(paint.strokeColor);
    if (all || paint.lineCap != paintState.lineCap)
        SetLineCap(paint.lineCap);
    if (all || paint.lineJoin != paintState.lineJoin)
        SetLineJoin(paint.lineJoin);
    if (all || paint.miterLimit != paintState.miterLimit)
        SetMiterLimit(paint.miterLimit);
    if (all || paint.lineWidth != paintState.lineWidth)
        SetLineWidth(paint.lineWidth);
    if (all || paint.flatness != paintState.flatness)
        SetFlatness(paint.flatness);
    if (all || !HasDash(paint))
        SetDash(paint.DashPhase(), paint.DashLengths(), paint.DashCount());
}

bool PsOutput::HasDash(const PaintAttribute& paint) const
{
    // The counts are compared first, so that std::equal never reads past the remembered lengths.
    return paint.DashCount() == paintState.DashCount() && paint.DashPhase() == paintState.DashPhase() &&
           std::equal(paint.DashLengths(), paint.DashLengths() + paint.DashCount(), paintState.DashLengths());
}

void PsOutput::ResetPaintState()
{
    forceFullPaint = true;
    lastStyleId = -1;
}

void PsOutput::SetFillColor(const ColorValue& color)
{
    Remember(paintState.fillColor, color);
    WriteColor(color, {'k', 'x', 'g'});
}

void PsOutput::SetStrokeColor(const ColorValue& color)
{
    Remember(paintState.strokeColor, color);
    WriteColor(color, {'K', 'X', 'G'});
}

// The writer may be older than the running operation, and then the colour's name must outlast it.
void PsOutput::Remember(ColorValue& written, const ColorValue& color) const
{
    const LastingMemory lasting(age);
    written = color;
}

void PsOutput::WriteColor(const ColorValue& color, const ColorOperators& operators)
{
    // 0.004 becomes 0, while 0.005 and above pass unchanged.
    const auto ink = [](float value) { return value < kFaintestInk ? 0 : value; };
    TextOutput text = Text();
    if (color.kind == kColorGray)
        return (text << ink(color.c) << ' ' << operators.gray).EndLine();
    // A colour of another kind writes no operator, so the one in force in the file stays.
    if (color.kind != kColorProcess && color.kind != kColorCustom)
        return;
    for (const float value : {color.c, color.m, color.y, color.k})
        text << ink(value) << ' ';
    if (color.kind == kColorProcess)
        return (text << operators.process).EndLine();
    // A tint of 0.25 is written as 0.75, and one under 0.005 as 1.
    WriteName(color.GetName());
    (text << ' ' << 1 - ink(color.tint) << ' ' << operators.custom).EndLine();
}

void PsOutput::SetLineCap(int32_t cap)
{
    paintState.lineCap = cap;
    (Text() << cap << " J").EndLine();
}

void PsOutput::SetLineJoin(int32_t join)
{
    paintState.lineJoin = join;
    (Text() << join << " j").EndLine();
}

void PsOutput::SetMiterLimit(float limit)
{
    paintState.miterLimit = limit;
    (Text() << limit << " M").EndLine();
}

void PsOutput::SetLineWidth(float width)
{
    paintState.lineWidth = width;
    (Text() << width << " w").EndLine();
}

void PsOutput::SetFlatness(float flatness)
{
    paintState.flatness = flatness;
    (Text() << flatness << " i").EndLine();
}

void PsOutput::SetDash(float phase, const float* lengths, int32_t count)
{
    paintState.SetDash(phase, lengths, count);
    TextOutput text = Text();
    text << '[';
    // The count comes from paintState, which SetDash has just filled, so the file holds as many
    // lengths as are remembered. None gives [], a solid line.
    for (int32_t i = 0; i < paintState.DashCount(); ++i)
        text << lengths[i] << ' ';
    (text << ']' << phase << " d").EndLine();
}

void PsOutput::SetWinding(int32_t direction)
{
    if (mode != kWritePrint)
        (Text() << direction << " D").EndLine();
}

// --- Paths

void PsOutput::WritePoint(const Point2D& point)
{
    // Ends in a space, not a line end, so the operator follows on the same line and CurveTo can
    // string three points together before its own.
    Text() << point.x + origin.x << ' ' << point.y + origin.y << ' ';
}

void PsOutput::MoveTo(const Point2D& point)
{
    WritePoint(point);
    (Text() << 'm').EndLine();
}

void PsOutput::LineTo(const Point2D& point, bool corner)
{
    WritePoint(point);
    (Text() << (corner ? 'L' : 'l')).EndLine();
}

void PsOutput::CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner)
{
    WritePoint(control1);
    WritePoint(control2);
    WritePoint(end);
    (Text() << (corner ? 'C' : 'c')).EndLine();
}

// --- Containers and names

void PsOutput::BeginCompound(const char* name)
{
    WriteLine("*u");
    WriteArtName(name);
}

void PsOutput::EndCompound()
{
    WriteLine("*U");
}

void PsOutput::BeginClipGroup(const char* name, bool isMask)
{
    WriteLine(isMask ? "q" : "u");
    WriteArtName(name);
}

void PsOutput::EndClipGroup(bool isMask)
{
    WriteLine(isMask ? "Q" : "U");
}

void PsOutput::WriteArtName(const char* name)
{
    if (mode != kWriteNative || !name)
        return;
    // Gives a line such as (Sky) Vsc_ArtName.
    WriteName(name);
    WriteLine(" Vsc_ArtName");
}

// As comments, which other readers pass over.
void PsOutput::WriteArtState(uint32_t artFlags)
{
    if (IsInDocument() && (artFlags & kArtHidden))
        WriteLine("%Vsc_Hidden");
    if (IsInDocument() && (artFlags & kArtLocked))
        WriteLine("%Vsc_Locked");
}

void PsOutput::WriteArtNote(const char* name)
{
    // Documents are left out here, as kWriteNative has WriteArtName for this; kWriteNative9 gets
    // the name from neither.
    if (!keepsNames || IsInDocument() || !name)
        return;
    Text() << "%Vsc_Name: ";
    WriteName(name);
    NewLine();
}

void PsOutput::WriteName(const char* name)
{
    TextOutput text = Text();
    text << '(';
    // A null name gives (), since a string_view can't be made from a null pointer.
    for (const char byte : std::string_view(name ? name : ""))
        WriteStringByte(text, byte);
    text << ')';
}
