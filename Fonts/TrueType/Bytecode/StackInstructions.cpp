/*
 * Puts constants from the code onto the stack and rearranges, compares and calculates with what is
 * there. Most of the work is done in place: Top and Drop give direct access to the stack's own
 * memory, and Unary and Binary turn an ordinary function object into a handler at compile time.
 * True and false are pushed as 1 and 0. Reading and writing the storage area is handled here as
 * well.
 */
#include "Fonts/TrueType/Bytecode/Instructions.h"

#include <functional>

namespace {

using State = LocalGraphicsState;

void PushBytes(State& s, size_t count)
{
    const uint8_t* const bytes = s.TakeCode(count);
    // Bytes are widened without a sign and keep their order, so the last one in the code ends up
    // on top.
    std::copy_n(bytes, count, s.Grow(count));
}

void PushWords(State& s, size_t count)
{
    const uint8_t* bytes = s.TakeCode(2 * count);
    for (int32_t& value : std::span(s.Grow(count), count)) {
        // Words are big-endian and signed: the bytes FF FE give -2.
        value = static_cast<int16_t>(bytes[0] << 8 | bytes[1]);
        bytes += 2;
    }
}

// The topmost values, which stay where they are.
std::span<int32_t> Top(State& s, size_t count)
{
    // Drop finds the deepest of the values and lowers the top; raising it again leaves them on the
    // stack.
    int32_t* const deepest = s.Drop(count);
    s.top += count;
    return {deepest, count};
}

// Those from the one that the top of the stack counts down to.
std::span<int32_t> PopIndexed(State& s)
{
    const int32_t count = s.Pop();
    // The count starts at 1 for the topmost value. A negative one must not get through, as it
    // would turn into a huge size_t.
    if (count < 1)
        InterpreterPanic();
    return Top(s, count);
}

void BringDeepestToTop(std::span<int32_t> values)
{
    // The values above move down by one: a, b, c becomes b, c, a. With two values this is a swap,
    // with three a roll.
    const int32_t deepest = values.front();
    for (size_t i = 1; i < values.size(); ++i)
        values[i - 1] = values[i];
    values.back() = deepest;
}

void MoveIndexed(State& s)
{
    const std::span<int32_t> values = PopIndexed(s);
    // The cost of the move grows with a count that the program chooses, so it is accounted for
    // before the work.
    s.Spend(values.size());
    BringDeepestToTop(values);
}

template<auto operation>
void Unary(State& s)
{
    int32_t& value = Top(s, 1)[0];
    value = operation(value);
}

template<auto operation>
void Binary(State& s)
{
    // The deeper value is the left operand, so 7 and then 3 subtract to 4. The result goes into
    // the left operand's slot, which the raised top takes back in.
    int32_t* const operands = s.Drop(2);
    operands[0] = operation(operands[0], operands[1]);
    ++s.top;
}

bool IsOdd(F26Dot6 value)
{
    // After rounding to a whole pixel, the bit worth 64 tells odd from even: 70 rounds to 64,
    // which is odd, and 100 to 128, which is even. It holds for negative values too, in two's
    // complement.
    return RoundState().Round(value, 0) & kPixel;
}

void Round(State& s, const RoundState& rounding)
{
    // The two low bits of the opcode choose the engine compensation, which is why ROUND and NROUND
    // have four forms each.
    s.Push(rounding.Round(s.Pop(), s.global.engineCompensation[s.opcode & 3]));
}

void WriteStorage(State& s)
{
    // The value is on top and its index beneath, so it is popped in a separate statement.
    const int32_t value = s.Pop();
    CheckedAt(s.global.storage, s.Pop()) = value;
}

void Discard(State& s)
{
    s.Pop();
}

// PUSHB for a single value has an entry of its own that skips the general copy; the next entry
// covers the other seven forms. CEILING adds 63 before the floor, so 65 becomes 128 and 64 stays.
constexpr InstructionEntry kInstructions[] = {
    {kNPUSHB, [](State& s) { PushBytes(s, *s.TakeCode(1)); }},
    {kNPUSHW, [](State& s) { PushWords(s, *s.TakeCode(1)); }},
    {kPUSHB, [](State& s) { s.Push(*s.TakeCode(1)); }},
    {Opcode(kPUSHB + 1), [](State& s) { PushBytes(s, s.opcode - kPUSHB + 1); }, kShortPushes - 1},
    {kPUSHW, [](State& s) { PushWords(s, s.opcode - kPUSHW + 1); }, kShortPushes},

    {kDUP, [](State& s) { s.Push(Top(s, 1)[0]); }},
    {kPOP, Discard},
    {kCLEAR, [](State& s) { s.top = s.stackBase; }},
    {kSWAP, [](State& s) { BringDeepestToTop(Top(s, 2)); }},
    {kROLL, [](State& s) { BringDeepestToTop(Top(s, 3)); }},
    {kDEPTH, [](State& s) { s.Push(static_cast<int32_t>(s.top - s.stackBase)); }},
    {kCINDEX, [](State& s) { s.Push(PopIndexed(s)[0]); }},
    {kMINDEX, MoveIndexed},
    {kRS, [](State& s) { s.Push(CheckedAt(s.global.storage, s.Pop())); }},
    {kWS, WriteStorage},
    {kDEBUG, Discard},
    {kSANGW, Discard},
    {kAA, Discard},

    {kLT, Binary<std::less{}>},
    {kLTEQ, Binary<std::less_equal{}>},
    {kGT, Binary<std::greater{}>},
    {kGTEQ, Binary<std::greater_equal{}>},
    {kEQ, Binary<std::equal_to{}>},
    {kNEQ, Binary<std::not_equal_to{}>},
    {kAND, Binary<std::logical_and{}>},
    {kOR, Binary<std::logical_or{}>},
    {kNOT, Unary<std::logical_not{}>},
    {kODD, Unary<IsOdd>},
    {kEVEN, [](State& s) { s.Push(!IsOdd(s.Pop())); }},

    {kADD, Binary<std::plus{}>},
    {kSUB, Binary<std::minus{}>},
    {kMUL, Binary<Multiply26Dot6>},
    {kDIV, Binary<Divide26Dot6>},
    {kMAX, Binary<std::ranges::max>},
    {kMIN, Binary<std::ranges::min>},
    {kABS, Unary<Magnitude>},
    {kNEG, Unary<std::negate{}>},
    {kFLOOR, Unary<FloorToPixel>},
    {kCEILING, [](State& s) { s.Push(FloorToPixel(s.Pop() + kPixel - 1)); }},
    {kROUND, [](State& s) { Round(s, s.parameters.rounding); }, 4},
    {kNROUND, [](State& s) { Round(s, RoundingMode::off); }, 4},
};

} // namespace

InstructionList StackInstructions()
{
    return kInstructions;
}
