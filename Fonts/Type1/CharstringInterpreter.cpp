/*
 * Runs a Type 1 charstring and leaves what it describes in a GlyphDesign. Numbers collect on a
 * stack until an operator uses them: Compute handles the operators that leave results for the
 * next, Draw those of the path and Describe the rest, and after the last two the stack is emptied.
 * Subroutines run by recursion on the same stack. Calls to other subroutines put their answers on
 * a second stack, from which a pop brings them back.
 */
#include "Fonts/Type1/CharstringInterpreter.h"

#include "Fonts/Encoding.h"
#include "Fonts/FontBytes.h"
#include "Fonts/Type1/HintRecorder.h"
#include "Fonts/Type1/PathRecorder.h"

namespace {

enum Operator {
    kHStem = 1,
    kVStem = 3,
    kVMoveTo = 4,
    kRLineTo = 5,
    kHLineTo = 6,
    kVLineTo = 7,
    kRRCurveTo = 8,
    kClosePath = 9,
    kCallSubr = 10,
    kReturn = 11,
    kEscape = 12,
    kHsbw = 13,
    kEndChar = 14,
    kRMoveTo = 21,
    kHMoveTo = 22,
    kVHCurveTo = 30,
    kHVCurveTo = 31,
    kFirstNumber = 32,
    // Added to the byte behind an escape, so that one int can name both kinds of operator: an
    // escape and 12 make 268, which is kDiv.
    kEscaped = 256,
    kVStem3 = kEscaped + 1,
    kHStem3 = kEscaped + 2,
    kSeac = kEscaped + 6,
    kSbw = kEscaped + 7,
    kDiv = kEscaped + 12,
    kCallOtherSubr = kEscaped + 16,
    kPop = kEscaped + 17,
};

enum OtherSubr {
    kEndFlex = 0,
    kBeginFlex = 1,
    kAddFlexPoint = 2,
    kReplaceHints = 3,
    kCounterData = 12,
    kLastCounterData = 13
};

constexpr int kDeepestCall = 16;
constexpr int kMostBytes = 100000; // subroutines can call one another for ever

// Expects a first byte of at least 32. One byte reaches from -107 to 107, and two go on from
// there: 247 and 0 are 108, 250 and 255 are 1131, 251 and 0 are -108. Behind 255 come the four
// bytes of a signed integer.
double ReadNumber(uint8_t first, FontBytes& code)
{
    if (first <= 246)
        return first - 139;
    if (first <= 250)
        return (first - 247) * 256 + code.U8() + 108;
    return first <= 254 ? -(first - 251) * 256 - code.U8() - 108 : static_cast<int32_t>(code.U32());
}

int ToIndex(double number)
{
    // Written as a negation so that a value that is not a number fails too.
    if (!(number >= 0 && number <= UINT16_MAX))
        RaiseFontError();
    return static_cast<int>(number);
}

// Raises at either of its ends.
class NumberStack {
public:
    void Push(double number)
    {
        if (size == numbers.size())
            RaiseFontError();
        numbers[size++] = number;
    }
    double Pop() { return Take(1)[0]; }
    // Lowers the size but leaves the numbers where they are, in the order in which they were
    // pushed.
    std::span<const double> Take(size_t count) // valid until the next push
    {
        Need(count);
        return {numbers.data() + (size -= count), count};
    }
    // Removes nothing. Operands count from the bottom, so surplus numbers above them have no
    // effect.
    const double* Bottom(size_t count) const
    {
        Need(count);
        return numbers.data();
    }
    void Clear() { size = 0; }

private:
    void Need(size_t count) const
    {
        if (count > size)
            RaiseFontError();
    }

    std::array<double, 48> numbers;
    size_t size = 0;
};

class Interpreter {
public:
    Interpreter(const Charstrings& font, GlyphDesign& design) : font(font), design(design), path(design), hints(design)
    {
        // The design may still hold the glyph before, and a charstring need not set these.
        design.advance = 0;
        design.accented.reset();
    }

    void Run(uint32_t glyph)
    {
        Execute(font.Glyph(glyph), 0);
        path.Close();
    }

private:
    void Execute(std::string_view bytes, int depth)
    {
        if (depth > kDeepestCall || bytes.size() >= bytesLeft)
            RaiseFontError();
        // The extra 1 makes calls of empty subroutines use up the budget as well. The check above
        // keeps the difference from going below zero.
        bytesLeft -= bytes.size() + 1;
        // When a subroutine ends the glyph, hasEnded stops its callers too.
        for (FontBytes code(bytes); !code.AtEnd() && !hasEnded;) {
            const uint8_t byte = code.U8();
            if (byte >= kFirstNumber)
                stack.Push(ReadNumber(byte, code));
            else if (byte == kReturn)
                return;
            else if (byte == kCallSubr)
                Execute(font.Subroutine(ToIndex(stack.Pop())), depth + 1);
            else if (const int name = byte == kEscape ? kEscaped + code.U8() : byte; !Compute(name)) {
                if (!Draw(name))
                    Describe(name);
                stack.Clear();
            }
        }
    }

