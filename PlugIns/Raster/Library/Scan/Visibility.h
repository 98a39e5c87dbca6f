#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/BlockPool.h"
#include "PlugIns/Raster/Library/Scan/OutputDesc.h"

// Resolves what is hidden, one row at a time and without a depth buffer. It keeps the spans that overlap the current
// segment in the order of their depth, and closes the segment wherever one begins, ends or passes through another.
class NiVisibilityStage {
public:
    struct Settings {
        NiFixed left = 0, right = INT32_MAX; // segments are cut to this
        bool dropsHiddenSpans = true;
        bool givesSurfaceIds = false;
    };

    void Init(NiOutputDesc& destination, const Settings& chosen)
    {
        output = &destination;
        settings = chosen;
    }

    // So that a row of that many spans takes no memory. False without any.
    bool Reserve(size_t spanCount) { return pool.Reserve(spanCount) && index.Reserve(spanCount); }

    // Null without memory.
    NiSpan* NewSpan() { return pool.New(); }

    // Takes the span over. Spans must come in the order of their left ends.
    NiStatus NiVisAddSpan(NiSpan& span);
    NiStatus NiVisEndRow();

    // Forgets the row.
    void NiVisBeginRow();

private:
    static constexpr int kChunk = 20;
    static constexpr NiFixed kNoEnd = INT32_MAX;

    enum class Cover { None, AtItsStart, Whole };

    Cover NiVisHidden(const NiSpan& span) const;
    void NiVisInsert(NiSpan& span);
    NiSpan* PlaceFor(NiSpan& span);
    NiStatus CloseSegmentAt(NiFixed x);
    void NiVisAdvance(NiFixed x);
    void MoveForward(NiSpan& span);
    NiFixed NiVisSegmentEnd();
    void RenewEvent(NiSpan& span) const;
    void RenewHiddenEvent(NiSpan& span) const;
    void Unlink(NiSpan& span);
    void LinkBehind(NiSpan* before, NiSpan& span);
    void NiSurfaceId(NiSpan& span);
    void Retire(NiSpan& span);

    NiOutputDesc* output = nullptr;
    Settings settings;
    NiPool<NiSpan> pool{kChunk, kChunk};
    NiSpan* front = nullptr;
    NiArray<NiSpan*> index; // the same spans, or none
    // The first that lets nothing through with those before it; others matter when they pass it.
    NiSpan* cover = nullptr;
    uint32_t coverNumber = 0;
    NiSpan* finished = nullptr; // kept for the surface ids of those that follow, the latest first
    NiFixed start = 0, end = kNoEnd;
    bool endIsKnown = false;
    int32_t nextFrontId = 1, nextBackId = -1;
};
