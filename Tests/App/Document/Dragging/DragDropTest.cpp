#include "App/Art/Artwork.h"
#include "App/Document/Clipboard/StoreTypes.h"
#include "App/Document/Dragging/DragData.h"
#include "App/Document/Dragging/DroppedData.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Tests/App/Document/PaintedPage.h"
#include "Tests/App/Document/Placing/SampleFiles.h"

namespace {

class ScriptedDrag : public IncomingDrag {
public:
    ScriptedDrag(std::string type, std::string data) : types{std::move(type)}, data(std::move(data)) {}

    const std::vector<std::string>& Types() const override { return types; }
    std::string Data(const std::string&) override { return data; }
    void Answer(bool wouldTake) override { isWanted = wouldTake; }
    void Finish(bool taken) override { wasTaken = taken; }

    const std::vector<std::string> types;
    const std::string data;
    bool isWanted = false;
    std::optional<bool> wasTaken;
};

class Dragging : public TransferFixture {
public:
    // The button stays down.
    void Carry(PixelPoint from, PixelPoint to)
    {
        screen->Move(from).After(10).Press().After(400).Move({from.x + 9, from.y}).After(50).Move(to).After(50);
    }

    void Tell(ScreenEvent::Kind kind, const std::shared_ptr<ScriptedDrag>& drag, PixelPoint point = {})
    {
        screen->Add({.kind = kind, .point = point, .drag = drag});
        Wait();
    }

