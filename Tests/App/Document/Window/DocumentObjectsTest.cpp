/*
 * Drives the document window and the artwork windows beside it the way a user does, with menu
 * commands, drags and queued answers to alerts. Art drawn in such a window reaches the document
 * only when it is applied, so the two can differ, and the tests follow that difference through
 * saving, reverting and closing. Answers are queued before the command that raises the question.
 * Windows are compared by address, which shows that the very same window has survived.
 */
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

class DocumentObjects : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        // A maximised MDI child has to be restored first, or the rectangle set next would not be
        // the size on the screen.
        SendMessageA(app->mdiClient, WM_MDIRESTORE, AsParam(Doc().handle), 0);
        Doc().SetRect({0, 0, 900, 650});
        Doc().CenterView(kCenterOnPasteboard);
        Wait();
    }

    ObjectWindow* Front() { return AsObjectWindow(app->currentWindow); }

    void DrawInNewWindow()
    {
        Choose(kMenuNewArtwork);
        ASSERT_TRUE(Front());
        CurrentTool = kRectangleTool;
        const PixelPoint middle = MiddleOf(Front()->viewHandle);
        // The rectangle is 60 by 40 pixels about the middle of the view, drawn while the new
        // window is in front.
        HoldAndDrag({middle.x - 30, middle.y - 20}, {middle.x + 30, middle.y + 20});
        CurrentTool = kSelectionTool;
    }
};

TEST_F(DocumentObjects, TheArtworkToolDragsOutTheWindowOfANewObject)
{
    const PixelPoint from = OnScreen({-100, 100, 0}), to = OnScreen({50, 50, 0});
    for (const bool isQuick : {false, true}) { // the program may be busy until the button is up again
        SCOPED_TRACE(isQuick);
        CurrentTool = kArtworkTool;
        if (isQuick)
            screen->Move(from).After(10).Press().Move(to).Release();
        else
            HoldAndDrag(from, to);
        Wait(1000);
        ASSERT_TRUE(Front());
        EXPECT_EQ(WidthOf(Front()->GetWindowRect()), 166);
        EXPECT_EQ(HeightOf(Front()->GetWindowRect()), 200);
        // Whole pixels map back to scene points only roughly, hence a distance below 1 and not
        // equality.
        EXPECT_LT((Front()->newObjectPosition - Vector3(-100, 100, 0)).Length(), 1);
        // Dragging out the window places nothing yet; the count becomes 1 only after
        // ApplyToDocument, as in the next test.
        EXPECT_EQ(ObjectCount(), 0);
        Choose(kMenuClose);
    }
}

TEST_F(DocumentObjects, PlacedArtHasOneWindow)
{
    DrawInNewWindow();
    Front()->ApplyToDocument();
    Choose(kMenuClose);
    ASSERT_EQ(ObjectCount(), 1);
    Choose(kMenuEditArtwork);
    const ObjectWindow* const first = Front();
    ASSERT_TRUE(first);
    // The document comes to the front with the window still open, so the second command has to
    // find that window and not make another.
    Doc().Select();
    Wait();
    Choose(kMenuEditArtwork);
    EXPECT_EQ(Front(), first);
}

// Whether it is saved under a new name or its own, from the document or from the window.
TEST_F(DocumentObjects, TheirWindowsAreAskedBeforeASaveAndOutlastIt)
{
    constexpr int kDontApply = 3;
    DrawInNewWindow();
    ObjectWindow* const window = Front();
    Doc().Select();
    Wait();
    const auto save = [&](int16_t command, int answer) {
        // A cancelled question ends the save before a file name is asked for, so no answer is
        // queued for that dialog.
        if (command == kMenuSaveAs && answer != kAlertCancel)
            AnswerFileDialog("a.vsc");
        InNextDialog([=, this](WindowHandle alert) {
            EXPECT_EQ(app->currentWindow, window) << "the question is about it";
            ClickItem(alert, answer);
        });
        Choose(command);
        ASSERT_TRUE(app->IsListed(window));
        // Only Yes applies the art and leaves the window clean; after the other two answers it is
        // still dirty and keeps its one child.
        EXPECT_EQ(window->IsDirty(), answer != kAlertYes);
        EXPECT_EQ(window->artwork->children.Count(), 1);
    };
    save(kMenuSaveAs, kAlertCancel);
    EXPECT_EQ(Files(), "");
    EXPECT_TRUE(window->CanUndo());
    EXPECT_EQ(app->currentWindow, &Doc()) << "it takes the next keys";
    save(kMenuSaveAs, kDontApply);
    EXPECT_EQ(app->currentWindow, &Doc());
    // The file as it is without the art, for comparison with the later saves.
    const std::string without = folder.Read("a.vsc");
    EXPECT_FALSE(window->CanUndo());
    EXPECT_NE(window->GetTitle().find("a.vsc"), std::string::npos);

    window->Select();
    Wait();
    save(kMenuSave, kAlertCancel);
    EXPECT_TRUE(folder.Read("a.vsc") == without);
    save(kMenuSave, kAlertYes);
    // Yes puts the art into the document before it is written, so the file must have grown.
    EXPECT_GT(folder.Read("a.vsc").size(), without.size());
    Choose(kMenuCloseAll); // without a question
    EXPECT_FALSE(app->CurrentDocument());
}

TEST_F(DocumentObjects, RevertingAsksOnceForAllThatIsGivenUp)
{
    SaveAs("a.vsc");
    DrawInNewWindow();
    const ObjectWindow* const window = Front();
    AnswerAlert(kAlertCancel);
    Choose(kMenuRevert);
    ASSERT_TRUE(app->IsListed(window));
    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_FALSE(app->IsListed(window));
    EXPECT_FALSE(Doc().IsDirty());
}

// Whoever calls it off after the first of the questions still has everything.
TEST_F(DocumentObjects, TheirWindowsStayWhenTheDocumentIsKeptOpen)
{
    constexpr int kDontApply = 3;
    DrawInNewWindow();
    const ObjectWindow* const window = Front();
    // The document needs a change of its own, or there would be no second question to cancel.
    Doc().SetChanged();
    Doc().Select();
    Wait();
    for (const int16_t command : {kMenuClose, kMenuCloseAll, kMenuExit}) {
        // The first answer gives up the art and the second keeps the document open, so the window
        // and its child must still be there for the next command.
        AnswerAlert(kDontApply);
        AnswerAlert(kAlertCancel);
        Choose(command);
        ASSERT_TRUE(app->IsListed(window)) << command;
        EXPECT_EQ(window->artwork->children.Count(), 1);
    }
}

} // namespace
