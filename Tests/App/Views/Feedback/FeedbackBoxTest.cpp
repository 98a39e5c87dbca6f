/*
 * Tests the box that is drawn in place of an object while it is scaled. A plain test of the inset
 * that makes room for a face's letter comes first; the others build a ScaleFeedback, project its
 * box through the document's camera and look at the face mask, the clip flag or the ink on the
 * screen. The last one runs a whole drag and watches the screen between its steps.
 */
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Views/Feedback/BoxFaces.h"
#include "App/Views/Feedback/ScaleFeedback.h"
#include "Tests/App/Views/Feedback/FeedbackFixture.h"

namespace {

using FeedbackBox = FeedbackFixture;

TEST(BoxFaces, ALetterIsDrawnInByAnEighthAndNeedsTenPixels)
{
    // The large quad loses a sixteenth at each side, 10 of 160 across and 5 of 80 down, an eighth
    // in all. The narrow one is 80 high but only 9 wide, and one short side is enough to refuse
    // it.
    std::array<IntPoint, 4> large = {{{0, 0}, {160, 0}, {0, 80}, {160, 80}}},
                            narrow = {{{0, 0}, {9, 0}, {0, 80}, {9, 80}}};
    EXPECT_TRUE(InsetFaceQuad(large));
    EXPECT_EQ(large, (std::array<IntPoint, 4>{{{10, 5}, {150, 5}, {10, 75}, {150, 75}}}));
    EXPECT_FALSE(InsetFaceQuad(narrow));
}

TEST_F(FeedbackBox, ShowsTheFacesThatAreTurnedToTheViewer)
{
    for (const float lens : {0.0f, 35.0f}) {
        for (const ViewAngles& angles : {ViewAngles{-26, 24}, {153, 24}, {45, -54}}) {
            LookFrom(angles, lens);
            const Vector3 eye = document->GetCamera().GetEye();
            ScaleFeedback feedback(box->Bounds());
            feedback.ProjectBox(*document->cameraMapping, {});
            // Each axis sets one bit of a pair. For y the lower bit belongs to the negative side,
            // unlike z and x: an eye with all three coordinates positive gives 0x1 | 0x4 | 0x20 =
            // 0x25.
            EXPECT_EQ(feedback.faceMask, (eye.z > 0 ? 0x1 : 0x2) | (eye.x > 0 ? 0x4 : 0x8) | (eye.y < 0 ? 0x10 : 0x20));
            EXPECT_FALSE(feedback.boxClipped);
        }
    }
}

TEST_F(FeedbackBox, IsDrawnWholeAndAlsoWhenItReachesBehindTheEye)
{
    LookFrom({-26, 24}, 35);
    const IntRect all = document->GetClientRect();
    const float behindEye = 2 * document->GetCamera().GetEye().Length();
    for (const float depth : {100.0f, behindEye}) {
        ScaleFeedback feedback({{-100, -100, -depth}, {depth, depth, 100}});
        feedback.ProjectBox(*document->cameraMapping, {});
        EXPECT_EQ(feedback.boxClipped, depth == behindEye);
        // Without this the ink of the first box would be counted for the second.
        document->viewPort->BetaBuffer()->Clear();
        feedback.DrawFeedback(*document->cameraMapping, nullptr, {});
        document->viewPort->CopyBetaToScreen(all);
        EXPECT_GT(CountInk({}, 200), 500);
        SavePicture(feedback.boxClipped ? "clipped box" : "box");
    }
}

// While a sequence is set up, the objects stay where they are.
TEST_F(FeedbackBox, GivesWayToTheObjectsWhenTheMouseRests)
{
    struct Watched : ScaleFeedback {
        using ScaleFeedback::ScaleFeedback;
        bool Step(MouseTracker& tracker) override
        {
            beforeStep();
            return ScaleFeedback::Step(tracker);
        }
        std::function<void()> beforeStep;
    } scale(box->Bounds());
    std::vector<std::pair<bool, bool>> seen; // the outline at twice the size, and the letter in it
    scale.beforeStep = [&] {
        // Taken before the base class steps, so an entry shows the screen as the step before left
        // it.
        seen.push_back({CountInk({100, 30}, 2) > 0, CountInk({-70, 88}, 3) > 0});
        EXPECT_TRUE(box->Bounds().max.x == 50);
    };
    scale.boxOnly = true; // as after a frame that took too long
    document->SetDrawMode(kSequenceDrawMode);
    std::vector<IntPoint> path = {{50, 50}, {60, 60}, {99, 99}, {100, 100}};
    // The repeated point is the mouse at rest. The move after it gives one more step, whose entry
    // records what the rest has left on the screen.
    path.insert(path.end(), 20, {100, 100});
    path.push_back({101, 101});
    WithKeys({}, path, [&](IntPoint click) { return scale.Track(*document, click, {}); });

    EXPECT_EQ(seen[seen.size() - 2], std::pair(true, true));
    EXPECT_EQ(seen.back(), std::pair(true, false));
    EXPECT_FALSE(scale.liveCommand);
    EXPECT_EQ(CountStalePixels(), 0);
}

} // namespace
