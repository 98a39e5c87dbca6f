/*
 * Exports documents through the menu and reads the files back, as pixels of a bitmap or as a
 * painted page. The fixture puts its own functions in place of the questions for size and options,
 * and these answer from the globals below, so a test sets its answers before it calls Export.
 * Alerts are likewise answered in advance. The later tests limit the room on the disk or let a
 * plug-in fail, and check that the old file survives and that nothing else is left in the folder.
 */
#include "App/Document/Export/ExportDocument.h"
#include "App/Art/Lists/PreparedArt.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Document/Export/ExportQuestions.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/PlugIn/Core/KVAdapters.h"
#include "App/PlugIn/Core/KVPlugins.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/ScopedValue.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Document/PaintedPage.h"

#include <fstream>
#include <numbers>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;
constexpr FourCharCode kPlugInType = FourCC("TEST");

// What the user answers; a width of 0 takes the proposal.
std::deque<PictureSize> sizes;
// Holds the proposal of the latest question, as it was before the answer replaced it.
PictureSize proposedSize;
PreviewKind chosenPreview;
KVErr plugInAnswer;

bool AnswerSize(int32_t, PictureSize& size)
{
    proposedSize = size;
    // Each question uses up one answer. A test in which the first size is refused therefore queues
    // two.
    if (!sizes.empty()) {
        size = sizes.front();
        sizes.pop_front();
    }
    return true;
}

bool AnswerOptions(WriteMode&, PreviewKind& preview)
{
    // A file that comes in as kPlainFile stays so, whatever preview the test has chosen.
    preview = preview == kPlainFile ? preview : chosenPreview;
    return true;
}

KVErr WritingPlugIn(const char* caller, const char*, void* message)
{
    if (std::string_view(caller) != kLMFileFormatCaller)
        return kKVNoError;
    const auto& go = *static_cast<LMFileFormatMessage*>(message);
    // With a path the plug-in writes the file itself, without one it writes to the stream behind
    // the handle. The handle is a void pointer, so it is first cast to std::ios and from there to
    // the output stream. The bytes are written before the answer is given, so a plug-in that fails
    // has written something too.
    if (*go.file.path)
        std::ofstream(RealPath(go.file.path)) << (ArtOfFormatMessage() ? "picture" : "");
    else
        dynamic_cast<std::ostream&>(*static_cast<std::ios*>(go.handle)) << "scene";
    return plugInAnswer;
}

// Reads a bitmap of 24 bits per pixel whose pixels follow 54 bytes of headers.
class Bitmap {
public:
    explicit Bitmap(std::string bytes) : bytes(std::move(bytes)) {}

    int32_t Number(std::size_t offset, int size = 4) const
    {
        // Starting from zero leaves the top byte clear when three bytes are read. Blue comes first
        // in the file, so the number reads as 0xRRGGBB.
        int32_t number = 0;
        std::memcpy(&number, bytes.substr(offset, size).data(), size);
        return number;
    }
    IntPoint Size() const { return {Number(18), Number(22)}; }
    uint32_t At(int32_t x, int32_t y) const
    {
        // Rows run from the bottom up and are filled to a multiple of four bytes. With 5 by 7
        // pixels a row takes 15 bytes, filled to 16, and the top left pixel is at 54 + 6 * 16 =
        // 150.
        return Number(54 + (Size().y - 1 - y) * ((3 * Size().x + 3) / 4 * 4) + 3 * x, 3);
    }

    const std::string bytes;
};

