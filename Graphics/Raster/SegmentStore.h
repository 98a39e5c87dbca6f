#pragma once

#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/Segment.h"

// A growable buffer of segments for a path and its copies. They fill it from its end: a path whose segments do not lie
// there moves them there before it appends, so none overwrites another's.
class PVXSegmentStore {
public:
    // Null when there is no memory. The caller holds one reference.
    static PVXSegmentStore* New(const PVXMemRecord* memory);
    void Retain() { ++references; }
    void Release();

private:
    friend class PVXPath;

    bool Reserve(int32_t more);

    const PVXMemRecord* memory = nullptr;
    PVXSegment* segments = nullptr;
    int32_t capacity = 0;
    int32_t used = 0;   // everything from here on is free
    int32_t pinned = 0; // what lies below belongs to paths that wait for the end of their copies
    int32_t references = 1;
};
