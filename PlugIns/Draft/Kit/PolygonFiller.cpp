#include "PlugIns/Draft/Kit/PolygonFiller.h"

#include "PlugIns/Common/PixelBehind.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace {

// From its upper end, so that both polygons beside it find the same pixels.
class Edge {
public:
    Edge(const ScreenVertex& top, const ScreenVertex& bottom)
        : x(top.x),
          y(top.y - 0.5f),
          slope((bottom.x - top.x) / (bottom.y - top.y))
    {
    }
    float At(int32_t row) const { return x + slope * (static_cast<float>(row) - y); }

private:
    float x, y, slope;
};

float DoubleArea(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c)
{
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
}

// Spans are drawn four pixels at a time.
constexpr int32_t kLanes = 4;
using Floats = float __attribute__((vector_size(kLanes * sizeof(float))));
using Ints = int32_t __attribute__((vector_size(kLanes * sizeof(int32_t))));

// Also what is no number stays within the limits.
Ints Limited(Floats values, float most)
{
    const Floats positive = values > 0 ? values : 0;
    return __builtin_convertvector(positive < most ? positive : most, Ints);
}

Ints Lit(Ints colors, Floats light)
{
    const auto channel = [&](int place) {
        return Limited(__builtin_convertvector(colors >> place & 255, Floats) * light, 255) << place;
    };
    return channel(16) | channel(8) | channel(0);
}

Ints TexelsAt(const KitTexture& texture, Floats uTimesW, Floats vTimesW, Floats w)
{
    constexpr float kSide = KitTexture::kSide;
    const Floats scale = kSide / w;
    const Ints index = Limited(vTimesW * scale, kSide - 1) * KitTexture::kSide + Limited(uTimesW * scale, kSide - 1);
    const auto at = [&](int lane) { return static_cast<int32_t>(texture.texels[index[lane]]); };
    return Ints{at(0), at(1), at(2), at(3)};
}

Ints ColorsOf(Ints texels)
{
    const Ints high = (texels & 0x7C00) << 9 | (texels & 0x3E0) << 6 | (texels & 0x1F) << 3;
    return high | (high >> 5 & 0x070707);
}

bool IsAny(Ints mask)
{
    const auto halves = std::bit_cast<std::array<uint64_t, 2>>(mask);
    return (halves[0] | halves[1]) != 0;
}

// Of the lanes as many as the row has room for.
void CopyLanes(void* to, const void* from, int32_t room)
{
    if (room >= kLanes) [[likely]]
        std::memcpy(to, from, sizeof(Ints));
    else
        std::memcpy(to, from, room * sizeof(int32_t));
}

} // namespace

void PolygonFiller::Begin(const KitImage& target, KitColor background)
{
    image = target;
    nearness.assign(static_cast<size_t>(image.width) * image.height, -INFINITY);
    for (int32_t y = 0; y < image.height; ++y)
        std::fill_n(image.pixels + y * image.stride, image.width, background);
}

bool PolygonFiller::TakePlanes(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c)
{
    const float perArea = 1 / DoubleArea(a, b, c);
    if (!std::isfinite(perArea))
        return false;
    origin = a;
    for (size_t i = 0; i < perColumn.size(); ++i) {
        const float toB = (b.values[i] - a.values[i]) * perArea, toC = (c.values[i] - a.values[i]) * perArea;
        perColumn[i] = toB * (c.y - a.y) - toC * (b.y - a.y);
        perRow[i] = toC * (b.x - a.x) - toB * (c.x - a.x);
    }
    return true;
}

