/*
 * Revolves outlines about an upright axis and checks the volume against the area's moment times
 * the angle in radians. Further tests cover how open profiles are closed, how the sweep is divided
 * into arcs, which edges are marked smooth, and why a build gives nothing. Most go through the
 * fixture's Build, which starts from fresh parameters and leaves them behind so that a test can
 * read the resulting state. A partial turn adds two side caps for each piece of the profile; a
 * full turn has none.
 */
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Resources/StringIds.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

#include <numbers>

namespace {

using std::numbers::pi;

class Revolve : public BuilderFixture {
protected:
    Solid Build(const Art& art, float angle = 360, float axisX = 0)
    {
        // RevolveArt writes to the state, so reusing the parameters would let one build affect the
        // next.
        params = {};
        params.SetAngle(angle);
        params.SetAxis({axisX, 1}, {axisX, 0});
        return Solid(params.RevolveArt(art));
    }

    RevolveParams params;
};

TEST_F(Revolve, LettersEncloseTheVolumeThatTheirAreaSweeps)
{
    for (char letter : std::string("ABCLO")) {
        // Right of the axis, touching it from either side, left of it; single paths also across it.
        for (float shift : {30.0f, 0.0f, -80.0f, -120.0f, -10.0f, -50.0f, -65.0f}) {
            const std::unique_ptr<Art> art = NewLetter(letter);
            art->Translate({shift, 0}, false);
            const bool crosses = shift < 0 && shift > -80;
            // A, B and O have holes and are compounds, which are refused when the axis crosses
            // them. C and L are single paths and get cut instead.
            if (crosses && art->GetType() == kTypeArtCompound)
                continue;
            for (float angle : {360.0f, 1.0f, 90.0f, 120.0f, 170.0f, 275.0f, -45.0f, -360.0f})
                EXPECT_TRUE(
                    Encloses(Build(*art, angle).get(), PlaneMeasures(*art).moment * std::fabs(angle) * pi / 180))
                    << letter << " at " << shift << " by " << angle;
        }
    }
    EXPECT_TRUE(asked.empty());
}

TEST_F(Revolve, OpenProfilesAreClosedTowardsTheAxis)
{
    // The moment is the integral of the distance from the axis over the closed profile. The
    // cylinder gives 10 * 10 / 2 * 6 = 300, so its 80 degrees enclose about 419. For the steps it
    // is 8 for the lower one plus 2 for the upper. Across the axis both sides count as positive,
    // 54 + 54. Discs added to close a profile count as caps, whereas a disc or ring that was
    // drawn, as in the steps, is a plain region.
    const struct {
        const char* what;
        const char* profile;
        double moment;
        const char* kinds;
    } cases[] = {
        {"cylinder", "10 0 m 10 6 L", 300, "CCCCm"},
        {"drawn downward, at the left", "-10 6 m -10 0 L", 300, "CCCCm"},
        {"cone", "6 0 m 0 9 L", 54, "CCCm"},
        {"tip snapped to the axis", "6 0 m 0.2 9 L", 54, "CCCm"},
        {"steps", "0 0 m 4 0 L 4 1 L 2 1 L 2 2 L", 10, "CCCrmrm"},
        {"across the axis", "-6 0 m 6 18 L", 108, "CCCCCCmm"},
        {"across it at a vertex, both ends on top", "-6 9 m 0 0 L 6 9 L", 108, "CCCCCCmm"},
        {"dome with its ends at one height", "0 0 m 3 3 L 6 0 L", 27, "CCCmm"},
        {"bowl with its ends at one height", "0 0 m -3 -3 L -6 0 L", 27, "CCCmm"},
    };
    for (const auto& c : cases) {
        const Solid solid = Build(*NewOutline({c.profile}), 80);
        EXPECT_EQ(SurfaceKinds(*solid), c.kinds) << c.what;
        EXPECT_TRUE(Encloses(solid.get(), c.moment * 80 * pi / 180)) << c.what;
    }
}

TEST_F(Revolve, ABayThatTheAxisCutsStaysOutOfTheSideCaps)
{
    const Solid solid = Build(*NewLetter('C'), 90, 65);
    const std::string kinds = SurfaceKinds(*solid);
    // The axis at 65 cuts both arms of the C, leaving the body on the left and two arm tips on the
    // right: three pieces with two side caps each.
    EXPECT_EQ(std::ranges::count(kinds, 'C'), 6);
    for (int cap = 0; cap < 6; cap++) {
        const Path3D& outline = static_cast<Region3D&>(*solid->surfaces[cap]).outline;
        EXPECT_TRUE(outline.IsClosed());
        // Side caps are measured from the axis, so x = -15 is 50 in the letter, and (50, 51) lies
        // in the open bay between the arms. One cap of each pair is tested.
        EXPECT_FALSE(cap % 2 && outline.ContainsPoint2D({-15, 51}));
    }
}

TEST_F(Revolve, DividesTheSweepIntoEqualArcsAndWrapsOnlyAFullTurn)
{
    const std::unique_ptr<Art> circle = NewOutline({CircleText(30, 0, 10)});
    const struct {
        float angle;
        int arcs;
        // An arc covers at most 90 degrees, so 100 degrees take two arcs of 50 each. The sign of
        // the angle doesn't change the count.
        const char* kinds;
    } cases[] = {{360, 4, "m"}, {90, 1, "CCm"}, {100, 2, "CCm"}, {-360, 4, "m"}};
    for (const auto& c : cases) {
        const Solid solid = Build(*circle, c.angle);
        ASSERT_EQ(SurfaceKinds(*solid), c.kinds) << c.angle;
        const PatMesh& mesh = static_cast<PatMesh&>(*solid->surfaces[solid->surfaces.Count() - 1]);
        EXPECT_EQ(mesh.columns, c.arcs);
        EXPECT_EQ(mesh.IsClosedInU(), std::fabs(c.angle) == 360);
        EXPECT_TRUE(mesh.IsClosedInV());
        EXPECT_EQ(
            std::ranges::count_if(mesh.Patches(), [](const BezierPatch* p) { return p->flags & kPatchCreaseEdges; }),
            2 * c.arcs);
    }
    // A negative angle sweeps towards negative z.
    EXPECT_LT(Build(*circle, -90)->Bounds().max.z, 0.001);
}

TEST_F(Revolve, ASmoothJointIsMarkedOnBothSurfaces)
{
    // The line reaches (10, 0) level and the curve leaves it level, so the joint is the circle of
    // radius 10. That is the ring's outer edge, which loses its stroke; the hole of radius 5 keeps
    // its own. The two caps are the discs that close the profile's ends.
    const Solid solid = Build(*NewOutline({"5 0 m 10 0 L 15 0 20 5 20 10 c"}));
    ASSERT_EQ(SurfaceKinds(*solid), "CCrm");
    const Region3D& ring = static_cast<Region3D&>(*solid->surfaces[2]);
    EXPECT_TRUE(ring.outline.flags & kPathHasNoStroke);
    EXPECT_FALSE(ring.holes[0]->flags & kPathHasNoStroke);
    EXPECT_EQ(solid->surfaces[3]->flags, kSurfaceSingleSided | kSurfaceMapRevolved | kSurfaceSmoothEdge1);
    EXPECT_EQ(static_cast<PatMesh&>(*solid->surfaces[3]).PatchSlot(0)->flags, kPatchEdgeSmooth3);
}

TEST_F(Revolve, ASolidThatWasClosedLeavesTheNextSingleSided)
{
    const std::unique_ptr<Art> line = NewOutline({"10 0 m 10 6 L"});
    // The same parameters serve the three calls here. Build would replace them and lose what the
    // closed circle leaves in the state.
    params.endCaps = false;
    EXPECT_TRUE(Solid(params.RevolveArt(*line))->surfaces[0]->flags & kSurfaceDoubleSided);
    delete params.RevolveArt(*NewOutline({CircleText(30, 0, 10)}));
    EXPECT_TRUE(Solid(params.RevolveArt(*line))->surfaces[0]->flags & kSurfaceSingleSided);
}

TEST_F(Revolve, SaysWhyThereIsNoObject)
{
    // Axis crossings and refused questions leave their reason in the state without a failure
    // message; a profile on the axis does both. In the last case the profile itself is simple, but
    // its lower end at (90, -120) is closed by a disc towards the axis, and the curve rising from
    // (27, -173) passes through that disc.
    const struct {
        const char* what;
        std::unique_ptr<Art> art;
        float angle, axisX;
        uint32_t reason;
    } cases[] = {
        {"no angle", NewLetter('L'), 0, 0, 0},
        {"no segments", NewOutline({"5 5 m"}), 90, 0, 0},
        {"on the axis", NewOutline({"5 0 m 5 9 L"}), 90, 5, RevolveParams::ProfileOnAxis},
        {"snapped onto it", NewOutline({"5.1 0 m 5.2 9 L"}), 90, 5, RevolveParams::ProfileOnAxis},
        {"compound across it", NewLetter('O'), 90, 40, RevolveParams::CrossesAxis},
        {"declined", NewOutline({"1 0 m 9 9 L 9 0 L 1 9 L"}), 90, 0, RevolveParams::ConfirmationAsked},
        {"declined a loop", NewOutline({"1 0 m 10 6 -2 6 7 0 C"}), 90, 0, RevolveParams::ConfirmationAsked},
        {"declined an end cap through the wall", NewOutline({"90 -120 m 27 -173 L 17 -87 104 112 37 120 C"}), 180, 0,
         RevolveParams::ConfirmationAsked},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(Build(*c.art, c.angle, c.axisX)) << c.what;
        // ClosedSolid describes the profile and gives no reason for a failure, so it is masked
        // out.
        EXPECT_EQ(params.state & ~RevolveParams::ClosedSolid, c.reason) << c.what;
    }
    EXPECT_EQ(told, std::vector<int>(2, kFailureProfileOnAxis));
    EXPECT_EQ(asked, std::vector<int>(3, kAskOutlineCrossesItself));
}

} // namespace
