/*
 * Drives the program through wrapping a box in drawn artwork, adding a cone, a cylinder and a
 * sphere, and checks that the TIFF files exported from it look like the window. The helpers act on
 * the current selection and on rows counted in the order of creation, so the order of the calls
 * matters: wrap, add, align, move, then group, after which the row numbers mean something else.
 * The second test begins from a stored sample, not from what the first one has made.
 */
#include "App/Document/Export/ViewPicture.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Workshop.h"

namespace {

// Serves both as index for Object() and as row in the objects palette, so it must follow the order
// in which WrapBox and AddSolids create the solids. It holds only until GroupAndName: then row 0
// is the group and the box is row 1.
enum Row { kBoxRow, kConeRow, kCylinderRow, kSphereRow };

// The box lies unfolded in the mapping window: left side, front, right side, back.
constexpr float kLeftEdge = -400, kFrontLeft = -250, kFrontRight = 0, kRightEdge = 150, kBackRight = 400;
// Half of the box's height of 280. The edges above follow from its depth of 150 and width of 250:
// -400 + 150 = -250, + 250 = 0, + 150 = 150, + 250 = 400. Whoever changes the sizes in WrapBox
// must change these too.
constexpr float kFloor = -140;

constexpr uint32_t kConeRed = 0xE82018, kCylinderGreen = 0x30A0A0, kSphereYellow = 0xFFB818, kBandBlue = 0x68B0E0;

class Package : public Workshop {
public:
    void Create(int16_t menuItem, int sizesButton, const Entries& sizes)
    {
        // The answer is set up first, because the dialog comes up while Choose runs; the captured
        // references are still alive then.
        InNextDialog([&](WindowHandle dialog) {
            ClickItem(dialog, sizesButton);
            FillIn(dialog, sizes);
            ClickItem(dialog, kOkButton);
        });
        Choose(menuItem);
    }

    // All around the box, below a line that has these heights at the edges.
    void DrawHills(const std::array<float, 4>& heights, const char* color)
    {
        // The back's right edge takes heights[0] again, since it meets the left side's outer edge
        // once the box is folded.
        DrawPolygon({{kLeftEdge, kFloor},
                     {kLeftEdge, heights[0]},
                     {kFrontLeft, heights[1]},
                     {kFrontRight, heights[2]},
                     {kRightEdge, heights[3]},
                     {kBackRight, heights[0]},
                     {kBackRight, kFloor}});
        Fill(color);
    }

    void WrapBox()
    {
        Create(kMenuCreateBox, kBoxFreeButton, {{kBoxWidth, "250"}, {kBoxHeight, "280"}, {kBoxDepth, "150"}});
        Paint({.fill = "Cobalt", .shade = "Ink Black", .ambient = 40});
        Choose(kMenuMapArtwork);
        // Sky goes first, as the sand is drawn over its lower part.
        DrawHills({-20, -48, -22, -40}, "Sky");
        DrawHills({-60, -64, -78, -55}, "Sand");
        TypeText({kFrontLeft + 26, 8}, "Solids", "URW Gothic", "Demi", 72);
        Fill("Paper White");
        TypeText({kFrontLeft + 22, -116}, "cone, cylinder and sphere", "URW Gothic", "Demi", 16);
        Fill("Cobalt");
        SavePicture("package-1-wrapping");
        ApplyAndClose();
    }

    void AddSolids()
    {
        const auto shiny = [](const char* fill, const char* shade) {
            return Look{.fill = fill, .shade = shade, .ambient = 5, .gloss = 25, .matte = 75, .blendSteps = 48};
        };
        // Nothing is selected before the calls of Paint and RotateBy; they rely on the newest
        // solid being the selection.
        Create(kMenuCreateCone, kConeRoundButton, {{kConeHeight, "200"}, {kConeRadius, "72"}});
        Paint(shiny("Tomato", "Wine"));
        Create(kMenuCreateCylinder, kConeRoundButton, {{kConeHeight, "390"}, {kConeRadius, "36"}});
        Paint(shiny("Lagoon", "Navy"));
        RotateBy({0, 0, 90});
        Create(kMenuCreateSphere, kSphereRoundButton, {{kSphereRadius, "56"}});
        Paint(shiny("Sunflower", "Terracotta"));
    }

