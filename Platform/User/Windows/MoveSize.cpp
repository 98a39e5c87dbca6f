/*
 * Moves or sizes a window in a modal loop that holds the mouse capture and turns pointer and arrow
 * keys into new frames. Each frame is worked out from the frame and pointer at the start, not from
 * the last step, so limits that were hit on the way leave no lasting error. Frames are measured
 * from the parent's client area and become screen coordinates only for WM_SIZING. Follow and Place
 * look the record up afresh, since messages sent in between can destroy the window.
 */
#include "Platform/User/Windows/MoveSize.h"

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/InputQueue.h"
#include "Platform/User/Input/ModalLoop.h"
#include "Platform/User/ScreenAccess.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/WindowPainting.h"
#include "Platform/User/Windows/WindowTree.h"

static constexpr int32_t kKeyStep = 8;     // pixels
static constexpr int32_t kNarrowest = 112; // of a window that is being sized

namespace {

// Which edges go with the pointer.
struct Edges {
    bool left = false, top = false, right = false, bottom = false;

    // False means that the whole window moves.
    bool Any() const { return left || top || right || bottom; }
};

class MoveSizeLoop {
public:
    // The window must have a record here. Frame and pointer are taken together, so the distance
    // begins at zero.
    MoveSizeLoop(WindowHandle window, Edges edges)
        : window(window),
          edges(edges),
          first(RecordOf(window)->frame),
          start(PointerNow())
    {
    }

    void Run()
    {
        SendMessageA(window, WM_ENTERSIZEMOVE, 0, 0);
        SetCapture(window);
        // Losing the capture ends the loop too, and the window then stays where it was last
        // placed.
        RunModalLoop([&] { return isOver || GetCapture() != window; },
                     [&](const WindowMessage& message) { return Take(message); });
        // Another window may hold the capture by now, and it must keep it.
        if (GetCapture() == window)
            ReleaseCapture();
        SendMessageA(window, WM_EXITSIZEMOVE, 0, 0);
    }

private:
    bool Take(const WindowMessage& message)
    {
        if (message.message == WM_MOUSEMOVE || message.message == WM_LBUTTONUP) {
            // The release is followed like a move, so the place where the button came up counts.
            Follow(message.point - start);
            isOver = message.message == WM_LBUTTONUP;
            return true;
        }
        if (message.message == WM_LBUTTONDOWN) {
            isOver = true; // begun from the menu: a click sets it down
            return true;
        }
        if (message.message == WM_KEYDOWN)
            TakeKey(static_cast<int32_t>(message.wParam));
        // Keyboard messages are reported as taken even when they did nothing here.
        return message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    }

    void TakeKey(int32_t key)
    {
        if (key == VK_ESCAPE)
            Place(first);
        // Escape has put the first frame back, while Enter keeps the present one.
        isOver = key == VK_ESCAPE || key == VK_RETURN;
        // The comparisons give -1, 0 or 1: VK_RIGHT makes (1, 0), VK_UP makes (0, -1), and other
        // keys make no step.
        const PixelPoint step = {(key == VK_RIGHT) - (key == VK_LEFT), (key == VK_DOWN) - (key == VK_UP)};
        if (step == PixelPoint{})
            return;
        // Key steps are summed apart from the pointer's distance, so a later mouse move keeps
        // them: three presses of VK_RIGHT add 24 pixels to whatever the pointer does.
        byKeys = byKeys + PixelPoint{step.x * kKeyStep, step.y * kKeyStep};
        Follow(PointerNow() - start);
    }

