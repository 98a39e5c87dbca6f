/*
 * Checks the number of units that CountMappedArt foretells for one single-sided mesh with three
 * squares of mapped art and a paint of ten blends, as the render flags and one preference vary.
 */
#include "App/Render/RenderFlags.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Render/Studio.h"

#include <gtest/gtest.h>

namespace {

TEST(MeshProgress, GrowsWithTheBandsTheSidesAndTheArt)
{
    Studio studio;
    PaintAttributeTable table;
    PatMesh mesh;
    mesh.attrIndex = table.AddForColor(ColorValue::Gray(0));
    table.Edit(mesh.attrIndex).SetBlends(10);
    mesh.flags = kSurfaceSingleSided;
    for (float x : {0, 1, 2})
        mesh.AddArtB(NewSquare(x, 0), 0);
    ShadeContext shading;
    shading.SetAttrList(&table, false);

    // Leaving out kRenderCullBack raises the count from 27 to 42, and batches raise these two to
    // 54 and 66.
    const struct {
        uint32_t flags;
        bool inBatches;
        int32_t units;
    } cases[] = {
        {0, false, 4},
        {kRenderShade | kRenderCullBack, false, 27},
        {kRenderShade, false, 42},
        {kRenderShade | kRenderCullBack, true, 54},
        {kRenderShade, true, 66},
    };
    for (const auto& c : cases) {
        // The preferences are shared by all studios, so each case sets its own value before it
        // counts.
        Studio::preferences.prefKeepCurvesRaw = c.inBatches;
        EXPECT_EQ(mesh.CountMappedArt(studio.camera, c.flags, shading), c.units);
    }
}

} // namespace
