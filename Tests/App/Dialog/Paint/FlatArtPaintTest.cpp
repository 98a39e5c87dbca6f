/*
 * Checks how the colour and light palettes react when a window with flat artwork comes to the
 * front. The colour palette drops its shade and shading items but still applies, undoes and opens
 * the custom colours, while the light palette hides until the document is active again.
 */
#include "App/Art/Artwork.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

using FlatArtPaint = PaletteFixture;

TEST_F(FlatArtPaint, HasNoShadeAndIsAppliedAndUndone)
{
    OpenPalette(kMenuColorPalette, kColorPalette);
    // The shade page is left open on purpose, so the palette has to turn to Fill by itself.
    ClickOn(kPaintShade);
    Choose(kMenuNewArtwork);
    EXPECT_EQ(TextIn(kPaintPageCaption), "Fill");
    for (const int item : {kPaintShade, kPaintShadeMark, kPaintShading, kPaintPreview})
        EXPECT_FALSE(IsWindowVisible(GetDlgItem(palette, item))) << item;

    Draw("0 0 m 40 0 L 40 40 L 0 0 L z");
    Front()->DoCommand(Front()->NewSelectAllCommand());
    // Looks the index up at each call, as applying or undoing may give the object another entry.
    const auto fill = [&] {
        return (*Doc().scene->attributeTable)[Front()->GetArtwork()->children[0]->GetAttrIndex()].fillColor;
    };
    const ColorValue before = fill();
    ClickOn(kPaintFirstKind + 3);
    Enter(kPaintCyan + 1, "50");
    SavePicture("ColorOfFlatArt");
    ClickOn(kPaintApply);
    EXPECT_TRUE(fill().Equals(ColorValue::Process(0.5f, 0, 0, 0)));
    Choose(kMenuUndo);
    EXPECT_TRUE(fill().Equals(before));

    InNextDialog([&](WindowHandle dialog) { ClickItem(dialog, Dialog::kCancelItem); });
    Choose(kMenuCustomColors);
}

TEST_F(FlatArtPaint, TheLightsStepAsideForItsWindow)
{
    OpenPalette(kMenuLightPalette, kLightPalette);
    Choose(kMenuNewArtwork);
    EXPECT_FALSE(IsWindowVisible(palette));
    Activate(Doc());
    EXPECT_TRUE(IsWindowVisible(palette));
}

} // namespace
