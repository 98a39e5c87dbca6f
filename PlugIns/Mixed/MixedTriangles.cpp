/*
 * Maps a source picture onto triangles by carrying texel, normal and depth from the corners to
 * each pixel. MixedDrawTriangle clips at the near plane, projects the corners and stores the
 * result in `triangles`. ReduceSource belongs after the last triangle and before DrawAll, for it
 * measures the stored triangles and then rewrites their texels. DrawAll cuts the destination into
 * bands of rows and takes every triangle through each band: slopes, rows, spans, and at last
 * groups of lanes that are tested for depth and shaded. While it runs the triangles are only read,
 * and each band writes its own rows of pixels and depths, so no lock is needed.
 */
#include "PlugIns/Mixed/MixedTriangles.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PixelBehind.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Common/ShareOut.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVPathSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <string_view>
#include <utility>

namespace {

// The work shared out here needs no memory of its own for a thread, so only the number of rooms
// counts. Even an empty struct has its own address in an array, and by that DrawAll knows the
// first room.
struct Nothing {};

// One for each thread that so many pixels are worth.
std::vector<Nothing> RoomsFor(size_t pixels)
{
    constexpr size_t kPixelsForEachThread = 1 << 18;
    // hardware_concurrency may answer 0, which the clamp turns into 1. A picture of 1000 x 1000
    // pixels gets at most 1 + 1000000 / 262144 = 4 threads.
    return std::vector<Nothing>(
        std::clamp<size_t>(std::thread::hardware_concurrency(), 1, 1 + pixels / kPixelsForEachThread));
}

// 1, 2, 3, 4, 6, 8, 12 and so on: a picture that turns is shown more and more narrow, but seldom reduced anew.
int32_t InFewSteps(double pixels)
{
    constexpr double kMost = 32; // more fall only on strips that are seen edge-on, and on specks
    const auto whole = static_cast<uint32_t>(std::clamp(pixels, 1.0, kMost) + 0.5);
    // Keeps the two highest bits and drops the rest: 5.2 is rounded to 5 and becomes 5 - 5 % 2 =
    // 4, and 13 becomes 13 - 13 % 4 = 12. For 1 the half of bit_floor is 0, hence the max.
    return static_cast<int32_t>(whole - whole % std::max(std::bit_floor(whole) / 2, 1u));
}

void Append(std::string& recipe, const auto& value)
{
    // Takes the bytes as they lie in memory, so a value must hold its content itself: of a pointer
    // only the address would be recorded.
    recipe.append(reinterpret_cast<const char*>(&value), sizeof value);
}

} // namespace

MixedRenderContext::MixedRenderContext(ZVObject* sourceArt, ZVObject* destinationArt, ZVObject* surface,
                                       const ZVCamera* camera, ZVObject* scene)
    : source(MixedPicture::Of(sourceArt)),
      destination(MixedPicture::Of(destinationArt)),
      lighting(surface, camera, scene),
      camera(camera)
{
    constexpr double kPointsPerInch = 72;
    // MixedShadePixel chooses between light and inks by the source, so the destination has to be
    // of the same kind.
    destination.rgb = source.rgb;

    int32_t projection = 0, resolution = 0;
    Host<ZVCameraSuite>().GetProjection(camera, &projection);
    Host<ZVCameraSuite>().GetHither(camera, &hither);
    Objects().raster->RasterGetResolution(destinationArt, &resolution);
    isPerspective = projection == kZVPerspective;
    pixelsPerPoint = resolution / kPointsPerInch;

    void* outline = nullptr;
    ZVPoint2D topRight;
    Objects().artText->ArtTextGetBody(destinationArt, &outline);
    Host<ZVPath2DSuite>().GetControlBounds(static_cast<ZVPath2D*>(outline), &bottomLeft, &topRight);
}

