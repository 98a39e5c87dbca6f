/*
 * Puts random trees of art through edits, repainting and failing allocations, and checks that they
 * stay consistent. Editor makes one random change at a time, and FindFault examines the whole tree
 * after each. Picture paints art into pixels, so that different forms of the same art can be
 * compared by their look. The operations in kOperations run while an AllocationFault is in force,
 * and a failed one must leave neither changes nor objects behind. Random choices come from a
 * RandomArt made with a seed, and the messages name that seed so that a failing round can be
 * repeated.
 */
#include "App/Art/ArtSurface.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/ArtCheck.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/RandomArt.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <iterator>
#include <memory>
#include <optional>
#include <utility>

namespace {

// More rounds find more: set ROUNDS.
unsigned Rounds(unsigned usual)
{
    return Setting("ROUNDS", usual);
}

// One change after another to a tree; after each of them everything that it keeps about itself must be true.
class Editor {
public:
    // The tree is filled in the body, when both members exist; it gets 4 to 9 objects at the top.
    explicit Editor(unsigned seed) : art(seed) { art.Fill(artwork, 4 + art.Below(6), 3); }

    void Change();

    // Declared before the artwork and so destroyed after it: the table that the artwork's
    // attribute indexes refer to outlives the tree.
    RandomArt art;
    Artwork artwork;
    // Set before the tree is touched, so that a failed check can name the change.
    std::string what; // the last change

private:
    void Select();
    void Move();
    void SplitAndRestore();
    void CutAndReturn();
    void ExchangeChild();
    void HideOrLock();
    void Paint();
    void Show();

