#pragma once

#include "App/Views/Feedback/TrackFeedback.h"

constexpr int32_t kShortestLever = 4; // pixels, across or up; a press closer to the origin does not scale that way

// Scales about an origin by how much farther from it the mouse is than the click was: the axis that is seen to run up
// the screen by the distance up and down, the other two by that across. Shift scales uniformly, the Z key along the
// viewing axis alone.
class ScaleFeedback : public TrackFeedback {
public:
    using TrackFeedback::TrackFeedback;

    bool Track(ViewWindow& document, const IntPoint& click, const Vector3& about); // as TrackWithFeedback
    bool Step(MouseTracker& tracker) override;
    void ShowSlowReadouts() override;

private:
    void UpdateModifiers(const MouseTracker& tracker);
    Vector3 ComputeScale(const IntPoint& point) const;
    void ShowScale(const Vector3& factors);

    Vector3 origin;
    IntPoint projectedOrigin;
    bool uniform = false;
    bool depthAxis = false;
};
