/*
 * Collects the surfaces of a solid into one object and holds helpers that the builders share.
 * Sides are appended and caps prepended, each passing through Prepare for its sidedness and
 * number; Finish then paints the object and gives it away. CrossingWarning asks the user about
 * crossing outlines and records that in a flag word shared between builds.
 */
#include "App/Scene/Solids/SolidAssembly.h"

#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

uint32_t SmoothSurfaceFlag(PatchEdge edge)
{
    // The edge's position in the table selects the bit, so the edge must be listed there.
    return kSurfaceSmoothEdge0 << (std::ranges::find(kEdgesOfSurfaceFlags, edge) - kEdgesOfSurfaceFlags);
}

// The normal of a face is that of the polygon of its handles, which may run the other way around than its outline does:
// that of a thin bent wall does.
bool RunsUnlikeItsHandles(const Region3D& face)
{
    constexpr double kSure = 0.001; // of the square of its extent
    const Path3D& outline = face.outline;
    Vector3 area;
    for (int32_t i = 0; i < outline.knots.Count(); i++) {
        const auto& [a, b, c, d] = outline.GetCurve(i);
        const Vector3& start = outline.start; // seen from the origin, rounding would count
        area += TwentyfoldAreaBeside(Bezier3D(a - start, b - start, c - start, d - start));
    }
    const Vector3 extent = face.GetBounds().max - face.GetBounds().min;
    // Only a clear contradiction counts, since rounding can give a nearly empty outline either
    // sign. For an extent of length 100 the product must fall below -10.
    return Dot(area, face.GetNormal()) < -kSure * Dot(extent, extent);
}

} // namespace

void SolidAssembly::Prepare(Surface3D& surface)
{
    // `closed` is read as each surface arrives, so it has to be set before the first one is added.
    surface.flags |= closed ? kSurfaceSingleSided : kSurfaceDoubleSided;
    surface.SetDefaultName(++surfaceCounter);
}

void SolidAssembly::AddSide(std::unique_ptr<Surface3D> side)
{
    Prepare(*side);
    object->AddSurface(side.get());
    side.release();
}

void SolidAssembly::AddQuad(const std::array<Vector3, 4>& vertices, uint32_t flags)
{
    auto quad = std::make_unique<Polygon3D>();
    quad->SetVertices(static_cast<int32_t>(vertices.size()), vertices.data());
    quad->flags |= flags;
    AddSide(std::move(quad));
}

void SolidAssembly::AddCap(std::unique_ptr<Region3D> cap)
{
    // Reversal makes a new face, so it comes before the cap flag, the frame and the name are set.
    if (RunsUnlikeItsHandles(*cap))
        cap = Reversed(*cap);
    cap->flags |= kSurfaceCap;
    cap->TurnFrameOutward();
    Prepare(*cap);
    object->PrependSurface(cap.get());
    cap.release();
}

std::unique_ptr<GObject> SolidAssembly::Finish(int32_t attrIndex)
{
    object->SetAttrIndex(nullptr, attrIndex, false);
    // Moves the object out, so nothing can be added to this assembly afterwards.
    return std::move(object);
}

std::unique_ptr<GObject> SolidAssembly::FinishWithCenter(int32_t attrIndex)
{
    // Must precede Finish, which gives the object away.
    object->center = object->Bounds().GetCenter();
    return Finish(attrIndex);
}

bool CrossingWarning::PassesOutline(const Path2D& outline)
{
    return Passes(kAskOutlineCrossesItself, [&] { return CrossesItself(outline); });
}

bool CrossingWarning::Ask(int question)
{
    // Set before the answer is known, so a refusal also counts as having been asked.
    flags |= askedFlag;
    userInterface->EndBusyCursor();
    // On refusal the busy cursor stays off, since the build ends here.
    if (!userInterface->Confirm(question))
        return false;
    userInterface->BeginBusyCursor();
    return true;
}

uint32_t SmoothSurfaceFlags(const ContourPiece& piece, PatchEdge start)
{
    return (piece.smoothStart ? SmoothSurfaceFlag(start) : 0) |
           (piece.smoothEnd ? SmoothSurfaceFlag(OppositeEdge(start)) : 0);
}

uint32_t SmoothPatchFlags(const ContourPiece& piece, PatchEdge start)
{
    return (piece.smoothStart ? PatchEdgeFlag(kPatchEdgeSmooth0, start) : 0) |
           (piece.smoothEnd ? PatchEdgeFlag(kPatchEdgeSmooth0, OppositeEdge(start)) : 0);
}

Path3D& AddEmptyHole(Region3D& face, const Vector3& start)
{
    auto hole = std::make_unique<Path3D>(start);
    face.AddHole(hole.get());
    // The face owns the hole now, so the reference is good only as long as the face keeps it.
    return *hole.release();
}

std::unique_ptr<Region3D> Reversed(const Region3D& face)
{
    // The given face stays as it is; the caller owns the new one.
    return std::unique_ptr<Region3D>(face.Reversed());
}

void FrameAcrossXY(Region3D& face)
{
    const BBox3D box = face.GetBounds();
    face.SetFrame(box.min, {box.min.x, box.max.y, box.min.z}, {box.max.x, box.min.y, box.min.z});
}
