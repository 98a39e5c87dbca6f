/*
 * Turns polygons into spans of pixels, one band of rows at a time. Between Begin and Draw,
 * vertices and faces are only gathered, and a face is noted in each band that it touches. Draw
 * shares the bands out among threads. For each band a SpanPainter is cleared, the faces become
 * planes and are cut into rows, and the spans go to the painter, which is flushed before the room
 * serves another band. The threads share the vertices, which do not change while drawing.
 */
#include "PlugIns/Draft/Kit/PolygonFiller.h"

#include "PlugIns/Common/PixelBehind.h"
#include "PlugIns/Common/ShareOut.h"
#include "PlugIns/Draft/Kit/SpanPainter.h"

#include <algorithm>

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
    // As y was moved up by half a pixel, this is the x at the middle of a row: from a top at (4,
    // 1) with slope 2, row 3 is crossed at 4 + 2 * (3 - 0.5) = 9.
    KIT_INLINE auto At(const auto& rows) const { return x + slope * (rows - y); }

private:
    float x, y, slope;
};

// Takes the vertices from the top down, as AddTriangle sorted them. One side is the whole edge,
// the other changes at the middle vertex. An edge without height has no usable slope, but no row
// of the triangle chooses it.
KIT_FOR_WIDE_VECTORS void FillTriangle(SpanPainter& painter, const ScreenVertex& top, const ScreenVertex& middle,
                                       const ScreenVertex& bottom, const ScreenPlanes& planes)
{
    const auto width = static_cast<float>(painter.image.width);
    const auto bend = static_cast<float>(PixelBehind(middle.y, painter.endRow));
    const int32_t end = PixelBehind(bottom.y, painter.endRow);
    const Edge whole(top, bottom), upper(top, middle), lower(middle, bottom);
    for (int32_t y = std::max(PixelBehind(top.y, end), painter.firstRow); y < end; y += kLanes) {
        const Floats rows = kLaneNumbers + static_cast<float>(y);
        const Ints one = Limited(whole.At(rows) + 0.5f, width);
        const Ints other = Limited(Choose(IsNegative(rows - bend), upper.At(rows), lower.At(rows)) + 0.5f, width);
        // Which side is left depends on the middle vertex: crossings 7 and 3 give left 3 and right
        // 7 + 3 - 3 = 7.
        const Ints left = Least(one, other), right = one + other - left;
        for (int32_t lane = 0; lane < std::min(kLanes, end - y); ++lane)
            painter.Add(y + lane, left[lane], right[lane], planes);
    }
}

} // namespace

// --- Collecting

void PolygonFiller::Begin(const KitImage& target)
{
    image = target;
    vertices.clear();
    // Rounded up: 100 rows make four bands, the last with 4 rows.
    bands.resize((image.height + kBandRows - 1) / kBandRows);
    for (std::vector<Face>& band : bands)
        band.clear();
}

inline void PolygonFiller::AddToBands(const Face& face, float left, float top, float right, float bottom)
{
    const int32_t first = PixelBehind(top, image.height), end = PixelBehind(bottom, image.height);
    if (first >= end || PixelBehind(left, image.width) == PixelBehind(right, image.width))
        return;
    // Rows 20 to 69 go to bands 0, 1 and 2. Appending keeps the order of adding within a band.
    for (int32_t band = first / kBandRows; band * kBandRows < end; ++band)
        bands[band].push_back(face);
}

// Its corners are kept from the top down.
void PolygonFiller::AddTriangle(const KitTriangle& corners, const KitLook& look)
{
    const ScreenVertex &a = vertices[corners[0]], &b = vertices[corners[1]], &c = vertices[corners[2]];
    // Equal heights count as not above, and top and bottom still never become the same corner. As
    // 0, 1 and 2 add up to 3, the middle is what is left: heights 5, 2 and 9 give top 1, bottom 2
    // and middle 0.
    const bool isBAboveA = b.y < a.y, isCAboveA = c.y < a.y, isCAboveB = c.y < b.y;
    const int top = isCAboveA & isCAboveB ? 2 : isBAboveA, bottom = isCAboveA | isCAboveB ? !isBAboveA : 2;
    const KitTriangle sorted = {corners[top], corners[3 - top - bottom], corners[bottom]};
    AddToBands({&look, sorted}, std::min({a.x, b.x, c.x}), vertices[sorted[0]].y, std::max({a.x, b.x, c.x}),
               vertices[sorted[2]].y);
}

