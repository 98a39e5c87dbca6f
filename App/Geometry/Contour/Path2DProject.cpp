#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/PathOwner.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"

#include <memory>

namespace {

// The joints between the pieces of one curve are smooth.
constexpr uint32_t kMarksOfEnd = kSegCorner | kSegBuilder;

// Where a contour lies in view space.
struct PlaneFrame {
    const Vector3& u;
    const Vector3& v;
    const Vector3& origin;

    Vector3 At(const Point2D& p) const { return origin + u * p.x + v * p.y; }
    Bezier3D Curve(const Segment2D& segment, const Point2D& start) const
    {
        return {At(start), At(segment.GetPoint(0)), At(segment.GetPoint(1)), At(segment.GetPoint(2))};
    }
};

Point2D OnPage(const Camera& camera, const Vector3& viewPoint)
{
    return Point2DFromPoint3D(camera.Project(viewPoint));
}

// These answer null without memory.
Segment2D* NewLine(const Camera& camera, const Vector3& end, uint32_t flags)
{
    return new LineSegment2D(OnPage(camera, end), flags);
}

Segment2D* NewCurve(const Camera& camera, const Bezier3D& curve, uint32_t flags)
{
    return new BezierSegment2D(OnPage(camera, curve.p1), OnPage(camera, curve.p2), OnPage(camera, curve.p3), flags);
}

// Empty art like that which holds the contour.
std::unique_ptr<PathOwner> NewArtFor(const Path2D& contour)
{
    const PathOwner* const owner = dynamic_cast<const PathOwner*>(contour.owner);
    return std::unique_ptr<PathOwner>(owner ? owner->NewOwner() : nullptr);
}

int AppendCurvePicture(Path2D& picture, const Camera& camera, const Bezier3D& curve, uint32_t flags)
{
    Bezier3D pieces[4];
    const int count = SplitForProjection(curve, camera, pieces);
    for (int i = 0; i < count; i++) {
        const bool isLast = i == count - 1;
        if (picture.AppendNew(NewCurve(camera, pieces[i], isLast ? flags : flags & ~kMarksOfEnd)))
            return 1;
    }
    return 0;
}

// Adds visible pieces to the path of a port, each as a contour of its own. Every answer but 0 ends the work: 1 without
// memory, else what the art has answered.
class PieceOutliner {
public:
    PieceOutliner(PathOwner& art, const Camera& camera, GfxPort& port) : art(art), camera(camera), port(port) {}

    int OutlineLine(Vector3 from, Vector3 to, uint32_t flags) const
    {
        if (!ClipLineAtNear(from, to, camera.GetNear()))
            return 0;
        return Outline(from, NewLine(camera, to, flags));
    }

    int OutlineCurve(const Bezier3D& curve, uint32_t flags) const
    {
        Bezier3D pieces[4];
        const int count = SplitForProjection(curve, camera, pieces);
        for (int i = 0; i < count; i++)
            if (const int answer = OutlineClippedBezier3D(pieces[i], flags & ~kMarksOfEnd))
                return answer;
        return 0;
    }

private:
    int OutlineClippedBezier3D(const Bezier3D& curve, uint32_t flags) const
    {
        Bezier3D parts[4];
        const int count = ClipCurveAtNear(curve, camera.GetNear(), parts);
        for (int i = 0; i < count; i++)
            if (const int answer = Outline(parts[i].p0, NewCurve(camera, parts[i], flags)))
                return answer;
        return 0;
    }

    int Outline(const Vector3& from, Segment2D* picture) const
    {
        Path2D& contour = art.GetContour();
        contour.start = OnPage(camera, from);
        if (contour.AppendNew(picture))
            return 1;
        const int answer = art.OutlineContour(port);
        contour.Clear();
        return answer;
    }

    PathOwner& art;
    const Camera& camera;
    GfxPort& port;
};

} // namespace

PathOwner* Path2D::ProjectFromPlane(const Camera& camera, const Vector3& u, const Vector3& v,
                                    const Vector3& origin) const
{
    std::unique_ptr<PathOwner> art = NewArtFor(*this);
    if (!art)
        return nullptr;
    const PlaneFrame frame{u, v, origin};
    Path2D& picture = art->GetContour();
    picture.start = OnPage(camera, frame.At(start));
    picture.flags |= flags & ~(kPathAnyBoundsValid | kPathRect); // a rectangle does not look like one
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        const Point2D& end = segment->GetEndPoint();
        const int failed = segment->flags & kSegStraight
                               ? picture.AppendNew(NewLine(camera, frame.At(end), segment->flags))
                               : AppendCurvePicture(picture, camera, frame.Curve(*segment, from), segment->flags);
        if (failed)
            return nullptr;
        from = end;
    }
    return art.release();
}

int Path2D::OutlineFromPlaneClipped(const Camera& camera, GfxPort& port, const Vector3& u, const Vector3& v,
                                    const Vector3& origin) const
{
    const std::unique_ptr<PathOwner> art = NewArtFor(*this);
    if (!art)
        return 1;
    const PlaneFrame frame{u, v, origin};
    const PieceOutliner outliner(*art, camera, port);
    Point2D from = start;
    for (const Segment2D* segment : segments) {
        const Point2D& end = segment->GetEndPoint();
        const int answer = segment->flags & kSegNoStroke ? 0
                           : segment->flags & kSegStraight
                               ? outliner.OutlineLine(frame.At(from), frame.At(end), segment->flags)
                               : outliner.OutlineCurve(frame.Curve(*segment, from), segment->flags);
        if (answer)
            return answer;
        from = end;
    }
    return 0;
}