    std::string CentreOf(int object)
    {
        const Vector3 centre = Object(object).Bounds().GetCenter();
        return std::to_string(std::lround(centre.x)) + ' ' + std::to_string(std::lround(centre.y));
    }
};

TEST_F(Dragging, InItsOwnWindowTheSelectionMovesOrIsCopiedOrStays)
{
    AddBox({0, 0, 0});
    const Matrix4 atFirst = Object(0).matrix;
    Carry(OnScreen({50, 0, 0}), OnScreen({120, 33, 0}));
    screen->Key("Esc");
    screen->After(20).Release();
    Wait(2000);
    EXPECT_EQ(std::memcmp(&Object(0).matrix, &atFirst, sizeof atFirst), 0);
    EXPECT_EQ(Selected(), "0");
    EXPECT_EQ(StalePixels(), 0);

    HoldAndDrag(OnScreen({50, 0, 0}), OnScreen({120, 30, 0}));
    EXPECT_EQ(CentreOf(0), "70 30");
    EXPECT_EQ(StalePixels(), 0);
    Choose(kMenuUndo);
    EXPECT_EQ(CentreOf(0), "0 0");

    Carry(OnScreen({50, 0, 0}), OnScreen({-100, 0, 0}));
    screen->KeyDown(VK_MENU).After(20).Release().After(20).KeyUp(VK_MENU);
    Wait(2000);
    ASSERT_EQ(Selected(), "1");
    EXPECT_EQ(CentreOf(0) + ", " + CentreOf(1), "0 0, -150 0");
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(Dragging, AnotherDocumentGetsCopiesWithTheirPaintWhereTheyAreDropped)
{
    DocumentWindow& second = Doc();
    DocumentWindow& first = NewDocument();
    AddBox({0, 0, 0});
    Paint(0, ColorValue::Gray(0.25f));
    Place(SeaSquare());
    Choose(kMenuTile);
    Choose(kMenuSelectAll);
    first.CenterView(kCenterOnPasteboard);
    second.CenterView(kCenterOnPasteboard);
    Wait();
    const std::string where = CentreOf(0);
    const IntPoint target = second.ViewToScreen(second.cameraMapping->PageToDevice({648 + 80, 648 + 20}));

    HoldAndDrag(OnScreen({50, 0, 0}), ToPixelPoint(target));
    SavePicture("dropped");
    ASSERT_EQ(&Doc(), &second);
    ASSERT_EQ(Selected(), "01");
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 30, 2);
    EXPECT_NEAR(Object(0).Bounds().GetCenter().y, 20, 2);
    EXPECT_EQ(FillOf(0).c, 0.25f);
    EXPECT_STREQ(FillOf(1).GetName(), "Sea");
    EXPECT_EQ(CyanOfSea(), 1);
    EXPECT_EQ(StalePixels(), 0);
    Choose(kMenuUndo);
    EXPECT_EQ(ObjectCount(), 0);

    first.Select();
    Wait();
    EXPECT_EQ(CentreOf(0), where);
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(Dragging, WhatWasGrabbedComesUnderThePointerAtAnyZoom)
{
    DocumentWindow& second = Doc();
    DocumentWindow& first = NewDocument();
    AddBox({0, 0, 0});
    Choose(kMenuTile);
    for (DocumentWindow* window : {&first, &second})
        window->CenterView(kCenterOnPasteboard);
    first.ZoomIn(first.CenterPoint());
    Wait();
    ASSERT_NE(first.ZoomFactor(), second.ZoomFactor());
    const IntPoint target = second.ViewToScreen(second.cameraMapping->PageToDevice({648 + 80, 648 + 20}));
    HoldAndDrag(OnScreen({50, 30, 0}), ToPixelPoint(target));
    ASSERT_EQ(&Doc(), &second);
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 80 - 50, 2);
    EXPECT_NEAR(Object(0).Bounds().GetCenter().y, 20 - 30, 2);
}

TEST_F(Dragging, ObjectsAreTakenOnlyWholeAndOnThePasteboard)
{
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    const OwnedBlock block(RenderNativeDragData(Doc()));
    const std::string text = BytesOf(block.get());
    EXPECT_TRUE(text.starts_with("%!Zentu-Vertiscape "));
    EXPECT_EQ(text.find("version"), std::string::npos);
    EXPECT_FALSE(PasteNativeData(Doc(), OwnedBlock(BlockOf(text.substr(0, text.size() / 2))).get(), std::nullopt));

    const ColorValue firstOfEveryDocument = FillOf(0);
    for (const auto& [pixel, isTaken] : {std::pair{199, false}, {200, true}, {1496, true}, {1497, false}})
        EXPECT_EQ(PasteNativeData(Doc(), block.get(), IntPoint{pixel, 500}), isTaken) << pixel;
    ASSERT_EQ(ObjectCount(), 3);
    EXPECT_TRUE(FillOf(2).Equals(firstOfEveryDocument));

    Doc().ZoomIn(Doc().CenterPoint());
    EXPECT_TRUE(PasteNativeData(Doc(), block.get(), Doc().CenterPoint()));
}

TEST_F(Dragging, AViewOfPixelsGivesItsPictureAsArtwork)
{
    TwoColorView::Open(*this);
    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    ASSERT_TRUE(PasteLMData(Doc(), OwnedBlock(RenderLMDragData(Doc())).get(), std::nullopt));
    ASSERT_TRUE(PictureOf(1));
    EXPECT_NEAR(Object(1).Bounds().max.x - Object(1).Bounds().min.x, 100, 1);
}

TEST_F(Dragging, AnotherProgramsPictureIsFramedAndThenPlaced)
{
    AddBox({-200, 0, 0});
    HoldAndDrag(OnScreen({-150, 0, 0}), OnScreen({-160, 0, 0})); // where that was grabbed is of no account later
    const std::vector<uint32_t> before = ViewPixels();
    const PixelPoint at = OnScreen({100, 60, 0});

    const auto text = std::make_shared<ScriptedDrag>(kTextType, "words");
    Tell(ScreenEvent::kDragMoved, text, at);
    Tell(ScreenEvent::kDragDropped, text, at);
    EXPECT_FALSE(text->isWanted);
    EXPECT_EQ(text->wasTaken, false);

    const auto picture = std::make_shared<ScriptedDrag>("image/png", PngOfDib(TwoByTwoDib()));
    Tell(ScreenEvent::kDragMoved, picture, OnScreen({0, 0, 0}));
    Tell(ScreenEvent::kDragMoved, picture, at);
    EXPECT_TRUE(picture->isWanted);
    EXPECT_GT(PixelsUnlike(before), 80);
    Tell(ScreenEvent::kDragLeft, picture);
    EXPECT_EQ(PixelsUnlike(before), 0);

    Tell(ScreenEvent::kDragMoved, picture, at);
    Tell(ScreenEvent::kDragDropped, picture, at);
    EXPECT_EQ(picture->wasTaken, true);
    ASSERT_EQ(PixelsOf(PictureOf(1)), kTwoByTwo);
    EXPECT_EQ(CentreOf(1), "100 60");
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(Dragging, WithinTheListRowsAreMovedOrCopiedBesideTheTarget)
{
    for (const float x : {-200.0f, 0.0f, 200.0f})
        AddBox({x, 0, 0});
    Click(OnScreen({250, 0, 0}));
    EXPECT_TRUE(PasteIntoObjectList(Doc(), {&Object(2), kPlaceBefore, true})); // onto itself
    EXPECT_EQ(ObjectCount(), 3);
    EXPECT_TRUE(PasteIntoObjectList(Doc(), {&Object(0), kPlaceBefore, false}));
    EXPECT_EQ(Selected() + ": " + CentreOf(0), "0: 200 0");
    EXPECT_TRUE(PasteIntoObjectList(Doc(), {&Object(1), kPlaceAfter, true}));
    EXPECT_EQ(Selected(), "2");
    EXPECT_EQ(ObjectCount(), 4);
}

TEST_F(Dragging, ArtGoesFromTheWindowOfAnObjectIntoTheScene)
{
    DocumentWindow& document = Doc();
    Choose(kMenuNewArtwork);
    ViewWindow& window = *AsViewWindow(app->currentWindow);
    Place(SeaSquare());
    Choose(kMenuTile);
    document.CenterView(kCenterOnPasteboard);
    window.CenterView(kCenterOnPasteboard);
    Wait();
    const Art& square = *window.GetArtwork()->children[0];
    const Point2D centre = square.Bounds().GetCenter();

    HoldAndDrag(ToPixelPoint(window.ViewToScreen(window.viewMapping->PageToDevice(centre))), OnScreen({80, 20, 0}));
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(CentreOf(0), "80 20");
    EXPECT_STREQ(FillOf(0).GetName(), "Sea");
    EXPECT_EQ(square.Bounds().GetCenter(), centre);
    EXPECT_EQ(StalePixels(), 0);
}

} // namespace
