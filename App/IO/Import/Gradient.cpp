/*
 * Turns a gradient inside a shape into a picture that has the shape's outline. RasterizeGradient
 * moves the shape into ramp space, where the ramp runs along x from the origin, paints the pixels
 * for its bounds there, and moves the finished picture back to the page. GradientDef::Colors
 * spreads the stops into a list of colours, which RampPainter lays down as bands or discs. The
 * pixel budget passes from one call to the next and sets how fine each picture gets. The shape
 * itself is left in ramp space.
 */
#include "App/IO/Import/Gradient.h"

#include "App/Art/ModalUpdate.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// --- Colours

// How far the colour has come at `t` of the way between two stops.
static double Bias(double t, int32_t midpoint)
{
    // Midpoints at either end are pulled in by one, since a half of 0 or 1 would make the lower
    // logarithm 0 and divide by it.
    const double half = std::clamp(midpoint, 1, GradientDef::kWholeRamp - 1) / double{GradientDef::kWholeRamp};
    // The exponent is chosen so that the colour is half way at the midpoint: for 0.75 it is about
    // 2.41, and 0.75 to that power is 0.5. A midpoint of 0.25 uses the same curve mirrored, and
    // 0.5 gives a straight line.
    const double exponent = std::log(0.5) / std::log(std::max(half, 1 - half));
    return half > 0.5 ? std::pow(t, exponent) : 1 - std::pow(1 - t, exponent);
}

std::vector<ColorValue> GradientDef::Colors() const
{
    if (stops.empty())
        return {};
    const int32_t first = stops.front().rampPoint;
    const int32_t last = stops.back().rampPoint;
    // One colour for each ramp point from the first stop up to, but without, the last: stops at 10
    // and 60 give 50 colours, and index 0 stands for point 10. A single stop gives none, which
    // Paint treats like a missing gradient.
    std::vector<ColorValue> colors(std::max(last - first, 0), ColorValue::Process(0, 0, 0, 0));
    for (std::size_t stop = 0; stop + 1 < stops.size(); ++stop) {
        const GradientStop& from = stops[stop];
        const GradientStop& to = stops[stop + 1];
        // One less than the distance, so that the last point before the next stop reaches its full
        // colour: from 0 to 5 the steps are 0, 0.25, 0.5, 0.75 and 1. Neighbouring or equal stops
        // would otherwise lead to a division by zero or less.
        const double lastStep = std::max(to.rampPoint - from.rampPoint - 1, 1);
        // The limits keep the index inside the list even if stops between the outer two are out of
        // order.
        for (int32_t point = std::max(from.rampPoint, first); point < std::min(to.rampPoint, last); ++point) {
            const double t = Bias((point - from.rampPoint) / lastStep, from.midpoint);
            const auto ink = [&](int i) { return static_cast<float>(std::lerp(from.inks[i], to.inks[i], t)); };
            colors[point - first] = ColorValue::Process(ink(0), ink(1), ink(2), ink(3));
        }
    }
    return colors;
}

double GradientPixelBudget::TakeResolution(double area)
{
    constexpr double kShareOfOne = 1.0 / 8;
    constexpr double kFewestPixels = 64 * 64;
    // A picture gets an eighth of what is left, but no less than 4096 pixels and no more than one
    // for each unit of area. With 80000 left, an area of 200 by 200 gets 10000 pixels, a
    // resolution of 0.5. The lower limit still holds once the budget has gone below zero. The area
    // must be greater than 0.
    const double pixels = std::min(area, std::max(pixelsLeft * kShareOfOne, kFewestPixels));
    pixelsLeft -= pixels;
    return std::sqrt(pixels / area);
}

// --- The picture

namespace {

constexpr float kMargin = 3;       // around the shape
constexpr float kFarthest = 16000; // from the ramp's origin: a port can still draw there

// Paints in ramp space, where the ramp runs from the origin along x.
class RampPainter {
public:
    RampPainter(GfxPort& port, const IntRect& area, float length) : port(port), area(area), length(length) {}

    void Paint(const GradientDef* gradient)
    {
        const std::vector<ColorValue> colors = gradient ? gradient->Colors() : std::vector<ColorValue>();
        if (colors.empty())
            return PaintBand(ColorValue::Gray(1), area.left, area.right);
        // The last colour covers the whole area first and so remains wherever the ramp has ended.
        PaintBand(colors.back(), area.left, area.right);
        if (gradient->isRadial)
            PaintDiscs(colors, gradient->stops.front().rampPoint);
        else
            PaintBands(colors, gradient->stops.front().rampPoint);
    }

private:
    double PlaceOf(int32_t rampPoint) const
    {
        return static_cast<double>(length) * rampPoint / GradientDef::kWholeRamp;
    }

    void PaintBand(const ColorValue& color, double from, double to)
    {
        // Both edges are rounded in the same way, so neighbouring bands meet without a gap or an
        // overlap. A band that rounds to nothing is left out.
        const auto inside = [this](double x) { return std::clamp(SaturatingInt(x), area.left, area.right); };
        if (inside(from) == inside(to))
            return;
        port.SetColor(color);
        port.FillRect({inside(from), area.top, inside(to), area.bottom});
    }

    void PaintBands(const std::vector<ColorValue>& colors, int32_t firstPoint)
    {
        for (auto i = static_cast<int32_t>(colors.size()); i-- > 0;)
            PaintBand(colors[i], PlaceOf(firstPoint + i), PlaceOf(firstPoint + i + 1));
        // What lies before the ramp takes the first colour. With a negative length the ramp runs
        // towards smaller x, so that part is on the right.
        PaintBand(colors.front(), length < 0 ? area.right : area.left, PlaceOf(firstPoint));
    }

