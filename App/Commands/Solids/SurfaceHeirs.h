#pragma once

class Object3D;
class PaintAttributeTable;
class Surface3D;

// Gives the surfaces of a rebuilt object the paint, the names and the mapped art of the old one's that lay in their
// place (see Lineage.h). Either may be a group of such solids. The art keeps its size and, in proportion, its place. It
// is copied: the old object stays as it is, for Undo. Runs inside a FailureTrap.
void InheritSurfaces(Object3D& rebuilt, Object3D& old, const PaintAttributeTable& attributes);

// In a solid with surfaces, the one that has taken the place of that of the other. Runs inside a FailureTrap.
Surface3D& FindHeir(const Surface3D& surface, Object3D& old, Object3D& rebuilt);
