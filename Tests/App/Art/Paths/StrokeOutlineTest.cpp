/*
 * Checks that MakeStrokeOutline turns the stroke of art into filled art that covers the same area.
 * The main tests paint the stroked art first and the outline afterwards, and count the places
 * where the two pages differ; the order matters because making the outline takes the stroke away
 * from its source. Other tests check what source and outline look like afterwards, when no outline
 * is made, and that a lack of memory leaves the source as it was. The art refers to its paint by
 * an index into a PaintAttributeTable.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

namespace {

constexpr float kWidth = 6;
constexpr int kMiterJoin = 0, kRoundJoin = 1;

// Black strokes on orange fills.
int32_t AddPaint(PaintAttributeTable& attributes, float width = kWidth, int cap = 0, Pattern* pattern = nullptr)
{
    auto* const paint = new PaintAttribute;
    paint->fillColor = ColorValue::Process(0, 0.5f, 1, 0);
    paint->strokeColor.SetPattern(pattern);
    paint->lineWidth = width;
    paint->lineJoin = kMiterJoin;
    paint->lineCap = cap;
    return attributes.AddUnique(paint);
}

std::string Paint(Art& art, PaintAttributeTable& attributes)
{
    PagePort page;
    DrawMode mode = kDrawPaint;
    art.DrawToPort(page, attributes, mode, nullptr);
    return page.Painted();
}

// Counts the places where two painted pages differ. The pages must be equally long, as the loop
// goes by the length of the first alone.
int CountDifferences(const std::string& a, const std::string& b)
{
    int count = 0;
    for (std::size_t i = 0; i < a.size(); ++i)
        count += a[i] != b[i];
    return count;
}

// As on a round surface.
void Smooth(Art& outline)
{
    outline.ForEachOfType(
        [](Art& part) {
            // The cast holds because only parts of type kTypeArtPath are visited.
            Path2D& contour = static_cast<ArtPath&>(part).path;
            // The mark comes before the fit, so that the contour already counts as warped when it
            // is rebuilt.
            contour.flags |= kPathWarped;
            contour.RebuildByFitting(0.1f);
            return 0;
        },
        kTypeArtPath);
}

TEST(StrokeOutline, CoversWhatTheStrokeCovers)
{
    const struct {
        const char* what;
        int cap;
        int differences; // along curves
        const char* contour;
        // The tip at 25 14 has sides that rise or fall by 9 over 20, so the sine of half its angle
        // is 9 / 21.93 = 0.41 and its miter is 1 / 0.41 = 2.44 times the line width. A limit of
        // 2.5 keeps the point, one of 2.3 cuts it off.
        float miterLimit = 4;
        // Segments are counted without the starting point, so 1 is the side from 10 30 to 30 30;
        // -1 leaves none out.
        int leftOut = -1; // a segment without a stroke
    } cases[] = {
        {"a square", 0, 0, "10 10 m 10 30 L 30 30 L 30 10 L 10 10 L z"},
        {"the other way round", 0, 0, "10 10 m 30 10 L 30 30 L 10 30 L 10 10 L z"},
        {"a circle", 0, 8,
         "10 20 m 10 25.52 14.48 30 20 30 c 25.52 30 30 25.52 30 20 c 30 14.48 25.52 10 20 10 c "
         "14.48 10 10 14.48 10 20 c z"},
        {"a line", 0, 0, "5 10 m 35 10 L"},
        {"with round ends", 1, 4, "10 10 m 30 10 L"},
        {"with square ends", 2, 0, "10 10 m 30 10 L"},
        {"a corner with round ends", 1, 4, "30 30 m 30 10 L 10 10 L"},
        {"turning the other way", 1, 4, "10 10 m 30 10 L 30 30 L"},
        {"an open corner", 0, 0, "5 10 m 30 10 L 30 35 L"},
        {"a wave", 0, 4, "5 20 m 15 40 25 0 35 20 c"},
        {"a blunt corner", 0, 0, "5 10 m 20 10 L 35 20 L"},
        {"an end shortly behind a corner", 0, 0, "5 10 m 30 10 L 30 11 L"},
        {"an open square", 0, 0, "10 10 m 10 30 L 30 30 L 30 10 L 10 10 L"},
        {"a tip within the limit", 0, 4, "5 5 m 25 14 L 5 23 L", 2.5f},
        {"a tip beyond it", 0, 4, "5 5 m 25 14 L 5 23 L", 2.3f},
        {"three sides of a square", 0, 0, "10 10 m 10 30 L 30 30 L 30 10 L 10 10 L z", 4, 1},
    };
    for (const auto& c : cases) {
        PaintAttributeTable attributes;
        const std::unique_ptr<ArtPath> path(NewPath(c.contour));
        const int32_t paint = AddPaint(attributes, kWidth, c.cap);
        attributes.Edit(paint).miterLimit = c.miterLimit;
        if (c.leftOut >= 0) {
            // The segment carries one mark, and the path another that tells of such segments, so
            // both are set together.
            path->path.segments[c.leftOut]->flags |= kSegNoStroke;
            path->path.flags |= kPathHasNoStroke;
        }
        path->SetAttrIndex(&attributes, paint, false);
        // Without a fill the path paints its stroke alone, which is all that the outline has to
        // cover.
        path->ClearFlags(kArtFilled);
        const std::string stroke = Paint(*path, attributes);
        bool changed = false;
        const std::unique_ptr<Art> outline(path->MakeStrokeOutline(attributes, changed, false));
        ASSERT_TRUE(outline) << c.what;
        EXPECT_LE(CountDifferences(Paint(*outline, attributes), stroke), c.differences) << c.what;

        // Refitting may move the edges a little, but the page must stay within the same number of
        // differences from the original stroke.
        Smooth(*outline);
        EXPECT_LE(CountDifferences(Paint(*outline, attributes), stroke), c.differences) << c.what << ", smoothed";
    }
}

// As a coast that the horizon of a globe cuts.
TEST(StrokeOutline, StaysAsWideWhereItIsCut)
{
    PaintAttributeTable attributes;
    const std::unique_ptr<ArtPath> path(NewPath("25 12 m 13 35 L 20 31 L 15 6 L 20 18 L 25 12 L z"));
    const int32_t paint = AddPaint(attributes, 4);
    attributes.Edit(paint).lineJoin = kRoundJoin;
    path->SetAttrIndex(&attributes, paint, false);
    bool changed = false;
    const std::unique_ptr<Art> outline(path->MakeStrokeOutline(attributes, changed, false));
    // The round join at 25 12 reaches 25 + 2 = 27 with half the line width, which is just where
    // the region ends.
    const TextContour seen("0 0 m 0 40 L 27 40 L 27 0 L 0 0 L z");
    const std::unique_ptr<Art> cut(outline->ClipToRegion(seen, nullptr, nullptr, false));
    const std::string before = Paint(*cut, attributes);
    Smooth(*cut);
    EXPECT_LE(CountDifferences(Paint(*cut, attributes), before), 4);
}

TEST(StrokeOutline, HasTheDashesOfTheStroke)
{
    // Corners lie at 20, 40 and 60 along this contour of length 80. Dashes of 10 with gaps of 5
    // run from 30 to 40 and from 60 to 70, so one ends and one begins exactly at a corner.
    constexpr char kSquare[] = "10 10 m 10 30 L 30 30 L 30 10 L 10 10 L z";
    constexpr char kCircle[] = "10 20 m 10 25.52 14.48 30 20 30 c 25.52 30 30 25.52 30 20 c 30 14.48 25.52 10 20 10 c "
                               "14.48 10 10 14.48 10 20 c z";
    const struct {
        const char* what;
        // Lengths of dashes and gaps in turn, repeated along the contour. A single 5 means 5 on
        // and 5 off; in 3, 0, 3, 5 the gap of 0 joins two dashes into one of 6.
        std::vector<float> dashes;
        // How far into the pattern the contour begins. With 8 on and 4 off, 10 starts 2 into the
        // gap, and -3 is the same as 9. With dots every 10, a phase of 4 puts the first one 6
        // along the line, at x = 10, and the next at 20 and 30.
        float phase;
        int cap;
        int differences; // along curves
        std::vector<const char*> contours;
    } cases[] = {
        {"on and off", {8, 4}, 0, 0, 0, {"4 10 m 36 10 L"}},
        {"an odd number alternates", {5}, 0, 0, 0, {"4 10 m 36 10 L"}},
        {"begun inside", {8, 4}, 10, 0, 0, {"4 10 m 36 10 L"}},
        {"begun before", {8, 4}, -3, 0, 0, {"4 10 m 36 10 L"}},
        {"gaps without length", {3, 0, 3, 5}, 0, 0, 0, {"4 10 m 36 10 L"}},
        {"no gaps", {3, 0}, 0, 0, 0, {"4 10 m 36 10 L"}},
        {"too fine to see", {0.004f, 0.004f}, 0, 0, 0, {"4 10 m 36 10 L"}},
        {"square dots", {0, 10}, 4, 2, 0, {"4 10 m 36 10 L"}},
        {"round dots", {0, 10}, 4, 1, 0, {"4 10 m 36 10 L"}},
        {"round the corners", {10, 5}, 1, 0, 0, {kSquare}},
        {"up to a corner", {10, 5}, 0, 0, 0, {kSquare}},
        {"one across the start", {10, 10}, 5, 0, 0, {kSquare}},
        {"longer than the contour", {200, 5}, 0, 0, 0, {kSquare}},
        {"a gap without end", {1, 200}, 1, 0, 0, {kSquare}},
        {"a wave", {7, 4}, 2, 0, 8, {"5 20 m 15 40 25 0 35 20 c"}},
        {"a circle of dots", {0, 8}, 2, 1, 12, {kCircle}},
        {"contours that run either way",
         {9, 5},
         0,
         0,
         0,
         {"5 5 m 5 35 L 35 35 L 35 5 L 5 5 L z", "15 15 m 25 15 L 25 25 L 15 25 L 15 15 L z"}},
    };
    for (const auto& c : cases) {
        PaintAttributeTable attributes;
        const int32_t paint = AddPaint(attributes, kWidth, c.cap);
        attributes.Edit(paint).SetDash(c.phase, c.dashes.data(), static_cast<int32_t>(c.dashes.size()));
        std::unique_ptr<Art> art(NewPath(c.contours[0]));
        if (c.contours.size() > 1) {
            auto* const compound = new ArtCompound;
            // The first path has to leave the pointer before the compound is put there, or reset
            // would delete a path that the compound holds.
            compound->AppendNew(art.release());
            for (std::size_t i = 1; i < c.contours.size(); i++)
                compound->AppendNew(NewPath(c.contours[i]));
            art.reset(compound);
        }
        art->SetAttrIndex(&attributes, paint, false);
        art->ClearFlagsDeep(kArtFilled);
        const std::string stroke = Paint(*art, attributes);
        bool changed = false;
        const std::unique_ptr<Art> outline(art->MakeStrokeOutline(attributes, changed, false));
        // Where no dash falls on the contour, as with a gap of 200 on a length of 80, there may be
        // no outline. The art has neither fill nor stroke by then and paints the empty page to
        // compare with.
        const std::string area = Paint(outline ? *outline : *art, attributes);
        EXPECT_LE(CountDifferences(stroke, area), c.differences) << c.what << "\n" << stroke << "\n" << area;
        // The stroke must be gone at every level of the art, even if no outline came of it.
        EXPECT_FALSE(art->GetFlagsDeep() & kArtStroked) << c.what;
    }
}

TEST(StrokeOutline, LeavesThePathItsFill)
{
    PaintAttributeTable attributes;
    const int32_t paint = AddPaint(attributes);
    for (const bool isClosed : {true, false}) {
        // A closed and an open path differ in the type of their outline, so both are tried.
        const std::unique_ptr<ArtPath> path(isClosed ? NewSquare(0, 0) : NewPath("0 0 m 10 0 L 10 10 L"));
        path->SetAttrIndex(&attributes, paint, false);
        // The lock has to pass on to the outline, whereas kArtBecomesOutline must not show up on
        // its parts.
        for (const uint32_t flag : {kArtBecomesOutline, kArtLocked})
            path->SetFlags(flag);
        bool changed = false;
        const std::unique_ptr<Art> outline(path->MakeStrokeOutline(attributes, changed, false));
        ASSERT_TRUE(outline);
        EXPECT_TRUE(changed);
        EXPECT_EQ(path->flags & kArtPainted, kArtFilled);
        // The path now refers to an entry with the old fill and no stroke color, while the entry
        // it had before is still there unchanged to compare with.
        EXPECT_TRUE(attributes[path->attrIndex].fillColor.Equals(attributes[paint].fillColor));
        EXPECT_EQ(attributes[path->attrIndex].strokeColor.kind, kColorNone);

        // The stroke of a closed path has an outer and an inner border, which takes a compound;
        // that of an open path has one border running all the way round.
        EXPECT_EQ(outline->GetType(), isClosed ? kTypeArtCompound : kTypeArtPath);
        EXPECT_TRUE(outline->flags & kArtStrokeOutline);
        EXPECT_TRUE(outline->flags & kArtFilled);
        EXPECT_TRUE(outline->IsLocked());
        EXPECT_TRUE(attributes[outline->GetAttrIndex()].fillColor.Equals(attributes[paint].strokeColor));
        outline->ForEachOfType(
            [&](Art& part) {
                const Path2D& contour = static_cast<ArtPath&>(part).path;
                EXPECT_EQ(part.flags & (kArtPainted | kArtBecomesOutline), kArtFilled);
                // A filled outline needs closed contours, so each part must both end where it
                // starts and be marked as closed.
                EXPECT_EQ(contour.GetEndPoint(), contour.start);
                EXPECT_TRUE(contour.flags & kPathClosed);
                EXPECT_TRUE(part.IsLocked());
                return 0;
            },
            kTypeArtPath);
    }
}

TEST(StrokeOutline, GuidesHaveNone)
{
    PaintAttributeTable attributes;
    const int32_t paint = AddPaint(attributes);
    ArtList guides;
    guides.Append(NewSquare(0, 0));
    guides.Append(new ArtCompound);
    static_cast<ArtCompound*>(guides[1])->AppendChild(NewSquare(0, 0));
    for (Art* guide : guides) {
        guide->SetAttrIndex(&attributes, paint, false);
        // The deep call also marks the square inside the compound, so that both a single path and
        // a group are guides throughout.
        guide->SetFlagsDeep(kArtStroked | kArtGuide);
        bool changed = false;
        EXPECT_EQ(guide->MakeStrokeOutline(attributes, changed, false), nullptr);
        // Besides giving no outline, the call must leave the stroke in place and report no change.
        EXPECT_TRUE(!changed && (guide->flags & kArtStroked));
    }
}

TEST(StrokeOutline, IsMadeOnlyWhereThereIsAStroke)
{
    Pattern* const pattern = new Pattern("dots");
    const struct {
        const char* what;
        const char* contour;
        float width;
        bool hasPattern, patternOnly;
        // What is expected: an outline, a report of a change, and a path that still has its
        // stroke. These do not always go together, since a single point gives no outline and keeps
        // its stroke but reports a change.
        bool made, changed, stroked;
    } cases[] = {
        {"a plain stroke", "0 0 m 10 0 L", 2, false, false, true, true, false},
        {"no stroke", "0 0 m 10 0 L", -1, false, false, false, false, false},
        {"a stroke that no one sees", "0 0 m 10 0 L", 0.005f, false, false, false, false, false},
        {"a plain one where patterns are wanted", "0 0 m 10 0 L", 2, false, true, false, false, true},
        {"a pattern", "0 0 m 10 0 L", 2, true, true, true, true, false},
        {"a single point", "0 0 m", 2, false, false, false, true, true},
    };
    for (const auto& c : cases) {
        PaintAttributeTable attributes;
        const std::unique_ptr<ArtPath> path(NewPath(c.contour));
        path->SetAttrIndex(&attributes, AddPaint(attributes, c.width, 0, c.hasPattern ? pattern : nullptr), false);
        // A negative width marks the case without a stroke; the flag has to go after the paint is
        // set.
        if (c.width < 0)
            path->ClearFlags(kArtStroked);
        bool changed = false;
        const std::unique_ptr<Art> outline(path->MakeStrokeOutline(attributes, changed, c.patternOnly));
        EXPECT_EQ(outline != nullptr, c.made) << c.what;
        EXPECT_EQ(changed, c.changed) << c.what;
        EXPECT_EQ((path->flags & kArtStroked) != 0, c.stroked) << c.what;
    }
    // The pattern serves all cases, so it is released only after the last table that refers to it
    // is gone.
    pattern->Release();
}

TEST(StrokeOutline, IsWholeOrNothing)
{
    const unsigned before = CountArtObjects();
    const struct {
        const char* contour;
        int dashCount;
    } cases[] = {{"0 0 m 0 10 L 10 10 L 0 0 L z", 0}, {"0 0 m 10 0 L 10 10 L", 0}, {"0 0 m 0 10 L 10 10 L 0 0 L z", 2}};
    for (const auto& c : cases)
        for (int successes = 0;; ++successes) {
            PaintAttributeTable attributes;
            const int32_t paint = AddPaint(attributes);
            const float dashes[] = {5, 4};
            attributes.Edit(paint).SetDash(0, dashes, c.dashCount);
            const std::unique_ptr<ArtPath> path(NewPath(c.contour));
            path->SetAttrIndex(&attributes, paint, false);
            bool changed = false;
            // Set up only now, so that the preparations above cannot fail.
            AllocationFault fault(successes);
            const std::unique_ptr<Art> outline(path->MakeStrokeOutline(attributes, changed, false));
            // The index of the attributes can do without memory.
            EXPECT_TRUE(outline || fault.Struck());
            // Without an outline the path must keep both its stroke and its paint; with one it
            // must have given up both. A half-changed path would lose its stroke for good.
            EXPECT_EQ(path->flags & kArtStroked, outline ? 0u : uint32_t{kArtStroked});
            EXPECT_EQ(path->attrIndex == paint, outline == nullptr);
            if (!fault.Struck())
                break;
        }
    EXPECT_EQ(CountArtObjects(), before);
}

} // namespace
