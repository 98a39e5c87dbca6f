#include "Fonts/Type1/Charstrings.h"

#include "Fonts/Encoding.h"
#include "Fonts/FontBytes.h"
#include "Fonts/Type1/FontProgram.h"

#include <optional>
#include <utility>

Charstrings::Charstrings(std::string_view privatePart) : glyphs(1)
{
    ProgramText text(privatePart), setting(privatePart);
    const int leadingBytes = setting.SkipPast("/lenIV") ? static_cast<int>(setting.Number()) : 4;

    constexpr std::string_view kGlyphsKey = "/CharStrings";
    if (text.SkipPast("/Subrs")) {
        for (std::string_view token = text.Token(); !token.empty() && token != kGlyphsKey; token = text.Token()) {
            ProgramText entry = text;
            const std::string_view number = entry.Token();
            if (token == "dup" && !number.empty() && number[0] != '/') {
                const int index = static_cast<int>(text.Number());
                subroutines.try_emplace(index, DecryptCharstring(text.Binary(), leadingBytes));
            }
        }
    } else if (!text.SkipPast(kGlyphsKey)) {
        RaiseFontError();
    }

    for (std::string_view token = text.Token(); !token.empty() && token != "end"; token = text.Token()) {
        if (token[0] != '/')
            continue;
        std::string code = DecryptCharstring(text.Binary(), leadingBytes);
        if (token == "/.notdef")
            glyphs[0] = std::move(code);
        else if (glyphsByName.try_emplace(std::string(token.substr(1)), glyphs.size()).second)
            glyphs.push_back(std::move(code));
    }
}

uint32_t Charstrings::Find(std::string_view name) const
{
    const auto found = glyphsByName.find(name);
    return found == glyphsByName.end() ? 0 : found->second;
}

class Charstrings::Interpreter {
public:
    // The parts of an accented letter are drawn from an origin, and have no parts of their own.
    Interpreter(const Charstrings& font, Outline& outline, std::optional<FontPoint> originOfPart)
        : font(font),
          outline(outline),
          originOfPart(originOfPart)
    {
    }

    void Run(uint32_t glyph)
    {
        if (glyph >= font.glyphs.size())
            RaiseFontError();
        Execute(font.glyphs[glyph], 0);
        Close();
    }

private:
    enum Operator {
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
        kEscaped = 256,
        kSeac = kEscaped + 6,
        kSbw = kEscaped + 7,
        kDiv = kEscaped + 12,
        kCallOtherSubr = kEscaped + 16,
        kPop = kEscaped + 17,
    };
    enum OtherSubr { kEndFlex = 0, kBeginFlex = 1, kAddFlexPoint = 2 };

    static constexpr size_t kDeepestStack = 48, kFlexPoints = 7;
    static constexpr int kDeepestCall = 16;

    static double ReadNumber(uint8_t first, FontBytes& code)
    {
        if (first <= 246)
            return first - 139;
        if (first <= 250)
            return (first - 247) * 256 + code.U8() + 108;
        return first <= 254 ? -(first - 251) * 256 - code.U8() - 108 : static_cast<int32_t>(code.U32());
    }

    void Execute(std::string_view bytes, int depth)
    {
        for (FontBytes code(bytes); !code.AtEnd() && !hasEnded;) {
            const uint8_t byte = code.U8();
            if (stepsLeft-- == 0 || depth > kDeepestCall || stack.size() > kDeepestStack)
                RaiseFontError();
            if (byte >= kFirstNumber)
                stack.push_back(ReadNumber(byte, code));
            else if (byte == kReturn)
                return;
            else if (byte == kCallSubr)
                Execute(Subroutine(PopIndex()), depth + 1);
            else if (const int name = byte == kEscape ? kEscaped + code.U8() : byte; !Compute(name))
                Draw(name);
        }
    }

    // The operators that leave the stack to those behind them. False for all others.
    bool Compute(int name)
    {
        if (name == kDiv) {
            const double divisor = Pop(stack), dividend = Pop(stack);
            stack.push_back(divisor == 0 ? 0 : dividend / divisor);
        } else if (name == kCallOtherSubr) {
            CallOtherSubr();
        } else if (name == kPop) {
            stack.push_back(Pop(results));
        } else {
            return false;
        }
        return true;
    }

