/*
 * Checks the attribute indexes through which surfaces and artwork refer to their paint in the
 * scene's table: compacting the table, undoing that, and setting, restoring or shifting indexes.
 * PaintedScene puts a distinct gray behind each kind of reference. Since compaction renumbers
 * entries, the tests look up the colours behind the indexes and compare those. As in the other
 * memory tests, allocations fail one after another until a round succeeds.
 */
#include "App/Art/Paint/Pattern.h"
#include "App/Art/RefExtension.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/AttributeCompaction.h"
#include "App/Scene/SceneWindows.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <utility>
#include <vector>

namespace {

// Something of every kind that refers to attributes, each with a gray of its own, and an unused gray before each.
class PaintedScene : public SceneWindows {
public:
    PaintedScene()
    {
        GObject* const cube = NewCube("cube");
        cube->SetAttrIndex(&table, NextGray(), false);
        cube->surfaces[1]->AddArtB(NextArt(), 0);
        cube->surfaces[2]->SetArtC(NewArtList({NextArt()}), 1)->Release();
        cube->extension.reset(NextRecord());

        ArtGObject* const placed = NewPlacedArt("placed", {NextArt()});
        placed->SetReplacementArt(NewArtList({NextArt()}));
        placed->extension.reset(NextRecord()); // no command does this, but a document may say so
        GGroup* const group = NewGroup3D("group", {cube, placed});
        auto* const extruded = new RefExtension;
        extruded->memoryList.reset(NewArtList({NextArt()}));
        group->extension.reset(extruded);
        scene->AddChild(group);

        // A pattern has artwork with an index of its own, so compaction must look inside the
        // table's colours too.
        ColorValue patterned = ColorValue::Gray(1);
        patterned.pattern = new Pattern("dots");
        patterned.pattern->artwork = NewGroup({NextArt()});
        table.AddForColor(patterned);
        // This artwork is outside the scene tree and can be reached only through CollectWindowArt.
        windowArt.reset(NextArt());
        table.currentIndex = NextGray();
    }
    ~PaintedScene() override { sceneWindows = before; }

    int CollectWindowArt(DocumentWindow&, PtrList<Art>& artworks) override { return artworks.Append(windowArt.get()); }
    bool Compact() { return scene->CompactAttributes(Window(), true); }
    // Serves as a window that is not null. It must not be used as a real one; CollectWindowArt
    // ignores its argument.
    DocumentWindow* Window() { return reinterpret_cast<DocumentWindow*>(this); }

    std::vector<float> Grays() const
    {
        // The order is the current colour, the first surface of the cube, then the artwork in the
        // order it was made, so two results can be compared item by item.
        std::vector<float> grays{table[table.currentIndex].fillColor.c};
        scene->ResetSurfaceIterator();
        grays.push_back(table[scene->NextSurface()->attrIndex].fillColor.c);
        for (const Art* item : art)
            grays.push_back(table[item->GetAttrIndex()].fillColor.c);
        return grays;
    }

    // Members are initialised in this order: table refers into scene, and both must exist before
    // the constructor body adds anything.
    const std::unique_ptr<Scene3D> scene = NewScene();
    PaintAttributeTable& table = *scene->attributeTable;

private:
    int32_t NextGray()
    {
        // The first gray is left unused and the second is returned. As the table grows with each
        // call, the value taken from its count is new each time.
        table.AddForColor(ColorValue::Gray(static_cast<float>(table.Count()) / 100));
        return table.AddForColor(ColorValue::Gray(static_cast<float>(table.Count()) / 100));
    }
    Art* NextArt()
    {
        art.push_back(NewSquare(0, 0));
        art.back()->SetAttrIndex(&table, NextGray(), false);
        return art.back();
    }

    ObjectExtension* NextRecord()
    {
        auto* const revolved = new ArtExtension;
        revolved->profile.reset(NewArtList({NextArt()}));
        revolved->replacementProfile.reset(NewArtList({NextArt()}));
        return revolved;
    }

