#pragma once

#include "App/Geometry/Contour/Segment2D.h"
#include "App/Geometry/Rect2D.h"
#include "App/System/Pooled.h"
#include "App/System/PtrList.h"

class Camera;
class CameraMapping;
class GfxPort;
class PathOwner;
class Selection;
class Vector3;
class ViewMapping;
class Bezier2D;

enum PathFlag : uint32_t {
    kPathPatchBorder = 0x1, // a piece along the border of a patch
    kPathSideMark1 = 0x2,   // on which side of the contour its face lies; one of the two is set
    kPathSideMark2 = 0x4,
    kPathJoinedCopy = 0x8,
    kPathBoundsValid = 0x10,
    kPathConvex = 0x20,
    kPathHasNoStroke = 0x80, // some segment is left out when stroking: stroke segment by segment
    kPathWarped = 0x100,     // made of many short pieces by clipping or warping; RebuildByFitting smooths it
    kPathWinding1 = 0x200,
    kPathWinding2 = 0x400,
    kPathClosed = 0x800,
    kPathRect = 0x1000, // an axis-aligned rectangle; set on located pieces of mapped art too
    kPathShaded = 0x4000,
    kPathSomeSelected = 0x8000,
    kPathAllSelected = 0x10000,
    kPathStartSelected = 0x20000,
    kPathJoiner = 0x40000,
    kPathOneSelected = 0x80000, // exactly one anchor
    kPathStartCorner = 0x100000,
    kPathStartHandleShown = 0x200000,
    kPathEndHandleShown = 0x400000,
    kPathExactBoundsValid = 0x800000,
    kPathLocked = 0x1000000,
    kPathHiddenMirror = 0x2000000, // the hidden bit of the art that holds the contour
};

constexpr uint32_t kPathAnyBoundsValid = kPathBoundsValid | kPathExactBoundsValid;

// What IsSmoothAt answers.
enum SmoothAnchor { kSmoothStart = 0x2, kSmoothEnd = 0x8 };

// What a hit test has found.
enum PathHit {
    kHitNothing = 0,
    kHitSegment = 1, // seen through a camera
    kHitStroke = 3,
    kHitAnchor = 4,
    kHitIncomingHandle = 5,
    kHitOutgoingHandle = 6,
};

// The part of the page that drag feedback has been drawn on since the views last reset it.
inline Rect2D FeedbackBounds;

enum PointPosition { kPointOutside = 0, kPointInside = 1, kPointOnBorder = 2 };

// One open or closed contour: a start point and the segments behind it, which it owns.
//
// Anchor 0 is `start`, anchor i the end of segment i - 1. A closed contour stores its closing segment,
// which ends at `start`. Whoever changes points directly calls NotifyChanged, or clears
// kPathAnyBoundsValid. Operations that build answer null, or 1, when there is no memory, and leave
// the contour usable.
class Path2D : public Pooled<Path2D, 50, 500> {
public:
    Path2D() = default;
    explicit Path2D(const Point2D& start) : start(start) {}
    Path2D(const Point2D& start, const Point2D& end);
    Path2D(const Path2D& other); // without memory the copy has no segments; Clone can tell
    Path2D& operator=(const Path2D&) = delete;
    ~Path2D();

    // --- Building (Path2D.cpp)

    // Deletes the segments and all flags; the start stays.
    void Clear();
    // Appends copies of the segments to `destination`, or to a new contour when it is null, and gives it
    // the flags and handles of this one.
    Path2D* Clone(Path2D* destination = nullptr) const;

    // Takes the segment over. One of zero length is deleted; when the answer is 1 it stays the caller's.
    int AppendSegment(Segment2D* segment);
    // The same for a segment just made, which may be null for want of memory. It is never given back.
    int AppendNew(Segment2D* segment);
    int AppendCopies(const PtrList<Segment2D>& others); // on failure those before the failure stay
    int Prepend(Segment2D* segment);                    // the caller moves `start`
    int InsertAfterCursor(Segment2D* segment);
    // Appends copies, behind a straight joint when the other contour starts elsewhere.
    int AppendPath(const Path2D* other);
    // Replaces the segments by those of the other contour, which has none afterwards. Needs no memory.
    void TakeSegments(Path2D& other);
    Segment2D* NextSegment() const; // beside the cursor; null at the ends
    Segment2D* PrevSegment() const;

    const Point2D& GetAnchor(int32_t index) const; // where segment `index` starts
    bool IsAnchorSelected(int32_t index) const;
    const Point2D& GetEndPoint() const;
    bool IsClosed() const { return flags & kPathClosed; }
    bool EndsAtStart() const { return GetEndPoint() == start; } // whatever its flags say
    Point2D GetStartTangent() const;                            // these two need a segment
    Point2D GetEndTangent() const;

    const Rect2D& GetBounds() const;      // of anchors, control points and handles
    const Rect2D& GetExactBounds() const; // of the curve
    bool HitsRect(const Rect2D& rect) const;
    bool IsLocked() const { return flags & kPathLocked; }
    bool IsStartSelected() const { return flags & kPathStartSelected; }
    void NotifyChanged(int code);
    void WritePostScript(PathOutput& output) const;

    // Moves the middle of the curve by the offset and keeps its ends and the directions of its handles.
    static void ReshapeBezierThrough(Bezier2D& curve, const Point2D& offset);

    // --- Measures (Path2DMeasures.cpp)

    bool IsClockwise() const; // in the y-up frame of artwork
    double Area() const;      // of the polygon of anchors
    double SignedArea() const;
    // Only straight segments have a border.
    PointPosition Contains(const Point2D& point) const;
    // A point inside the contour, or (-1, -1) when none was found. Seed 1 tries the middle first.
    Point2D FindInteriorPoint(uint32_t seed) const;
    bool Overlaps(const Path2D& other) const; // whether an anchor of this one lies in the other

