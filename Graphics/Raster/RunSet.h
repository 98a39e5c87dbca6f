#pragma once

#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/RunArray.h"

// Holds one run array. Copies share it until one of them changes. A set that could not be built is not valid;
// it can be given a new value at any time.
class PVXRunSet {
public:
    explicit PVXRunSet(const PVXMemRecord* memory); // no pixels
    PVXRunSet(const PVXMemRecord* memory, const PVXRect16& rect);
    PVXRunSet(const PVXRunSet& other);
    PVXRunSet& operator=(const PVXRunSet& other);
    ~PVXRunSet();

    bool IsValid() const { return valid; }
    void Invalidate() { valid = false; }
    bool IsEmpty() const { return Runs().IsEmpty(); }
    const PVXRunArray& Runs() const { return *array; }
    const PVXRect16& Bounds() const { return array->bounds; }

    // Each answers whether the set is valid now.
    bool SetRectangle(const PVXRect16& rect);
    bool Set(const PVXRunArray& runs);
    bool Intersect(const PVXRunArray& runs);
    bool Intersect(const PVXRunSet& other);
    // A copy of the runs elsewhere; what leaves the device range is cut off.
    bool SetMoved(const PVXRunArray& runs, int32_t dx, int32_t dy);
    // The pixels inside `bounds` that the rectangle covers once it is mapped, turned or not.
    bool SetMappedRectangle(const PVXRect16& rect, const PVXMatrix& matrix, const PVXRect16& bounds = kWholePlane);

    // For those who build an array in place: a block of this set's own with room for `size` bytes, to be filled
    // completely; null, and the set invalid, when there is no memory.
    PVXRunArray* Prepare(int64_t size);
    const PVXMemRecord* Memory() const { return memory; }

private:
    const PVXMemRecord* memory;
    PVXRunArray* array = &rectangle;
    PVXRunArray* block = nullptr; // kept for the next array when this one is a rectangle
    PVXRunArray rectangle;
    bool valid = true;
};
