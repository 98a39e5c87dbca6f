/*
 * Implements the leaf of the art tree around one contour, which it owns and which points back to
 * it. Most calls go on to the contour, with two things kept right on the way: the locked and
 * hidden bits that the contour mirrors, and the cached bounds and shape bits that a change of
 * geometry can make stale. Moving or reshaping the contour also drops the parent's bounds. Paint
 * is only an index into a table that the caller supplies.
 */
#include "App/Art/Paths/ArtPath.h"

#include "App/Art/ArtSurface.h"
#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/StrokeBounds.h"
#include "App/Art/PointMapping.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Selection.h"
#include "App/System/Flags.h"

#include <algorithm>

namespace {

constexpr int kStepsOnSurface = 10; // in which curves follow a surface while it is drawn

// The contour's bit that follows when one of the art's bits is set or cleared by itself.
uint32_t MirrorOf(uint32_t bits)
{
    // Compared for equality, so a word with both bits, or with others beside them, gives 0.
    // TakeFlags therefore asks for each bit separately.
    return bits == kArtLocked ? kPathLocked : bits == kArtHidden ? kPathHiddenMirror : 0u;
}

bool KeepsAxes(const Matrix4& matrix)
{
    // The terms that mix x and y. A quarter turn sets them too, so it counts as not keeping the
    // axes.
    return matrix.m[1] == 0 && matrix.m[4] == 0;
}

} // namespace

ArtPath::ArtPath(const Point2D& start) : path(start)
{
    path.owner = this;
    flags = kArtPathArt;
}

ArtPath* ArtPath::NewInstance() const
{
    return new ArtPath;
}

ArtPath* ArtPath::NewInstanceAt(const Point2D& start) const
{
    return new ArtPath(start);
}

ArtPath* ArtPath::NewPiece() const
{
    ArtPath* const piece = NewInstance();
    // Only the paint index is passed on; the flags stay those of a new path.
    if (piece)
        piece->attrIndex = attrIndex;
    return piece;
}

int ArtPath::SetPath(const Path2D& other)
{
    path.Clear();
    path.start = other.start;
    const int failure = path.AppendCopies(other.segments);
    // The cached bounds are not copied, so their valid bits must not come along.
    path.flags = other.flags & ~kPathAnyBoundsValid;
    // The source's locked and hidden mirrors came with its flags; this puts back the ones of this
    // object.
    TakeFlags(flags);
    DropParentBounds();
    return failure;
}

int ArtPath::SetRectangle(float x0, float y0, float x1, float y1)
{
    path.start = {x0, y0};
    // For 0, 0, 4, 2 the sides end at (0, 2), (4, 2), (4, 0) and (0, 0), the last one on the
    // start, as a closed contour needs.
    for (const Point2D& corner : {Point2D(x0, y1), Point2D(x1, y1), Point2D(x1, y0), path.start}) {
        auto* const side = new LineSegment2D(corner);
        if (side)
            side->flags |= kSegCorner;
        if (path.AppendNew(side))
            return 1;
    }
    path.flags |= kPathClosed | kPathStartCorner;
    return 0;
}

ArtPath& ArtPath::RemoveTinySegments()
{
    path.RemoveTinySegments();
    return *this;
}

void ArtPath::RotateStartAfter(int32_t index)
{
    if (!path.IsClosed() || index < 0 || index >= path.segments.Count())
        return;
    const Segment2D& last = *path.segments[index];
    // With four segments and index 1 the order 0 1 2 3 becomes 2 3 0 1. The pointers move, not the
    // segments, so last stays valid.
    std::rotate(path.segments.begin(), path.segments.begin() + index + 1, path.segments.end());
    path.start = last.GetEndPoint();
    // In a closed contour the start and the end of the last segment are one anchor, so the start
    // takes over its corner and selection bits.
    SetFlag(path.flags, kPathStartCorner, last.flags & kSegCorner);
    SetFlag(path.flags, kPathStartSelected, last.flags & kSegEndSelected);
    path.flags &= ~kPathAnyBoundsValid;
}

// --- What the contour asks

void ArtPath::GetOwnerBounds(BBox3D& bounds)
{
    Rect2D shown;
    // Without a source of attributes the stroke is left out of the bounds.
    GetBounds(shown, false, GetShownAttributes ? GetShownAttributes() : nullptr);
    bounds = BBox3D(shown);
}

int ArtPath::PassPathTo(ArtSurface& surface, const Camera& camera, GfxPort& port) const
{
    return surface.ProjectMappedPathClipped(port, camera, flags & kArtShading, kStepsOnSurface, path);
}

// --- Notices and selection

void ArtPath::Changed(int code)
{
    if (code == kBoundsChanged || code == kBoundsChangedBack)
        path.flags &= ~kPathAnyBoundsValid;
    if (parent)
        parent->Changed(code);
}

int ArtPath::ChildSelectionChanged(int mode, BaseObject* child)
{
    constexpr uint32_t kStartState = kPathStartSelected | kPathStartHandleShown | kPathEndHandleShown;
    if (!child && !(path.flags & kPathAllSelected) && (path.flags & kStartState))
        return path.SelectPoints(mode, nullptr); // which comes back with this object as the child
    return parent ? parent->ChildSelectionChanged(mode, this) : 0;
}

