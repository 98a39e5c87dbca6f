/*
 * Runs a drag that starts in this program, from DoDragDrop until the source ends it or the mouse
 * capture is lost. Drag::Run gives the capture to an invisible window and feeds messages to Take,
 * which turns them into Steps. A Step asks the source whether to go on; then Follow finds the
 * target under the pointer and settles the effect with it, or Drop hands over the data. If copying
 * is allowed, other programs are offered the data too, and Run reports the effect that was agreed
 * last.
 */
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/DesktopFormats.h"
#include "Platform/Shell/Exchange/DropTargets.h"
#include "Platform/Shell/Exchange/FormatList.h"
#include "Platform/Gdi/Pictures/SmoothPicture.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/ModalLoop.h"
#include "Platform/User/ScreenAccess.h"

#include <cmath>
#include <map>
#include <utility>

// Nothing can be dropped here: a barred circle, with an edge that shows on every ground.
static CursorHandle ForbiddenCursor()
{
    constexpr double kMiddle = 10, kRadius = 8, kHalfWidth = 1.2, kEdge = 1.2;
    // The bar lies on the diagonal dx = dy and counts only inside the circle. Up to 1.2 from the
    // shape is black, the next 1.2 white, the rest clear. The point (10, 4) is 6 from the middle,
    // so 2 from the ring and about 4.2 from the bar, which makes it white.
    static const CursorHandle cursor = CreateIconFrom(SmoothPicture({20, 20}, {10, 10}, [](double x, double y) {
        const double dx = x - kMiddle, dy = y - kMiddle, distance = std::hypot(dx, dy);
        const double toBar = distance < kRadius ? std::abs(dx - dy) / std::sqrt(2.0) : kRadius;
        const double toShape = std::min(std::abs(distance - kRadius), toBar);
        return toShape < kHalfWidth ? 0xFF000000 : toShape < kHalfWidth + kEdge ? 0xFFFFFFFF : 0;
    }));
    return cursor;
}

static uint32_t KeysOfDrag()
{
    const bool isSwapped = GetSystemMetrics(SM_SWAPBUTTON);
    // With swapped buttons the primary one is still reported as MK_LBUTTON, so sources and targets
    // need not know of the swap.
    const std::pair<int32_t, uint32_t> keys[] = {{isSwapped ? VK_RBUTTON : VK_LBUTTON, MK_LBUTTON},
                                                 {isSwapped ? VK_LBUTTON : VK_RBUTTON, MK_RBUTTON},
                                                 {VK_MBUTTON, MK_MBUTTON},
                                                 {VK_SHIFT, MK_SHIFT},
                                                 {VK_CONTROL, MK_CONTROL},
                                                 {VK_MENU, MK_ALT}};
    uint32_t state = 0;
    for (const auto& [key, bit] : keys)
        state |= GetKeyState(key) < 0 ? bit : 0;
    return state;
}

// Null where there are no other programs.
static std::unique_ptr<OutgoingDrag> OfferToDesktop(IDataObject& data)
{
    std::vector<std::string> types;
    std::map<std::string, uint16_t> formats; // by type
    for (const uint16_t format : FormatsOf(data)) {
        for (const std::string& type : TypesOfFormat(format)) {
            if (!formats.contains(type))
                types.push_back(type);
            // If CF_BITMAP comes before CF_DIB, both offer PNG and BMP. Each type is listed once,
            // where it was first met, and both end up served from CF_DIB.
            if (!formats.contains(type) || format == CF_DIB) // the other pictures would be turned into one
                formats[type] = format;
        }
    }
    return CurrentScreen().StartDrag(types, [&data, formats](const std::string& type) {
        const uint16_t format = formats.at(type);
        FORMATETC entry = {.clipboardFormat = format, .medium = TYMED_HGLOBAL | TYMED_GDI | TYMED_MFPICT};
        OwnedMedium medium;
        return data.GetData(&entry, &medium) >= S_OK ? HandleForDesktop(format, medium.handle, type) : "";
    });
}

namespace {

constexpr uint32_t kListeningPeriod = 40; // milliseconds, while the pointer is over another program

class Drag {
public:
    Drag(IDataObject* data, IDropSource* source, uint32_t allowed) : data(data), source(source), allowed(allowed) {}

    OleResult Run(uint32_t* performed);

private:
    bool Take(const WindowMessage& message);
    void Step(PixelPoint point, bool escapePressed);
    void Follow(PixelPoint point, uint32_t keys);
    void Drop(PixelPoint point, uint32_t keys);
    void GoTo(IDropTarget* next);
    void ShowEffect();

    IDataObject* const data;
    IDropSource* const source;
    const uint32_t allowed;
    WindowHandle holder = nullptr; // has the mouse, so that nobody's capture is mistaken for this one
    std::unique_ptr<OutgoingDrag> desktop;
    bool isElsewhere = false;
    IDropTarget* target = nullptr; // below the pointer; with a reference
    PixelPoint last;               // where it was told of
    uint32_t effect = DROPEFFECT_NONE;
    OleResult result = S_OK; // as long as it runs
};

} // namespace

