#pragma once

#include "App/Geometry/IntRect.h"
#include "App/System/PtrList.h"

class CCDict;
class Camera;
class GGroup;
class Light;
class OStrm3D;
class PaintAttributeTable;

// The parts of a document that its file holds, wherever their owner keeps them.
struct NativeDocument {
    GGroup& scene;
    Camera& camera;
    PaintAttributeTable& attributes;
    PtrList<Light>& lights; // who has the list owns the lights that are read into it
    IntRect& pageRect;
    IntRect& printRect;
};

// The whole file, flushed. Runs inside a FailureTrap. Version 9 moves the matrices of the objects into their
// geometry, for good. (NativeReader::ReadObject reads it.)
void WriteNativeDocument(OStrm3D& stream, const NativeDocument& document);

// The same without version, page, camera and lights, as drags carry it.
void WriteNativeObjects(OStrm3D& stream, GGroup& scene, PaintAttributeTable& attributes);

// A document holds no list of its custom colours: they are those of its attributes, of which the later ones count.
// Runs inside a FailureTrap.
void AddCustomColorsOf(const PaintAttributeTable& attributes, CCDict& colors);