void PolygonFiller::FillSpan(int32_t y, int32_t left, int32_t right, const KitLook& look)
{
    using enum ScreenVertex::Value;
    const ScreenVertex::Values step = perColumn;
    const float across = static_cast<float>(left) + 0.5f - origin.x, down = static_cast<float>(y) + 0.5f - origin.y;
    ScreenVertex::Values start;
    for (size_t i = 0; i < start.size(); ++i)
        start[i] = origin.values[i] + step[i] * across + perRow[i] * down;

    const int32_t width = image.width;
    KitColor* const pixels = image.pixels + y * image.stride;
    float* const nearest = nearness.data() + static_cast<size_t>(y) * width;
    const KitTexture* const texture = look.texture.get();
    const auto fill = static_cast<int32_t>(look.color), isFilled = look.isFilled ? -1 : 0; // as a mask
    Floats fromLeft = {0, 1, 2, 3};
    for (int32_t x = left; x < right; x += kLanes, fromLeft += kLanes) {
        const auto value = [&](int i) { return start[i] + step[i] * fromLeft; };
        Floats depths = {};
        CopyLanes(&depths, nearest + x, width - x);
        Ints shows = (value(kNearness) > depths) & (fromLeft < static_cast<float>(right - left));
        if (!IsAny(shows))
            continue;
        const Ints texels = texture ? TexelsAt(*texture, value(kUTimesW), value(kVTimesW), value(kW)) : Ints{};
        const Ints colors = texels != 0 ? ColorsOf(texels) : fill;
        shows &= (texels != 0) | isFilled;

        Ints drawn = {};
        CopyLanes(&drawn, pixels + x, width - x);
        drawn = shows ? Lit(colors, value(kLight)) : drawn;
        depths = shows ? value(kNearness) : depths;
        CopyLanes(pixels + x, &drawn, width - x);
        CopyLanes(nearest + x, &depths, width - x);
    }
}

void PolygonFiller::FillTriangle(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c,
                                 const KitLook& look)
{
    const ScreenVertex *top = &a, *middle = &b, *bottom = &c;
    if (middle->y < top->y)
        std::swap(top, middle);
    if (bottom->y < middle->y)
        std::swap(middle, bottom);
    if (middle->y < top->y)
        std::swap(top, middle);
    const int32_t first = PixelBehind(top->y, image.height), end = PixelBehind(bottom->y, image.height);
    const auto [least, most] = std::minmax({a.x, b.x, c.x});
    if (first >= end || PixelBehind(least, image.width) == PixelBehind(most, image.width) || !TakePlanes(a, b, c))
        return;

    const int32_t bend = PixelBehind(middle->y, image.height);
    const Edge whole(*top, *bottom), upper(*top, *middle), lower(*middle, *bottom);
    for (int32_t y = first; y < end; ++y) {
        const int32_t one = PixelBehind(whole.At(y), image.width);
        const int32_t other = PixelBehind((y < bend ? upper : lower).At(y), image.width);
        if (one != other)
            FillSpan(y, std::min(one, other), std::max(one, other), look);
    }
}

void PolygonFiller::FillPolygon(std::span<const ScreenVertex> vertices, const KitLook& look)
{
    if (vertices.size() < 3)
        return;
    // The planes are the more exact, the larger the triangle that they are taken from.
    const ScreenVertex& a = vertices.front();
    const ScreenVertex& b = *std::ranges::max_element(
        vertices, {}, [&](const ScreenVertex& v) { return std::fabs(v.x - a.x) + std::fabs(v.y - a.y); });
    const ScreenVertex& c =
        *std::ranges::max_element(vertices, {}, [&](const ScreenVertex& v) { return std::fabs(DoubleArea(a, b, v)); });
    if (!TakePlanes(a, b, c))
        return;

    crossings.clear();
    for (const ScreenVertex* from = &vertices.back(); const ScreenVertex& to : vertices) {
        const ScreenVertex &top = from->y < to.y ? *from : to, &bottom = from->y < to.y ? to : *from;
        const Edge edge(top, bottom);
        for (int32_t y = PixelBehind(top.y, image.height), end = PixelBehind(bottom.y, image.height); y < end; ++y)
            crossings.push_back({y, PixelBehind(edge.At(y), image.width)});
        from = &to;
    }
    std::ranges::sort(crossings);
    for (size_t i = 1; i < crossings.size(); i += 2)
        FillSpan(crossings[i].y, crossings[i - 1].x, crossings[i].x, look);
}
