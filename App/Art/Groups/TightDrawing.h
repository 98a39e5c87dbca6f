#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Rect2D.h"

class Art;
class ArtList;
class GfxPort;
class PaintAttributeTable;
class ViewMapping;

// Faces meet edge to edge. Where the corner of one lies on the edge of another, rounding leaves a pixel now and then to
// what is behind both. So each is drawn a hair aside before it is drawn in its place.
class TightDrawing {
public:
    // Leaves out what does not reach into `shown`, in units of the art.
    TightDrawing(GfxPort& port, PaintAttributeTable& attributes, const Matrix4& toPixels, const Rect2D& shown,
                 ViewMapping* guides);

    // Answers what a drawing loop has given up with, or 0.
    int Draw(ArtList& art);

private:
    float FarthestReach() const;
    int Draw(Art& item);
    int DrawAside(Art& item);

    GfxPort& port;
    PaintAttributeTable& attributes;
    ViewMapping* guides; // null when they are not shown
    Matrix4 inPlace, aside;
    Rect2D area; // what is drawn has its bounds there
};
