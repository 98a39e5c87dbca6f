#pragma once

#include "App/PlanarMap/FaceRecordList.h"
#include "App/PlanarMap/PlanarMapArt.h"

#include <initializer_list>
#include <string>

// Faces from contours written like those of TextContour, the outline first.
FaceRecord* NewFace(std::initializer_list<const char*> contours);
// A list with one face for each outline.
FaceRecordList* NewFaces(std::initializer_list<const char*> outlines);

// Art of any type with contours.
class PlacedArt final : public PlanarMapArt {
public:
    PlacedArt(int type, std::initializer_list<const char*> contours);

    int GetType() const override { return type; }
    Rect2D ExactBounds() const override;
    int32_t CountOutlines() const override { return outlines.Count(); }
    const Path2D& GetOutline(int32_t index) const override { return *outlines[index]; }

private:
    int type;
    PtrListOfPath2D outlines;
};

// A closed contour from where it reads smallest: its anchors, each followed by the handles of the curve that
// starts there: "0,0 10,0 c 12,4 12,6 10,10".
std::string Describe(const Path2D& contour);
// "outline - hole - hole [ids]"; the holes are sorted and the brackets missing without ids.
std::string Describe(const FaceRecord& face);
// The faces sorted, with "; " between them; "none" without a list.
std::string Describe(const FaceRecordList* faces);

// Inside the outline and outside the holes.
bool Covers(const FaceRecord& face, const Point2D& point);

// Elements of faces and of their geometry in use, for tests that look for leaks.
unsigned CountFaceObjects();
