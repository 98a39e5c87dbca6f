#pragma once

#include <cstdint>

class ArtGroup;
class PaintAttributeTable;
class PatMesh;

// Black hairlines without a fill.
int32_t AddOutlinePaint(PaintAttributeTable& attributes);

// A new group with a group for each patch, in the mesh's parameters: its outline and, with `innerLines`, the
// lines at its thirds. Runs inside a FailureTrap.
ArtGroup* BuildGridArt(const PatMesh& mesh, PaintAttributeTable& attributes, bool innerLines);
