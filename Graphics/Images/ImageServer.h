#pragma once

#include "Graphics/Images/PVXServer.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/RunArray.h"

// A server of an image's rows: the pixel nearest to each device pixel's centre, as samples of the image's model.
//
// `matrix` maps image pixels to user space; `flags` are a PVXImageFlags. A Lab image is read in the range of its
// calibration, a PVXLabCalibration or null; those of other models are of no use here. Null for an image whose rows do
// not hold its pixels, and without memory. The image record may go away, its pixels and its colour table only after
// Detach.
PVXServer* NewImageServer(const PVXMemRecord* memory, const PVXImageRecord& image, const PVXMatrix& matrix,
                          const void* calibration, uint32_t flags);

// The matrix that a call brings with an image and its flags.
PVXMatrix MatrixOfImage(const void* matrix, uint32_t flags);

// Has the server take its own copies; false when there is no memory for them.
bool DetachImageServer(PVXServer* server);

// Whether the matrix moves by 16.16 values and does nothing else.
bool IsTranslation(const PVXMatrix& matrix);

// From now on the server's matrix maps to device space, and the image stays where it is under every current matrix: a
// soft clip belongs to the place where it was made.
void AnchorImageServer(PVXServer* server);

// A server of the alpha in a mask of kind kAlphaRuns, which lies in device pixels. Unless it takes a copy, the mask
// must stay for as long as the server does. The caller holds one reference; null when there is no memory.
PVXServer* MakeMaskAlphaServer(const PVXMemRecord* memory, const PVXRunArray& mask, bool takesCopy);
