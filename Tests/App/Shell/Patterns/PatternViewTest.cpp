/*
 * Checks that the vector view paints a pattern onto solids, by counting pixels near its colours.
 * AddPatternedSolids builds the pattern and gives it to a box and a ball; the tests then choose
 * the view and count.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Document/DocumentFixture.h"

#include <algorithm>

namespace {

// Pixels that the two solids cover from the front: a face of 100 by 100 and a disc of radius 50,
// about 17850 together.
constexpr double kArea = 100 * 100 + 3.14 * 50 * 50;
// The gray is the 0.8 of the pattern's own colour, as 0.8 * 255 = 204 = 0xCC.
constexpr uint32_t kYellow = 0xFFFF00, kGray = 0xCCCCCC;

class PatternView : public DocumentFixture {
public:
    // A black square on yellow, a quarter of its tile, on a box and a ball.
    void AddPatternedSolids()
    {
        AddBox({-80, 0, 0});
        AddSphere({80, 0, 0});
        PaintAttributeTable& table = *Doc().scene->attributeTable;
        const auto square = [&](float corner, float size, const ColorValue& color) {
            ArtPath* const path = NewSquare(corner, corner, size);
            path->SetFlags(kArtFilled);
            path->attrIndex = table.AddForColor(color);
            return path;
        };
        pattern = new Pattern("Checks");
        pattern->tileBounds = {0, 0, 10, 10};
        // The later child lies on top: a black square of 5 by 5 on a yellow one of 10 by 10. This
        // leaves 75 of 100 parts yellow, the 3/4 that the tests expect.
        pattern->artwork =
            NewGroup({square(0, 10, ColorValue::Process(0, 0, 1, 0)), square(2, 5, ColorValue::Gray(0))});
        ColorValue color = ColorValue::Gray(0.8f);
        color.SetPattern(pattern);
        // Gives up this function's own hold. The member is used later as a plain pointer, so the
        // colour in the table must keep the pattern alive.
        pattern->Release();
        patterned = table.AddForColor(color);
        for (const int index : {0, 1})
            Object(index).SetAttrIndex(&table, patterned, false);
    }

    int PixelsNear(uint32_t color)
    {
        return int(std::ranges::count_if(ViewPixels(), [=](uint32_t pixel) {
            const auto isNear = [=](int shift) {
                return std::abs(int(pixel >> shift & 255) - int(color >> shift & 255)) < 24;
            };
            return isNear(0) && isNear(8) && isNear(16);
        }));
    }

    Pattern* pattern = nullptr;
    int32_t patterned = 0;
};

} // namespace

TEST_F(PatternView, TheVectorViewShowsTheTiles)
{
    AddPatternedSolids();
    ChooseViewType(kViewNameVector);
    SavePicture("pattern-front");
    EXPECT_NEAR(PixelsNear(kYellow), kArea * 3 / 4, kArea / 50);
    Choose(kMenuOffAxisView);
    Choose(kMenuZoomIn);
    SavePicture("pattern-turned");
    // Turned and enlarged, the yellow alone must cover more than both solids did from the front.
    EXPECT_GT(PixelsNear(kYellow), kArea);
}

// Painting the black square with the pattern that contains it would never end if followed. The
// square must show the plain gray instead, about a quarter of the area, while the yellow stays as
// it was.
TEST_F(PatternView, APatternThatIsPaintedWithItselfShowsItsColourThere)
{
    AddPatternedSolids();
    ArtPath& dot = static_cast<ArtPath&>(*pattern->artwork->children[1]);
    dot.attrIndex = patterned;
    ChooseViewType(kViewNameVector);
    EXPECT_NEAR(PixelsNear(kYellow), kArea * 3 / 4, kArea / 50);
    EXPECT_GT(PixelsNear(kGray), kArea / 5);
}
