#include "App/Dialog/Bars/DocumentViewBar.h"
#include "App/Dialog/Bars/InfoBar.h"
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
    Doc().ApplyPreset(35.5f, {90, 0}, 15);
    EXPECT_EQ(bar.GetItem(kViewBarView)->GetValue(), 14);
    EXPECT_EQ(bar.GetItem(kViewBarLens)->GetValue(), 5);
}

TEST_F(Bars, TheInfoBarNamesTheToolAndShowsPercentages)
{
    InfoBar& bar = *InfoBar::Find();
    EXPECT_NE(bar.GetItem(kInfoBarTool)->GetText(), "");
    bar.ShowScale({1.5f, 1, 0.25f});
    EXPECT_EQ(bar.GetItem(kInfoBarReadout)->GetText(), "X:150.0%    Y:100.0%    Z:25.0%    ");
}

TEST_F(Bars, ANewDocumentsBarNamesTheViewTypeThatItShows)
{
    Choose(kMenuNew);
    EXPECT_EQ(Doc().bar->ItemAs<PopupListControl>(kViewBarType).GetSelectedText(), Doc().ViewTypeName());
}

} // namespace
