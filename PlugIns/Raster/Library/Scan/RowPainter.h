#pragma once

#include "PlugIns/Raster/Library/Scan/EdgeList.h"
#include "PlugIns/Raster/Library/Scan/Visibility.h"

struct NiRenderer;

// Turns the edges that cross a row into spans, and sends what is visible of these to the output.
class NiRowPainter {
public:
    // `width` is that of a row.
    NiRowPainter(NiRenderer& renderer, NiFixed width) : renderer(renderer), width(width) {}

    // Gives it an output of that class. Null without memory.
    template<class Output, class... Arguments>
    Output* Init(const NiVisibilityStage::Settings& settings, Arguments&&... arguments)
    {
        Output* made = NiNew<Output>(std::forward<Arguments>(arguments)...);
        output.reset(made);
        if (!made || !made->Init())
            return nullptr;
        visibility.Init(*made, settings);
        return made;
    }

    void BeginFrame() { output->BeginFrame(); }
    NiStatus Paint(int row, std::span<const NiEdgeTracker> trackers);

    // Pixels of the see-through spans in that row: all of these may have to be shaded, one behind the other.
    int64_t LayeredPixels() const { return layeredWidth / kNiFixedOne; }

    // Forgets a row that was not finished.
    void Clear() { visibility.NiVisBeginRow(); }

    // So that rows with that many edges take no memory. False without any.
    bool Reserve(size_t edgeCount);

    bool mayReport = true; // else what would be is answered

private:
    static constexpr int32_t kNone = -1;

    struct Crossing {
        NiEdge* edge;
        NiFixed x;
        NiFixed leftX;        // where a span that begins here does
        int32_t link = kNone; // its partner, or the next edge of its polygon that waits for one
    };

    // The edges of a polygon that have no partner yet; they all run the same way.
    struct OpenEdges {
        uint32_t stamp = 0; // of the row for which the slot is in use
        uint32_t polygonId = 0;
        int32_t first = kNone, last = kNone;
    };

    bool FindPartners();
    OpenEdges& OpenEdgesOf(uint32_t polygonId);
    NiStatus MakeSpans();
    NiStatus NiReconsPEN(size_t index);
    NiStatus NiReconsLEN(LEN& line);
    void CarryOver(size_t index, const PEN& right, NiFixed leftX);
    NiStatus Report(NiStatus status) const;

    NiRenderer& renderer;
    const NiFixed width;
    NiVisibilityStage visibility;
    NiOwned<NiOutputDesc> output;
    int row = 0;
    int64_t layeredWidth = 0;
    NiArray<Crossing> crossings;  // of the row, from left to right
    NiArray<OpenEdges> openEdges; // a hash table
    uint32_t stamp = 0;
};
