/*
 * Makes a colour of a shade value and a fill, by the model, shade colour and shares that TakeUp
 * has left in the context. ShadeColor chooses the rule: the diffuse one leads from the shade
 * colour to the fill, and Phong values above the middle go on to the highlight. Both rules first
 * try to express the change as a tint of a custom colour, and otherwise mix process inks.
 */
#include "App/Render/Shading/ShadeContext.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kHighlightStart = kShadeRange / 2; // of the Phong model

ColorValue InProcessInks(ColorValue color)
{
    color.ToProcess();
    return color;
}

ColorValue WithTint(ColorValue color, float tint)
{
    color.tint = tint;
    return color;
}

// A custom colour is shaded by its tint where that can be, so that it stays on one plate.
bool IsCustom(const ColorValue& color)
{
    return color.kind == kColorCustom;
}

ColorValue GrayIfColorless(ColorValue color)
{
    if (color.kind == kColorProcess && color.c == 0 && color.m == 0 && color.y == 0) {
        color.kind = kColorGray;
        // The gray is kept in c and runs against black: k 0.3 becomes 0.7.
        color.c = 1 - color.k;
    }
    return color;
}

} // namespace

ColorValue ShadeContext::ShadeColor(float value, const ColorValue& given) const
{
    // A fill of kind none is replaced by a default colour, so nothing else it may hold gets into
    // the result.
    const ColorValue plainNone;
    const ColorValue& fill = given.kind == kColorNone ? plainNone : given;
    switch (model) {
    case kShadePhong:
        // Phong paint reaches its full fill at 2000, so a value of 1000 is half light here but
        // only a quarter under the diffuse model.
        return GrayIfColorless(value <= kHighlightStart ? ShadeDiffuse(value, fill, kHighlightStart)
                                                        : ShadeHighlight(value, fill));
    case kShadeDiffuse:
        return GrayIfColorless(ShadeDiffuse(value, fill, kShadeRange));
    default:
        return GrayIfColorless(fill);
    }
}

// From the shade colour, as far as the light from all around lets it show, to the fill at `fullLight`.
ColorValue ShadeContext::ShadeDiffuse(float value, const ColorValue& fill, float fullLight) const
{
    ColorValue color = InProcessInks(fill);
    const float light = value / fullLight;
    const float darkest = 1 - ka;
    const float ownBlack = color.k;
    // A fill that is blacker than the darkest shade keeps its own black, so shading never makes it
    // lighter.
    const bool darkens = light < 1 && ownBlack < darkest;
    // With ka 0.2, light 0.25 and no black in the fill, dark is 0.75 * 0.8 = 0.6.
    const float dark = std::clamp(darkens ? (1 - light) * darkest + light * ownBlack : ownBlack, 0.0f, 1.0f);
    color.k = dark;
    // A black or absent shade colour adds no inks of its own, so the black set above is enough.
    if (shadeColor.IsBlack() || shadeColor.kind == kColorNone)
        return color;

    if (fill.IsWhite() && IsCustom(shadeColor))
        return WithTint(shadeColor, dark);
    if (shadeColor.IsWhite() && IsCustom(fill))
        return WithTint(fill, 1 - dark);
    // Both are the same custom colour, so only the tint moves: from 1 towards 0.5, a dark of 0.6
    // gives 0.7.
    if (fill.SameCustom(shadeColor))
        return WithTint(fill, fill.tint + (shadeColor.tint - fill.tint) * dark);

    const ColorValue shade = InProcessInks(shadeColor);
    color.c = color.c * (1 - dark) + dark * shade.c;
    color.m = color.m * (1 - dark) + dark * shade.m;
    color.y = color.y * (1 - dark) + dark * shade.y;
    color.k = std::clamp((shade.k - ka) * (1 - light) + ownBlack * light, 0.0f, 1.0f);
    return color;
}

// From the fill towards white.
ColorValue ShadeContext::ShadeHighlight(float value, const ColorValue& fill) const
{
    // The value must not lie below 2000, or the root is of a negative number; ShadeColor sees to
    // that. With ks 0.8, a value of 2500 gives 0.8 * 0.5 = 0.4.
    const float gloss = ks * std::sqrt((value - kHighlightStart) / (kShadeRange - kHighlightStart));
    if (IsCustom(fill) && shadeColor.IsWhite())
        return WithTint(fill, std::max(1 - gloss * fill.tint, 0.0f));
    if (fill.IsWhite() && IsCustom(shadeColor))
        return WithTint(shadeColor, 0);
    if (fill.SameCustom(shadeColor))
        return WithTint(fill, fill.tint + (shadeColor.tint - fill.tint) * gloss);

    // A gloss of 0.4 takes an ink of 0.5 down to 0.3.
    const auto paled = [gloss](float ink) { return std::max(ink * (1 - gloss), 0.0f); };
    ColorValue color = InProcessInks(fill);
    color.c = paled(color.c);
    color.m = paled(color.m);
    color.y = paled(color.y);
    // With shares of more than one together, a highlight would add black.
    color.k = std::min(std::min(kd, 1 - ks) * color.k + ks * paled(color.k), 1.0f);
    return color;
}
