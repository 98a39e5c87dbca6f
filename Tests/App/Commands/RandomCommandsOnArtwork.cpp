/*
 * Supplies random selections and commands for a window on random artwork. The constructor fills
 * the artwork, SelectSomething chooses whole items and single segments, and NewCommandOfItsKind
 * picks evenly between commands on the structure and commands on one path. Both kinds first
 * collect the candidates with AllArt, as earlier commands may have added or removed items, and
 * then build one command from a list of makers. The table in art serves the artwork as well as the
 * commands that add paint.
 */
#include "App/Commands/Paths/AnchorPointCommands.h"
#include "App/Commands/Paths/ApplyPathModeCommand.h"
#include "App/Commands/Paths/CreateShapeCommand.h"
#include "App/Commands/Paths/EditPathCommands.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Commands/Paths/PathPointDragCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/State/RenameCommand.h"
#include "App/Commands/Structure/ClipGroupCommands.h"
#include "App/Commands/Structure/CompoundPathCommands.h"
#include "App/Commands/Structure/CreateOutlinesCommand.h"
#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Commands/RandomCommands.h"
#include "Tests/App/Commands/TestPen.h"

namespace {

class ArtworkCommands : public RandomCommands {
public:
    explicit ArtworkCommands(unsigned seed) : RandomCommands(seed)
    {
        // The base class leaves window empty, so a derived class has to create it before commands
        // are asked for.
        window = std::make_unique<TestWindow>();
        art.Fill(window->artwork, 10, 2);
        mapping.SetPageRect({-200, -200}, {312, 312});
    }

    PaintAttributeTable& Attributes() override { return art.table; }
    void SelectSomething() override;

private:
    Command* NewCommandOfItsKind() override { return Chance(50) ? NewStructureCommand() : NewCommandOnPath(); }
    Command* NewStructureCommand();
    Command* NewCommandOnPath();

    std::vector<Art*> AllArt(int type);
    Point2D SomePoint() { return {Between(0, 100), Between(0, 100)}; }
    Point2D PointOn(const Path2D& contour);
    AnchorPoints HandlesAt(const Point2D& anchor);

