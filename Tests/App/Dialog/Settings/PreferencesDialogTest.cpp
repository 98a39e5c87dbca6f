/*
 * Runs the Preferences dialog from the menu and checks what remains after OK, after a restart and
 * after Esc. The steps inside the dialog are handed over first, since they run once the menu
 * command opens it.
 */
#include "App/Dialog/Settings/PreferencesDialog.h"

#include "App/Framework/Services/Alerts.h"
#include "Resources/StringIds.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

using PreferencesDialogs = DocumentFixture;

TEST_F(PreferencesDialogs, WhatIsSavedShowsAtOnceAndAfterTheNextStart)
{
    const std::vector<uint32_t> withAxes = ViewPixels();
    InNextDialog([&](WindowHandle dialog) {
        SavePicture("Preferences");
        // Entries count from 1 here, hence the + 1 on the unit.
        PickEntry(dialog, 13, kUnitInches + 1);
        FillIn(dialog, 19, "0");
        // The answer must be ready before Enter raises the alert. The refused 0 ends up as 1 in
        // undoLevels.
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_TRUE(WasTold(kStringsErrors, kErrorUndoLevelsRange));
        ClickItem(dialog, 14);
        ClickItem(dialog, Dialog::kOkItem);
    });
    Choose(kMenuPreferences);
    EXPECT_GT(PixelsUnlike(withAxes), 0);
    EXPECT_EQ(StalePixels(), 0);
    End();
    Start();
    EXPECT_EQ(std::tuple(preferences.unit, preferences.undoLevels, preferences.viewOption),
              std::tuple(kUnitInches, 1, 0));
    EXPECT_NEAR(preferences.arrowStep, 1, 0.001) << "the same length in another unit";
}

TEST_F(PreferencesDialogs, CancelPutsBackEvenTheDefaults)
{
    preferences.undoLevels = 77;
    preferences.objectsPaletteRect = {1, 2, 300, 400};
    InNextDialog([&](WindowHandle dialog) {
        ClickItem(dialog, 10);
        // The defaults reach the live preferences while the dialog is still open, so Esc has to
        // restore the earlier values.
        EXPECT_EQ(preferences.undoLevels, 5);
        Press("Esc");
    });
    Choose(kMenuPreferences);
    EXPECT_EQ(preferences.undoLevels, 77);
    EXPECT_EQ(preferences.objectsPaletteRect, (IntRect{1, 2, 300, 400}));
}

} // namespace
