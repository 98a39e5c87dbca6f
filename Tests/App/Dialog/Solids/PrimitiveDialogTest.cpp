/*
 * Exercises the dialogs and tools that create boxes, spheres, cones and cylinders, and the editing
 * of such solids afterwards. A test first queues what to do with InNextDialog, then opens the
 * dialog by a menu command, a click, a double click or the solid's own record. Results are read
 * from that record, where b holds the size and a the place. Several tests loop over cases and undo
 * each one, so that the next starts with an empty scene.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Scene/ParamExtension.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

constexpr int kOk = 1, kCancel = 2;

class PrimitiveDialogs : public DocumentFixture {
public:
    static std::string Text(WindowHandle dialog, int item) { return TextOf(GetDlgItem(dialog, item)); }
    static bool IsEnabled(WindowHandle dialog, int item) { return IsWindowEnabled(GetDlgItem(dialog, item)); }
    // The cast is unchecked, so the object must be one of these solids and still have its
    // extension.
    const ParamExtension& Record(int index) { return static_cast<ParamExtension&>(*Object(index).extension); }
    void Edit(int index) { Object(index).extension->Edit(Doc(), Object(index)); }
};

TEST_F(PrimitiveDialogs, BuildWhatTheirFieldsSay)
{
    const struct {
        const char* name;
        int16_t command;
        int modeButton;
        std::vector<std::pair<int, const char*>> fields;
        Vector3 size;
    } cases[] = {
        {"cube", kMenuCreateBox, kBoxCubeButton, {{kBoxCubeSize, "1 in"}}, {72, 72, 72}},
        {"box",
         kMenuCreateBox,
         kBoxFreeButton,
         {{kBoxWidth, "20"}, {kBoxHeight, "40"}, {kBoxDepth, "60"}},
         {20, 40, 60}},
        {"ball", kMenuCreateSphere, kSphereRoundButton, {{kSphereRadius, "20"}}, {40, 40, 40}},
        {"egg",
         kMenuCreateSphere,
         kSphereOvalButton,
         {{kSphereRadiusX, "10"}, {kSphereRadiusY, "20"}, {kSphereRadiusZ, "30"}},
         {20, 40, 60}},
        {"cone", kMenuCreateCone, kConeRoundButton, {{kConeHeight, "80"}, {kConeRadius, "10"}}, {20, 80, 20}},
        {"cylinder",
         kMenuCreateCylinder,
         kConeOvalButton,
         {{kConeOvalHeight, "80"}, {kConeRadiusX, "10"}, {kConeRadiusZ, "30"}},
         {20, 80, 60}},
    };
    for (const auto& c : cases) {
        InNextDialog([&](WindowHandle dialog) {
            ClickItem(dialog, c.modeButton);
            for (const auto& [item, text] : c.fields)
                FillIn(dialog, item, text);
            SavePicture(std::string("primitive-") + c.name);
            Press("Enter");
        });
        Choose(c.command);
        ASSERT_EQ(ObjectCount(), 1) << c.name;
        EXPECT_EQ(Record(0).b, c.size) << c.name;
        // One undo must remove the solid, or the count of 1 would fail in the next case.
        Choose(kMenuUndo);
        EXPECT_EQ(ObjectCount(), 0) << c.name;
    }
}

TEST_F(PrimitiveDialogs, ToolsDragOutSolidsThatCanBeEditedAgain)
{
    const struct {
        int32_t tool;
        GeneratorKind kind;
        bool isLinked; // the depth copies the width
    } cases[] = {{kBoxTool, kGeneratorBox, false},
                 {kSphereTool, kGeneratorSphere, false},
                 {kConeTool, kGeneratorCone, true},
                 {kCylinderTool, kGeneratorCylinder, true}};
    for (const auto& c : cases) {
        app->SelectPaletteTool(c.tool, true);
        HoldAndDrag(OnScreen({0, 0, 0}), OnScreen({60, 100, 0}));
        ASSERT_EQ(ObjectCount(), 1) << c.tool;
        EXPECT_EQ(Record(0).kind, c.kind);
        EXPECT_EQ(Record(0).value, c.isLinked) << c.tool;
        const Vector3 dragged = Record(0).b;
        // The drag covers 60 by 100, and the depth comes out like the width, 60. The tolerance
        // leaves room for the rounding of screen positions to pixels.
        for (int axis = 0; axis < 3; ++axis)
            EXPECT_NEAR(dragged[axis], Vector3(60, 100, 60)[axis], 1.1) << c.tool;
        EXPECT_EQ(StalePixels(), 0) << c.tool;

        // OK without any entry must leave the size exactly as dragged, with no rounding on its way
        // through the dialog.
        InNextDialog([&](WindowHandle dialog) { ClickItem(dialog, kOk); });
        Edit(0);
        EXPECT_EQ(Record(0).b, dragged) << c.tool;
        // Two steps are taken back: the edit that OK made, though it changed no size, and the
        // creation.
        Choose(kMenuUndo);
        Choose(kMenuUndo);
    }
}

TEST_F(PrimitiveDialogs, ADragThatIsTooFlatMakesNothing)
{
    Choose(kMenuZoomIn);
    app->SelectPaletteTool(kSphereTool, true);
    AnswerAlert(kAlertYes);
    // The drag has width but no height, so it is refused with a message and no object is made.
    HoldAndDrag(OnScreen({0, 0, 0}), OnScreen({60, 0, 0}));
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureDragTooSmall));
    EXPECT_EQ(ObjectCount(), 0);
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(PrimitiveDialogs, SizesAreRememberedAfterOkAndOnlyABoxKeepsItsMode)
{
    const struct {
        int16_t command;
        int freeButton, field;
        bool keepsMode;
    } cases[] = {{kMenuCreateBox, kBoxFreeButton, kBoxDepth, true},
                 {kMenuCreateCone, kConeOvalButton, kConeRadiusZ, false}};
    for (const auto& c : cases) {
        // OK comes first and stores 33. The 44 typed before Cancel must then be forgotten, so the
        // third opening shows 33.
        for (const int ending : {kOk, kCancel}) {
            InNextDialog([&](WindowHandle dialog) {
                ClickItem(dialog, c.freeButton);
                FillIn(dialog, c.field, ending == kOk ? "33" : "44");
                ClickItem(dialog, ending);
            });
            Choose(c.command);
        }
        InNextDialog([&](WindowHandle dialog) {
            EXPECT_EQ(Text(dialog, c.field), "33 " + preferences.GetUnitName());
            // The field is enabled just in the free or oval mode. The box therefore reopens in the
            // mode last used, while the cone is back in its round one.
            EXPECT_EQ(IsEnabled(dialog, c.field), c.keepsMode);
            Press("Esc");
        });
        Choose(c.command);
    }
}

TEST_F(PrimitiveDialogs, AClickAsksForTheSizeOfASolidAtThatPlace)
{
    app->SelectPaletteTool(kSphereTool, true);
    InNextDialog([&](WindowHandle dialog) { ClickItem(dialog, kOk); });
    Click(OnScreen({40, 70, 0}));
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_NEAR(Record(0).a.x, 40, 1);
    EXPECT_NEAR(Record(0).a.y, 70, 1);

    // The message is posted, not sent, so it waits in the dialog's queue. Closing the window this
    // way must act like Cancel and add nothing.
    InNextDialog([&](WindowHandle dialog) { PostMessageA(dialog, WM_CLOSE, 0, 0); });
    Click(OnScreen({-100, 70, 0}));
    EXPECT_EQ(ObjectCount(), 1);
}

TEST_F(PrimitiveDialogs, WrongEntriesAreCorrectedAndKeepTheFocus)
{
    AddBox({200, 0, 0});
    InNextDialog([&](WindowHandle dialog) {
        const std::string name = Text(dialog, kConeName);
        // The cases are built inside the dialog because the last two expect the name it proposed.
        // The third types a name the box already has, and the fourth leaves the name empty.
        const struct {
            int field;
            std::string typed;
            int leftBy;
            std::string after;
        } cases[] = {
            {kConeHeight, "0.5", kOk, "1 " + preferences.GetUnitName()},
            {kConeRadius, "5000", kConeNameLabel, "1000 " + preferences.GetUnitName()},
            {kConeName, Object(0).GetName(), kOk, name},
            {kConeName, "\b", kConeHeight, name},
        };
        for (const auto& c : cases) {
            const size_t alerts = Alerts().size();
            FillIn(dialog, c.field, c.typed);
            AnswerAlert(kAlertYes);
            // Leaving by OK, by a label or by another field must each raise exactly one alert. The
            // dialog stays open with the focus back in the corrected field.
            ClickItem(dialog, c.leftBy);
            EXPECT_EQ(Alerts().size(), alerts + 1) << c.typed;
            EXPECT_EQ(Text(dialog, c.field), c.after);
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, c.field)) << c.typed;
        }
        ClickItem(dialog, kCancel);
    });
    Choose(kMenuCreateCone);
    EXPECT_EQ(ObjectCount(), 1);
}

TEST_F(PrimitiveDialogs, OfALockedSolidOnlyTheNameChanges)
{
    InNextDialog([&](WindowHandle dialog) { ClickItem(dialog, kOk); });
    Choose(kMenuCreateBox);
    const std::string bounds = Describe(Object(0).Bounds()), name = Object(0).GetName();
    Choose(kMenuLockSelection);

    InNextDialog([&](WindowHandle dialog) {
        for (const int item : {kBoxCubeButton, kBoxCubeSize, kBoxFreeButton, kBoxWidth})
            EXPECT_FALSE(IsEnabled(dialog, item)) << item;
        // Typed without choosing a field first, so the name must have the focus with its old text
        // selected. Otherwise the result would not be just "Crate".
        Type("Crate");
        ClickItem(dialog, kOk);
    });
    Edit(0);
    EXPECT_STREQ(Object(0).GetName(), "Crate");
    EXPECT_EQ(Describe(Object(0).Bounds()), bounds);
    EXPECT_TRUE(Object(0).IsLocked());
    Choose(kMenuUndo);
    EXPECT_EQ(Object(0).GetName(), name);
}

TEST_F(PrimitiveDialogs, ASolidFromAFileOpensOnADoubleClick)
{
    AddBox({0, 0, 0}, {100, 60, 40});
    SaveAs("box.vsc");
    Choose(kMenuClose);
    Open("box.vsc");
    InNextDialog([&](WindowHandle dialog) {
        EXPECT_EQ(Text(dialog, kBoxHeight), "60 " + preferences.GetUnitName());
        ClickItem(dialog, kCancel);
    });
    // The box is centred on the origin and 40 deep, so this point lies on its face at z = -20.
    DoubleClick(OnScreen({20, 10, -20}));
}

} // namespace
