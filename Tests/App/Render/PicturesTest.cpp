/*
 * Renders whole scenes and checks what a viewer would notice: gaps between pieces, bands that
 * aren't round, outlines with holes. The gap tests share CountGaps and one limit, while the others
 * read the anchors of the finished paths or compare neighbouring pixels. Each test renders first,
 * since the art and the pictures come from the latest render.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/Segment2D.h"
#include "App/Scene/Light.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Render/Gallery.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

// Of more than a million. Two curved surfaces that meet have their common edge fitted twice, each time to a tenth of a
// unit, which is nearly a pixel in print.
constexpr int kGapsOfFitting = 40;

int CountGaps(Studio& studio, const char* name, float reach)
{
    EXPECT_TRUE(studio.Render());
    // The scale makes up for the reach, so that their product is 400 for each saved picture.
    studio.Save(name, reach, 400 / reach);
    return CountGapsInPrint(studio, name, reach);
}

} // namespace

TEST(RenderedPictures, DependNeitherOnEarlierRendersNorOnDistantObjects)
{
    const auto anchorsOf = [](Art& art) {
        std::vector<Point2D> anchors;
        const auto collect = [&anchors](Art& part) {
            // The cast holds because the walk below asks for paths only.
            for (const Segment2D* segment : static_cast<ArtPath&>(part).path.segments)
                anchors.push_back(segment->GetEndPoint());
            return 0;
        };
        art.ForEachOfType(collect, kTypeArtPath);
        return anchors;
    };
    Studio studio(57, 30, 25);
    AddTorusThroughBox(studio);
    AddBevelledWord(studio, "O");
    ASSERT_TRUE(studio.Render());
    // The first piece of the first render is the reference for all later ones.
    const std::vector<Point2D> first = anchorsOf(*(*studio.art)[0]);
    for (const float x : {-400.0f, 400.0f}) {
        studio.Add(NewSphere({x, 0, 0}, 30), 0);
        studio.Add(NewCone({x, 20, 0}, 30, 90), 0);
        ASSERT_TRUE(studio.Render());
        // The coordinates must match exactly, not nearly. The whole list is searched because new
        // objects may change the position of the piece, and exactly one match also rules out a
        // duplicate. The objects from the first pass remain in the second.
        EXPECT_EQ(std::ranges::count_if(*studio.art, [&](Art* art) { return anchorsOf(*art) == first; }), 1) << x;
    }
}

TEST(RenderedPictures, ABevelledWord)
{
    Studio studio(57, 25, 20);
    AddBevelledWord(studio, "COLA");
    EXPECT_LE(CountGaps(studio, "BevelledWord", 190), kGapsOfFitting);
}

TEST(RenderedPictures, ALabelledBottle)
{
    Studio studio(35, 20, 20);
    AddLabelledBottle(studio, 36);
    EXPECT_LE(CountGaps(studio, "LabelledBottle", 130), kGapsOfFitting);
}

TEST(RenderedPictures, ATorusThroughABox)
{
    Studio studio(57, 30, 25);
    AddTorusThroughBox(studio);
    EXPECT_LE(CountGaps(studio, "TorusThroughBox", 140), kGapsOfFitting);
}

TEST(RenderedPictures, ASceneCutByTheNearPlane)
{
    Studio studio(57, 30, 25);
    AddTorusThroughBox(studio);
    // Measured from the eye's distance to the origin, so the plane stays 45 short of the origin
    // wherever the lens puts the eye.
    studio.camera.SetNearDistance(static_cast<float>(studio.camera.GetEye().Length()) - 45);
    EXPECT_LE(CountGaps(studio, "CutByNear", 140), kGapsOfFitting);
}

// They are made of few long chords, and cut where a seam passes.
TEST(RenderedPictures, BandsAroundAHighlightAreRound)
{
    constexpr float kSmallest = 14, kLargest = 50; // of the radii looked at
    constexpr float kMostOff = 1.2f;
    for (const float seamAt : {0.0f, 30.0f, 180.0f}) {
        Studio studio;
        (*studio.scene.lights)[0]->direction = {0, 0, -1};
        studio.Add(NewSphere({}, 60), studio.Paint(ColorValue::Gray(1), kShadeDiffuse), Placement({0, seamAt, 0}));
        ASSERT_TRUE(studio.Render());

        int bands = 0;
        const auto check = [&](Art& art) {
            const Path2D& band = static_cast<ArtPath&>(art).path;
            std::vector<double> radii;
            // Takes the middle and the end of each segment; its start is the end of the one
            // before. The middles show a chord that runs too flat between two good anchors.
            for (int32_t i = 0; i < band.segments.Count(); i++)
                for (const float t : {0.5f, 1.0f})
                    radii.push_back(
                        (band.segments[i]->PointAt(band.GetAnchor(i), t) - Point2D(Studio::kMiddle, Studio::kMiddle))
                            .Length());
            const auto [nearest, farthest] = std::ranges::minmax(radii);
            // Leaves out the smallest bands at the centre and those near the rim of the sphere,
            // whose radius is 60. A band with radii from 29.6 to 30.4 is off by 0.8 and passes.
            if ((art.flags & kArtShading) && farthest > kSmallest && farthest < kLargest) {
                EXPECT_LT(farthest - nearest, kMostOff) << seamAt;
                bands++;
            }
            return 0;
        };
        for (Art* art : *studio.art)
            art->ForEachOfType(check, kTypeArtPath);
        // Without this, a render that made no bands would pass unchecked.
        EXPECT_GT(bands, 5);
    }
}

TEST(RenderedPictures, ATurnedSolidHasAllOfItsOutline)
{
    const char* const bottle = "0 -145 m 37 -145 L 37 -5 L 37 37 12 37 12 82 C 12 120 L 0 120 L";
    const char* const vase = "0 -60 m 40 -60 L 55 -20 15 10 20 30 c 22 45 30 50 35 60 C 0 60 L"; // with a slight corner
    const struct {
        const char* profile;
        // A solid of revolution has the same outline from any azimuth, but its seam moves, even
        // with a turn as slight as 0.05.
        float azimuth, elevation, lens = 0;
    } views[] = {{bottle, 0, 0}, {bottle, 30, 0}, {bottle, 90, 0}, {bottle, 0.05f, 0}, {vase, 0, 0},      {vase, 45, 0},
                 {vase, 0, 20},  {vase, 30, 20},  {vase, 0, -20},  {vase, 0, 5, 90},   {bottle, 0, 5, 35}};
    const ColorValue yellow = ColorValue::Process(0, 0, 1, 0);
    // The colour as it appears in a picture, since the pixels are compared for equality.
    const uint32_t fill = ShownColor(yellow);
    for (const auto& view : views) {
        Studio studio(view.lens, view.azimuth, view.elevation);
        studio.Add(RevolveParams().RevolveArt(*NewOutline({view.profile})),
                   studio.Paint(yellow, kShadeFlat, ColorValue::Gray(0), 1));
        ASSERT_TRUE(studio.Render());
        PngImage picture = studio.Picture(150, 2);
        int bare = 0; // pixels of the fill beside the paper
        // Starts at 1 so that the pixel to the left and the one above exist.
        for (int y = 1; y < picture.height; y++)
            for (int x = 1; x < picture.width; x++)
                for (const uint32_t beside : {picture.At(x - 1, y), picture.At(x, y - 1)})
                    bare += std::minmax(picture.At(x, y), beside) == std::minmax(fill, kPaper);
        // An unbroken outline keeps the fill and the paper apart everywhere. The pairs were sorted
        // before they were compared, so it made no difference which of the two came first.
        EXPECT_EQ(bare, 0) << view.profile << ", from " << view.azimuth << " and " << view.elevation;
    }
}
