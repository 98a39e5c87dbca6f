#pragma once

#include "Tests/Graphics/PostScript/PSDocument.h"

// A document whose page a real interpreter paints.
class PSInterpreter : public PSDocument {
protected:
    // The rows run downward, as on a raster port. Fails the test when the interpreter complains.
    void Interpret(Pixels& painted);
};

// The first places in that many rows where two pictures differ; edges may do so by a pixel.
std::string Differences(const Pixels& one, const Pixels& other, int height);
