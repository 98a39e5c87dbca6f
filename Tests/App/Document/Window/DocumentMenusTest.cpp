/*
 * Selects, groups, hides, locks and duplicates three cubes by menu commands, and checks which
 * commands are offered in each state and what they do. Offered boils the state of a dozen menu
 * items down to one line of words, so a whole sequence of steps fits into a table. Further tests
 * cover sequences, help mode and imported colours, where commands are withheld, only explained or
 * taken back.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

class DocumentMenus : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        // The cubes are 100 wide and get the numbers 0 to 2 from left to right, with gaps of 50
        // between them.
        for (const float x : {-150, 0, 150})
            AddBox({x, 0, 0});
    }

    // Hits the lower edge, 20 left of the middle: cube 0 is clicked at -170, -50.
    void ClickCube(int cube) { Click(OnScreen({150.0f * static_cast<float>(cube - 1) - 20, -50, 0})); }

    std::string Offered()
    {
        constexpr std::pair<int16_t, const char*> kItems[] = {
            {kMenuClear, "clear"},        {kMenuSelectAll, "all"},      {kMenuDeselectAll, "none"},
            {kMenuHideOthers, "others"},  {kMenuShowAll, "show"},       {kMenuGroup, "group"},
            {kMenuUngroup, "ungroup"},    {kMenuLockSelection, "lock"}, {kMenuUnlockAll, "unlock"},
            {kMenuBringToFront, "front"}, {kMenuMapArtwork, "map"},     {kMenuTransformAgain, "again"},
        };
        std::string names;
        // The words come in the order of the table, not of the menus, and the expected strings
        // must keep to it.
        for (const auto& [item, name] : kItems)
            if (CanChoose(item))
                names += (names.empty() ? "" : " ") + std::string(name);
        return names;
    }
};

TEST_F(DocumentMenus, OfferWhatTheSelectionAllows)
{
    EXPECT_EQ(Offered(), "all");
    ClickCube(0);
    EXPECT_EQ(Offered(), "clear all none others lock front map");
    // The steps build on each other, so they can't be reordered. Grouping cubes 1 and 2 leaves a
    // single object 1. The duplicate of cube 0 then becomes object 2, and ungrouping makes four
    // objects, of which the last two are selected.
    const struct {
        int16_t command;
        const char* selected;
        const char* offered;
    } steps[] = {
        {kMenuInvertSelection, "12", "clear all none others group lock front"},
        {kMenuGroup, "1", "clear all none others ungroup lock front"},
        {kMenuHideOthers, "1", "clear all none show ungroup lock front"},
        {kMenuShowAll, "0", "clear all none others lock front map"},
        {kMenuLockSelection, "0", "all none others unlock"},
        {kMenuUnlockAll, "0", "clear all none others lock front map"},
        {kMenuDuplicate, "2", "clear all none others lock front map again"},
        {kMenuSelectAll, "012", "clear none group ungroup lock again"},
        {kMenuUngroup, "23", "clear all none others group lock front again"},
    };
    for (const auto& step : steps) {
        Choose(step.command);
        EXPECT_EQ(Selected(), step.selected) << step.command;
        EXPECT_EQ(Offered(), step.offered) << step.command;
        EXPECT_EQ(StalePixels(), 0) << step.command;
    }
}

TEST_F(DocumentMenus, OfferToShowAndUnlockMembersOfGroups)
{
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    Choose(kMenuDeselectAll);
    GGroup& group = static_cast<GGroup&>(Object(0));
    Object3D& member = *group.children[0];
    const std::tuple<int16_t, int16_t, int16_t> steps[] = {{kMenuHideSelection, kMenuShowSelection, kMenuShowAll},
                                                           {kMenuLockSelection, kMenuUnlockSelection, kMenuUnlockAll}};
    const auto selectMember = [&] { // also when it is hidden, as the Objects palette can
        member.Select(1, 0);
        // Selecting the member directly does not go through a command, so the counts are renewed
        // by hand, from the group outwards to the scene.
        group.Recount();
        Doc().scene->Recount();
    };
    for (const auto& [set, clearSelected, clearAll] : steps) {
        selectMember();
        Choose(set);
        EXPECT_TRUE(member.IsHidden() || member.IsLocked());
        // Selected once more, so that the next check does not depend on whether hiding or locking
        // has ended the selection.
        selectMember();
        EXPECT_TRUE(CanChoose(clearSelected));
        Choose(kMenuDeselectAll);
        // The command for the selection needs a selected member, while the one for everything
        // works without.
        EXPECT_FALSE(CanChoose(clearSelected));
        Choose(clearAll);
        EXPECT_FALSE(member.IsHidden() || member.IsLocked());
    }
}

TEST_F(DocumentMenus, ADuplicateIsRepeatedUntilTheHistoryIsCleared)
{
    ClickCube(1);
    Choose(kMenuDuplicate);
    EXPECT_EQ(MenuText(kMenuUndo), "Undo Duplicate");
    Choose(kMenuTransformAgain);
    ASSERT_EQ(ObjectCount(), 5);
    // A duplicate is moved by 50 to the right and 50 down. Cube 1 begins at x = -50, its copy at 0
    // and the repeated one at 50; their lower edges are at -50, -100 and -150.
    EXPECT_EQ(Describe(Object(4).Bounds()), "50 -150 -50 to 150 -50 50");
    // The repetition goes with the history, not only the undo.
    Doc().ClearUndo();
    EXPECT_FALSE(CanChoose(kMenuTransformAgain));
    EXPECT_FALSE(CanChoose(kMenuUndo));
}

TEST_F(DocumentMenus, WhileASequenceIsSetUpThingsCanOnlyBeMoved)
{
    ClickCube(1);
    // This move gives the program something to repeat, which is why "again" is still offered
    // below.
    Press("Up");
    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorSequenceBegun));
    EXPECT_EQ(Offered(), "all none front again");
    EXPECT_FALSE(CanChoose(kMenuUndo) || CanChoose(kMenuSaveAs) || Doc().CanUseTool(kBoxTool));
    // The key must not get past the disabled menu item: there are still three objects afterwards.
    Press("Backspace");
    Press("Right");
    EXPECT_EQ(ObjectCount(), 3);
    // Only the step to the right, made since the sequence began, is in the motion; the earlier
    // step up is not.
    EXPECT_EQ(TransformPoint3({}, Object(1).motion->all), Vector3(1, 0, 0));
    AnswerAlert(kAlertYes);
    // The shortcut is answered with an explanation, although the menu item is disabled.
    Press("Ctrl+S");
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorSaveInSequence));
    Choose(kMenuDeselectAll);
    EXPECT_TRUE(CanChoose(kMenuSequence)); // to end it
}

TEST_F(DocumentMenus, InHelpModeMostAreOnlyExplained)
{
    ClickCube(0);
    app->EnterHelpMode();
    Choose(kMenuLockSelection);
    // The command has used up the help mode without locking the cube, so the mode has to be
    // entered again for the next one.
    EXPECT_FALSE(Object(0).IsLocked() || app->helpMode);
    app->EnterHelpMode();
    Choose(kMenuLockOthers);
    // This command is an exception and is carried out even in help mode.
    EXPECT_TRUE(Object(1).IsLocked());
}

TEST_F(DocumentMenus, ImportedColoursCanBeTakenBack)
{
    folder.Write("inks.lm",
                 "%!PS-Zentu-3.0\n%%CMYKCustomColor: 0.1 0.2 0.3 0 (Tested Ink)\n%%EndComments\n%%EndProlog\n%%EOF\n");
    const int32_t before = Doc().GetColorDictionary()->entries.Count();
    AnswerFileDialog("inks.lm");
    Choose(kMenuImportColors);
    // The file has no art, only the colour in its header, and that alone is enough.
    EXPECT_EQ(Doc().GetColorDictionary()->entries.Count(), before + 1);
    Choose(kMenuUndo);
    EXPECT_EQ(Doc().GetColorDictionary()->entries.Count(), before);
}

} // namespace
