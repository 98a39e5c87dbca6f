/*
 * Checks that commands on a selection act on its free objects and pass over the locked and hidden
 * ones, in 3D scenes as well as in flat drawings. Helpers build a window with a mixed selection,
 * and table-driven checks do, undo and redo a command while comparing the whole tree as text.
 * Further tests cover masks, which must stay while something they clip stays, and inverting the
 * selection. The last part checks that a command with nothing to change is refused and leaves the
 * history, the tree and its listeners untouched.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Commands/Paint/ApplyMaterialCommand.h"
#include "App/Commands/Paint/SetLightsCommand.h"
#include "App/Commands/Paths/ApplyPathModeCommand.h"
#include "App/Commands/SelectAllCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/ClipGroupCommands.h"
#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

using Make = std::function<Command*(TestWindow&)>;

std::string Tree(TestWindow& window)
{
    // In these texts a star marks what is selected, L what is locked, H what is hidden and M a
    // mask or masked group, with members in parentheses. A plus follows the whole scene when only
    // part of it is selected.
    return window.scene ? DescribeScene(*window.scene) : Describe(window.artwork.children);
}

// By name: where a solid lies, and how it is painted.
std::string Looks(Object3D& solid)
{
    // Only the first paint index is used, and an object without paint reads as 0.
    IntList paint;
    solid.CollectAttrIndexes(paint, false);
    const Vector3 centre = solid.Bounds().GetCenter();
    std::ostringstream looks;
    looks << centre.x << " " << centre.y << " " << centre.z << " " << (paint.IsEmpty() ? 0 : paint[0]);
    return looks.str();
}

// Free, locked and hidden objects, side by side and in groups, and one that is not selected.
std::unique_ptr<TestWindow> NewMixedScene()
{
    auto window = std::make_unique<TestWindow>(
        NewScene({NewCube("a"), NewCube("l"), NewCube("h"), NewGroup3D("g", {NewCube("b"), NewCube("m")}),
                  NewGroup3D("k", {NewCube("c"), NewCube("i")}), NewCube("z")}));
    // Flagged by name once the scene is built. Locked and hidden objects are then selected along
    // with the free ones, so it is the commands that have to leave them out.
    FlagNamed(*window->scene, "l m", kObjectLocked);
    FlagNamed(*window->scene, "h i", kObjectHidden);
    window->SelectObjects("a l h g k");
    return window;
}

std::unique_ptr<TestWindow> NewMixedDrawing()
{
    // These pointers are kept so that flags can be set once the window holds the squares. The
    // squares start 20 apart, which lets the expected texts name each one by its x.
    ArtPath *const locked = NewSquare(20, 0), *const hidden = NewSquare(40, 0), *const member = NewSquare(80, 0);
    ArtPath* const guide = NewSquare(120, 0);
    std::unique_ptr<TestWindow> window(new TestWindow{NewSquare(0, 0), locked, hidden,
                                                      NewGroup({NewSquare(60, 0), member}), NewSquare(100, 0), guide});
    locked->SetFlags(kArtLocked);
    hidden->SetFlags(kArtHidden);
    member->SetFlags(kArtLocked);
    guide->SetFlags(kArtGuide);
    window->SelectArt({0, 1, 2, 3, 4, 5});
    return window;
}

Command* NewDuplicate(TestWindow& window)
{
    // Copies are moved by 5, so the copy of a square at 100 shows up at 105. PostDuplicate has to
    // succeed before the command is done.
    auto* const copies = new TransformCommand(window.Target(), Translation({5, 0, 0}), true, true);
    EXPECT_TRUE(copies->PostDuplicate());
    return copies;
}

Command* NewPaint(TestWindow& window)
{
    // For windows with a scene only, as the command takes the scene and its attribute table.
    PaintAttribute red;
    red.fillColor = ColorValue::Process(0, 1, 1, 0);
    return new ApplyMaterialCommand(*window.scene, *window.scene->attributeTable, red, kMaterialFill,
                                    ApplyMaterialCommand::kPerPart);
}

struct Case {
    const char* what;
    Make make;
    // The tree expected both after doing and after redoing the command, selection and flags
    // included.
    const char* after;
};

void ExpectTrees(std::unique_ptr<TestWindow> (*prepare)(), const std::vector<Case>& cases)
{
    // Declared outside the loop so that it outlives every window.
    const TestSurroundings surroundings;
    for (const Case& c : cases) {
        // Each case gets a fresh window, so no command sees what an earlier one did. Undo must
        // bring back the exact text, selection marks included, before redo is tried.
        const std::unique_ptr<TestWindow> window = prepare();
        const std::string before = Tree(*window);
        EXPECT_EQ(window->DoCommand(c.make(*window)), 0) << c.what;
        EXPECT_EQ(Tree(*window), c.after) << c.what;
        window->history->Undo();
        EXPECT_EQ(Tree(*window), before) << c.what;
        window->history->Redo();
        EXPECT_EQ(Tree(*window), c.after) << c.what;
    }
}

TEST(FreeSelection, OfADocumentGoesAndWhatIsLockedOrHiddenStays)
{
    const auto hide = [](TestWindow& w) {
        return new HideObjectsCommand(w.Target(), HideObjectsCommand::kHideSelection);
    };
    // Clear keeps a group as the shell of a locked or hidden member, and the group then reads as
    // locked or hidden itself. Duplicate copies only the free members, so g1 has b1 but no copy of
    // m. Group and Drop move a group whole, with m and i inside, while l and h stay and lose their
    // selection. Hide also hides what is locked, and leaves nothing selected.
    ExpectTrees(
        NewMixedScene,
        {{"Clear", [](TestWindow& w) { return new ClearCommand(w.Target()); }, "(l*L h*H g(m*L)*L k(i*H)*H z)+"},
         {"Cut", [](TestWindow& w) { return new CutCommand(w.Target()); }, "(l*L h*H g(m*L)*L k(i*H)*H z)+"},
         {"Duplicate", NewDuplicate, "(a lL hH g(b mL) k(c iH) z a1* g1(b1*)* k1(c1*)*)+"},
         {"Group", [](TestWindow& w) { return new GroupCommand(w.Target()); },
          "(lL hH z n8.1(a* g(b* m*L)* k(c* i*H)*)*)+"},
         {"Hide", hide, "(aH lLH hH g(bH mLH)H k(cH iH)H z)"},
         {"Drop", [](TestWindow& w) { return new DropCommand(w, w.scene->FindByName("z"), kPlaceAfter); },
          "(lL hH z a* g(b* m*L)* k(c* i*H)*)+"}});
}

TEST(FreeSelection, OfADocumentIsAllThatMovesOrChangesColor)
{
    const TestSurroundings surroundings;
    const std::pair<const char*, Make> cases[] = {
        {"Move", [](TestWindow& w) { return new MoveCommand(*w.scene, Vector3(50, 0, 0)); }},
        {"Bring to Front", [](TestWindow& w) { return new BringToFrontCommand(*w.scene, 4); }},
        {"Color", NewPaint},
    };
    for (const auto& [what, make] : cases) {
        const auto window = NewMixedScene();
        const auto looks = [&] {
            std::vector<std::string> all;
            // The three free objects come first. The check below relies on this order, and the
            // letters in its message must follow the same one.
            for (const char* name : {"a", "b", "c", "h", "i", "l", "m", "z"})
                all.push_back(Looks(*window->scene->FindByName(name)));
            return all;
        };
        const std::vector<std::string> before = looks();
        EXPECT_EQ(window->DoCommand(make(*window)), 0) << what;
        const std::vector<std::string> after = looks();
        // Just a, b and c may look different: h, i, l and m are hidden or locked, and z is not
        // selected. A move shows in the centre, a new color in the paint index.
        for (std::size_t i = 0; i < after.size(); i++)
            EXPECT_EQ(after[i] != before[i], i < 3) << what << " of \""
                                                    << "abchilmz"[i] << "\"";
        window->history->Undo();
        EXPECT_EQ(looks(), before) << what;
    }
}

TEST(FreeSelection, OfADrawingGoesAndWhatIsLockedOrHiddenStays)
{
    const auto hide = [](TestWindow& w) {
        return new HideObjectsCommand(w.Target(), HideObjectsCommand::kHideSelection);
    };
    const auto average = [](TestWindow& w) {
        return new ApplyPathModeCommand(w.artwork, ApplyPathModeCommand::kSameX);
    };
    // For the average, the free squares start at 0, 60, 100 and 120, a mean of 70, and half a side
    // of 5 makes 75; the locked square at 80 would have raised it. The mask becomes the square at
    // 100, as the guide at 120 is left out and loses its selection. Sending to back puts the free
    // squares ahead of the locked and hidden ones, in their old order.
    ExpectTrees(NewMixedDrawing,
                {{"Clear", [](TestWindow& w) { return new ClearCommand(w.Target()); }, "20,0*L 40,0*H (80,0*L)*L"},
                 {"Duplicate", NewDuplicate, "0,0 20,0L 40,0H (60,0 80,0L) 100,0 120,0 5,0* (65,0*)* 105,0* 125,0*"},
                 {"Move", [](TestWindow& w) { return new MoveCommand(w.artwork, Point2D(5, 0)); },
                  "5,0* 20,0*L 40,0*H (65,0* 80,0*L)* 105,0* 125,0*"},
                 {"Average Points", average, "75,0* 20,0*L 40,0*H (75,0* 80,0*L)* 75,0* 75,0*"},
                 {"Make Mask", [](TestWindow& w) { return new MakeClipGroupCommand(w.artwork); },
                  "20,0L 40,0H 120,0 (100,0*M 0,0* (60,0* 80,0*L)*)*M"},
                 {"Send to Back", [](TestWindow& w) { return new SendToBackCommand(w.artwork); },
                  "0,0* (60,0* 80,0*L)* 100,0* 120,0* 20,0*L 40,0*H"},
                 {"Hide", hide, "0,0H 20,0LH 40,0H (60,0H 80,0LH)H 100,0H 120,0H"}});
}

TEST(FreeSelection, HasNoMaskWhileAnythingStaysThatItClips)
{
    const struct {
        const char* what;
        uint32_t first, second; // flags of what is clipped
        // Null means that the command must be refused and the tree stay as it was.
        const char* afterClear;
    } cases[] = {
        {"nothing is locked", 0, 0, "90,0"},
        {"a part is locked", kArtLocked, 0, "(0,0*M 5,0*L)*M 90,0"},
        {"a part is hidden", 0, kArtHidden, "(0,0*M 8,0*H)*M 90,0"},
        {"all is locked", kArtLocked, kArtLocked, nullptr},
    };
    const TestSurroundings surroundings;
    for (const auto& c : cases) {
        // The mask comes first in its group, and both the mask and the group carry the mask flag.
        // The other two squares are what it clips.
        ArtPath *const mask = NewSquare(0, 0), *const first = NewSquare(5, 0), *const second = NewSquare(8, 0);
        ArtGroup* const masked = NewGroup({mask, first, second});
        TestWindow window{masked, NewSquare(90, 0)};
        mask->SetFlags(kArtMask);
        masked->SetFlags(kArtMask);
        first->SetFlags(c.first);
        second->SetFlags(c.second);
        window.SelectArt({0});
        const std::string before = Tree(window);
        // With one clipped square locked, the free one goes and the mask stays with the locked
        // one. With both locked, nothing but the mask would be free, and as it has to stay there
        // is nothing to clear.
        EXPECT_EQ(window.DoCommand(new ClearCommand(window.artwork)), c.afterClear ? 0 : kCommandRefused) << c.what;
        EXPECT_EQ(Tree(window), c.afterClear ? c.afterClear : before) << c.what;
        ArtList copies;
        // Brings the whole group back, selected, for the copy and the move that follow. Where the
        // command was refused there is nothing to undo, and the tree must not change.
        window.history->Undo();
        EXPECT_EQ(Tree(window), before) << c.what;
        window.artwork.CopySelectedInto(copies, true);
        // Copying follows the same rule as clearing: a mask with nothing free to clip gives no
        // copy.
        EXPECT_EQ(copies.IsEmpty(), !c.afterClear) << c.what << ", copied";
        EXPECT_EQ(window.DoCommand(new MoveCommand(window.artwork, {1, 0})), 0) << c.what;
        // Moving is not held back like clearing. The mask itself is free, so it goes from 0 to 1
        // even when all it clips is locked.
        EXPECT_EQ(mask->ExactBounds().x0, 1) << c.what << ", moved";
    }
}

TEST(FreeSelection, OfAllThatShowsLeavesHiddenArtItsMask)
{
    const TestSurroundings surroundings;
    ArtPath *const mask = NewSquare(0, 0), *const hidden = NewSquare(8, 0);
    ArtGroup* const masked = NewGroup({mask, NewSquare(5, 0), hidden});
    TestWindow window{masked, NewSquare(90, 0)};
    mask->SetFlags(kArtMask);
    masked->SetFlags(kArtMask);
    hidden->SetFlags(kArtHidden);
    // The group is selected as a whole, hidden square included. Clearing then removes the visible
    // square beside it and the one at 90, but keeps the mask for the hidden one.
    window.DoCommand(new SelectAllCommand(window.Target()));
    window.DoCommand(new ClearCommand(window.Target()));
    EXPECT_EQ(Tree(window), "(0,0*M 8,0*H)*M");
}

TEST(FreeSelection, IsInvertedWithoutWhatIsHidden)
{
    const auto scene = NewMixedScene(), drawing = NewMixedDrawing();
    scene->SelectObjects("a");
    scene->DoCommand(new InvertSelectionCommand(scene->Target()));
    // The locked l becomes selected but the hidden h does not. The hidden i is marked only because
    // its whole group is selected.
    EXPECT_EQ(Tree(*scene), "(a l*L hH g(b* m*L)* k(c* i*H)* z*)+");
    scene->SelectObjects("c");
    scene->DoCommand(new InvertSelectionCommand(scene->Target()));
    // With c selected, the only other member of its group is hidden, so inverting leaves nothing
    // selected in there, and the group is not selected either.
    EXPECT_EQ(Tree(*scene), "(a* l*L hH g(b* m*L)* k(c iH) z*)+");
    drawing->SelectArt({0});
    drawing->DoCommand(new InvertSelectionCommand(drawing->Target()));
    EXPECT_EQ(Tree(*drawing), "0,0 20,0*L 40,0H (60,0* 80,0*L)* 100,0* 120,0*");
}

// --- Commands that change nothing

// Only the second time when `twice`.
struct Idle {
    const char* what;
    bool twice;
    Make make;
};

void ExpectNoTrace(std::unique_ptr<TestWindow> (*prepare)(), const std::vector<Idle>& cases)
{
    const TestSurroundings surroundings;
    for (const Idle& c : cases) {
        const std::unique_ptr<TestWindow> window = prepare();
        CommandProcessor& history = *window->history;
        // The first run makes the change, so that the second one finds it already made.
        if (c.twice) {
            EXPECT_EQ(window->DoCommand(c.make(*window)), 0) << c.what;
        }
        // Done and undone to leave a command waiting for redo. A command that was wrongly accepted
        // would throw it away, which the check of both ends of the history then notices.
        window->DoCommand(new LockCommand(window->Target(), LockCommand::kOthers));
        history.Undo();

        const Command *const undo = history.UndoCommand(), *const redo = history.RedoCommand();
        const std::string before = Tree(*window);
        int notices = 0;
        // Set only now, so the steps that prepare the history are not counted.
        window->onCommandDone = [&notices](Command&) { notices++; };
        EXPECT_EQ(window->DoCommand(c.make(*window)), kCommandRefused) << c.what;
        EXPECT_EQ(notices, 0) << c.what;
        // Asking for a redo command makes sure that the preparation worked; otherwise two null
        // pointers would compare as equal.
        EXPECT_TRUE(redo && history.UndoCommand() == undo && history.RedoCommand() == redo) << c.what;
        EXPECT_EQ(Tree(*window), before) << c.what;
    }
}

std::unique_ptr<TestWindow> NewLockedScene()
{
    // The only selected object is locked, so every command finds nothing free to work on, although
    // free cubes stand beside it.
    auto window = std::make_unique<TestWindow>(NewScene({NewCube("a"), NewCube("b", {300, 0, 0}), NewCube("c")}));
    FlagNamed(*window->scene, "a", kObjectLocked);
    window->SelectObjects("a");
    return window;
}

std::unique_ptr<TestWindow> NewFreeScene()
{
    // The selected cubes lie 300 apart, which gives aligning something to do the first time.
    auto window = std::make_unique<TestWindow>(NewScene({NewCube("a"), NewCube("b", {300, 0, 0}), NewCube("c")}));
    window->SelectObjects("a b");
    return window;
}

std::unique_ptr<TestWindow> NewFreeDrawing()
{
    // The selected squares are already the first two, the rearmost. Sending them to the back
    // therefore changes nothing even at once, while bringing them to the front needs a first run.
    std::unique_ptr<TestWindow> window(new TestWindow{NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0)});
    window->SelectArt({0, 1});
    return window;
}

TEST(CommandsThatChangeNothing, LeaveNoTrace)
{
    const auto lights = [](TestWindow& w) {
        // Clones make a new list with equal lights, so the command has to compare what the lights
        // are, not where they are stored. The list is then handed over to the command.
        auto same = std::make_unique<OwningList<Light>>();
        for (const Light* light : *w.scene->lights)
            same->Append(light->Clone());
        return new SetLightsCommand(*w.scene, std::move(same));
    };
    ExpectNoTrace(NewLockedScene, {{"Clear", false, [](TestWindow& w) { return new ClearCommand(w.Target()); }},
                                   {"Cut", false, [](TestWindow& w) { return new CutCommand(w.Target()); }},
                                   {"Duplicate", false, NewDuplicate},
                                   {"Color", false, NewPaint},
                                   {"Move", false,
                                    [](TestWindow& w) {
                                        return new MoveCommand(*w.scene, {50, 0, 0});
                                    }},
                                   {"Group", false, [](TestWindow& w) { return new GroupCommand(w.Target()); }}});
    // The rows without a first run change nothing from the start: a move by zero, the same lights,
    // and ungrouping where there is no group.
    ExpectNoTrace(NewFreeScene,
                  {{"Color", true, NewPaint},
                   {"Move by nothing", false, [](TestWindow& w) { return new MoveCommand(*w.scene, Vector3()); }},
                   {"Lights", false, lights},
                   {"Ungroup", false, [](TestWindow& w) { return new UngroupCommand(w.Target()); }},
                   {"Align Centers", true, [](TestWindow& w) { return new AlignCommand(w.Target()); }},
                   {"Bring to Front", true, [](TestWindow& w) { return new BringToFrontCommand(*w.scene, 4); }},
                   {"Lock", true, [](TestWindow& w) { return new LockCommand(w.Target(), LockCommand::kSelection); }}});
    const auto average = [](TestWindow& w) {
        // Puts all selected points in one place, so a second run finds them there already.
        return new ApplyPathModeCommand(w.artwork, ApplyPathModeCommand::kSamePlace);
    };
    ExpectNoTrace(
        NewFreeDrawing,
        {{"Average Points", true, average},
         {"Move by nothing", false, [](TestWindow& w) { return new MoveCommand(w.artwork, Point2D()); }},
         {"Bring to Front", true, [](TestWindow& w) { return new BringToFrontCommand(w.artwork); }},
         {"Send to Back", false, [](TestWindow& w) { return new SendToBackCommand(w.artwork); }},
         {"Make Guides", true, [](TestWindow& w) { return new GuidesCommand(w.artwork, GuidesCommand::kMake); }}});
}

} // namespace
