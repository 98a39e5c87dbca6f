/*
 * Puts primitives through their life in the renderer: creation by class, activation, traversal
 * into parts, drawing, and return to the application. A Stage supplies the context, the renderer
 * and the shapes; after Render, Sketch gives the picture as rows of letters, highest y first, and
 * the static `reported` holds the errors that came up. The later tests look at the tree of states,
 * which carries transforms and bounds, and at how callbacks fill it from the application's own
 * tree.
 */
#include "PlugIns/Raster/Library/Geometry/Containers.h"
#include "PlugIns/Raster/Library/Geometry/OldInterface.h"
#include "PlugIns/Raster/Library/Geometry/StateObjects.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>

namespace {

using Rows = std::vector<std::string>;

NiMatrix Shift(float x, float y = 0)
{
    return NiMatTranslate({}, {x, y, 0});
}

// What Traverse hands over.
std::vector<Stage::Ref> PartsOf(Stage& stage, NiPrimitive& whole)
{
    // Static because the callback below captures nothing. Moving it out on return leaves it empty
    // for the next call.
    static std::vector<Stage::Ref> parts;
    stage.Add(&whole);
    EXPECT_EQ(NiPrimEnsureActive(*stage.renderer, whole), NI_OK);
    stage.renderer->addPrimitive = [](NiRenderer&, NiPrimitive& part, const NiBox*) {
        parts.push_back(&part);
        return NI_OK;
    };
    EXPECT_EQ(whole.primClass->Traverse(*stage.renderer, whole), NI_OK);
    return std::move(parts);
}

TEST(RasterPrimitive, FindsOnlyClassesThatExist)
{
    Stage stage(1, 1);
    NiContext& context = *stage.context;
    context.userPrimClasses = NiNew<NiPrimClass>(NiPrimClass{.id = 10});
    context.userPrimClassCount = 2;
    NiPrimitive* primitive;
    void* data;
    for (int32_t id : {-1, 9, 11}) {
        EXPECT_EQ(NfPrimitiveNew(context, primitive, nullptr, id), PRIM_UNKNOWN_TYPE);
        EXPECT_EQ(NfPrimitiveNewData(context, id, data), PRIM_UNKNOWN_TYPE);
        EXPECT_EQ(NfPrimitiveFreeData(context, id, nullptr), PRIM_UNKNOWN_TYPE);
    }
    ASSERT_EQ(NfPrimitiveNew(context, primitive, nullptr, 10), NI_OK);
    EXPECT_EQ(primitive->primClass, context.userPrimClasses);
    NiPrimitiveRelease(*primitive);
}

TEST(RasterPrimitive, IsActivatedOnceAndWithoutRepeatedVertices)
{
    Stage stage(1, 1);
    stage.Open();
    // Five points, of which the repeated (0, 1, 0) and the closing (0, 0, 0) are dropped, leaving
    // 3.
    const Stage::Ref polygon = stage.Polygon({{0, 0, 0}, {0, 1, 0}, {0, 1, 0}, {1, 1, 0}, {0, 0, 0}});
    stage.Add(polygon);
    const auto activate = [&] { return NiPrimActivate(*stage.renderer, *polygon, NiPrimMatrices(*polygon)); };
    ASSERT_EQ(activate(), NI_OK);
    EXPECT_EQ(polygon->WorldAs<NiWorldPolygon>()->vertexCount, 3);
    EXPECT_EQ(activate(), PRIM_MULTIPLE_CALLS_TO_ACTIVATE);
    NiPrimDeactivate(*polygon);
    EXPECT_EQ(activate(), NI_OK);
}

TEST(RasterPrimitive, GoesBackToTheApplicationWhichMayUseItAgain)
{
    static std::vector<NiPrimitive*> kept;
    Stage stage(4, 1);
    NiPrimitive* list = NiRetain(stage.Container(CLASS_LIST, {stage.Rectangle(0, 0, 1, 1)}).get());
    // With no references and without PRIM_MADE_BY_LIBRARY the list stands for one of the
    // application's own, which goes to the release callback when the library is done with it.
    list->refCount = 0;
    list->flags &= ~PRIM_MADE_BY_LIBRARY;
    // The same list is drawn at x = 1 and then at x = 3, so a position kept from the first pass
    // would show.
    for (int x : {1, 3}) {
        kept.clear();
        stage.Open();
        NfPrimitiveSetCallbacks(*stage.renderer, nullptr, [](NiPrimitive& primitive) {
            kept.push_back(&primitive);
            return NI_OK;
        });
        stage.renderer->SetTransform(Shift(x));
        stage.Defer([&] { return stage.renderer->AddPrimitive(*list, nullptr); });
        stage.Render();
        EXPECT_EQ(stage.Sketch()[0].find('R'), size_t(x));
        EXPECT_EQ(kept, std::vector{list});
    }
    NiPrimitiveRelease(*list);
}

TEST(RasterPrimitive, AListHandsOverItsChildrenLastFirstAndKnowsTheirBound)
{
    Stage stage(1, 1);
    stage.Open();
    const std::vector children = {stage.Rectangle(0, 0, 1, 1), stage.Rectangle(2, 2, 3, 3, 5)};
    const Stage::Ref list = stage.Container(CLASS_LIST, children), third = stage.Rectangle(50, 50, 60, 60);
    // AddChild is given this box for the third child, and the bound uses it in place of the true
    // 50 to 60. Joined with the squares at 0 to 1 and at 2 to 3 (z = 5), it runs from (-1, 0, 0)
    // to (3, 3, 5).
    const NiBox stated = {{-1, 0, 0}, {0, 1, 1}};
    list->primClass->AddChild(*list, *third, &stated);
    NiBound bound;
    EXPECT_EQ(list->primClass->GetBounds(*list, NiBoundKind::Box, bound), NI_OK);
    EXPECT_EQ(bound.box, (NiBox{{-1, 0, 0}, {3, 3, 5}}));
    EXPECT_EQ(PartsOf(stage, *list), (std::vector{third, children[1], children[0]}));
}

TEST(RasterPrimitive, ASphereIsCutIntoCapsAndBandsThatFaceOutward)
{
    // Mirroring x alone turns the winding round, so the parts need their vertices in the other
    // order for the normals still to point outward.
    for (float mirror : {1, -1}) {
        Stage stage(1, 1);
        stage.Open();
        NiMatrix scale;
        scale[0][0] = 2 * mirror;
        scale[1][1] = scale[2][2] = 2;
        stage.renderer->SetTransform(scale);
        const Stage::Ref sphere = stage.Sphere({}, 5, Stage::Red, 4);
        std::vector<int> counts;
        for (const Stage::Ref& part : PartsOf(stage, *sphere)) {
            const NiVertexArray vertices = part->DataAs<NiPolyData>().Vertices();
            const NiVector outward = vertices.Position(0) - sphere->WorldAs<NiWorldSphere>()->center;
            NiVector normal;
            NiFacetNormal(vertices, normal);
            EXPECT_GT(NiVecDot(normal, outward), 0);
            // Radius 5, scaled by 2.
            EXPECT_NEAR(NiVecLength(outward), 10, 1e-3);
            counts.push_back(int(vertices.count));
        }
        ASSERT_EQ(counts.size(), 32u);
        // The 8 triangles of one cap come first and the 8 of the other last, with the 16
        // quadrilaterals of the bands between them: 8 + 16 + 8 = 32.
        EXPECT_EQ(std::count(counts.begin() + 8, counts.end() - 8, 4), 16);
        EXPECT_EQ(std::ranges::count(counts, 3), 16);
    }
}

TEST(RasterPrimitive, EveryContainerDrawsItsPartsUnderItsState)
{
    // The cases build the same 2 by 2 square at the origin in different ways. Moved by (1, 1) it
    // covers x and y from 1 to 3, so the lowest row of the picture stays empty.
    const std::pair<const char*, NiStatus (*)(Stage&)> cases[] = {
        {"list", [](Stage& s) { return s.Add(s.Container(CLASS_LIST, {s.Rectangle(0, 0, 2, 2)})); }},
        {"grid in a grid",
         [](Stage& s) { return s.Add(s.Container(CLASS_GRID, {s.Container(CLASS_GRID, {s.Mesh(0, 0, 2, 3)})})); }},
        {"marker", [](Stage& s) { return s.Defer([&] { return s.Add(s.Mesh(0, 0, 2, 1)); }); }},
        {"lazy",
         [](Stage& s) {
             const Stage::Ref lazy = s.Container(CLASS_LAZY, {});
             auto& data = lazy->DataAs<NiLazyData>();
             data.box = {{0, 0, 0}, {2, 2, 0}};
             data.data = &s;
             data.callback = [](NiRenderer&, void* stage, NiStateMatrices matrices) {
                 // The matrices belong to the place where the lazy primitive was added: the origin
                 // goes to (1, 1), and the rectangle made here covers 1 to 3. It is placed
                 // already, and moving it once more would give 2 to 4.
                 const NiVector at = NiXformPoint(matrices.transform, {});
                 Stage& own = *static_cast<Stage*>(stage);
                 return own.Add(own.Rectangle(at.x, at.y, at.x + 2, at.y + 2, at.z));
             };
             return s.AddBounded(lazy);
         }},
        {"polygon list",
         [](Stage& s) {
             const NiRef<NiPolyList> list = NiObjectNew<NiPolyList>();
             list->options = POLY_LIST_INDEXED;
             list->floatsPerVertex = 3;
             bool room = list->polygons.Append({3, Stage::Red, 0, 0}) && list->polygons.Append({3, Stage::Red, 3, 0});
             for (float value : {0, 0, 0, 0, 2, 0, 2, 2, 0, 2, 0, 0})
                 room &= list->vertices.Append(value);
             // Two triangles over four corners share the diagonal from 0 to 2. The second one's
             // indices start at 3, as its polygon entry says.
             for (uint32_t index : {0, 1, 2, 0, 2, 3})
                 room &= list->indices.Append(index);
             return room ? s.renderer->AddObjectRef(*list, nullptr) : NO_MEMORY;
         }},
    };
    for (const auto& [what, add] : cases) {
        for (const char* options : {"", "flags=16"}) {
            Stage stage(4, 3);
            stage.Open(options);
            stage.renderer->PushState();
            stage.renderer->SetTransform(Shift(1, 1));
            ASSERT_EQ(add(stage), NI_OK) << what;
            ASSERT_EQ(stage.Render(), NI_OK) << what;
            EXPECT_EQ(stage.Sketch(), (Rows{".RR.", ".RR.", "...."})) << what;
            EXPECT_TRUE(Stage::reported.empty()) << what;
        }
    }
}

TEST(RasterPrimitive, AMeshMustHaveNormalsAndItsVertices)
{
    Stage stage(2, 2);
    stage.Open();
    const Stage::Ref bare = stage.Mesh(0, 0, 2, 1), astray = stage.Mesh(0, 0, 2, 1);
    bare->DataAs<NiTriMeshData>().layout = 0;
    // A mesh of one cell has vertices 0 to 3, so 4 points past them.
    astray->DataAs<NiTriMeshData>().triangles[1][2] = 4;
    stage.Add(bare);
    stage.Add(astray);
    stage.Render();
    EXPECT_EQ(Stage::reported,
              (std::vector{SURFACE_NORMALS_REQUIRED | RENDER_ERROR, PRIM_BAD_PRIMITIVE | RENDER_ERROR}));
}

TEST(RasterStates, BoundsHoldTheChildrenWhereverTheyStand)
{
    Stage stage(8, 1);
    stage.Open();
    NiRenderer& renderer = *stage.renderer;
    stage.AddBounded(stage.Rectangle(0, 0, 1, 1));
    renderer.PushState();
    renderer.SetTransform(Shift(2));
    // Transforms set within one state add up: 2 + 3 = 5 puts the square at 5 to 6, which sets the
    // far edge of the root's box. The state left empty must not widen it.
    renderer.SetTransform(Shift(3));
    stage.AddBounded(stage.Rectangle(0, 0, 1, 1));
    renderer.PopState();
    renderer.PushState(); // and leave it empty
    renderer.PopState();
    ASSERT_EQ(NiStateCompleteBounds(*renderer.rootState), NI_OK);
    EXPECT_EQ(renderer.rootState->bound.box, (NiBox{{0, 0, 0}, {6, 1, 0}}));

    renderer.PushState();
    // Added without a bound, so the root's bound can only become infinite.
    stage.Add(stage.Rectangle(7, -1e6f, 1e6f, 1e6f, 0, Stage::Green));
    stage.Render();
    EXPECT_EQ(renderer.rootState->bound.kind, NiBoundKind::Infinite);
    EXPECT_EQ(stage.Sketch(), Rows{"R....R.G"});
}

TEST(RasterStates, LeaveTheTreeOnceTheScanHasPassed)
{
    Stage stage(1, 40);
    stage.Open();
    for (int i = 0; i < 20'000; ++i) {
        stage.renderer->PushState();
        // 7 and 40 share no factor, so the rows come in scattered order and each gets 20000 / 40 =
        // 500 states.
        const float y = i * 7 % 40;
        stage.AddBounded(stage.Rectangle(0, y, 1, y + 1));
        stage.renderer->PopState();
    }
    stage.Render();
    // Starts at -1 so that the root is not counted.
    int left = -1;
    NiStateWalkPre(*stage.renderer->rootState, [&](NiState&) { return ++left, NI_OK; });
    EXPECT_EQ(left, 500) << "those on the bottom row";
}

// The application's own tree: each object is a unit square, moved to the right.
struct Square {
    float x;
    uint16_t attribute;
    std::vector<Square> children = {};
    int vertexCount = 4;
    // Runs on through the vertices and is not set back, so an object can give its polygon only
    // once.
    int nextVertex = 0;
};

Square& SquareOf(void* object)
{
    return *static_cast<Square*>(object);
}

// Fills in the callbacks that let the library walk a tree of Squares. Where a reply is made from a
// number or a condition, 0 means there is something to go on with and 1 that there is none or no
// more. NextChild gives 1 once it has stepped past the last element; NextPolygon gives 0 at
// polygon 0 and 1 after it, so an object has one polygon.
void AnswerForSquares(NiAppCallbacks& app)
{
    app.GetTransform = [](void*, void* object, NiMatrix& m) { return m = Shift(SquareOf(object).x), NiReply::Done; };
    app.HasChildren = [](void*, void* object) { return NiReply(SquareOf(object).children.empty()); };
    app.NextChild = [](void*, void* object, void*& child) {
        std::vector<Square>& children = SquareOf(object).children;
        child = child ? &SquareOf(child) + 1 : children.data();
        return NiReply(child == children.data() + children.size());
    };
    app.geometry.HasGeometry = [](void*, void*) { return NiReply::Done; };
    app.geometry.NextPolygon = [](void*, void* object, intptr_t& polygon, uint32_t&, uint16_t& attribute) {
        attribute = SquareOf(object).attribute;
        return NiReply(polygon++);
    };
    app.geometry.BeginVertices = [](void*, void*, intptr_t, uint16_t&, uint16_t& size) {
        return size = 3, NiReply::Done;
    };
    app.geometry.NextVertex = [](void*, void* object, intptr_t, float* vertex) {
        const int i = SquareOf(object).nextVertex++;
        // For i = 0 to 3 this gives (0, 0), (0, 1), (1, 1) and (1, 0).
        NiStoreVector({float(i / 2), float(i == 1 || i == 2), 0}, vertex);
        return NiReply(i == SquareOf(object).vertexCount);
    };
}

TEST(RasterStates, ComeFromTheApplicationsOwnTree)
{
    Stage stage(6, 1);
    stage.Open();
    AnswerForSquares(stage.renderer->app);
    NfPrimitiveSetCallbacks(
        *stage.renderer, [](void*) { return 0; }, nullptr);
    // Offsets add up along the tree: red at 1, green at 1 + 2 = 3, the blue inside it at 5. The
    // last child, at 2, has only two vertices; it is reported as degenerate and its column stays
    // empty.
    Square root = {1, Stage::Red, {{2, Stage::Green, {{2, Stage::Blue}}}, {1, Stage::Blue, {}, 2}}};
    ASSERT_EQ(NiAppTraverse(*stage.renderer, &root, nullptr, NiTraversalState::Current), NI_OK);
    ASSERT_EQ(stage.Render(), NI_OK);
    EXPECT_EQ(stage.Sketch(), Rows{".R.G.B"});
    EXPECT_EQ(Stage::reported, std::vector{DEGENERATE_GEOMETRY | RENDER_ERROR});

    stage.renderer->app.HasChildren = [](void*, void*) { return NiReply::Stop; };
    EXPECT_EQ(NiAppTraverse(*stage.renderer, &root, nullptr, NiTraversalState::Current), TERMINATE);
}

} // namespace