class Exporting : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        // The globals outlive a test, so answers left by the one before are dropped.
        sizes.clear();
        chosenPreview = kNoPreview;
        AskPictureSize = AnswerSize;
        AskExportOptions = AnswerOptions;
        AddSolids();
    }

    void AddSolids() // the one above and to the left of the other
    {
        // The boxes are 100 points wide and high. Together they reach from -150 to 150 across and
        // from -100 to 150 upwards, which is 300 by 250 points; many numbers below come from this.
        AddBox({-100, 100, 0});
        AddBox({100, -50, 0});
    }

    void Export(const std::string& name, FourCharCode type)
    {
        const auto& formats = app->fileFormatRegistry->Formats(FileFormatRegistry::kExportable);
        const auto format = std::ranges::find(formats, type, &FileFormat::GetType);
        // The dialog counts its file types from 1, so the first format is 1 and not 0. The type
        // has to be among the exportable formats. The answer is given before the menu command,
        // which does not return until the dialog is done.
        AnswerFileDialog(name, static_cast<uint32_t>(format - formats.begin() + 1));
        Choose(kMenuExport);
    }

    PaintedPage Paint(const std::string& name)
    {
        return {folder, name, WidthOf(Doc().printRect), HeightOf(Doc().printRect)};
    }
    uint32_t ColorAt(const PaintedPage& page, int32_t x, int32_t y)
    {
        // Heights grow upwards in the document and downwards on the page, hence the minus sign.
        // Both are counted from the corner of the print area.
        return page.At(x - Doc().printRect.left, -y - Doc().printRect.top);
    }

private:
    // SetUp overwrites both questions, so the ones in force before are kept here and put back when
    // the fixture goes.
    ScopedValue<decltype(AskPictureSize)> sizeQuestion{AskPictureSize, AskPictureSize};
    ScopedValue<decltype(AskExportOptions)> optionsQuestion{AskExportOptions, AskExportOptions};
};

TEST_F(Exporting, ArtworkIsWhatTheViewTypeShowsWhereThePageHasIt)
{
    for (const int type : {kViewNameWireframe, kViewNameVector}) {
        ChooseViewType(type);
        const int32_t renders = screen->Beeps();
        Export("a.eps", kFileTypeEps);
        EXPECT_EQ(screen->Beeps(), renders);
        const PaintedPage page = Paint("a.eps");
        // The middle of a face is blank in a wireframe and filled in a vector view.
        EXPECT_EQ(ColorAt(page, -100, 100) == kWhite, type == kViewNameWireframe);
        // The edge at -50 may fall on either of two neighbouring pixels. Colours joined by & are
        // white only if both are white, so one dark pixel is enough.
        EXPECT_NE(ColorAt(page, -51, 100) & ColorAt(page, -50, 100), kWhite);
        // Here & demands that all three are white: a point just beside the box and the two corners
        // of the page area that hold no box.
        EXPECT_EQ(ColorAt(page, -45, 100) & ColorAt(page, 100, 100) & ColorAt(page, -100, -100), kWhite);
    }
    Export("a.lm", kFileTypeText);
    EXPECT_TRUE(folder.Read("a.lm").starts_with("%!PS-Zentu-3.0\r\n"));
    chosenPreview = kColorPreview;
    Export("a.eps", kFileTypeEps);
    EXPECT_TRUE(folder.Read("a.eps").starts_with("\xC5\xD0\xD3\xC6"));
}

TEST_F(Exporting, ABitmapHasThePixelsThatWereEntered)
{
    ChooseViewType(kViewNameVector);
    // The widths differ in how their rows are filled: 15 bytes need one more, 903 need one more,
    // and 3000 need none.
    for (const PictureSize size : {PictureSize{5, 7, 72}, {301, 250, 72}, {1000, 333, 254}}) {
        sizes = {size};
        Export("a.bmp", kFileTypeBitmap);
        const Bitmap bitmap(folder.Read("a.bmp"));
        ASSERT_EQ(bitmap.Size(), (IntPoint{size.width, size.height}));
        EXPECT_EQ(bitmap.Number(2), std::ssize(bitmap.bytes));
        // The file counts pixels per metre: 72 to the inch gives 2835, and 254 gives 10000.
        EXPECT_EQ(bitmap.Number(38), std::lround(size.resolution / 0.0254));
        EXPECT_NE(bitmap.At(size.width / 6, size.height / 6), kWhite);
        // The upper left box covers the first point. The lower left of the picture is empty, so a
        // picture upside down would fail.
        EXPECT_EQ(bitmap.At(size.width / 6, size.height * 5 / 6), kWhite);
    }
    EXPECT_NEAR(proposedSize.width, 300, 1);
}

