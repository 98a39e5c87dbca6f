/*
 * Tests the trackers that follow the mouse while objects are scaled, moved, turned or dragged out.
 * WithKeys() plays a path of mouse points with keys held and passes the click to a tracker, which
 * runs the drag. The test then compares the tracker's matrix, offset or size, and often the values
 * last shown in the readout, with expected numbers. A tracker yields a result and leaves the
 * objects themselves as they were, which some tests check by exact comparison.
 */
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Views/Feedback/AxisRotateTracker.h"
#include "App/Views/Feedback/MoveFeedback.h"
#include "App/Views/Feedback/PrimitiveFeedback.h"
#include "App/Views/Feedback/ScaleFeedback.h"
#include "App/Views/Feedback/TrackballRotateTracker.h"
#include "Tests/App/Views/Feedback/FeedbackFixture.h"

namespace {

using Keys = std::vector<const char*>;
using Drags = FeedbackFixture;

TEST_F(Drags, ScaleByTheDistanceFromTheOrigin)
{
    // A factor is the distance from the origin at the end over that at the start, for each axis:
    // 100/50 is 2 and 20/40 is 0.5. A start very near an axis gives no usable ratio, so going from
    // 1 to 4 counts as 1 and not as 4. The floor of 0.001 keeps a scale from becoming zero.
    const struct {
        const char* what;
        Keys keys;
        IntPoint from, to;
        Vector3 factors;
    } cases[] = {
        {"freely", {}, {50, 40}, {100, 20}, {2, 0.5, 2}},
        {"from the origin itself", {}, {0, 0}, {50, 40}, {1, 1, 1}},
        {"from a side of the object, with a shaky hand", {}, {50, 1}, {100, 4}, {2, 1, 2}},
        {"onto the origin", {}, {50, 40}, {0, 0}, {0.001f, 0.001f, 0.001f}},
        {"uniformly", {"Shift"}, {50, 40}, {100, 120}, {3, 3, 3}},
        {"uniformly from a side", {"Shift"}, {50, 1}, {100, 60}, {2, 2, 2}},
        {"across only", {"Shift"}, {50, 40}, {100, 9}, {2, 1, 1}},
        {"up only", {"Shift"}, {50, 40}, {9, 80}, {1, 2, 1}},
        {"between those", {"Shift"}, {50, 40}, {100, 40}, {2, 1, 2}},
        {"in depth, which beats Shift", {"Shift", "Z"}, {50, 40}, {100, 120}, {1, 1, 3}},
    };
    for (const auto& c : cases) {
        ScaleFeedback scale(box->Bounds());
        const bool hasScaled = WithKeys(c.keys, {c.from, c.to}, [&](IntPoint click) {
            return scale.Track(*document, click, {0, 0, 10});
        });
        // Track() returns false when nothing was scaled, as in the row that starts on the origin,
        // where there is no distance to divide by.
        EXPECT_EQ(hasScaled, c.factors != Vector3(1, 1, 1)) << c.what;
        // The probe lies 1,1,1 from the origin at 0,0,10, so it ends at the factors plus that
        // origin.
        EXPECT_TRUE(IsNear(TransformPoint3({1, 1, 11}, scale.matrix), c.factors + Vector3(0, 0, 10), 1e-4)) << c.what;
        EXPECT_TRUE(IsNear(shown, c.factors, 1e-4)) << c.what;
        EXPECT_FALSE(scale.copies);
    }
}

TEST_F(Drags, LeaveTheObjectsExactlyAsTheyWere)
{
    GObject& far = Add(NewSphere({333.3f, 211.7f, 0}));
    Select({box, &far});
    const Matrix4 matrix = far.matrix;
    const BBox3D bounds = document->scene->Bounds();
    ScaleFeedback scale(bounds);
    // The path passes over the origin, where the scale is smallest, and ends there. Scaling the
    // objects and scaling them back could leave rounding errors, which the exact comparisons below
    // would show.
    WithKeys({"Alt"}, {{150, 140}, {100, 100}, {133, 177}, {100, 100}}, [&](IntPoint click) {
        return scale.Track(*document, click, {100, 100, 0});
    });
    EXPECT_TRUE(scale.copies);
    EXPECT_TRUE(far.matrix == matrix);
    EXPECT_TRUE(document->scene->Bounds() == bounds);
    EXPECT_TRUE(far.IsSelected());
    EXPECT_EQ(CountStalePixels(), 0);
}

TEST_F(Drags, MoveObjectsAndArtworkWithTheirConstraints)
{
    // With Shift, a diagonal move takes the smaller side in the scene, 9 for -10,9, but the whole
    // distance on the page: the root of 181 is 13.45, hence 13 each way.
    const struct {
        Keys keys;
        IntPoint to;
        Vector3 inScene, onPage;
    } cases[] = {
        {{}, {10, 4}, {10, 4, 0}, {10, 4, 0}},           {{"Shift"}, {10, 4}, {10, 0, 0}, {10, 0, 0}},
        {{"Shift"}, {4, -10}, {0, -10, 0}, {0, -10, 0}}, {{"Shift"}, {10, 10}, {10, 10, 0}, {14, 14, 0}},
        {{"Shift"}, {-10, 9}, {-9, 9, 0}, {-13, 13, 0}},
    };
    for (const auto& c : cases) {
        MoveFeedback objects, artwork;
        objects.StartInScene(*document->cameraMapping, InView({}), 1000, {1, 2, 3});
        artwork.StartOnPage(*document->viewMapping, InView({}), {});
        // Nothing in the loop lets a key go, so the row without Shift has to come first.
        for (const char* key : c.keys)
            Hold(key);
        const ScopedValue<DragReadout*> listening(dragReadout, this);
        EXPECT_FALSE(artwork.TrackStep(InView(c.to), *document));
        // The objects step last, because shown is compared with their place: the offset plus the
        // start at 1,2,3.
        EXPECT_FALSE(objects.TrackStep(InView(c.to), *document));
        EXPECT_TRUE(IsNear(TransformPoint3({}, objects.matrix), c.inScene));
        EXPECT_TRUE(IsNear(TransformPoint3({}, artwork.matrix), c.onPage));
        EXPECT_TRUE(IsNear(shown, c.inScene + Vector3(1, 2, 3)));
    }
}

TEST_F(Drags, KeepTheGrabbedPointUnderTheMouseFromAnywhere)
{
    const Vector3 grabbed(20, 30, -40);
    const std::pair<ViewAngles, int> views[] = {{{-26, 24}, 2}, {{-70, 24}, 0}, {{20, 65}, 1}};
    for (const float lens : {0.0f, 35.0f}) {
        for (const auto& [angles, viewAxis] : views) {
            LookFrom(angles, lens);
            Vector3 onPage, after;
            document->GetCamera().WorldToScreen(grabbed, onPage);
            const IntPoint click = document->viewMapping->PageToDevice(Point2DFromPoint3D(onPage));
            MoveFeedback across, along(true);
            for (MoveFeedback* move : {&across, &along}) {
                move->StartInScene(*document->cameraMapping, click, onPage.z, {});
                move->TrackStep({click.x + 60, click.y + 25}, *document);
            }
            document->GetCamera().WorldToScreen(grabbed + across.offset, after);
            // Device y runs down and page y runs up, so 25 pixels down make -25 here.
            EXPECT_TRUE(IsNear({after.x - onPage.x, after.y - onPage.y, 0}, {60, -25, 0}, 1)) << viewAxis;
            EXPECT_EQ(across.offset[viewAxis], 0);
            EXPECT_GT(std::abs(along.offset[viewAxis]), 10);
            EXPECT_EQ(std::abs(along.offset[viewAxis]), along.offset.Length());
        }
    }
}

TEST(SnapAngle, GoesToTheClosestEighthOfATurn)
{
    // Halves go up, so 22.5 gives 45, and 337.5 comes full circle to 0. Angles outside the circle
    // give 0 and are not wrapped: -30 gives 0 although 330 gives 315.
    const std::pair<double, double> cases[] = {{-30, 0},   {22.4, 0},  {22.5, 45}, {67.5, 90},
                                               {330, 315}, {337.5, 0}, {400, 0}};
    for (const auto& [angle, snapped] : cases)
        EXPECT_EQ(SnapAngle(angle), snapped) << angle;
}

TEST_F(Drags, TurnAboutAnAxisByTheSweptAngle)
{
    // From 100,0 to 0,80 is a quarter turn, whatever the distances. With Shift, 87,-50 stands at
    // about -30 degrees and snaps to -45, which gives 7.07 twice, while 98,-17 stands at about -10
    // and snaps to 0.
    const struct {
        RotationAxis axis;
        Keys keys;
        IntPoint to;
        Vector3 turned; // (0, 10, 10) from the pivot
    } cases[] = {
        {kRotateAboutZ, {}, {0, 80}, {-10, 0, 10}},         {kRotateAboutX, {}, {0, 80}, {0, -10, 10}},
        {kRotateAboutY, {}, {0, 80}, {-10, 10, 0}},         {kRotateAboutZ, {"Shift"}, {87, -50}, {7.07f, 7.07f, 10}},
        {kRotateAboutZ, {"Shift"}, {98, -17}, {0, 10, 10}},
    };
    for (const auto& c : cases) {
        AxisRotateTracker turn(box->Bounds());
        WithKeys(c.keys, {{100, 0}, c.to}, [&](IntPoint click) {
            return turn.Run(*document, click, {0, 0, 5}, c.axis);
        });
        EXPECT_TRUE(IsNear(TransformPoint3({0, 10, 15}, turn.matrix), c.turned + Vector3(0, 0, 5))) << c.axis;
    }
}

TEST_F(Drags, ShowTheirLastAngleOnceTheMouseRests)
{
    std::vector<IntPoint> path = {{100, 0}, {90, 10}};
    // Twenty stops at one place let the mouse rest, and the readout must then show a quarter turn
    // in radians.
    path.insert(path.end(), 20, {0, 80});
    AxisRotateTracker turn(box->Bounds());
    WithKeys({}, path, [&](IntPoint click) { return turn.Run(*document, click, {}, kRotateAboutZ); });
    EXPECT_NEAR(std::abs(shown.z), 1.571, 0.01);
}

TEST_F(Drags, TurnOneObjectAboutItsOwnAxisWithShift)
{
    Matrix4 tilt;
    tilt.RotateX(20);
    tilt.RotateY(-15);
    document->scene->Transform(tilt, true);
    AxisRotateTracker turn(box->Bounds());
    WithKeys({"Shift"}, {{100, 0}, {0, 80}},
             [&](IntPoint click) { return turn.Run(*document, click, {}, kRotateAboutZ); });
    // The left matrix acts first, so the tilted point 10,0,10 has to land where the tilt alone
    // puts 0,10,10: a quarter turn about the object's own z axis.
    EXPECT_TRUE(IsNear(TransformPoint3({10, 0, 10}, tilt * turn.matrix), TransformPoint3({0, 10, 10}, tilt)));
}

TEST_F(Drags, RollTheNearSideOfTheTrackballWithTheMouseFromAnywhere)
{
    const ViewAngles views[] = {{0, 0}, {180, 0}, {90, 0}, {-90, 0}, {0, 90}, {-26, 24}};
    for (const ViewAngles& angles : views) {
        LookFrom(angles);
        const Camera& camera = document->GetCamera();
        TrackballRotateTracker ball(box->Bounds());
        WithKeys({}, {{0, 0}, {20, 10}, {40, 20}}, [&](IntPoint click) { return ball.Run(*document, click, {}); });
        const Vector3 nearSide = Normalized(camera.GetEye()) * 100;
        const Vector3 way = camera.ToViewSpace(TransformPoint3(nearSide, ball.matrix)) - camera.ToViewSpace(nearSide);
        // The mouse goes 40,20, and a point 100 from the centre on the near side follows in the
        // same direction, about half as far.
        EXPECT_TRUE(IsNear({way.x, way.y, 0}, {20.2f, 10.1f, 0}, 0.5)) << angles.horizontal << ' ' << angles.vertical;
    }
}

TEST_F(Drags, LockTheTrackballWithShiftAndRollOnFromThereWithoutIt)
{
    TrackballRotateTracker locked(box->Bounds()), freed(box->Bounds());
    std::vector<IntPoint> path = {{30, 0}, {40, 3}, {50, 6}, {60, 9}};
    WithKeys({"Shift"}, path, [&](IntPoint click) { return locked.Run(*document, click, {}); });
    EXPECT_TRUE(IsNear(TransformPoint3({0, 10, 0}, locked.matrix), {0, 10, 0}));
    EXPECT_GT(std::abs(TransformPoint3({0, 0, -100}, locked.matrix).x), 15);

    path.insert(path.end(), 10, path.back());
    WithKeys({"Shift"}, path, [&](IntPoint click) {
        // The release is scheduled inside the call, because Run() doesn't return before the drag
        // is over. The mouse rests at the end of the path, so the ball must stay where the lock
        // had it, without catching up on the 9 pixels of y.
        screen->At(screen->Milliseconds() + 150).KeyUp(ScriptedScreen::KeyNamed("Shift"));
        return freed.Run(*document, click, {});
    });
    EXPECT_TRUE(IsNear(TransformPoint3({0, 0, -100}, freed.matrix), TransformPoint3({0, 0, -100}, locked.matrix)));
}

TEST_F(Drags, DragOutASolid)
{
    // The drag covers 80 by 40, and without Z or flat the depth equals the width. The centre lies
    // half a size from the start: 100+40, 100-20 and -40. Alt keeps the start as the centre and
    // doubles the size instead.
    const struct {
        Keys keys;
        bool flat;
        Vector3 size, centre;
    } cases[] = {
        {{}, false, {80, 40, 80}, {140, 80, -40}},        {{"Z", "Shift"}, false, {80, 40, 40}, {140, 80, -20}},
        {{"Shift"}, false, {80, 80, 80}, {140, 60, -40}}, {{"Alt"}, false, {160, 80, 160}, {100, 100, 0}},
        {{}, true, {80, 40, 1}, {140, 80, -0.5f}},
    };
    for (const auto& c : cases) {
        SphereFeedback drag;
        EXPECT_TRUE(WithKeys(c.keys, {{100, 100}, {110, 95}, {150, 70}, {180, 60}}, [&](IntPoint click) {
            return drag.Track(*document, click, {100, 100, 0.1f}, c.flat);
        }));
        EXPECT_TRUE(IsNear(drag.size, c.size));
        EXPECT_TRUE(IsNear(drag.centre, c.centre, 0.2));
        EXPECT_TRUE(IsNear(shown, c.size));
        EXPECT_EQ(document->scene->children.Count(), 1);
        EXPECT_FALSE(document->scene->IsSelected());
        EXPECT_EQ(CountStalePixels(), 0);
    }
}

TEST_F(Drags, OfLessThanFourPixelsMakeNoSolid)
{
    BoxFeedback drag;
    EXPECT_FALSE(
        WithKeys({}, {{100, 100}, {103, 97}}, [&](IntPoint click) { return drag.Track(*document, click, {}); }));
    // Three pixels each way are too few to begin, so the selection is kept, which a full drag
    // clears.
    EXPECT_TRUE(box->IsSelected());
}

} // namespace
