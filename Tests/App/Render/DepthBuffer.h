#pragma once

#include "Tests/App/Render/Studio.h"

// A witness that shares nothing with the renderer but the camera: it divides the surfaces of a scene finely, and keeps
// for the middle of every pixel the fill colour of the nearest that has one. The arguments are those of
// Studio::Picture.
PngImage DrawByDepthBuffer(const Studio& studio, float reach, float scale = 1);

// The pixels in which the picture differs from the witness, leaving out those that lie within `margin` pixels of an
// outline in the witness. They are marked red in the witness.
int MarkDisagreement(PngImage& witness, PngImage& picture, int margin);

// The pixels of the rendered art at 600 dpi in which paper shows although the witness sees a surface all around them,
// or the other way round. If pictures are wanted, one of that name shows where.
int CountGapsInPrint(Studio& studio, const std::string& name, float reach);
