/*
 * Checks that RemoveSlits takes the stretches out of a contour that run out and back along the
 * same line where neither fill nor stroke shows them, and leaves the ones that do show. The first
 * test sends contours written as text through RemoveSlits and compares the text that comes back.
 * The second renders a whole ball and looks for such turns in the paths of the finished art.
 */
#include "App/Render/Slits.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/Segment2D.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

// Sets the flags before the removal, because they decide what counts as visible. The segment flags
// go to all segments alike.
std::string WithoutSlits(const char* contour, uint32_t artFlags, uint32_t segmentFlags = 0)
{
    ArtPath art;
    art.SetPath(TextContour(contour));
    art.flags |= artFlags;
    for (Segment2D* segment : art.path.segments)
        segment->flags |= segmentFlags;
    RemoveSlits(art);
    return ToText(art.path);
}

} // namespace

TEST(Slits, AreRemovedWhereNobodySeesThem)
{
    const char* const square = "0 0 m 0 9 L 9 9 L 9 0 L 0 0 L";
    const char* const slit = "0 0 m 0 9 L 9 9 L 9 0 L 5 5 L 6 6 L 5 5 L 9 0 L 0 0 L";
    const char* const begun = "5 5 m 0 0 L 0 9 L 9 9 L 9 0 L 0 0 L 5 5 L";
    const char* const spike = "0 0 m 0 9 L 9 9 L 9 0 L 20 5 L 9 0 L 0 0 L";
    const char* const line = "0 0 m 9 9 L 0 0 L";
    EXPECT_EQ(WithoutSlits(slit, kArtFilled), square);
    EXPECT_EQ(WithoutSlits(begun, kArtFilled), square);
    // The square takes the same way as the slit, so that both carry the same flags when they are
    // compared.
    EXPECT_EQ(WithoutSlits(slit, kArtPainted, kSegNoStroke), WithoutSlits(square, kArtPainted, kSegNoStroke));
    EXPECT_EQ(WithoutSlits(slit, kArtPainted), slit);
    // The spike leaves the square at 9 0 and turns at 20 5, outside it, and has to stay.
    EXPECT_EQ(WithoutSlits(spike, kArtFilled), spike);
    // A contour that is nothing but out and back is kept too, rather than emptied.
    EXPECT_EQ(WithoutSlits(line, kArtFilled), line);
}

// Seen from there, the seam leads to a pole within the ball.
TEST(Slits, LeadToNoPoleOfABall)
{
    Studio studio(0, 35, 25);
    studio.Add(NewSphere(), studio.Paint(ColorValue::Process(0, 0, 1, 0), kShadeDiffuse));
    ASSERT_TRUE(studio.Render());
    int paths = 0;
    const auto check = [&paths](Art& art) {
        const Path2D& path = static_cast<ArtPath&>(art).path;
        // Anchors i - 1 and i + 1 coincide where a path turns back on itself at anchor i. A path
        // has one anchor more than segments, so i + 1 stays in range.
        for (int32_t i = 1; i < path.segments.Count(); i++)
            EXPECT_GT((path.GetAnchor(i + 1) - path.GetAnchor(i - 1)).Length(), 0.002) << ToText(path);
        paths++;
        return 0;
    };
    for (Art* art : *studio.art)
        art->ForEachOfType(check, kTypeArtPath);
    // Without this, art with no paths at all would pass.
    EXPECT_GT(paths, 5);
}