MixedRenderContext::MixedVertex MixedRenderContext::MixedProjectPoint(const MixedCorner& corner) const
{
    ZVPoint3D onPage;
    Host<ZVCameraSuite>().ProjectPoint(camera, &corner.point, &onPage);
    // In perspective u and v are not linear across the page, but u / z, v / z and 1 / z are. So
    // the texel is multiplied by w here, and ShadeLanes divides it out again. Without perspective
    // w is 1 throughout.
    const float w = isPerspective ? 1 / corner.point.z : 1;
    const ZVPoint3D normal = lighting.NormalInWorld(corner.normal);
    // The page counts y upwards and the rows go down. With 2 pixels to a point, a height of 200
    // and the bottom at 100, a y of 150 falls on 200 - 50 * 2 = 100.
    return {(onPage.x - bottomLeft.x) * pixelsPerPoint,
            destination.height - (onPage.y - bottomLeft.y) * pixelsPerPoint,
            {corner.texel.x * w, corner.texel.y * w, w, normal.x, normal.y, normal.z, corner.point.z}};
}

MixedRenderContext::MixedVertex MixedRenderContext::MixedClipVertex(const MixedCorner& a, const MixedCorner& b) const
{
    // `a` lies beyond the near plane and `b` does not, so the divisor is not 0. With hither 1, `a`
    // at 3 and `b` at 0, t is -2 / -3 = 2/3.
    const float t = (hither - a.point.z) / (b.point.z - a.point.z);
    // Both normals get length 1 first, or the longer one would pull the mixture towards itself.
    MixedCorner cut = {Between(a.point, b.point, t),
                       Between(Normalized(a.normal), Normalized(b.normal), t),
                       {std::lerp(a.texel.x, b.texel.x, t), std::lerp(a.texel.y, b.texel.y, t)}};
    cut.point.z = std::nextafter(hither, INFINITY); // the camera projects only what lies beyond
    return MixedProjectPoint(cut);
}

void MixedRenderContext::MixedDrawTriangle(const MixedCorner& first, const MixedCorner& second,
                                           const MixedCorner& third)
{
    const MixedCorner* const corners[] = {&first, &second, &third, &first};
    // The near plane leaves four corners at most: one corner beyond it gives 3, two give 4, and
    // none gives 0, so that nothing is added.
    std::array<MixedVertex, 4> shown;
    size_t count = 0;
    for (int i = 0; i < 3; ++i) {
        const bool isBeyond = corners[i]->point.z > hither, isNextBeyond = corners[i + 1]->point.z > hither;
        if (isBeyond)
            shown[count++] = MixedProjectPoint(*corners[i]);
        if (isBeyond != isNextBeyond) // from the same end in both triangles of an edge
            shown[count++] = MixedClipVertex(*corners[isBeyond ? i : i + 1], *corners[isBeyond ? i + 1 : i]);
    }
    // The corners run round the outline, so a fan from the first fills it: four of them give (0,
    // 1, 2) and (0, 2, 3).
    for (size_t i = 2; i < count; ++i)
        AddTriangle({shown[0], shown[i - 1], shown[i]});
}

void MixedRenderContext::AddTriangle(Triangle vertices)
{
    // An infinite or NaN position would spoil the sorting, the slopes and the reduction for the
    // whole picture, so such a triangle is dropped.
    if (!std::ranges::all_of(vertices, [](const MixedVertex& v) { return std::isfinite(v.x + v.y); }))
        return;
    // HowMuchSmaller and MixedScanTriangle rely on this order: [0] is the top and [2] the bottom.
    std::ranges::sort(vertices, {}, &MixedVertex::y);
    triangles.push_back(vertices);
}

