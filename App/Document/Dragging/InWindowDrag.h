#pragma once

#include "App/Commands/Paths/SavedGeometry.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Views/Feedback/MoveFeedback.h"
#include "App/Views/Feedback/MovedSelection.h"

#include <optional>

// While a drag is over the view that it came from, the selection itself follows the pointer. It is exactly where it was
// when this is gone; only a command moves it for good.
class InWindowDrag {
public:
    // The press is in content coordinates. Null without memory, which the user is told.
    static std::unique_ptr<InWindowDrag> PrepareDrag(ViewWindow& window, const IntPoint& press, float pressDepth,
                                                     bool depthOnly);
    ~InWindowDrag();

    void TrackDragStep(const IntPoint& onScreen);
    void GoBack() { ShowMovedBy({}); } // until the next step
    // Ends the drag, and answers what moves or copies the selection to where it was shown. Null when that is where it
    // was, and after a failure, which the user is told of.
    static Command* Commit(std::unique_ptr<InWindowDrag> drag, bool copies);

private:
    InWindowDrag(ViewWindow& window, CommandTarget target, bool depthOnly);

    void Begin(const IntPoint& press, float pressDepth);
    void ShowMovedBy(const Vector3& offset);

    ViewWindow& window;
    const CommandTarget target;
    MoveFeedback feedback;
    TransformCommand carrier; // never done: it tells the view type where the selection was and is

    // How it was before
    std::optional<MovedSelection> objects;
    SavedGeometry art;
    CountedSelection* selection = nullptr; // lent by the window's processor; null until the drag has begun
};
