#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Studio.h"

namespace {

class Title : public Studio {
public:
    void ClickInExtrudePalette(int item)
    {
        InPalette(kMenuExtrudePalette, kExtrudePalette, [=, this](WindowHandle palette) { ClickItem(palette, item); });
    }

    void ExtrudeWord()
    {
        InPalette(kMenuExtrudePalette, kExtrudePalette, [this](WindowHandle palette) {
            FillIn(palette, {{kExtrudeDepth, "44 pt"}, {kExtrudeName, "Title"}});
            ClickItem(palette, kExtrudeProfileButton);
        });
        TypeText({-270, 0}, "Vertiscape", "URW Bookman", "Demi", 100);
        SavePicture("title-1-word");
        ApplyAndClose();
    }

    // The path is the letters' wall from front to back; it is scaled to the depth.
    void DrawBevel()
    {
        constexpr int kDrawInsteadButton = 1024; // of the dialog that asks for a bevel's file
        InNextDialog([this](WindowHandle dialog) {
            for (WindowHandle part = GetTopWindow(dialog); part; part = GetWindow(part, GW_HWNDNEXT))
                if (GetDlgItem(part, kDrawInsteadButton))
                    return ClickItem(part, kDrawInsteadButton);
        });
        ClickInExtrudePalette(kExtrudeBevelButton);
        Use(kPenTool);
        for (const Point2D& corner : {Point2D(0, 150), {10, 140}, {10, -140}, {0, -150}})
            ClickAt(corner);
        SavePicture("title-2-bevel");
        ClickInExtrudePalette(kExtrudeInward);
        ApplyAndClose();
    }

    void ColorFrontAndSides()
    {
        Paint({.fill = "Tangerine", .shade = "Wine", .ambient = 10});
        SelectSurfaces([](const Surface3D& surface) { return surface.flags & kSurfaceCap; });
        Paint({.fill = "Cobalt", .shade = "Navy", .ambient = 40});
        Choose(kMenuDeselectAll);
    }
};

TEST_F(Title, IsExportedAsTheWindowShowsItAndComesBackAsPaths)
{
    ASSERT_NO_FATAL_FAILURE(ExtrudeWord());
    ASSERT_EQ(ObjectCount(), 1);
    ASSERT_NO_FATAL_FAILURE(DrawBevel());
    Choose(kMenuFirstStandardView);
    ChooseViewType(kViewNameVector);
    ColorFrontAndSides();
    SetLights({{{-0.45, 0.55}, 100}, {{0.7, -0.1}, 45}});
    LookFrom(45, -22, 16);
    SavePicture("title-3-vector");
    ExportArtwork("Title.eps");
    KeepPicture("title-4-eps", ReadPicture::OfEps(folder, "Title.eps", 200));
    KeepAsSample("Title.vsc");
}

} // namespace
