/*
 * Checks the object tree itself: flags, visits, transforms, bounds, surface iteration, rendering
 * lists and cloning. The tests share a small nested scene and compare results as text, where H
 * means hidden, L locked, * selected and + partly selected. Groups derive their flags and bounds
 * from their children, so several tests read a value, change a child and read again to catch a
 * value kept too long. The clone test fills a scene with extensions, holes, names and replacement
 * artwork, then lets allocations fail one after another.
 */
#include "App/Scene/ArtExtension.h"
#include "App/Scene/ParamExtension.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// (a g(b h(c d)) p), the cubes side by side along x
std::unique_ptr<Scene3D> NestedScene()
{
    return NewScene({NewCube("a"),
                     NewGroup3D("g", {NewCube("b", {200, 0, 0}),
                                      NewGroup3D("h", {NewCube("c", {400, 0, 0}), NewCube("d", {600, 0, 0})})}),
                     NewPlacedArt("p", {NewSquare(0, 100)})});
}

// The cubes have an edge of 100, so this is 50 less than the x of the centre.
float LeftOf(Scene3D& scene, const char* name)
{
    return scene.FindByName(name)->Bounds().min.x;
}

TEST(ObjectTree, AGroupIsHiddenOrLockedExactlyWhenAllItsChildrenAre)
{
    const auto scene = NestedScene();
    SelectNamed(*scene, "c d");
    scene->SetFlagsIfSelected(kObjectHidden);
    FlagNamed(*scene, "b c d", kObjectLocked);
    // Both children of g are locked, so g is locked too; it is not hidden, because b can still be
    // seen.
    EXPECT_EQ(DescribeScene(*scene), "(a g(bL h(c*LH d*LH)*LH)+L p)+");

    // One free and visible child is enough to take both flags from h, and with them the lock from
    // g.
    AsGroup(scene->FindByName("h"))->AddChild(NewCube("e"));
    scene->Select(0, 0);
    EXPECT_EQ(DescribeScene(*scene), "(a g(bL h(cLH dLH e)) p)");

    // The selection was cleared above, so the marks on c and d can come only from their being
    // hidden until now. Their locks are not touched.
    scene->ClearFlagsAndSelect(kObjectHidden);
    EXPECT_EQ(DescribeScene(*scene), "(a g(bL h(c*L d*L e)+)+ p)+");
}

TEST(ObjectTree, AVisitorSparesChildrenOrStopsTheWalk)
{
    const struct {
        const char* at;
        int answer;
        VisitFilter filter;
        const char* visited;
    } cases[] = {
        {"", kVisitParts, {}, "agbhcdp"},
        {"h", kVisitNext, {}, "agbhp"},
        {"b", kVisitNext, {}, "agbhcdp"},
        {"c", kVisitStop, {}, "agbhc"},
        {"", kVisitParts, {.onlySelected = true}, "ghc"},
        {"", kVisitParts, {.skipHidden = true}, "gbhcdp"},
        {"", kVisitParts, {.skipLocked = true}, "agbp"},
    };
    const auto scene = NestedScene();
    SelectNamed(*scene, "c");
    FlagNamed(*scene, "a", kObjectHidden);
    FlagNamed(*scene, "c d", kObjectLocked);
    for (const auto& c : cases) {
        std::string visited;
        const auto note = [&](Object3D& object) {
            visited += object.GetName() ? object.GetName() : "";
            // The search starts at the visited object and may also find something below it, so the
            // result is compared with the object itself to see whether it bears the name.
            return object.FindByName(c.at) == &object ? c.answer : kVisitParts;
        };
        // Parents come before their children. Skipping the children of h leaves out c and d but
        // still reaches p, while stopping at c ends the whole walk. With c and d locked, h counts
        // as locked as well and is skipped with them.
        scene->Visit(note, c.filter);
        EXPECT_EQ(visited, c.visited);
    }
}

TEST(ObjectTree, OnlyWhatIsSelectedAndFreeMovesAndTheBoundsFollow)
{
    Matrix4 shift;
    shift.Translate(1000, 0, 0);
    for (const bool byMatrix : {false, true}) {
        const auto scene = NestedScene();
        SelectNamed(*scene, "a b d p");
        FlagNamed(*scene, "a p", kObjectLocked);
        FlagNamed(*scene, "b", kObjectHidden);
        // Asking for the bounds before the move gives the groups a chance to keep them, so a box
        // that is not renewed would show up below.
        EXPECT_EQ(scene->Bounds().max.x, 650);
        byMatrix ? scene->Transform(shift, true) : scene->Translate({1000, 0, 0}, true);

        EXPECT_EQ(LeftOf(*scene, "a"), -50);
        EXPECT_EQ(LeftOf(*scene, "b"), 150);
        EXPECT_EQ(LeftOf(*scene, "c"), 350);
        EXPECT_EQ(LeftOf(*scene, "p"), 0);
        // Only d is selected, visible and unlocked. It moves from 600 to 1600 and so reaches 1650,
        // while a and p are held by their locks and b by being hidden.
        EXPECT_EQ(scene->Bounds().max.x, 1650);
        BBox3D selected;
        scene->FindByName("h")->GetBounds(selected, true);
        EXPECT_EQ(selected.min.x, 1550);
    }
}

