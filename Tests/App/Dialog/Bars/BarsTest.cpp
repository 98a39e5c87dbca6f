/*
 * Checks that the view bar and the info bar agree with the document, the tool and the pointer
 * position that they show. Some tests go both ways, from a click in the bar to the camera and from
 * the camera back to the bar. The test of the digits compares the pixels on the screen, because a
 * shift of the columns can be seen nowhere else.
 */
#include "App/Dialog/Bars/DocumentViewBar.h"
#include "App/Dialog/Bars/InfoBar.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/BarsItems.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

using Bars = DocumentFixture;

TEST_F(Bars, TheViewBarSetsAndFollowsTheCamera)
{
    DocumentViewBar& bar = *Doc().bar;
    const PixelRect list = WindowRectOf(GetDlgItem(bar.handle, kViewBarView));
    screen->Click({list.left + 20, list.top + 6})
        .After(20)
        .Click({list.left + 20, list.bottom + 22}); // the second entry
    Wait(100);
    EXPECT_EQ(Doc().viewAngles.horizontal, 180);
    // Now the other way: the camera is set directly, and both lists have to follow.
    Doc().ApplyPreset(35.5f, {90, 0}, 15);
    EXPECT_EQ(bar.GetItem(kViewBarView)->GetValue(), 14);
    EXPECT_EQ(bar.GetItem(kViewBarLens)->GetValue(), 5);
}

TEST_F(Bars, TheInfoBarNamesTheToolOfTheCurrentWindow)
{
    const DialogItem& name = *InfoBar::Find()->GetItem(kInfoBarTool);
    app->SelectPaletteTool(kBoxTool, true);
    EXPECT_EQ(name.GetText(), "Box");
    Choose(kMenuClose);
    EXPECT_EQ(name.GetText(), "");
}

TEST_F(Bars, AToolLentByAKeyIsNamedOnlyWhileTheKeyIsHeldAlsoWhenAPaletteOpensUnderThePointer)
{
    const DialogItem& name = *InfoBar::Find()->GetItem(kInfoBarTool);
    app->SelectPaletteTool(kHandTool, true);
    app->ShowPalette(kRevolvePalette);
    const Window& palette = *app->FindPalette(kRevolvePalette);
    // Taken while the palette is still shown, as the keys that follow hide it.
    const PixelPoint place = MiddleOf(palette.handle);
    Press("Ctrl+R");
    ASSERT_FALSE(palette.IsVisible());
    screen->At(screen->Milliseconds()).Move(place);
    Wait();
    Hold("Ctrl");
    EXPECT_EQ(name.GetText(), "Select");
    LetGo("Ctrl");
    // These keys hold Ctrl too, so the tool is lent again while the palette opens under the
    // pointer. Letting go must still bring back the hand.
    Press("Ctrl+R");
    ASSERT_TRUE(palette.IsVisible());
    EXPECT_EQ(name.GetText(), "Hand");
}

TEST_F(Bars, TheInfoBarsDigitsStayInTheirColumns)
{
    const PixelRect area = WindowRectOf(GetDlgItem(InfoBar::Find()->handle, kInfoBarReadout));
    const auto columnsFor = [&](float x) { // from the right
        InfoBar::Find()->ShowPosition({x, 20, 30});
        std::vector<uint32_t> pixels;
        for (int32_t column = area.right - 1; column >= area.left; --column)
            for (int32_t row = area.top; row < area.bottom; ++row)
                pixels.push_back(screen->PixelAt({column, row}));
        return pixels;
    };
    const std::vector<uint32_t> plain = columnsFor(12.5f);
    // Gives the distance from the left edge to the end of the rightmost column that differs from
    // plain, or 0 if none does. In an area 200 wide and 20 high, a first difference at pixel 3010
    // is in column 150 from the right, which gives 50.
    const auto lastChange = [&](float x) {
        return area.Width() - (std::ranges::mismatch(plain, columnsFor(x)).in1 - plain.begin()) / area.Height();
    };
    EXPECT_LT(lastChange(12.5f + 1), area.Width() / 4) << "the other fields have moved";
    // Compared with 12.5, these add only a sign or digits in front, so they must change nothing as
    // far right as 22.5 does, where the tens digit itself is another.
    for (const float x : {-12.5f, 312.5f, -4312.5f}) {
        EXPECT_GT(lastChange(x), 0) << x;
        EXPECT_LT(lastChange(x), lastChange(22.5f)) << x;
    }
    // So small a number is shown as zero, and must look the same as 0 without a minus.
    EXPECT_TRUE(columnsFor(-0.001f) == columnsFor(0)) << "zero has a sign";
}

TEST_F(Bars, ANewDocumentsBarNamesTheViewTypeThatItShows)
{
    Choose(kMenuNew);
    EXPECT_EQ(Doc().bar->ItemAs<PopupListControl>(kViewBarType).GetSelectedText(), Doc().ViewTypeName());
}

} // namespace