    void AlignCentres()
    {
        Choose(kMenuSelectAll);
        Choose(kMenuAlignCenters);
        for (const Row row : {kConeRow, kCylinderRow, kSphereRow})
            EXPECT_LT((Object(row).Bounds().GetCenter() - Object(kBoxRow).Bounds().GetCenter()).Length(), 0.1);
    }

    void MoveRow(Row row, const Vector3& distance)
    {
        // Otherwise solids selected earlier could move along with this one.
        Choose(kMenuDeselectAll);
        InObjectsPalette(row, [this](PixelPoint name) { Click(name); });
        MoveBy(distance);
    }

    void Rename(int row, const std::string& newName)
    {
        InObjectsPalette(row, [&](PixelPoint name) {
            DoubleClick(name);
            Type(newName);
            Press("Enter");
            SavePicture("package-2-names");
        });
    }

    void GroupAndName()
    {
        Choose(kMenuSelectAll);
        Choose(kMenuGroup);
        ASSERT_EQ(ObjectCount(), 1);
        int row = 0;
        for (const char* name : {"Package", "Carton", "Spire", "Axle", "Sun"})
            Rename(row++, name);
        std::string names;
        // The comma operator appends the name and then answers kVisitParts, so the walk goes on
        // into the group. Each name brings its own space, hence the one at the end.
        Object(0).Visit([&](Object3D& part) { return names += std::string(part.GetName()) + ' ', kVisitParts; });
        EXPECT_EQ(names, "Package Carton Spire Axle Sun ");
        Choose(kMenuDeselectAll);
    }

    void ExpectPicture(const std::string& file, int32_t width)
    {
        const ReadPicture picture = ReadPicture::OfTiff(folder, file);
        KeepPicture("package-" + file, picture);
        EXPECT_EQ(picture.Width(), width);
        // Mismatch lays both coloured rectangles on one grid, so the file may be far larger than
        // the window.
        EXPECT_LT(picture.Mismatch(Shown()), kAlike);
    }
};

TEST_F(Package, IsPiercedGroupedNamedAndExportedInFiveThousandPixels)
{
    ChooseViewType(kViewNameVector);
    ASSERT_NO_FATAL_FAILURE(WrapBox());
    MoveBy({0, -200, 0});
    AddSolids();
    ASSERT_EQ(ObjectCount(), 4);
    AlignCentres();
    // These distances count from the common centre that AlignCentres has just made.
    MoveRow(kConeRow, {-42, 205, 0});
    MoveRow(kCylinderRow, {0, 55, 0});
    MoveRow(kSphereRow, {105, 138, -50});
    ASSERT_NO_FATAL_FAILURE(GroupAndName());
    LookFrom(35, -30, 20);
    SetLights({{{-0.6, 0.6}, 55}, {{0.4, 0.1}, 100}});
    SavePicture("package-3-vector");
    KeepAsSample("Package.vsc");

    const ReadPicture shown = Shown();
    for (const uint32_t color : {kConeRed, kCylinderGreen, kSphereYellow, kBandBlue})
        EXPECT_GT(shown.ShareNear(color), 0.01) << std::hex << color;
    ExportPicture("Vector.tif", 5000);
    ExpectPicture("Vector.tif", 5000);
}

TEST_F(Package, IsExportedFromTheRasterViewAsLargeAsThatGoes)
{
    constexpr double kTooManyPixelsPerPoint = 6.32;
    OpenSample("Package.vsc");
    ChooseViewType(kViewNameRaster);
    SavePicture("package-4-raster");
    Rect2D area = PictureAreaOf(Doc(), *Doc().scene, false);
    SizeInWholePixels(area, 96);
    // One pixel below the limit, and two more are just above it. An area 400 wide has its limit at
    // 2528, so 2527 must pass and 2529 must be refused.
    const auto largest = static_cast<int32_t>((area.x1 - area.x0) * kTooManyPixelsPerPoint) - 1;

    // Answers are given in the order in which the export asks: the file, a width that is refused,
    // the alert, and the width again.
    AnswerFileDialog("Raster.tif");
    AnswerPictureWidth(largest + 2);
    AnswerAlert(kAlertYes);
    AnswerPictureWidth(largest);
    Choose(kMenuExport);
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorPictureTooLarge));
    ExpectPicture("Raster.tif", largest);
}

} // namespace
