#pragma once

#include "App/Views/Feedback/TrackFeedback.h"

// Moves the selection so that the point that was grabbed stays under the mouse: objects across the viewing axis, or
// with the Z key along it; artwork on its page. Shift keeps to the horizontal, the vertical and the diagonals.
class MoveFeedback : public TrackFeedback {
public:
    explicit MoveFeedback(bool depthOnly = false) : depthOnly(depthOnly) {} // as if the Z key were always held

    // One of these comes first. `centre` is that of the selection, `hitDepth` what the hit test has answered.
    void StartInScene(CameraMapping& view, const IntPoint& click, float hitDepth, const Vector3& centre);
    void StartOnPage(ViewMapping& view, const IntPoint& click, const Point2D& centre);

    // A step of drag and drop, which reads the keys itself. True when the window has scrolled.
    bool TrackStep(const IntPoint& point, ViewWindow& view);
    bool Step(MouseTracker& tracker) override;
    bool UpdateModifiers(const MouseTracker& tracker); // true when the info bar names another tool now

    Vector3 offset; // what `matrix` moves by

private:
    bool MoveTo(const IntPoint& point, ViewWindow& view);
    void ComputeOffset2D(IntPoint point);
    void ComputeOffset3D(IntPoint point);
    bool PointsAtViewer(int axis) const;
    float DepthByDistance(int axis, const Point2D& onPage) const;
    void ShowPosition() const;
    bool MovesInDepth() const { return depthKey || depthOnly; }

    const bool depthOnly;
    ViewMapping* mapping2D = nullptr; // null in a scene
    float depth = 0;
    Vector3 reference; // the position that is shown for no offset
    Vector3 grab;
    bool constrain = false;
    bool depthKey = false;
    int32_t shownTool = 0;
};
