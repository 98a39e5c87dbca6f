#pragma once

#include "PlugIns/Draft/Kit/ScreenPlanes.h"

#include <span>

class SpanPainter;

// Draws the pixels whose middles lie in a polygon, where it is nearer than those added before it.
//
// It collects the polygons of a whole image first, and then draws bands of rows: the colours and depths of a band stay
// in the processor's cache, as those of a window would not, and several are drawn at once. The looks must last until
// then.
class PolygonFiller {
public:
    void Begin(const KitImage& image);
    void AddVertex(const ScreenVertex& vertex) { vertices.push_back(vertex); } // they are numbered as they come
    void AddTriangle(const KitTriangle& corners, const KitLook& look);
    void AddPolygon(uint32_t firstVertex, const KitLook& look); // up to the last; flat, filled by the even-odd rule
    void Draw(KitColor background);

    uint32_t VertexCount() const { return static_cast<uint32_t>(vertices.size()); }
    // Of the first pixel, in an image of one band.
    float FirstNearness() const { return rooms.front().nearness.front(); }

private:
    static constexpr int32_t kBandRows = 32;

    struct Face {
        const KitLook* look;
        KitTriangle corners;  // of a polygon: its first vertex, and two that lie far from it
        uint32_t outline = 0; // how many vertices a polygon has
    };

    struct Crossing {
        int32_t y, x;
        auto operator<=>(const Crossing&) const = default;
    };

    // What is kept of a band while it is being drawn.
    struct Room {
        std::vector<float> nearness;
        std::vector<ScreenPlanes> planes;
        std::vector<Crossing> crossings;
    };

    void AddToBands(const Face& face, float left, float top, float right, float bottom);
    size_t ThreadsWorthWhile() const;
    void DrawBand(size_t number, KitColor background, Room& room) const;
    void DrawFaces(std::span<const Face> faces, SpanPainter& painter, Room& room) const;
    void FindCrossings(const Face& polygon, int32_t firstRow, int32_t endRow, std::vector<Crossing>& crossings) const;

    KitImage image;
    std::vector<ScreenVertex> vertices;
    std::vector<std::vector<Face>> bands;
    std::vector<Room> rooms; // one for each thread
};
