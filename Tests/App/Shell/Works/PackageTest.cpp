#include "App/Dialog/Objects/ObjectsPalette.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Studio.h"

namespace {

enum Row { kBoxRow, kConeRow, kCylinderRow, kSphereRow };

// The box lies unfolded in the mapping window: left side, front, right side, back.
constexpr float kLeftEdge = -400, kFrontLeft = -250, kFrontRight = 0, kBackRight = 400;

class Package : public Studio {
public:
    void Create(int16_t menuItem, int sizesButton, const Entries& sizes)
    {
        InNextDialog([&](WindowHandle dialog) {
            ClickItem(dialog, sizesButton);
            FillIn(dialog, sizes);
            ClickItem(dialog, kOkButton);
        });
        Choose(menuItem);
    }

    void MakeBox()
    {
        Create(kMenuCreateBox, kBoxFreeButton, {{kBoxWidth, "250"}, {kBoxHeight, "280"}, {kBoxDepth, "150"}});
        Paint({.fill = "Paper White", .shade = "Slate", .ambient = 45});
        Choose(kMenuMapArtwork);
        DrawPolygon({{kLeftEdge, -140},
                     {kLeftEdge, -20},
                     {kFrontLeft, -50},
                     {kFrontRight, -10},
                     {kBackRight, -20},
                     {kBackRight, -140}});
        Fill("Lagoon");
        DrawPolygon({{kLeftEdge, -140},
                     {kLeftEdge, -70},
                     {kFrontLeft, -62},
                     {kFrontRight, -80},
                     {kBackRight, -70},
                     {kBackRight, -140}});
        Fill("Navy");
        TypeText({kFrontLeft + 22, 10}, "Solids", "URW Gothic", "Demi", 72);
        Fill("Navy");
        TypeText({kFrontLeft + 26, -116}, "cone, cylinder and sphere", "URW Gothic", "Demi", 16);
        Fill("Paper White");
        SavePicture("package-1-wrapping");
        ApplyAndClose();
    }

    void AddSolids()
    {
        Create(kMenuCreateCone, kConeRoundButton, {{kConeHeight, "260"}, {kConeRadius, "85"}});
        Paint({.fill = "Tomato", .shade = "Wine", .ambient = 15, .gloss = 10, .blendSteps = 40});
        Create(kMenuCreateCylinder, kConeRoundButton, {{kConeHeight, "400"}, {kConeRadius, "36"}});
        Paint({.fill = "Lagoon", .shade = "Navy", .ambient = 15, .gloss = 10, .blendSteps = 40});
        RotateBy({0, 0, 90});
        Create(kMenuCreateSphere, kSphereRoundButton, {{kSphereRadius, "62"}});
        Paint({.fill = "Sunflower", .shade = "Terracotta", .ambient = 15, .gloss = 10, .blendSteps = 40});
    }

    void InObjectsPalette(int row, const std::function<void(PixelPoint name)>& act)
    {
        constexpr int32_t kNameColumn = 90;
        InPalette(kMenuObjectsPalette, kObjectsPalette, [&](WindowHandle palette) {
            const int32_t height = static_cast<ObjectsPalette*>(app->FindPalette(kObjectsPalette))->RowHeight();
            const int32_t middle = ObjectsPalette::kRowsTop + (2 * row + 1) * height / 2;
            act(PointIn(GetDlgItem(palette, kObjectsList), {kNameColumn, middle}));
        });
    }

    void MoveRow(Row row, const Vector3& distance)
    {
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
};

TEST_F(Package, IsExportedAsLargePictures)
{
    ChooseViewType(kViewNameVector);
    ASSERT_NO_FATAL_FAILURE(MakeBox());
    MoveBy({0, -50, 0});
    Choose(kMenuLockSelection);
    AddSolids();
    Choose(kMenuUnlockAll);
    Choose(kMenuSelectAll);
    Choose(kMenuAlignCenters);
    for (int i = 0; i < 4; ++i)
        printf("%s\n", Describe(Object(i).Bounds()).c_str());
    MoveRow(kConeRow, {-40, 160, 0});
    MoveRow(kCylinderRow, {0, 50, 0});
    MoveRow(kSphereRow, {105, 135, -50});
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    int row = 0;
    for (const char* name : {"Package", "Carton", "Spire", "Axle", "Sun"})
        Rename(row++, name);
    Choose(kMenuDeselectAll);
    LookFrom(35, -30, 20);
    SetLights({{{0.25, 0.4}, 100}, {{-0.7, 0.2}, 35}});
    SavePicture("package-3-vector");
    KeepAsSample("Package.vsc");
    ExportPicture("Vector.tif", 5000);
    KeepPicture("package-4-vector-tiff", ReadPicture::OfTiff(folder, "Vector.tif"));
}

} // namespace
