#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Matrix4.h"

#include <array>
#include <memory>

class CameraMapping;
class Command;
class MouseTracker;
class Scene3D;
class ViewMapping;
class ViewWindow;

// A drag that transforms the selected objects of a document. A subclass turns the mouse into a matrix;
// TrackWithFeedback runs the drag and shows it. The objects are as they were afterwards: the caller makes a command of
// the matrix.
//
// Points and rectangles are pixels, in the window's content coordinates.
class TrackFeedback {
public:
    explicit TrackFeedback(const BBox3D& box = {});
    virtual ~TrackFeedback();

    virtual bool Step(MouseTracker& tracker) = 0;    // sets `matrix`; true when the mouse has moved
    virtual Matrix4 GetMatrix() const { return {}; } // what is applied to the objects before `matrix`
    virtual void ShowSlowReadouts() {}               // those that a step brings up to date only now and then

    // --- Drawing into the beta buffer of the mapping's port (TrackFeedbackDrawing.cpp)
    void ProjectBox(const CameraMapping& view, const Matrix4& by);
    void ProjectBoxUntransformed(const CameraMapping& view); // with all faces showing
    // The selected objects. Without a scene, and once they have taken too long, the box as it was projected last.
    void DrawFeedback(CameraMapping& view, Scene3D* scene, const Matrix4& by);
    void DrawObjects(CameraMapping& view, Scene3D& scene, const Matrix4& by, uint32_t timeLimit); // ticks; 0 for none

    ViewWindow* window = nullptr;
    CameraMapping* mapping = nullptr; // the window's
    IntPoint start;                   // the click

    // What the drag has produced
    Matrix4 matrix;
    bool copies = false;                  // it is meant for copies of the objects
    std::unique_ptr<Command> liveCommand; // tells a view type that the objects are back; null unless one has drawn

    BBox3D box; // of the selection, at the start
    std::array<IntPoint, 8> corners;
    IntRect area;            // around the projected box
    uint16_t faceMask = 0;   // the faces that are turned to the viewer: front and back of z, of x, and of y
    bool boxClipped = false; // it reaches nearer than the camera sees
    bool boxOnly = false;

protected:
    // Takes Alt as the wish for copies, and does ShowDragVariant.
    int32_t ShowVariant(const MouseTracker& tracker, bool isConstrained, int32_t plainTool);
    void ShowSlowReadoutsIfDue(); // once in a sixth of a second

private:
    void DrawBox(CameraMapping& view) const;
    void DrawClippedBox(CameraMapping& view, const Matrix4& by) const;

    uint32_t nextReadoutTick = 0;
};

// From the click to the release, in a document's window. False when that leaves everything in its place.
bool TrackWithFeedback(TrackFeedback& feedback, ViewWindow& window, const IntPoint& click);

// The point of the scene under the pixel that is as deep as the camera's target.
Vector3 DeviceToWorldAtTargetDepth(const CameraMapping& view, const IntPoint& point);

// 0, 1 or 2 for the world axis that is closest to the viewing direction.
int ViewAxisIndex(const CameraMapping& view);
// For the one that is seen to run most across the page, and most up it; x and y when others run as much.
int AxisAcrossPage(const CameraMapping& view);
int AxisUpPage(const CameraMapping& view);
