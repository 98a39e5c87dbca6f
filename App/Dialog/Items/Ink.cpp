/*
 * Reads and writes the one float of a colour that an ink stands for, found through a table in the
 * order of the enumerators. Tone shares a component with cyan but is stored inverted: a strength
 * of 0.25 is kept as 0.75.
 */
#include "App/Dialog/Items/Ink.h"

#include "App/Art/Paint/ColorValue.h"

static float ColorValue::*ComponentOf(Ink ink)
{
    constexpr float ColorValue::*kComponents[] = {&ColorValue::c, &ColorValue::m, &ColorValue::y,
                                                  &ColorValue::k, &ColorValue::c, &ColorValue::tint};
    return kComponents[static_cast<int>(ink)];
}

float StrengthOf(const ColorValue& color, Ink ink)
{
    const float component = color.*ComponentOf(ink);
    return ink == Ink::kTone ? 1 - component : component;
}

void SetStrength(ColorValue& color, Ink ink, float strength)
{
    color.*ComponentOf(ink) = ink == Ink::kTone ? 1 - strength : strength;
}

bool HasInk(const ColorValue& color, Ink ink)
{
    return color.kind == (ink == Ink::kTone ? kColorGray : ink == Ink::kTint ? kColorCustom : kColorProcess);
}