TEST_F(Exporting, WhoExportsAPictureIsToldWhenSomethingIsCutOff)
{
    TwoColorView::Open(*this);
    // The boxes gather around the same centre, so the newest decides how large the picture area
    // is. Only the one of 5000 points is too large, and only then is an alert expected and
    // answered.
    for (const float size : {100, 3000, 5000}) {
        AddBox({0, 0, 0}, {size, size, 1});
        sizes = {{100, 100, 72}};
        if (size == 5000)
            AnswerAlert(kAlertYes);
        Export("a.bmp", kFileTypeBitmap);
        EXPECT_EQ(WasTold(kStringsErrors, kErrorPictureCutOff), size == 5000) << size;
        EXPECT_EQ(Bitmap(folder.Read("a.bmp")).Size(), (IntPoint{100, 100}));
    }
}

TEST_F(Exporting, ARasterViewMakesThePixelsEnteredAtAnyZoom)
{
    TwoColorView::Open(*this);
    AddSolids();
    for (int step = 0; step < 3; ++step)
        Choose(kMenuZoomIn);
    KeepScriptRunning();
    // The first size is refused with an alert and the question comes again, which takes the
    // second.
    sizes = {{2000, 100, 72}, {400, 300, 72}};
    AnswerAlert(kAlertYes);
    Export("a.bmp", kFileTypeBitmap);
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorPictureTooLarge));
    // The 300 points of the boxes make 300 * 96 / 72 = 400 pixels, however far the view is zoomed
    // in.
    EXPECT_NEAR(proposedSize.width, 400, 6);
    const Bitmap bitmap(folder.Read("a.bmp"));
    ASSERT_EQ(bitmap.Size(), (IntPoint{400, 300}));
    EXPECT_EQ(bitmap.At(0, 0), TwoColorView::kAbove);

    sizes = {{800, 600, 72}};
    Export("a.eps", kFileTypeEps);
    EXPECT_EQ(proposedSize.resolution, 96);
    const PaintedPage page = Paint("a.eps");
    // The picture has to lie on the page where the objects are. These points are 2 points inside
    // its outer edges at -150, 150 and -100, and the white ones below are 6 points outside.
    EXPECT_EQ(ColorAt(page, -148, 148), TwoColorView::kAbove);
    EXPECT_EQ(ColorAt(page, 148, -98), TwoColorView::kBelow);
    EXPECT_EQ(ColorAt(page, -156, 148) & ColorAt(page, 148, -106), kWhite);

    TwoColorView::answer = 2;
    Export("cancelled.bmp", kFileTypeBitmap);
    // The cancelled export leaves no file behind, not even an empty one.
    EXPECT_EQ(Files(), "a.bmp a.eps");
}

TEST_F(Exporting, PicturesKeepTheScaleOfThePageAndASceneThatDoesNotShowMakesNone)
{
    // At 96 pixels to the inch, 300 points are 400 pixels. A width of 10.2 points at 72 is rounded
    // up to 11 pixels, and an empty area still gets one.
    const struct {
        Rect2D area;
        int32_t resolution;
        IntPoint pixels;
    } cases[] = {
        {{0, 0, 300, 150}, 96, {400, 200}},
        {{0.2f, 0.2f, 10.4f, 1.1f}, 72, {11, 1}},
        {{5, 5, 5, 5}, 96, {1, 1}},
    };
    for (auto [area, resolution, pixels] : cases) {
        // The centre is taken first, because SizeInWholePixels widens the area itself to whole
        // pixels, evenly on both sides.
        const Point2D center = area.GetCenter();
        const PictureSize size = SizeInWholePixels(area, resolution);
        EXPECT_EQ((IntPoint{size.width, size.height}), pixels);
        EXPECT_NEAR((area.x1 - area.x0) * resolution / 72, pixels.x, 0.01);
        EXPECT_NEAR((area.y1 - area.y0) * resolution / 72, pixels.y, 0.01);
        EXPECT_NEAR(area.GetCenter().x, center.x, 0.001);
    }

    TwoColorView::Open(*this);
    AddSolids();
    Choose(kMenuSelectAll);
    Choose(kMenuHideSelection);
    AnswerAlert(kAlertYes);
    Export("a.bmp", kFileTypeBitmap);
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureRendering));
    EXPECT_EQ(Files(), "");
}