TEST(ObjectTree, FreezingMovesThePointsOfSolidsAndTheMatrixOfArtwork)
{
    const auto scene = NestedScene();
    Matrix4 twice;
    twice.Scale(2, 2, 2);
    scene->FreezeTransform(twice);

    const auto* b = static_cast<GObject*>(scene->FindByName("b"));
    // The cube covers x from 150 to 250 and y from -50 to 50. Scaled by 2, its lowest corner is
    // (300, -100, -100). Position and scale are now in the points, so the matrix must be identity
    // or they would count twice.
    EXPECT_EQ(b->GetMatrix(), Matrix4());
    EXPECT_EQ(b->surfaces[0]->GetBounds().min, Vector3(300, -100, -100));
    EXPECT_EQ(b->Bounds().min, Vector3(300, -100, -100));
    EXPECT_EQ(scene->FindByName("p")->GetMatrix(), twice);
}

TEST(ObjectTree, AnEmptyGroupAnswersItsOwnMatrix)
{
    // With no children, the group has to answer from the matrix that was set on it.
    GGroup group;
    Matrix4 turn;
    turn.RotateZ(30);
    group.SetMatrix(turn);
    EXPECT_EQ(group.GetMatrix(), turn);
}

TEST(ObjectTree, AnEmptiedGroupKeepsNothingOfTheBoxThatItHad)
{
    const std::unique_ptr<GGroup> group(NewGroup3D("g", {NewCube("a", {200, 0, 0})}));
    ASSERT_EQ(group->Bounds().max.x, 250);
    // The removed child belongs to the caller. The bounds were read before, so the old 250 must
    // not survive in the group.
    const std::unique_ptr<Object3D> cube(group->RemoveFirstChild());
    EXPECT_EQ(group->Bounds().max.x, 0);
}

TEST(ObjectTree, TakingSurfacesOutDuringTheWalkSkipsNone)
{
    const auto scene = NestedScene();
    scene->ResetSurfaceIterator();
    // Before the first step there is no current surface to take.
    EXPECT_EQ(scene->TakeIteratedSurface(), nullptr);
    int taken = 0;
    // A taken surface belongs to the caller, who deletes it here. The iterator has to allow for
    // the shorter list, or it would pass over the surface that follows. Four cubes with six
    // surfaces give 24.
    while (Surface3D* const surface = scene->NextSurface()) {
        ASSERT_EQ(scene->TakeIteratedSurface(), surface);
        delete surface;
        taken++;
    }
    EXPECT_EQ(taken, 24);
}

TEST(ObjectTree, RenderingLeavesOutHiddenSolids)
{
    const auto scene = NestedScene();
    static_cast<GObject*>(scene->FindByName("a"))->AddSurface(NewRegion("0 0 m 0 1 L 1 1 L 0 0 L"));
    FlagNamed(*scene, "b", kObjectHidden);
    SelectNamed(*scene, "b c");
    EXPECT_EQ(scene->CountRenderUnits(false), 12 + 6 + 6 + 6);
    PtrList<Object3D> selected;
    scene->CollectVisible(selected, kOnlySelectedObjects);
    // Both b and c are selected, but b is hidden and must not be collected.
    ASSERT_EQ(selected.Count(), 1);
    EXPECT_STREQ(selected[0]->GetName(), "c");
}

