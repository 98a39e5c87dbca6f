/*
 * Runs a drag that rotates the selection, while a subclass supplies the rotation for each mouse
 * position. SetPivot has to come before TrackRotation, which uses the window stored there. Each
 * step then wraps the subclass's rotation in a move to the pivot and back, and the readouts are
 * taken from the resulting matrix.
 */
#include "App/Views/Feedback/RotateTracker.h"

#include "App/Commands/Transform/Motions.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Resources/ResourceIds.h"

void RotateTracker::SetPivot(ViewWindow& document, const Vector3& point)
{
    window = &document;
    // Set ahead of TrackWithFeedback, which stores the same mapping, because a subclass needs it
    // to prepare its drag.
    mapping = static_cast<CameraMapping*>(document.viewMapping);
    pivot = point;
    Vector3 onPage;
    mapping->camera.WorldToScreen(pivot, onPage);
    pivotScreen = Point2DFromPoint3D(onPage);
}

bool RotateTracker::TrackRotation(const IntPoint& click)
{
    SetCursorById(kCursorMove);
    const bool hasMoved = TrackWithFeedback(*this, *window, click);
    application->ShowToolName(Application::kCurrentToolName);
    return hasMoved;
}

bool RotateTracker::Step(MouseTracker& tracker)
{
    // Comes before Update, which may depend on `snap`.
    if (tracker.LastEvent() == kTrackModifiersChanged)
        ReadModifierState(tracker);
    IntPoint point;
    const bool hasMoved = tracker.GetPoint(point);
    matrix = About(pivot, Update(point));
    ShowSlowReadoutsIfDue();
    return hasMoved;
}

void RotateTracker::ReadModifierState(const MouseTracker& tracker)
{
    snap = tracker.ShiftDown();
    ShowVariant(tracker, snap, CurrentTool);
}

void RotateTracker::ShowRotationInfo() const
{
    double aboutZ = 0, aboutY = 0, aboutX = 0;
    matrix.GetEulerAngles(aboutZ, aboutY, aboutX);
    dragReadout->ShowAngles(aboutZ, aboutY, aboutX);
    dragReadout->ShowCentre(TransformPoint3(box.GetCenter(), matrix));
}