    // --- Reversal and clean-up (Path2DCleanUp.cpp)

    // The contour run backwards, made in `destination`, which is empty, or in a new contour.
    Path2D* Reversed(Path2D* destination = nullptr) const;
    void Reverse();
    // Tiny is what is shorter than a 450th of the contour's diagonal.
    Path2D& RemoveTinySegments();
    void SplitMonotonic(int side); // into pieces that do not turn in y; see kSegBulge
    void Flatten(int pieces);      // each curve into that many lines, a power of two
    void MapPoints(void* context, PointCallback callback);

    // --- Corners (Path2DCorners.cpp)

    void MarkCorners(); // where the geometry has them; marks nothing smooth
    // Marks every anchor as a corner or smooth, after its two handles; with 1 only the start, together with
    // the last anchor of a closed contour.
    void UpdateCornerFlags(int closingAnchorOnly);

    // --- Joints (Path2DJoints.cpp)

    // The index behind the cursor; at the last segment 0 when the contour ends on its start, else -1.
    int NextIndexWrapped() const;
    // Which ends of a piece of the contour are smooth, as SmoothAnchor bits. The piece, a straight segment
    // or a run of curves, starts behind the segment `previousIndex` (-1 for none) and ends with the one at
    // the cursor.
    int IsSmoothAt(int previousIndex) const;

    // --- Drawing and transformation (Path2DDraw.cpp)

    // Both answer the busy ticker's 100 when the time for drawing is over, else 0. With a matrix, mode 8
    // shows what dragging the selected points by it does; any other mode shows the whole moved.
    int Draw(ViewMapping& mapping, int mode, const Matrix4* matrix) const;
    int DrawSelectionMarks(ViewMapping& mapping, int alsoDrawSelectedParts) const;
    void DrawOutline(ViewMapping& mapping) const; // as one filled polygon (Path2DOutline.cpp)
    // With `selectedOnly` a locked contour stays where it is.
    void Offset(const Point2D& vector, int selectedOnly);
    void Transform(const Matrix4& matrix, int selectedOnly);
    void Scale(const Point2D& factors);

    // --- Selecting points and segments (Path2DSelect.cpp)

    void SetStartSelection(int mode, int toggle);
    // Brings the selection in order after a change of `reference`: a segment, the owner, or null for the
    // start anchor. Then the owner is told. Modes 1, 3, 5 and 7 carry its state over to the whole contour,
    // 2 deselects the rest, 6 adjusts its neighbours, 0 only recounts.
    int SelectPoints(int mode, const BaseObject* reference);
    void ClearPointSelection(int recompute); // of the handles shown: 0 hides them, 1 shows the right ones
    PathHit HitTestPoint(const ViewMapping& mapping, const Point2D& pagePoint, Segment2D** hit) const;
    bool SelectPointsInRect(const Rect2D& rect, int mode); // modes 5 to 7 toggle
    int BuildPointSelection(PathOwner& object, Selection& selection) const;
    int AddPointSelection(PathOwner& object, Selection& selection, int onlyIfSelected) const;
    void SelectFromEntry(const BaseObject& object, const Selection& selection); // the entry at its cursor
    void SetOutHandleAtCursor(const Point2D& pagePoint);

    // --- From a plane in space to the screen (Path2DProject.cpp)

    // The contour point (x, y) lies at origin + x u + y v in view space. Both need an owner, whose kind of
    // art is made.

    // Answers new art with the picture of the contour, or null. Nothing may lie behind the eye.
    PathOwner* ProjectFromPlane(const Camera& camera, const Vector3& u, const Vector3& v, const Vector3& origin) const;
    // Outlines the visible pieces until the port reports a hit. Answers what it has reported, 0 for
    // nothing, or 1 without memory.
    int OutlineFromPlaneClipped(const Camera& camera, GfxPort& port, const Vector3& u, const Vector3& v,
                                const Vector3& origin) const;

    // --- Through a camera, lying in the plane z = 0 of the scene (Path2DCamera.cpp)

    // Both answer the busy ticker's 100 when the time for drawing is over, else 0. Mode 8 draws selected
    // segments only, mode 4 leaves out those with all their points selected.
    int DrawThroughCamera(CameraMapping& mapping, int mode) const;
    int DrawMarksThroughCamera(CameraMapping& mapping) const;
    // Leaves the cursor at the segment hit. The hit point lies on the page and has a depth.
    PathHit HitTestThroughCamera(const CameraMapping& mapping, const Point2D& point, Segment2D** hit,
                                 Vector3& hitPoint) const;
    bool SelectInRectThroughCamera(const CameraMapping& mapping, const Rect2D& rect) const;

    // --- Smoothing (RebuildByFitting.cpp)

    // Replaces runs of short pieces by fitted curves; tolerance 0 chooses it.
    void RebuildByFitting(float tolerance);

    mutable PtrList<Segment2D> segments; // owned; mutable for the cursor that every walk puts back
    Point2D start;
    Point2D startHandle; // relative to the first anchor; (0, 0) is none
    Point2D endHandle;   // relative to the last anchor
    mutable uint32_t flags = 0;
    mutable Rect2D bounds; // these two are valid while their flags are set
    mutable Rect2D exactBounds;
    BaseObject* owner = nullptr; // told about changes; not owned
};

// Whether the handles on both sides of an anchor do not form one line through it.
bool IsCornerAt(const Point2D& anchor, const Point2D& in, const Point2D& out);

// Whether the curve crosses the ray from the point towards +x an odd number of times. A curve that
// ends on the level of the point lies on one side of it there, so that the anchor counts once for the two
// segments that meet in it, or not at all.
bool CrossesRay(const Bezier2D& curve, const Point2D& point);