    // The pointer stays where the window can be reached again.
    PixelPoint Limited(PixelPoint by) const
    {
        if (RecordOf(window)->isMain)
            return by;
        const WindowRecord& parent = *RecordOf(window)->parent;
        const PixelRect area = RectAt(ClientOrigin(parent), parent.client.Size());
        const PixelPoint pointer = start + by;
        // With an area from 0 to 640, a start at 600 and a distance of 100, the pointer at 700 is
        // held at 639 and the distance becomes 39. The inner max keeps the upper bound from
        // falling below the lower one in an empty area, which std::clamp does not allow.
        return PixelPoint{std::clamp(pointer.x, area.left, std::max(area.left, area.right - 1)),
                          std::clamp(pointer.y, area.top, std::max(area.top, area.bottom - 1))} -
               start;
    }

    void Follow(PixelPoint pointer)
    {
        const WindowRecord* record = RecordOf(window);
        if (!record)
            return;
        const PixelPoint by = Limited(pointer) + byKeys;
        if (!edges.Any())
            return Place(first.Moved(by));

        PixelRect frame = first;
        const int32_t border = BorderWidth(*record);
        const PixelSize smallest = {kNarrowest, CaptionHeight(*record) + 2 * border};
        // The opposite edge stays put and the moving one stops short of it. With left 100, right
        // 300 and a distance of 150, the smaller of 250 and 188 leaves a width of 112.
        if (edges.left)
            frame.left = std::min(first.left + by.x, first.right - smallest.width);
        if (edges.right)
            frame.right = std::max(first.right + by.x, first.left + smallest.width);
        if (edges.top)
            frame.top = std::min(first.top + by.y, first.bottom - smallest.height);
        if (edges.bottom)
            frame.bottom = std::max(first.bottom + by.y, first.top + smallest.height);
        Place(frame);
    }

    void Place(const PixelRect& frame)
    {
        const WindowRecord* record = RecordOf(window);
        if (!record || frame == record->frame)
            return;
        const PixelPoint parent = ClientOrigin(*record->parent);
        PixelRect wanted = frame.Moved(parent);
        // The procedure gets the address of a screen rectangle and may alter it, so the way back
        // to the parent's coordinates comes after the message.
        if (edges.Any())
            SendMessageA(window, WM_SIZING, Side(), AsParam(&wanted));
        wanted = wanted.Moved(PixelPoint{} - parent);
        SetWindowPos(window, HWND_TOP, wanted.left, wanted.top, wanted.Width(), wanted.Height(),
                     SWP_NOZORDER | SWP_NOACTIVATE);
        PaintNow(GetDesktopWindow()); // before the screen shows the window at both places
    }

    // Hit code - 9.
    WPARAM Side() const
    {
        // The reverse of EdgesOf: top left is 3 + 1 = 4, bottom right 6 + 2 = 8.
        const int32_t side = edges.top ? 3 : edges.bottom ? 6 : 0;
        return static_cast<WPARAM>(side + (edges.left ? 1 : edges.right ? 2 : 0));
    }

    WindowHandle window;
    Edges edges;
    PixelRect first; // the frame at the start
    PixelPoint start;
    PixelPoint byKeys;
    bool isOver = false;
};

} // namespace

// In the order left, right, top, top left, top right, bottom, bottom left, bottom right.
static Edges EdgesOf(uint32_t side)
{
    return {.left = side == 1 || side == 4 || side == 7,
            .top = side >= 3 && side <= 5,
            .right = side == 2 || side == 5 || side == 8,
            .bottom = side >= 6 && side <= 8};
}

void MoveOrSize(WindowHandle window, uint32_t command)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->parent || record->Has(WS_MAXIMIZE))
        return;
    Edges edges;
    if ((command & 0xFFF0) == SC_SIZE) {
        edges = EdgesOf(command & 0xF);
        if (!edges.Any())
            edges = EdgesOf(8); // from the menu
    }
    const bool isNative = record->isMain; // its left and top are the desktop's to move
    // A plain move has no edges and ends here as well. Of the bottom left corner, only the bottom
    // edge is left to follow.
    if (isNative && !edges.right && !edges.bottom)
        return;
    if (isNative)
        edges.left = edges.top = false;
    MoveSizeLoop(window, edges).Run();
}