TEST_F(Exporting, WhatAMaskHidesOfFlatArtworkTakesNoPlaceInAPicture)
{
    ArtPath* const mask = NewSquare(0, 0, 40);
    mask->SetFlags(kArtMask);
    ArtGroup* const masked = NewGroup({mask, NewSquare(10, 10, 300)});
    masked->SetFlags(kArtMask);
    ArtGObject* const placed = new ArtGObject;
    placed->SetArt(new ArtList);
    placed->GetArt()->Append(masked);
    Doc().scene->AddNewChild(placed);
    Object(0).flags |= kObjectHidden;
    Object(1).flags |= kObjectHidden;
    // The mask reaches from 0 to 40 and the square under it from 10 to 310, so 30 points of it
    // show. The two boxes of SetUp are hidden, as they would count too.
    const Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
    EXPECT_NEAR(area.x1 - area.x0, 30, 0.1);
    EXPECT_NEAR(area.y1 - area.y0, 30, 0.1);
}

TEST_F(Exporting, TheStrokesOfFlatArtworkHaveTheirPlaceInAPictureHoweverItIsTurned)
{
    PaintAttribute* const paint = new PaintAttribute;
    paint->lineWidth = 6;
    paint->lineJoin = 1; // round
    PaintAttributeTable& table = *Doc().scene->attributeTable;
    std::unique_ptr<ArtList> art(new ArtList);
    art->Append(NewSquare(0, 0, 40));
    (*art)[0]->SetAttrIndex(&table, table.AddUnique(paint), false);
    ArtGObject* const placed = new ArtGObject;
    // The replacement is made from the art and has to be ready before the next line gives the art
    // away.
    placed->SetReplacementArt(PrepareArt(*art, table).Replace(art).release());
    placed->SetArt(art.release());
    Doc().scene->AddNewChild(placed);
    Object(0).flags |= kObjectHidden;
    Object(1).flags |= kObjectHidden;
    // Half of the line of 6 points lies outside each edge, so the square of 40 takes 46. Turned by
    // 45 degrees its diagonal is 56.6, and the round corners add 3 at each end, which makes 62.6.
    for (const auto& [turn, width] : {std::pair{0, 46.0}, {45, 40 * std::numbers::sqrt2 + 6}, {90, 46.0}}) {
        Matrix4 matrix;
        matrix.RotateZ(turn);
        placed->SetMatrix(matrix);
        const Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
        EXPECT_NEAR(area.x1 - area.x0, width, 0.1) << turn;
        EXPECT_NEAR(area.y1 - area.y0, width, 0.1) << turn;
    }
}

TEST_F(Exporting, WhatReachesBeyondAllNumbersIsAsLargeAsTheWindow)
{
    AddSolids();
    Matrix4 larger;
    larger.Scale(1e12, 1e12, 1);
    Object3D& object = *Doc().scene->children[0];
    object.Transform(About(object.Bounds().GetCenter(), larger), false);
    // A box of 100 points becomes 1e14 wide. Instead of such an area the pasteboard is taken.
    EXPECT_EQ(PictureAreaOf(Doc(), *Doc().scene, false), PasteboardOf(Doc()));
}

TEST_F(Exporting, AFullDiskLeavesTheOldFile)
{
    chosenPreview = kColorPreview;
    for (const auto& [name, type] :
         {std::pair{"a.lm", kFileTypeText}, {"a.eps", kFileTypeEps}, {"a.bmp", kFileTypeBitmap}}) {
        Export(name, type);
        // One export with enough room tells how long the file is. No sizes are queued, so each
        // bitmap takes the proposal and should need as much again.
        const std::size_t size = folder.Read(name).size();
        folder.Write(name, "old");
        // No room at all, too little halfway, and one byte short, which shows up only at the very
        // end of writing.
        for (const std::size_t room : {std::size_t{0}, size / 2, size - 1}) {
            const FullDisk disk(room);
            AnswerAlert(kAlertYes);
            Export(name, type);
            EXPECT_TRUE(WasTold(kStringsFailures, kFailureCannotWrite)) << name << room;
            EXPECT_EQ(folder.Read(name), "old");
        }
    }
    EXPECT_EQ(Files(), "a.bmp a.eps a.lm");

    AnswerAlert(kAlertYes);
    // A folder that does not exist fails earlier, when the file is created, and has its own
    // message.
    Export("nowhere/a.eps", kFileTypeEps);
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureCannotCreate));
}