// Its planes are the more exact, the larger the triangle that they are taken from.
void PolygonFiller::AddPolygon(uint32_t firstVertex, const KitLook& look)
{
    const std::span outline = std::span(vertices).subspan(firstVertex);
    if (outline.size() < 3)
        return;
    const auto numberOfMost = [&](const auto& measure) {
        return firstVertex + static_cast<uint32_t>(std::ranges::max_element(outline, {}, measure) - outline.begin());
    };
    const ScreenVertex& a = outline.front();
    const uint32_t b = numberOfMost([&](const ScreenVertex& v) { return std::fabs(v.x - a.x) + std::fabs(v.y - a.y); });
    const uint32_t c = numberOfMost([&](const ScreenVertex& v) { return std::fabs(DoubleArea(a, vertices[b], v)); });
    const auto [left, right] = std::ranges::minmax(outline, {}, &ScreenVertex::x);
    const auto [top, bottom] = std::ranges::minmax(outline, {}, &ScreenVertex::y);
    AddToBands({&look, {firstVertex, b, c}, VertexCount() - firstVertex}, left.x, top.y, right.x, bottom.y);
}

// --- Drawing

void PolygonFiller::FindCrossings(const Face& polygon, int32_t firstRow, int32_t endRow,
                                  std::vector<Crossing>& crossings) const
{
    const std::span outline = std::span(vertices).subspan(polygon.corners[0], polygon.outline);
    crossings.clear();
    // An edge takes the rows from its top up to, but without, its bottom, so the closed outline
    // crosses each row an even number of times. Once sorted by row and then x, crossings pair up:
    // 2, 5, 9 and 12 fill 2 to 5 and 9 to 12.
    for (const ScreenVertex* from = &outline.back(); const ScreenVertex& to : outline) {
        const ScreenVertex &top = from->y < to.y ? *from : to, &bottom = from->y < to.y ? to : *from;
        const Edge edge(top, bottom);
        const int32_t end = PixelBehind(bottom.y, endRow);
        for (int32_t y = std::max(PixelBehind(top.y, end), firstRow); y < end; ++y)
            crossings.push_back({y, PixelBehind(edge.At(static_cast<float>(y)), image.width)});
        from = &to;
    }
    std::ranges::sort(crossings);
}

void PolygonFiller::DrawFaces(std::span<const Face> faces, SpanPainter& painter, Room& room) const
{
    // Sized before the loop, because the painter's queue points into it until the flush; growing
    // it in between would leave those pointers dangling.
    room.planes.resize(std::max(room.planes.size(), faces.size()));
    for (ScreenPlanes* next = room.planes.data(); const Face& face : faces) {
        const ScreenVertex &a = vertices[face.corners[0]], &b = vertices[face.corners[1]],
                           &c = vertices[face.corners[2]];
        ScreenPlanes& own = *next++;
        own.look = face.look;
        if (!own.LayThrough(a, b, c))
            continue;
        if (face.outline == 0) {
            FillTriangle(painter, a, b, c, own);
            continue;
        }
        FindCrossings(face, painter.firstRow, painter.endRow, room.crossings);
        for (size_t i = 1; i < room.crossings.size(); i += 2)
            painter.Add(room.crossings[i].y, room.crossings[i - 1].x, room.crossings[i].x, own);
    }
    painter.Flush();
}

void PolygonFiller::DrawBand(size_t number, KitColor background, Room& room) const
{
    const int32_t firstRow = static_cast<int32_t>(number) * kBandRows;
    // The extra lanes take what the last row's final run writes past the width.
    room.nearness.resize(static_cast<size_t>(image.width) * std::min(kBandRows, image.height) + kLanes);
    SpanPainter painter(image, firstRow, std::min(firstRow + kBandRows, image.height), room.nearness.data());
    painter.Clear(background);
    DrawFaces(bands[number], painter, room);
}

// Small scenes are drawn before another thread has begun.
size_t PolygonFiller::ThreadsWorthWhile() const
{
    constexpr size_t kFacesForEach = 2000;
    size_t faces = 0;
    for (const std::vector<Face>& band : bands)
        faces += band.size();
    // The processor count may be answered as 0, hence the lower bound. A face counts once for each
    // band it is in; 4500 allow three threads.
    return std::clamp<size_t>(std::thread::hardware_concurrency(), 1, 1 + faces / kFacesForEach);
}

void PolygonFiller::Draw(KitColor background)
{
    const size_t threads = ThreadsWorthWhile();
    rooms.resize(std::max(rooms.size(), threads));
    ShareOut(bands.size(), std::span(rooms).first(threads),
             [&](size_t band, Room& room) { DrawBand(band, background, room); });
}
