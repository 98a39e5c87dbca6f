#pragma once

class ColorValue;

// What a slider changes of a colour. Strengths run from 0 to 1.
enum class Ink {
    kCyan,
    kMagenta,
    kYellow,
    kBlack,
    kTone, // of a gray: how black it is
    kTint, // of a custom colour
};

float StrengthOf(const ColorValue& color, Ink ink);
void SetStrength(ColorValue& color, Ink ink, float strength);
bool HasInk(const ColorValue& color, Ink ink); // whether a colour of its kind is edited by it
