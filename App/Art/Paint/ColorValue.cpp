/*
 * Stores, copies, converts and compares colours whose components are read according to their kind.
 * In a gray, c is light and 1 is white; in process and custom colours the components are ink and 0
 * is none. Copies go through AssignFrom, which gives each colour its own name but shares the
 * pattern by reference count. Whoever changes the kind must therefore convert the components as
 * well, as SetRGB and ToProcess do.
 */
#include "App/Art/Paint/ColorValue.h"

#include "App/Art/ModalUpdate.h"
#include "App/Art/Paint/Hasher.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/View/GfxPort.h"

#include <algorithm>
#include <cstring>
#include <memory>

struct ColorName : Pooled<ColorName, 100, 100> {
    static constexpr std::size_t kMostCharacters = 31;

    char text[kMostCharacters + 1];
};

// The default constructor runs first because AssignFrom looks at the name and pattern that are
// already here.
ColorValue::ColorValue(const ColorValue& other) : ColorValue()
{
    AssignFrom(other);
}

ColorValue& ColorValue::operator=(const ColorValue& other)
{
    AssignFrom(other);
    return *this;
}

ColorValue ColorValue::Gray(float level)
{
    ColorValue color;
    color.kind = kColorGray;
    color.c = level;
    return color;
}

ColorValue ColorValue::Process(float c, float m, float y, float k)
{
    ColorValue color;
    color.kind = kColorProcess;
    color.c = c;
    color.m = m;
    color.y = y;
    color.k = k;
    return color;
}

ColorValue* ColorValue::Clone() const
{
    std::unique_ptr<ColorValue> copy(new ColorValue);
    // Here the answer of AssignFrom counts, so a copy that found no memory for its name is deleted
    // and null is returned.
    return copy && copy->AssignFrom(*this) == 0 ? copy.release() : nullptr;
}

int ColorValue::AssignFrom(const ColorValue& other)
{
    kind = other.kind;
    flags = other.flags;
    tint = other.tint;
    TakeComponents(other);
    SetPattern(other.pattern);
    // Comes last because only the name can fail; everything else has been copied by then.
    return SetName(other.GetName());
}

void ColorValue::Release()
{
    SetName(nullptr);
    SetPattern(nullptr);
}

int ColorValue::SetName(const char* text)
{
    if (!text || !*text) {
        delete name;
        name = nullptr;
        return 0;
    }
    // A buffer that is there is used again, so only a first name needs memory.
    if (!name)
        name = new ColorName;
    if (!name)
        return 1;
    // Longer names are cut to 31 bytes, which leaves the last of the 32 for the terminating zero.
    const std::size_t length = strnlen(text, ColorName::kMostCharacters);
    std::memmove(name->text, text, length); // the text may be this name
    name->text[length] = 0;
    return 0;
}

const char* ColorValue::GetName() const
{
    return name ? name->text : nullptr;
}

void ColorValue::SetPattern(Pattern* shared)
{
    // Retaining comes before releasing: if both are the same pattern, its last reference might
    // otherwise go first.
    if (shared)
        shared->Retain();
    if (pattern)
        pattern->Release();
    pattern = shared;
}

void ColorValue::SetRGB(float red, float green, float blue)
{
    SetName(nullptr);
    kind = kColorProcess;
    tint = 0;
    c = 1 - red;
    m = 1 - green;
    y = 1 - blue;
    k = 0;
    const bool isWhite = c == 0 && m == 0 && y == 0;
    const bool isBlack = c == 1 && m == 1 && y == 1;
    // Only the two ends become gray: RGB 0, 0, 0 gives inks of 1 and then gray 0, while RGB 0.5,
    // 0.5, 0.5 stays a process colour with inks of 0.5.
    if (isWhite || isBlack) {
        kind = kColorGray;
        c = isWhite ? 1 : 0;
    }
}

void ColorValue::TakeComponents(const ColorValue& other)
{
    c = other.c;
    m = other.m;
    y = other.y;
    k = other.k;
}

void ColorValue::ToProcess()
{
    switch (kind) {
    case kColorProcess:
        return;
    case kColorCustom:
        // The tint is worked into the inks, so c 0.8 at tint 0.5 becomes 0.4; the tint itself is
        // cleared below.
        c *= tint;
        m *= tint;
        y *= tint;
        k *= tint;
        break;
    default:
        // Reads c before the next line clears it: gray 0.75 becomes k 0.25, and a colour of kind
        // kColorNone becomes full black.
        k = kind == kColorGray ? 1 - c : 1;
        c = m = y = 0;
    }
    SetName(nullptr);
    tint = 0;
    kind = kColorProcess;
}

