#pragma once

class Camera;
class PatMesh;
class PtrListOfPath2D;

// Appends the same kind of pieces as the passes of PatchSilhouette, found from the facing at the nodes of one grid
// over the whole mesh. They are coarser and know nothing of creases, but always join up, whatever the surface is
// like. Runs inside a FailureTrap.
void TraceSampledSilhouettes(const PatMesh& mesh, const Camera& camera, PtrListOfPath2D& pieces);