    Matrix4 NewMatrix();
};

Matrix4 Editor::NewMatrix()
{
    Matrix4 matrix;
    // Factors run from 0.5 to 1.49. None is zero, which would flatten the art for the rest of the
    // run.
    matrix.Scale(0.5 + art.Below(100) / 100.0, 0.5 + art.Below(100) / 100.0, 1);
    if (art.Chance(50))
        matrix.RotateZ(art.Below(360));
    matrix.Translate(art.Below(40) - 20, art.Below(40) - 20, 0);
    return matrix;
}

void Editor::Select()
{
    const Rect2D place(art.Coordinate() - 20, art.Coordinate() - 20, art.Coordinate(), art.Coordinate());
    const int modes[] = {0, 1, 2, 3, 5, 6, 7};
    const int mode = modes[art.Below(7)];
    switch (art.Below(5)) {
    case 0:
        what = "marquee " + std::to_string(mode);
        artwork.SelectInRect(place, mode);
        break;
    case 1: {
        what = "command " + std::to_string(mode);
        // The command is a temporary: it is done once, never undone, and gone at the end of the
        // statement.
        SelectObjectCommand(&art.Pick(artwork), mode, SelectObjectCommand::Change(art.Below(3))).Do();
        break;
    }
    case 2:
        what = "select all";
        artwork.Select(art.Below(2), art.Below(2));
        break;
    case 3: {
        what = "restored selection";
        Selection saved;
        // The selection is then cleared or altered by a rectangle, so restoring has to bring marks
        // back as well as take wrong ones away. Dump shows both.
        artwork.SaveSelection(saved);
        const std::string before = Dump(artwork);
        if (art.Chance(50))
            artwork.DeselectAll(nullptr);
        else
            artwork.SelectInRect(place, 1);
        artwork.RestoreSelection(saved);
        EXPECT_EQ(Dump(artwork), before);
        break;
    }
    default: {
        what = "port marquee " + std::to_string(mode);
        PagePort page(100, 100);
        // The tested pixel is drawn independently of the rectangle.
        page.Test(art.Below(100), art.Below(100));
        artwork.SelectInRectWithPort(page, place, mode);
    }
    }
}

void Editor::Move()
{
    // The target may lie at any depth. The containers above it must then give up the bounds that
    // they kept, which FindFault finds out by measuring.
    Art& target = art.Chance(50) ? artwork : art.Pick(artwork);
    const bool selectedOnly = art.Chance(50);
    switch (art.Below(3)) {
    case 0:
        what = "translate";
        target.Translate({float(art.Below(20) - 10), float(art.Below(20) - 10)}, selectedOnly);
        break;
    case 1:
        what = "transform";
        target.Transform(NewMatrix(), selectedOnly);
        break;
    default:
        what = "scale";
        target.Scale({0.5f + float(art.Below(10)) / 10, 0.5f + float(art.Below(10)) / 10});
    }
}

void Editor::SplitAndRestore()
{
    what = "split and restored";
    // The same lists and records serve for splitting, restoring, undoing that and restoring again.
    // The tree must come out as before, as split and as before once more, so no step may use up
    // what a later one needs.
    ArtGroup holder;
    ArtList pieces;
    RecordList recordsA, recordsB;
    const std::string before = Dump(artwork);
    const int types[] = {0, 0, kTypeArtPath, kTypeArtGroup, kTypeArtCompound};
    const int failure =
        artwork.SplitSelected(nullptr, holder.children, recordsA, recordsB, types[art.Below(5)], art.Chance(50));
    EXPECT_EQ(failure, 0);
    // After a split the containers are told of the new selection before anything is checked. After
    // RestoreChildren there is no such call, so it has to leave the summaries right by itself.
    artwork.ChildSelectionChanged(0, nullptr);
    EXPECT_EQ(FindFault(artwork), "");
    const std::string split = Dump(artwork);
    EXPECT_EQ(artwork.RestoreChildren(holder, pieces, recordsA, &recordsB), 0);
    EXPECT_EQ(Dump(artwork), before);
    EXPECT_EQ(FindFault(artwork), "");
    EXPECT_EQ(artwork.UndoRestoreChildren(holder.children, pieces, recordsA, &recordsB), 0);
    EXPECT_EQ(Dump(artwork), split);
    EXPECT_EQ(artwork.RestoreChildren(holder, pieces, recordsA, &recordsB), 0);
    EXPECT_EQ(Dump(artwork), before);
    // The records are dropped last, while the tree is in its restored state.
    holder.children.ForgetRestored(recordsA, &recordsB);
}

void Editor::CutAndReturn()
{
    what = "cut and returned";
    const std::string before = Dump(artwork);
    ArtList cut;
    IntList positions;
    EXPECT_EQ(artwork.CutSelected(nullptr, cut, positions, 0, art.Chance(50)), 0);
    artwork.ChildSelectionChanged(0, nullptr);
    EXPECT_EQ(FindFault(artwork), "");
    // Pieces and positions are taken in the same order, first with first. For position 3 the
    // cursor goes to 2 and the piece is inserted behind it.
    for (const int32_t position : positions) {
        artwork.children.SetCursor(position - 1);
        artwork.InsertChildAfterCursor(cut.PopFront());
    }
    // Dump also prints whether a container is selected, so the summaries must be brought up to
    // date before the comparison.
    artwork.ChildSelectionChanged(0, nullptr);
    EXPECT_EQ(Dump(artwork), before);
}

// The compound or text that the object is a part of, or itself.
Art& WholeOf(Art& art)
{
    // The walk goes on to the root instead of stopping at the first match, so the outermost one
    // wins: a path in a compound in a text gives the text.
    Art* whole = &art;
    for (ArtComplex* container = art.parent; container; container = container->parent)
        if (container->GetType() == kTypeArtCompound || container->GetType() == kTypeArtText)
            whole = container;
    return *whole;
}

void Editor::ExchangeChild()
{
    // Parts of a compound or a text are not exchanged singly; the whole is.
    Art& picked = WholeOf(art.Pick(artwork));
    ArtComplex* const container = picked.parent;
    // The artwork itself has no parent and cannot be exchanged.
    if (!container)
        return;
    what = "child exchanged";
    std::unique_ptr<Art> copy(picked.Clone());
    EXPECT_EQ(Dump(*copy), Dump(picked));
    // Removing only detaches the object, so it has to be deleted here. This must come after the
    // removal, or the list would hold a dead child.
    container->RemoveChild(nullptr, &picked);
    delete &picked;
    // In half of the cases the clone is thrown away and new art takes its place, so that bounds
    // and selection may differ from those of the old child.
    if (art.Chance(50))
        copy.reset(art.NewArt(1));
    container->PrependChild(copy.get());
    // From here on the container owns the child. Without the release, the smart pointer would
    // delete it a second time.
    container->ChildSelectionChanged(0, copy.release());
}

void Editor::HideOrLock()
{
    what = "hide or lock";
    const uint32_t bit = art.Chance(50) ? kArtLocked : kArtHidden;
    if (art.Chance(50)) {
        artwork.SetFlagsOnSelected(bit);
    } else if (art.Chance(50)) {
        artwork.ClearFlagsAndSelect(bit);
    } else {
        Art& picked = art.Pick(artwork);
        picked.SetFlagsDeep(bit);
        // The object may have been the last child without the bit. A group bears a bit exactly
        // when all its children do, so the containers above have to be brought in line.
        picked.SyncParentFlags(bit);
    }
}

void Editor::Paint()
{
    what = "paint";
    // Drawing below the table's count keeps the index valid.
    WholeOf(art.Pick(artwork)).SetAttrIndex(&art.table, art.Below(art.table.Count()), art.Chance(50));
    const std::string before = Dump(artwork);
    IntList indexes;
    const bool selectedOnly = art.Chance(50);
    EXPECT_EQ(artwork.CollectAttrIndexes(indexes, selectedOnly), 0);
    // Taking starts at the cursor, so it is set back to the front. Both calls need the same choice
    // of selected objects, or the list would get out of step with the tree.
    indexes.SetCursor(0);
    artwork.TakeAttrIndexes(nullptr, indexes, selectedOnly);
    EXPECT_EQ(Dump(artwork), before);
}

// Looking and pointing change nothing.
void Editor::Show()
{
    what = "show";
    const std::string before = Dump(artwork);
    RecordingPort port;
    CameraMapping view(&port, Camera());
    // One of 0, 4 and 8.
    const int mode = 4 * art.Below(3);
    const Point2D place(art.Coordinate(), art.Coordinate());
    BaseObject* hit = nullptr;
    Vector3 hitPoint;
    EXPECT_EQ(artwork.DrawFiltered(view, mode, nullptr), 0);
    EXPECT_EQ(artwork.DrawSelectionMarks(view, art.Chance(50)), 0);
    EXPECT_EQ(artwork.DrawThroughCamera(view, mode), 0);
    EXPECT_EQ(artwork.DrawMarksThroughCamera(view), 0);
    const bool isHit = artwork.HitTestTopmost(view, place, &hit);
    EXPECT_EQ(isHit, hit != nullptr);
    // The pointer still holds the result of the test before, so on a miss this call has to clear
    // it itself.
    const bool isHitInView = artwork.HitTestInView(view, place, &hit, hitPoint);
    EXPECT_EQ(isHitInView, hit != nullptr);
    // Mode 0 must leave the selection as it is, which the comparison below confirms.
    artwork.SelectInRect(Rect2D(place, place + Point2D(20, 20)), 0);
    EXPECT_EQ(Dump(artwork), before);
}

void Editor::Change()
{
    // Select stands twice and so comes up in two of nine changes, because splitting, cutting and
    // others work on what is selected.
    void (Editor::*const changes[])() = {&Editor::Select,          &Editor::Select,       &Editor::Move,
                                         &Editor::SplitAndRestore, &Editor::CutAndReturn, &Editor::ExchangeChild,
                                         &Editor::HideOrLock,      &Editor::Paint,        &Editor::Show};
    (this->*changes[art.Below(int(std::size(changes)))])();
}

// --- What is painted

constexpr int kPage = 100;

// The look of art on a small page, one colour for each pixel. It is taken once in the constructor,
// so the art may be changed or deleted afterwards.
class Picture {
public:
    Picture(Art& art, PaintAttributeTable& table)
    {
        PagePort port(kPage, kPage);
        DrawMode mode = kDrawPaint;
        art.DrawToPort(port, table, mode, nullptr);
        for (int y = 0; y < kPage; y++)
            for (int x = 0; x < kPage; x++)
                pixels[y][x] = port.At(x, y);
    }

