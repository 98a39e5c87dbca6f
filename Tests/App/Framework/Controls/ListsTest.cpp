/*
 * Tests the two list controls of a dialog, the popup and the list that leaves its drawing to a
 * callback. Both are driven with real clicks and keys as well as through their own methods, and
 * the hits collected by the dialog show which of these count as a user's choice. Input is only
 * scripted at first; it takes effect, and rows are drawn, while Run is working.
 */
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "Resources/ResourceIds.h"
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

namespace {

class DialogLists : public SampleFixture {
protected:
    int32_t OpenHeight() const
    {
        PixelRect rect;
        // Gives the size with the list dropped down, without having to open it.
        SendMessageA(popup.window, CB_GETDROPPEDCONTROLRECT, 0, AsParam(&rect));
        return rect.Height();
    }

    // Has to be declared before the two controls, which are looked up in it when the members are
    // initialised in order.
    SampleDialog& palette = OpenPalette();
    PopupListControl& popup = palette.ItemAs<PopupListControl>(kSamplePopup);
    OwnerDrawList& list = palette.ItemAs<OwnerDrawList>(kSampleList);
};

TEST_F(DialogLists, APopupOffersAMenuAndHitsOnlyWithAnotherEntry)
{
    popup.SetMenu(kChoicesUnits);
    EXPECT_EQ(popup.GetSelectedText(), "Points");
    // Enter confirms the entry that was already chosen, which is no hit.
    screen->Click(palette.Middle(kSamplePopup)).After(20).Key("Enter");
    Run(200);
    EXPECT_TRUE(TakeHits().empty());

    screen->After(600).Click(palette.Middle(kSamplePopup)).After(20).Key("Down");
    screen->Key("Enter");
    Run(900);
    EXPECT_EQ(popup.GetValue(), 2);
    EXPECT_EQ(TakeHits(), std::vector<int>{kSamplePopup});

    popup.SelectText("Milli");
    EXPECT_EQ(popup.GetValue(), 4);
    popup.ClearEntries();
    EXPECT_EQ(popup.GetValue(), 0);
    EXPECT_EQ(popup.GetSelectedText(), "");
}

TEST_F(DialogLists, APopupGrowsByItsEntriesUpToALimit)
{
    EXPECT_FALSE(popup.AppendEntry(9999, "without its menu"));
    const std::string longName(400, 'x');
    for (int entry = 0; entry < 60; ++entry)
        ASSERT_TRUE(popup.AppendEntry(kChoicesFontFamilies, longName));
    // The limit holds for the height: 60 entries would need far more than 460 pixels.
    EXPECT_GT(OpenHeight(), 420);
    EXPECT_LT(OpenHeight(), 460);
    EXPECT_EQ(popup.GetSelectedText(), longName);
}

TEST_F(DialogLists, AListHasItsCallbackDrawARowForEachItemOfItsSource)
{
    int items[3];
    PtrList<int> source;
    list.SetSource(source);
    EXPECT_EQ(list.GetValue(), OwnerDrawList::kNoneSelected);
    for (int& item : items)
        source.Append(&item);

    // Keeps the last state drawn for each row, so repeated painting does no harm.
    std::map<int32_t, bool> drawn;
    list.callback = [&](DialogItem&) {
        drawn[list.row.index] = list.row.isSelected;
        EXPECT_EQ(HeightOf(list.row.rect), 14);
    };
    list.Refill();
    list.SetValue(1);
    Run();
    EXPECT_EQ(drawn, (std::map<int32_t, bool>{{0, false}, {1, true}, {2, false}}));
    EXPECT_EQ(list.GetValue(), 1);
    // Adds row 2 to row 1, which is still selected, so there is no single value to return.
    list.SelectItem(2, true);
    EXPECT_EQ(list.GetValue(), OwnerDrawList::kSeveralSelected);
    list.SetValue(-1);
    EXPECT_EQ(list.GetValue(), OwnerDrawList::kNoneSelected);

    // Rows are 14 pixels high, so y = 35 lies in the third one, from 28 to 42, which has index 2.
    screen->Click(PointIn(list.window, {10, 35}));
    Run();
    EXPECT_EQ(list.GetValue(), 2);
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleList});
    EXPECT_FALSE(list.doubleClicked);
    // The same place again, soon after the first click, makes it a double click.
    screen->Click(PointIn(list.window, {10, 35}));
    Run();
    EXPECT_TRUE(list.doubleClicked);
}

} // namespace
