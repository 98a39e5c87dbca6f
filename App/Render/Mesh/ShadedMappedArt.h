#pragma once

class ArtGroup;
class PatMesh;
struct RenderJob;

// Adds the mesh's mapped art to list A of the side, lit like the mesh: each run of shapes with the same colours
// becomes a mask, and behind it lie the bands of the mesh in the run's fill colour. The shade context has taken
// up the mesh's attribute. The mapped art itself stays as it is.
void ShadeMappedArtInRuns(PatMesh& mesh, const ArtGroup& bands, const RenderJob& job, int side);