TEST(ObjectTree, ACloneIsWholeOrNothing)
{
    const auto scene = NestedScene();
    auto* const revolved = new ArtExtension(1, 270);
    revolved->profile.reset(NewArtList({NewSquare(1, 2)}));
    revolved->replacementProfile.reset(NewArtList({NewSquare(3, 4)}));
    auto* const a = static_cast<GObject*>(scene->FindByName("a"));
    a->extension.reset(revolved);
    // This region becomes surface 6, after the six of the cube; its second path is the hole that
    // is counted below.
    a->AddSurface(NewRegion("0 0 m 0 9 L 9 9 L 0 0 L", "1 2 m 2 8 L 1 8 L 1 2 L"));
    a->surfaces[6]->SetName("cap");
    a->surfaces[6]->AddArtB(NewSquare(5, 6), 0);
    scene->FindByName("g")->extension.reset(new ParamExtension(kGeneratorCone, 7, {1, 2, 3}));
    static_cast<ArtGObject*>(scene->FindByName("p"))->SetReplacementArt(NewArtList({NewSquare(7, 8)}));
    SelectNamed(*scene, "c");
    FlagNamed(*scene, "p", kObjectLocked);

    const unsigned before = CountSceneObjects();
    std::unique_ptr<Scene3D> copy;
    for (int successes = 0; !copy; successes++) {
        // A clone that failed in the round before must have freed all that it had made, so the
        // count is back where it started.
        ASSERT_EQ(CountSceneObjects(), before);
        const AllocationFault fault(successes, 1);
        copy.reset(scene->Clone());
    }
    // The recount derives the marks of the copied groups from their children, so equal
    // descriptions show that the selection of the children was copied.
    copy->ChildSelectionChanged(kModeRecount, nullptr);
    EXPECT_EQ(DescribeScene(*copy), DescribeScene(*scene));
    EXPECT_EQ(copy->Bounds(), scene->Bounds());
    EXPECT_EQ(copy->attributeTable->Count(), 1);
    const auto* copied = static_cast<GObject*>(copy->FindByName("a"));
    const auto& cap = static_cast<const Region3D&>(*copied->surfaces[6]);
    EXPECT_STREQ(cap.GetName(), "cap");
    EXPECT_EQ(cap.holes.Count(), 1);
    // The copied surfaces must lead to the new scene and not back to the one they were copied
    // from.
    EXPECT_EQ(cap.GetScene(), copy.get());
    EXPECT_EQ(Describe(*cap.GetArtB(0)), Describe(*a->surfaces[6]->GetArtB(0)));
    // Where there is a replacement profile, it is the one that is drawn, so this compares the
    // second list and not the first.
    EXPECT_EQ(Describe(*copied->extension->GetDrawnArt()), Describe(*revolved->replacementProfile));
    EXPECT_EQ(static_cast<ParamExtension&>(*copy->FindByName("g")->extension).a, Vector3(1, 2, 3));
    EXPECT_EQ(static_cast<ArtGObject*>(copy->FindByName("p"))->GetArtRect(), Rect2D(7, 8, 17, 18));
}

TEST(ObjectTree, TheRenderersCopyRefersToTheObjectInTheScene)
{
    const std::unique_ptr<GObject> cube(NewCube("a", {1, 2, 3}));
    // Its surfaces keep cube as their owner. Being declared after cube, the copy is destroyed
    // first and does not outlive the object it refers to.
    const std::unique_ptr<GObject> copy(cube->CloneCore());
    EXPECT_EQ(copy->surfaces[5]->owner, cube.get());
    EXPECT_EQ(copy->GetMatrix(), cube->GetMatrix());
}

TEST(ObjectTree, PlacedArtworkFollowsTheLockAndASingleItemTheHiding)
{
    const std::unique_ptr<ArtGObject> placed(NewPlacedArt("p", {NewSquare(0, 0), NewSquare(20, 0)}));
    placed->SetFlags(kObjectHiddenOrLocked);
    // The artwork has two items, so the lock is passed on to them but the hiding is not.
    EXPECT_EQ(placed->sourceArt->GetFlagsUnion() & kArtLockedOrHidden, kArtLocked);

    // With a replacement of a single item, the hiding is passed on and reaches the source artwork
    // as well.
    placed->SetReplacementArt(NewArtList({NewSquare(0, 0)}));
    placed->SetFlags(kObjectHidden);
    EXPECT_EQ(placed->sourceArt->TestFlagsAll(kArtHidden), kFlagsEverywhere);
    // The bounds are asked for while the item is hidden, so that a box kept from then would spoil
    // the check after showing it again.
    placed->Bounds();
    placed->ClearFlags(kObjectHiddenOrLocked);
    EXPECT_EQ(placed->replacementArt->GetFlagsUnion() & kArtLockedOrHidden, 0u);
    EXPECT_EQ(placed->Bounds().max, Vector3(10, 10, 0));

    placed->SetReplacementArt(NewArtList({NewGroup({NewSquare(0, 0), NewSquare(20, 0)})}));
    placed->SetFlags(kObjectLocked);
    // Lock and unlock must go down into groups of artwork as well as to the top items.
    EXPECT_EQ(Describe(*placed->replacementArt), "(0,0L 20,0L)L");
    placed->ClearFlags(kObjectLocked);
    EXPECT_EQ(Describe(*placed->replacementArt), "(0,0 20,0)");
}

TEST(ObjectTree, TheSceneKeepsTheLastTransform)
{
    Scene3D scene;
    Matrix4 move, grow;
    move.Translate(1, 0, 0);
    grow.Scale(2, 2, 2);
    scene.SetWorldMatrix(move, 0);
    scene.SetWorldMatrix(grow, 1);
    // The inverse has to follow each change of the world matrix. The scene's own matrix is
    // separate from it and stays identity.
    EXPECT_EQ(scene.worldMatrix * scene.worldInverse, Matrix4());
    EXPECT_EQ(scene.GetMatrix(), Matrix4());
}

} // namespace
