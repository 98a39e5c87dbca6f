#pragma once

#include "App/Commands/Paths/CommandTracker.h"
#include "App/Framework/Application/Tools.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Point2D.h"
#include "App/System/PtrList.h"
#include "Resources/ResourceIds.h"

class Art;
class Command;
class ObjectWindow;

// What a press of the pen does, and the cursor that says so.
enum PenCursorId {
    kPenAddsPoint = kToolCursorBase + static_cast<int>(kPenTool),
    kPenStartsPath = kCursorPenStart,
    kPenClosesPath = kCursorPenClose,
    kPenContinuesPath = kCursorPenContinue,
    kPenAdjustsLastPoint = kCursorPenAdjust,
    kPenJoinsPaths = kCursorPenJoin,
};

// The tools of one object window that draw and edit paths. Each follows the mouse until its release and answers the
// command that makes the change, which is the caller's, or null. Points are in content coordinates.
class PenTool final : public CommandTracker, public Allocated {
public:
    explicit PenTool(ObjectWindow& window) : window(window) {}

    // --- The path that is being drawn, for as long as the pen is chosen. It goes on whenever its last anchor is all
    // that is selected, whatever has been done to it since.
    void SetCurrentPath(ArtPath& path) override;
    bool HasCurrentPath() override;
    void ClearCurrentPath() override { currentPath = nullptr; }
    static bool IsSoleSelectedPath(const Art& art); // with one anchor

    // --- The pen
    PenCursorId CursorAt(const IntPoint& point);
    Command* MouseDown(const IntPoint& point, uint16_t modifiers);
    bool CanTakeBackPoint(); // the last one of a path that is being drawn, and has others
    Command* TakeBackPoint();

    // --- The tools that add, delete and convert anchors, and the scissors (PenToolPoints.cpp)
    bool CanAct(int32_t tool, const IntPoint& point) const;
    int PointToolCursorAt(int32_t tool, const IntPoint& point) const;
    Command* PointToolDown(int32_t tool, const IntPoint& point);
    Command* DragAnchor(const IntPoint& point); // by one of its handles

    // --- Ellipses and rectangles (PenToolShapes.cpp)
    Command* TrackShape(const IntPoint& point, int32_t tool);

private:
    struct Hit {
        bool IsAtOpenEnd() const;

        int kind = 0; // a PathHit
        ArtPath* path = nullptr;
        int32_t anchor = 0; // see Anchors.h
    };

    Hit HitAt(const IntPoint& point) const;
    Command* StartPath(const IntPoint& point);
    Command* AddPoint(const IntPoint& point, bool isConstrained);
    Command* ClosePath(const IntPoint& point, bool breaksHandles);
    Command* TakeUpEnd(const IntPoint& point, bool breaksHandles);
    Command* JoinPaths(const IntPoint& point, bool breaksHandles);
    Command* ConvertPoint(const IntPoint& point);

    ObjectWindow& window;
    ArtPath* currentPath = nullptr; // the artwork's, if it still exists
};
