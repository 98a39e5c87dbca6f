#pragma once

#include "Graphics/Ports/RasterPort/PVXRasterGState.h"

// The graphics states of a raster port, each made from the one below. The first four lie in the stack itself, deeper
// ones in chunks of four.
class RasterStateStack {
public:
    RasterStateStack(PVXPort& port, const PVXFixedMatrix& matrix);
    RasterStateStack(const RasterStateStack&) = delete;
    ~RasterStateStack();

    // Null from a push without memory until the pop that belongs to it.
    PVXRasterGState* Current() const { return current; }
    int32_t Level() const { return level; } // 1: the bottom state alone
    // False when there is no memory for the new state; its level counts all the same.
    bool Push();
    void Pop(); // not for the bottom state

private:
    static constexpr int32_t kStates = 4;

    struct States {
        void* At(int32_t stateLevel) { return bytes + (stateLevel - 1) % kStates * sizeof(PVXRasterGState); }

        alignas(PVXRasterGState) unsigned char bytes[kStates * sizeof(PVXRasterGState)];
    };
    struct Chunk {
        Chunk* older;
        States states;
    };

    const PVXMemRecord* memory;
    PVXRasterGState* current;
    PVXRasterGState* remembered = nullptr; // the current state before the push that failed
    int32_t level = 1;
    int32_t failedLevel = 0; // on which it was current
    Chunk* newest = nullptr;
    States inlineStates;
};
