/*
 * Traces rays against polygons, spheres, meshes and containers and compares the hits with known
 * distances, with the facets that traversal hands over, or with a search through the children one
 * by one. RayStage puts the eye at the origin, Placed adds a primitive under the current
 * transform, and Ahead shoots along z from z = -100, so its distances are 100 more than the z that
 * was met. The grid tests check how cells are sized and nested, and that going through them loses
 * no hit.
 */
#include "PlugIns/Raster/Library/Rays/Grid.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>
#include <random>

namespace {

// The scene's space is the camera's.
struct RayStage : Stage {
    RayStage() : Stage(2, 2)
    {
        camera.eye = {};
        Open("flags=16");
    }

    Ref Placed(const Ref& primitive)
    {
        Add(primitive);
        return primitive;
    }

    NiHit Ahead(NiPrimitive& target, float x, float y, uint32_t flags = RAY_NEAREST | RAY_REFLECTED)
    {
        return Trace(target, {{x, y, -100}, {0, 0, 1}}, flags);
    }
};

TEST(RasterRays, MeetAPolygon)
{
    RayStage stage;
    const Stage::Ref square = stage.Placed(stage.Rectangle(0, 0, 4, 4, 10));
    const struct {
        const char* what;
        NiRay ray;
        // The fan's first triangle has index 2 and its second 3; the diagonal they share goes to
        // the first.
        int fanIndex; // 0: no hit
    } cases[] = {
        {"the second triangle", {{3, 1, 0}, {0, 0, 1}}, 3},
        {"the diagonal", {{2, 2, 0}, {0, 0, 1}}, 2},
        {"from behind", {{1, 3, 20}, {0, 0, -1}}, 2},
        {"beside", {{5, 1, 0}, {0, 0, 1}}, 0},
        {"along it", {{-1, 1, 9.9999f}, {1, 0, 0.0002f}}, 0},
        {"too short", {.origin = {1, 1, 0}, .direction = {0, 0, 1}, .maxDistance = 9}, 0},
        {"leaving it", {.origin = {1, 1, 0}, .direction = {0, 0, 1}, .source = square}, 0},
        {"from its plane", {{1, 1, 10}, {0, 0, 1}}, 0},
    };
    for (const auto& c : cases) {
        const NiHit hit = stage.Trace(*square, c.ray);
        EXPECT_EQ(hit ? hit->fanIndex : 0, c.fanIndex) << c.what;
        EXPECT_TRUE(!hit || hit->t == 10) << c.what;
    }
    square->DataAs<NiPolyData>().flags = POLY_NEVER_HIT;
    EXPECT_FALSE(stage.Ahead(*square, 1, 1));
}

TEST(RasterRays, MeetASphere)
{
    RayStage stage;
    const Stage::Ref ball = stage.Placed(stage.Sphere({0, 0, 10}, 2));
    const struct {
        const char* what;
        NiRay ray;
        // From 7.9 inward, the near side 0.1 ahead is the surface just left and is passed over, so
        // the far side counts: 12 - 7.9 = 4.1. From 8.1 outward, the only crossing is the one
        // being left.
        float t; // 0: no hit
    } cases[] = {
        {"from outside", {{0, 0, 0}, {0, 0, 1}}, 8},
        {"from inside", {{0, 0, 11}, {0, 0, 1}}, 1},
        {"behind the origin", {{0, 0, 13}, {0, 0, 1}}, 0},
        {"beside", {{2.1f, 0, 0}, {0, 0, 1}}, 0},
        {"beyond the ray's end", {.origin = {}, .direction = {0, 0, 1}, .maxDistance = 7}, 0},
        {"leaving inward", {.origin = {0, 0, 7.9f}, .direction = {0, 0, 1}, .source = ball}, 4.1f},
        {"leaving outward", {.origin = {0, 0, 8.1f}, .direction = {0, 0, -1}, .source = ball}, 0},
    };
    for (const auto& c : cases)
        EXPECT_NEAR(stage.Trace(*ball, c.ray).value_or(NiHitRecord()).t, c.t, 1e-5) << c.what;
}

// What a ray finds on the true shape is what the scan shows on its facets.
TEST(RasterRays, FindTheValuesThatTheFacetsHave)
{
    for (bool ofSphere : {true, false}) {
        RayStage stage;
        const Stage::Ref whole = stage.Placed(ofSphere ? stage.Sphere({0, 0, 0}, 5, 0, 6) : stage.Mesh(-5, -5, 10, 3));
        NiPrimEnsureActive(*stage.renderer, *whole);
        // This reference holds the surface across the reset so that it can be put back, and the
        // second activation then works with the variableMask set here.
        NiRef<NiProcInstance> surface = whole->surface;
        NiPrimReset(*whole);
        whole->surface = surface;
        whole->variableMask = NEED_NORMAL | NEED_UV | (ofSphere ? NEED_OBJECT_POINT : 0);
        NiPrimEnsureActive(*stage.renderer, *whole);
        static std::vector<Stage::Ref> facets;
        stage.renderer->addPrimitive = [](NiRenderer&, NiPrimitive& facet, const NiBox*) {
            facets.push_back(&facet);
            return NI_OK;
        };
        whole->primClass->Traverse(*stage.renderer, *whole);

        for (const Stage::Ref& facet : std::exchange(facets, {})) {
            const NiVertexArray vertices = facet->DataAs<NiPolyData>().Vertices();
            // The average over the facet's vertices: position at 0, normal at 3, u and v at 6, and
            // for a sphere the object point at 8.
            std::vector<float> mean(vertices.size);
            for (size_t i = 0; i < vertices.count * vertices.size; ++i)
                mean[i % vertices.size] += vertices.values[i] / vertices.count;
            const NiVector normal = NiVecUnit(NiVectorAt(&mean[3]));
            // Starts 3 outside the facet's middle and looks straight back along the normal, so
            // NdotV must come out near 1.
            const NiRay ray = {NiVectorAt(mean.data()) + normal * 3, -normal};
            const NiHit hit = stage.Trace(*whole, ray);
            ASSERT_TRUE(hit);
            NiRayContext context;
            ASSERT_EQ(NiFillContextFromHit(*hit, ray, context), NI_OK);
            EXPECT_NEAR(context.NdotV[0], 1, 1e-4);
            EXPECT_NEAR(context.uv[0].u, mean[6], 0.01);
            EXPECT_NEAR(context.uv[0].v, mean[7], 0.01);
            EXPECT_FALSE(context.inside[0]);
            EXPECT_TRUE(!ofSphere || NiVecLength(context.Pobj[0] - NiVectorAt(&mean[8])) < 0.05f);
        }
    }
}

TEST(RasterRays, ScaleTheirToleranceByKindAndSource)
{
    RayStage stage;
    stage.Open("flags=16 rayTraceInterReflectScale=2 rayTraceInterRefractScale=3 rayTraceInterShadowScale=4 "
               "rayTraceIntraReflectScale=5 rayTraceIntraRefractScale=6 rayTraceIntraShadowScale=7");
    NiPrimitive target, other;
    other.objectId = 1;
    // A ray from `other` uses the Inter scales and one from the target itself the Intra scales.
    // Without a source the inter-reflection scale applies even to a shadow ray, and reflection
    // wins over shadow where both flags are set. RAY_NEAREST alone names no kind, so the tolerance
    // stays at 1.
    const struct {
        NiPrimitive* source;
        uint32_t flags;
        float factor;
    } cases[] = {{nullptr, RAY_SHADOW, 2},    {&other, RAY_REFLECTED | RAY_SHADOW, 2},
                 {&other, RAY_REFRACTED, 3},  {&other, RAY_SHADOW, 4},
                 {&target, RAY_REFLECTED, 5}, {&target, RAY_REFRACTED, 6},
                 {&target, RAY_SHADOW, 7},    {&target, RAY_NEAREST, 1}};
    for (const auto& c : cases) {
        float tolerance = 1;
        EXPECT_EQ(NiRayToleranceScale(*stage.renderer, target, {.source = c.source}, tolerance, c.flags),
                  c.flags == RAY_NEAREST ? UNKNOWN_RAY_TYPE : NI_OK);
        EXPECT_EQ(tolerance, c.factor);
    }
}

TEST(RasterRays, ExpandWhatTheViewDoesNotShowOnlyWhenTheyComeNear)
{
    RayStage stage;
    int supplied = 0;
    // This box lies outside the view, so rendering does not call the supplier. The ray at x = 0
    // misses the box too; the one at -55 has the supplier called, and the one at -51 finds what
    // was added then.
    const NiBox farLeft = {{-60, -1, 20}, {-50, 1, 20}};
    stage.renderer->PushState();
    stage.Defer([&] { return ++supplied, stage.Add(stage.Rectangle(-60, -1, -50, 1, 20)); }, &farLeft);
    ASSERT_EQ(stage.Render(), NI_OK);
    NiPrimitive& root = *stage.renderer->environment.sceneRoot;
    EXPECT_FALSE(stage.Ahead(root, 0, 0));
    EXPECT_EQ(supplied, 0);
    EXPECT_TRUE(stage.Ahead(root, -55, 0));
    EXPECT_TRUE(stage.Ahead(root, -51, 0));
    EXPECT_EQ(supplied, 1);
}

TEST(RasterRays, PassWhatCastsNoShadowAndWhatCannotBeActivated)
{
    for (NiPrimClassId classId : {CLASS_BOX_NODE, CLASS_GRID}) {
        RayStage stage;
        const Stage::Ref ghost = stage.Rectangle(0, 0, 4, 4, 10);
        ghost->flags |= PRIM_CASTS_NO_SHADOW;
        // The middle child has its points on one line and cannot be activated, which is reported
        // once although two rays are traced. The first ray meets the ghost at 100 + 10; the shadow
        // ray passes it and goes on to 100 + 30.
        const Stage::Ref all = stage.Placed(stage.Container(
            classId, {ghost, stage.Polygon({{0, 0, 0}, {1, 1, 0}, {2, 2, 0}}), stage.Rectangle(0, 0, 4, 4, 30)}));
        EXPECT_EQ(stage.Ahead(*all, 1, 1)->t, 110);
        EXPECT_EQ(stage.Ahead(*all, 1, 1, RAY_NEAREST | RAY_SHADOW)->t, 130);
        EXPECT_EQ(Stage::reported, std::vector{DEGENERATE_GEOMETRY | RENDER_ERROR});
    }
}

TEST(RasterGrid, HasAboutACellForEachRecord)
{
    const struct {
        size_t records;
        NiVector size;
        std::array<int, 3> resolution;
        bool nests;
    } cases[] = {{1, {5, 5, 5}, {2, 2, 2}, false},
                 {1, {5, 5, 0.02f}, {2, 2, 1}, false},
                 {200, {5, 5, 5}, {6, 6, 6}, false},
                 {201, {5, 5, 5}, {6, 6, 6}, true},
                 {1000, {5, 5, 5}, {11, 11, 11}, true}};
    for (const auto& c : cases) {
        // The records all lie in the first cell, so 200 of them stay a plain list there and 201
        // get a grid of their own. A cube has one more cell per side than the whole part of the
        // cube root: 200 gives 5 + 1 = 6 and 1000 gives 10 + 1 = 11. The flat box gets a single
        // layer.
        const std::vector<NiGridRecord> inTheCorner(c.records, {{{}, c.size * 0.01f}, 0, 0});
        NiGridCells cells;
        ASSERT_TRUE(cells.Build(inTheCorner, {{}, c.size}));
        EXPECT_EQ(cells.Resolution(), c.resolution);
        EXPECT_EQ(bool(cells.Cells()[0].nested), c.nests);
    }
}

TEST(RasterGrid, AnswersOnlyRaysThatLeadSomewhere)
{
    RayStage stage;
    const Stage::Ref grid = stage.Placed(stage.Container(CLASS_GRID, {stage.Mesh(0, 0, 4, 2)}));
    EXPECT_FALSE(stage.Trace(*grid, {{1, 1, 0}, {}}));
    EXPECT_FALSE(stage.Trace(*grid, {{1, 1, 0}, {NAN, NAN, NAN}}));
    EXPECT_FALSE(stage.Ahead(*stage.Placed(stage.Container(CLASS_GRID, {})), 0, 0));
    EXPECT_TRUE(Stage::reported.empty());
    // Without RAY_NEAREST a grid gives no answer and reports that it cannot.
    EXPECT_FALSE(stage.Ahead(*grid, 1, 1, RAY_REFLECTED));
    EXPECT_EQ(Stage::reported, std::vector{NOT_SUPPORTED});
}

// With a crowd in one place, which gets cells of its own, and under a transform that is not rigid.
TEST(RasterGrid, FindsWhatTestingEverythingFinds)
{
    RayStage stage;
    // Makes a quarter turn round z, doubles the size and moves the origin to (5, 6, 7), which is
    // what the rays below are aimed around.
    stage.renderer->SetTransform({{{0, 2, 0, 0}, {-2, 0, 0, 0}, {0, 0, 2, 0}, {5, 6, 7, 1}}});
    std::minstd_rand random(5);
    const auto within = [&](float reach) {
        std::uniform_real_distribution<float> each(-reach, reach);
        return NiVector{each(random), each(random), each(random)};
    };
    std::vector<Stage::Ref> children = {stage.Mesh(-40, -40, 30, 5), stage.Sphere({20, 20, 20}, 9)};
    for (int i = 0; i < 900; ++i) {
        // Two in three, 600 in all, are small and within 2 of the origin; the other 300 are 8 in
        // size and spread over 50.
        const float size = i % 3 ? 0.4f : 8;
        const NiVector at = within(i % 3 ? 2 : 50);
        children.push_back(i % 2 ? stage.Polygon({at, at + within(size), at + within(size)})
                                 : stage.Rectangle(at.x, at.y, at.x + size, at.y + size, at.z));
    }
    const Stage::Ref grid = stage.Placed(stage.Container(CLASS_GRID, children));

    int hits = 0;
    for (int i = 0; i < 1500; ++i) {
        NiRay ray = {within(150), {}};
        ray.direction = NiVecUnit(NiVector{5, 6, 7} + within(i % 2 ? 4 : 90) - ray.origin);
        // Every fifth ray runs along one axis, so two parts of its direction are exactly 0, and a
        // division by them would not give a finite distance.
        if (i % 5 == 0)
            (ray.direction = {})[i % 3] = ray.origin[i % 3] > 0 ? -1 : 1;
        const NiHit found = stage.Trace(*grid, ray);
        NiHit nearest;
        for (const Stage::Ref& child : children)
            if (const NiHit hit = stage.Trace(*child, ray); hit && (!nearest || hit->t < nearest->t))
                nearest = hit;
        ASSERT_EQ(found ? found->primitive : nullptr, nearest ? nearest->primitive : nullptr) << i;
        hits += bool(found);
    }
    // Keeps the comparison from passing with hardly any hits; the check after it makes sure that
    // the crowd did produce a nested cell.
    EXPECT_GT(hits, 600);
    EXPECT_TRUE(
        std::ranges::any_of(grid->DataAs<NiGrid>().cells.Cells(), [](auto& cell) { return bool(cell.nested); }));
}

} // namespace
