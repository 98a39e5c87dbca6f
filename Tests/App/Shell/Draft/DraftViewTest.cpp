/*
 * Drives a document through menus, mouse and commands and judges its Draft view by the pixels on
 * screen or in an exported picture. Tests put up a solid or artwork, act on it, and read colors at
 * points projected from the scene. Two comparisons recur: the draft against another view of the
 * same scene, and the draft that followed the changes against one built anew, which OutdatedPixels
 * makes by leaving the view and returning. Objects put straight into the scene, without a command,
 * need a change of view type or a notice before the draft can be expected to show them. The last
 * group cancels operations or makes allocations fail, then checks what is left in the view or the
 * picture.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Paint/ApplyMaterialCommand.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Dialog/Paint/CustomColorsEdit.h"
#include "App/Document/Export/SelectionCopy.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/AllocationFault.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/CancelledOperation.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"

namespace {

constexpr uint32_t kPaper = 0xFFFFFF, kRed = 0xFF0000, kBlue = 0x0000FF;
// Full magenta and yellow, which flat shading shows as exactly kRed.
const ColorValue kRedInk = ColorValue::Process(0, 1, 1, 0);

class DraftView : public MappedPictures {
protected:
    void ShowDraft(GObject* solid, int32_t shader = kShadeFlat)
    {
        ShowAlone(solid, shader);
        ChooseViewType(kViewNameDraft);
    }

    // Without light and shade, seen from the front.
    void ShowRed(GObject* solid)
    {
        ShowAlone(solid, kShadeFlat);
        // The paint is set without a command, so this has to come before the view type is chosen.
        for (Surface3D* const surface : solid->surfaces)
            surface->attrIndex = PaintOf(kRedInk, kShadeFlat);
        Doc().ApplyPreset(0, StandardViewAngles[0], 0);
        ChooseViewType(kViewNameDraft);
    }

    // 200 wide and high, with paint in its upper left and lower right quarters. It is left selected.
    void AddArtwork(const Vector3& centre, const ColorValue& upperLeft, const ColorValue& lowerRight)
    {
        auto art = std::make_unique<ArtList>();
        // The other two quarters stay without any path, so that tests can look and click through
        // them. The first pair, spelled out in full, gives the list its type.
        for (const auto& [square, fill] :
             {std::pair{Rect2D{-100, 0, 0, 100}, &upperLeft}, {{0, -100, 100, 0}, &lowerRight}}) {
            Art* const path = MakeRectanglePath(square);
            path->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(*fill, kShadeFlat), false);
            art->Append(path);
        }
        Doc().DoCommand(new CommitArtGObjectCommand(*Doc().scene, nullptr, std::move(art), centre, "art"));
        Wait();
    }

    // Inks are darker than light: each of red, green and blue counts as there or not.
    uint32_t HueAt(const Vector3& point)
    {
        const uint32_t color = ColorAt(point);
        // Each part is compared in its own place in the word with a quarter of its range. 0xC03020
        // gives 0xFF0000, since 0xC0 is above 0x40 while 0x30 and 0x20 are not.
        const auto full = [&](uint32_t part) { return (color & part) > (0x404040 & part) ? part : 0; };
        return full(0xFF0000) | full(0xFF00) | full(0xFF);
    }

    void PaintSelection(const ColorValue& fill)
    {
        PaintAttribute paint;
        paint.fillColor = fill;
        Doc().DoCommand(new ApplyMaterialCommand(*Doc().scene, *Doc().scene->attributeTable, paint, kMaterialFill,
                                                 ApplyMaterialCommand::kPerPart));
        // Nothing is selected afterwards, so a test has to select again before it paints again.
        Choose(kMenuDeselectAll);
    }

    // The square of 400 pixels around the origin.
    int Export(std::unique_ptr<RasterArt>& picture, OffscreenOption option = kOffscreenScene)
    {
        const PixelPoint middle = OnScreen({});
        // The rectangle is in view coordinates, so the projected origin is converted from the
        // screen first. It ends up at column 200, row 200 of the picture, which ExportedAt counts
        // on.
        const IntPoint centre = Doc().ScreenToView({middle.x, middle.y});
        return OffscreenExport(*Doc().GetViewHandlers(), picture,
                               {centre.x - 200, centre.y - 200, centre.x + 200, centre.y + 200}, option, 1, 1);
    }

    static uint32_t ExportedAt(const RasterArt& picture, int32_t x, int32_t y)
    {
        // Here y points up and pixels take four bytes, of which the first is skipped. The point
        // -120, 20 is read from row 180 at byte 320. This holds for pictures from Export, which
        // are made at scale 1.
        const uint8_t* const pixel = picture.raster->pixels + (200 - y) * picture.raster->rowBytes + 4 * (200 + x);
        return pixel[1] << 16 | pixel[2] << 8 | pixel[3];
    }

    int IndexOfDraft()
    {
        // The draft must be among the handlers, as the search stops at nothing else.
        int index = 0;
        while (!Doc().GetViewHandlers()->IsNamed(index, kViewNameDraft))
            ++index;
        return index;
    }

    // Those that differ from a view that is built anew.
    int OutdatedPixels()
    {
        // The pixels have to be kept before the view type changes. The detour over the wireframe
        // makes the draft start afresh; 0 then means that following the changes gave the same
        // picture as building it. The document is left in the new draft.
        const std::vector<uint32_t> followed = ViewPixels();
        ChooseViewType(kViewNameWireframe);
        ChooseViewType(kViewNameDraft);
        return PixelsUnlike(followed);
    }

    // How many pixels the solid's outermost lie from where the wireframe has its corners.
    int32_t MisplacementOfCube(float half)
    {
        const auto extend = [](PixelRect& box, PixelPoint p) {
            box = {std::min(box.left, p.x), std::min(box.top, p.y), std::max(box.right, p.x),
                   std::max(box.bottom, p.y)};
        };
        // Both boxes start inside out, so the first point sets all four sides. If no red pixel is
        // found, the left side stays at 32767 and the result is far too large to pass.
        PixelRect drawn = {INT16_MAX, INT16_MAX, 0, 0}, corners = drawn;
        // The three bits of the counter choose the signs of x, y and z: 5, binary 101, is the
        // corner at half, -half, half.
        for (int i = 0; i < 8; ++i)
            extend(corners, OnScreen({i & 1 ? half : -half, i & 2 ? half : -half, i & 4 ? half : -half}));
        const PixelRect view = WindowRectOf(Doc().viewHandle);
        for (int32_t y = view.top; y < view.bottom; ++y) {
            for (int32_t x = view.left; x < view.right; ++x) {
                // The top byte of a screen pixel is no part of its color and is masked off.
                if ((screen->Picture().Row(y)[x] & kPaper) == kRed)
                    extend(drawn, {x, y});
            }
        }
        return std::max({std::abs(drawn.left - corners.left), std::abs(drawn.top - corners.top),
                         std::abs(drawn.right - corners.right), std::abs(drawn.bottom - corners.bottom)});
    }
};

TEST_F(DraftView, ANewDocumentHasIt)
{
    Choose(kMenuNew);
    EXPECT_TRUE(Doc().IsViewType(kViewNameDraft));
}

TEST_F(DraftView, CornersLieWhereTheWireframeHasThem)
{
    for (const float lens : {0, 20, 50}) {
        ShowRed(NewBox({}, {80, 80, 80}));
        Doc().ApplyPreset(lens, StandardViewAngles[6], 10);
        for (const int16_t step : {kMenuZoomOut, kMenuZoomIn, kMenuZoomIn}) {
            Choose(step);
            EXPECT_LE(MisplacementOfCube(40), 1) << lens;
            // Scrolling moves the picture without a change to the scene, so the corners are
            // measured once more against the wireframe's new places.
            SendMessageA(Doc().handle, WM_VSCROLL, SB_LINEDOWN, 0);
            SendMessageA(Doc().handle, WM_HSCROLL, SB_LINEUP, 0);
            Wait();
            EXPECT_LE(MisplacementOfCube(40), 1) << lens << " scrolled";
            EXPECT_EQ(StalePixels(), 0);
        }
    }
}

TEST_F(DraftView, ShowsWhatTheVectorViewShows)
{
    // The makers capture nothing and so convert to function pointers; a solid is built when its
    // case is reached.
    const struct {
        const char* name;
        GObject* (*solid)();
        bool hasArt;
    } cases[] = {
        {"holes", [] { return NewExtrudedLetter('B'); }, false},
        {"torus", [] { return NewTorus({}, 120, 40); }, false},
        {"art-on-box",
         [] {
             return NewBox({}, {200, 200, 200});
         },
         true},
        {"art-on-cylinder", [] { return NewCylinder({}, 120, 240); }, true},
        {"cut-by-near",
         [] {
             return NewBox({0, 0, -400}, {300, 20, 4000});
         },
         true},
    };
    for (const auto& c : cases) {
        ShowAlone(c.solid(), kShadeDiffuse);
        if (c.hasArt)
            MapPaths(kRasterRGB);
        // ShowAlone is counted on to leave the vector view in place, so its pixels are taken
        // before the draft is chosen.
        const std::vector<uint32_t> vector = ViewPixels();
        SavePicture(std::string(c.name) + "-vector");
        ChooseViewType(kViewNameDraft);
        SavePicture(std::string(c.name) + "-draft");
        const std::vector<uint32_t> draft = ViewPixels();

        // The two light differently, so pixels count as paper, gray, red or yellow.
        const auto kindOf = [](uint32_t pixel) {
            const uint32_t red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
            // Parts count as different from 20 levels on. 180, 40, 40 is red because green stays
            // near blue; 200, 190, 60 is yellow because red and green both stand out.
            return (pixel & kPaper) == kPaper ? 0 : red < blue + 20 ? 1 : green < blue + 20 ? 2 : 3;
        };
        int covered = 0, unlike = 0;
        for (size_t i = 0; i < draft.size(); ++i) {
            covered += kindOf(vector[i]) != 0;
            unlike += kindOf(vector[i]) != kindOf(draft[i]);
        }
        // Fewer than 4 in 100 covered pixels may differ. An empty vector picture fails as well,
        // since 0 is not less than 0.
        EXPECT_LT(unlike, covered / 25) << c.name;
    }
}

TEST_F(DraftView, TheSideTowardsTheLightIsBrighterAlsoWhenMirrored)
{
    for (const float mirror : {1, -1}) {
        GObject* const ball = NewSphere({}, 150);
        Matrix4 place;
        // Scaling x by -1 turns the surfaces' order of points around. A normal taken from that
        // order alone would point inwards and put the bright side opposite.
        place.Scale(mirror, 1, 1);
        ball->SetMatrix(place);
        ShowDraft(ball, kShadePhong);
        SavePicture("ball-draft");
        const PixelPoint middle = OnScreen({});
        const auto blueAt = [&](int32_t x, int32_t y) {
            return screen->Picture().Row(middle.y + y)[middle.x + x] & 255;
        };
        // Rows count downwards, so the first point is at the upper right and the second at the
        // lower left.
        EXPECT_GT(blueAt(70, -70), blueAt(-90, 90) + 60) << mirror;
    }
}

TEST_F(DraftView, FollowsCommandsAndTheirUndo)
{
    ShowDraft(NewBox({-100, 0, 0}), kShadePhong);
    // The steps build on one another, so their order matters. The Undo after Clear brings the
    // solids back, the next one takes back the move to the left, and Redo repeats that move.
    const std::function<void()> steps[] = {
        [&] { AddSphere({100, 0, 0}); }, [&] { Choose(kMenuSelectAll); }, [&] { Press("Up"); },
        [&] { Choose(kMenuGroup); },     [&] { Press("Left"); },          [&] { Choose(kMenuHideSelection); },
        [&] { Choose(kMenuUndo); },      [&] { Choose(kMenuClear); },     [&] { Choose(kMenuUndo); },
        [&] { Choose(kMenuUndo); },      [&] { Choose(kMenuRedo); },
    };
    for (int index = 0; const auto& step : steps) {
        const std::vector<uint32_t> before = ViewPixels();
        step();
        // Step 3 groups what is selected, which need not change a pixel.
        EXPECT_TRUE(index == 3 || PixelsUnlike(before) > 0) << index;
        // This also rebuilds the view, so an error in one step is not carried into the next.
        EXPECT_EQ(OutdatedPixels(), 0) << index;
        ++index;
    }
}

TEST_F(DraftView, AClickTakesTheNearestSolidAndADragMovesIt)
{
    // Smaller z is nearer: the ball at 0 stands before the box at 200. The box is object 0, the
    // ball object 1.
    ShowRed(NewBox({0, 0, 200}, {300, 300, 20}));
    AddSphere({60, 60, 0});
    Click(OnScreen({70, 75, 0}));
    EXPECT_EQ(Selected(), "1");
    Click(OnScreen({-70, 75, 0}));
    EXPECT_EQ(Selected(), "0");

    const uint32_t ball = ColorAt({70, 75, 0});
    HoldAndDrag(OnScreen({70, 75, 0}), OnScreen({220, 75, 0}));
    // The drag goes 150 to the right, from 60 to 210. The end point is the same spot of the ball
    // as the start, so it must have the same color, and the start must show the box again.
    EXPECT_NEAR(Object(1).Bounds().GetCenter().x, 210, 1);
    EXPECT_EQ(ColorAt({70, 75, 0}), kRed);
    EXPECT_EQ(ColorAt({220, 75, 0}), ball);
    EXPECT_EQ(OutdatedPixels(), 0);
}

TEST_F(DraftView, OfTwoFacesInOnePlaneTheLaterIsSeenAndHitAsInTheRasterView)
{
    ShowRed(NewBox({}, {300, 300, 100}));
    // Both boxes are 100 deep around the origin, so their front faces share the plane z = -50 and
    // depth alone cannot decide between them.
    GObject* const later = NewBox({}, {200, 200, 100});
    for (Surface3D* const surface : later->surfaces)
        surface->attrIndex = PaintOf(ColorValue::Process(1, 1, 0, 0), kShadeFlat);
    Doc().scene->AddNewChild(later);
    for (const float lens : {0, 50}) {
        Doc().ApplyPreset(lens, StandardViewAngles[6], 0);
        for (const int view : {kViewNameRaster, kViewNameDraft}) {
            ChooseViewType(view);
            for (float y = -95; y < -10; y += 5) { // below the axes
                for (float x = -95; x < 100; x += 5)
                    ASSERT_EQ(HueAt({x, y, -50}), kBlue) << view << ", lens " << lens << ": " << x << ", " << y;
                Click(OnScreen({50, y, -50}));
                ASSERT_EQ(Selected(), "1") << view << ", lens " << lens << ": " << y;
                // Without this, the next row could pass on the selection left by the click before.
                Choose(kMenuDeselectAll);
            }
        }
    }
}

TEST_F(DraftView, ADragWithAnyToolLeavesNothingBehind)
{
    for (const int tool : {kSelectionTool, kBoxTool, kSphereTool, kScaleTool, kTrackballTool}) {
        // A new box for each tool keeps what one drag did out of the next.
        ShowDraft(NewBox(), kShadePhong);
        Choose(kMenuSelectAll);
        app->SelectPaletteTool(tool, true);
        const std::vector<uint32_t> before = ViewPixels();
        const PixelPoint from = OnScreen({20, 20, -50}), to = {from.x + 150, from.y - 120};
        screen->Move(from).After(10).Press().After(400).Move({from.x + 50, from.y - 50}).After(50).Move(to);
        // A look at the drag half way, saved when the environment names a folder for it.
        if (const char* const pictures = std::getenv("VERTISCAPE_PICTURES"))
            screen->After(50).SavePicture(pictures + ("/draft-drag-" + std::to_string(tool)) + ".png");
        screen->After(50).Release();
        Wait(1500);
        // A drag that did nothing would leave nothing behind either, so a clear change is asked
        // for first.
        EXPECT_GT(PixelsUnlike(before), 2000) << tool;
        EXPECT_EQ(OutdatedPixels(), 0) << tool;
    }
}

TEST_F(DraftView, RevertingShowsTheSavedScene)
{
    ShowRed(NewBox());
    SaveAs("a.vsc");
    const std::vector<uint32_t> saved = ViewPixels();
    AddSphere({100, 0, 0});
    // The sphere makes the document differ from its file, so the answer to the question has to be
    // ready before the command is chosen.
    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_LT(PixelsUnlike(saved), 10) << "the file rounds its numbers";
}

TEST_F(DraftView, NewPaintShows)
{
    ShowDraft(NewBox());
    Choose(kMenuSelectAll);
    PaintSelection(kRedInk);
    EXPECT_EQ(ColorAt({20, -20, -50}), kRed);
}

TEST_F(DraftView, AnExportedPictureIsFilledToItsEdges)
{
    ShowRed(NewBox({}, {300, 300, 300}));
    const PixelPoint middle = OnScreen({});
    const IntPoint centre = Doc().ScreenToView({middle.x, middle.y});
    std::unique_ptr<RasterArt> picture;
    // The area is 101 wide, which at 1.5 makes 151.5 pixels, so the last column is covered in
    // part. The last byte of the picture is the blue of its lower right pixel: 0 on the red cube,
    // 255 if paper was left there.
    ASSERT_EQ(OffscreenExport(*Doc().GetViewHandlers(), picture,
                              {centre.x - 50, centre.y - 400, centre.x + 51, centre.y}, kOffscreenScene, 1.5f, 1.5f),
              kOffscreenDone);
    const RasterData& pixels = *picture->raster;
    EXPECT_EQ(pixels.pixels[1], 255) << "above the cube";
    EXPECT_EQ(pixels.pixels[pixels.rowBytes * pixels.Height() - 1], 0);
}

TEST_F(DraftView, AnExportOfTheSelectionGoesOnBehindWhatIsLocked)
{
    ShowRed(NewBox({-120, 0, 0}));
    AddBox({0, 0, 0});
    AddBox({120, 0, 0});
    Choose(kMenuSelectAll);
    // Selecting comes first, then the first box is locked and the second deselected. That leaves
    // the third, which comes after both in the scene, so an export that stopped at either would
    // miss it.
    Object(0).SetFlags(kObjectLocked);
    Object(1).Select(0, 0);
    std::unique_ptr<RasterArt> picture;
    ASSERT_EQ(Export(picture, kOffscreenSelection), kOffscreenDone);
    EXPECT_EQ(ExportedAt(*picture, -120, 20), kPaper);
    EXPECT_EQ(ExportedAt(*picture, 20, 20), kPaper);
    EXPECT_NE(ExportedAt(*picture, 120, 20), kPaper);
}

TEST_F(DraftView, ACopyShowsWhatIsLockedAndACutDoesNot)
{
    ShowRed(NewBox());
    Choose(kMenuSelectAll);
    Object(0).SetFlags(kObjectLocked);
    const std::unique_ptr<Scene3D> copy = CopySelection(Doc());
    for (const LockedItems locked : {LockedItems::kCome, LockedItems::kStay}) {
        const std::unique_ptr<RasterArt> picture = PictureOfCopy(Doc(), *copy, locked);
        const RasterData& raster = *picture->raster;
        const uint8_t* const middle = raster.pixels + raster.Height() / 2 * raster.rowBytes + raster.Width() / 2 * 4;
        EXPECT_EQ(middle[3], locked == LockedItems::kCome ? 0 : 255); // blue: the box is red, the paper white
    }
    // Making the copy and its pictures must not touch the lock of the original.
    EXPECT_TRUE(Object(0).IsLocked());
}

TEST_F(DraftView, EveryMaterialIsAboutAsBrightAsInTheVectorView)
{
    for (const int32_t shader : {kShadeFlat, kShadeDiffuse, kShadePhong}) {
        ShowAlone(NewBox(), shader);
        const auto level = [&] { return static_cast<int>(ColorAt({20, -20, -50}) & 255); };
        // Read in the vector view, before the switch; the lambda then reads the same point of the
        // front face in the draft.
        const int vector = level();
        ChooseViewType(kViewNameDraft);
        EXPECT_NEAR(level(), vector, 45) << shader;
    }
}

TEST_F(DraftView, TheInsideOfAnOpenSolidIsLitLikeItsOutside)
{
    const auto levelOfHalfPipe = [&](float turn) {
        RevolveParams params;
        // With no caps and half a turn, the line at x = 100 becomes a half pipe, open at the front
        // or the back. Turning it by 180 degrees shows its other side to the same viewer and
        // light.
        params.endCaps = params.sideCaps = false;
        params.SetAngle(180);
        GObject* const pipe = params.RevolveArt(*NewOutline({"100 -100 m 100 100 L"}));
        Matrix4 place;
        place.RotateY(turn);
        pipe->SetMatrix(place);
        ShowDraft(pipe, kShadePhong);
        Doc().ApplyPreset(0, StandardViewAngles[0], 0);
        Wait();
        return static_cast<int>(ColorAt({10, 20, 0}) & 255);
    };
    EXPECT_NEAR(levelOfHalfPipe(0), levelOfHalfPipe(180), 12);
}

TEST_F(DraftView, AConeIsLitAlikeFromItsBaseToItsTip)
{
    ShowDraft(NewCone({}, 100, 200), kShadePhong);
    Doc().ApplyPreset(0, StandardViewAngles[0], 0);
    Wait();
    // At height y the cone has the radius (100 - y) / 2, which is 20 at 60 and 90 at -80. A share
    // of 0.7 gives x = 14 and x = 63, two points on one line to the tip, where the surface leans
    // the same way.
    const auto levelAt = [&](float share, float y) { return int(ColorAt({share * (100 - y) / 2, y, 0}) & 255); };
    for (const float side : {-0.7f, 0.f, 0.7f})
        EXPECT_NEAR(levelAt(side, 60), levelAt(side, -80), 18) << side;
    // An evenly gray cone would pass the comparison above, so the middle also has to be brighter
    // than the left side.
    EXPECT_GT(levelAt(0, 60), levelAt(-0.7f, 60) + 20);
}

// --- Artwork

TEST_F(DraftView, ArtworkIsSeenAndHitOnlyWhereItHasPaint)
{
    ShowRed(NewBox({0, 0, 200}, {300, 300, 20}));
    AddArtwork({}, ColorValue::Process(1, 1, 0, 0), ColorValue::Gray(0));
    Choose(kMenuDeselectAll);
    SavePicture("draft-artwork");
    const struct {
        Vector3 point;
        uint32_t hue;
        const char* hit;
    } cases[] = {
        {{-50, 50, 0}, kBlue, "1"}, {{50, 50, 0}, kRed, "0"}, {{50, -50, 0}, 0, "1"}, {{-50, -50, 0}, kRed, "0"}};
    for (const auto& [point, hue, hit] : cases) {
        EXPECT_EQ(HueAt(point), hue) << point.x << ", " << point.y;
        Click(OnScreen(point));
        EXPECT_EQ(Selected(), hit) << point.x << ", " << point.y;
    }
}

TEST_F(DraftView, ArtworkHasTheThinLinesAlongItsEdges)
{
    auto frame = std::make_unique<ArtList>();
    // Four bars, one unit wide, around a frame of 80 by 60. Zooming out makes them thinner than at
    // first, and they still have to show.
    for (const Rect2D& side : {Rect2D{-40.5f, -30.5f, -39.5f, 30.5f},
                               {39.5f, -30.5f, 40.5f, 30.5f},
                               {-40.5f, -30.5f, 40.5f, -29.5f},
                               {-40.5f, 29.5f, 40.5f, 30.5f}}) {
        Art* const line = MakeRectanglePath(side);
        line->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(kRedInk, kShadeFlat), false);
        frame->Append(line);
    }
    Doc().DoCommand(new CommitArtGObjectCommand(*Doc().scene, nullptr, std::move(frame), {}, "frame"));
    Choose(kMenuDeselectAll);
    ChooseViewType(kViewNameDraft);
    for (const int steps : {0, 1, 2}) {
        for (const auto& [middle, across] : {std::pair{Vector3(-40, 10, 0), Vector3(1, 0, 0)},
                                             {{40, 10, 0}, {1, 0, 0}},
                                             {{10, -30, 0}, {0, 1, 0}},
                                             {{10, 30, 0}, {0, 1, 0}}}) {
            bool isThere = false;
            // Five places across the bar are tried, because rounding to pixels may shift it a
            // little; one red place is enough.
            for (float offset = -2; offset <= 2; ++offset)
                isThere |= HueAt(middle + across * offset) == kRed;
            EXPECT_TRUE(isThere) << middle.x << "," << middle.y << " after Zoom Out x " << steps;
        }
        Choose(kMenuZoomOut);
    }
}

TEST_F(DraftView, ArtworkIsAsFineAfterItWasScaled)
{
    auto art = std::make_unique<ArtList>();
    Art* const disc = MakeEllipsePath({-5, -5, 5, 5});
    disc->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(kRedInk, kShadeFlat), false);
    art->Append(disc);
    Doc().DoCommand(new CommitArtGObjectCommand(*Doc().scene, nullptr, std::move(art), {}, "disc"));
    ChooseViewType(kViewNameDraft);
    Matrix4 larger;
    larger.Scale(30, 30, 1);
    // The disc is still selected from its commit, so the command applies to it. It grows from 10
    // to 300 across, and an outline kept from the small size would be coarser than the one in a
    // view built anew.
    Doc().DoCommand(new ScaleCommand(Doc().GetCommandTarget(), larger));
    Wait();
    EXPECT_EQ(OutdatedPixels(), 0);
}

TEST_F(DraftView, NothingShowsBetweenCardsThatMeet)
{
    // The second card is laid flat and moved so that it covers z from 0 to 120 at y = 60. It meets
    // the upright first card along that card's top edge.
    Matrix4 lid;
    lid.RotateX(90);
    lid.Translate(0, 60, 60);
    for (const Matrix4& place : {Matrix4(), lid}) {
        ArtGObject* const card = new ArtGObject;
        card->SetArt(new ArtList);
        Art* const sheet = MakeRectanglePath({-60, -60, 60, 60});
        sheet->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(kRedInk, kShadeFlat), false);
        card->GetArt()->Append(sheet);
        card->Transform(place, false);
        Doc().scene->AddNewChild(card);
    }
    Doc().ApplyPreset(0, {-25, 20}, 0);
    ChooseViewType(kViewNameDraft);
    SavePicture("draft-cards");
    for (float x = -55; x <= 55; ++x)
        for (const float y : {59.f, 60.f})
            EXPECT_EQ(HueAt({x, y, 0}), kRed) << x;
}

TEST_F(DraftView, ArtworkFollowsItsPaintAndItsCustomColors)
{
    ColorValue spot = kRedInk;
    spot.kind = kColorCustom;
    spot.tint = 1;
    spot.SetName("Spot");
    // The dictionary gets its own copy; the local color is used further on to paint with and to
    // find the entry.
    Doc().GetColorDictionary()->InsertSorted(spot.Clone());
    ChooseViewType(kViewNameDraft);
    AddArtwork({}, ColorValue::Gray(0), ColorValue::Gray(0));
    PaintSelection(spot);
    EXPECT_EQ(HueAt({-50, 50, 0}), kRed);

    CustomColorsEdit edit(*Doc().GetColorDictionary());
    // Here the inks of the named color change, not the paint of the artwork, so the view has to
    // find by itself what uses that color.
    edit.SetInks(edit.Colors().Find(spot), ColorValue::Process(1, 1, 0, 0));
    Doc().DoCommand(edit.Commit(&Doc(), *Doc().scene->attributeTable));
    Wait();
    EXPECT_EQ(HueAt({-50, 50, 0}), kBlue) << "although it is not selected";
    Choose(kMenuUndo);
    EXPECT_EQ(HueAt({-50, 50, 0}), kRed);
}

TEST_F(DraftView, WhiteArtworkIsWhiteWhateverTheLight)
{
    // The red box behind tells white artwork from artwork that is missing, which would look the
    // same before bare paper.
    ShowRed(NewBox({0, 0, 200}, {300, 300, 20}));
    AddArtwork({}, ColorValue::Gray(1), ColorValue::Gray(1));
    Choose(kMenuDeselectAll);
    EXPECT_EQ(ColorAt({-50, 50, 0}), kPaper);
}

TEST_F(DraftView, ArtworkWithoutAnAreaShowsNothing)
{
    ChooseViewType(kViewNameDraft);
    const std::vector<uint32_t> empty = ViewPixels();
    ArtList* const unpaintedLine = new ArtList;
    unpaintedLine->Append(MakeRectanglePath({-100, 0, 100, 0}));
    // No list, an empty list, and a rectangle without height or paint. The cast is needed because
    // a bare nullptr would leave the type of the braced list undetermined.
    for (ArtList* const art : {static_cast<ArtList*>(nullptr), new ArtList, unpaintedLine}) {
        ArtGObject* const placed = new ArtGObject;
        placed->SetArt(art);
        Doc().scene->AddNewChild(placed);
    }
    // The objects went into the scene without a command, so this notice is what makes the view
    // take them in.
    Doc().DoCommand(new DocumentChangeNotice);
    Wait();
    EXPECT_EQ(PixelsUnlike(empty), 0);
    std::unique_ptr<RasterArt> picture;
    EXPECT_EQ(Export(picture), kOffscreenDone);
}

// --- Progress, cancelling, and lack of memory

TEST_F(DraftView, AnExportMovesTheBarOfTheHost)
{
    ShowRed(NewBox());
    // The switch gets its former value back when the test ends, also if a check fails.
    const ScopedValue showsProgress(plugInProgressSwitch, true);
    const ProgressScope operation(kProgressMessageRendering, 100);
    const std::unique_ptr<PixelMap> world(NewOffscreenBitmap(32, 10, 10, true, kDirectBitmap));
    EXPECT_EQ(Doc().GetViewHandlers()->RenderToPixelWorld({0, 0, 10, 10}, ToFace(world.get()), kOffscreenScene, 1, 1),
              0);
    // The bar counts parts of the scene, not pixels, so a bitmap of 10 by 10 is enough to bring it
    // to the full count.
    EXPECT_EQ(ProgressGetValue(), Doc().scene->CountRenderUnits(false));
}

TEST_F(DraftView, ACancelledExportGivesNoPicture)
{
    ShowRed(NewBox());
    const ScopedValue showsProgress(plugInProgressSwitch, true);
    const CancelledOperation operation;
    std::unique_ptr<RasterArt> picture;
    EXPECT_EQ(Export(picture), kOffscreenCancelled);
    EXPECT_FALSE(picture);
}

TEST_F(DraftView, WhatACancelLeavesOutStaysOutUntilTheViewIsChosenAgain)
{
    ShowRed(NewBox());
    ChooseViewType(kViewNameWireframe);
    {
        // The cancel covers just the change to the draft. It ends with the block, so the sphere
        // added next is drawn as usual.
        const CancelledOperation operation;
        Doc().SelectViewType(IndexOfDraft());
    }
    AddSphere({120, 0, 0});
    EXPECT_TRUE(Doc().IsViewType(kViewNameDraft));
    EXPECT_FALSE(ProgressDialog::Current());
    // The box is still in the scene; adding the sphere must not bring it into the view by the way.
    EXPECT_EQ(ColorAt({20, 20, 0}), kPaper);
    EXPECT_NE(ColorAt({120, 20, 0}), kPaper);

    ChooseViewType(kViewNameWireframe);
    ChooseViewType(kViewNameDraft);
    EXPECT_EQ(ColorAt({20, 20, 0}), kRed);
}

TEST_F(DraftView, ALargeDocumentThatOpensCanBeCancelled)
{
    ChooseViewType(kViewNameDraft);
    for (int i = 0; i < 60; ++i)
        Doc().scene->AddNewChild(NewBox());
    const ScopedValue showsProgress(plugInProgressSwitch, true);
    {
        // The boxes are already in the scene but not in the view, so the cancelled notice is what
        // would have brought them in.
        const CancelledOperation operation;
        Doc().DoCommand(new DocumentChangeNotice);
    }
    Wait();
    EXPECT_EQ(ColorAt({20, 20, 0}), kPaper);
    ChooseViewType(kViewNameWireframe);
    ChooseViewType(kViewNameDraft);
    EXPECT_NE(ColorAt({20, 20, 0}), kPaper);
}

TEST_F(DraftView, AnExportWithoutMemoryForATextureOrAColorFails)
{
    ShowRed(NewBox({0, 0, 200}, {300, 300, 20}));
    MapPicture({.side = 8}); // for which the graphics library takes memory while it paints
    AddArtwork({}, ColorValue::Gray(0), ColorValue::Gray(0));
    // Whole rows are compared, together with any bytes that pad them.
    const auto bytesOf = [](const RasterData& data) { return std::span(data.pixels, data.rowBytes * data.Height()); };
    std::unique_ptr<RasterArt> sound;
    const ScopedValue withoutProgress(plugInProgressSwitch, false);
    ASSERT_EQ(Export(sound), kOffscreenDone);
    int failed = 0;
    // Each round lets one more allocation succeed before the failure, so the failure wanders
    // through the whole export. The first round in which it does not strike has gone past the last
    // allocation, and the loop ends.
    for (int successes = 0;; ++successes) {
        std::unique_ptr<RasterArt> picture;
        const AllocationFault fault(successes, 1);
        const int result = Export(picture);
        if (result == kOffscreenDone)
            EXPECT_TRUE(std::ranges::equal(bytesOf(*picture->raster), bytesOf(*sound->raster))) << successes;
        else
            failed += result == kOffscreenNoMemory;
        if (!fault.Struck())
            break;
    }
    // At least one round must have ended for lack of memory, or the loop has shown nothing.
    EXPECT_GT(failed, 0);
}

TEST_F(DraftView, ALackOfMemoryIsToldOnceAndTheViewGoesOn)
{
    ShowRed(NewBox({0, 0, 200}, {300, 300, 20}));
    Choose(kMenuSelectAll);
    PaintSelection(ColorValue::Gray(0.5)); // which takes no memory to read
    AddArtwork({}, ColorValue::Gray(0), ColorValue::Gray(0));
    Choose(kMenuDeselectAll);
    const uint32_t box = ColorAt({50, 50, 0});
    ASSERT_NE(box, 0xFFFFFFu);
    DocumentChangeNotice notice;
    // The failure moves on by one allocation per round until one leads to an alert. An answer is
    // laid ready each time and dropped if it was not used.
    for (int successes = 0; Alerts().empty(); ++successes) {
        AnswerAlert(kAlertYes);
        const AllocationFault fault(successes, 1);
        Doc().GetViewHandlers()->Notify(notice);
        ForgetAnswers();
        // A round without a failure could never raise the alert, so this also keeps the loop from
        // running forever.
        ASSERT_TRUE(fault.Struck());
    }
    Wait();
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureNoMemory));
    EXPECT_TRUE(Doc().IsViewType(kViewNameDraft));
    EXPECT_EQ(ColorAt({50, 50, 0}), box);

    // With memory at hand again, the same notice brings in the black artwork that was left out.
    Doc().GetViewHandlers()->Notify(notice);
    Wait();
    EXPECT_EQ(ColorAt({-50, 50, 0}), 0u);
}

} // namespace
