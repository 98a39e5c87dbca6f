#include "PlugIns/Common/Facets/TextureSheet.h"

#include <algorithm>

using Pixel = ArtPicture::Pixel;

// In one instruction, unlike the arrays' own comparison.
static bool IsSame(const Pixel& a, const Pixel& b)
{
    return std::bit_cast<uint32_t>(a) == std::bit_cast<uint32_t>(b);
}

static int32_t Difference(const Pixel& a, const Pixel& b)
{
    int32_t sum = 0;
    for (size_t i = 0; i < a.size(); ++i)
        sum += std::abs(a[i] - b[i]);
    return sum;
}

// Whether the pixels on both sides are more like one another than like what is between them.
static bool IsLine(const Pixel& before, const Pixel& first, const Pixel& last, const Pixel& behind)
{
    const int32_t contrast = std::min(Difference(before, first), Difference(last, behind));
    return Difference(before, behind) <= contrast && Difference(first, last) < contrast;
}

static Pixel Mean(const Pixel& a, const Pixel& b)
{
    Pixel mean;
    std::ranges::transform(a, b, mean.begin(), [](int32_t x, int32_t y) { return static_cast<uint8_t>((x + y) / 2); });
    return mean;
}

// What becomes of `a` and `b`, which differ.
static Pixel Merged(const Pixel& farBefore, const Pixel& before, const Pixel& a, const Pixel& b, const Pixel& behind,
                    const Pixel& farBehind)
{
    const bool isAPainted = a[0] == 0, isBPainted = b[0] == 0;
    const bool isALine = IsLine(before, a, a, b), isBLine = IsLine(a, b, b, behind);
    if (isALine && (!isBLine || (isAPainted && !isBPainted)))
        return a;
    if (isBLine != isALine || isAPainted != isBPainted)
        return b;
    // A line of two pixels that lie in two pairs goes to the first of these.
    const bool isSplitLine = IsLine(a, b, behind, farBehind) || IsLine(farBefore, before, a, b);
    return isSplitLine ? b : Mean(a, b);
}

// Beyond an edge lies what lies well within it, so that a line along the edge has something on both sides.
static int32_t Within(int32_t size, int32_t place)
{
    constexpr int32_t kInset = 3;
    const int32_t last = size - 1;
    return place < 0 ? std::min(kInset, last) : place > last ? std::max(last - kInset, 0) : place;
}

// Makes the coarser versions of `count` lines along one axis. Pixels of a line are `step` apart, and lines
// `stepAcross`.
static void AddVersions(Pixel* sheet, const SheetAxis& axis, ptrdiff_t step, int32_t count, ptrdiff_t stepAcross)
{
    for (size_t number = 1; number < SheetAxis::kVersions; ++number) {
        const auto [from, fromSize] = axis.At(number - 1);
        const auto [start, size] = axis.At(number);
        for (int32_t place = 0; place < size; ++place) {
            const auto source = [&](int32_t offset) {
                return sheet + (from + Within(fromSize, 2 * place + offset)) * step;
            };
            const Pixel *const farBefore = source(-2), *const before = source(-1), *const a = source(0),
                               *const b = source(1), *const behind = source(2), *const farBehind = source(3);
            Pixel* const merged = sheet + (start + place) * step;
            for (ptrdiff_t i = 0; i < count * stepAcross; i += stepAcross)
                merged[i] =
                    IsSame(a[i], b[i]) ? a[i] : Merged(farBefore[i], before[i], a[i], b[i], behind[i], farBehind[i]);
        }
    }
}

void DrawSheet(const ArtPicture& picture, Pixel* sheet)
{
    constexpr int32_t kRowsAtOnce = SheetAxis::kUnit; // stay in the processor's cache
    const SheetAxis across{picture.width}, up{picture.height};
    const ptrdiff_t width = across.Length();
    for (int32_t row = 0; row < picture.height; ++row)
        std::copy_n(picture.Row(picture.height - 1 - row), picture.width, sheet + row * width);
    for (int32_t row = 0; row < picture.height; row += kRowsAtOnce)
        AddVersions(sheet + row * width, across, 1, kRowsAtOnce, width);
    AddVersions(sheet, up, width, across.Length(), 1);
}
