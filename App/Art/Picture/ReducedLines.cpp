#include "App/Art/Picture/ReducedLines.h"

#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <vector>

namespace {

constexpr int32_t kFaint = 8;       // levels of brightness, of 255, that nobody misses
constexpr float kWidestLine = 1.4f; // reduced pixels, of the line's full strength

// --- Pixels and their brightness

using Pixel = uint32_t; // red, green and blue follow its lowest byte

Pixel PixelAt(const uint8_t* row, int32_t x)
{
    Pixel pixel;
    std::memcpy(&pixel, row + sizeof pixel * x, sizeof pixel);
    return pixel;
}

Pixel Mix(Pixel pixel, Pixel other, float share)
{
    Pixel mixed = pixel & 255;
    for (const int shift : {8, 16, 24}) {
        const auto from = static_cast<float>(pixel >> shift & 255), to = static_cast<float>(other >> shift & 255);
        mixed |= static_cast<Pixel>(from + (to - from) * share + 0.5f) << shift;
    }
    return mixed;
}

// A pixel's colors below its brightness, so that the darkest of several is the least.
using Shade = uint32_t;
constexpr Shade kDarkest = 0, kLightest = ~kDarkest;

Shade ShadeOf(Pixel pixel)
{
    const uint32_t red = pixel >> 8 & 255, green = pixel >> 16 & 255, blue = pixel >> 24;
    return (5 * red + 9 * green + 2 * blue) >> 4 << 24 | pixel >> 8;
}

Pixel PixelOf(Shade shade)
{
    return shade << 8;
}

int32_t BrightnessOf(Shade shade)
{
    return static_cast<int32_t>(shade >> 24);
}

struct Contrast {
    void Include(const Contrast& other)
    {
        darkest = std::min(darkest, other.darkest);
        lightest = std::max(lightest, other.lightest);
    }
    int32_t Dark() const { return BrightnessOf(darkest); }
    int32_t Light() const { return BrightnessOf(lightest); }
    int32_t Range() const { return Light() - Dark(); }

    Shade darkest = kLightest, lightest = kDarkest;
};

// The place of a reduced pixel, or of several.
struct Place {
    Contrast before, after;
};

// --- Lines

// What is thin in a place, and what it lies on. Where it is dark, contrast was lost on the dark side. Where both sides
// have lost some, too much lies there to be told apart.
struct Line {
    explicit Line(const Place& place)
    {
        const int32_t lostDark = place.after.Dark() - place.before.Dark();
        const int32_t lostLight = place.before.Light() - place.after.Light();
        isDark = lostDark > lostLight;
        ground = isDark ? place.after.Light() : place.after.Dark();
        before = std::abs((isDark ? place.before.Dark() : place.before.Light()) - ground);
        after = std::abs((isDark ? place.after.Dark() : place.after.Light()) - ground);
        lost = static_cast<float>(std::abs(lostDark - lostLight)) / static_cast<float>(place.before.Range());
    }

    // By how much of itself its contrast is to grow where all that lies across it adds up to `across`.
    float Growth(int32_t across) const
    {
        if (after == 0 || across == 0)
            return 0;
        // An edge loses up to a sixth, and a line a pixel wide at least a third.
        const float share = std::clamp(6 * lost - 1, 0.f, 1.f);
        const auto whole = static_cast<float>(before);
        return std::max(std::min(share * (whole / static_cast<float>(after) - 1),
                                 kWidestLine * whole / static_cast<float>(across) - 1),
                        0.f);
    }

    bool isDark;
    int32_t ground;        // its brightness
    int32_t before, after; // how far the line's differs from it
    float lost;            // of the contrast
};

// Where the pixels begin that lie in the place of each reduced one, and where the last of them end.
std::vector<int32_t> StartsOf(int32_t length, int32_t reducedLength)
{
    std::vector<int32_t> starts(reducedLength + 1);
    for (int32_t i = 0; i <= reducedLength; ++i)
        starts[i] = static_cast<int32_t>(static_cast<double>(i) * length / reducedLength + 0.5);
    return starts;
}

class LineRestorer {
public:
    LineRestorer(const RasterData& pixels, RasterData& reduced)
        : pixels(pixels),
          reduced(reduced),
          columns(StartsOf(pixels.Width(), reduced.Width())),
          rows(StartsOf(pixels.Height(), reduced.Height())),
          width(reduced.Width()),
          height(reduced.Height())
    {
        places.fill(std::vector<Place>(width));
    }

