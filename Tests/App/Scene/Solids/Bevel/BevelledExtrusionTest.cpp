/*
 * Sweeps a profile along the outline of an item with SolidBuilder and checks the volume, caps,
 * surfaces and questions that result. In a profile, y is the depth and x the distance by which a
 * section is moved: inward bevels leave the widest section on the outline and shrink the caps,
 * outward ones leave the caps on it and widen what lies between. Build passes the profile first
 * and the item second, and gives null when the user declines. The fixture plays that user: agrees
 * is the answer, and asked collects the questions.
 */
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Resources/StringIds.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

#include <numbers>
#include <sstream>

namespace {

using std::numbers::pi;

constexpr uint32_t kIn = SolidBuilder::BevelInward, kOut = SolidBuilder::BevelOutward;
constexpr const char* kSquare = "10 0 m 10 40 L 50 40 L 50 0 L 10 0 L z";
// Runs from depth 30 to 0 with a slope of 4 by 4 at both ends.
constexpr const char* kChamfer = "0 30 m 4 26 L 4 4 L 0 0 L";
// The same with quarter circles of radius 4, whose handles are 4 * 0.552285 = 2.20914 long.
constexpr const char* kRound = "0 30 m 2.20914 30 4 28.20914 4 26 c 4 4 L 4 1.79086 2.20914 0 0 0 C";

class Bevel : public BuilderFixture {
protected:
    static Solid Build(uint32_t side, const std::string& profile, Art& item)
    {
        return Solid(SolidBuilder{.flags = side}.Build(*NewOutline({profile}), item));
    }
};

// Its hole has its anchors on the rays from those of its outline.
std::unique_ptr<Art> NewRing(double degrees)
{
    std::unique_ptr<Art> ring = NewOutline({CircleText(0, 0, 50), CircleText(0, 0, 30, false)});
    Matrix4 turn;
    turn.RotateZ(degrees);
    ring->Transform(turn, false);
    return ring;
}

std::string RegularPolygon(int corners, double radius)
{
    std::ostringstream text;
    for (int i = 0; i <= corners; i++) {
        // The negative angle makes it clockwise. The remainder gives the last corner exactly the
        // numbers of the first; the sine of a full turn would be slightly off zero and leave a
        // tiny extra edge.
        const double angle = -2 * pi * (i % corners) / corners;
        text << radius * std::cos(angle) << ' ' << radius * std::sin(angle) << (i ? " L " : " m ");
    }
    return text.str() + "z";
}

TEST_F(Bevel, EnclosesTheVolumeOfItsSections)
{
    // A section moved outward by d has the area a + b d + c d^2.
    const double tangent = std::tan(pi / 20), apothem = 100 * std::cos(pi / 20);
    const struct {
        const char* what;
        std::unique_ptr<Art> art;
        double a, b, c;
    } outlines[] = {
        {"square", NewOutline({kSquare}), 1600, 160, 4},
        {"L", NewLetter('L'), 3000, 340, 4},
        {"shallow corners", NewOutline({RegularPolygon(20, 100)}), 20 * tangent * apothem * apothem,
         40 * tangent * apothem, 20 * tangent},
        {"circle", NewOutline({CircleText(5, 5, 50)}), pi * 2500, pi * 100, pi},
        {"circle that is subdivided", NewOutline({CircleText(5, 5, 400)}), pi * 160000, pi * 800, pi},
        {"ring", NewOutline({CircleText(0, 0, 50), CircleText(3, 0, 20, false)}), pi * 2100, pi * 140, 0},
    };
    // The integrals of d and of d^2 over the depth of 30.
    const double roundIn = 2 * (16 - 4 * pi), roundInSquared = 2 * (64 * 5.0 / 3 - 32 * pi);
    const struct {
        const char* what;
        uint32_t side;
        const char* profile;
        double d, dd;
    } bevels[] = {
        {"chamfer in", kIn, kChamfer, -16, 128.0 / 3},
        {"chamfer out", kOut, kChamfer, 88 + 16, 352 + 128.0 / 3},
        {"drawn upward and to the left", kIn, "4 0 m 0 4 L 0 26 L 4 30 L", -16, 128.0 / 3},
        {"round in", kIn, kRound, -roundIn, roundInSquared},
        {"round out", kOut, kRound, 88 + 8 * pi, 352 + 256.0 / 3},
    };
    for (const auto& o : outlines)
        for (const auto& b : bevels)
            EXPECT_TRUE(Encloses(Build(b.side, b.profile, *o.art).get(), 30 * o.a + b.d * o.b + b.dd * o.c, 0.0005))
                << o.what << ", " << b.what;
    EXPECT_TRUE(asked.empty());
}

TEST_F(Bevel, LettersAreClosedAndTheirCapsEndExactlyWhereTheyStart)
{
    for (char letter : std::string("ABCLO")) {
        for (const char* profile : {kChamfer, kRound}) {
            const std::unique_ptr<Art> art = NewLetter(letter);
            const Solid solid = Build(kIn, profile, *art);
            // The bevel takes a little away from the straight prism, so the volume is compared
            // only loosely; the exact tests are those of the caps.
            ASSERT_TRUE(Encloses(solid.get(), 30 * PlaneMeasures(*art).area * 0.95, 0.05)) << letter;
            for (int cap : {0, 1}) {
                const Region3D& region = static_cast<Region3D&>(*solid->surfaces[cap]);
                // Compared without tolerance: cap 0 lies at the full depth and cap 1 at 0.
                EXPECT_EQ(region.outline.start.z, cap == 0 ? 30 : 0);
                EXPECT_TRUE(region.outline.IsClosed()) << letter;
                // B has two holes, A and O have one, and C and L none.
                EXPECT_EQ(region.holes.Count(), letter == 'B' ? 2 : letter == 'A' || letter == 'O') << letter;
                for (const Path3D* hole : region.holes)
                    EXPECT_TRUE(hole->IsClosed()) << letter;
            }
        }
    }
}

TEST_F(Bevel, GrowsAroundTheItemWhichStaysInItsPlace)
{
    for (char letter : std::string("ABCLO")) {
        const std::unique_ptr<Art> art = NewLetter(letter);
        const BBox3D cap = Build(kOut, kChamfer, *art)->surfaces[0]->GetBounds(); // as large as the letter
        EXPECT_NEAR(cap.min.x, art->Bounds().x0, 0.001) << letter;
        EXPECT_NEAR(cap.min.y, art->Bounds().y0, 0.001) << letter;
    }
}

TEST_F(Bevel, NoAnchorStandsOutLikeAThorn)
{
    // Where two arches meet, the outline turns straight back, and a mitred corner there would
    // shoot far upward. In the last case a handle 0.00001 long points back down the side, so a
    // direction taken from it would be reversed.
    const struct {
        const char* what;
        const char* outline;
    } cases[] = {
        {"between two round arches",
         "0 0 m 0 30 L 0 56.6667 40 56.6667 40 30 C 40 56.6667 80 56.6667 80 30 C 80 0 L 0 0 L z"},
        {"with a short wall between them",
         "0 0 m 0 30 L 0 56.6667 40 56.6667 40 30 C 40.2 30 L 40.2 56.6667 80 56.6667 80 30 C 80 0 L 0 0 L z"},
        {"whose handle lies just before it", "0 0 m 0 30 L 0 29.99999 0 50 40 50 C 80 50 L 80 0 L 0 0 L z"},
    };
    for (const auto& c : cases) {
        const Solid solid = Build(kOut, kChamfer, *NewOutline({c.outline}));
        const BBox3D box = solid->Bounds(); // with control points
        EXPECT_NEAR(box.min.y, -4, 0.001) << c.what;
        // The highest handles are at 56.6667 and move out by 4 to about 60.67, which leaves little
        // room for a spike.
        EXPECT_LT(box.max.y, 62) << c.what;
        EXPECT_TRUE(Encloses(solid.get(), 1, HUGE_VAL)) << c.what;
    }
}

TEST_F(Bevel, GivesASurfaceToEachPairOfPieces)
{
    // The caps come first, then one surface for each piece of the outline, repeated for each piece
    // of the profile: 3 pieces along 4 sides make 12. Curves that join smoothly count as one
    // piece, so a whole circle gives a single m. An open outline or a closed profile has no caps.
    const struct {
        const char* what;
        std::string profile, outline;
        const char* kinds;
    } cases[] = {
        {"straight along straight", "0 9 m 1 0 L", kSquare, "CCpppp"},
        {"profile by profile", kRound, kSquare, "CCmmmmppppmmmm"},
        {"along a circle", kRound, CircleText(0, 0, 50), "CCmmm"},
        {"open outline", kChamfer, "0 0 m 0 50 L 0 70 30 90 50 90 c", "pmpmpm"},
        {"closed profile", CircleText(0, 0, 2), kSquare, "mmmm"},
    };
    for (const auto& c : cases) {
        const Solid solid = Build(kOut, c.profile, *NewOutline({c.outline}));
        EXPECT_EQ(SurfaceKinds(*solid), c.kinds) << c.what;
        // Surface 2 is the first wall when there are caps. Walls are single-sided only if caps
        // close the solid.
        EXPECT_EQ((solid->surfaces[2]->flags & kSurfaceSingleSided) != 0, c.kinds[0] == 'C') << c.what;
    }
}

TEST_F(Bevel, IsTheSameOnEveryItemOfACommand)
{
    const std::unique_ptr<Art> wavy = NewOutline({"0 30 m 5 20 L -2 10 L 0 0 L"}), square = NewOutline({kSquare});
    // One builder and one profile serve both items, so anything the first call changed in them
    // would show in the second.
    SolidBuilder builder{.flags = kOut};
    const Solid first(builder.Build(*wavy, *square)), second(builder.Build(*wavy, *square));
    EXPECT_EQ(first->surfaces[0]->GetBounds(), second->surfaces[0]->GetBounds());
}

TEST_F(Bevel, ACompoundProfileMakesATubeThatItsOwnShapeCloses)
{
    for (uint32_t side : {kIn, kOut}) {
        for (bool clockwise : {true, false}) {
            const std::unique_ptr<Art> ring =
                NewOutline({CircleText(0, 0, 5, clockwise), CircleText(1, 0, 3, !clockwise)});
            const Solid tube(SolidBuilder{.flags = side}.Build(*ring, *NewOutline({"100 0 m 130 40 L"})));
            // The ring has the area (25 - 9) * pi, and the line from (100, 0) to (130, 40) is 50
            // long.
            EXPECT_TRUE(Encloses(tube.get(), 16 * pi * 50));
            EXPECT_EQ(SurfaceKinds(*tube), "CCmm");
            // Along a closed outline a compound profile gives a solid without surfaces, but not
            // null.
            EXPECT_EQ(SurfaceKinds(*Solid(SolidBuilder{.flags = side}.Build(*ring, *NewLetter('O')))), "");
        }
    }
}

TEST_F(Bevel, AsksOnceWhenTheSolidWouldCrossItself)
{
    const std::string bar = "0 0 m 0 2 L 10 2 L 10 0 L 0 0 L z";
    // Facing walls both move, so a gap must hold twice the bevel. The bar is 2 high: 0.9 + 0.9
    // fits, 1.1 + 1.1 does not. The hole of radius 40 is off center by about 1.41, which leaves
    // 8.59: enough for 4 + 4 but not for 6 + 6. The ring's gap of 20 holds 9 + 9 but not 12 + 12.
    // The square's hole is 3 from the upper side, less than 2 + 2.
    const struct {
        const char* what;
        uint32_t side;
        const char* profile;
        std::unique_ptr<Art> art;
        int question;
    } cases[] = {
        {"just enough room", kIn, "0 5 m 0.9 0 L", NewOutline({bar}), 0},
        {"too little room", kIn, "0 5 m 1.1 0 L", NewOutline({bar}), kAskSolidCrossesItself},
        {"outward needs none", kOut, "0 5 m 1.1 0 L", NewOutline({bar}), 0},
        {"room to a curved hole", kIn, "0 5 m 4 0 L", NewOutline({CircleText(0, 0, 50), CircleText(1, 1, 40, false)}),
         0},
        {"none to a curved hole", kIn, "0 5 m 6 0 L", NewOutline({CircleText(0, 0, 50), CircleText(1, 1, 40, false)}),
         kAskSolidCrossesItself},
        {"room to an anchor of a hole", kIn, "0 5 m 9 0 L", NewRing(0), 0},
        {"none to an anchor of a hole", kIn, "0 5 m 12 0 L", NewRing(0), kAskSolidCrossesItself},
        {"the same ring turned by 30 degrees", kIn, "0 5 m 12 0 L", NewRing(30), kAskSolidCrossesItself},
        {"a bevel wider than its circle", kIn, "0 5 m 51 0 L", NewOutline({CircleText(0.1, 0.3, 50)}),
         kAskSolidCrossesItself},
        {"hole meets a side", kIn, "0 5 m 2 0 L", NewOutline({kSquare, "28 37 m 28 33 L 32 33 L 32 37 L 28 37 L z"}),
         kAskSolidCrossesItself},
        {"cap closes a gap", kOut, "0 5 m 3 0 L",
         NewOutline({"0 0 m 0 30 L 14 28 L 8 10 L 24 10 L 16 30 L 30 30 L 30 0 L 0 0 L z"}), kAskSolidCrossesItself},
        {"profile", kOut, "0 9 m 3 3 L 3 6 L 0 0 L", NewOutline({kSquare}), kAskSolidCrossesItself},
        {"outline", kOut, kChamfer, NewOutline({"0 0 m 90 90 L 90 0 L 0 90 L 0 0 L z"}), kAskOutlineCrossesItself},
    };
    for (const auto& c : cases) {
        for (bool answer : {false, true}) {
            agrees = answer;
            asked.clear();
            EXPECT_EQ(Build(c.side, c.profile, *c.art) != nullptr, answer || !c.question) << c.what;
            // Expects exactly one entry if there is a question and none for 0, whichever answer is
            // given.
            EXPECT_EQ(asked, std::vector<int>(c.question ? 1 : 0, c.question)) << c.what;
        }
    }
}

} // namespace