static uint8_t ToByte(float level)
{
    // The fraction is dropped, so 0.5 gives 127.
    return static_cast<uint8_t>(255.0 * (level > 0 ? std::min(level, 1.0f) : 0)); // what is no number is 0 too
}

RgbaColor ColorValue::ToRGB8() const
{
    switch (kind) {
    case kColorProcess:
    case kColorCustom: {
        const float strength = kind == kColorCustom ? tint : 1; // the black is taken at its full strength
        // Inks can add up to more than 1: c 0.8 with k 0.5 gives -0.3, which ToByte raises to 0.
        const auto light = [&](float ink) { return ToByte(1 - (k + strength * ink)); };
        return {light(c), light(m), light(y), 255};
    }
    case kColorGray:
        return {ToByte(c), ToByte(c), ToByte(c), 255};
    default:
        return {0, 0, 0, 255};
    }
}

// Other kinds than gray are painted into a single pixel and read back, so the result is what the
// graphics library makes of them. The arguments are untouched if there is no pixel or port, but
// are already set when the last line answers false.
bool ColorValue::GetRenderedRGB(float& red, float& green, float& blue) const
{
    if (kind == kColorGray) {
        red = green = blue = c;
        return true;
    }
    RasterData pixel;
    if (!pixel.AllocateRGB(1, 1) || !NewGfxPortForRaster)
        return false;
    const std::unique_ptr<GfxPort> port(NewGfxPortForRaster(pixel));
    if (!port)
        return false;
    {
        // The block ends the modal update before the pixel is read.
        const ModalUpdate update(*port);
        port->SetColor(*this);
        port->FillRect({0, 0, 1, 1});
    }
    constexpr double kLevel = 1.0 / 255;
    red = static_cast<float>(pixel.pixels[1] * kLevel);
    green = static_cast<float>(pixel.pixels[2] * kLevel);
    blue = static_cast<float>(pixel.pixels[3] * kLevel);
    return !port->HasLackedMemory();
}

bool ColorValue::SameComponents(const ColorValue& other) const
{
    return c == other.c && m == other.m && y == other.y && k == other.k;
}

static bool IsSameName(const ColorValue& a, const ColorValue& b)
{
    // Two missing names are not the same, so nameless custom colours match nothing.
    return a.GetName() && b.GetName() && std::strcmp(a.GetName(), b.GetName()) == 0;
}

bool ColorValue::Equals(const ColorValue& other) const
{
    // Patterns are compared by address, so equal contents in two pattern objects do not count.
    if (pattern != other.pattern || kind != other.kind)
        return false;
    switch (kind) {
    case kColorNone:
        return true;
    case kColorGray:
        // What m, y and k hold is ignored in a gray, and AddTo leaves them out for the same
        // reason.
        return c == other.c;
    case kColorProcess:
        return SameComponents(other);
    default:
        return SameComponents(other) && tint == other.tint && IsSameName(*this, other);
    }
}

void ColorValue::AddTo(Hasher& hasher) const
{
    // Tint, name and pattern are left out of the hash. Colours that differ only there get the same
    // one, and Equals has to tell them apart.
    hasher.Add(kind);
    if (kind == kColorNone)
        return;
    hasher.AddFloat(c);
    if (kind == kColorGray)
        return;
    hasher.AddFloat(m);
    hasher.AddFloat(y);
    hasher.AddFloat(k);
}

bool ColorValue::SameCustom(const ColorValue& other) const
{
    // The tint is not compared, so two strengths of one named colour are the same here.
    return kind == kColorCustom && other.kind == kColorCustom && SameComponents(other) && IsSameName(*this, other);
}

bool ColorValue::IsBlack() const
{
    switch (kind) {
    case kColorProcess:
        // Full black ink is enough by itself; without it all three others must be exactly 1, so
        // 0.99 does not count.
        return k == 1 || (c == 1 && m == 1 && y == 1);
    case kColorCustom:
        return k == 1 || (tint * c == 1 && tint * m == 1 && tint * y == 1);
    default:
        return kind == kColorGray && c == 0;
    }
}

bool ColorValue::IsWhite() const
{
    switch (kind) {
    case kColorProcess:
        return c == 0 && m == 0 && y == 0 && k == 0;
    case kColorCustom:
        return tint * c == 0 && tint * m == 0 && tint * y == 0 && tint * k == 0;
    // A colour of kind kColorNone is neither white nor black.
    default:
        return kind == kColorGray && c == 1;
    }
}
