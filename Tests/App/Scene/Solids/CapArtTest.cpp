/*
 * Lays a picture, a pattern or plain paint on a rectangle, turns it into solids by extruding,
 * bevelling and revolving, and checks what arrives on the caps. The fixture points the global
 * attribute hook at its own table, so paint indices hold within one test. BuildAll clears the two
 * global notices before it builds, and the tests read them afterwards, so a notice belongs to the
 * latest BuildAll call.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"

namespace {

class ArtOnCaps : public testing::Test {
protected:
    ArtOnCaps()
    {
        active = &table;
        // A lambda without captures can't reach the fixture object, which is why the pointer to
        // the table is static.
        GetActiveAttributes = [] { return active; };
        table.AddForColor(ColorValue::Gray(0));
    }
    // The table dies with the fixture, so the hook must not go on handing out its address.
    ~ArtOnCaps() override { GetActiveAttributes = nullptr; }

    int32_t AddPattern()
    {
        Pattern* const pattern = new Pattern("squares");
        pattern->tileBounds = {0, 0, 10, 10};
        pattern->CreateArt();
        pattern->artwork->AppendChild(NewSquare(1, 1, 2));
        ColorValue color = ColorValue::Gray(0);
        color.SetPattern(pattern);
        // Gives up the reference held here once the color has been given the pattern.
        pattern->Release();
        return table.AddForColor(color);
    }

    // By each builder; the art is the rectangle that the caps must be framed for.
    static std::vector<Solid> BuildAll(ArtPath& art, int32_t paint)
    {
        art.SetRectangle(100, 50, 120, 60);
        art.SetAttrIndex(active, paint, false);
        RasterArtNotice = ExpandedArtNotice = false;
        std::vector<Solid> solids;
        solids.emplace_back(SolidBuilder().BuildExtrusion(art, 5));
        solids.emplace_back(SolidBuilder{.flags = SolidBuilder::BevelOutward}.Build(*NewOutline({"0 5 m 1 0 L"}), art));
        solids.emplace_back(RevolveParams{.angle = 90, .axisStart{0, 0}, .axisEnd{0, 1}}.RevolveArt(art));
        return solids;
    }

    static void ExpectCapsShow(const std::vector<Solid>& solids, int type)
    {
        for (const Solid& solid : solids) {
            for (const Surface3D* surface : solid->surfaces) {
                EXPECT_EQ(surface->GetAttrIndex(), 0);
                // Walls must carry no art. The assertion also guards the access to element 0
                // below.
                ASSERT_EQ(surface->CountArt(0), surface->flags & kSurfaceCap ? 1 : 0);
                if (surface->CountArt(0) == 0)
                    continue;
                EXPECT_EQ((*surface->GetArtB(0))[0]->GetType(), type);
                // Offset and scale take the rectangle to the unit square: it is 20 wide and 10
                // high, so (120, 60) becomes (20 * 0.05, 10 * 0.1) = (1, 1).
                EXPECT_EQ(surface->GetMapOffset(), Point2D(-100, -50));
                EXPECT_EQ(surface->GetMapScale(), Point2D(0.05f, 0.1f));
            }
        }
    }

    static inline PaintAttributeTable* active;
    PaintAttributeTable table;
};

TEST_F(ArtOnCaps, APictureFillsBothCaps)
{
    RasterArt picture;
    ExpectCapsShow(BuildAll(picture, table.AddForColor(ColorValue::Gray(1))), kTypeRasterArt);
    EXPECT_TRUE(RasterArtNotice);
    EXPECT_FALSE(ExpandedArtNotice);
}

TEST_F(ArtOnCaps, APatternBecomesTilesAndIsKeptAsItWasDrawn)
{
    ArtPath area;
    const int32_t pattern = AddPattern();
    const std::vector<Solid> solids = BuildAll(area, pattern);
    ExpectCapsShow(solids, kTypeArtGroup);
    // The cap's own art is a group of tiles, yet its effective art still has the pattern's index.
    for (const Solid& solid : solids)
        EXPECT_EQ((*solid->surfaces[0]->GetEffectiveArt(0))[0]->GetAttrIndex(), pattern);
    EXPECT_TRUE(ExpandedArtNotice);
    EXPECT_FALSE(RasterArtNotice);
}

// What people lay there isn't mirrored for whoever sees it from outside.
TEST_F(ArtOnCaps, OfExtrudedSolidsCoversTheSameOutlineBehindAsInFront)
{
    RasterArt picture;
    std::vector<Solid> solids = BuildAll(picture, table.AddForColor(ColorValue::Gray(1)));
    solids.pop_back(); // was revolved
    for (const Solid& solid : solids) {
        Point2D starts[2];
        for (int i = 0; i < 2; i++) {
            const auto& cap = static_cast<const Region3D&>(*solid->surfaces[i]);
            // With z running away from the viewer, the front cap has x across, y up and its normal
            // towards -z, so the product is negative. The back cap needs the same sign to read
            // unmirrored from its side.
            EXPECT_LT(Dot(Cross(cap.frame.Across(), cap.frame.Up()), cap.GetNormal()), 0);
            const Point2D start = static_cast<ArtPath&>(*(*cap.GetArtB(0))[0]).path.start + cap.GetMapOffset();
            starts[i] = Point2DFromPoint3D(cap.frame.origin + cap.frame.Across() * (start.x * cap.GetMapScale().x) +
                                           cap.frame.Up() * (start.y * cap.GetMapScale().y));
        }
        // The bevel goes 1 outward, which moves a square corner by about 1.41.
        EXPECT_LT((starts[0] - starts[1]).Length(), 2); // about as wide as the bevel
    }
}

TEST_F(ArtOnCaps, PlainPaintStaysPaint)
{
    ArtPath area;
    const int32_t paint = table.AddForColor(ColorValue::Gray(1));
    for (const Solid& solid : BuildAll(area, paint)) {
        EXPECT_EQ(solid->surfaces[0]->GetAttrIndex(), paint);
        EXPECT_EQ(solid->surfaces[0]->CountArt(0), 0);
    }
    EXPECT_FALSE(RasterArtNotice || ExpandedArtNotice);
}

} // namespace
