/*
 * Types text with accents and brackets into an artwork window, exports it as EPS, has the page
 * painted by an interpreter and compares it with the screen pixel by pixel.
 */
#include "App/Document/Export/ExportDocument.h"
#include "App/IO/Streams/FileTypes.h"
#include "Tests/App/Document/PaintedPage.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

using ExportedText = ObjectWindowFixture;

TEST_F(ExportedText, IsPaintedByAnInterpreterAsTheWindowShowsIt)
{
    OpenNewArtwork();
    Use(kTextTool);
    ClickAt({-150, -100});
    Type("Café (Ü)");
    Use(kSelectionTool);
    Front().FinishTextEdit();
    Choose(kMenuDeselectAll);
    ASSERT_TRUE(ExportArtwork(Front(), WindowArt(Front()), FileSpec(folder.Program("a.eps").c_str()), kFileTypeEps,
                              kWriteLM6, kNoPreview));
    ASSERT_NE(folder.Read("a.eps").find("(Caf"), std::string::npos) << "as text, not as outlines";

    const IntRect& sheet = Front().printRect;
    const PaintedPage page(folder, "a.eps", WidthOf(sheet), HeightOf(sheet));
    const PixelPoint middle = At({0, 0});
    // Looks at the lowest byte alone; anything clearly darker than paper counts, soft edges
    // included.
    const auto isInk = [](uint32_t pixel) { return (pixel & 255) < 230; };
    int shown = 0, unlike = 0;
    for (int32_t y = 20; y < 130; ++y) {
        for (int32_t x = -160; x < 200; ++x) {
            const bool isShown = isInk(screen->PixelAt({middle.x + x, middle.y + y}));
            shown += isShown;
            // Both x and y count from the artwork's origin. On the screen that is the middle, on
            // the page it is found by taking off the sheet's left and top.
            unlike += isShown != isInk(page.At(x - sheet.left, y - sheet.top));
        }
    }
    EXPECT_GT(shown, 2000);
    EXPECT_LT(unlike, shown / 10) << "along the edges";
}

} // namespace
