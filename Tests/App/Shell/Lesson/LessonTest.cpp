/*
 * Goes through a beginner's whole job by menus, palettes and clicks: a vase is revolved, coloured
 * and labelled, a light and an extruded word are added, and the result is saved, reopened and
 * exported. The steps build on what the ones before left: Color selects nothing itself and so
 * follows RevolveVase directly, and MapLabel takes the vase as object 0. Drawings made in windows
 * of their own reach the document through ApplyAndClose.
 */
#include "App/Framework/Application/Preferences.h"
#include "Resources/Dialogs/LightingItems.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

constexpr int kProcessKind = kPaintFirstKind + 3;
constexpr int kMagentaField = kPaintMagenta + 1;
constexpr int kOkButton = 1;

// What the help tells a newcomer to do.
class Lesson : public ObjectWindowFixture {
public:
    // The palette is out of the way before and after.
    void InPalette(int16_t menuItem, int index, const std::function<void(WindowHandle)>& act)
    {
        // The item is a switch, showing the palette at the first choice and hiding it at the
        // second, so the palette must be hidden on entry.
        Choose(menuItem);
        act(app->FindPalette(index)->handle);
        Choose(menuItem);
    }

    void TypeWord(const Point2D& at, const std::string& word)
    {
        Use(kTextTool);
        ClickAt(at);
        Type(word);
    }

    void ApplyAndClose()
    {
        // Closing asks whether to apply the drawing, so the answer has to be there first.
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
    }

    void RevolveVase()
    {
        InPalette(kMenuRevolvePalette, kRevolvePalette, [this](auto p) { ClickItem(p, kRevolveProfileButton); });
        Use(kPenTool);
        for (const Point2D& corner : {Point2D(0, -90), {40, -90}, {70, -40}, {70, 40}, {25, 70}, {35, 100}})
            ClickAt(corner);
        ApplyAndClose();
    }

    void Color()
    {
        InPalette(kMenuColorPalette, kColorPalette, [this](WindowHandle palette) {
            ClickItem(palette, kProcessKind);
            FillIn(palette, kMagentaField, "70");
            ClickItem(palette, kPaintApply);
        });
    }

    void MapLabel()
    {
        Choose(kMenuDeselectAll);
        Use(kDirectSelectionTool);
        const BBox3D vase = Object(0).Bounds();
        // Aims at the front of the bounds, 20 to the right of the middle: for x from -70 to 70
        // that is x = 20.
        Click(OnScreen({(vase.min.x + vase.max.x) / 2 + 20, (vase.min.y + vase.max.y) / 2, vase.max.z}));
        Choose(kMenuMapArtwork);
        // On failure this leaves just the method, so the test wraps the call in
        // ASSERT_NO_FATAL_FAILURE to stop as well.
        ASSERT_TRUE(AsObjectWindow(app->currentWindow));
        TypeWord({0, 0}, "Vase");
        SavePicture("lesson-label");
        ApplyAndClose();
    }

    void AddLight()
    {
        InPalette(kMenuLightPalette, kLightPalette, [this](WindowHandle palette) {
            ClickItem(palette, kLightsNew);
            ClickItem(palette, kLightsApply);
        });
    }

    void ExtrudeWord()
    {
        Choose(kMenuDeselectAll);
        InPalette(kMenuExtrudePalette, kExtrudePalette, [this](auto p) { ClickItem(p, kExtrudeProfileButton); });
        TypeWord({0, 0}, "Hello");
        ApplyAndClose();
    }
};

TEST_F(Lesson, AVaseAndAWordAreMadeSavedReopenedAndExported)
{
    ChooseViewType(kViewNameDraft);
    RevolveVase();
    ASSERT_EQ(ObjectCount(), 1);
    const std::vector<uint32_t> plain = ViewPixels();
    Color();
    EXPECT_GT(PixelsUnlike(plain), 5000);
    ASSERT_NO_FATAL_FAILURE(MapLabel());
    const int lights = Doc().scene->lights->Count();
    AddLight();
    ExtrudeWord();
    ASSERT_EQ(ObjectCount(), 2);
    Choose(kMenuOffAxisView);
    ChooseViewType(kViewNameVector);
    SavePicture("lesson-vector");

    Press("Shift"); // a script without input for ten seconds is over, and rendering has moved its clock on
    const std::string bounds = Describe(Doc().scene->Bounds());
    SaveAs("Vase");
    // The folder holds one file at this point, so the list of files is also the name to open.
    const std::string saved = Files();
    Choose(kMenuClose);
    Open(saved);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_EQ(Describe(Doc().scene->Bounds()), bounds);
    EXPECT_EQ(Doc().scene->lights->Count(), lights + 1);

    ChooseViewType(kViewNameVector);
    AnswerFileDialog("Artwork");
    // Laid down for the options dialog, which follows the file dialog within the same command.
    InNextDialog([this](WindowHandle options) { ClickItem(options, kOkButton); });
    Choose(kMenuExport);
    EXPECT_NE(Files().find("Artwork"), std::string::npos);
}

} // namespace
