/*
 * Pins down the contours and ids that planar map runs answer for small inputs, and how the runs
 * behave at extreme sizes and when the user cancels. Inputs are written as text, and answers are
 * compared as the text of Describe, which sorts the faces so that their order doesn't matter. A
 * null answer reads "none" and an empty list reads as an empty text, and the two are not the same.
 * The runs share the global PlanarMapScale, which one test relies on.
 */
#include "App/PlanarMap/PlanarMapRuns.h"

#include "App/PlanarMap/PlanarMapScale.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/PlanarMap/Faces.h"

#include <gtest/gtest.h>

namespace {

PtrListOfPath2D& Paths(std::initializer_list<const char*> contours)
{
    // One list serves all calls, so a reference from an earlier call sees the contours of the
    // latest. A run must therefore be over before Paths is called again; in the table of cases it
    // is, because the entries are evaluated in order.
    static PtrListOfPath2D paths;
    paths.DeleteAll();
    for (const char* contour : contours)
        paths.Append(TextContour(contour).Clone());
    return paths;
}

std::string Describe(const PlanarMapFaces& faces)
{
    return Describe(faces.get());
}

constexpr const char* kLeft = "0 0 m 8 0 l 8 8 l 0 8 l 0 0 l";
// Overlaps kLeft in the strip from 4 to 8, so the two share 4 by 8 and together are 12 wide.
constexpr const char* kRight = "4 0 m 12 0 l 12 8 l 4 8 l 4 0 l";
constexpr const char* kInner = "2 2 m 2 6 l 6 6 l 6 2 l 2 2 l"; // runs the other way
constexpr const char* kDome = "0 0 m 8 0 l 8 4 0 4 0 0 c";
constexpr const char* kFarSquare = "20 0 m 24 0 l 24 4 l 20 4 l"; // open

} // namespace

