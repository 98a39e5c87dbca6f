/*
 * Checks that selection marks stand out on the screen and disappear without a trace. The window's
 * pixels are read before and after an action, or during a drag, and the smallest change among the
 * changed pixels is held against a threshold. The actions run in order on one document, so each
 * finds what the former left selected, drawn or typed.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

// Turned to black this gray changes by 129, to white by 126, both above kClearlySeen. Inverted it
// becomes 126, a change of 3, so a mark made by plain inversion would fail here.
constexpr float kMiddleGray = 129.0f / 255; // as the front of a new solid
constexpr int kClearlySeen = 100;           // of 255

class Marks : public ObjectWindowFixture {
public:
    // The channel that changes most, of the pixel that changes least among those that do.
    int LeastChangeSince(const std::vector<uint32_t>& earlier)
    {
        const std::vector<uint32_t> now = ViewPixels();
        int least = 255;
        for (std::size_t i = 0; i < now.size(); ++i) {
            int change = 0;
            for (const int shift : {0, 8, 16})
                change = std::max(change, std::abs(int(now[i] >> shift & 255) - int(earlier[i] >> shift & 255)));
            // Pixels that did not change are passed over, or their 0 would be the least.
            least = change ? std::min(least, change) : least;
        }
        // Without this case least would still be 255 after no change at all and pass for a very
        // clear mark.
        return now == earlier ? 0 : least;
    }

    void DrawSquare(const ColorValue& fill, const ColorValue& stroke)
    {
        Draw(kRectangleTool, {-100, 100}, {100, -100});
        PaintAttributeTable& table = *Front().GetArtworkAttributes();
        Items()[Items().Count() - 1]->SetAttrIndex(&table, table.AddFillStroke(fill, stroke, 1), false);
        Use(kSelectionTool);
        Choose(kMenuDeselectAll);
        Front().FlushView();
        Wait();
    }
};

TEST_F(Marks, AreSeenBeforeMiddleGrayAndLeaveNothingBehind)
{
    OpenNewArtwork();
    DrawSquare(ColorValue::Gray(kMiddleGray), ColorValue::Gray(kMiddleGray));
    int inDrag = 0;
    const auto drag = [&](const Point2D& from, const Point2D& to) {
        const std::vector<uint32_t> before = ViewPixels();
        // The comparison runs within DragThrough, and inDrag carries its result out.
        DragThrough({At(from), At(to)}, 0, [&, before] { inDrag = LeastChangeSince(before); });
        return inDrag;
    };
    const auto doing = [this](const std::function<void()>& act) {
        const std::vector<uint32_t> before = ViewPixels();
        act();
        return LeastChangeSince(before);
    };
    // The order matters: the frame selects the square that is then deselected, and the letter
    // typed after the caret is what the last entry selects.
    const std::pair<const char*, std::function<int()>> marks[] = {
        {"a frame around what is to be selected",
         [&] {
             return drag({-120, 50}, {30, -30});
         }},
        {"what is selected", [&] { return doing([&] { Choose(kMenuDeselectAll); }); }},
        {"an outline on its way",
         [&] {
             return drag({0, 0}, {20, 10});
         }},
        {"a shape that is drawn",
         [&] {
             Use(kEllipseTool);
             return drag({-50, 50}, {50, -50});
         }},
        {"the caret",
         [&] {
             Use(kTextTool);
             const int seen = doing([&] { ClickAt({-60, 0}); });
             Type("A"); // it begins to blink anew
             return seen;
         }},
        {"selected text", [&] { return doing([&] { Choose(kMenuSelectAll); }); }},
    };
    for (const auto& [what, show] : marks) {
        EXPECT_GE(show(), kClearlySeen) << what;
        SavePicture(std::string("mark-") + what);
        EXPECT_EQ(StalePixelsInFront(), 0) << what;
    }
}

TEST_F(Marks, TellABlackStrokeFromNone)
{
    OpenNewArtwork();
    const struct {
        ColorValue stroke;
        uint32_t marked;
    } cases[] = {{ColorValue(), 0x336EB8}, {ColorValue::Gray(0), 0xCC9147}};
    for (const auto& c : cases) {
        DrawSquare(ColorValue(), c.stroke);
        Choose(kMenuSelectAll);
        // The point lies on the upper edge of the square. The two expected colors add up to
        // 0xFFFFFF, so the mark on black is the inverse of the one without a stroke.
        EXPECT_EQ(screen->PixelAt(At({0, 100})) & 0xFFFFFF, c.marked);
        Press("Delete");
    }
}

} // namespace