    // Points to artwork that belongs to the lists, the pattern or windowArt, and serves only to
    // read the indexes later.
    std::vector<Art*> art;
    std::unique_ptr<Art> windowArt;
    SceneWindows* const before = std::exchange(sceneWindows, this);
};

std::vector<int32_t> AllIndexes(const Object3D& object)
{
    IntList indexes;
    object.CollectAllAttrIndexes(indexes);
    return {indexes.begin(), indexes.end()};
}

TEST(ScenePaint, CompactionKeepsTheLookOfEverythingOrChangesNothing)
{
    PaintedScene painted;
    const std::vector<float> grays = painted.Grays();
    const int32_t count = painted.table.Count();
    for (int successes = 0;; successes++) {
        const AllocationFault fault(successes);
        const bool isDone = painted.Compact();
        // The look must be the same after a failure as after success; a failure must also leave
        // the table at its old length.
        ASSERT_EQ(painted.Grays(), grays);
        if (isDone)
            break;
        ASSERT_EQ(painted.table.Count(), count);
    }
    // Thirteen grays are in use, so 15 entries remain and the thirteen unused ones are gone.
    EXPECT_EQ(painted.table.Count(), static_cast<int32_t>(grays.size()) + 2); // the first one, and the pattern's
}

TEST(ScenePaint, CompactionCanBeTakenBack)
{
    PaintedScene painted;
    const std::vector<float> grays = painted.Grays();
    const std::vector<int32_t> indexes = AllIndexes(*painted.scene);
    const int32_t count = painted.table.Count();
    bool isDone = false;
    for (int successes = 0; !isDone; successes++) {
        const AllocationFault fault(successes, 1);
        // Compacts when it is made and takes that back when it is destroyed at the end of the
        // round. Declared after fault, it is destroyed first, so taking back runs while the fault
        // is still in place.
        const AttributeCompaction compaction(*painted.scene, painted.Window(), true);
        ASSERT_EQ(painted.Grays(), grays) << "without one piece of memory";
        isDone = !fault.Struck();
        ASSERT_TRUE(!isDone || painted.table.Count() < count);
    }
    EXPECT_EQ(painted.table.Count(), count);
    EXPECT_EQ(painted.Grays(), grays);
    // Comparing the indexes as well shows that the old numbering is back, and not just the same
    // colours.
    EXPECT_EQ(AllIndexes(*painted.scene), indexes);
}

TEST(ScenePaint, CompactingACopyLeavesThePatternsOfTheDocumentAlone)
{
    PaintedScene painted;
    const std::vector<float> grays = painted.Grays();
    const std::unique_ptr<Scene3D> copy(painted.scene->Clone());
    // With no objects left, the first entry and the patterned one are all that stays. The artwork
    // in the copy's pattern drops to index 0, which must not reach the pattern of the original.
    copy->DeleteChildren();
    ASSERT_TRUE(copy->CompactAttributes(nullptr, false));
    EXPECT_EQ(painted.Grays(), grays);
    ASSERT_EQ(copy->attributeTable->Count(), 2);
    EXPECT_EQ((*copy->attributeTable)[1].fillColor.pattern->artwork->GetAttrIndex(), 0);
}

TEST(ScenePaint, CompactionDoesNotFillAMask)
{
    Art* const mask = NewPath("0 0 m 0 9 L 9 9 L 0 0 L z", kArtMask);
    const auto scene = NewScene({NewPlacedArt("p", {NewGroup({mask, NewSquare(0, 0)})})});
    scene->attributeTable->AddForColor(ColorValue::Gray(0.5f));
    ASSERT_TRUE(scene->CompactAttributes(nullptr, true));
    EXPECT_EQ(scene->attributeTable->Count(), 1);
    // The mask has an attribute index but is not painted, so renumbering it must not turn its
    // paint on.
    EXPECT_FALSE(mask->flags & kArtPainted);
}

TEST(ScenePaint, PaintReachesBothListsOfPlacedArtworkAndIsTakenBack)
{
    ArtGObject* const placed = NewPlacedArt("p", {NewSquare(0, 0)});
    placed->SetReplacementArt(NewArtList({NewSquare(0, 0)}));
    // A different index in the replacement shows later whether each list gets its own value back.
    placed->replacementArt->SetAttrIndex(nullptr, 1, false);
    const auto scene =
        NewScene({NewSolid("a", {NewPolygon({}), NewPolygon({})}), NewSolid("hidden", {NewPolygon({})}), placed});
    scene->Select(1, 0);
    // Leaves only the second surface of a selected, so the first must keep its index.
    static_cast<GObject*>(scene->children[0])->surfaces[0]->Select(0, 0);
    FlagNamed(*scene, "hidden", kObjectHidden);

    IntList before;
    scene->CollectAttrIndexes(before, true);
    scene->SetAttrIndex(nullptr, 5, true);
    // The values belong to the two surfaces of a, the hidden one, the source artwork and its
    // replacement. The deselected and the hidden surface keep 0.
    EXPECT_EQ(AllIndexes(*scene), (std::vector{0, 5, 0, 5, 5}));
    // Indexes are read back from the cursor in the order they were collected, so the list has to
    // be rewound first. That gives 0 0 0 0 1, and the shift by 10 then reaches the hidden and
    // deselected surfaces too.
    before.SetCursor(0);
    scene->TakeAttrIndexes(nullptr, before, true);
    scene->ShiftAttrIndexes(10, false);
    EXPECT_EQ(AllIndexes(*scene), (std::vector{10, 10, 10, 10, 11}));
}

TEST(ScenePaint, ArtworkThatSurfacesShareIsShiftedOnce)
{
    const std::unique_ptr<GObject> solid(NewSolid("a", {NewPolygon({}), NewPolygon({})}));
    solid->surfaces[0]->AddArtB(NewSquare(0, 0), 0);
    solid->surfaces[1]->SetArtB(solid->surfaces[0]->GetArtB(0), 0);
    solid->ShiftAttrIndexes(3, false);
    // The shared square is listed once under each surface. Shifted once for each of them, it would
    // read 6 and not 3.
    EXPECT_EQ(AllIndexes(*solid), (std::vector{3, 3, 3, 3}));
}

} // namespace
