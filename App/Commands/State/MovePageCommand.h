#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Geometry/IntRect.h"

// Where a window's page lies, and the part of it that is printed: in points from the middle of the pasteboard, with y
// growing downwards. The points of artwork on the page have their y upwards.
struct PageRects {
    bool operator==(const PageRects&) const = default;

    IntRect page;
    IntRect print;
};

// A window that has a page.
class PageOwner {
public:
    virtual ~PageOwner() = default;

    virtual PageRects GetPageRects() const = 0;
    virtual void SetPageRects(const PageRects& rects) = 0;
    virtual void InvalidatePageArea() = 0;
};

// Moves the page to where the page tool has dragged it.
class MovePageCommand : public NamedCommand {
public:
    MovePageCommand(PageOwner& window, const PageRects& rects)
        : NamedCommand(kUndoMovePage, kCmdUndoable | kCmdViewChanged),
          window(window),
          oldRects(window.GetPageRects()),
          newRects(rects)
    {
    }

    int Do() override { return newRects == oldRects ? kCommandRefused : MoveTo(newRects); }
    int Undo() override { return MoveTo(oldRects); }

private:
    int MoveTo(const PageRects& rects)
    {
        window.InvalidatePageArea();
        window.SetPageRects(rects);
        window.InvalidatePageArea();
        return 0;
    }

    PageOwner& window;
    const PageRects oldRects;
    const PageRects newRects;
};
