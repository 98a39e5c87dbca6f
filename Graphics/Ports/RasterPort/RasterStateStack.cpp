/*
 * Builds each graphics state as a copy of the one below and destroys it on the pop, with levels
 * counted even when a push fails so that pushes and pops stay paired.
 */
#include "Graphics/Ports/RasterPort/RasterStateStack.h"

#include "Graphics/Ports/PVXPort.h"

#include <new>

RasterStateStack::RasterStateStack(PVXPort& port, const PVXFixedMatrix& matrix)
    : memory(port.Memory()),
      current(new (inlineStates.At(1)) PVXRasterGState(port, matrix))
{
}

RasterStateStack::~RasterStateStack()
{
    while (level > 1)
        Pop();
    current->~PVXRasterGState();
}

bool RasterStateStack::Push()
{
    // After a failure further pushes only count.
    if (!current) {
        ++level;
        return false;
    }
    // Levels 1 to 4 lie inline; the push from 4 needs a chunk for 5 to 8.
    if (level % kStates == 0) {
        void* const block = PVXNewPtr(memory, sizeof(Chunk));
        if (!block) {
            remembered = current;
            failedLevel = level++;
            current = nullptr;
            return false;
        }
        auto* const chunk = new (block) Chunk;
        chunk->older = newest;
        newest = chunk;
    }
    ++level;
    States& states = newest ? newest->states : inlineStates;
    current = new (states.At(level)) PVXRasterGState(*current);
    return true;
}

void RasterStateStack::Pop()
{
    --level;
    if (!current) {
        // Only the pop that returns to the failed level brings the state back.
        if (level == failedLevel)
            current = remembered;
        return;
    }
    auto* const below = static_cast<PVXRasterGState*>(current->parent);
    current->~PVXRasterGState();
    current = below;
    // The pop from 5 to 4 empties its chunk.
    if (level % kStates == 0) {
        Chunk* const emptied = newest;
        newest = emptied->older;
        PVXDeletePtr(memory, emptied);
    }
}