    // White where the other picture is.
    void CutTo(const Picture& region)
    {
        // White stands for nothing painted, so the region has to be painted in another colour.
        for (int y = 0; y < kPage; y++)
            for (int x = 0; x < kPage; x++)
                if (region.pixels[y][x] == kWhite)
                    pixels[y][x] = kWhite;
    }

    // How many pixels differ, those along edges aside.
    int Differences(const Picture& other) const
    {
        // A difference counts only where both pictures are uniform around the pixel, so an edge
        // that moves slightly is forgiven. The outermost rows and columns are left out because
        // IsPlain reads all eight neighbours.
        int count = 0;
        for (int y = 1; y < kPage - 1; y++)
            for (int x = 1; x < kPage - 1; x++)
                count += pixels[y][x] != other.pixels[y][x] && IsPlain(x, y) && other.IsPlain(x, y);
        return count;
    }

    static constexpr uint32_t kWhite = 0xFFFFFF;

    uint32_t At(int x, int y) const { return pixels[y][x]; }
    // Whether the pixel looks like all those around it.
    bool IsPlain(int x, int y) const
    {
        // The index runs through a block of three by three: 5 gives row y and column x + 1, the
        // neighbour to the right. The pixel must not lie on the border of the page.
        for (int i = 0; i < 9; i++)
            if (pixels[y - 1 + i / 3][x - 1 + i % 3] != pixels[y][x])
                return false;
        return true;
    }

private:
    uint32_t pixels[kPage][kPage];
};

uint32_t ColorOf(const PaintAttributeTable& table, const Art& art)
{
    const RgbaColor rgb = table[art.GetAttrIndex()].fillColor.ToRGB8();
    // Packed like the pixels of a Picture: red 255, green 128 and blue 0 give 0xFF8000.
    return uint32_t(rgb.r) << 16 | uint32_t(rgb.g) << 8 | rgb.b;
}

// What becomes art of another form must look the same.
TEST(ArtTree, LooksTheSameHoweverItIsTakenApart)
{
    const struct {
        const char* what;
        bool hasStrokes;
        int tolerance; // where holes are narrower than strokes, and characters of a text overlap
        // Works on the group in place; the functions below capture nothing and so fit a plain
        // pointer.
        void (*change)(ArtGroup& group, PaintAttributeTable& table);
    } cases[] = {
        {"masks applied", false, 0, [](ArtGroup& group, PaintAttributeTable&) { group.ApplyClipMask(); }},
        {"cut into faces", false, 0, [](ArtGroup& group, PaintAttributeTable&) { group.children.FlattenCollect(); }},
        {"strokes outlined", true, 50,
         [](ArtGroup& group, PaintAttributeTable& table) {
             // The operation wants a place for this answer; the test goes by the pixels alone.
             bool changed = false;
             group.MakeStrokeOutline(table, changed, false);
         }},
        {"strokes outlined and all cut into faces", true, 50,
         [](ArtGroup& group, PaintAttributeTable& table) {
             bool changed = false;
             group.MakeStrokeOutline(table, changed, false);
             group.children.FlattenCollect();
         }},
    };
    for (const auto& c : cases)
        for (unsigned seed = 0; seed < Rounds(40); seed++) {
            RandomArt art(seed);
            art.hasStrokes = c.hasStrokes;
            art.hasPictures = art.hasGuides = false;
            // Odd seeds allow crossings and even ones do not, so both kinds of art are tried.
            art.hasCrossings = seed % 2;
            ArtGroup group;
            art.Fill(group, 5, 2);
            const std::string before = Dump(group);
            // Text and picture are taken first, since the change leaves nothing of the old form to
            // compare with.
            const Picture expected(group, art.table);
            c.change(group, art.table);
            const int differences = Picture(group, art.table).Differences(expected);
            ASSERT_LE(differences, c.tolerance) << c.what << ", seed " << seed << '\n' << before << Dump(group);
        }
}

TEST(ArtTree, IsSeenInTheRegionThatItIsClippedTo)
{
    for (unsigned seed = 0; seed < Rounds(120); seed++) {
        RandomArt art(seed);
        art.hasStrokes = art.hasPictures = art.hasGuides = false;
        // The region is not part of the group, so it needs an owner of its own.
        const std::unique_ptr<ArtPath> region(art.NewClosedPath());
        region->SetAttrIndex(&art.table, 0, false);
        ArtGroup group;
        // Set after the region has been made, so it affects only the art that is to be clipped.
        art.hasCrossings = seed % 2;
        art.Fill(group, 5, 2);
        Picture expected(group, art.table);
        // What clipping should look like is worked out in pixels: the whole group, made white
        // wherever the region has not painted.
        expected.CutTo(Picture(*region, art.table));
        // The answer may be null when nothing is left. An empty group then stands for it and gives
        // a white page.
        const std::unique_ptr<Art> clipped(group.ClipToRegion(region->path, nullptr, nullptr, false));
        ArtGroup nothing;
        const int differences = Picture(clipped ? *clipped : nothing, art.table).Differences(expected);
        ASSERT_EQ(differences, 0) << "seed " << seed << '\n'
                                  << Dump(*region) << Dump(group) << (clipped ? Dump(*clipped) : "");
    }
}

// A click in the middle of a colour finds an object that has it, and none where nothing is painted.
TEST(ArtTree, AClickFindsWhatIsPaintedThere)
{
    for (unsigned seed = 0; seed < Rounds(20); seed++) {
        RandomArt art(seed);
        art.hasStrokes = art.hasPictures = art.hasGuides = false;
        ArtGroup group;
        art.Fill(group, 6, 2);
        const Picture picture(group, art.table);
        for (int click = 0; click < 30; click++) {
            // From 1 to 98, since IsPlain also reads the pixels around.
            const int x = 1 + art.Below(kPage - 2);
            const int row = 1 + art.Below(kPage - 2);
            // Near an edge the colour may belong to either side, so such clicks are skipped and
            // fewer than 30 may count.
            if (!picture.IsPlain(x, row))
                continue;
            PagePort port(kPage, kPage);
            // The port is given the pixel before the art is run through it, and the point passed
            // along is the middle of that same pixel.
            port.Test(x, row);
            BaseObject* hit = nullptr;
            group.HitTestWithPortTopmost(port, {float(x) + 0.5f, float(row) + 0.5f}, &hit);
            // A miss counts as white, the colour of the empty page.
            const uint32_t color = hit ? ColorOf(art.table, static_cast<Art&>(*hit)) : Picture::kWhite;
            ASSERT_EQ(color, picture.At(x, row)) << "seed " << seed << ", at " << x << ' ' << row << '\n'
                                                 << Dump(group);
        }
    }
}

// --- Without memory

// Shows everything where it is.
class PlainSurface : public ArtSurface {
public:
    bool IsPatchMesh() const override { return true; }
    Scene3D* GetScene() const override { return nullptr; }
    Point2D GetMapOffset() const override { return {0, 0}; }
    Point2D GetMapScale() const override { return {1, 1}; }
    Art* ProjectMappedPath(const Camera&, bool, int, const Path2D& contour) override
    {
        // Answers a new, unmoved copy of the path that owns the contour, so a contour passed in
        // here must belong to an ArtPath. Making the copy can itself run out of memory.
        return static_cast<ArtPath*>(contour.owner)->Clone();
    }
    int ProjectMappedPathClipped(GfxPort&, const Camera&, bool, int, const Path2D&) override { return 0; }
    int ShadeMappedArt(Art&, ShadeContext&, PaintAttributeTable*) override { return 0; }
};

// What the operations work with.
struct Tools {
    // The region comes from a generator of its own with a fixed seed, so it is the same for all
    // operations and rounds.
    Tools() : region(RandomArt(1).NewClosedPath()) {}
    ~Tools() { Clear(); }

