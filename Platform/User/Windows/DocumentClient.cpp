/*
 * Runs a multiple document interface: which document is active, how documents come and go, and
 * where they lie. The client window's state holds the active handle, while the order of its
 * children, topmost first, decides who comes next. A request to activate only raises a document;
 * the change itself happens when the document's default procedure gets WM_CHILDACTIVATE or
 * WM_SETFOCUS. The frame's default procedure passes size, focus, caption state and menu commands
 * down to the client or its active document. Messages run program code in the middle of a change,
 * so handles are looked up again after them.
 */
#include "Platform/User/Controls/SystemClasses.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Menus/Menus.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/NativeFrame.h"
#include "Platform/User/Windows/WindowPlacement.h"
#include "Platform/User/Windows/WindowTree.h"

#include <cmath>
#include <utility>

// The client window of documents in a frame: which of them is active, and how they lie.

namespace {

// Created in WM_NCCREATE and owned by the client's window record. The handle may outlive its
// window, so read it through ActiveIn, which turns a dead one into null.
struct ClientState : WindowState {
    WindowHandle active = nullptr;
    uint32_t nextId = 0;
};

} // namespace

static WindowHandle ActiveIn(WindowHandle client)
{
    const ClientState* state = StateOf<ClientState>(client);
    return state && IsWindow(state->active) ? state->active : nullptr;
}

// Empty also when the client window has gone in the middle of a change.
static const std::vector<WindowRecord*>& DocumentsIn(WindowHandle client)
{
    // Static because it is returned by reference. Otherwise the caller gets the live list, so copy
    // it with HandlesOf before a loop that moves or shows windows.
    static const std::vector<WindowRecord*> none;
    const WindowRecord* record = RecordOf(client);
    return record ? record->children : none;
}

static bool IsFrameActive(WindowHandle client)
{
    const WindowRecord* record = RecordOf(client);
    return record && TopLevelOf(*record).handle == GetActiveWindow();
}

// A maximized document has its boxes in the frame's menu bar, and its name in the frame's title.
static void ShowInFrame(WindowHandle client)
{
    if (const WindowRecord* record = RecordOf(client))
        DrawMenuBar(TopLevelOf(*record).handle);
    UpdateNativeTitle();
}

// Activation.

// Where one document is maximized, the one that takes over is, too.
static void PassOnMaximized(WindowHandle from, WindowHandle to)
{
    if (!IsZoomed(from) || !to)
        return;
    ShowWindow(to, SW_SHOWMAXIMIZED);
    // Asked again, because ShowWindow runs window procedures that may have restored, hidden or
    // destroyed the old document. A hidden one stays maximized, since SW_RESTORE would show it.
    if (IsZoomed(from) && IsWindowVisible(from))
        ShowWindow(from, SW_RESTORE);
}

// The document lies on top already. Null: none is left.
static void ActivateDocument(WindowHandle client, WindowHandle document)
{
    ClientState* state = StateOf<ClientState>(client);
    const WindowHandle before = ActiveIn(client);
    // Also ends the nested call that SetFocus causes below: the document's WM_SETFOCUS leads back
    // here when it is active already.
    if (!state || before == document)
        return;
    // Set before a message goes out, so that the procedures called find the new document active.
    // After this the state is not touched, as the client may be destroyed meanwhile.
    state->active = document;
    if (before) {
        SendMessageA(before, WM_NCACTIVATE, false, AsParam(document));
        SendMessageA(before, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(before), AsParam(document));
    }
    // The old document's procedure may have activated another document or destroyed this one, and
    // then the rest is void. For null the work ends here too; WM_MDIDESTROY refreshes the frame
    // itself.
    if (!document || ActiveIn(client) != document)
        return;
    PassOnMaximized(before, document);
    if (IsFrameActive(client))
        SendMessageA(document, WM_NCACTIVATE, true, AsParam(before));
    SendMessageA(document, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(before), AsParam(document));
    if (ActiveIn(client) == document && IsFrameActive(client))
        SetFocus(document);
    ShowInFrame(client);
}

static WindowHandle NextDocument(WindowHandle client, WindowHandle after)
{
    // The first match is the topmost one. Minimized documents count; hidden ones and those being
    // destroyed do not.
    for (const WindowRecord* document : DocumentsIn(client))
        if (document->handle != after && document->Has(WS_VISIBLE) && !document->isBeingDestroyed)
            return document->handle;
    return nullptr;
}

