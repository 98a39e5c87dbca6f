#pragma once

#include "PlugIns/Interface/ZVTypes.h"
#include "PlugIns/Metafile/Library/Metafile.h"

#include <array>
#include <bit>
#include <cmath>

// The objects of an imported file, one after the other. Each lasts until the next is asked for. Failures are thrown.
class MetafileInput {
public:
    explicit MetafileInput(ZVStream* stream);

    const MetafileObject* Next(); // null at the end of the file
    // The same for what may still belong to the last geometry: null too before anything that a group deals with.
    const MetafileObject* NextDetail();
    // And null at the end of the container that was the innermost at that depth.
    const MetafileObject* NextDetailWithin(int containerDepth);

    int Depth() const { return depth; } // of containers

private:
    MetafileHandle file;
    MetafileObject current;
    bool isHeldBack = false;
    int depth = 0;
};

// A record of floats. What is no number must not reach a document, which could not be drawn or saved with it.
template<class Record>
Record Finite(const Record& record)
{
    for (const float number : std::bit_cast<std::array<float, sizeof record / sizeof(float)>>(record))
        MetafileRequire(std::isfinite(number));
    return record;
}

template<class Record>
Record FloatsOf(const MetafileObject& object, std::size_t firstNumber = 0)
{
    return Finite(object.Get<Record>(firstNumber));
}