    void Clear()
    {
        copies.DeleteAll();
        // The pointers are set to null as they are deleted, because Clear runs after every round
        // and again in the destructor.
        delete std::exchange(recordsA, nullptr);
        delete std::exchange(recordsB, nullptr);
    }

    const std::unique_ptr<ArtPath> region;
    PlainSurface surface;
    Camera camera;
    ArtList copies;
    RecordList* recordsA = nullptr;
    RecordList* recordsB = nullptr;
    bool changed = false;
};

struct Operation {
    const char* what;
    Art* (*run)(ArtGroup& group, PaintAttributeTable& table, Tools& tools); // answers what it has made
};

using Table = PaintAttributeTable;

// An operation either answers what it has made, which the test then owns, or leaves its results in
// the tools and answers null. Clear deletes the latter.
const Operation kOperations[] = {
    {"clone", [](ArtGroup& group, Table&, Tools&) { return group.Clone(); }},
    {"clone as mask", [](ArtGroup& group, Table&, Tools&) { return group.CloneAsMask(); }},
    {"clip", [](ArtGroup& group, Table&,
                Tools& tools) { return group.ClipToRegion(tools.region->path, nullptr, nullptr, false); }},
    {"clone what overlaps",
     [](ArtGroup& group, Table&, Tools& tools) {
         return group.CloneIfOverlaps(tools.region.get(), tools.region->path, tools.region->Bounds());
     }},
    {"warp", [](ArtGroup& group, Table&,
                Tools& tools) { return group.WarpThroughPatchMesh(tools.surface, tools.camera, nullptr, nullptr); }},
    {"outline strokes",
     [](ArtGroup& group, Table& table, Tools& tools) { return group.MakeStrokeOutline(table, tools.changed, false); }},
    {"expand patterns", [](ArtGroup& group, Table& table, Tools& tools) { return group.Expand(table, tools.changed); }},
    {"copy paths",
     [](ArtGroup& group, Table&, Tools& tools) -> Art* {
         group.CollectPathCopies(tools.copies, 0);
         return nullptr;
     }},
    {"copy what is selected",
     [](ArtGroup& group, Table&, Tools& tools) -> Art* {
         group.CopySelectedInto(tools.copies, false);
         return nullptr;
     }},
    {"copy the rest",
     [](ArtGroup& group, Table&, Tools& tools) -> Art* {
         group.CopyUnselectedInto(tools.copies, false);
         return nullptr;
     }},
    {"split",
     [](ArtGroup& group, Table&, Tools& tools) -> Art* {
         group.RegroupChildren(tools.copies, tools.recordsA, tools.recordsB, 0, false);
         return nullptr;
     }},
};

std::string FindFaultInMade(const Art* made)
{
    // Single objects, and operations that answer nothing, have no inner tree to check and count as
    // faultless.
    const ArtComplex* const container = AsInnerContainer(made);
    return container ? FindFault(*container) : "";
}

// Either all of an operation is done or nothing, and nothing is left over.
TEST(ArtTree, IsAsItWasWhenMemoryRunsOut)
{
    Tools tools;
    for (const Operation& operation : kOperations)
        for (unsigned seed = 0; seed < Rounds(40); seed++) {
            const std::string where = operation.what + std::string(", seed ") + std::to_string(seed);
            RandomArt art(seed);
            ArtGroup group;
            art.Fill(group, 4, 2);
            // A rectangle within the page tends to select only some of the art, which gives work
            // to the operations on selected and on unselected parts.
            group.SelectInRect({20, 20, 70, 70}, 2);
            const std::string before = Dump(group);
            // Counted with the group and the region already there, so that only what the operation
            // leaves behind can make a difference.
            const unsigned objects = CountArtObjects();

            // The number is below 30 in half of the rounds and below 1000 in the others, so that
            // short and long operations both have a good chance of being struck.
            std::optional<AllocationFault> fault(art.Below(art.Chance(50) ? 30 : 1000));
            std::unique_ptr<Art> made(operation.run(group, art.table, tools));
            // Asked before the fault is taken away. It must be gone before the checks, because
            // these build texts and need memory themselves.
            const bool isWhole = !fault->Struck();
            fault.reset();

            ASSERT_EQ(FindFault(group), "") << where;
            ASSERT_EQ(FindFaultInMade(made.get()), "") << where;
            // Everything that the operation handed over is deleted before the objects are counted,
            // so a surplus is something that nobody owns.
            made.reset();
            tools.Clear();
            // An operation that succeeded may rightly have changed the group, as outlining strokes
            // does; only a struck one must leave it as it was.
            if (isWhole)
                continue;
            ASSERT_EQ(Dump(group), before) << where;
            ASSERT_EQ(CountArtObjects(), objects) << where;
        }
}

TEST(ArtTree, KnowsWhatItHoldsAfterEveryChange)
{
    // Each editor is destroyed at the end of its round, so after the loop the count must be back
    // at this number.
    const unsigned objects = CountArtObjects();
    for (unsigned seed = 0; seed < Rounds(60); seed++) {
        Editor editor(seed);
        ASSERT_EQ(FindFault(editor.artwork), "") << seed;
        for (int step = 0; step < 30; step++) {
            // Kept for the message, to show the tree that the failing change started from.
            const std::string before = Dump(editor.artwork);
            editor.Change();
            const std::string fault = FindFault(editor.artwork);
            ASSERT_TRUE(fault.empty()) << editor.what << ", seed " << seed << ", step " << step << ": " << fault
                                       << "\nbefore:\n"
                                       << before;
            // The expectations inside the changes do not stop the test. This ends it at the first
            // step where one has failed, and names the seed and the step.
            ASSERT_FALSE(HasFailure()) << editor.what << ", seed " << seed << ", step " << step;
        }
    }
    EXPECT_EQ(CountArtObjects(), objects);
}

} // namespace
