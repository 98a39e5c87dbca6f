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
        HoldAndDrag({middle.x - 30, middle.y - 20}, {middle.x + 30, middle.y + 20});
        CurrentTool = kSelectionTool;
    }
};

TEST_F(DocumentObjects, TheArtworkToolDragsOutTheWindowOfANewObject)
{
    CurrentTool = kArtworkTool;
    HoldAndDrag(OnScreen({-100, 100, 0}), OnScreen({50, 50, 0}));
    ASSERT_TRUE(Front());
    EXPECT_EQ(WidthOf(Front()->GetWindowRect()), 166);
    EXPECT_EQ(HeightOf(Front()->GetWindowRect()), 200);
    EXPECT_LT((Front()->newObjectPosition - Vector3(-100, 100, 0)).Length(), 1);
    EXPECT_EQ(ObjectCount(), 0);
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
    Doc().Select();
    Wait();
    Choose(kMenuEditArtwork);
    EXPECT_EQ(Front(), first);
}

TEST_F(DocumentObjects, TheirWindowsOutlastASaveAndCanKeepTheDocumentOpen)
{
    DrawInNewWindow();
    ObjectWindow* const window = Front();
    Doc().Select();
    Wait();
    SaveAs("a.vsc");
    ASSERT_TRUE(app->IsListed(window));
    EXPECT_FALSE(window->CanUndo());
    EXPECT_NE(window->GetTitle().find("a.vsc"), std::string::npos);

    AnswerAlert(kAlertCancel);
    Choose(kMenuClose);
    EXPECT_TRUE(app->IsListed(window) && app->CurrentDocument());
}

} // namespace
