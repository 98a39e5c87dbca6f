/*
 * Extrudes a word, bevels, paints and lights it, then checks that the exported EPS looks like the
 * window and comes back as paths that can be edited. The steps build on the selection and the
 * window that the one before has left; the word and the bevel are each drawn in an object's window
 * and end with ApplyAndClose. One picture of the window is the yardstick both for the interpreted
 * file and for the paths placed in a new document.
 */
#include "App/Scene/Surfaces/Surface3D.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Shell/Works/Workshop.h"

namespace {

constexpr uint32_t kGolden = 0xFFB80D, kDeepBlue = 0x183868;

class Title : public Workshop {
public:
    void ClickInExtrudePalette(int item)
    {
        InPalette(kMenuExtrudePalette, kExtrudePalette, [=, this](WindowHandle palette) { ClickItem(palette, item); });
    }

    void ExtrudeWord()
    {
        InPalette(kMenuExtrudePalette, kExtrudePalette, [this](WindowHandle palette) {
            FillIn(palette, {{kExtrudeDepth, "40 pt"}, {kExtrudeName, "Title"}});
            ClickItem(palette, kExtrudeProfileButton);
        });
        TypeText({-270, 0}, "Vertiscape", "URW Bookman", "Demi", 96);
        SavePicture("title-1-word");
        ApplyAndClose();
    }

    // The path is the letters' wall from front to back; it is scaled to the depth.
    void DrawBevel()
    {
        constexpr int kDrawInsteadButton = 1024; // of the dialog that asks for a bevel's file
        InNextDialog([this](WindowHandle dialog) {
            // The button belongs to a child window of the file dialog, not to the dialog itself,
            // so the children are asked for it in turn.
            for (WindowHandle part = GetTopWindow(dialog); part; part = GetWindow(part, GW_HWNDNEXT))
                if (GetDlgItem(part, kDrawInsteadButton))
                    return ClickItem(part, kDrawInsteadButton);
        });
        ClickInExtrudePalette(kExtrudeBevelButton);
        Use(kPenTool);
        // The type named for the first corner lets the others be bare braces. Four corners make
        // three stretches, and the path stays open. Each bevel takes 12 of its 300 units, which is
        // 12 / 300 * 40 = 1.6 pt of the depth.
        for (const Point2D& corner : {Point2D(0, 150), {12, 138}, {12, -138}, {0, -150}})
            ClickAt(corner);
        SavePicture("title-2-bevel");
        ClickInExtrudePalette(kExtrudeInward);
        ApplyAndClose();
    }

    void ColorFrontAndSides()
    {
        // The whole word is painted first and the caps after it; the other way round they would
        // lose their own colour.
        Paint({.fill = "Sky", .shade = "Navy", .ambient = 0});
        // This clicks on the screen, so it reaches only the caps that the current view shows. The
        // test therefore chooses a standard view first.
        SelectSurfaces([](const Surface3D& surface) { return surface.flags & kSurfaceCap; });
        Paint({.fill = "Sunflower", .shade = "Tangerine", .ambient = 30});
        Choose(kMenuDeselectAll);
    }

    void ExpectEditablePaths(const std::string& file, const ReadPicture& shown)
    {
        Choose(kMenuNew);
        Import(file);
        ASSERT_EQ(ObjectCount(), 1);
        Choose(kMenuEditArtwork);
        ASSERT_TRUE(AsObjectWindow(app->currentWindow));
        SavePicture("title-5-placed");
        EXPECT_LT(Shown().Mismatch(shown), kAlike);

        const Rect2D before = Front().artwork->ExactBounds();
        Use(kDirectSelectionTool);
        // The frame spans the full height but reaches just 15 units in from the right edge, so the
        // points further left stay unselected.
        DragOnPage({before.x1 + 20, before.y1 + 20}, {before.x1 - 15, before.y0 - 20});
        // Each press has to move the points by one unit, ten in all.
        for (int step = 0; step < 10; ++step)
            Press("Right");
        EXPECT_NEAR(Front().artwork->ExactBounds().x1, before.x1 + 10, 0.5) << "the last points have moved";
        EXPECT_NEAR(Front().artwork->ExactBounds().x0, before.x0, 0.01) << "and no others";
        // Taken before the edit is applied, so that the last check can see the solid grow by the
        // same 10.
        const BBox3D placed = Object(0).Bounds();
        ApplyAndClose();
        EXPECT_NEAR(Object(0).Bounds().max.x - Object(0).Bounds().min.x, placed.max.x - placed.min.x + 10, 0.5);
    }
};

TEST_F(Title, IsExportedAsTheWindowShowsItAndComesBackAsPaths)
{
    ASSERT_NO_FATAL_FAILURE(ExtrudeWord());
    ASSERT_EQ(ObjectCount(), 1);
    const std::size_t plainSurfaces = SurfacesOf(Object(0)).size();
    ASSERT_NO_FATAL_FAILURE(DrawBevel());
    // With 2 caps and 20 walls, 22 surfaces would become 62.
    EXPECT_GT(SurfacesOf(Object(0)).size(), 2 * plainSurfaces) << "each wall has become three";

    Choose(kMenuFirstStandardView);
    ChooseViewType(kViewNameVector);
    ColorFrontAndSides();
    LookFrom(60, -26, 17);
    // Taken after LookFrom, so that only the lamps differ between the two pictures.
    const ReadPicture underOneLight = Shown();
    SetLights({{{0.7, -0.1}, 35}, {{-0.3, 0.5}, 100}});
    SavePicture("title-3-vector");
    const ReadPicture shown = Shown();
    EXPECT_GT(shown.Mismatch(underOneLight), 0);
    EXPECT_GT(shown.ShareNear(kGolden), 0.1);
    EXPECT_GT(shown.ShareNear(kDeepBlue), 0.05);
    KeepAsSample("Title.vsc");

    ExportArtwork("Title.eps");
    const ReadPicture painted = ReadPicture::OfEps(folder, "Title.eps", 216);
    KeepPicture("title-4-eps", painted);
    // 216 pixels per inch are 3 per point. Mismatch ignores size, so a wrong scale would show up
    // only here.
    EXPECT_NEAR(painted.ColoredRect().Width() / 3, shown.ColoredRect().Width(), 2);
    EXPECT_LT(painted.Mismatch(shown), kAlike);
    ExpectEditablePaths("Title.eps", shown);
}

} // namespace