    void Draw(int name)
    {
        const auto a = [&](size_t index) { return index < stack.size() ? stack[index] : (RaiseFontError(), 0); };
        switch (name) {
        case kHsbw:
            Begin({a(0), 0}, a(1));
            break;
        case kSbw:
            Begin({a(0), a(1)}, a(2));
            break;
        case kRMoveTo:
            Move({a(0), a(1)});
            break;
        case kHMoveTo:
            Move({a(0), 0});
            break;
        case kVMoveTo:
            Move({0, a(0)});
            break;
        case kRLineTo:
            Line({a(0), a(1)});
            break;
        case kHLineTo:
            Line({a(0), 0});
            break;
        case kVLineTo:
            Line({0, a(0)});
            break;
        case kRRCurveTo:
            Curve({a(0), a(1)}, {a(2), a(3)}, {a(4), a(5)});
            break;
        case kVHCurveTo:
            Curve({0, a(0)}, {a(1), a(2)}, {a(3), 0});
            break;
        case kHVCurveTo:
            Curve({a(0), 0}, {a(1), a(2)}, {0, a(3)});
            break;
        case kClosePath:
            Close();
            break;
        case kEndChar:
            hasEnded = true;
            break;
        case kSeac:
            AddAccentedLetter({sideBearing + a(1) - a(0), a(2)}, a(3), a(4));
            break;
        default:
            break; // hints
        }
        stack.clear();
    }

    // What we do not know answers its arguments, as the replacing of hints does.
    void CallOtherSubr()
    {
        const int number = PopIndex();
        results.clear();
        for (int count = PopIndex(); count > 0; --count)
            results.push_back(Pop(stack));
        if (number == kBeginFlex) {
            Open();
            flex.emplace();
        } else if (number == kAddFlexPoint && flex) {
            flex->push_back(pen);
        } else if (number == kEndFlex) {
            if (!flex || flex->size() != kFlexPoints) // the first is only a point of reference
                RaiseFontError();
            const std::vector<FontPoint> p = *std::exchange(flex, std::nullopt);
            outline.segments.push_back({kSBCurveTo, {p[1], p[2], p[3]}});
            outline.segments.push_back({kSBCurveTo, {p[4], p[5], p[6]}});
        }
    }

    void AddAccentedLetter(const FontPoint& accentOrigin, double letter, double accent)
    {
        if (originOfPart)
            RaiseFontError();
        for (const auto& [code, origin] : {std::pair(letter, FontPoint()), std::pair(accent, accentOrigin)})
            Interpreter(font, outline, origin).Run(font.Find(StandardGlyphName(ToIndex(code))));
        hasEnded = true;
    }

    void Begin(const FontPoint& bearing, double advance)
    {
        sideBearing = bearing.x;
        pen = originOfPart.value_or(FontPoint()) + bearing;
        if (!originOfPart)
            outline.advance = advance;
    }

    void Move(const FontPoint& step)
    {
        if (!flex)
            Close();
        pen = pen + step;
    }

    void Line(const FontPoint& step)
    {
        Open();
        outline.segments.push_back({kSBLineTo, {pen = pen + step}});
    }

    void Curve(const FontPoint& first, const FontPoint& second, const FontPoint& third)
    {
        Open();
        outline.segments.push_back({kSBCurveTo, {pen + first, pen + first + second, pen + first + second + third}});
        pen = outline.segments.back().points[2];
    }

    void Open()
    {
        if (!std::exchange(isOpen, true))
            outline.segments.push_back({kSBMoveTo, {pen}});
    }

    void Close()
    {
        if (std::exchange(isOpen, false))
            outline.segments.push_back({kSBClosePath});
    }

    static double Pop(std::vector<double>& numbers)
    {
        if (numbers.empty())
            RaiseFontError();
        const double top = numbers.back();
        numbers.pop_back();
        return top;
    }

    static int ToIndex(double number)
    {
        return number >= 0 && number <= 0xFFFF ? static_cast<int>(number) : (RaiseFontError(), 0);
    }
    int PopIndex() { return ToIndex(Pop(stack)); }

    std::string_view Subroutine(int index) const
    {
        const auto found = font.subroutines.find(index);
        if (found == font.subroutines.end())
            RaiseFontError();
        return found->second;
    }

    const Charstrings& font;
    Outline& outline;
    const std::optional<FontPoint> originOfPart;
    std::vector<double> stack, results;
    std::optional<std::vector<FontPoint>> flex; // while one is being collected
    FontPoint pen;
    double sideBearing = 0;
    bool isOpen = false;
    bool hasEnded = false;
    int stepsLeft = 100000; // subroutines can call one another for ever
};

Outline Charstrings::Run(uint32_t glyph) const
{
    Outline outline;
    Interpreter(*this, outline, std::nullopt).Run(glyph);
    return outline;
}
