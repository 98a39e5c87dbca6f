/*
 * Checks a mesh as a grid of linked patches and as something drawn and picked by its wires. The
 * tests start from flat sheets whose points are 30 times their parameters, so expected positions
 * and counts follow from simple arithmetic. Copies and reversed meshes go through one shared check
 * of slots and links. The drawing tests compare what the view has recorded since it was last
 * emptied.
 */
#include "App/Scene/Mesh/PatMesh.h"

#include "App/Scene/ScenePreferences.h"
#include "App/Scene/Solids/SolidAssembly.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Scene/Paths/FrontView.h"

#include <gtest/gtest.h>

#include <set>

namespace {

// Each patch is a square of 30 in the plane z = 0.
std::unique_ptr<PatMesh> NewSheet(int32_t columns, int32_t rows, bool closedInU = false)
{
    auto mesh = std::make_unique<PatMesh>();
    // Closing in u concerns only the links here. The points stay flat, so in a sheet of three
    // columns the last one still ends at x = 90, far from the first.
    mesh->CreatePatches(columns, rows, closedInU, false, 0);
    for (BezierPatch* patch : mesh->Patches())
        SetControlPoints(*patch, [&](int a, int b) {
            return Vector3(30 * patch->paramOrigin.x + 10.0f * a, 30 * patch->paramOrigin.y + 10.0f * b, 0);
        });
    return mesh;
}

void ExpectSoundGrid(const PatMesh& mesh)
{
    for (int32_t i = 0; i < mesh.patchCount; i++) {
        const BezierPatch* const patch = mesh.PatchSlot(i);
        EXPECT_EQ(patch->id, i);
        EXPECT_EQ(mesh.PatchSlotAtParam(patch->paramOrigin), patch);
        // The remainder leads from the last column back to the first, so this check fits only
        // meshes closed in u: with three columns, slot 5 is followed by slot 3.
        EXPECT_EQ(patch->neighbours[kEdgeU1], mesh.PatchSlotClamped((i + 1) % mesh.columns, i / mesh.columns));
        for (PatchEdge edge : kPatchEdges)
            EXPECT_TRUE(!patch->neighbours[edge] || patch->neighbours[edge]->neighbours[OppositeEdge(edge)] == patch);
    }
}

TEST(PatMesh, GoesOnBeyondItsGrid)
{
    const std::unique_ptr<PatMesh> mesh = NewSheet(4, 2);
    // Slots are clamped but points are not. Column -3 becomes 0 and row 7 becomes 1, which is slot
    // 4, while u = 4.5 runs on past the edge at 120 to x = 135.
    EXPECT_EQ(mesh->PatchSlotClamped(-3, 7)->id, 4);
    EXPECT_EQ(mesh->PatchSlotAtParam({2.7f, -0.5f})->id, 2);
    EXPECT_EQ(mesh->PointAt(4.5, 1.5), Vector3(135, 45, 0));
    EXPECT_EQ(mesh->GetBounds(), BBox3D({0, 0, 0}, {120, 60, 0}));
}

TEST(PatMesh, SlotsThatNobodyHasFilledAreNull)
{
    PatMesh mesh;
    mesh.FirstPatch();
    EXPECT_TRUE(mesh.IsDone());
    EXPECT_TRUE(mesh.GetBounds().IsPoint());
    ASSERT_EQ(mesh.SetGridSize(3, 2), 0);
    int visited = 0;
    for (mesh.FirstPatch(); !mesh.IsDone(); mesh.NextPatch(), visited++)
        EXPECT_EQ(mesh.CurrentPatch(), nullptr);
    EXPECT_EQ(visited, 6);
    // The product is 2 to the power of 32, which would be 0 in 32 bits. Such a size must be
    // refused, and the six slots from before no longer count.
    EXPECT_EQ(mesh.SetGridSize(1 << 16, 1 << 16), 1);
    EXPECT_EQ(mesh.patchCount, 0);
}

TEST(PatMesh, ACopyIsLinkedToItsOwnPatchesOrIsNotMade)
{
    const std::unique_ptr<PatMesh> mesh = NewSheet(3, 2, true);
    // One more allocation succeeds in each turn, so the copying is broken off at a later point
    // every time and must give null, until a turn in which the fault never strikes.
    for (int successes = 0;; successes++) {
        const AllocationFault fault(successes);
        const std::unique_ptr<PatMesh> copy(mesh->CloneGeometry());
        ASSERT_EQ(!copy, fault.Struck());
        if (copy) {
            ExpectSoundGrid(*copy);
            EXPECT_EQ(copy->GetMapExtent(), Point2D(3, 2));
            break;
        }
    }
}

TEST(PatMesh, ReversedItIsTheSameSurfaceFacingTheOtherWay)
{
    const std::unique_ptr<PatMesh> mesh = NewSheet(3, 2, true), reversed(mesh->CloneGeometry());
    reversed->ReverseOrientation();
    ExpectSoundGrid(*reversed);
    // Three columns span 0 to 3, so u = 0.5 becomes 2.5. Because the sheet is flat, the normals of
    // the two slots 0 can be compared although these now lie at opposite ends.
    EXPECT_EQ(reversed->PointAt(0.5, 1), mesh->PointAt(2.5, 1));
    EXPECT_EQ(reversed->PatchSlot(0)->NormalAt(0, 0), -mesh->PatchSlot(0)->NormalAt(0, 0));
    EXPECT_TRUE(mesh->IsSameSurface(*reversed));
    reversed->PatchSlot(5)->ControlPoint(3, 2).z = 1;
    EXPECT_FALSE(mesh->IsSameSurface(*reversed));
}

TEST(PatMesh, ItsWireframeHasEveryCurveOnce)
{
    struct : ScenePreferences {
        bool WantsInnerPatchLines() const override { return true; }
    } innerLines;
    FrontView view;
    const std::unique_ptr<PatMesh> mesh = NewSheet(3, 2);
    const auto countCurves = [&] {
        mesh->DrawInView(view.mapping, 0);
        const std::vector<std::string> drawn = view.TakeDrawn();
        EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), drawn.size());
        return drawn.size();
    };
    // Two rows of 4 edges and three lines of 3 make 17. Drawing four sides for each of the six
    // patches would give 24, with 7 shared edges twice.
    EXPECT_EQ(countCurves(), 17u);
    // The global pointer refers to a local object from here on, so it must be put back before the
    // test returns. The later counts also rely on that to lose the inner lines again.
    ScenePreferences* const before = std::exchange(scenePreferences, &innerLines);
    mesh->PatchSlot(0)->flags |= kPatchStraightV;
    EXPECT_EQ(countCurves(), 17u + 22);
    scenePreferences = before;
    mesh->TranslatePoints({0, 0, -450});
    EXPECT_EQ(countCurves(), 17u);
    view.mapping.camera.SetPerspective(true);
    EXPECT_EQ(countCurves(), 0u) << "it is too near to be seen through a lens";
}

