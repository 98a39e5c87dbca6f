#pragma once

#include "Fonts/TrueType/Bytecode/Opcodes.h"
#include "Fonts/TrueType/Scaler/Scaler.h"

#include <map>
#include <string>

std::string Words(const std::vector<int>& words); // big-endian

// Instructions: an Opcode is one, and a number is pushed.
struct Code {
    Code(Opcode opcode) : bytes(1, char(opcode)) {}
    Code(int number) : bytes(char(kPUSHW) + Words({number})) {}

    std::string bytes;
};
std::string Assemble(const std::vector<Code>& program);

constexpr Opcode operator|(Opcode opcode, int flags)
{
    return Opcode(int(opcode) | flags);
}

using Polygon = std::vector<ScalerVector>;
std::string SimpleGlyphData(const std::vector<Polygon>& contours, const std::vector<Code>& program = {});
std::string CompositeGlyphData(const std::vector<int>& words);

// A font of 1024 units to the em, so that at 16 pixels a unit is 1/64 pixel. Glyph n is 500 + 100 n wide.
struct TinyFont {
    std::string File() const;

    std::vector<std::string> glyphs;
    std::map<std::string, std::string> tables = {}; // beside those that it needs, or in their place
};

// A scaler with a font open. At its end every fetch must have been released.
struct ScalerFixture {
    explicit ScalerFixture(std::string file);
    ~ScalerFixture();

    ScalerError SetSize(double a, double b, double c, double d);
    ScalerError SetSize(double pixels) { return SetSize(pixels, 0, 0, pixels); }
    ScalerError Fit(uint32_t glyph, Hinting hinting = Hinting::on);
    Polygon Points() const; // without the phantom ones

    const std::string file;
    int fetches = 0;
    ScalerState state;
    ScalerError openError;
};

void PrintTo(const ScalerVector& v, std::ostream* out);