    void PaintDiscs(const std::vector<ColorValue>& colors, int32_t firstPoint)
    {
        // The discs go from the last colour to the first, which for a ramp from the origin means
        // from the largest to the smallest, each leaving a ring of the one before. The limit on
        // the radius of 32000 hides nothing: the corners of an area that passed CanBeDrawn are
        // less than 22628 away.
        for (auto i = static_cast<int32_t>(colors.size()); i-- > 0;)
            PaintDisc(colors[i],
                      static_cast<float>(std::min<double>(std::fabs(PlaceOf(firstPoint + i)), 2 * kFarthest)));
    }

    void PaintDisc(const ColorValue& color, float radius)
    {
        constexpr double kQuarter = std::numbers::pi / 2;
        if (radius == 0)
            return;
        ArtPath disc({1, 0});
        for (int quarter = 0; quarter < 4; ++quarter) {
            Bezier2D arc;
            arc.SetUnitArc(quarter * kQuarter, (quarter + 1) * kQuarter);
            disc.path.AppendNew(new BezierSegment2D(arc));
        }
        disc.Scale({radius, radius});
        disc.FillWithColor(port, color);
    }

    GfxPort& port;
    const IntRect area; // its top is the greater y
    const float length;
};

Matrix4 RampToPage(const GradientPlace& place)
{
    Matrix4 matrix;
    matrix.RotateZ(place.angle);
    matrix.Translate(place.origin.x, place.origin.y, 0);
    return matrix * place.matrix;
}

// The inverse of RampToPage, with each step undone in the opposite order. A change to one needs
// the matching change to the other.
Matrix4 PageToRamp(const GradientPlace& place)
{
    Matrix4 matrix = place.matrix;
    matrix.Invert();
    matrix.Translate(-place.origin.x, -place.origin.y, 0);
    matrix.RotateZ(-place.angle);
    return matrix;
}

bool CanBeDrawn(const Rect2D& bounds)
{
    // A coordinate that is not a number fails this comparison too and is refused.
    return std::ranges::all_of(std::array{bounds.x0, bounds.y0, bounds.x1, bounds.y1},
                               [](float coordinate) { return std::fabs(coordinate) < kFarthest; });
}

// False without memory.
bool PaintPixels(RasterArt& picture, const IntRect& area, const GradientDef* gradient, float length,
                 GradientPixelBudget& budget)
{
    const double width = area.right - area.left;
    const double height = area.top - area.bottom;
    const double resolution = budget.TakeResolution(width * height);
    // Thin shapes at a low resolution still get at least one pixel each way.
    const auto pixelsOf = [resolution](double side) { return std::max(SaturatingInt(side * resolution), 1); };
    RasterData* const pixels = new RasterData;
    if (!pixels)
        return false;
    picture.RegisterRaster(pixels);
    // The picture holds the raster from here on, which is why the pointer can still be used below.
    pixels->Release();
    if (!pixels->AllocateRGB(pixelsOf(width), pixelsOf(height)))
        return false;
    // The unit square of the picture, with y from 0 down to -1, is stretched over the area and
    // hung from its top left corner.
    picture.imageMatrix.Scale(width, height, 1);
    picture.imageMatrix.Translate(area.left, area.top, 0);

    const std::unique_ptr<GfxPort> port(NewGfxPortForRaster ? NewGfxPortForRaster(*pixels) : nullptr);
    if (!port)
        return false;
    Matrix4 toPixels;
    toPixels.Translate(-area.left, -area.top, 0);
    // Rows count downwards while y grows upwards, so y is turned over: with top 100, bottom 0 and
    // 50 rows, y = 100 falls on row 0 and y = 0 on 50. The real pixel counts are used, since they
    // were rounded.
    toPixels.Scale(pixels->Width() / width, -pixels->Height() / height, 1);
    const ModalUpdate update(*port);
    port->SetMatrix(toPixels);
    RampPainter(*port, area, length).Paint(gradient);
    return !port->HasLackedMemory();
}

// Answers non-zero on failure. A shape that is not a plain path gets a rectangle of its bounds,
// margin included.
int TakeOutline(RasterArt& picture, const Art& shape, const Rect2D& bounds)
{
    if (shape.GetType() == kTypeArtPath)
        return picture.SetPath(static_cast<const ArtPath&>(shape).path);
    return picture.SetRectangle(bounds.x0, bounds.y0, bounds.x1, bounds.y1);
}

} // namespace

std::unique_ptr<RasterArt> RasterizeGradient(Art& shape, const GradientDef* gradient, const GradientPlace& place,
                                             GradientPixelBudget& budget, bool& failed)
{
    shape.Transform(PageToRamp(place), false);
    Rect2D bounds = shape.ExactBounds();
    bounds = {bounds.x0 - kMargin, bounds.y0 - kMargin, bounds.x1 + kMargin, bounds.y1 + kMargin};
    // Here `failed` keeps the value the caller gave it, so a null answer without failure means
    // that the shape lies too far out to be drawn.
    if (!CanBeDrawn(bounds))
        return nullptr;
    const IntRect area = {SaturatingInt(bounds.x0), SaturatingInt(std::nearbyint(bounds.y1)),
                          SaturatingInt(std::nearbyint(bounds.x1)), SaturatingInt(bounds.y0)};

    std::unique_ptr<RasterArt> picture(new RasterArt);
    failed = !picture || TakeOutline(*picture, shape, bounds) ||
             !PaintPixels(*picture, area, gradient, place.length, budget);
    if (failed)
        return nullptr;
    picture->Transform(RampToPage(place), false);
    return picture;
}
