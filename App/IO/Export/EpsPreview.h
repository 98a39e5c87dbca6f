#pragma once

#include "App/IO/Export/PsOutput.h"

class Rect2D;

// An EPS file with a preview is binary: a header, the PostScript, and a TIFF of a small picture and its mask. All of
// this runs inside a FailureTrap, on a stream that can seek.

// Before the PostScript, at the start of the file.
void BeginDosEpsFile(std::ostream& stream);
// Behind it: draws the art with one pixel to the point, and completes the file. Raises kFailOutOfMemory when there
// is no port to draw with.
void WriteEpsPreview(std::ostream& stream, PreviewKind kind, ArtList& art, PaintAttributeTable& attributes,
                     const Rect2D& bounds);
// The same with finished pictures: the image of 1 bit or of the colour cube's 8, the mask of 1 bit.
void WriteTiffPreview(std::ostream& stream, const RasterData& image, const RasterData& mask);