TEST(PlanarMapRuns, AnswerTheExactFacesOfLines)
{
    const std::unique_ptr<FaceRecord> left(NewFace({kLeft})), right(NewFace({kRight})), ring(NewFace({kLeft, kInner}));
    // In a run on `both`, kLeft has id 0 and kRight id 1. With a limit of 1, the part that only
    // kRight covers has no id left and is dropped, while the shared strip keeps [0].
    const std::unique_ptr<FaceRecordList> both(NewFaces({kLeft, kRight})), one(NewFaces({kRight})), none(NewFaces({}));
    // Art is numbered after the faces: next to one face with id 0 it gets id 1, and their common
    // area reads [0 1]. The text has the same contour as the picture, so only its type can keep it
    // out.
    const PlacedArt picture(kTypeRasterArt, {kRight}), text(kTypeArtText, {kRight});
    const PlacedArt compound(kTypeArtCompound, {kRight, kFarSquare});

    // The runs happen while this table is filled. Points where outlines meet stay as anchors, even
    // on a straight edge: the union of kLeft and kRight keeps 4,0 and 8,0 between 0,0 and 12,0. At
    // the end, the codes 17 and -1 give null, but code 2 gives a list without faces.
    const struct {
        const char* what;
        PlanarMapFaces faces;
        const char* expected;
    } cases[] = {
        {"the union of contours, an open one closed",
         PlanarMapRunPathList(Paths({kLeft, kRight, kFarSquare}), kPlanarUnion, 0, 50),
         "0,0 4,0 8,0 12,0 12,8 8,8 4,8 0,8; 20,0 24,0 24,4 20,4"},
        {"a contour that runs against the one around it is a hole",
         PlanarMapRunPathList(Paths({kLeft, kInner}), kPlanarUnion, 0, 50), "0,0 8,0 8,8 0,8 - 2,2 2,6 6,6 6,2"},
        {"no contours", PlanarMapRunPathList(Paths({}), kPlanarUnion, 0, 50), ""},
        {"what two faces share", PlanarMapRunFaceDepth(*left, *right, kPlanarIntersection, 0, 1000), "4,0 8,0 8,8 4,8"},
        {"holes stay holes", PlanarMapRunFaceDepth(*ring, *right, kPlanarIntersection, 0, 1000),
         "4,0 8,0 8,8 4,8 4,6 6,6 6,2 4,2"},
        {"a face cut by a line", PlanarMapRunSurface(*left, Paths({"-1 4 m 9 4 l"}), kPlanarFaces, 1, 50),
         "0,0 8,0 8,4 0,4 [0]; 0,4 8,4 8,8 0,8 [0]"},
        {"a face cut by an area, of which the rest is left out",
         PlanarMapRunSurface(*left, Paths({kRight}), kPlanarFaces, 1, 50), "0,0 4,0 4,8 0,8 [0]; 4,0 8,0 8,8 4,8 [0]"},
        {"a face without others", PlanarMapRunFaceAndFaces(*left, *one, kPlanarDifference, 0, 50), "0,0 4,0 4,8 0,8"},
        {"a face without any others", PlanarMapRunFaceAndFaces(*left, *none, kPlanarDifference, 0, 50),
         "0,0 8,0 8,8 0,8"},
        {"every face tells what covers it", PlanarMapRunPatchOutline(*both, Paths({kFarSquare}), kPlanarFaces, 0, 50),
         "0,0 4,0 4,8 0,8 [0]; 12,0 12,8 8,8 8,0 [1]; 20,0 24,0 24,4 20,4 [2]; 4,0 8,0 8,8 4,8 [0 1]"},
        {"ids below the limit only", PlanarMapRunPatchOutline(*both, Paths({kFarSquare}), kPlanarFaces, 1, 50),
         "0,0 4,0 4,8 0,8 [0]; 4,0 8,0 8,8 4,8 [0]"},
        {"what two lists share", PlanarMapRunTwoFaceLists(*both, *one, kPlanarIntersection, 0, 50),
         "12,0 12,8 8,8 4,8 4,0 8,0"},
        {"nothing is shared with an empty list", PlanarMapRunTwoFaceLists(*none, *one, kPlanarIntersection, 0, 50), ""},
        {"a picture has an id of its own", PlanarMapRunPatchFaces(*one, picture, kPlanarFaces, 0, 50),
         "12,0 12,8 4,8 4,0 [0 1]"},
        {"the contours of a compound share one", PlanarMapRunPatchFaces(*one, compound, kPlanarFaces, 0, 50),
         "12,0 12,8 4,8 4,0 [0 1]; 20,0 24,0 24,4 20,4 [1]"},
        {"a text takes no part", PlanarMapRunPatchFaces(*one, text, kPlanarFaces, 0, 50), "12,0 12,8 4,8 4,0 [0]"},
        {"code 17 is unknown", PlanarMapRunFaceDepth(*left, *right, 17, 0, 50), "none"},
        {"code -1 too", PlanarMapRunFaceDepth(*left, *right, -1, 0, 50), "none"},
        {"edges are no faces", PlanarMapRunFaceDepth(*left, *right, 2, 0, 50), ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Describe(c.faces), c.expected) << c.what;
}

TEST(PlanarMapRuns, AnswerPiecesOfTheCurvesThemselves)
{
    const std::unique_ptr<FaceRecord> dome(NewFace({kDome})), half(NewFace({"4 -1 m 9 -1 l 9 9 l 4 9 l 4 -1 l"}));
    EXPECT_EQ(Describe(PlanarMapRunPathList(Paths({kDome}), kPlanarUnion, 0, 50)), "0,0 8,0 c 8,4 0,4");
    // The cut at x = 4 halves the curve from 8,0 over 8,4 and 0,4 to 0,0. Halving the sides gives
    // 8,2 and 4,4, halving between those gives 6,3, and the middle of the curve is 4,3. The
    // expected handles are thus exact and not those of a flattened curve.
    EXPECT_EQ(Describe(PlanarMapRunFaceDepth(*dome, *half, kPlanarIntersection, 0, 1)), "4,0 8,0 c 8,2 6,3 4,3");
}

TEST(PlanarMapRuns, KeepNothingOfCurvesThatAreOnePoint)
{
    const Point2D p(2, 2);
    // These curves measure at most 0.00001, less than one engine unit at the scale of small art,
    // 1/65536 or about 0.000015.
    PtrListOfPath2D& paths =
        Paths({kLeft, "3 3 m 3 3.00001 l 3.00001 3 3 3 3 3 c", "1 1 m 1.000001 1 1 1.000001 1 1 c"});
    paths.Append(new Path2D(p));
    EXPECT_EQ(Describe(PlanarMapRunPathList(paths, kPlanarUnion, 0, 50)), "0,0 8,0 8,8 0,8");
}

// Art far from the origin or very large is cut in larger steps.
TEST(PlanarMapRuns, ReachAsFarAsArtDoes)
{
    // In the last case a unit is larger than a point. With a scale of 2^26 / 8e9, the corner at
    // 4e9 falls on exactly 2^25 units and comes back unrounded.
    const struct {
        const char *what, *a, *b, *expected;
    } cases[] = {
        {"far away", "1000000 0 m 1000008 0 l 1000008 8 l 1000000 8 l",
         "1000004 -8 m 1000016 -8 l 1000016 4 l 1000004 4 l", "1000004,0 1000008,0 1000008,4 1000004,4"},
        {"very large", "0 0 m 400000 0 l 400000 400000 l 0 400000 l", "-9 -9 m 300000 -9 l 300000 300000 l -9 300000 l",
         "0,0 300000,0 300000,300000 0,300000"},
        {"as far as points are exact", "0 0 m 67108860 0 l 67108860 9 l 0 9 l", "-9 -9 m 9 -9 l 9 99 l -9 99 l",
         "0,0 9,0 9,9 0,9"},
        {"larger", "0 0 m 8e9 0 l 8e9 8e9 l 0 8e9 l", "-4e9 -4e9 m 4e9 -4e9 l 4e9 4e9 l -4e9 4e9 l",
         "0,0 4e+09,0 4e+09,4e+09 0,4e+09"},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<FaceRecord> a(NewFace({c.a})), b(NewFace({c.b}));
        EXPECT_EQ(Describe(PlanarMapRunFaceDepth(*a, *b, kPlanarIntersection, 0, 50)), c.expected) << c.what;
    }
}

TEST(PlanarMapRuns, CutPatchesAtTheScaleOfTheRunBefore)
{
    // Only the scale is wanted from this run: a page of 612 by 792 leaves 886 in PlanarMapScale,
    // and the patch run below has to keep it.
    PlanarMapRunPathList(Paths({"0 0 m 612 0 l 612 792 l 0 792 l"}), kPlanarUnion, 0, 50);
    // At 886 units to a point, 1.0001 is 886.09 units, which becomes 886 and comes back as 1. At
    // 65536, the scale of so small a face by itself, it would be about 65542.6 units and stay
    // apart from 1.
    const std::unique_ptr<FaceRecordList> faces(NewFaces({"0 0 m 1.0001 0 l 1.0001 1 l"}));
    EXPECT_EQ(Describe(PlanarMapRunPatchOutline(*faces, Paths({}), kPlanarFaces, 0, 50)), "0,0 1,0 1,1 [0]");
    EXPECT_EQ(PlanarMapScale, 886);
}

TEST(PlanarMapRuns, EndWhenTheUserHasCancelledLongWork)
{
    PtrListOfPath2D& grid = Paths({});
    // The 39 level and 39 upright slivers cross one another, which makes the run long enough to
    // ask about cancelling.
    for (int i = 1; i < 40; ++i) {
        const std::string at = std::to_string(i);
        grid.Append(TextContour(("0 " + at + " m 40 " + at + " l 40 " + at + ".5 l").c_str()).Clone());
        grid.Append(TextContour((at + " 0 m " + at + " 40 l " + at + ".5 40 l").c_str()).Clone());
    }
    const ScopedValue<bool (*)()> cancelled(HasUserCancelled, [] { return true; });
    const auto run = [&] { return PlanarMapRunPathList(grid, kPlanarUnion, 0, 50); };
    // Inside a trap the cancelled run ends with a failure. The same run outside any trap, below,
    // has to finish with its faces though the answer to HasUserCancelled is still true.
    EXPECT_EQ(FailureTrap::Run(run), kFailUserCancel);
    EXPECT_TRUE(run()) << "no work that could fail";
}
