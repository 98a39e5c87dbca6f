#include "App/Document/Clipboard/Clipboard.h"
#include "App/Art/Artwork.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Tests/App/Document/PaintedPage.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/App/Shell/Mixed/CancelledOperation.h"

namespace {

class ClipboardStore : public TransferFixture {
public:
    // The user goes to another program, perhaps copies something there, and comes back.
    void LeaveAndReturn(std::vector<ClipboardItem> copied = {})
    {
        screen->Add({.kind = ScreenEvent::kDeactivated});
        Wait();
        if (!copied.empty())
            screen->OfferFromElsewhere(std::move(copied));
        screen->Add({.kind = ScreenEvent::kActivated});
        Wait();
    }

    std::string Held()
    {
        std::string types;
        for (const char* type : {"LMCB", "ZV3D", "TEXT", "PICT", "BMP "})
            types += app->clipboard->HasData(type[0] << 24 | type[1] << 16 | type[2] << 8 | type[3]) ? type : "";
        return types;
    }

    float MagentaOfPattern(int object)
    {
        const ArtList& tile = FillOf(*ArtOf(object)[0]).pattern->artwork->children;
        return FillOf(*tile[tile.Count() - 1]).m;
    }
};

TEST_F(ClipboardStore, ObjectsComeToAnotherDocumentWithTheirPaint)
{
    AddBox({200, 0, 0});
    Paint(0, ColorValue::Gray(0.25f));
    Place(SeaSquare());
    Choose(kMenuSelectAll);
    Choose(kMenuCut);
    EXPECT_EQ(ObjectCount(), 0);
    EXPECT_EQ(Held(), "LMCBZV3DPICTBMP ");
    Choose(kMenuUndo);
    EXPECT_EQ(Selected(), "01");

    NewDocument();
    Choose(kMenuPaste);
    Choose(kMenuPaste);
    EXPECT_EQ(Selected(), "23");
    EXPECT_EQ(FillOf(2).c, 0.25f);
    EXPECT_STREQ(FillOf(3).GetName(), "Sea");
    EXPECT_EQ(CyanOfSea(), 1);
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(ClipboardStore, WhatIsLockedIsCopiedAndKeepsItsPlaceButIsNotCut)
{
    AddBox({0, 0, 0});
    AddBox({200, 0, 0});
    Click(OnScreen({150, 0, 0}));
    Choose(kMenuLockSelection);
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    NewDocument();
    Choose(kMenuPaste);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_TRUE(Object(1).IsLocked());
    EXPECT_NEAR(Object(1).Bounds().GetCenter().x - Object(0).Bounds().GetCenter().x, 200, 0.01);

    Choose(kMenuCut);
    EXPECT_EQ(ObjectCount(), 1);
    EXPECT_EQ(app->clipboard->GetScene()->children.Count(), 1);
}

TEST_F(ClipboardStore, ACopyThatIsCancelledLeavesWhatWasThere)
{
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    AddSphere({200, 0, 0});
    Choose(kMenuSelectAll);
    {
        const CancelledOperation operation;
        EXPECT_FALSE(Doc().Copy());
    }
    EXPECT_EQ(Held(), "LMCBZV3DPICTBMP ");
    EXPECT_EQ(app->clipboard->GetScene()->children.Count(), 1);
}

TEST_F(ClipboardStore, PatternsKeepTheirColoursInTheOriginalAndInEachCopy)
{
    AddBox({200, 0, 0});
    Paint(0, ColorValue::Gray(0.25f));
    AnswerAlert(kAlertYes);
    AnswerAlert(kAlertYes);
    Place(PatternedSquare());
    Choose(kMenuCopy);
    Choose(kMenuPaste);
    Choose(kMenuPaste);
    for (const int object : {1, 2, 3})
        EXPECT_EQ(MagentaOfPattern(object), 1) << object;
}

TEST_F(ClipboardStore, AViewOfPixelsGivesNoArtwork)
{
    TwoColorView::Open(*this);
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    preferences.exportSetting = 144;
    Choose(kMenuCopy);
    EXPECT_EQ(Held(), "ZV3DPICTBMP ");
    Choose(kMenuNewArtwork);
    Choose(kMenuPaste);
    const Art& picture = *AsViewWindow(app->currentWindow)->GetArtwork()->children[0];
    EXPECT_NEAR(picture.Bounds().x1 - picture.Bounds().x0, 105, 5) << "as large as the box";
    EXPECT_EQ(static_cast<const RasterArt&>(picture).resolution, 144);
}

TEST_F(ClipboardStore, OtherProgramsGetItWhenTheUserLeavesAndItStaysWhatItWas)
{
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    EXPECT_TRUE(screen->Offered().empty());
    LeaveAndReturn();
    EXPECT_EQ(Held(), "LMCBZV3DPICTBMP ");
    EXPECT_TRUE(screen->ClipboardData(kTagFormatName).starts_with(std::string("VertiscapeTag\0\0", 15)));
    EXPECT_TRUE(screen->ClipboardData(kArtworkFormatName).starts_with("%!PS"));
    EXPECT_FALSE(DibOfPng(screen->ClipboardData("image/png")).empty());

    for (const auto& [size, padded] : {std::pair{128u, 192u}, {100u, 128u}}) {
        app->clipboard->SetData(kStoreArtwork, BlockOf(std::string(size, '%')));
        LeaveAndReturn();
        EXPECT_EQ(screen->ClipboardData(kArtworkFormatName), std::string(size, '%') + std::string(padded - size, '\0'));
    }
}

TEST_F(ClipboardStore, AStoreThatExportsNothingSurvivesComingBack)
{
    LeaveAndReturn({{kTextType, "theirs"}});
    app->clipboard->FreeAll();
    app->clipboard->SetScene(std::make_unique<Scene3D>());
    LeaveAndReturn();
    EXPECT_EQ(Held(), "ZV3D");
    EXPECT_EQ(screen->ClipboardData(kTextType), "theirs");
}

TEST_F(ClipboardStore, TakesTheBestFormOfWhatAnotherProgramHasCopied)
{
    const ClipboardItem text = {kTextType, "words"}, picture = {"image/png", PngOfDib(TwoByTwoDib())};
    LeaveAndReturn({picture, text});
    EXPECT_EQ(Held(), "TEXT");
    EXPECT_STREQ(BytesOf(app->clipboard->GetData(kStoreText)).c_str(), "words");
    EXPECT_FALSE(CanChoose(kMenuPaste));

    LeaveAndReturn({picture});
    EXPECT_EQ(Held(), "BMP ");
    Choose(kMenuPaste);
    EXPECT_EQ(PixelsOf(PictureOf(0)), kTwoByTwo);

    LeaveAndReturn({text, {kArtworkFormatName, PatternedSquare() + '\0'}});
    EXPECT_EQ(Held(), "LMCB");
    Choose(kMenuPaste); // without a word about patterns
    EXPECT_EQ(MagentaOfPattern(1), 1);
}

TEST_F(ClipboardStore, AnotherProgramIsAskedForItsCopyOnceSomebodyPastes)
{
    int fetched = 0;
    const ClipboardItem picture = {.type = "image/png", .make = [&] {
                                       ++fetched;
                                       return PngOfDib(TwoByTwoDib());
                                   }};
    LeaveAndReturn({picture});
    EXPECT_TRUE(CanChoose(kMenuPaste));
    LeaveAndReturn();
    EXPECT_EQ(fetched, 0);
    Choose(kMenuPaste);
    EXPECT_EQ(PixelsOf(PictureOf(0)), kTwoByTwo);
    Choose(kMenuPaste);
    EXPECT_EQ(fetched, 1);
    EXPECT_EQ(ObjectCount(), 2);
}

TEST_F(ClipboardStore, WhoPastesWaitsForAProgramThatHasNotYetSaidWhatItHas)
{
    const std::vector<ClipboardItem> picture = {{"image/png", PngOfDib(TwoByTwoDib())}};
    screen->OfferFromElsewhere(picture, ScriptedScreen::OtherProgram::kIsSlow);
    Wait();
    Choose(kMenuPaste);
    EXPECT_EQ(PixelsOf(PictureOf(0)), kTwoByTwo);

    screen->OfferFromElsewhere(picture, ScriptedScreen::OtherProgram::kHangs);
    Wait();
    AnswerAlert(kAlertYes);
    Choose(kMenuPaste);
    EXPECT_EQ(Alerts().size(), 1u);
    EXPECT_EQ(ObjectCount(), 1);
    EXPECT_TRUE(CanChoose(kMenuPaste)) << "it may answer after all";
}

TEST_F(ClipboardStore, WhatComesWhileTheUserIsHereCanBePastedUnlessSomethingWasCopiedSince)
{
    const ClipboardItem picture = {"image/png", PngOfDib(TwoByTwoDib())};
    EXPECT_FALSE(CanChoose(kMenuPaste));
    screen->OfferFromElsewhere({picture});
    Wait();
    EXPECT_TRUE(app->menuBar.IsItemEnabled(kMenuPaste)) << "also in a menu that is open";
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    screen->OfferFromElsewhere({picture});
    Wait();
    EXPECT_EQ(Held(), "LMCBZV3DPICTBMP ");
}

TEST_F(ClipboardStore, ObjectsBesideThePasteboardAreCopiedAllTheSame)
{
    AddBox({3000, 0, 0});
    Choose(kMenuSelectAll);
    for (const auto& [view, held] : {std::pair{kViewNameWireframe, "LMCBZV3DPICTBMP "}, {kViewNameDraft, "ZV3D"}}) {
        ChooseViewType(view);
        Choose(kMenuCopy);
        EXPECT_EQ(Held(), held);
    }
}

TEST_F(ClipboardStore, ObjectsOfAnySizeCanBeCopied)
{
    AddBox({0, 0, 0}, {60000, 60000, 100});
    Choose(kMenuSelectAll);
    Choose(kMenuCopy);
    EXPECT_EQ(Held(), "LMCBZV3DPICTBMP ");
}

} // namespace
