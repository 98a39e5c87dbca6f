#pragma once

#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/ContourPieces.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "App/System/Failure.h"

#include <array>
#include <memory>

// Runs a build, which answers the object or null. All builders work inside this trap, where a lack of memory
// raises a failure; that is why none of their steps asks whether there was any.
template<class Build>
GObject* BuildInTrap(const Build& build)
{
    GObject* object = nullptr;
    return FailureTrap::Run([&] { object = build().release(); }) == kFailNone ? object : nullptr;
}

// A solid while it is being built. Its surfaces are numbered as they come, and caps go in front.
class SolidAssembly {
public:
    void AddSide(std::unique_ptr<Surface3D> side); // single-sided when the solid is closed
    void AddQuad(const std::array<Vector3, 4>& vertices, uint32_t flags);
    void AddCap(std::unique_ptr<Region3D> cap);

    // Paints all surfaces and hands the object over. The second notes its centre.
    std::unique_ptr<GObject> Finish(int32_t attrIndex);
    std::unique_ptr<GObject> FinishWithCenter(int32_t attrIndex);

    bool closed = false; // for the surfaces to come

private:
    void Prepare(Surface3D& surface);

    std::unique_ptr<GObject> object = std::make_unique<GObject>();
    int surfaceCounter = 0;
};

// Warns of a crossing, once for all the builds that share the flag word.
class CrossingWarning {
public:
    CrossingWarning(uint32_t& flags, uint32_t askedFlag) : flags(flags), askedFlag(askedFlag) {}

    // Whether to go on: nothing `crosses()`, or the user does not mind. After a warning nothing is examined.
    template<class Test>
    bool Passes(int question, const Test& crosses)
    {
        return (flags & askedFlag) || !crosses() || Ask(question);
    }
    bool PassesOutline(const Path2D& outline);

private:
    bool Ask(int question);

    uint32_t& flags;
    uint32_t askedFlag;
};

// The flags of a surface, and of its patches, whose edge `start` is swept from the start of the piece and whose
// opposite edge from its end.
uint32_t SmoothSurfaceFlags(const ContourPiece& piece, PatchEdge start);
uint32_t SmoothPatchFlags(const ContourPiece& piece, PatchEdge start);

// `point(row, column)` answers each control point.
template<class Point>
void SetControlPoints(BezierPatch& patch, const Point& point)
{
    for (int row = 0; row < BezierPatch::kOrder; row++)
        for (int column = 0; column < BezierPatch::kOrder; column++)
            patch.ControlPoint(row, column) = point(row, column);
}

Path3D& AddEmptyHole(Region3D& face, const Vector3& start);
std::unique_ptr<Region3D> Reversed(const Region3D& face);
void FrameAcrossXY(Region3D& face); // by its bounds, for a face of constant z

// A flat face: the first contour with the others as its holes, taken into space by `place`.
template<class Place>
std::unique_ptr<Region3D> NewFace(const std::vector<const Path2D*>& contours, const Place& place)
{
    auto face = std::make_unique<Region3D>(place(contours[0]->start));
    AppendPlaced(face->outline, *contours[0], place);
    for (std::size_t i = 1; i < contours.size(); i++)
        AppendPlaced(AddEmptyHole(*face, place(contours[i]->start)), *contours[i], place);
    return face;
}