// As many pixels as fall on one in the middle of each triangle, and the least of all, so that none loses what it shows.
MixedReduction MixedRenderContext::HowMuchSmaller() const
{
    double across = source.width, down = source.height;
    for (const Triangle& vertices : triangles) {
        const auto [left, right] = std::minmax({vertices[0].x, vertices[1].x, vertices[2].x});
        // Tests only the box around the triangle. One that passes without being seen can do no
        // more than make the reduction smaller.
        const bool isSeen =
            right > 0 && left < destination.width && vertices[2].y > 0 && vertices[0].y < destination.height;
        Slopes slopes;
        if (!isSeen || !FindSlopes(vertices, slopes))
            continue;
        const auto sumOf = [&](Attribute i) {
            return double{vertices[0].attributes[i]} + vertices[1].attributes[i] + vertices[2].attributes[i];
        };
        const auto pixelsAlong = [&](Attribute timesW) {
            // The quotient rule for u = (u * w) / w, taken at the middle, where u is `place`. If w
            // is 1 everywhere and u grows by 3 for a column and by 4 for a row, the answer is
            // hypot(3, 4) = 5, which InFewSteps makes 4.
            const double place = sumOf(timesW) / sumOf(kW), w = sumOf(kW) / 3;
            return std::hypot(slopes.perColumn[timesW] - place * slopes.perColumn[kW],
                              slopes.perRow[timesW] - place * slopes.perRow[kW]) /
                   w;
        };
        across = std::min(across, pixelsAlong(kUTimesW));
        down = std::min(down, pixelsAlong(kVTimesW));
    }
    return {InFewSteps(across), InFewSteps(down)};
}

void MixedRenderContext::ReduceSource(KeptPictures& kept, std::string sourceRecipe, const ZVObject* scene)
{
    const MixedReduction by = HowMuchSmaller();
    if (by.across == 1 && by.down == 1)
        return;
    // Rounded up, so that the last, incomplete group gets a pixel too: a width of 10 reduced by 4
    // gives 9 / 4 + 1 = 3.
    MixedPicture reduced = {
        .width = (source.width - 1) / by.across + 1, .height = (source.height - 1) / by.down + 1, .rgb = source.rgb};
    reducedPixels = NewRasterArray<MixedPixel>(reduced.Count());
    // Without memory the source stays as it is, and the triangles still fit it.
    if (!reducedPixels)
        return;
    reduced.bytes = reducedPixels.get()->data();
    reduced.rowBytes = static_cast<ptrdiff_t>(reduced.width * sizeof(MixedPixel));

    // Each reduction of the same source is kept under a recipe of its own.
    sourceRecipe += "by " + std::to_string(by.across) + ' ' + std::to_string(by.down);
    if (!kept.CopyTo(reduced, sourceRecipe, scene)) {
        // Counted by the source, since each of its pixels has to be read for the averages.
        std::vector<Nothing> rooms = RoomsFor(source.Count());
        ShareOut(reduced.height, std::span(rooms),
                 [&](size_t y, Nothing&) { MixedReduceRow(source, by, reduced, static_cast<int32_t>(y)); });
        kept.Keep(reduced, std::move(sourceRecipe), scene);
    }
    // From here on SourceRecipe would describe the reduced picture. Its pixels belong to
    // reducedPixels and so last as long as this object.
    source = reduced;
    // The texels were measured in pixels of the full source. Dividing u * w is enough, for w
    // itself does not depend on the size of the picture.
    for (Triangle& vertices : triangles) {
        for (MixedVertex& vertex : vertices) {
            vertex.attributes[kUTimesW] /= static_cast<float>(by.across);
            vertex.attributes[kVTimesW] /= static_cast<float>(by.down);
        }
    }
}

bool MixedRenderContext::DrawAll() const
{
    constexpr int32_t kBandRows = 64;
    std::vector<Nothing> rooms = RoomsFor(destination.Count());
    std::atomic<bool> isCancelled = false;
    // A height of 200 gives (200 + 63) / 64 = 4 bands, the last from row 192 to 200. Within a band
    // the triangles are drawn in the order in which they were added, however many threads there
    // are.
    ShareOut((destination.height + kBandRows - 1) / kBandRows, std::span(rooms), [&](size_t band, Nothing& room) {
        const bool mayAskHost = &room == &rooms.front(); // the caller's thread
        if (mayAskHost && Host<ZVProgressSuite>().TestCancel())
            isCancelled = true;
        // Bands already begun are finished and the others are left out, so after a cancel the
        // destination is only partly drawn.
        if (isCancelled)
            return;
        const int32_t firstRow = static_cast<int32_t>(band) * kBandRows;
        const int32_t endRow = std::min(firstRow + kBandRows, destination.height);
        if (depths)
            ClearRows(firstRow, endRow);
        for (const Triangle& triangle : triangles)
            MixedScanTriangle(triangle, firstRow, endRow);
    });
    return !isCancelled;
}

