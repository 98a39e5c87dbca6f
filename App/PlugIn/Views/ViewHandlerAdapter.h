#pragma once

#include "App/Geometry/IntRect.h"
#include "App/Geometry/Point2D.h"
#include "App/System/Allocation.h"
#include "PlugIns/Interface/ZVViewSuites.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class BaseObject;
class Command;
class Selection;
class Vector3;
class ViewTypeHandler;
class ViewTypeList;
class ViewWindow;

// The view types of one window, of which the active one draws it. To their procedures this is the ZVView.
//
// What is passed on to the active type answers what that does; 0 or false when there is none, or it lacks the
// procedure.
class ViewHandlerAdapter : public Allocated {
public:
    static constexpr int kNone = -1; // an index

    // What the window keeps for a type.
    struct Entry {
        const ViewTypeRecord* record; // the registry's
        void* typeData;
        std::unique_ptr<ViewTypeHandler> handler; // null unless the type builds on the default viewer
        bool isTracking = false;
    };

    virtual ~ViewHandlerAdapter();

    // The window has its port and its mapping. A type that can't be created is missing here and in all later windows.
    virtual bool Init(ViewWindow& owner) = 0;
    virtual bool Activate(int index); // an index that no type has leaves none active
    void DisposeAll();

    // --- The types
    int Count() const { return static_cast<int>(entries.size()); }
    int ActiveIndex() const { return active; }
    const ViewTypeRecord* GetViewType(int index) const; // null when there is no such type
    std::string NameOf(int index) const;                // empty then
    std::string ActiveName() const { return NameOf(active); }
    bool IsNamed(int index, int name) const; // by that string of kStringsViewTypes

    // --- For the active type. Points and rectangles are in content coordinates.
    bool Resize(int32_t width, int32_t height);
    bool Draw(const IntRect& rect); // in the port's screen phase
    bool Notify(Command& command);  // it was done, undone or redone, or tells of some other change
    // `hitPoint` is what ZVHitTestProc says.
    int HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint);
    // 0 for success, and -1 when the type has no such procedure. The shift is what GetPictureShift tells.
    int32_t RenderToPixelWorld(const IntRect& rect, ZVPixelWorld* world, int32_t option, float scaleX, float scaleY,
                               const Point2D& shift = {});

    // A drag changes the objects themselves, and has each step drawn with a command that is stamped with the selection
    // before and after it. Track opens the port's screen phase, unless the caller has.
    bool BeginTracking();
    bool Track(Command& command, intptr_t extra = 1);
    bool EndTracking();
    // Draws within `rect`, over the objects that are being dragged. Null ends it.
    void SetTrackingFeedback(std::function<void()> draw, const IntRect& rect);

    // --- Where a recorded selection lies in the window
    IntRect GetSelectionRect(const Selection* selection) const; // empty for none
    void InvalidateSelection(const Selection* selection);

    // --- For the types' procedures. The current entry is that of the type that is being called, or else the active.
    ViewWindow& GetWindow() const { return *window; }
    Entry* CurrentEntry();
    ViewTypeHandler* CurrentHandler(); // either may be null
    const Point2D& PictureShift() const { return pictureShift; }
    bool IsCurrentActive() const { return current == kNone ? active != kNone : current == active; }

protected:
    ViewHandlerAdapter();

    // Calls `created` with the index of each new entry. Answers whether the last type could be created.
    bool CreateEntries(ViewWindow& owner, ViewTypeList& types, const std::function<void(int)>& created);
    ViewTypeHandler* ActiveHandler();

private:
    template<class Procedure, class... Arguments>
    int32_t Call(int index, Procedure ViewTypeRecord::*procedure, Arguments... arguments);
    void RefreshMarks(const IntRect& rect);

    ViewWindow* window = nullptr;
    std::vector<Entry> entries;
    int active = kNone;
    int current = kNone;
    Point2D pictureShift;
};

ZVView* FaceType(const ViewHandlerAdapter*); // see Faces.h
