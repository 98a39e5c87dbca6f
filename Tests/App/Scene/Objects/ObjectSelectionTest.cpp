/*
 * Checks how a selection is made by click, marquee, stepping and command, and how it is saved,
 * searched and copied. Most tests build the same row of objects, select some by name, run one
 * operation and compare the whole tree as text, with * for selected, + for partly selected and L
 * for locked. Changes start at a surface or object and are then reported upwards, so the marks of
 * the groups are checked along with those of the leaves.
 */
#include "App/Art/Command.h"
#include "App/Geometry/Selection.h"
#include "App/Scene/ParamExtension.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

namespace {

// Reads as (a g(b c) p). The cubes have an edge of 40, so b covers x from -120 to -80. The squares
// of p are 10 wide, so its frame runs from (100, 0) to (150, 50) and is mostly empty.
std::unique_ptr<Scene3D> RowOfObjects()
{
    return NewScene({NewCube("a", {-200, 0, 0}, 40),
                     NewGroup3D("g", {NewCube("b", {-100, 0, 0}, 40), NewCube("c", {0, 0, 0}, 40)}),
                     NewPlacedArt("p", {NewSquare(100, 0), NewSquare(140, 40)})});
}

Surface3D& SurfaceOf(Scene3D& scene, const char* name, int32_t index)
{
    return *static_cast<GObject*>(scene.FindByName(name))->surfaces[index];
}

// The surface changes first and then reports to its parents, which widen the change to the object
// or group if the mode asks for it. Without the report, the marks above the surface would be out
// of date.
void Click(Surface3D& surface, int mode)
{
    surface.Select(1, IsToggleMode(mode));
    surface.ChildSelectionChanged(mode, nullptr);
}

TEST(ObjectSelection, AClickOnASurfaceReachesAsFarAsItsModeSays)
{
    const struct {
        const char* before;
        int mode;
        const char* after;
    } cases[] = {
        {"a", kModeSelectGroup, "(a g(b* c*)* p)+"},        {"a c", kModeSelectSurface, "(a g(b+ c)+ p)+"},
        {"a c", kModeSelectObject, "(a g(b* c)+ p)+"},      {"a", kModeToggleGroup, "(a* g(b* c*)* p)+"},
        {"a g", kModeToggleGroup, "(a* g(b c) p)+"},        {"a g p", kModeToggleSurface, "(a* g(b+ c*)+ p*)+"},
        {"a c p", kModeToggleObject, "(a* g(b* c*)* p*)*"}, {"b", kModeToggleObject, "(a g(b c) p)"},
    };
    // The select modes drop what was selected before, as a in the first case, while the toggle
    // modes keep it. Toggling one surface of a fully selected b leaves b partly selected, whereas
    // toggling the object clears all of b.
    for (const auto& c : cases) {
        const auto scene = RowOfObjects();
        SelectNamed(*scene, c.before);
        Click(SurfaceOf(*scene, "b", 2), c.mode);
        EXPECT_EQ(DescribeScene(*scene), c.after) << c.before << " mode " << c.mode;
    }
}

TEST(ObjectSelection, AMarqueeSelectsByItsMode)
{
    // The first rectangle lies around the corner of b at (-120, -20). The second crosses the lower
    // edge of the frame of p between its two squares, and the third lies inside the frame but
    // touches neither edge nor artwork, so it selects nothing.
    const Rect2D cornerOfB(-125, -25, -115, -15), frameOfP(120, -5, 130, 5), insideP(120, 20, 130, 30);
    // Lies around the corner (110, 10) of the first square, so it meets the artwork itself and not
    // the frame.
    const Rect2D artOfP(108, 8, 112, 12);
    const struct {
        const char* before;
        Rect2D rect;
        int mode;
        const char* after;
    } cases[] = {
        {"", cornerOfB, kModeSelectGroup, "(a g(b* c*)* p)+"},  {"", cornerOfB, kModeSelectObject, "(a g(b* c)+ p)+"},
        {"", cornerOfB, kModeSelectSurface, "(a g(b+ c)+ p)+"}, {"g", cornerOfB, kModeToggleGroup, "(a g(b c) p)"},
        {"g", cornerOfB, kModeToggleObject, "(a g(b c*)+ p)+"}, {"", frameOfP, kModeToggleSurface, "(a g(b c) p*)+"},
        {"p", artOfP, kModeToggleSurface, "(a g(b c) p)"},      {"", insideP, kModeSelectGroup, "(a g(b c) p)"},
    };
    for (const auto& c : cases) {
        const auto scene = RowOfObjects();
        SelectNamed(*scene, c.before);
        CameraMapping view = FrontView(nullptr);
        Rect2D rect = c.rect;
        // The rectangles are written in scene coordinates, while the view has the origin of the
        // scene in its middle.
        rect.Offset({kFrontViewMiddle, kFrontViewMiddle});
        scene->SelectInRect(view, rect, c.mode);
        EXPECT_EQ(DescribeScene(*scene), c.after) << "mode " << c.mode;
        // The view is the caller's, so the search must leave its model matrix at identity.
        EXPECT_EQ(view.camera.GetModelMatrix(), Matrix4());
    }
}

TEST(ObjectSelection, ASavedSelectionComesBackDownToTheSurface)
{
    const auto scene = RowOfObjects();
    SelectNamed(*scene, "a p");
    Click(SurfaceOf(*scene, "c", 4), kModeToggleSurface);
    Selection saved;
    // A save that runs out of memory must leave no entries behind, or a later use would apply half
    // a selection.
    for (int successes = 0;; successes++) {
        const AllocationFault fault(successes);
        if (scene->SaveSelection(saved) == 0)
            break;
        ASSERT_TRUE(saved.entries.IsEmpty());
    }
    // Selecting everything first shows that applying the saved selection also deselects what was
    // not in it.
    scene->SelectAllAndRedraw(nullptr);
    scene->ApplySelectionAndRedraw(nullptr, saved);
    EXPECT_EQ(DescribeScene(*scene), "(a* g(b c+)+ p*)+");

    PtrList<Object3D> objects;
    PtrList<Surface3D> surfaces;
    scene->CollectSelectedSurfaces(objects, surfaces);
    // Six surfaces of a and one of c; the placed artwork p has none. The two lists run in
    // parallel, so objects[6] is the owner of surfaces[6].
    ASSERT_EQ(surfaces.Count(), 7);
    EXPECT_EQ(surfaces[6], &SurfaceOf(*scene, "c", 4));
    EXPECT_STREQ(objects[6]->GetName(), "c");
}

TEST(ObjectSelection, WhatHasAFlagCanBeRecordedAndSelectedLater)
{
    const auto scene = RowOfObjects();
    FlagNamed(*scene, "c p", kObjectLocked);
    Selection locked;
    ASSERT_EQ(scene->AddSelectionEntry(locked, kObjectLocked, false), 0);
    // Nothing was selected when the entry was recorded, so the marks on c and p come from their
    // flag alone. Their locks stay.
    scene->ApplySelectionEntry(locked);
    EXPECT_EQ(DescribeScene(*scene), "(a g(b c*L)+ p*L)+");
}

TEST(ObjectSelection, ASingleLeafIsFoundOnlyWhenNothingElseIsSelected)
{
    const struct {
        const char* selected;
        int type;
        const char* found;
    } cases[] = {
        {"b", 0, "b"},       {"b", kTypeGObject, "b"}, {"b", kTypeArtGObject, nullptr},   {"", 0, nullptr},
        {"a b", 0, nullptr}, {"b c p", 0, nullptr},    {"b p", kTypeArtGObject, nullptr},
    };
    // Type 0 accepts a leaf of any type. With b and p selected, asking for artwork still finds
    // nothing, though p is the only artwork: the type does not narrow down a selection of several
    // leaves.
    for (const auto& c : cases) {
        const auto scene = RowOfObjects();
        SelectNamed(*scene, c.selected);
        const Object3D* const found = scene->FindSelectedLeaf(c.type);
        EXPECT_STREQ(found ? found->GetName() : nullptr, c.found) << c.selected;
    }
    const auto scene = RowOfObjects();
    // An extension makes the group count as one leaf, so g is found although both its cubes are
    // selected.
    scene->FindByName("g")->extension.reset(new ParamExtension(kGeneratorBox));
    SelectNamed(*scene, "g");
    EXPECT_EQ(scene->FindSelectedLeaf(0), scene->FindByName("g"));
}

TEST(ObjectSelection, SteppingGoesRoundTheSurfacesOfTheFirstSolid)
{
    const auto scene = RowOfObjects();
    SelectNamed(*scene, "g p");
    // From a fully selected solid the first step lands on surface 0. Going back from there wraps
    // to 5, the last of a cube, and going forward from 5 wraps to 0.
    for (const auto& [backward, index] : {std::pair(true, 0), {true, 5}, {false, 0}, {false, 1}}) {
        scene->SelectNextSurfaceAndRedraw(nullptr, backward);
        PtrList<Object3D> objects;
        PtrList<Surface3D> surfaces;
        scene->CollectSelectedSurfaces(objects, surfaces);
        ASSERT_EQ(surfaces.Count(), 1);
        EXPECT_EQ(surfaces[0], &SurfaceOf(*scene, "b", index));
    }
    EXPECT_EQ(DescribeScene(*scene), "(a g(b+ c)+ p)+");
}

TEST(ObjectSelection, CopiesOfAPartlySelectedGroupComeOneByOne)
{
    const auto scene = RowOfObjects();
    SelectNamed(*scene, "a p");
    FlagNamed(*scene, "a", kObjectLocked);
    Click(SurfaceOf(*scene, "c", 0), kModeToggleSurface);
    GGroup copies;
    ASSERT_EQ(scene->CopySelectedInto(copies, true), 0);
    // The locked a is left out. As g is not selected as a whole, c is copied without a group
    // around it and keeps its partial selection.
    EXPECT_EQ(DescribeScene(copies), "(c+ p*)");
}

TEST(ObjectSelection, PostedCommandsLeaveTheObjectSelectedAlone)
{
    const auto scene = RowOfObjects();
    SelectNamed(*scene, "a b");
    // The callback receives ownership of the command, so it runs it and then deletes it.
    scene->PostSelectCommands([](Command* command) { std::unique_ptr<Command>(command)->Do(); },
                              scene->FindByName("c"));
    EXPECT_EQ(DescribeScene(*scene), "(a g(b c*)+ p)+");
}

} // namespace
