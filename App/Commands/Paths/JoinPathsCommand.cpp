/*
 * Builds one path out of two open ones, or closes a single one, and puts it in place of the
 * originals. Do gathers the selected leaves, ChooseEnds settles which ends meet, and the copies
 * are turned so that the first path ends at the joint and the second begins there. Both commands
 * finish in Install, which queues the deletions and the addition in artEdit and applies them. The
 * pen's variant builds the joint from handles instead, and moves the tracker's current path only
 * after each step has succeeded.
 */
#include "App/Commands/Paths/JoinPathsCommand.h"

#include "App/Art/Artwork.h"
#include "App/Art/FreeObjects.h"
#include "App/Commands/Paths/Anchors.h"
#include "App/Commands/Paths/CommandTracker.h"
#include "App/Geometry/Contour/LineSegment2D.h"

#include <cfloat>

namespace {

// The type test has to come first, since the cast to ArtPath relies on it.
bool CanBeJoined(const Art& art)
{
    return art.GetType() == kTypeArtPath && !(art.flags & kArtGuide) &&
           !static_cast<const ArtPath&>(art).path.IsClosed();
}

// What may be changed of the selection, down to the paths in groups and compounds.
template<class Visitor>
void ForEachSelectedLeaf(const ArtComplex& container, const Visitor& visit)
{
    for (Art* art : container.children) {
        // Text counts as a leaf, not as a container, so selected text reaches the visitor and
        // makes CanJoin say no.
        const ArtComplex* const inner = art->GetType() == kTypeArtText ? nullptr : AsInnerContainer(art);
        if (!IsTaken(*art))
            continue;
        if (inner)
            ForEachSelectedLeaf(*inner, visit);
        else
            visit(*art);
    }
}

// Where neither end is selected, the last one counts as if it were.
bool CanBeJoinedAt(const Path2D& contour, bool atStart)
{
    // At least one end passes for any contour: the start if it is selected, otherwise the end.
    // With both selected, both pass and the distance decides.
    const bool isStartSelected = contour.IsStartSelected();
    return atStart ? isStartSelected : !isStartSelected || contour.IsAnchorSelected(contour.segments.Count());
}

struct ChosenEnds {
    bool isStartOfFirst = false, isStartOfSecond = false;
};

// Whoever selects whole paths means the ends that are closest to each other.
ChosenEnds ChooseEnds(const Path2D& first, const Path2D& second)
{
    const auto endOf = [](const Path2D& contour, bool isStart) {
        return isStart ? contour.start : contour.GetEndPoint();
    };
    ChosenEnds chosen;
    // The strict comparison lets the earlier pair win a tie. Example with all ends selected: the
    // first path runs from (0,0) to (10,0), the second from (12,0) to (20,0). Start to start is
    // 12, start to end 20, end to start 2 and end to end 10, so the result is {false, true}.
    float least = FLT_MAX;
    for (const bool isStartOfFirst : {true, false}) {
        for (const bool isStartOfSecond : {true, false}) {
            if (!CanBeJoinedAt(first, isStartOfFirst) || !CanBeJoinedAt(second, isStartOfSecond))
                continue;
            const float distance = (endOf(first, isStartOfFirst) - endOf(second, isStartOfSecond)).Length();
            if (distance < least) {
                least = distance;
                chosen = {isStartOfFirst, isStartOfSecond};
            }
        }
    }
    return chosen;
}

// Ends that were brought together may still differ by the rounding of a turn or of a file, which gives no segment.
void EndAtIfClose(Path2D& contour, const Point2D& point)
{
    constexpr float kRounding = 0.01f; // points
    if (contour.segments.IsEmpty() || !Coincide(contour.GetEndPoint(), point, kRounding))
        return;
    Segment2D& last = *contour.segments[LastAnchor(contour)];
    // The handle moves by the same offset as the end, which keeps its direction and length. This
    // must precede the assignment below, because the offset is taken from the old end.
    if (last.IsCurve())
        last.GetPoint(1) += point - last.GetEndPoint();
    last.GetEndPoint() = point;
}

// The second path's chosen end has to be the first point of what is appended, so it is copied
// reversed when that end is its last.
int AppendFrom(Path2D& contour, const ArtPath& path, bool atStart)
{
    const auto other = atStart ? CopyPath(path) : CopyPathReversed(path);
    if (other)
        EndAtIfClose(contour, other->path.start);
    if (!other || contour.AppendPath(&other->path))
        return 1;
    // The free end of the result is now the second path's, and so is the handle waiting there.
    contour.endHandle = other->path.endHandle;
    return 0;
}

int Close(Path2D& contour)
{
    // An end at (0.005,0) is moved onto a start at (0,0) and needs no line; one at (10,0) stays
    // and gets a straight segment back to the start.
    EndAtIfClose(contour, contour.start);
    if (!contour.EndsAtStart()) {
        // Comes before the line is appended, as LastAnchor would name the line's end afterwards.
        SetCorner(contour, LastAnchor(contour), true);
        if (contour.AppendNew(new LineSegment2D(contour.start, kSegCorner)))
            return 1;
    }
    contour.flags |= kPathClosed;
    contour.UpdateCornerFlags(1);
    return 0;
}

} // namespace

