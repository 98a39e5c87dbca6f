/*
 * Builds one path at a time from move, line and curve operators, then closes, paints and places it
 * when a paint operator comes. The path grows in currentPath, and currentPoint follows its last
 * anchor. FinishPath moves the path out, so a second paint operator without a new move finds
 * nothing. It also serves gradient fills, which use the path as a mask. What an operator means for
 * paint and closing is kept in the table of PaintOperator.
 */
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/IO/Import/LineamIO.h"
#include "App/System/Flags.h"

// --- Building

bool LineamIO::ReadPathOperator(int token)
{
    switch (token) {
    case kLMMoveTo:
        MoveTo(operands.PopPoint());
        return true;
    case kLMLineTo:
    case kLMLineToCorner:
        LineTo(operands.PopPoint(), token == kLMLineToCorner);
        return true;
    case kLMCurveTo:
    case kLMCurveToCorner: {
        // The numbers are taken off even without a path, or the next operator would find them.
        const auto [x1, y1, x2, y2, x3, y3] = operands.Pop<6>();
        if (currentPath)
            CurveTo({x1, y1}, {x2, y2}, {x3, y3}, token == kLMCurveToCorner);
        return true;
    }
    case kLMCurveFromAnchor:
    case kLMCurveFromAnchorCorner: {
        const auto [x2, y2, x3, y3] = operands.Pop<4>();
        // The first control point lies on the anchor where the curve begins.
        CurveTo(currentPoint, {x2, y2}, {x3, y3}, token == kLMCurveFromAnchorCorner);
        return true;
    }
    case kLMCurveToAnchor:
    case kLMCurveToAnchorCorner: {
        const auto [x1, y1, x3, y3] = operands.Pop<4>();
        // The second control point lies on the anchor where the curve ends.
        CurveTo({x1, y1}, {x3, y3}, {x3, y3}, token == kLMCurveToAnchorCorner);
        return true;
    }
    case kLMDirection:
        pathDirection = operands.PopInt();
        return true;
    default:
        return false;
    }
}

void LineamIO::MoveTo(const Point2D& point)
{
    currentPoint = point;
    // A path that was begun but never painted is dropped here.
    currentPath.reset(new ArtPath(point));
    NoteMemory(currentPath != nullptr);
    GiveState(currentPath.get());
}

void LineamIO::LineTo(const Point2D& point, bool corner)
{
    if (currentPath)
        AppendSegment(new LineSegment2D(point), corner);
    currentPoint = point;
}

void LineamIO::CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner)
{
    if (currentPath)
        AppendSegment(new BezierSegment2D(control1, control2, end), corner);
    // Set last, because control1 may be a reference to currentPoint itself.
    currentPoint = end;
}

// One without length is not kept, and makes a corner of the anchor that it lies on.
void LineamIO::AppendSegment(Segment2D* segment, bool corner)
{
    Path2D& contour = currentPath->path;
    NoteMemory(!contour.AppendNew(segment));
    // The segment may not have been kept, so the flag goes to whichever is now the last one. Right
    // after a move there may be none.
    if (corner && !contour.segments.IsEmpty())
        contour.segments[contour.segments.Count() - 1]->flags |= kSegCorner;
}

// --- Painting

struct LineamIO::PaintOperator {
    // kClosed adds a closing segment where one is missing. kClosedWhereItMeets adds nothing and
    // marks the contour closed only if its ends already meet. kOpen leaves it unmarked even then.
    enum Closing { kOpen, kClosed, kClosedWhereItMeets };

    static const PaintOperator* Find(int token);
    static const PaintOperator& OfGuide(char letter);

    int token;
    char letter;
    uint32_t flags;
    Closing closing;

private:
    static const PaintOperator kAll[8];
};

// Small letters close the contour and capitals leave it open. The last two rows have no letter, as
// a guide's string can't name them.
const LineamIO::PaintOperator LineamIO::PaintOperator::kAll[] = {
    {kLMCloseFill, 'f', kArtFilled, kClosed},        {kLMFill, 'F', kArtFilled, kOpen},
    {kLMCloseStroke, 's', kArtStroked, kClosed},     {kLMStroke, 'S', kArtStroked, kOpen},
    {kLMCloseFillStroke, 'b', kArtPainted, kClosed}, {kLMFillStroke, 'B', kArtPainted, kOpen},
    {kLMNoPaint, '\0', 0, kClosedWhereItMeets},      {kLMGuide, '\0', 0, kOpen},
};

