/*
 * Handlers here measure and report: they pop their operands, read a coordinate, a distance, a
 * width or a setting of the run, and push the answer, or write one entry of the control value
 * table. No point is moved. The table at the end ties each handler to its first opcode and, where
 * the low bit is a flag, to the number of opcodes it serves.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

void GetCoordinate(State& s)
{
    const ZonePoint& point = s.PopPoint(s.zp2);
    s.Push(s.HasFlag() ? s.dual.Project(point.original) : s.projection.Project(point.current));
}

void MeasureDistance(State& s)
{
    // The point on top of the stack is looked up in zp1 and the one beneath it in zp0.
    const ZonePoint &from = s.PopPoint(s.zp1), &to = s.PopPoint(s.zp0);
    // The original distance is taken in font units and scaled once, so the rounding of two
    // separately scaled coordinates doesn't enter into it.
    s.Push(s.opcode == kMDCurrent ? s.CurrentDistance(from, to)
                                  : s.global.scale(s.dual.Project(to.unscaled - from.unscaled)));
}

void PushAdvanceWidth(State& s)
{
    const Zone& glyph = s.GlyphZone();
    // Without this check a zone too small to hold the phantom points would be read out of its
    // bounds.
    if (glyph.points.size() < kPhantomPoints)
        InterpreterPanic();
    s.Push(glyph.Phantom(kAdvancePhantom).original.x - glyph.Phantom(kOriginPhantom).original.x);
}

void GetInformation(State& s)
{
    enum Question { kAsksVersion = 1, kAsksRotation = 2, kAsksStretch = 4 };
    enum Answer { kVersion = 2, kIsRotated = 0x100, kIsStretched = 0x200 };
    // Questions are bits and may be combined: 3 asks for version and rotation, and under a rotated
    // transform the answer is 2 | 0x100 = 0x102.
    const int32_t questions = s.Pop();
    const TransformInfo& transform = s.global.transform;
    s.Push((questions & kAsksVersion ? kVersion : 0) |
           (questions & kAsksRotation && transform.isRotated ? kIsRotated : 0) |
           (questions & kAsksStretch && transform.scalesDiffer ? kIsStretched : 0));
}

// Stored so that reading it along the same vector gives the value back.
void WriteControlValueInPixels(State& s)
{
    // If Stretched turns 100 into 80, then 100 * 100 / 80 = 125 is stored, which the same stretch
    // turns into 100. A result of 0 can't be divided by, so the value is then stored as it is.
    const F26Dot6 value = s.Pop(), readBack = s.Stretched(value);
    CheckedAt(s.global.controlValues, s.Pop()) =
        readBack == value || readBack == 0 ? value : MultiplyDivide(value, value, readBack);
}

void WriteControlValueInUnits(State& s)
{
    // The value lies above its index, so it has to be popped in a statement of its own first.
    const F26Dot6 value = s.global.scale(s.Pop());
    CheckedAt(s.global.controlValues, s.Pop()) = value;
}

constexpr InstructionEntry kInstructions[] = {
    {kGC, GetCoordinate, 2},
    {kMDCurrent, MeasureDistance, 2},
    {kPushAdvanceWidth, PushAdvanceWidth},
    {kMPPEM, [](State& s) { s.Push(s.PixelsPerEm()); }},
    {kMPS, [](State& s) { s.Push(s.global.pointSize); }},
    {kGETINFO, GetInformation},
    {kRCVT, [](State& s) { s.Push(s.ReadControlValue(s.Pop())); }},
    {kWCVTP, WriteControlValueInPixels},
    {kWCVTF, WriteControlValueInUnits},
};

} // namespace

InstructionList MeasuringInstructions()
{
    return kInstructions;
}