void MixedRenderContext::ClearRows(int32_t first, int32_t end) const
{
    const size_t width = destination.width;
    // 0 stands for infinitely far, as 1 / z approaches it when z grows. The index matches the one
    // in TakesDepth.
    std::fill(depths + first * width, depths + end * width, 0.f);
    MixedClearRows(destination, first, end);
}

std::string MixedRenderContext::SourceRecipe() const
{
    std::string recipe;
    for (const int32_t number : {source.width, source.height, int32_t{source.rgb}, int32_t{source.isGray}})
        Append(recipe, number);
    // Only the bytes that hold pixels are hashed. What lies between the end of one row and the
    // start of the next may differ for equal pictures.
    const size_t usedBytes = static_cast<size_t>(source.width) * (source.isGray ? 1 : sizeof(MixedPixel));
    for (int32_t y = 0; y < source.height; ++y)
        Append(recipe, std::hash<std::string_view>()({reinterpret_cast<const char*>(source.Row(y)), usedBytes}));
    return recipe;
}

std::string MixedRenderContext::ViewRecipe() const
{
    std::string recipe;
    Append(recipe, lighting);
    for (const int32_t number : {destination.width, destination.height, int32_t{destination.isGray}})
        Append(recipe, number);
    std::string shape; // on a curved surface it is larger than most pictures
    for (const Triangle& triangle : triangles) {
        for (const MixedVertex& vertex : triangle) {
            // Taken one by one, not as a whole vertex: two doubles and seven floats make 44 bytes,
            // and the padding behind them could differ between equal vertices.
            Append(shape, vertex.x);
            Append(shape, vertex.y);
            Append(shape, vertex.attributes);
        }
    }
    Append(recipe, std::hash<std::string>()(shape));
    return recipe;
}

bool MixedRenderContext::FindSlopes(const Triangle& vertices, Slopes& slopes)
{
    const auto& [top, middle, bottom] = vertices;
    const double dx1 = middle.x - top.x, dy1 = middle.y - top.y, dx2 = bottom.x - top.x, dy2 = bottom.y - top.y;
    // Twice the signed area. The slopes solve two equations, one for each side that leaves the
    // top. With the middle at (4, 2) and the bottom at (0, 4) from the top it is 16; an attribute
    // of 8 at the middle and 0 elsewhere gives (8 * 4 - 0) / 16 = 2 for a column and 0 for a row.
    const double determinant = dy2 * dx1 - dx2 * dy1;
    for (int i = 0; i < kAttributeCount && determinant != 0; ++i) {
        const double a1 = middle.attributes[i] - top.attributes[i], a2 = bottom.attributes[i] - top.attributes[i];
        slopes.perColumn[i] = (a1 * dy2 - a2 * dy1) / determinant;
        slopes.perRow[i] = (a2 * dx1 - a1 * dx2) / determinant;
    }
    return determinant != 0;
}

