#pragma once

class Object3D;
class PaintAttributeTable;

// How the caps of a rebuilt object differ from those of the old one. They are its first surfaces.
enum class CapChange { kNone, kDropped, kAdded };

// Gives the surfaces of a rebuilt object the paint and the mapped art of the old one's, by their order; either may be
// a group of such solids. The art keeps its size and, in proportion, its place. It is copied: the old object stays as
// it is, for Undo. Runs inside a FailureTrap.
void InheritSurfaces(Object3D& rebuilt, Object3D& old, CapChange caps, const PaintAttributeTable& attributes);
