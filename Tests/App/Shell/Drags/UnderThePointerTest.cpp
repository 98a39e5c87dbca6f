/*
 * Grabs things in the scene, drags them, and checks that the grabbed place ends under the pointer.
 * Put brings a thing to a common size and tilt, FindGrip looks for a pixel where it can be hit,
 * and GripOf turns that pixel into a point in the object's own coordinates. Try drags from there,
 * sends the same point through the object's new matrix and compares its pixel with the one where
 * the drag ended. The undo after a trial restores the placement for the next. A second test checks
 * how far the depth tool moves a box along the line of sight.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Document/Placing/SampleFiles.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

namespace {

constexpr int kStraightViews = 6; // the first standard ones, from the sides

struct Thing {
    const char* name;
    std::function<void(TransferFixture&)> add;
};

void AddObjects(TransferFixture& program, std::initializer_list<GObject*> solids)
{
    for (GObject* const solid : solids)
        program.Doc().scene->AddChild(solid);
}

// The recipes may build at whatever size and place suits them, as Put evens these out.
const Thing kThings[] = {
    {"a box", [](TransferFixture& program) { program.AddBox({}); }},
    {"a curved solid", [](TransferFixture& program) { program.AddSphere({}); }},
    {"a letter", [](TransferFixture& program) { AddObjects(program, {NewExtrudedLetter('B')}); }},
    {"a group",
     [](TransferFixture& program) {
         program.AddBox({-40, 0, 0}, {60, 60, 60});
         program.AddSphere({40, 10, 20}, 60);
         program.Choose(kMenuSelectAll);
         program.Choose(kMenuGroup);
     }},
    {"flat artwork", [](TransferFixture& program) { program.Place(SeaSquare()); }},
    {"an imported picture",
     [](TransferFixture& program) { program.Place(BitmapFileOf(TwoByTwoDib()), "picture.bmp"); }},
};

// A place of a thing, and where it is seen.
struct Grip {
    // Null when no place was found; the other two fields mean nothing then.
    Object3D* object = nullptr;
    Vector3 inObject;
    PixelPoint seen;
};

struct Action {
    const char* name;
    int32_t tool;
    // In the others what is grabbed runs on an ellipse.
    bool needsStraightView;
    std::function<Point2D(const Point2D& arm, bool isStraight)> to; // both from the thing's middle, in pixels
};

// Screen y grows downwards. An arm of (80, -80), to the upper right, is moved to (152, -125),
// scaled to (120, -96) in a straight view or (120, -120) in a slanted one, and turned to (80, 80),
// a quarter turn clockwise.
const Action kActions[] = {
    {"move", kSelectionTool, false, [](const Point2D& arm, bool) { return arm + Point2D(72, -45); }},
    {"scale", kScaleTool, false,
     [](const Point2D& arm, bool isStraight) { return Point2D(arm.x * 1.5f, arm.y * (isStraight ? 1.2f : 1.5f)); }},
    {"turn", kRotateZTool, true, [](const Point2D& arm, bool) { return Point2D(-arm.y, arm.x); }},
};

class UnderThePointer : public TransferFixture, public testing::WithParamInterface<int> {
public:
    void SetUp() override
    {
        TransferFixture::SetUp();
        KeepScriptRunning();
    }

    // Bounds of the whole scene, which are those of the thing as long as it is alone there.
    BBox3D Box()
    {
        BBox3D box;
        Doc().scene->GetBounds(box, false);
        return box;
    }

    // Alone in the scene: tilted, so that no view shows just its edge, 120 points large, and not in the middle.
    void Put(const Thing& thing)
    {
        thing.add(*this);
        const Vector3 size = Box().max - Box().min;
        // The order matters: with the centre brought to the origin first, scaling and turning
        // leave it there, and the last step alone decides where the thing ends up.
        Matrix4 place = Translation(-Box().GetCenter());
        // The longest side becomes 120: a thing of 60 by 100 by 30 is scaled by 1.2.
        const double scale = 120 / std::max({size.x, size.y, size.z});
        place.Scale(scale, scale, scale);
        place.RotateX(20);
        place.RotateY(60);
        place.TranslateByVector({40, 30, -50});
        Doc().scene->Transform(place, false);
        Doc().DoCommand(new DocumentMarkCommand);
        Wait();
    }

    // The outermost place towards a corner at which a press takes the thing.
    Grip FindGrip()
    {
        const IntPoint middle = ToIntPoint(OnScreen(Box().GetCenter()));
        // Goes inwards from 80 to 10 pixels along the diagonals and tries all four corners before
        // the next step, so the first hit is the farthest out. A long arm makes errors in scaling
        // and turning easier to see.
        for (int32_t out = 80; out > 8; out -= 2) {
            for (const IntPoint& corner : {IntPoint{1, -1}, {-1, -1}, {1, 1}, {-1, 1}}) {
                const IntPoint at = {middle.x + out * corner.x, middle.y + out * corner.y};
                BaseObject* hit = nullptr;
                Vector3 hitPoint;
                if (Doc().viewHandlers->HitTest(Doc().ScreenToView(at), hit, hitPoint))
                    return GripOf(*hit, hitPoint, ToPixelPoint(at));
            }
        }
        return {};
    }

    Grip GripOf(BaseObject& hit, Vector3 hitPoint, PixelPoint at)
    {
        // A hit may name a surface instead of an object. The matrix that a drag changes is looked
        // up on the object, so the owner is taken.
        Object3D* const object = hit.GetTypeCategory() == kCategorySurface3D ? static_cast<Surface3D&>(hit).owner
                                                                             : static_cast<Object3D*>(&hit);
        // A depth of 0 is taken as none given. The depth of the box's centre stands in for it, as
        // the way back from the screen to the scene needs some depth near the thing.
        if (hitPoint.z == 0) {
            Vector3 middle;
            Doc().GetCamera().WorldToScreen(Box().GetCenter(), middle);
            hitPoint.z = middle.z;
        }
        const Point2D onPage = Doc().cameraMapping->DeviceToPage(Doc().ScreenToView(ToIntPoint(at)));
        const Vector3 inScene = Doc().GetCamera().ScreenToWorld({onPage.x, onPage.y, hitPoint.z});
        // Half the diagonal of a cube with sides of 120 is about 104, so a point on the thing
        // stays below 110 from the centre. A wrong depth would show up here rather than as a
        // puzzling slip after the drag.
        EXPECT_LT((inScene - Box().GetCenter()).Length(), 110) << "hit beside the thing";
        // In the object's own coordinates the point stays the same while the object is moved,
        // scaled or turned, so the later matrix tells where it went.
        Matrix4 toObject = object->GetMatrix();
        toObject.Invert();
        return {object, TransformPoint3(inScene, toObject), at};
    }

    void Try(const Action& action, bool isStraight)
    {
        const Grip grip = FindGrip();
        // This leaves Try before anything has been dragged, so there is nothing to undo and the
        // next action can go on.
        ASSERT_TRUE(grip.object) << "nothing to grab";
        const PixelPoint middle = OnScreen(Box().GetCenter()), from = grip.seen;
        const Point2D arm = action.to({float(from.x - middle.x), float(from.y - middle.y)}, isStraight);
        const PixelPoint to = {middle.x + int32_t(std::lround(arm.x)), middle.y + int32_t(std::lround(arm.y))};
        CurrentTool = action.tool;
        Drag(from, to);
        CurrentTool = kSelectionTool;
        const PixelPoint now = OnScreen(TransformPoint3(grip.inObject, grip.object->GetMatrix()));
        // Only a move keeps what is grabbed as deep as it is.
        const int slip = action.tool == kSelectionTool || !Doc().GetCamera().IsPerspective() ? 2 : 8;
        // The larger of the two errors counts. A miss does not end the function, so the undo below
        // still runs and the next trial does not start from a dragged thing.
        EXPECT_LE(std::max(std::abs(now.x - to.x), std::abs(now.y - to.y)), slip)
            << "from " << from.x << ' ' << from.y << " to " << to.x << ' ' << to.y << ", now at " << now.x << ' '
            << now.y;
        Choose(kMenuUndo);
    }
};

TEST_P(UnderThePointer, IsWhatWasGrabbedAtTheEndOfEveryDrag)
{
    for (const Thing& thing : kThings) {
        // A fresh document keeps the things apart; Put measures and transforms all that is in the
        // scene.
        NewDocument();
        Put(thing);
        ChooseViewType(GetParam());
        for (const float lens : {DocumentWindow::kParallelLens, 35.0f, 80.0f}) {
            for (int view = 0; view < kStandardViewCount; ++view) {
                const bool isStraight = view < kStraightViews;
                Doc().ApplyPreset(lens, StandardViewAngles[view], 0);
                Wait();
                for (const Action& action : kActions) {
                    if (action.needsStraightView && !isStraight)
                        continue;
                    SCOPED_TRACE(std::string(action.name) + ' ' + thing.name + ", lens " + std::to_string(int(lens)) +
                                 ", view " + std::to_string(view));
                    Try(action, isStraight);
                }
            }
        }
    }
}

TEST_P(UnderThePointer, ComesNearerByThePointsThatAStraightViewIsDraggedToTheRight)
{
    AddBox({});
    ChooseViewType(GetParam());
    for (const float lens : {DocumentWindow::kParallelLens, 80.0f}) {
        for (int view = 0; view < kStraightViews; ++view) {
            SCOPED_TRACE(std::string("lens ") + std::to_string(int(lens)) + ", view " + std::to_string(view));
            Doc().ApplyPreset(lens, StandardViewAngles[view], 0);
            Wait();
            const PixelPoint from = FindGrip().seen;
            CurrentTool = kDepthMoveTool;
            // The 20 pixels down must have no effect; the 60 to the right become 60 points of
            // depth.
            Drag(from, {from.x + 60, from.y + 20});
            // The box began with its centre at the origin, so the direction from there to the eye,
            // times 60, is where the centre has to be.
            const Vector3 towardsViewer = Normalized(Doc().GetCamera().GetEye());
            EXPECT_LT((Box().GetCenter() - towardsViewer * 60).Length(), 0.1);
            Choose(kMenuUndo);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, UnderThePointer,
                         testing::Values(kViewNameWireframe, kViewNameVector, kViewNameDraft, kViewNameRaster));

} // namespace