TEST_F(Exporting, TheOldFileIsBackBeforeAFailureIsTold)
{
    for (const FourCharCode type : {kFileTypeText, kFileTypeBitmap, kFileType3DMF}) {
        folder.Write("a", "old");
        const FullDisk disk(100);
        // This runs while the alert is open, so the old content has to be back by then and not
        // just after the export returns. The click closes the alert, without which Export would
        // not go on.
        InNextDialog([&](WindowHandle alert) {
            EXPECT_EQ(folder.Read("a"), "old") << type;
            ClickItem(alert, kAlertYes);
        });
        Export("a", type);
    }
}

// Frames are rendered while their file is open.
TEST_F(Exporting, SoItIsBeforeTheUserReadsWhatTheWriterHasToTell)
{
    folder.Write("a", "old");
    InNextDialog([&](WindowHandle alert) {
        EXPECT_EQ(folder.Read("a"), "old");
        ClickItem(alert, kAlertYes);
    });
    // The alert is raised from within the writer, while its draft is still unfinished. The name
    // must nevertheless show the old content to whoever looks.
    EXPECT_FALSE(WriteOrTell(FileSpec(folder.Program("a").c_str()), [this](FileDraft&) {
        app->NoMemoryAlert();
        return static_cast<int>(kFailUserCancel);
    }));
}

TEST_F(Exporting, OnlyWhatAPlugInCallsWrittenIs)
{
    KVPlugin* plugin = nullptr;
    ASSERT_EQ(KVAddHostPlugin(nullptr, WritingPlugIn, app->resourceModule, kKVNativeAdapter, nullptr, &plugin), 0);
    *app->fileFormatRegistry = {};
    // Both formats lead to the same plug-in, but the first is given a path and the second a
    // stream, as the contents expected below show.
    app->fileFormatRegistry->Add({kPlugInType, kLMWrite, "Test", "tst", plugin});
    app->fileFormatRegistry->Add({kFileType3DMF, kLMWrite, "Scene", "tst", plugin});
    // Success replaces the file. A plug-in that was stopped leaves the old one without a word, and
    // an unknown error leaves it and is told.
    const struct {
        FourCharCode type;
        KVErr answer;
        int told;
        const char* content;
    } cases[] = {
        {kPlugInType, kKVNoError, 0, "picture"},
        {kPlugInType, kLMStopped, 0, "old"},
        {kPlugInType, FourCC("BAD!"), kFailureCannotWrite, "old"},
        {kFileType3DMF, kKVNoError, 0, "scene"},
        {kFileType3DMF, kLMStopped, 0, "old"},
        {kFileType3DMF, FourCC("BAD!"), kFailureCannotWrite, "old"},
    };
    for (const auto& c : cases) {
        folder.Write("a.tst", "old");
        plugInAnswer = c.answer;
        if (c.told)
            AnswerAlert(kAlertYes);
        Export("a.tst", c.type);
        EXPECT_TRUE(!c.told || WasTold(kStringsFailures, c.told));
        EXPECT_EQ(folder.Read("a.tst"), c.content);
        EXPECT_EQ(Files(), "a.tst");
    }
}

TEST_F(Exporting, APictureThatLacksAnyOfItsBytesIsNotWritten)
{
    KeepScriptRunning();
    // So small a picture keeps the files short, as every possible length is tried below.
    const std::unique_ptr<RasterArt> picture = RasterizeArea(WindowArt(Doc()), {-200, -200, 200, 200}, 2, 2);
    const FileSpec file(folder.Program("picture").c_str());
    for (const FourCharCode type : {FourCC("BMP "), FourCC("TIFF"), FourCC("8BRN")}) {
        ASSERT_TRUE(ExportPicture(*picture, file, type));
        const std::string whole = folder.Read("picture");
        // Room for each number of bytes short of the whole has to fail and leave the earlier file
        // complete, so no single lost write may go unnoticed.
        for (std::size_t room = 0; room < whole.size(); ++room) {
            const FullDisk disk(room);
            AnswerAlert(kAlertYes);
            ASSERT_FALSE(ExportPicture(*picture, file, type)) << room;
            ASSERT_TRUE(folder.Read("picture") == whole) << room;
        }
    }
}

} // namespace
