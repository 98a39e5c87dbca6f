#pragma once

#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/Segment.h"

// A growable buffer of segments that several paths fill from its end: a path whose segments do not lie there
// moves them there before it appends, so no path ever overwrites another's.
class PVXSegmentStore {
public:
    // Null when there is no memory. The caller holds one reference.
    static PVXSegmentStore* New(const PVXMemRecord* memory);
    void Retain() { ++references; }
    void Release();

private:
    friend class PVXPath;

    bool Reserve(int32_t more);

    const PVXMemRecord* memory;
    PVXSegment* segments;
    int32_t capacity;
    int32_t used;   // everything from here on is free
    int32_t pinned; // copies of a path may need what lies below
    int32_t references;
};