void MixedRenderContext::MixedScanTriangle(const Triangle& vertices, int32_t firstRow, int32_t endRow) const
{
    const auto& [top, middle, bottom] = vertices;
    Slopes slopes;
    if (!FindSlopes(vertices, slopes))
        return;
    const auto& [perColumn, perRow] = slopes;

    // The side from top to bottom bounds every row; the other bound changes at `bend` from the
    // upper short side to the lower. A level side is not divided by: if top and middle are equally
    // high the rows start at `bend` or later, and if middle and bottom are, they end there.
    const int32_t bend = PixelBehind(middle.y, destination.height);
    const int32_t end = std::min(PixelBehind(bottom.y, destination.height), endRow);
    for (int32_t y = std::max(PixelBehind(top.y, destination.height), firstRow); y < end; ++y) {
        const auto crossing = [&](const MixedVertex& a, const MixedVertex& b) {
            // Reckoned from the upper end of a side, so two triangles that share it get the same
            // pixel and leave neither gap nor overlap. From (10, 0) to (20, 5), row 2 is crossed
            // at 10 + 10 / 5 * 2.5 = 15.
            return PixelBehind(a.x + (b.x - a.x) / (b.y - a.y) * (y + 0.5 - a.y), destination.width);
        };
        // The braces matter: with a list std::minmax answers copies, but with two arguments it
        // would answer references to temporaries.
        const auto [left, right] =
            std::minmax({crossing(top, bottom), y < bend ? crossing(top, middle) : crossing(middle, bottom)});
        // Worked out from the top corner and not from the row above, so that a band may begin in
        // the middle of a triangle.
        Attributes atLeft, step;
        for (int i = 0; i < kAttributeCount; ++i) {
            atLeft[i] = static_cast<float>(top.attributes[i] + perColumn[i] * (left - top.x) + perRow[i] * (y - top.y));
            step[i] = static_cast<float>(perColumn[i]);
        }
        ScanSpan(y, left, right, atLeft, step);
    }
}

void MixedRenderContext::ScanSpan(int32_t y, int32_t left, int32_t right, const Attributes& atLeft,
                                  const Attributes& perColumn) const
{
    MixedLanes fromLeft = {0, 1, 2, 3};
    for (int32_t x = left; x < right; x += kMixedLanes, fromLeft += kMixedLanes) {
        LaneAttributes here;
        for (int i = 0; i < kAttributeCount; ++i)
            here[i] = atLeft[i] + perColumn[i] * fromLeft;
        // A span of 6 pixels is shaded as 4 and then 2. The lanes past `count` are computed too,
        // but nothing may be written for them.
        ShadeLanes(x, y, std::min(kMixedLanes, right - x), here);
    }
}

// Ties lose.
inline bool MixedRenderContext::TakesDepth(int32_t x, int32_t y, float nearness) const
{
    float& nearest = depths[static_cast<size_t>(y) * destination.width + x];
    // Written as a negation so that a NaN loses as well.
    if (!(nearness > nearest))
        return false;
    nearest = nearness;
    return true;
}

inline MixedPixel MixedRenderContext::MixedShadePixel(float u, float v, float light, float specular) const
{
    const MixedLevels texel = LevelsOf(MixedSample(source, u, v));
    return source.rgb ? lighting.ShadeLight(texel, light, specular) : lighting.ShadeInks(texel, light, specular);
}

void MixedRenderContext::ShadeLanes(int32_t x, int32_t y, int32_t count, const LaneAttributes& attributes) const
{
    const MixedLanes nearness = 1 / attributes[kDepth];
    std::array<bool, kMixedLanes> shows = {};
    // A lane past `count` must not reach TakesDepth, which would change the depth of a pixel
    // outside the span.
    for (int32_t lane = 0; lane < count; ++lane)
        shows[lane] = !depths || TakesDepth(x + lane, y, nearness[lane]);
    if (std::ranges::none_of(shows, std::identity()))
        return;

    // Midway on the page between z = 1 with u = 0 and z = 3 with u = 90, u * w is 15 and w is 2/3,
    // so u is 22.5 and not 45.
    const MixedLanes u = attributes[kUTimesW] / attributes[kW], v = attributes[kVTimesW] / attributes[kW];
    const auto [light, specular] = lighting.LightOn(attributes[kNormalX], attributes[kNormalY], attributes[kNormalZ]);
    for (int32_t lane = 0; lane < count; ++lane) {
        if (shows[lane])
            destination.Row(y)[x + lane] = MixedShadePixel(u[lane], v[lane], light[lane], specular[lane]);
    }
}
