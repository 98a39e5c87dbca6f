#pragma once

#include "App/Art/Command.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Geometry/Rect2D.h"

#include <functional>

class ObjectWindow;

// Follows the mouse in an object's window from a press to its release, and has the window's viewer show each step.
// Whoever changes the art for that puts it back before the drag ends.
class LiveDrag : public MouseTracker {
public:
    LiveDrag(ObjectWindow& window, const IntPoint& press);
    ~LiveDrag() override;

    IntPoint Point();
    IntPoint ScrollToPoint(); // the same; near an edge the view scrolls

    void ShowChange(const std::function<void()>& changeSelectedArt);
    void ShowFeedback(const Rect2D& area, std::function<void()> draw); // over the art; the area is on the page

private:
    ObjectWindow& window;
    Command step;
    CountedSelection* const selection; // as the drag began
};
