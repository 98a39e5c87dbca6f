#define SDL_MAIN_HANDLED
#include "Platform/Screen/WindowedScreen.h"

#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Screen/DragLine.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <utility>

static SDL_SysWMinfo NativeOf(SDL_Window* window)
{
    SDL_SysWMinfo native = {};
    SDL_VERSION(&native.version);
    SDL_GetWindowWMInfo(window, &native);
    return native;
}

// A session that ends, or the terminal that the program was started from, hangs up. That too is a request to end,
// unless the program was told to outlive it.
static void AskOnHangUp()
{
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN)
        std::signal(SIGHUP, SIG_IGN);
}

std::unique_ptr<WindowedScreen> WindowedScreen::Open(std::string* problem)
{
    SDL_SetMainReady();
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE); // serves the other desktops too
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "0"); // SIGTERM and SIGINT become SDL_QUIT
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // the input method shows what is being composed
    // Xlib reads long tables of composed characters, but for what it finds in such a folder from the last time.
    if (const std::string folder = UserCacheFolder(); !folder.empty())
        setenv("XCOMPOSECACHE", folder.c_str(), false);
    SDL_Window* window = nullptr;
    if (SDL_Init(SDL_INIT_VIDEO) == 0) {
        // A window of another program may be gone before it got what it asked for; that is no reason to end.
        XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
        AskOnHangUp();
        window = SDL_CreateWindow("", SDL_WINDOWPOS_UNDEFINED, SDL_WINDOWPOS_UNDEFINED, kSmallestScreen.width,
                                  kSmallestScreen.height, SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE);
        if (window)
            return std::unique_ptr<WindowedScreen>(new WindowedScreen(window));
    }
    *problem = SDL_GetError();
    SDL_Quit();
    return nullptr;
}

// From any thread.
static void Push(uint32_t type, int32_t code = 0)
{
    SDL_Event event = {};
    event.type = type;
    event.user.code = code;
    SDL_PushEvent(&event);
}

static void TellSessionCall(SessionCall call)
{
    if (call == SessionCall::kDismisses)
        Push(SDL_QUIT); // as SDL does for signals
    else
        Push(SDL_USEREVENT, call == SessionCall::kAsks ? ScreenEvent::kSessionEnds : ScreenEvent::kSessionEnded);
}

static void TellClipboardCame(const DesktopMessage& message)
{
    if (message.kind != kOwnerEnded) // what it had may still be at hand
        Push(SDL_CLIPBOARDUPDATE);
}

WindowedScreen::WindowedScreen(SDL_Window* window)
    : window(window),
      display(NativeOf(window).info.x11.display),
      native(NativeOf(window).info.x11.window),
      monitorsChangedEvent(MonitorsChangedEvent(display)),
      frame(kSmallestScreen),
      clipboard("CLIPBOARD", TellClipboardCame),
      session(TellSessionCall)
{
    ChooseScale();
    HearOfMonitors();
    drags = std::make_unique<DragLine>(display, native, scale, [this] { Wake(); });
}

WindowedScreen::~WindowedScreen()
{
    drags.reset();
    if (cursor)
        SDL_FreeCursor(cursor);
    SDL_DestroyWindow(window);
    SDL_Quit();
}

uint32_t WindowedScreen::Milliseconds()
{
    using namespace std::chrono;
    return static_cast<uint32_t>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

// SDL converts the title by the locale, and gives up halfway when that is not UTF-8.
void WindowedScreen::SetTitle(const std::string& title)
{
    SDL_SetWindowTitle(window, title.c_str());
    XChangeProperty(display, native, XInternAtom(display, "_NET_WM_NAME", False),
                    XInternAtom(display, "UTF8_STRING", False), 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(title.data()), static_cast<int>(title.size()));
    XFlush(display);
}

// The shape's pixels, each as a square of `scale` by `scale`.
static SDL_Surface* NewSurface(const PointerShape& shape, int32_t scale)
{
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, shape.size.width * scale, shape.size.height * scale, 32,
                                                          SDL_PIXELFORMAT_ARGB8888);
    for (int32_t y = 0; surface && y < surface->h; ++y) {
        uint32_t* row = reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
        for (int32_t x = 0; x < surface->w; ++x)
            row[x] = shape.pixels[static_cast<size_t>(y / scale) * shape.size.width + x / scale];
    }
    return surface;
}

void WindowedScreen::SetIcon(const PointerShape& icon)
{
    if (SDL_Surface* surface = NewSurface(icon, 1)) {
        SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    }
}

// Long work turns the busy pointer far more often than anybody could see, and each new shape is a call to the display.
void WindowedScreen::SetPointer(const PointerShape& shape)
{
    nextPointer = shape;
    UpdatePointer(kPointerPeriod);
}

void WindowedScreen::UpdatePointer(uint32_t period)
{
    if (!nextPointer || Milliseconds() - pointerChangedAt < period)
        return;
    ShowPointer(*std::exchange(nextPointer, {}));
    pointerChangedAt = Milliseconds();
}

void WindowedScreen::ShowPointer(const PointerShape& shape)
{
    static constexpr SDL_SystemCursor kStandard[] = {
        SDL_SYSTEM_CURSOR_ARROW,    SDL_SYSTEM_CURSOR_IBEAM,  SDL_SYSTEM_CURSOR_WAIT,   SDL_SYSTEM_CURSOR_SIZENWSE,
        SDL_SYSTEM_CURSOR_SIZENESW, SDL_SYSTEM_CURSOR_SIZEWE, SDL_SYSTEM_CURSOR_SIZENS, SDL_SYSTEM_CURSOR_SIZEALL};
    SDL_ShowCursor(shape.standard == PointerShape::kHidden ? SDL_DISABLE : SDL_ENABLE);
    if (shape.standard == PointerShape::kHidden)
        return;
    SDL_Cursor* next = nullptr;
    if (shape.standard != PointerShape::kPicture) {
        next = SDL_CreateSystemCursor(kStandard[shape.standard]);
    } else if (SDL_Surface* surface = NewSurface(shape, scale)) {
        next = SDL_CreateColorCursor(surface, shape.hotSpot.x * scale, shape.hotSpot.y * scale);
        SDL_FreeSurface(surface);
    }
    if (!next)
        return;
    SDL_SetCursor(next);
    if (cursor)
        SDL_FreeCursor(cursor);
    cursor = next;
}

std::unique_ptr<OutgoingDrag> WindowedScreen::StartDrag(const std::vector<std::string>& types,
                                                        OutgoingDrag::Renderer render)
{
    return drags->StartDrag(types, std::move(render));
}

void WindowedScreen::TakeDragEvents()
{
    for (ScreenEvent& event : drags->TakeEvents())
        Add(std::move(event));
}

void WindowedScreen::Beep()
{
    XBell(display, 0);
    XFlush(display);
}
