#pragma once

class GObject;
class PatMesh;

// Where two meshes of a solid go on into one another without a stroke between them, tells each what lies beyond its
// edge. There may be a slight corner, at which one turns away from the eye before the other does.
void LinkSmoothEdges(GObject& copy); // of a render, which its patches then point into

// Whether the two are linked so, or are one and the same.
bool AreLinked(const PatMesh& mesh, const PatMesh& other);