// The document is going away.
static void PassOnDocument(WindowHandle client, WindowHandle document)
{
    // WM_MDIDESTROY and the document's own WM_DESTROY both lead here. The second call finds the
    // document no longer active and does nothing.
    if (ActiveIn(client) != document)
        return;
    if (const WindowHandle next = NextDocument(client, document))
        SendMessageA(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(next), 0);
    if (ActiveIn(client) == document)
        ActivateDocument(client, nullptr);
}

static void GoToNext(WindowHandle client, WindowHandle from, bool toPrevious)
{
    const WindowRecord* record = RecordOf(from ? from : ActiveIn(client));
    if (!record || record->parent->children.size() < 2)
        return;
    const std::vector<WindowRecord*>& documents = record->parent->children;
    // Chosen before the stacking order changes. With A, B, C from the top, going on sinks A and
    // raises B, which gives B, C, A; going back raises C, which gives C, A, B. So one undoes the
    // other.
    const WindowHandle next = toPrevious ? documents.back()->handle : NextDocument(client, record->handle);
    if (!toPrevious)
        SetWindowPos(record->handle, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    SendMessageA(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(next), 0);
}

// Arrangement.

static std::vector<WindowHandle> DocumentsToArrange(WindowHandle client)
{
    std::vector<WindowHandle> result;
    for (WindowHandle document : HandlesOf(DocumentsIn(client))) {
        if (IsZoomed(document))
            ShowWindow(document, SW_RESTORE);
        if (IsWindowVisible(document) && !IsIconic(document))
            result.push_back(document);
    }
    return result;
}

// Above the row of minimized documents.
static PixelSize RoomIn(WindowHandle client)
{
    PixelRect area;
    GetClientRect(client, &area);
    PixelSize room = area.Size();
    for (const WindowRecord* document : DocumentsIn(client))
        if (document->Has(WS_VISIBLE | WS_MINIMIZE))
            room.height = std::min(room.height, document->frame.top);
    return room;
}

static void Place(WindowHandle window, const PixelRect& frame)
{
    // With SWP_NOZORDER the HWND_TOP is ignored, so arranging changes neither the stacking order
    // nor the active document.
    SetWindowPos(window, HWND_TOP, frame.left, frame.top, frame.Width(), frame.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
}

static void Cascade(WindowHandle client)
{
    const std::vector<WindowHandle> documents = DocumentsToArrange(client);
    const PixelSize room = RoomIn(client);
    const int32_t step = GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYFRAME);
    // The offsets take up at most a third of the shorter side, and no more places than documents.
    // With a step of 22 in 800 by 600 there is room for 600 / 3 / 22 + 1 = 10; four documents use
    // 4, each 734 by 534. An eleventh would start at the corner again.
    const int32_t places = std::clamp(std::min(room.width, room.height) / 3 / step + 1, 1,
                                      std::max(1, static_cast<int32_t>(documents.size())));
    int32_t place = 0;
    for (auto document = documents.rbegin(); document != documents.rend(); ++document, ++place) {
        const int32_t offset = place % places * step;
        Place(*document,
              RectAt({offset, offset}, {room.width - (places - 1) * step, room.height - (places - 1) * step}));
    }
}

// In a square as far as the number goes; what is left over goes to the last columns.
static void Tile(WindowHandle client, bool isHorizontal)
{
    const std::vector<WindowHandle> documents = DocumentsToArrange(client);
    const PixelSize room = RoomIn(client);
    const int32_t count = static_cast<int32_t>(documents.size());
    // Without documents, shorter would be 0 and the division below would fail.
    if (count == 0)
        return;
    // Five documents give 2 here. Tiled horizontally they make two columns of 2 and 3; otherwise
    // three columns of 1, 2 and 2.
    const int32_t shorter = static_cast<int32_t>(std::sqrt(count));
    const int32_t columns = isHorizontal ? shorter : (count + shorter - 1) / shorter;
    for (int32_t column = 0, next = 0; column < columns; ++column) {
        const int32_t rows = (count - next) / (columns - column);
        // Each edge is computed from the whole room, not by adding up sizes, so neighbours share
        // it and no pixels are lost: a width of 100 in three columns splits at 0, 33, 66 and 100.
        for (int32_t row = 0; row < rows; ++row, ++next)
            Place(documents[next], {room.width * column / columns, room.height * row / rows,
                                    room.width * (column + 1) / columns, room.height * (row + 1) / rows});
    }
}

static void ArrangeMinimized(WindowHandle client)
{
    std::vector<WindowRecord*> minimized;
    for (WindowRecord* document : DocumentsIn(client))
        if (document->Has(WS_MINIMIZE))
            minimized.push_back(document);
    const std::vector<WindowHandle> handles = HandlesOf(minimized);
    // First they all give up their places. Otherwise the old frames of those still waiting would
    // count as taken in MinimizedFrame, and the row would keep its gaps.
    for (WindowHandle document : handles)
        Place(document, {});
    for (WindowHandle document : handles)
        if (const WindowRecord* record = RecordOf(document))
            Place(document, MinimizedFrame(*record));
}

static void FitDocuments(WindowHandle client)
{
    for (WindowHandle document : HandlesOf(DocumentsIn(client)))
        if (IsZoomed(document))
            Place(document, MaximizedFrame(*RecordOf(document)));
    ArrangeMinimized(client);
}

// Messages.

static WindowHandle CreateDocument(WindowHandle client, const MdiCreationRecord& creation)
{
    constexpr uint32_t kUsualStyles = WS_VISIBLE | WS_CLIPSIBLINGS | WS_OVERLAPPEDWINDOW;
    const bool hasAllStyles = RecordOf(client)->style & MDIS_ALLCHILDSTYLES;
    // With MDIS_ALLCHILDSTYLES the program's styles stand as they are, so a document may start
    // hidden or without a caption. Otherwise the usual ones are added.
    const uint32_t style = WS_CHILD | creation.style | (hasAllStyles ? 0 : kUsualStyles);
    const int id = static_cast<int>(StateOf<ClientState>(client)->nextId++);
    const WindowHandle document =
        CreateWindowExA(WS_EX_MDICHILD, creation.className, creation.title, style, creation.x, creation.y,
                        creation.width, creation.height, client, id, const_cast<MdiCreationRecord*>(&creation));
    if (document && (style & WS_VISIBLE))
        BringWindowToTop(document);
    return document;
}

static LRESULT ClientProcedure(WindowHandle client, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const WindowHandle document = FromParam<WindowHandle>(wParam);
    switch (message) {
    case WM_NCCREATE: {
        auto state = std::make_unique<ClientState>();
        if (const void* parameter = FromParam<const CreationRecord*>(lParam)->parameter)
            state->nextId = static_cast<const CLIENTCREATESTRUCT*>(parameter)->firstChildId;
        RecordOf(client)->state = std::move(state);
        return true;
    }
    case WM_SIZE:
        FitDocuments(client);
        return 0;
    case WM_SETFOCUS:
        if (const WindowHandle active = ActiveIn(client); active && !IsIconic(active))
            SetFocus(active);
        return 0;
    case WM_NCACTIVATE:
        if (const WindowHandle active = ActiveIn(client))
            SendMessageA(active, WM_NCACTIVATE, wParam, lParam);
        return true;

    case WM_MDICREATE:
        return AsParam(CreateDocument(client, *FromParam<const MdiCreationRecord*>(lParam)));
    case WM_MDIDESTROY:
        // Activity passes on while the document still exists, so that PassOnMaximized can see that
        // it was maximized.
        PassOnDocument(client, document);
        DestroyWindow(document);
        ShowInFrame(client);
        return 0;
    case WM_MDIACTIVATE:
        if (IsWindow(document) && ActiveIn(client) != document)
            BringWindowToTop(document);
        return 0;
    case WM_MDIMAXIMIZE:
        BringWindowToTop(document);
        ShowWindow(document, SW_SHOWMAXIMIZED);
        ShowInFrame(client); // it may have been hidden when it got its size
        return 0;
    case WM_MDIRESTORE:
        ShowWindow(document, SW_RESTORE);
        return 0;
    case WM_MDINEXT:
        GoToNext(client, document, lParam != 0);
        return 0;
    case WM_MDICASCADE:
        Cascade(client);
        return true;
    case WM_MDITILE:
        Tile(client, wParam & MDITILE_HORIZONTAL);
        return true;
    case WM_MDIICONARRANGE:
        ArrangeMinimized(client);
        return 0;
    case WM_MDIGETACTIVE:
        if (lParam)
            *FromParam<bool*>(lParam) = IsZoomed(ActiveIn(client));
        return AsParam(ActiveIn(client));
    default:
        return DefWindowProcA(client, message, wParam, lParam);
    }
}

void RegisterDocumentClass()
{
    RegisterSystemClass({.name = "MDICLIENT",
                         .procedure = ClientProcedure,
                         .cursor = LoadCursorA(nullptr, IDC_ARROW),
                         .background = GetSysColorBrush(COLOR_APPWORKSPACE)});
}

// The frame around them.

// Alt+minus opens the menu behind the active document's caption. A maximized one has it in the menu bar.
static bool OpensDocumentMenu(WindowHandle client, WPARAM command, LPARAM character)
{
    const WindowHandle document = ActiveIn(client);
    // The system uses the low four bits of a system command itself, so they are masked off before
    // comparing.
    return (command & 0xFFF0) == SC_KEYMENU && character == '-' && document && !IsZoomed(document);
}

static LRESULT PressDocumentBox(WindowHandle frame, WindowHandle client, int32_t hit)
{
    const WindowHandle document = ActiveIn(client);
    // Returns once the button is up or the capture is lost. Letting go elsewhere sends nothing,
    // but the press still counts as handled. The middle box means restore, since the document is
    // maximized.
    if (TrackCaptionBox(frame, hit))
        SendMessageA(document, WM_SYSCOMMAND,
                     hit == HTCLOSE       ? SC_CLOSE
                     : hit == HTMAXBUTTON ? SC_RESTORE
                                          : SC_MINIMIZE,
                     0);
    return 0;
}

LRESULT DefFrameProcA(WindowHandle frame, WindowHandle client, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (!IsWindow(client) || !IsWindow(frame))
        return DefWindowProcA(frame, message, wParam, lParam);
    switch (message) {
    case WM_COMMAND:
        // Ids from SC_SIZE up go to the active document, so a program's own menu ids have to lie
        // below it.
        if (LowWord(wParam) >= SC_SIZE) // from the menu of a maximized document
            return SendMessageA(ActiveIn(client), WM_SYSCOMMAND, LowWord(wParam), lParam);
        break;
    case WM_SYSCOMMAND:
        if (OpensDocumentMenu(client, wParam, lParam))
            return SendMessageA(ActiveIn(client), WM_SYSCOMMAND, SC_KEYMENU, ' ');
        break;
    case WM_SETFOCUS:
        SetFocus(client);
        return 0;
    case WM_SIZE:
        // The client takes the whole client area. A program that wants room for a toolbar has to
        // place the client itself and keep WM_SIZE from coming here.
        MoveWindow(client, 0, 0, LowHalf(lParam), HighHalf(lParam), true);
        return 0;
    case WM_NCACTIVATE:
        SendMessageA(client, message, wParam, lParam);
        break;
    case WM_NCLBUTTONDOWN:
    case WM_NCLBUTTONDBLCLK:
        if (wParam == HTCLOSE || wParam == HTMAXBUTTON || wParam == HTMINBUTTON)
            if (MaximizedDocumentIn(*RecordOf(frame)))
                return PressDocumentBox(frame, client, static_cast<int32_t>(wParam));
        break;
    }
    return DefWindowProcA(frame, message, wParam, lParam);
}

LRESULT DefMDIChildProcA(WindowHandle document, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const WindowHandle client = GetParent(document);
    if (!client)
        return DefWindowProcA(document, message, wParam, lParam);
    switch (message) {
    case WM_CLOSE:
        SendMessageA(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(document), 0);
        return 0;
    case WM_DESTROY:
        PassOnDocument(client, document);
        break;
    // A document that handles these itself still has to pass them on, or the client does not learn
    // that it has become active.
    case WM_CHILDACTIVATE:
    case WM_SETFOCUS:
        ActivateDocument(client, document);
        break;
    case WM_SIZE:
        ShowInFrame(client);
        break;
    }
    return DefWindowProcA(document, message, wParam, lParam);
}

bool TranslateMDISysAccel(WindowHandle client, const WindowMessage* message)
{
    const WindowHandle active = message->message == WM_KEYDOWN ? ActiveIn(client) : nullptr;
    // A negative key state means that the key is down: Ctrl must be held and Alt must not. The
    // test for an active document comes first, as it proves that the client's record exists.
    if (!active || GetKeyState(VK_CONTROL) >= 0 || GetKeyState(VK_MENU) < 0 || !IsUsable(*RecordOf(client)))
        return false;
    if (message->wParam == VK_F4)
        SendMessageA(active, WM_SYSCOMMAND, SC_CLOSE, 0);
    else if (message->wParam == VK_F6 || message->wParam == VK_TAB)
        SendMessageA(client, WM_MDINEXT, reinterpret_cast<WPARAM>(active), GetKeyState(VK_SHIFT) < 0);
    else
        return false;
    // The key is used up; the message loop should not translate or dispatch the message as well.
    return true;
}
