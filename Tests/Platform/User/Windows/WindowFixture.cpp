/*
 * Runs windows of one recording class on a scripted screen and logs each message before it is
 * answered. Procedure is a plain function without an object, so it reaches the current test
 * through a file-wide pointer, which allows one fixture at a time. A window is known by the title
 * it was created with: that title names its log entries and picks its handler, and without an
 * answer from there the default procedure takes over.
 */
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <algorithm>

static WindowFixture* fixture = nullptr;

std::string MessageName(uint32_t message)
{
    static const std::map<uint32_t, std::string> names = {
        {WM_NCCREATE, "NCCREATE"},
        {WM_NCCALCSIZE, "NCCALCSIZE"},
        {WM_CREATE, "CREATE"},
        {WM_SIZE, "SIZE"},
        {WM_MOVE, "MOVE"},
        {WM_SHOWWINDOW, "SHOWWINDOW"},
        {WM_DESTROY, "DESTROY"},
        {WM_NCDESTROY, "NCDESTROY"},
        {WM_ACTIVATE, "ACTIVATE"},
        {WM_ACTIVATEAPP, "ACTIVATEAPP"},
        {WM_NCACTIVATE, "NCACTIVATE"},
        {WM_SETFOCUS, "SETFOCUS"},
        {WM_KILLFOCUS, "KILLFOCUS"},
        {WM_PAINT, "PAINT"},
        {WM_NCPAINT, "NCPAINT"},
        {WM_ERASEBKGND, "ERASEBKGND"},
        {WM_DISPLAYCHANGE, "DISPLAYCHANGE"},
        {WM_MDIACTIVATE, "MDIACTIVATE"},
        {WM_CLOSE, "CLOSE"},
        {WM_ENABLE, "ENABLE"},
        {WM_MOUSEMOVE, "MOUSEMOVE"},
        {WM_LBUTTONDOWN, "LBUTTONDOWN"},
        {WM_LBUTTONUP, "LBUTTONUP"},
        {WM_LBUTTONDBLCLK, "LBUTTONDBLCLK"},
        {WM_NCLBUTTONDOWN, "NCLBUTTONDOWN"},
        {WM_KEYDOWN, "KEYDOWN"},
        {WM_KEYUP, "KEYUP"},
        {WM_CHAR, "CHAR"},
        {WM_SYSKEYDOWN, "SYSKEYDOWN"},
        {WM_SYSCHAR, "SYSCHAR"},
        {WM_CAPTURECHANGED, "CAPTURECHANGED"},
        {WM_ENTERSIZEMOVE, "ENTERSIZEMOVE"},
        {WM_EXITSIZEMOVE, "EXITSIZEMOVE"},
        {WM_SYSCOMMAND, "SYSCOMMAND"},
        {WM_VSCROLL, "VSCROLL"},
        {WM_TIMER, "TIMER"},
    };
    const auto found = names.find(message);
    // A message missing from the table is written as its number, so 1024 reads "1024".
    return found == names.end() ? std::to_string(message) : found->second;
}

WindowFixture::WindowFixture()
{
    fixture = this;
    SetScreen(&screen);
    const WindowClass recorder = {.name = kClass,
                                  .style = CS_DBLCLKS,
                                  .procedure = Procedure,
                                  .cursor = LoadCursorA(nullptr, IDC_ARROW),
                                  .background = GetStockObject(WHITE_BRUSH)};
    RegisterClassA(&recorder);
}

void WindowFixture::TearDown()
{
    handlers.clear(); // they look at what the test had
    SetScreen(nullptr);
    // Comes last, because Procedure goes through this pointer for any message that arrives while
    // the screen is taken away.
    fixture = nullptr;
}

LRESULT WindowFixture::Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // WM_NCCREATE has to come first, as later messages find the title in this property. Only the
    // pointer is kept, so the characters must live as long as the window; a later change of the
    // window text does not rename it in the log.
    if (message == WM_NCCREATE)
        SetPropA(window, "title", const_cast<char*>(FromParam<const CreationRecord*>(lParam)->title));
    const auto title = static_cast<const char*>(GetPropA(window, "title"));
    fixture->log.push_back({title, message});
    // A title without a handler gets an empty one and falls through to the default. A handler may
    // itself make windows, since adding to a map leaves references to its other entries valid.
    if (const Handler& handler = fixture->handlers[title])
        if (const std::optional<LRESULT> answer = handler(window, message, wParam, lParam))
            return *answer;
    return DefWindowProcA(window, message, wParam, lParam);
}

WindowHandle WindowFixture::Make(const char* title, uint32_t style, const PixelRect& frame, WindowHandle parent,
                                 Handler handler, uint32_t exStyle)
{
    // Stored before the window exists, so that the handler already hears WM_NCCREATE. Using a
    // title again replaces its former handler, even with an empty one.
    handlers[title] = std::move(handler);
    return CreateWindowExA(exStyle, kClass, title, style, frame.left, frame.top, frame.Width(), frame.Height(), parent,
                           0, nullptr);
}

WindowHandle WindowFixture::MakeMain(Handler handler)
{
    const WindowHandle window = Make("main", WS_OVERLAPPEDWINDOW | WS_VISIBLE | WS_CLIPCHILDREN, {}, nullptr, handler);
    RunUntilIdle();
    log.clear();
    return window;
}

void WindowFixture::RunUntilIdle()
{
    WindowMessage message;
    // GetMessageA has to return false once nothing is left; if it waited instead, the test would
    // hang.
    while (GetMessageA(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
}

std::vector<std::string> WindowFixture::Told(std::vector<uint32_t> messages)
{
    std::vector<std::string> result;
    for (const Entry& entry : log)
        if (std::find(messages.begin(), messages.end(), entry.message) != messages.end())
            result.push_back(entry.title + " " + MessageName(entry.message));
    // Messages that were not asked for are dropped as well, so questions about the same stretch
    // belong in one call.
    log.clear();
    return result;
}