    void Run()
    {
        Collect(0);
        for (int32_t y = 0; y < height; ++y) {
            if (y + 1 < height)
                Collect(y + 1);
            RestoreRow(y);
        }
    }

private:
    std::vector<Place>& PlacesOf(int32_t y) { return places[y % places.size()]; }

    // Only a pixel that differs from one beside it may have lost something.
    void Collect(int32_t y)
    {
        const uint8_t* const row = reduced.Row(y);
        const uint8_t* const above = reduced.Row(std::max(y - 1, 0));
        const uint8_t* const below = reduced.Row(std::min(y + 1, height - 1));
        std::vector<Place>& collected = PlacesOf(y);
        for (int32_t x = 0; x < width; ++x) {
            const Pixel pixel = PixelAt(row, x);
            const Shade shade = ShadeOf(pixel);
            collected[x] = {{shade, shade}, {shade, shade}};
            if (pixel != PixelAt(row, std::max(x - 1, 0)) || pixel != PixelAt(row, std::min(x + 1, width - 1)) ||
                pixel != PixelAt(above, x) || pixel != PixelAt(below, x))
                LookInto(x, y, collected[x].before);
        }
    }

    void LookInto(int32_t x, int32_t y, Contrast& contrast) const
    {
        for (int32_t v = rows[y]; v < rows[y + 1]; ++v) {
            const uint8_t* const row = pixels.Row(v);
            for (int32_t u = columns[x]; u < columns[x + 1]; ++u) {
                const Shade shade = ShadeOf(PixelAt(row, u));
                contrast.Include({shade, shade});
            }
        }
    }

    void RestoreRow(int32_t y)
    {
        const std::vector<Place>& row = PlacesOf(y);
        for (int32_t x = 0; x < width; ++x) {
            if (row[x].before.Range() < kFaint)
                continue;
            uint8_t* const at = reduced.Row(y) + sizeof(Pixel) * x;
            const Pixel restored = Restored(PixelAt(at, 0), x, y);
            std::memcpy(at, &restored, sizeof restored);
        }
    }

    // Takes more of the darkest, or the lightest, that lay in its place.
    Pixel Restored(Pixel pixel, int32_t x, int32_t y)
    {
        const Line line(Around(x, y));
        const Contrast& own = PlacesOf(y)[x].before;
        const Shade extreme = line.isDark ? own.darkest : own.lightest;
        const int32_t possible = std::abs(BrightnessOf(extreme) - BrightnessAt(x, y));
        if (possible == 0)
            return pixel;
        const float wanted = line.Growth(Across(x, y, line.ground)) * static_cast<float>(Strength(x, y, line.ground));
        return Mix(pixel, PixelOf(extreme), std::min(wanted / static_cast<float>(possible), 1.f));
    }

    Place Around(int32_t x, int32_t y)
    {
        Place all;
        for (int32_t v = std::max(y - 1, 0); v <= std::min(y + 1, height - 1); ++v) {
            for (int32_t u = std::max(x - 1, 0); u <= std::min(x + 1, width - 1); ++u) {
                all.before.Include(PlacesOf(v)[u].before);
                all.after.Include(PlacesOf(v)[u].after);
            }
        }
        return all;
    }

    int32_t BrightnessAt(int32_t x, int32_t y) { return PlacesOf(y)[x].after.Dark(); }

    // How far a pixel stands out from the ground. Beyond the picture is nothing else.
    int32_t Strength(int32_t x, int32_t y, int32_t ground)
    {
        const bool isInside = x >= 0 && x < width && y >= 0 && y < height;
        return isInside ? std::abs(BrightnessAt(x, y) - ground) : 0;
    }

    // Of the pixel and those on both sides, in the direction in which that is less.
    int32_t Across(int32_t x, int32_t y, int32_t ground)
    {
        return Strength(x, y, ground) + std::min(Strength(x - 1, y, ground) + Strength(x + 1, y, ground),
                                                 Strength(x, y - 1, ground) + Strength(x, y + 1, ground));
    }

    const RasterData& pixels;
    RasterData& reduced;
    const std::vector<int32_t> columns, rows;
    const int32_t width, height;
    std::array<std::vector<Place>, 3> places; // of the last rows that were collected
};

} // namespace

void RestoreLines(const RasterData& pixels, RasterData& reduced)
{
    LineRestorer(pixels, reduced).Run();
}
