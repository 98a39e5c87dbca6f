#pragma once

#include "App/Geometry/IntPoint.h"
#include "App/IO/Export/PsOutput.h"
#include "Platform/Kernel/GlobalMemory.h"

// A whole LM or EPS file, or a printed page, as the writer is set up: with its preview when it is to have one. Runs
// inside a FailureTrap.
void WriteArtworkFile(std::ostream& stream, PsOutput& output, ArtList& art, PaintAttributeTable& attributes);

// Where a window has its page, in points.
struct PagePlace {
    int32_t width = 0;
    int32_t height = 0;
    IntPoint offset;
};

// The art, or what is selected of it, as the clipboard and drags carry it. False after the user has been told that
// memory ran out.
bool WriteArtListAsEps(ArtList& art, PaintAttributeTable& attributes, bool selectedOnly, const PagePlace& page,
                       GlobalHandle block);