    ViewMapping mapping{nullptr};
    TestPen pen;
};

// Type 0 stands for all types. The list is collected afresh and its pointers hold just until the
// next command changes the artwork.
std::vector<Art*> ArtworkCommands::AllArt(int type)
{
    std::vector<Art*> all;
    window->artwork.ForEachOfType(
        [&](Art& item) {
            // The artwork itself has no parent and is left out, so users of the list may rely on
            // parent not being null.
            if (item.parent && (type == 0 || item.GetType() == type))
                all.push_back(&item);
            return item.GetType() == kTypeArtText;
        },
        0);
    return all;
}

void ArtworkCommands::SelectSomething()
{
    Artwork& artwork = window->artwork;
    // Clears the old selection first, so that the result does not add to what a previous call or
    // command selected.
    artwork.Select(0, 0);
    for (Art* item : artwork.children)
        item->Select(Chance(25), 0);
    // Up to four segments or end anchors, on paths at any depth. The same path can come up more
    // than once.
    for (int i = Below(5); i > 0; i--) {
        ArtPath* const path = static_cast<ArtPath*>(OneOf(AllArt(kTypeArtPath)));
        // OneOf gives null when there are no paths, and a path with a lone anchor has no segment
        // to choose.
        if (!path || path->path.segments.IsEmpty())
            continue;
        Segment2D* const segment = path->path.segments[Below(path->path.segments.Count())];
        segment->Select(Chance(50) ? kSelectSegment : kSelectEndAnchor, 0);
        // Brings the selection state of the path and its containers in line with the segment
        // before it is recorded.
        segment->ChildSelectionChanged(0, nullptr);
    }
    window->RecordSelection();
}

Command* ArtworkCommands::NewStructureCommand()
{
    Artwork& artwork = window->artwork;
    // Null when the artwork has become empty. The two makers that use it check for that and then
    // return null.
    Art* const any = OneOf(AllArt(0));
    const std::function<Command*()> makers[] = {
        [&] { return new MoveCommand(artwork, SomePoint() * 0.2); },
        [&] { return new BringToFrontCommand(artwork); },
        [&] { return new SendToBackCommand(artwork); },
        [&] { return new MakeCompoundPathCommand(artwork, art.table); },
        [&] { return new ReleaseCompoundPathCommand(artwork); },
        [&] { return new MakeClipGroupCommand(artwork); },
        [&] { return new ReleaseClipGroupCommand(artwork); },
        [&] { return new CreateOutlinesCommand(artwork); },
        [&] { return new GuidesCommand(artwork, Chance(50) ? GuidesCommand::kMake : GuidesCommand::kRelease); },
        [&] { return new JoinPathsCommand(artwork); },
        [&] { return new ApplyPathModeCommand(artwork, ApplyPathModeCommand::Choice(Below(3))); },
        [&] {
            // Relies on the shapes being numbered like the undo codes, with three in a row from
            // kUndoEllipse.
            const auto shape = CreateShapeCommand::Shape(kUndoEllipse + Below(3));
            return new CreateShapeCommand(art.table, artwork, shape, {10, 20, Between(30, 90), Between(30, 90)});
        },
        [&] { return any ? new RenameCommand(*any, Chance(80) ? "renamed" : "") : nullptr; },
        [&] {
            // Parts of a compound path are not dropped on their own.
            const bool isInCompound = any && any->parent->GetType() == kTypeArtCompound;
            return any && !isInCompound ? new DropCommand(*window, any, Placement(1 + Below(2))) : nullptr;
        },
    };
    return makers[Below(static_cast<int>(std::size(makers)))]();
}

Point2D ArtworkCommands::PointOn(const Path2D& contour)
{
    // A path with n segments has n + 1 anchors, and GetAnchor(i) is where segment i starts. The
    // last index has no segment, so it must be tested first and yields an anchor. This also works
    // for a path without segments, where the index is 0.
    const int32_t index = Below(contour.segments.Count() + 1);
    const bool isAnchor = index == contour.segments.Count() || Chance(50);
    return isAnchor ? contour.GetAnchor(index) : contour.segments[index]->PointAt(contour.GetAnchor(index), 0.5f);
}

AnchorPoints ArtworkCommands::HandlesAt(const Point2D& anchor)
{
    // A handle on its anchor counts as none, so lines, corners and curves all come up. Values in
    // braces are evaluated from left to right, which keeps the random draws in a fixed order.
    return {Chance(40) ? anchor : SomePoint(), anchor, Chance(40) ? anchor : SomePoint()};
}

Command* ArtworkCommands::NewCommandOnPath()
{
    Artwork& artwork = window->artwork;
    // The pen may still hold a path from an earlier command, which need not be in the artwork any
    // more.
    pen.ClearCurrentPath();
    std::vector<Art*> paths = AllArt(kTypeArtPath);
    // Chosen before the closed paths are removed from the list, since some tools also work on
    // those.
    ArtPath* const path = static_cast<ArtPath*>(OneOf(paths));
    std::erase_if(paths, [](Art* item) { return static_cast<ArtPath*>(item)->path.IsClosed(); });
    ArtPath* const open = static_cast<ArtPath*>(OneOf(paths));
    // Without an open path a new one is begun. Past this point open is not null, and neither is
    // path, which came from the longer list.
    if (!open || Chance(10))
        return new NewPathCommand(pen, art.table, artwork, HandlesAt(SomePoint()));

    const Point2D end = open->path.GetEndPoint();
    // Ranges from -1, the start of the path, to the index of the last segment, whose end it then
    // means. GetAnchor counts from the start, hence the + 1 below.
    const int32_t anchor = Below(path->path.segments.Count() + 1) - 1;
    const AnchorPoints dragged = HandlesAt(path->path.GetAnchor(anchor + 1));
    // The points of the other makers are drawn inside them, after one has been chosen.
    const std::function<Command*()> makers[] = {
        [&] { return new AddAnchorPointCommand(&pen, mapping, artwork, PointOn(path->path)); },
        [&] { return new DeleteAnchorPointCommand(&pen, mapping, artwork, PointOn(path->path)); },
        [&] { return new SplitPathCommand3(mapping, artwork, PointOn(path->path)); },
        [&] { return new PathPointDragCommand(&pen, artwork, *path, anchor, dragged, Chance(30)); },
        [&] { return new PathPointDragCommand2(nullptr, artwork, *path, anchor, dragged); },
        [&] { return new DrawPathPointsCommand(pen, artwork, *open, HandlesAt(SomePoint())); },
        [&] { return new LastHandlesCommand(pen, artwork, *open, HandlesAt(end), Chance(50)); },
        [&] { return new TakeUpPathCommand(pen, artwork, *open, HandlesAt(open->path.start), true, Chance(50)); },
        [&] { return new ClosePathCommand(pen, artwork, *open, HandlesAt(open->path.start), Chance(50)); },
        [&] {
            // The list contains open as well, so this is not null but can be the same path.
            ArtPath* const other = static_cast<ArtPath*>(OneOf(paths));
            return new DragJoinPathsCommand(artwork, pen, open, other,
                                            {SomePoint(), SomePoint(), Chance(50), Chance(50)});
        },
    };
    return makers[Below(static_cast<int>(std::size(makers)))]();
}

} // namespace

// Gives other files access to the class, which is hidden in the unnamed namespace.
std::unique_ptr<RandomCommands> CommandsOnArtwork(unsigned seed)
{
    return std::make_unique<ArtworkCommands>(seed);
}