const LineamIO::PaintOperator* LineamIO::PaintOperator::Find(int token)
{
    const PaintOperator* const found = std::ranges::find(kAll, token, &PaintOperator::token);
    // Null tells ReadPaintOperator that the token belongs to another reader.
    return found != std::end(kAll) ? found : nullptr;
}

const LineamIO::PaintOperator& LineamIO::PaintOperator::OfGuide(char letter)
{
    const PaintOperator* const found = std::ranges::find(kAll, letter, &PaintOperator::letter);
    // A null letter would match the row of kLMNoPaint, so it is ruled out first. It and unknown
    // letters give the row of kLMGuide, which neither paints nor closes.
    return letter && found != std::end(kAll) ? *found : *Find(kLMGuide);
}

bool LineamIO::ReadPaintOperator(int token)
{
    if (!PaintOperator::Find(token))
        return false;
    if (token == kLMGuide)
        PaintGuide();
    else
        Paint(token);
    return true;
}

void LineamIO::Paint(int token)
{
    std::unique_ptr<ArtPath> path = FinishPath(token);
    // When a picture takes over the stroke, the path has done its work and is deleted here instead
    // of being placed.
    if (!GiveStrokeToPicture(path.get()))
        Place(std::move(path));
    userInterface->SpinBusyCursor();
}

static void ClampAnchor(Point2D& anchor)
{
    constexpr float kFarthestGuide = 1000;
    // An anchor at (1500, -20) becomes (1000, -20).
    anchor = {std::clamp(anchor.x, -kFarthestGuide, kFarthestGuide),
              std::clamp(anchor.y, -kFarthestGuide, kFarthestGuide)};
}

// The string before the operator says how it would be painted. Other programs' guides may run on without end.
void LineamIO::PaintGuide()
{
    if (!currentPath)
        return;
    const bool isOwnWork = (options & kImportInDocument) || creatorVersion > 0;
    if (!isOwnWork) {
        // The start belongs to no segment and is clamped by itself. Control points are left alone.
        ClampAnchor(currentPath->path.start);
        for (Segment2D* segment : currentPath->path.segments)
            ClampAnchor(segment->GetEndPoint());
    }
    // This has to come before Paint, which moves the path away.
    currentPath->SetFlags(kArtGuide);
    // The string "F" paints the guide as kLMFill would. An empty string yields a null character
    // here, and so an unpainted guide.
    Paint(PaintOperator::OfGuide(lastString[0]).token);
}

std::unique_ptr<ArtPath> LineamIO::FinishPath(int token)
{
    constexpr int32_t kFirstVersionWithCorners = 2;
    std::unique_ptr<ArtPath> art = std::move(currentPath);
    if (!art || art->path.segments.IsEmpty())
        return nullptr;
    // The token must be one in the table, since the result of Find is used without a test.
    const PaintOperator& paint = *PaintOperator::Find(token);
    Path2D& contour = art->path;
    GiveDefaultName(*art, kNameOfPath);
    // Closing may add a segment, so it comes before the corner flags are brought up to date.
    CloseOrOpen(contour, paint);
    // Corner flags are doubted only when the header is checked and the version is below 2.
    const bool trustsCorners = !(options & kImportCheckHeader) || creatorVersion >= kFirstVersionWithCorners;
    contour.UpdateCornerFlags(trustsCorners);
    // Here -1 means that no direction was given, while 0 is a direction of its own. It serves one
    // path and is then reset.
    if (const int32_t direction = std::exchange(pathDirection, -1); direction >= 0)
        contour.flags |= direction > 0 ? kPathWinding1 : kPathWinding2;

    RegisterAttribute(paint.flags);
    GivePaint(*art, paint.flags);
    // The compound gathers the paint of all its parts, for use when it ends.
    if (nesting.compounds > 0)
        nesting.compoundPaint |= paint.flags;
    return art;
}

// A closed contour has its closing segment, whether the file has it or not.
void LineamIO::CloseOrOpen(Path2D& contour, const PaintOperator& paint)
{
    if (paint.closing == PaintOperator::kClosed && !contour.EndsAtStart())
        NoteMemory(!contour.AppendNew(new LineSegment2D(contour.start, kSegCorner)));
    // The ends are compared again, since the segment above may have just joined them, or may have
    // failed for lack of memory.
    SetFlag(contour.flags, kPathClosed, paint.closing != PaintOperator::kOpen && contour.EndsAtStart());
}