// Each selected leaf must be an open path that is no guide: a path and a text give selected 2 but
// joinable 1, which is refused. A lone point can be joined to another path, but has nothing to
// close.
bool JoinPathsCommand::CanJoin(const Artwork& artwork)
{
    int32_t selected = 0, joinable = 0, lonePoints = 0;
    ForEachSelectedLeaf(artwork, [&](const Art& art) {
        const bool isJoinable = CanBeJoined(art);
        selected++;
        joinable += isJoinable;
        lonePoints += isJoinable && static_cast<const ArtPath&>(art).path.segments.IsEmpty();
    });
    return joinable == selected && (selected == 2 || (selected == 1 && lonePoints == 0));
}

int JoinPathsCommand::Do()
{
    // Fills first, then second, in the order of the art; further paths are ignored.
    ForEachSelectedLeaf(artwork, [this](Art& art) {
        if (!second && CanBeJoined(art))
            (first ? second : first) = static_cast<ArtPath*>(&art);
    });
    if (!first)
        return kCommandRefused;

    // Without a second path, the selected start merely decides the direction of the closed copy.
    const ChosenEnds ends = second ? ChooseEnds(first->path, second->path) : ChosenEnds{first->path.IsStartSelected()};
    auto joined = ends.isStartOfFirst ? CopyPathReversed(*first) : CopyPath(*first);
    if (!joined || (second ? AppendFrom(joined->path, *second, ends.isStartOfSecond) : Close(joined->path)))
        return 1;
    return Install(std::move(joined));
}

// Takes ownership of the joined path and passes it on to artEdit. Returns what Apply returns, so 0
// means that the artwork has changed.
int JoinPathsCommand::Install(std::unique_ptr<ArtPath> joined)
{
    Reshaped(joined->path);
    joined->Select(kSelectAll, 0);
    ArtComplex& container = *first->parent;
    const int32_t index = ArtEdit::IndexOf(*first);
    // The index is meant for the container without the originals. With the second at 1 and the
    // first at 3, the result goes to 3 - 1 = 2; a second path above the first, or in another
    // container, shifts nothing.
    const bool isSecondBelow = second && second->parent == &container && ArtEdit::IndexOf(*second) < index;
    for (ArtPath* path : {isSecondBelow ? second : first, isSecondBelow ? first : second})
        if (path)
            artEdit.Delete(*path);
    artEdit.Add(container, joined.release(), &container == &artwork ? ArtEdit::kAtEnd : index - isSecondBelow);
    return artEdit.Apply();
}

// --- With the pen

DragJoinPathsCommand::DragJoinPathsCommand(Artwork& artwork, CommandTracker& tracker, ArtPath* first, ArtPath* second,
                                           const Joint& joint)
    : JoinPathsCommand(kUndoPen, artwork),
      tracker(tracker),
      joint(joint)
{
    // These belong to the base class, so the initializer list cannot set them, and the parameters
    // hide them.
    this->first = first;
    this->second = second;
    SetFlags(kCmdRedrawView); // no selection tells where the second path has been
}

int DragJoinPathsCommand::Do()
{
    // Both paths must still have a parent, because Install looks up the container and the index
    // through it.
    if (!first || !second || first == second || !first->parent || !second->parent)
        return kCommandRefused;
    auto joined = CopyPath(*first);
    // Turned, if need be, so that the pressed end comes first in the copy.
    const auto other = joint.keepSecondDirection ? CopyPath(*second) : CopyPathReversed(*second);
    if (!joined || !other || JoinWithHandles(joined->path, other->path))
        return 1;
    if (const int failure = Install(std::move(joined)))
        return failure;
    tracker.ClearCurrentPath();
    return 0;
}

int DragJoinPathsCommand::JoinWithHandles(Path2D& contour, const Path2D& other) const
{
    // endHandle is an offset while the joint holds absolute tips: an end at (10,0) with the handle
    // (0,5) gives the control point (10,5).
    const Point2D end = contour.GetEndPoint();
    if (contour.AppendNew(NewSegment({end, end + contour.endHandle, joint.incoming, other.start}, joint.isCorner)))
        return 1;
    // A lone point has no segment to take the outgoing handle, so it is kept as an offset for the
    // next one: the tip (12,3) at the point (10,0) gives (2,3).
    if (other.segments.IsEmpty()) {
        contour.endHandle = joint.outgoing - other.start;
        return 0;
    }

    // The first segment is built anew, since its first control point becomes the outgoing tip. The
    // rest are cloned unchanged.
    const Segment2D& leaving = *other.segments[0];
    const Bezier2D shape(other.start, joint.outgoing, leaving.GetPoint(1), leaving.GetEndPoint());
    if (contour.AppendNew(NewSegment(shape, leaving.flags & kSegCorner)))
        return 1;
    for (int32_t i = 1; i < other.segments.Count(); i++)
        if (contour.AppendNew(other.segments[i]->Clone()))
            return 1;
    contour.endHandle = other.endHandle;
    return 0;
}

int DragJoinPathsCommand::Undo()
{
    if (const int failure = JoinPathsCommand::Undo())
        return failure;
    // Both originals are back by now. The second loses its selection, and the pen goes on with the
    // first.
    second->Select(kSelectNone, 0);
    second->ChildSelectionChanged(0, nullptr);
    tracker.SetCurrentPath(*first);
    return 0;
}

int DragJoinPathsCommand::Redo()
{
    if (const int failure = JoinPathsCommand::Redo())
        return failure;
    tracker.ClearCurrentPath();
    return 0;
}
