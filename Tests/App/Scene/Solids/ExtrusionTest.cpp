/*
 * Extrudes outlines and checks the volume, the kinds and order of the surfaces, their flags and
 * the question about self-crossing outlines. A closed outline with caps gives a single-sided solid
 * whose two caps precede the sides; an open or uncapped one gives double-sided sides alone.
 * SurfaceKinds spells the surfaces in their stored order, so the expected strings fix that order
 * too.
 */
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Resources/StringIds.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

namespace {

using PlainExtrusion = BuilderFixture;

constexpr const char* kRectangle = "0 0 m 0 2 L 10 2 L 10 0 L 0 0 L z";

TEST_F(PlainExtrusion, LettersEncloseTheirAreaTimesTheDepth)
{
    // 30 is the depth that NewExtrudedLetter uses, so the two must change together.
    for (char letter : std::string("ABCLO"))
        EXPECT_TRUE(Encloses(Solid(NewExtrudedLetter(letter)).get(), 30 * PlaneMeasures(*NewLetter(letter)).area))
            << letter;
    EXPECT_TRUE(asked.empty());
}

TEST_F(PlainExtrusion, GivesASurfaceToEachPieceAndCapsToWhatIsClosed)
{
    // Curves that join smoothly share a mesh, as the circle's four do, while a corner starts a new
    // surface: the open outline turns from level to upright at (10, 10), hence "mm". An outline
    // without segments still gives an object, but one without surfaces, so its side flags are
    // never compared.
    const struct {
        const char* what;
        std::string outline;
        bool capEnds;
        const char* kinds;
        uint32_t sides;
    } cases[] = {
        {"rectangle", kRectangle, true, "CCpppp", kSurfaceSingleSided},
        {"without caps", kRectangle, false, "pppp", kSurfaceDoubleSided},
        {"circle", CircleText(0, 0, 10), true, "CCm", kSurfaceSingleSided},
        {"open, with corners", "0 0 m 0 5 5 10 10 10 c 10 15 15 20 20 20 c 20 0 L", true, "mmp", kSurfaceDoubleSided},
        {"no segments", "3 3 m", true, "", 0},
    };
    for (const auto& c : cases) {
        const Solid solid(SolidBuilder{.capEnds = c.capEnds}.BuildExtrusion(*NewOutline({c.outline}), 10));
        EXPECT_EQ(SurfaceKinds(*solid), c.kinds) << c.what;
        for (const Surface3D* surface : solid->surfaces)
            EXPECT_EQ(surface->flags & (kSurfaceSingleSided | kSurfaceDoubleSided), c.sides) << c.what;
    }
}

TEST_F(PlainExtrusion, PutsTheBackCapFirstAndNumbersItLast)
{
    const std::unique_ptr<Art> art = NewOutline({kRectangle});
    art->SetAttrIndex(nullptr, 3, false);
    const Solid solid(SolidBuilder().BuildExtrusion(*art, 10));
    // The outline is drawn at z = 0 and extruded by 10, so a lowest z of 10 means the back.
    EXPECT_EQ(solid->surfaces[0]->GetBounds().min.z, 10);
    // Four sides and two caps make six. Numbering begins with the sides, so the surface at index 2
    // is number 1.
    EXPECT_TRUE(std::string(solid->surfaces[0]->GetName()).ends_with("6"));
    EXPECT_TRUE(std::string(solid->surfaces[2]->GetName()).ends_with("1"));
    EXPECT_EQ(solid->center, Vector3(5, 1, 5));
    for (const Surface3D* surface : solid->surfaces)
        EXPECT_EQ(surface->GetAttrIndex(), 3);
}

TEST_F(PlainExtrusion, MarksTheEdgesWhereSurfacesGoOnSmoothly)
{
    // The line arrives at (0, 0) going straight up, as the curve leaves, so that joint is smooth.
    // The curve ends level at (10, 10) and the last line drops from there, so that joint is a
    // corner and marks neither neighbour.
    const Solid hook(SolidBuilder().BuildExtrusion(*NewOutline({"0 -10 m 0 0 L 0 5 5 10 10 10 c 10 0 L"}), 10));
    constexpr uint32_t kBoth = kSurfaceSmoothEdge0 | kSurfaceSmoothEdge2;
    EXPECT_EQ(hook->surfaces[0]->flags & kBoth, kSurfaceSmoothEdge2);
    EXPECT_EQ(hook->surfaces[1]->flags & kBoth, kSurfaceSmoothEdge0);
    EXPECT_EQ(hook->surfaces[2]->flags & kBoth, 0u);
    const PatMesh& bend = static_cast<PatMesh&>(*hook->surfaces[1]);
    EXPECT_EQ(bend.PatchSlot(0)->flags, kPatchStraightV | kPatchEdgeSmooth0);
    EXPECT_FALSE(bend.IsClosedInU());

    const Solid tube(SolidBuilder{.capEnds = false}.BuildExtrusion(*NewOutline({CircleText(0, 0, 10)}), 10));
    EXPECT_TRUE(static_cast<PatMesh&>(*tube->surfaces[0]).IsClosedInU());
}

TEST_F(PlainExtrusion, AsksOnceAboutOutlinesThatCrossThemselves)
{
    const std::unique_ptr<Art> bowTie = NewOutline({"0 0 m 10 10 L 10 0 L 0 10 L 0 0 L z"});
    SolidBuilder builder;
    // The refusal is remembered in the builder's flags, so the second call must use the same
    // builder to go through without another question.
    EXPECT_EQ(builder.BuildExtrusion(*bowTie, 10), nullptr);
    EXPECT_TRUE(builder.flags & SolidBuilder::ConfirmationAsked);
    EXPECT_TRUE(Solid(builder.BuildExtrusion(*bowTie, 10)));
    EXPECT_EQ(asked, std::vector<int>{kAskOutlineCrossesItself});
}

} // namespace
