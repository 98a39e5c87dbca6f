#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"

#include <vector>

class PatMesh;
class Surface3D;
struct RenderJob;

// As with flat faces (see Flat/Footing.h), an outlined side of a solid that reaches into a flat face by less than half
// of its line only stands on it. Answers what of the regions lies in front of all such grounds, and appends these; null
// when there are none.
PlanarMapFaces CutAtGrounds(const PatMesh& mesh, const FaceRecordList& regions, const RenderJob& job,
                            std::vector<const Surface3D*>& grounds);
