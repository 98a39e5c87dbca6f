/*
 * Builds face records from the engine's callbacks. newpath starts a record, extension calls give
 * it ids, the path operators build one contour at a time, and endpath hands the finished record to
 * the list. The ids have to come before the contours, because MoveTo looks at them to decide
 * whether the face is wanted. A contour belongs to `path` until the record takes it, and a record
 * to `face` until the list does.
 */
#include "App/PlanarMap/PlanarFaceCollector.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/Knots.h"
#include "App/PlanarMap/PlanarMapScale.h"
#include "App/PlanarMap/Support/EngineFailure.h"

#include <string_view>

namespace {

constexpr int32_t kFirstInput = 2; // the engine's number of the first path of a run

// Multiplies in double, since a float holds just 24 bits and would round large engine coordinates
// before the scaling; the result is rounded once.
Point2D Unscaled(int32_t x, int32_t y)
{
    return {static_cast<float>(x * static_cast<double>(PlanarMapInverseScale)),
            static_cast<float>(y * static_cast<double>(PlanarMapInverseScale))};
}

void NeedsMemory(bool done)
{
    if (!done)
        raise1(kEngineExhausted, nullptr);
}

} // namespace

PlanarFaceCollector::PlanarFaceCollector(FaceRecordList& faces, int32_t rule, int32_t idLimit)
    : PathOperatorTable{},
      faces(faces),
      needsIds(rule < kRuleUnion),
      idLimit(idLimit)
{
    using Table = PathOperatorTable;
    using Self = PlanarFaceCollector;
    newpath = [](Table* t) { static_cast<Self*>(t)->BeginFace(); };
    moveto = [](Table* t, int32_t x, int32_t y) { static_cast<Self*>(t)->MoveTo(x, y); };
    lineto = [](Table* t, int32_t x, int32_t y) { static_cast<Self*>(t)->LineTo(x, y); };
    curveto = [](Table* t, int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3) {
        static_cast<Self*>(t)->CurveTo(x1, y1, x2, y2, x3, y3);
    };
    closepath = [](Table* t) { static_cast<Self*>(t)->ClosePath(); };
    openpath = [](Table* t) { static_cast<Self*>(t)->OpenPath(); };
    endpath = [](Table* t) { static_cast<Self*>(t)->EndFace(); };
    extension = [](Table* t, const int32_t* args, int32_t, const char* kind) {
        static_cast<Self*>(t)->Extension(args[0], kind);
    };
}

bool PlanarFaceCollector::IsWanted() const
{
    return face && (!needsIds || !face->faceIds.IsEmpty());
}

void PlanarFaceCollector::BeginFace()
{
    face.reset(new FaceRecord);
    NeedsMemory(face != nullptr);
}

void PlanarFaceCollector::Extension(int32_t group, const char* kind)
{
    // Group 2 gives id 0 and group 3 id 1, while group 1 gives -1 and is dropped; with an idLimit
    // of 1 only id 0 stays.
    const int32_t id = group - kFirstInput; // the frame and the mark of the boolean rules lie below
    if (!face || id < 0 || (idLimit > 0 && id >= idLimit))
        return;
    const std::string_view name = kind;
    // Edge ids do not count in IsWanted, so under the geometry rules a face with nothing but edge
    // ids is still left out.
    if (name == "facepath" || name == "facepath1")
        NeedsMemory(face->AddFaceId(id));
    else if (name == "edgepath")
        NeedsMemory(face->AddEdgeId(id));
}

void PlanarFaceCollector::MoveTo(int32_t x, int32_t y)
{
    // Leaving `path` null is enough to skip the contour: the other path operators do nothing
    // without it.
    if (!IsWanted())
        return;
    path.reset(new Path2D(Unscaled(x, y)));
    NeedsMemory(path != nullptr);
}

void PlanarFaceCollector::LineTo(int32_t x, int32_t y)
{
    if (!path)
        return;
    NeedsMemory(Knots(*path).AppendPoint(Unscaled(x, y)));
}

void PlanarFaceCollector::CurveTo(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3)
{
    if (!path)
        return;
    const Point2D from = path->GetEndPoint(), control1 = Unscaled(x1, y1), control2 = Unscaled(x2, y2);
    const Point2D end = Unscaled(x3, y3);
    if (control1 == from && control2 == end)
        NeedsMemory(Knots(*path).AppendPoint(end));
    else
        NeedsMemory(path->AppendNew(new BezierSegment2D(control1, control2, end)) == 0);
}

void PlanarFaceCollector::ClosePath()
{
    if (!path)
        return;
    const Point2D start = path->start;
    if (path->GetEndPoint() != start)
        NeedsMemory(Knots(*path).AppendPoint(start));
    path->flags |= kPathClosed;
    // The first closed contour becomes the outline, and those after it become holes.
    if (!face->outline)
        return TakeOutline();
    // `path` lets go only after AddHole has succeeded, so a failed call leaves it the owner.
    NeedsMemory(face->AddHole(path.get()));
    path.release();
}

// An open contour can only be an outline.
void PlanarFaceCollector::OpenPath()
{
    if (path && !face->outline)
        TakeOutline();
    path.reset();
}

void PlanarFaceCollector::TakeOutline()
{
    face->outline = path.release();
}

void PlanarFaceCollector::EndFace()
{
    if (IsWanted() && face->outline) {
        NeedsMemory(faces.Append(face.get()) == 0);
        face.release();
    }
    // Deletes a record that was unwanted or got no outline; an appended one has been released
    // above.
    face.reset();
}