    // The operators that leave the stack to those behind them. False for all others.
    bool Compute(int name)
    {
        if (name == kDiv) {
            // The divisor was pushed last, so it comes off first.
            const double divisor = stack.Pop(), dividend = stack.Pop();
            stack.Push(divisor == 0 ? 0 : dividend / divisor);
        } else if (name == kCallOtherSubr) {
            CallOtherSubr();
        } else if (name == kPop) {
            stack.Push(results.Pop());
        } else {
            return false;
        }
        return true;
    }

    // The operators of the path. False for all others.
    bool Draw(int name)
    {
        const auto a = [&](size_t index) { return stack.Bottom(index + 1)[index]; };
        switch (name) {
        case kRMoveTo:
            path.Move(a(0), a(1));
            break;
        case kHMoveTo:
            path.Move(a(0), 0);
            break;
        case kVMoveTo:
            path.Move(0, a(0));
            break;
        case kRLineTo:
            path.Line(a(0), a(1));
            break;
        case kHLineTo:
            path.Line(a(0), 0);
            break;
        case kVLineTo:
            path.Line(0, a(0));
            break;
        case kRRCurveTo:
            path.Curve(a(0), a(1), a(2), a(3), a(4), a(5));
            break;
        case kVHCurveTo:
            // Starts upright and ends level, so two of the six distances are 0 and the charstring
            // leaves them out.
            path.Curve(0, a(0), a(1), a(2), a(3), 0);
            break;
        case kHVCurveTo:
            path.Curve(a(0), 0, a(1), a(2), 0, a(3));
            break;
        case kClosePath:
            path.Close();
            break;
        default:
            return false;
        }
        return true;
    }

    // What is said of the glyph beside its path. Other operators mean nothing to us.
    void Describe(int name)
    {
        if (name == kHStem || name == kVStem) {
            const double* const a = stack.Bottom(2);
            hints.AddStem(name == kHStem ? kHorizontalStem : kVerticalStem, a[0], a[1]);
        } else if (name == kHStem3 || name == kVStem3) {
            hints.AddEvenlySpacedStems(name == kHStem3 ? kHorizontalStem : kVerticalStem,
                                       std::span<const double, 6>(stack.Bottom(6), 6));
        } else if (name == kHsbw || name == kSbw) {
            const double* const a = stack.Bottom(name == kHsbw ? 2 : 3);
            // The path starts from the side bearing, and the offset of an accent is later measured
            // from the same origin.
            hints.origin = path.pen = {FixedFromDouble(a[0]), name == kHsbw ? 0 : FixedFromDouble(a[1])};
            design.advance = FixedFromDouble(a[name == kHsbw ? 1 : 2]);
        } else if (name == kSeac) {
            const double* const a = stack.Bottom(5); // the accent's side bearing, its offset, and the two codes
            // With the origin at 50, an accent offset of 200 and a side bearing of 30, the accent
            // is placed at 220.
            design.accented = {StandardGlyph(a[3]),
                               StandardGlyph(a[4]),
                               {hints.origin.x + FixedFromDouble(a[1] - a[0]), FixedFromDouble(a[2])}};
        }
        hasEnded = name == kSeac || name == kEndChar;
    }

    // Goes from the code to its standard name and from there to the font's glyph, which is 0 when
    // the font has no such name.
    uint32_t StandardGlyph(double code) const { return font.Find(StandardGlyphName(ToIndex(code))); }

    // Each answers its arguments, which is all that charstrings expect of them.
    void CallOtherSubr()
    {
        const int number = ToIndex(stack.Pop());
        // The count lies above the arguments. The view stays valid below, since the answers are
        // pushed on the other stack.
        const std::span<const double> arguments = stack.Take(ToIndex(stack.Pop()));
        results.Clear();
        // Pushed backwards, so that the first pop answers the first argument: with a single
        // argument 5 for kReplaceHints, a pop brings back 5 and kCallSubr can then run subroutine
        // 5.
        for (size_t i = arguments.size(); i-- > 0;)
            results.Push(arguments[i]);

        if (number == kBeginFlex)
            path.BeginFlex();
        else if (number == kAddFlexPoint)
            path.AddFlexPoint();
        else if (number == kEndFlex)
            path.EndFlex(arguments.empty() ? 0 : arguments[0]);
        else if (number == kReplaceHints)
            hints.ReplaceHints();
        if (number == kCounterData || number == kLastCounterData)
            hints.AddCounterData(arguments);
        if (number == kLastCounterData)
            hints.EndCounterData();
    }

    const Charstrings& font;
    GlyphDesign& design;
    PathRecorder path;
    HintRecorder hints;
    NumberStack stack, results;
    bool hasEnded = false;
    size_t bytesLeft = kMostBytes;
};

} // namespace

void Type1CharstringInterpreter(const Charstrings& font, uint32_t glyph, GlyphDesign& design)
{
    // A new interpreter for each glyph starts with empty stacks and the whole budget of bytes.
    Interpreter(font, design).Run(glyph);
}
