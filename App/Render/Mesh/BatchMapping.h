#pragma once

#include <span>

class ArtList;
class PatMesh;
class PatchRenderItem;
struct RenderJob;

// The other way of mapping art: the planar map cuts it exactly to the faces of the items, masks and all, so that it
// needs no mask on the page. Each object of art gives a face one piece at most. Strokes, bands of shading and groups
// with kArtCountedGroup are mapped the usual way. The list may be null, and stays as it is. Runs inside a FailureTrap.
void MapArtInBatches(PatMesh& mesh, const RenderJob& job, std::span<PatchRenderItem* const> items, const ArtList* art);