void ArtPath::Select(int mode, int toggle)
{
    if (mode != kSelectNone && mode != kSelectAll) {
        path.SetStartSelection(mode, toggle);
        return;
    }
    // Toggling a partly selected path selects all of it; only a fully selected one is turned off.
    const bool on = toggle ? !IsFullySelected() : mode == kSelectAll;
    path.SetStartSelection(on, 0); // which clears the summary
    for (Segment2D* segment : path.segments)
        segment->Select(on, 0);
    if (on)
        path.flags |= kPathSomeSelected | kPathAllSelected | (path.segments.IsEmpty() ? kPathOneSelected : 0u);
    RecomputeHandleSelection();
}

int ArtPath::CollectSelected(ArtList& list)
{
    if (IsTaken(*this))
        list.Append(this);
    return 0;
}

int ArtPath::SaveSelection(Selection& selection)
{
    return path.BuildPointSelection(*this, selection);
}

int ArtPath::SaveSelectionFlagged(Selection& selection, uint32_t bits, bool selectedOnly)
{
    return TestFlagsDeep(bits) ? path.AddPointSelection(*this, selection, selectedOnly) : 0;
}

void ArtPath::RestoreSelection(Selection& selection)
{
    path.SelectFromEntry(*this, selection);
}

void ArtPath::RecomputeHandleSelection()
{
    path.ClearPointSelection(1);
}

int ArtPath::ForEachOfType(const ArtVisitor& visitor, int type)
{
    return type == 0 || type == kTypeArtPath ? visitor(*this) : 0;
}

// --- Flags

void ArtPath::TakeFlags(uint32_t word)
{
    flags = word;
    path.flags &= ~(kPathLocked | kPathHiddenMirror);
    path.flags |= MirrorOf(word & kArtLocked) | MirrorOf(word & kArtHidden);
}

void ArtPath::SetFlags(uint32_t bits)
{
    Art::SetFlags(bits);
    path.flags |= MirrorOf(bits);
}

void ArtPath::ClearFlags(uint32_t bits)
{
    Art::ClearFlags(bits);
    path.flags &= ~MirrorOf(bits);
}

FlagState ArtPath::TestFlagsDeep(uint32_t bits) const
{
    return flags & bits ? kFlagsEverywhere : kFlagsNowhere;
}

// --- Bounds and geometry

void ArtPath::GetBounds(Rect2D& out, bool, const PaintAttributeTable* attributes) const
{
    out = path.GetBounds();
    if (!attributes || !(flags & kArtStroked))
        return;
    // A plain margin: a width of 4 turns 0 to 10 into -2 to 12. Joins and caps play no part here;
    // GetBoundsExact hands the path and the whole attribute to GrowByStroke instead.
    const float halfWidth = (*attributes)[attrIndex].lineWidth * 0.5f;
    if (halfWidth > 0)
        out.Inset(-halfWidth, -halfWidth);
}

void ArtPath::GetBoundsExact(Rect2D& out, bool, const PaintAttributeTable* attributes) const
{
    out = path.GetExactBounds();
    if (attributes && (flags & kArtStroked))
        GrowByStroke(out, path, (*attributes)[attrIndex]);
}

bool ArtPath::IntersectsRect(const Rect2D& rect) const
{
    // The stroke does not count, however wide.
    return path.GetBounds().Intersects(rect);
}

void ArtPath::Transform(const Matrix4& matrix, bool selectedOnly)
{
    if (selectedOnly && !IsFree(*this))
        return;
    // Moving some of the points can break both shape bits. Moving all of them with a turn or slant
    // keeps a convex contour convex but may end a rectangle.
    if (selectedOnly && !IsFullySelected())
        path.flags &= ~(kPathRect | kPathConvex); // whatever its shape becomes
    else if (!KeepsAxes(matrix))
        path.flags &= ~kPathRect;
    path.Transform(matrix, selectedOnly);
    DropParentBounds();
}

void ArtPath::Translate(const Point2D& vector, bool selectedOnly)
{
    if (selectedOnly && !IsFree(*this))
        return;
    if (selectedOnly && !IsFullySelected())
        path.flags &= ~(kPathRect | kPathConvex);
    path.Offset(vector, selectedOnly);
    path.flags &= ~kPathAnyBoundsValid; // moved along, they would keep how coarse numbers are far out
    DropParentBounds();
}

void ArtPath::Scale(const Point2D& factors)
{
    // Scaling along the axes leaves rectangles rectangular and convex shapes convex, so those bits
    // stay.
    path.Scale(factors);
    DropParentBounds();
}

void ArtPath::MapPoints(PointMapping& mapping)
{
    path.MapPoints(&mapping, [](void* context, const Point2D& from, Point2D& to) {
        to = static_cast<PointMapping*>(context)->Map(from);
    });
    // The mapping can be of any form, so neither shape bit may stay.
    path.flags &= ~(kPathRect | kPathConvex);
    DropParentBounds();
}

// --- Paint

int ArtPath::CollectAttrIndexes(IntList& list, bool selectedOnly) const
{
    return IsTaken(*this, selectedOnly) ? list.Append(attrIndex) : 0;
}

void ArtPath::SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly)
{
    if (!IsTaken(*this, selectedOnly))
        return;
    attrIndex = index;
    FollowPaint(*this, attributes, index);
}

void ArtPath::ShiftAttrIndexes(int32_t delta, bool selectedOnly)
{
    if (!selectedOnly || IsSelected())
        attrIndex += delta;
}

// --- Flattening

int ArtPath::CollectLeaves(ArtList& list)
{
    // The object itself goes into the list, not a copy, so a caller that needs the original
    // flattens a clone.
    return list.Append(this);
}