TEST(PatMesh, IsHitAndSelectedByItsWireframe)
{
    for (bool perspective : {false, true}) {
        FrontView view(perspective);
        const std::unique_ptr<PatMesh> mesh = NewSheet(3, 2);
        // The first point is halfway along the edge at x = 60, the second in the middle of a
        // patch, 15 from its nearest edges.
        const Vector3 onWire(60, 45, 0), between(45, 45, 0);
        BaseObject* hit;
        Vector3 hitPoint;
        EXPECT_FALSE(mesh->HitTest(view.mapping, view.Sees(between), &hit, hitPoint));
        EXPECT_FALSE(mesh->SelectInRect(view.mapping, view.Around(between), kModeSelectSurface));
        EXPECT_TRUE(mesh->HitTest(view.mapping, view.Sees(onWire), &hit, hitPoint));
        EXPECT_EQ(hit, mesh.get());
        EXPECT_LT((view.mapping.camera.ScreenToWorld(hitPoint) - onWire).Length(), 4);
        // The same toggle first selects and then clears. 12 is also the number of patch corners, 4
        // by 3.
        for (bool selected : {true, false}) {
            EXPECT_TRUE(mesh->SelectInRect(view.mapping, view.Around(onWire), kModeToggleSurface));
            mesh->DrawSelection(view.mapping);
            const std::vector<std::string> marks = view.TakeDrawn();
            EXPECT_EQ(std::set(marks.begin(), marks.end()).size(), selected ? 12u : 0u);
        }
    }
}

} // namespace
