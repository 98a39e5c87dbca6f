/*
 * Keeps an entry for each view type that one window could create, and passes the window's requests
 * on to the active type. The types' procedures are run by Call, which checks that they exist,
 * notes which type is being called and turns an exception into a failure answer. CurrentEntry and
 * CurrentHandler go by that note, so a procedure finds its own entry even while another type is
 * active. CreateEntries must come first, since it sets the window that the other methods use.
 */
#include "App/PlugIn/Views/ViewHandlerAdapter.h"

#include "App/Art/Command.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Core/KVExceptions.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/ViewTypeHandler.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cstdio>
#include <type_traits>

static constexpr int32_t kNoPicture = -1; // of RenderToPixelWorld, where 0 is success

// Passes a procedure's answer on. A type that fails leaves the window, and nothing else tells its author why.
static bool Succeeded(int32_t answer, const ViewTypeRecord* type, const char* procedure)
{
    // Without a type there is nobody to blame, so an answer of 0 because none is active prints
    // nothing.
    if (!answer && type)
        std::fprintf(stderr, "The view type %s failed: its %s answered 0\n", type->name, procedure);
    return answer;
}

ViewHandlerAdapter::ViewHandlerAdapter() = default;

ViewHandlerAdapter::~ViewHandlerAdapter()
{
    // The Dispose procedures are given this object as their view, so they have to run while its
    // members still exist.
    DisposeAll();
}

template<class Procedure, class... Arguments>
int32_t ViewHandlerAdapter::Call(int index, Procedure ViewTypeRecord::*procedure, Arguments... arguments)
{
    const ViewTypeRecord* const record = GetViewType(index);
    if (!record || !(record->*procedure))
        return 0;
    // The former value returns when the call ends, also by an exception. If type 2 is drawing and
    // has type 0 activated, `current` is 0 during that call and then 2 again.
    const ScopedValue called(current, index);
    try {
        return (record->*procedure)(ToFace(this), arguments...);
    } catch (...) {
        KVNameException(std::string("The view type ") + record->name);
        // For RenderToPixelWorld 0 would mean success, so its failure needs an answer of its own.
        return std::is_same_v<Procedure, decltype(ViewTypeRecord::RenderToPixelWorld)> ? kNoPicture : 0;
    }
}

// --- The types

bool ViewHandlerAdapter::CreateEntries(ViewWindow& owner, ViewTypeList& types, const std::function<void(int)>& created)
{
    window = &owner;
    window->viewPort->showMarksInViewType = [this](const IntRect& rect) { RefreshMarks(rect); };
    // With room for all types from the start, adding an entry doesn't move the earlier ones.
    entries.reserve(types.Count());

    // True at first, so that an empty list doesn't count as a failure.
    bool isCreated = true;
    std::vector<int> failed;
    for (int place = 0; const ViewTypeRecord* const record = types.At(place); ++place) {
        const int index = Count();
        // The entry must be in place before Create is called: Call looks up the record by index,
        // and Create may store its handler in the current entry.
        entries.push_back({record, record->typeData, nullptr});
        isCreated = Succeeded(Call(index, &ViewTypeRecord::Create), record, "Create");
        if (isCreated) {
            created(index);
        } else {
            // Indexes stay without gaps and can differ from places in the list. If place 1 of 0 to
            // 2 fails, place 2 gets index 1.
            entries.pop_back();
            failed.push_back(place);
        }
    }
    // That none of them can be created is no fault of theirs: memory is short, and later windows need them.
    if (!entries.empty())
        std::for_each(failed.rbegin(), failed.rend(), [&types](int place) { types.Remove(place); });
    return isCreated;
}

bool ViewHandlerAdapter::Activate(int index)
{
    // Activating the active type again calls none of its procedures.
    if (index == active)
        return active != kNone;
    Call(active, &ViewTypeRecord::Deactivate);
    // Set before the procedure runs, and kept even if that answers 0. A fallback that is activated
    // next therefore deactivates the failed type first.
    active = GetViewType(index) ? index : kNone;
    return Succeeded(Call(active, &ViewTypeRecord::Activate), GetViewType(active), "Activate");
}

// Can be called more than once, as the entries are gone after the first time. All Dispose
// procedures run before `clear` destroys the handlers. The window is null if CreateEntries never
// ran.
void ViewHandlerAdapter::DisposeAll()
{
    for (int index = 0; index < Count(); ++index)
        Call(index, &ViewTypeRecord::Dispose);
    entries.clear();
    active = kNone;
    if (window)
        window->viewPort->showMarksInViewType = nullptr;
}

const ViewTypeRecord* ViewHandlerAdapter::GetViewType(int index) const
{
    return index >= 0 && index < Count() ? entries[index].record : nullptr;
}

