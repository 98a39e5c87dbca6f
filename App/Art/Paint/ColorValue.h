#pragma once

#include "App/Geometry/View/RgbaColor.h"
#include "App/System/Pooled.h"

#include <cstdint>

class Hasher;
class Pattern;
struct ColorName;

enum ColorKind : uint16_t {
    kColorProcess = 1, // cyan, magenta, yellow and black
    kColorCustom = 2,  // a named colour: the same four at full strength, and a tint
    kColorGray = 3,    // the level lies in c: 0 is black, 1 white
    kColorNone = 4,
};

enum ColorFlag : uint16_t {
    kColorChanged = 0x2, // an entry of the custom colours that users of the colour have yet to follow
};

// A colour as artwork is painted with it, perhaps with a pattern, which it shares with other colours.
//
// Its name has at most 31 characters. A copy is unnamed when there is no memory for the name; AssignFrom
// and Clone can tell.
class ColorValue : public Pooled<ColorValue, 100, 100> {
public:
    ColorValue() = default;
    ColorValue(const ColorValue& other);
    ~ColorValue() { Release(); }
    ColorValue& operator=(const ColorValue& other);

    static ColorValue Gray(float level);
    static ColorValue Process(float c, float m, float y, float k);

    ColorValue* Clone() const;
    int AssignFrom(const ColorValue& other); // 1 when the name could not be kept
    void Release();                          // gives back the name and the pattern

    int SetName(const char* text); // 1 without memory; null and "" take the name away
    const char* GetName() const;   // null without a name
    const char* NameOrEmpty() const { return name ? GetName() : ""; }
    void SetPattern(Pattern* shared);

    // From red, green and blue between 0 and 1. White and black become grays.
    void SetRGB(float red, float green, float blue);
    void TakeComponents(const ColorValue& other); // the four inks only
    void ToProcess();                             // a gray becomes black ink, none becomes black

    RgbaColor ToRGB8() const;
    // As the graphics library paints it, each between 0 and 1. False, with nothing changed, without memory.
    bool GetRenderedRGB(float& red, float& green, float& blue) const;

    // Exactly equal in all that counts for the kind. A custom colour without a name equals nothing.
    bool Equals(const ColorValue& other) const;
    bool NotEquals(const ColorValue& other) const { return !Equals(other); }
    bool SameCustom(const ColorValue& other) const; // whatever their tints
    bool SameComponents(const ColorValue& other) const;
    void AddTo(Hasher& hasher) const; // equal colours add the same
    bool IsBlack() const;
    bool IsWhite() const;

    uint16_t kind = kColorNone;
    uint16_t flags = 0;
    float c = 0;
    float m = 0;
    float y = 0;
    float k = 0;
    float tint = 0;             // of a custom colour, 0 to 1
    Pattern* pattern = nullptr; // one reference to it; SetPattern changes it

private:
    ColorName* name = nullptr;
};
