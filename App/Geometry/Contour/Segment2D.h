#pragma once

#include "App/Geometry/BaseObject.h"
#include "App/Geometry/Curves/Bezier2D.h"

#include <iosfwd>

class Matrix4;
class Path2D;
class PathOutput;
class Rect2D;

enum SegmentFlag : uint32_t {
    kSegCorner = 0x1,       // the handles on both sides of the end anchor are not tied to one direction
    kSegNoStroke = 0x2,     // left out when the contour is stroked
    kSegEndMark1 = 0x4,     // two marks of the end anchor that copies carry and splits clear on the
    kSegEndMark2 = 0x8,     // first piece
    kSegSilhouette1 = 0x10, // which silhouette a projected edge belongs to
    kSegSilhouette2 = 0x20,
    kSegSilhouette3 = 0x40,
    kSegBuilder = 0x80,         // made by a solid builder; its end anchor is never smoothed over
    kSegBulge = 0x100,          // a monotonic piece that leaves the wanted side of its chord
    kSegSmallTolerance = 0x200, // to be fitted closely
    kSegJointCounts = 0x400,    // a straight segment whose joints are tested for smoothness like curved ones
    kSegSelected = 0x800,       // takes part in the point selection
    kSegStraight = 0x1000,
    kSegEndSelected = 0x2000,
    kSegHandle2Shown = 0x4000, // the handle beside the end anchor
    kSegHandle1Shown = 0x8000, // the handle beside the start anchor
    kSegLocked = 0x1000000,
};

// What Select does to a segment. The other modes, up to 7, concern its contour.
enum SegmentSelectMode { kSelectNone = 0, kSelectAll = 1, kSelectSegment = 3, kSelectEndAnchor = 4 };

// What the ray from a point towards +x meets.
constexpr int kOnSegment = -1;

using PointCallback = void (*)(void* context, const Point2D& from, Point2D& to);

// One piece of a contour. It stores only the points behind its start: the start is the anchor before
// it, which every operation that needs it takes as `start`. Operations that make segments answer
// null, or 1, when there is no memory.
class Segment2D : public BaseObject {
public:
    void Changed(int code) override;
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    bool IsLocked() const override { return flags & kSegLocked; }
    void Select(int mode, int toggle) override;
    bool IsSelected() const override { return flags & (kSegSelected | kSegEndSelected); }
    bool IsFullySelected() const override { return (flags & kSegSelected) && (flags & kSegEndSelected); }

    virtual Segment2D* NewEmpty() const = 0;
    virtual Segment2D* Clone() const = 0;
    virtual Segment2D* Duplicate() const = 0; // a clone; that of a line also refers to the same contour
    virtual Segment2D* Reversed(const Point2D& start) const = 0;

    virtual const Point2D& GetPoint(int index) const = 0;
    virtual Point2D& GetPoint(int index) = 0;
    virtual const Point2D& GetEndPoint() const = 0;
    virtual Point2D& GetEndPoint() = 0;
    virtual Point2D GetMaxCorner() const = 0; // of the points stored here, control points included
    virtual Point2D GetMinCorner() const = 0;

    virtual void CopyFrom(const Segment2D& other) = 0; // of the same class
    virtual void Offset(const Point2D& vector) = 0;
    virtual void Scale(const Point2D& factors) = 0;
    virtual void MapPoints(void* context, PointCallback callback) = 0;
    virtual void Transform(const Matrix4& matrix) = 0;

    virtual int SplitAt(const Point2D& start, float t, Segment2D*& first, Segment2D*& second) const = 0;
    virtual int SplitHalf(const Point2D& start, Segment2D*& first, Segment2D*& second) const = 0;

    virtual Point2D PointAt(const Point2D& start, float t) const = 0;
    virtual double Length(const Point2D& start) const = 0; // a curve answers its control polygon's
    // 0 when both handles point along the chord towards each other, up to 2.
    virtual double BendMeasure(const Point2D& start) const = 0;
    virtual Point2D StartTangent(const Point2D& start) const = 0;
    virtual Point2D EndTangent(const Point2D& start) const = 0;

    // Both append to a contour that ends where this segment starts. 0 pieces chooses their number. The
    // second answers how many pieces there are, 0 without memory.
    virtual int FlattenInto(Path2D& contour, int pieces) const = 0;
    virtual int AppendMonotonicPieces(Path2D& contour, int side) const = 0;

    // How often the ray from the point towards +x crosses the segment, or kOnSegment.
    virtual int CrossingAt(const Point2D& start, const Point2D& point) const = 0;
    virtual bool Intersect(const Point2D& start, const Point2D& otherStart, const Segment2D& other, float& tThis,
                           float& tOther) const = 0;

    virtual void WritePS(PathOutput& output) const = 0;
    virtual int WriteText(std::ostream& stream) const = 0;

    bool IsCurve() const { return GetType() == kTypeBezierSegment2D; }
    // The segment as a cubic; the control points of a line lie on its end.
    Bezier2D Curve(const Point2D& start) const { return {start, GetPoint(0), GetPoint(1), GetPoint(2)}; }
    bool HitsRect(const Point2D& start, const Rect2D& rect) const;

    // True when the end of `before`, which starts at `start`, goes on into `after` within the angle
    // whose cosine is given. A missing neighbour counts as smooth.
    static bool IsSmoothJoin(const Segment2D* before, const Segment2D* after, const Point2D& start, float cosLimit);

    uint32_t flags = 0;
    Path2D* owner = nullptr; // the contour that holds the segment; not owned

protected:
    // The end of a split: hands both pieces out and answers 0, or neither and 1 when one is missing.
    static int HandOutPieces(Segment2D* piece1, Segment2D* piece2, Segment2D*& first, Segment2D*& second);
};