std::string ViewHandlerAdapter::NameOf(int index) const
{
    return GetViewType(index) ? GetViewType(index)->name : "";
}

bool ViewHandlerAdapter::IsNamed(int index, int name) const
{
    const std::string given = NameOf(index);
    // An empty name, which is also what an index without a type has, matches no string.
    return !given.empty() && given == LoadUIString(kStringsViewTypes, name);
}

ViewHandlerAdapter::Entry* ViewHandlerAdapter::CurrentEntry()
{
    const int index = current != kNone ? current : active;
    // The pointer leads into the vector, so it holds only until entries are added or removed.
    return index != kNone ? &entries[index] : nullptr;
}

ViewTypeHandler* ViewHandlerAdapter::CurrentHandler()
{
    return CurrentEntry() ? CurrentEntry()->handler.get() : nullptr;
}

ViewTypeHandler* ViewHandlerAdapter::ActiveHandler()
{
    return active != kNone ? entries[active].handler.get() : nullptr;
}

// --- For the active type

bool ViewHandlerAdapter::Resize(int32_t width, int32_t height)
{
    return Call(active, &ViewTypeRecord::Resize, width, height);
}

bool ViewHandlerAdapter::Draw(const IntRect& rect)
{
    return Succeeded(Call(active, &ViewTypeRecord::Draw, ToFace(&rect)), GetViewType(active), "Draw");
}

bool ViewHandlerAdapter::Notify(Command& command)
{
    return Call(active, &ViewTypeRecord::CommandDone, ToFace(&command));
}

int ViewHandlerAdapter::HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint)
{
    ZVObject* found = nullptr;
    const int answer = Call(active, &ViewTypeRecord::HitTest, point.x, point.y, &found, ToFace(&hitPoint));
    // `hit` is overwritten in either case, and is null whenever the answer is 0, whatever the
    // procedure has stored.
    hit = answer ? FromFace<BaseObject>(found) : nullptr;
    return answer;
}

int32_t ViewHandlerAdapter::RenderToPixelWorld(const IntRect& rect, ZVPixelWorld* world, int32_t option, float scaleX,
                                               float scaleY, const Point2D& shift)
{
    // Checked here because Call answers 0 for a missing procedure, which the caller would take for
    // success.
    if (active == kNone || !GetViewType(active)->RenderToPixelWorld)
        return kNoPicture;
    const ScopedValue shifted(pictureShift, shift);
    return Call(active, &ViewTypeRecord::RenderToPixelWorld, ToFace(&rect), world, option, scaleX, scaleY);
}

bool ViewHandlerAdapter::BeginTracking()
{
    // Marked before the call, so that the procedure already finds its entry tracking.
    if (active != kNone)
        entries[active].isTracking = true;
    return Call(active, &ViewTypeRecord::BeginTracking);
}

bool ViewHandlerAdapter::Track(Command& command, intptr_t extra)
{
    if (active == kNone)
        return false;
    const OnScreen open(*window->viewPort);
    return Call(active, &ViewTypeRecord::TrackCommand, ToFace(&command), extra);
}

bool ViewHandlerAdapter::EndTracking()
{
    const bool answer = Call(active, &ViewTypeRecord::EndTracking);
    for (Entry& entry : entries) // a paint during the drag may have fallen back on another type
        entry.isTracking = false;
    return answer;
}

void ViewHandlerAdapter::SetTrackingFeedback(std::function<void()> draw, const IntRect& rect)
{
    if (ViewTypeHandler* const handler = ActiveHandler()) {
        // `draw` is tested before it is moved from, since a moved std::function may or may not be
        // empty.
        handler->feedbackRect = draw ? rect : IntRect();
        handler->postDrawFeedback = std::move(draw);
    }
}

void ViewHandlerAdapter::RefreshMarks(const IntRect& rect)
{
    if (ViewTypeHandler* const handler = ActiveHandler())
        handler->RefreshMarksIn(rect);
}

// --- Selections

IntRect ViewHandlerAdapter::GetSelectionRect(const Selection* selection) const
{
    if (!selection)
        return {};
    // The cast relies on the window's id: only the mapping of a document window is taken for a
    // CameraMapping.
    if (window->GetResourceId() == kDocumentWindowId)
        return selection->ViewBounds3D(static_cast<const CameraMapping&>(*window->viewMapping));
    return selection->ViewBounds(*window->viewMapping);
}

void ViewHandlerAdapter::InvalidateSelection(const Selection* selection)
{
    if (const IntRect rect = GetSelectionRect(selection); !rect.IsEmpty())
        window->viewPort->InvalidateContent(rect);
}
