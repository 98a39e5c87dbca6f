/*
 * Runs programs and the functions they call, and does the vector arithmetic behind measuring and
 * moving. ExecuteProgram builds a fresh machine for each program, while control values, storage
 * and parameters stay in the global state. Run is entered again from call handlers, so it saves
 * the outer span and restores it afterwards. After a change of either vector, UpdateDotProduct
 * must come before the next move, because Move and StepFor use what it stores.
 */
#include "Fonts/TrueType/Bytecode/LocalGraphicsState.h"

#include "Fonts/FontTrap.h"

#include <bit>

namespace {

// Each call in a font also nests on the native stack, which this bounds.
constexpr int kDeepestCall = 64;

// Between vectors that are nearly at right angles, a move would be amplified without bounds.
int32_t ClampDotProduct(int32_t product)
{
    // This limits the amplification to 16 times. In 2.14 numbers the limit is 1024: a product of
    // 2000 stays, while 500 becomes 16384, and the move is then made at plain length.
    constexpr int32_t kSmallest = kUnitLength / 16;
    return Magnitude(product) >= kSmallest ? product : product < 0 ? -kUnitLength : kUnitLength;
}

bool IsTooSmallToHint(const GlobalGraphicsState& global)
{
    const ScalerVector size = global.transform.Stretched({global.ppem, global.ppem});
    return RoundToInteger(global.ppem) < 2 || size.x <= kFixedOne || size.y <= kFixedOne;
}

} // namespace

void InterpreterPanic()
{
    RaiseFontError(kInterpreterPanic, "fnt: Panic");
}

void ExecuteProgram(GlobalGraphicsState& global, const Zone& twilight, const Zone& glyph, std::string_view program,
                    TraceCallback trace)
{
    // The font program runs at any size, since the functions it defines are needed at others.
    if (global.running != kFontProgram && IsTooSmallToHint(global))
        return;
    // The width is kept in font units and must be scaled anew for the present size.
    if (global.running != kControlValueProgram && global.working.singleWidthInUnits != 0)
        global.working.singleWidth = global.scale(global.working.singleWidthInUnits);
    LocalGraphicsState(global, twilight, glyph, trace).Run(program);
}

UnitVector UnitVector::NormalizeVector(ScalerVector vector)
{
    constexpr int kSignificantBits = 30;
    const uint64_t larger = std::max(Magnitude(vector.x), Magnitude(vector.y));
    if (larger == 0)
        return XAxis();
    const auto enlarged = [&](int64_t value) {
        // The larger component is brought to between a half and one in 2.30 numbers, which keeps
        // precision for short vectors. (3, 4) becomes (0.375, 0.5) with a length of 0.625, and so
        // (0.6, 0.8).
        return FontFract((value << kSignificantBits) >> std::bit_width(larger));
    };
    const FontFract x = enlarged(vector.x), y = enlarged(vector.y);
    const FontFract length =
        FontFractSquareRoot(SaturateToFixed(int64_t{FontFractMultiply(x, x)} + FontFractMultiply(y, y)));
    return {F2Dot14(RoundToInteger(FontFractDivide(x, length))), F2Dot14(RoundToInteger(FontFractDivide(y, length)))};
}

// The three zone pointers start at the glyph zone and point into this object's own array, which is
// why it can't be copied.
LocalGraphicsState::LocalGraphicsState(GlobalGraphicsState& global, const Zone& twilight, const Zone& glyph,
                                       TraceCallback trace)
    : global(global),
      parameters(global.working),
      trace(trace),
      zones{twilight, glyph},
      zp0(&zones[1]),
      zp1(zp0),
      zp2(zp0),
      stackBase(global.stack.data()),
      stackEnd(stackBase + global.stack.size()),
      top(stackBase)
{
}

// The whole span is paid for in advance, and a jump backwards pays again: so single instructions need no counting.
void LocalGraphicsState::Run(std::string_view span)
{
    // The extra 1 makes an empty function cost something too, or LOOPCALL could repeat it for
    // free.
    Spend(span.size() + 1);
    if (++depth > kDeepestCall)
        InterpreterPanic();
    const uint8_t *const outerStart = start, *const outerNext = next, *const outerEnd = end;
    start = next = reinterpret_cast<const uint8_t*>(span.data());
    end = start + span.size();
    if (trace)
        RunTraced();
    else
        RunPlain();
    start = outerStart;
    next = outerNext;
    end = outerEnd;
    --depth;
}

void LocalGraphicsState::RunPlain()
{
    const InstructionTable& table = *global.instructions;
    for (const uint8_t* const last = end; next != last;) {
        // The opcode is stored before the call because handlers shared by several opcodes read
        // their variant from it.
        const uint8_t code = opcode = *next++;
        table[code](*this);
    }
}

void LocalGraphicsState::RunTraced()
{
    while (next != end && trace) {
        opcode = *next++;
        trace(*this);
        // The callback may just have cleared `trace`, and then this instruction must not run.
        if (trace)
            (*global.instructions)[opcode](*this);
    }
}

void LocalGraphicsState::UpdateDotProduct()
{
    // If both vectors lie along the same axis, Move can simply add the distance.
    movement = freedom.kind == projection.kind ? freedom.kind : UnitVector::kOblique;
    dotProduct = ClampDotProduct(Product2Dot14(projection.x, freedom.x) + Product2Dot14(projection.y, freedom.y));
}

ScalerVector LocalGraphicsState::StepFor(F26Dot6 distance) const
{
    if (dotProduct == kUnitLength)
        return freedom.Times(distance);
    // The division makes up for the angle: with a product of one half, a distance of 64 needs a
    // step of 128 along the freedom vector.
    return {MultiplyDivide(distance, freedom.x, dotProduct), MultiplyDivide(distance, freedom.y, dotProduct)};
}

void LocalGraphicsState::MoveAlongFreedom(ZonePoint& point, F26Dot6 distance) const
{
    point.current = point.current + StepFor(distance);
    point.touched |= freedom.Touches();
}

Fixed LocalGraphicsState::StretchAlongProjection() const
{
    const ScalerVector stretch = global.transform.stretch;
    if (projection.x == 0 || projection.y == 0)
        return projection.x == 0 ? stretch.y : stretch.x;
    // The squares of a unit vector's components add up to 1, so this is a weighted mean: at 45
    // degrees, stretches of 1 and 2 give 1.5.
    return Multiply2Dot14(stretch.y, F2Dot14(Product2Dot14(projection.y, projection.y))) +
           Multiply2Dot14(stretch.x, F2Dot14(Product2Dot14(projection.x, projection.x)));
}
