/*
 * Tests the tools and keys of the document window on two cubes whose bounds are known. Scene
 * points are turned into pixels, the mouse and keys are played there, and the result is read back
 * as a selection string, as bounds in text or as pixels. Since pixels are worked out under the
 * view in force at the time, a change of view has to come before the points that are meant for it.
 * Many steps also check that no stale pixel is left, that is, that partial redrawing gives the
 * right picture.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

// Two cubes side by side, from x = -150 to -50 and from 50 to 150.
class DocumentTools : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        // The order gives the indices used throughout: object 0 is the left cube and object 1 the
        // right one.
        AddBox({-100, 0, 0});
        AddBox({100, 0, 0});
    }

    PixelPoint At(float x, float y) { return OnScreen({x, y, 0}); }
    // The middle of the cube's upper edge, at y = 50, since a wireframe is hit on its lines.
    PixelPoint EdgeOf(int cube) { return At(cube == 0 ? -100 : 100, 50); }
    std::string Place(int object) { return Describe(Object(object).Bounds()); }

    // Keeps the keys down for the whole of the action and lets them go afterwards, so that no
    // modifier leaks into the next step.
    void Holding(const std::vector<std::string>& keys, const std::function<void()>& act)
    {
        for (const std::string& key : keys)
            Hold(key);
        act();
        for (const std::string& key : keys)
            LetGo(key);
    }
};

constexpr char kRightCube[] = "50 -50 -50 to 150 50 50";

TEST_F(DocumentTools, ClicksSelectAndShiftClicksToggle)
{
    // Each step starts from the selection that the one before has left, so their order matters. A
    // plain click on a cube that is already selected keeps the other one too, while a click beside
    // both clears the selection only without Shift.
    const struct {
        const char* what;
        PixelPoint at;
        bool shift;
        const char* selected;
    } steps[] = {
        {"one", EdgeOf(0), false, "0"},
        {"the other in its place", EdgeOf(1), false, "1"},
        {"one more", EdgeOf(0), true, "01"},
        {"nothing, with Shift", At(0, 150), true, "01"},
        {"one that is selected", EdgeOf(1), false, "01"},
        {"one less", EdgeOf(1), true, "0"},
        {"nothing", At(0, 150), false, ""},
    };
    for (const auto& step : steps) {
        Holding(step.shift ? std::vector<std::string>{"Shift"} : std::vector<std::string>{}, [&] { Click(step.at); });
        EXPECT_EQ(Selected(), step.selected) << step.what;
        EXPECT_EQ(StalePixels(), 0) << step.what;
    }
}

TEST_F(DocumentTools, TheDirectToolSelectsOneSurfaceAndBracketsStepOn)
{
    CurrentTool = kDirectSelectionTool;
    Choose(kMenuOffAxisView);
    Click(OnScreen({100, 50, -50}));
    EXPECT_EQ(Selected(), "1+");
    // The selection string reads the same for each surface, so only the pixels can show that the
    // brackets have moved on. Two steps forward and two back must give the first picture again.
    const std::vector<uint32_t> first = ViewPixels();
    Type("]]");
    EXPECT_EQ(Selected(), "1+");
    EXPECT_NE(ViewPixels(), first);
    Type("[[");
    EXPECT_EQ(ViewPixels(), first);
}

TEST_F(DocumentTools, AMarqueeSelectsWhatItMeetsAndLeavesNoTrace)
{
    // The frame spans x = 20 to 170 and so meets only the right cube, at 50 to 150.
    Drag(At(20, 100), At(170, -100));
    EXPECT_EQ(Selected(), "1");
    EXPECT_EQ(StalePixels(), 0);
    // With Shift the frame toggles what it meets: it covers both cubes, so the right one drops out
    // and the left one comes in.
    Holding({"Shift"}, [&] { Drag(At(200, -100), At(-200, 100)); });
    EXPECT_EQ(Selected(), "0");
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(DocumentTools, DragsTransformTheSelectionAndCanBeTakenBack)
{
    // Moves add the drag: from (100, 50) to (140, 80) is 40 and 30, so x = 50 becomes 90 and y =
    // -50 becomes -20. Scaling is about the cube's centre at (100, 0): from (150, 50) to (200, 75)
    // the distances grow from 50 to 100 and from 50 to 75, which is twice in x and 1.5 times in y,
    // and the depth doubles as well. Shift turns the 42 degrees of the drag to (200, 90) into 45,
    // where half the width is 70.7, hence 29 to 171.
    const struct {
        const char* what;
        int32_t tool;
        const char* key;
        PixelPoint from, to;
        const char* place;
    } cases[] = {
        {"move", kSelectionTool, "", EdgeOf(1), At(140, 80), "90 -20 -50 to 190 80 50"},
        {"move along an axis", kSelectionTool, "Shift", EdgeOf(1), At(160, 55), "110 -50 -50 to 210 50 50"},
        {"move a copy", kSelectionTool, "Alt", EdgeOf(1), At(100, 170), "50 70 -50 to 150 170 50"},
        {"scale", kScaleTool, "", At(150, 50), At(200, 75), "0 -75 -100 to 200 75 100"},
        {"scale evenly", kScaleTool, "Shift", At(150, 50), At(200, 100), "0 -100 -100 to 200 100 100"},
        {"scale a copy", kScaleTool, "Alt", At(150, 50), At(125, 25), "75 -25 -25 to 125 25 25"},
        {"turn in steps", kRotateZTool, "Shift", At(200, 0), At(200, 90), "29 -71 -50 to 171 71 50"},
        {"turn a copy", kRotateZTool, "Alt", At(200, 0), At(200, 100), "29 -71 -50 to 171 71 50"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The cube is picked with the selection tool first, as a click with one of the other tools
        // can mean something else.
        CurrentTool = kSelectionTool;
        Click(EdgeOf(1));
        CurrentTool = c.tool;
        DragThrough({c.from, c.to}, ScriptedScreen::KeyNamed(c.key));
        const bool copies = std::string(c.key) == "Alt";
        // A copy adds one object behind the two cubes, so it is found at index 2, while a plain
        // drag changes the cube at index 1.
        ASSERT_EQ(ObjectCount(), 2 + copies);
        EXPECT_EQ(Place(1 + copies), c.place);
        EXPECT_EQ(StalePixels(), 0);

        Choose(kMenuUndo);
        EXPECT_EQ(StalePixels(), 0);
        Choose(kMenuRedo);
        EXPECT_EQ(Place(1 + copies), c.place);
        // The last undo restores the two original cubes, from which the next case starts.
        Choose(kMenuUndo);
        ASSERT_EQ(ObjectCount(), 2);
        EXPECT_EQ(Place(1), kRightCube);
    }
}

TEST_F(DocumentTools, TheDepthToolAndTheTrackballWorkIntoTheScreen)
{
    CurrentTool = kDepthMoveTool;
    Choose(kMenuOffAxisView);
    // The drag follows the depth axis from z = -50 to 30, so the centre goes from 0 to 80, give or
    // take the rounding to pixels, while x and y stay.
    HoldAndDrag(OnScreen({100, 50, -50}), OnScreen({100, 50, 30}));
    const Vector3 centre = Object(1).Bounds().GetCenter();
    EXPECT_NEAR(centre.x, 100, 0.01);
    EXPECT_NEAR(centre.y, 0, 0.01);
    EXPECT_NEAR(centre.z, 80, 3);

    CurrentTool = kTrackballTool;
    HoldAndDrag(At(100, 0), At(130, 20));
    // A turned cube reaches further in depth than its side of 100, although its centre does not
    // move.
    EXPECT_GT(Object(1).Bounds().max.z - Object(1).Bounds().min.z, 101);
    EXPECT_LT((Object(1).Bounds().GetCenter() - centre).Length(), 0.01);
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(DocumentTools, AClickPlacesTheOriginOfTheDragsThatFollow)
{
    CurrentTool = kScaleTool;
    Click(At(50, -50));
    EXPECT_EQ(CurrentTool, kScaleTool) << "nothing is selected";

    Choose(kMenuSelectAll);
    // The second click replaces the origin set by this one; the result below holds only for an
    // origin at (50, -50).
    Click(At(0, 0));
    Click(At(50, -50));
    EXPECT_EQ(CurrentTool, kScaleDragTool);
    EXPECT_EQ(Place(1), kRightCube);
    // Seen from the origin the pointer goes from 100 to 200 in x and y, a factor of 2. The corner
    // at (50, -50) stays, the far one reaches (250, 150), and the depth doubles about z = 0.
    HoldAndDrag(At(150, 50), At(250, 150));
    EXPECT_EQ(Place(1), "50 -50 -100 to 250 150 100");
}

TEST_F(DocumentTools, LockedObjectsAreSelectedButStay)
{
    Click(EdgeOf(1));
    Choose(kMenuLockSelection);
    // The same drag moves an unlocked cube to 90 -20 -50, as in the table of drags.
    HoldAndDrag(EdgeOf(1), At(140, 80));
    EXPECT_EQ(Place(1), kRightCube);
}

TEST_F(DocumentTools, ArrowsNudgeAlongTheAxesThatTheViewShows)
{
    constexpr int kFromTheLeft = 2;
    preferences.arrowStep = 10;
    Click(EdgeOf(1));
    // Right adds 10 to x, Up adds 10 to y, and Shift+Up adds 10 to z, the axis into the screen.
    Press("Right");
    Press("Up");
    Press("Shift+Up");
    EXPECT_EQ(Place(1), "60 -40 -40 to 160 60 60");

    Choose(kMenuFirstStandardView + kFromTheLeft);
    const PixelPoint before = OnScreen(Object(1).Bounds().GetCenter());
    Press("Right");
    // From the left the screen's horizontal axis is no longer x, so the cube moves 10 pixels to
    // the right while its x stays at 60.
    EXPECT_EQ(OnScreen(Object(1).Bounds().GetCenter()).x, before.x + 10);
    EXPECT_EQ(std::lround(Object(1).Bounds().min.x), 60);

    Press("Backspace");
    EXPECT_EQ(ObjectCount(), 1);
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(DocumentTools, KeysLeaveHiddenObjectsAlone)
{
    Click(EdgeOf(1));
    Choose(kMenuHideSelection);
    EXPECT_FALSE(Object(1).IsSelected());
    Object(1).Select(1, 0); // as the Objects palette can
    // Selecting the object directly bypasses the commands, so the scene has to count its selection
    // again.
    Doc().scene->Recount();
    for (const char* key : {"Right", "Delete", "Backspace"})
        Press(key);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_EQ(Place(1), kRightCube);
}

TEST_F(DocumentTools, ADoubleClickOpensTheSolidsGenerator)
{
    // Static, so that the callback can reach it without capturing anything.
    static BaseObject* opened;
    Object(1).extension->editCallback = [](ObjectExtension&, DocumentWindow&, BaseObject& solid) { opened = &solid; };
    const PixelPoint edge = EdgeOf(1);
    // Clicks 3 pixels apart are two single ones, and 2 pixels apart they are a double click.
    for (const int32_t apart : {3, 2}) {
        opened = nullptr;
        screen->Click(edge).After(50).Click({edge.x + apart, edge.y});
        // Lets the time for a double click run out, so that the clicks of the next round do not
        // pair with these.
        Wait(1000);
        EXPECT_EQ(opened, apart < 3 ? &Object(1) : nullptr);
    }
}

TEST_F(DocumentTools, HeldKeysLendOtherTools)
{
    LastSelectionTool = kDirectSelectionTool;
    // Control lends the selection tool used last, set above, and lends nothing to a tool that is
    // the same one already. The flag for a mouse event among the keys makes no difference.
    const struct {
        int32_t tool;
        uint16_t keys;
        int32_t lent;
    } cases[] = {
        {kBoxTool, kSpaceKey, kHandTool},
        {kScaleTool, kControlKey | kShiftKey | kMouseEvent, kDirectSelectionTool},
        {kDirectSelectionTool, kControlKey, kNoTool},
        {kBoxTool, kControlKey | kAltKey, kGroupSelectionTool},
        {kGroupSelectionTool, kZKey, kDepthMoveTool},
        {kScaleTool, kZKey, kNoTool},
        {kNumericRotateTool, kAltKey | kShiftKey, kTrackballTool},
        {kZoomInTool, kAltKey, kZoomOutTool},
        {kSelectionTool, kShiftKey, kNoTool},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Doc().ToolCursor(c.tool, 0, 0, c.keys), c.lent) << c.tool << " with " << c.keys;
}

TEST_F(DocumentTools, AKeyLendsAToolWhereverItWentDown)
{
    LastSelectionTool = kDirectSelectionTool;
    CurrentTool = kBoxTool;
    const auto toolAt = [this](PixelPoint point) {
        screen->Move(point);
        Wait();
        return CurrentTool;
    };
    const PixelPoint drawing = OnScreen({}), outside = {2, 2};
    toolAt(outside);
    // The key goes down while the pointer is outside, so nothing is lent until the pointer is over
    // the drawing.
    Hold("Ctrl");
    EXPECT_EQ(toolAt(outside), kBoxTool);
    EXPECT_EQ(toolAt(drawing), kDirectSelectionTool);
    // Let go outside as well: on the way back in, the drawing has to notice that the key is up and
    // return the box tool.
    toolAt(outside);
    LetGo("Ctrl");
    EXPECT_EQ(toolAt(drawing), kBoxTool);
}

} // namespace
