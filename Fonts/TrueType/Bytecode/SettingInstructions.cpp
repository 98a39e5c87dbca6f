/*
 * Changes the state that later instructions work with: vectors, reference points, zones, the loop
 * count and the parameters for rounding, cut-ins, deltas and scan conversion. Handlers pop their
 * operands and store them, some after a range check that ends in a panic or leaves the old
 * setting. Vectors go through SetProjection and SetFreedom, because the dot product kept in the
 * state depends on both and has to be updated after either changes.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

namespace {

using State = LocalGraphicsState;

// ---- Vectors

void SetProjection(State& s, UnitVector vector)
{
    // The dual vector follows the projection vector, and only SetDualProjection makes the two
    // differ.
    s.projection = s.dual = vector;
    s.UpdateDotProduct();
}

void SetFreedom(State& s, UnitVector vector)
{
    s.freedom = vector;
    s.UpdateDotProduct();
}

UnitVector NamedAxis(const State& s)
{
    // Of each pair of opcodes, the one with the flag means the x axis.
    return s.HasFlag() ? UnitVector::XAxis() : UnitVector::YAxis();
}

UnitVector AlongOrAcross(const State& s, ScalerVector line)
{
    const UnitVector along = UnitVector::NormalizeVector(line);
    // The line is normalized first, then turned by a right angle if the flag asks for it.
    return s.HasFlag() ? along.Perpendicular() : along;
}

UnitVector PopLine(State& s)
{
    // The point on top of the stack belongs to zp2 and the other to zp1; the line runs from the
    // first to the second.
    const ZonePoint &from = s.PopPoint(s.zp2), &to = s.PopPoint(s.zp1);
    return AlongOrAcross(s, to.current - from.current);
}

void SetDualProjection(State& s)
{
    const ZonePoint &from = s.PopPoint(s.zp2), &to = s.PopPoint(s.zp1);
    SetProjection(s, AlongOrAcross(s, to.current - from.current));
    // This must come after SetProjection, which overwrites the dual vector with the one from the
    // current places.
    s.dual = AlongOrAcross(s, to.original - from.original);
}

UnitVector PopVector(State& s)
{
    // Drop gives the deeper of the two values first, so x was pushed before y, the same order in
    // which PushVector leaves them.
    const int32_t* const components = s.Drop(2);
    return {F2Dot14(components[0]), F2Dot14(components[1])};
}

void PushVector(State& s, UnitVector vector)
{
    s.Push(vector.x);
    s.Push(vector.y);
}

// ---- Parameters

template<RoundingMode mode>
void SetRounding(State& s)
{
    s.parameters.rounding = mode;
}

template<RoundingMode mode>
void SetSuperRounding(State& s)
{
    // Only the low byte of the popped value counts.
    s.parameters.rounding.SetSuperRoundState(mode, static_cast<uint8_t>(s.Pop()));
}

void SetLoop(State& s)
{
    const int32_t count = s.Pop();
    if (count < 0)
        InterpreterPanic();
    // One less than the count is stored, so 1 becomes 0. A negative count is refused above.
    s.loop = count - 1;
}

void SetSingleWidth(State& s)
{
    s.parameters.singleWidthInUnits = static_cast<int16_t>(s.Pop());
    s.parameters.singleWidth = s.global.scale(s.parameters.singleWidthInUnits);
}

void SetDeltaShift(State& s)
{
    constexpr uint32_t kLargestShift = 31;
    // As an unsigned number a negative shift becomes very large, so one comparison catches both
    // ends of the range.
    const uint32_t shift = s.Pop();
    if (shift > kLargestShift)
        InterpreterPanic();
    s.parameters.deltaShift = static_cast<int16_t>(shift);
}

// Masks the bits below kScanTypeShift, which hold the conditions; the scan type sits above them in
// the same field.
constexpr uint32_t kScanConditions = (1 << kScanTypeShift) - 1;

void SetScanControl(State& s)
{
    s.parameters.scanControl = (s.parameters.scanControl & ~kScanConditions) | s.Pop();
}

void SetScanType(State& s)
{
    // An unknown type is ignored and the former one stays. The conditions in the low bits are kept
    // either way.
    if (const uint32_t type = s.Pop(); type <= kScanWithoutDropoutControl)
        s.parameters.scanControl = (s.parameters.scanControl & kScanConditions) | type << kScanTypeShift;
}

// The selectors are the flags themselves.
void SetInstructionControl(State& s)
{
    // The selector is on top. Both values are popped before the test, so the stack ends up the
    // same when the instruction has no effect.
    const uint32_t selector = s.Pop(), value = s.Pop();
    // Only the control value program may change these flags. The flag is set when the value has
    // the very bit of the selector, and cleared otherwise: for selector 2, a value of 2 sets it
    // while 0 or 1 clears it.
    if (s.global.running == kControlValueProgram && (selector == kInhibitHinting || selector == kKeepDefaultParameters))
        s.parameters.instructionControl = (s.parameters.instructionControl & ~selector) | (value & selector);
}

// SVTCA assigns the freedom vector while the argument is worked out, thus before SetProjection
// updates the dot product, and one update serves both vectors.
constexpr InstructionEntry kInstructions[] = {
    {kSVTCA, [](State& s) { SetProjection(s, s.freedom = NamedAxis(s)); }, 2},
    {kSPVTCA, [](State& s) { SetProjection(s, NamedAxis(s)); }, 2},
    {kSFVTCA, [](State& s) { SetFreedom(s, NamedAxis(s)); }, 2},
    {kSPVTL, [](State& s) { SetProjection(s, PopLine(s)); }, 2},
    {kSFVTL, [](State& s) { SetFreedom(s, PopLine(s)); }, 2},
    {kSDPVTL, SetDualProjection, 2},
    {kSPVFS, [](State& s) { SetProjection(s, PopVector(s)); }},
    {kSFVFS, [](State& s) { SetFreedom(s, PopVector(s)); }},
    {kSFVTPV, [](State& s) { SetFreedom(s, s.projection); }},
    {kGPV, [](State& s) { PushVector(s, s.projection); }},
    {kGFV, [](State& s) { PushVector(s, s.freedom); }},

    {kSRP0, [](State& s) { s.rp0 = s.Pop(); }},
    {kSRP1, [](State& s) { s.rp1 = s.Pop(); }},
    {kSRP2, [](State& s) { s.rp2 = s.Pop(); }},
    {kSZP0, [](State& s) { s.zp0 = s.PopZone(); }},
    {kSZP1, [](State& s) { s.zp1 = s.PopZone(); }},
    {kSZP2, [](State& s) { s.zp2 = s.PopZone(); }},
    {kSZPS, [](State& s) { s.zp0 = s.zp1 = s.zp2 = s.PopZone(); }},
    {kSLOOP, SetLoop},

    {kRTHG, SetRounding<RoundingMode::halfGrid>},
    {kRTG, SetRounding<RoundingMode::grid>},
    {kRTDG, SetRounding<RoundingMode::doubleGrid>},
    {kRDTG, SetRounding<RoundingMode::downToGrid>},
    {kRUTG, SetRounding<RoundingMode::upToGrid>},
    {kROFF, SetRounding<RoundingMode::off>},
    {kSROUND, SetSuperRounding<RoundingMode::super>},
    {kS45ROUND, SetSuperRounding<RoundingMode::super45>},

    {kSMD, [](State& s) { s.parameters.minimumDistance = s.Pop(); }},
    {kSCVTCI, [](State& s) { s.parameters.controlValueCutIn = s.Pop(); }},
    {kSSWCI, [](State& s) { s.parameters.singleWidthCutIn = s.Pop(); }},
    {kSSW, SetSingleWidth},
    {kFLIPON, [](State& s) { s.parameters.autoFlip = true; }},
    {kFLIPOFF, [](State& s) { s.parameters.autoFlip = false; }},
    {kSDB, [](State& s) { s.parameters.deltaBase = static_cast<int16_t>(s.Pop()); }},
    {kSDS, SetDeltaShift},
    {kSCANCTRL, SetScanControl},
    {kSCANTYPE, SetScanType},
    {kINSTCTRL, SetInstructionControl},
};

} // namespace

InstructionList SettingInstructions()
{
    return kInstructions;
}