OleResult Drag::Run(uint32_t* performed)
{
    holder = CreateWindowExA(0, "STATIC", "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, nullptr);
    data->AddRef();
    SetCapture(holder);
    if (allowed & DROPEFFECT_COPY)
        desktop = OfferToDesktop(*data);
    if (desktop)
        SetTimer(holder, 1, kListeningPeriod, nullptr);
    PixelPoint point;
    GetCursorPos(&point);
    Step(point, false);
    const bool goesOn = RunModalLoop([&] { return result != S_OK || GetCapture() != holder; },
                                     [&](const WindowMessage& message) { return Take(message); });
    // Still S_OK here means that the capture was lost, which counts as a cancel.
    if (!goesOn || result == S_OK)
        result = DRAGDROP_S_CANCEL;
    if (result != DRAGDROP_S_DROP)
        effect = DROPEFFECT_NONE;
    // A target that got no Drop learns here that the drag has left. After a Drop, target is
    // already null and nothing is sent.
    GoTo(nullptr);
    // Must come before the Release below, because the function given to StartDrag refers to the
    // data without holding a reference.
    desktop.reset();
    if (GetCapture() == holder)
        ReleaseCapture();
    DestroyWindow(holder);
    data->Release();
    *performed = effect;
    return result;
}

bool Drag::Take(const WindowMessage& message)
{
    if (message.message == WM_TIMER && message.window == holder) {
        // The pointer may rest over the other program while its answer changes, so the last step
        // is repeated.
        if (isElsewhere)
            Step(last, false);
        return true;
    }
    const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    if (!isKey && (message.message < WM_MOUSEFIRST || message.message > WM_MOUSELAST))
        return false;
    // Keys cause a step too, so that a modifier can change the effect without a mouse move.
    Step(message.point, message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE);
    return true;
}

void Drag::Step(PixelPoint point, bool escapePressed)
{
    const uint32_t keys = KeysOfDrag();
    result = source->QueryContinueDrag(escapePressed, keys);
    if (result == S_OK) {
        Follow(point, keys);
        ShowEffect();
    } else if (result == DRAGDROP_S_DROP) {
        if (point != last) // released where the pointer has not been yet
            Follow(point, keys);
        Drop(point, keys);
    }
}

void Drag::Drop(PixelPoint point, uint32_t keys)
{
    if (isElsewhere)
        effect = desktop->Drop() ? DROPEFFECT_COPY : DROPEFFECT_NONE;
    // An unwilling target stays set and gets its DragLeave from Run instead of a Drop.
    if (!target || effect == DROPEFFECT_NONE)
        return;
    // Clearing target keeps GoTo from sending a DragLeave after the Drop, while taker keeps the
    // object alive during the call.
    const Held<IDropTarget> taker(std::exchange(target, nullptr));
    ReleaseCapture(); // while it works, a click is for whatever it shows
    effect = allowed;
    const bool isTaken = taker->Drop(data, keys, point, &effect) >= 0;
    effect = isTaken ? effect & allowed : DROPEFFECT_NONE;
}

void Drag::Follow(PixelPoint point, uint32_t keys)
{
    const OutgoingDrag::Place place = desktop ? desktop->MoveTo(point) : OutgoingDrag::kOverThisProgram;
    isElsewhere = place != OutgoingDrag::kOverThisProgram;
    IDropTarget* const below = isElsewhere ? nullptr : DropTargetAt(point);
    const bool isNew = below != target;
    if (isNew)
        GoTo(below);
    last = point;
    effect = target ? allowed : place == OutgoingDrag::kWantedElsewhere ? DROPEFFECT_COPY : DROPEFFECT_NONE;
    if (!target)
        return;
    const OleResult answer =
        isNew ? target->DragEnter(data, keys, point, &effect) : target->DragOver(keys, point, &effect);
    // The target was given everything allowed and narrows it, but its answer is masked as well: if
    // only copy (1) is allowed, an answer of move (2) leaves 2 & 1 = 0, which is none.
    effect = answer >= 0 ? effect & allowed : DROPEFFECT_NONE;
}

void Drag::GoTo(IDropTarget* next)
{
    if (next)
        next->AddRef();
    // The switch happens before DragLeave, so the code called there runs when the new target is
    // already in place.
    if (IDropTarget* const left = std::exchange(target, next)) {
        left->DragLeave();
        left->Release();
    }
}

void Drag::ShowEffect()
{
    if (source->GiveFeedback(effect) == DRAGDROP_S_USEDEFAULTCURSORS)
        SetCursor(effect == DROPEFFECT_NONE ? ForbiddenCursor() : LoadCursorA(nullptr, IDC_ARROW));
}

OleResult DoDragDrop(IDataObject* data, IDropSource* source, uint32_t allowed, uint32_t* effect)
{
    return data && source && effect ? Drag(data, source, allowed).Run(effect) : E_INVALIDARG;
}
