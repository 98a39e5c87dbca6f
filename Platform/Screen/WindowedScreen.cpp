#define SDL_MAIN_HANDLED
#include "Platform/Screen/WindowedScreen.h"

#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Screen/DragLine.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/XKBlib.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <utility>

static constexpr double kOrdinaryDensity = 96; // dots per inch at which a pixel is a pixel

// What the user has set for the desktop, else what the display says of itself.
static double Density(Display* display)
{
    const char* const setting = XGetDefault(display, "Xft", "dpi");
    double density = setting ? std::atof(setting) : 0;
    float vertical = 0;
    if (density <= 0 && SDL_GetDisplayDPI(0, nullptr, nullptr, &vertical) == 0)
        density = vertical;
    return density;
}

static SDL_SysWMinfo NativeOf(SDL_Window* window)
{
    SDL_SysWMinfo native = {};
    SDL_VERSION(&native.version);
    SDL_GetWindowWMInfo(window, &native);
    return native;
}

static Display* DisplayOf(SDL_Window* window)
{
    return NativeOf(window).info.x11.display;
}

static int32_t ChooseScale(SDL_Window* window)
{
    SDL_Rect usable = {};
    SDL_GetDisplayUsableBounds(0, &usable);
    int32_t scale = std::max(1, static_cast<int32_t>(Density(DisplayOf(window)) / kOrdinaryDensity + 0.25));
    while (scale > 1 && (usable.w / scale < kSmallestScreen.width || usable.h / scale < kSmallestScreen.height))
        --scale;
    return scale;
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

WindowedScreen::WindowedScreen(SDL_Window* window) : window(window), scale(ChooseScale(window)), frame(kSmallestScreen)
{
    SDL_SetWindowMinimumSize(window, kSmallestScreen.width * scale, kSmallestScreen.height * scale);
    SDL_StartTextInput();
    const SDL_SysWMinfo native = NativeOf(window);
    drags = std::make_unique<DragLine>(native.info.x11.display, native.info.x11.window, scale, [this] { Wake(); });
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

void WindowedScreen::Resize(PixelSize size, bool maximized)
{
    if (!maximized && (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)))
        SDL_RestoreWindow(window);
    SDL_Rect usable = {};
    SDL_GetDisplayUsableBounds(0, &usable);
    if (size.width > 0 && size.height > 0)
        SDL_SetWindowSize(window, std::min(size.width * scale, usable.w), std::min(size.height * scale, usable.h));
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) // its place was chosen for the smallest size
        SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
    if (maximized)
        SDL_MaximizeWindow(window);
    TakeSize();
}

// SDL converts the title by the locale, and gives up halfway when that is not UTF-8.
void WindowedScreen::SetTitle(const std::string& title)
{
    SDL_SetWindowTitle(window, title.c_str());
    const auto native = NativeOf(window).info.x11;
    XChangeProperty(native.display, native.window, XInternAtom(native.display, "_NET_WM_NAME", False),
                    XInternAtom(native.display, "UTF8_STRING", False), 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(title.data()), static_cast<int>(title.size()));
    XFlush(native.display);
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

void WindowedScreen::Show()
{
    if (isMinimized)
        BringToFront();
    const bool grows = (SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN) && IsShownMaximized();
    SDL_ShowWindow(window);
    if (grows)
        AwaitSize();
}

// The program places its windows by the size of the screen, so it has to know how large a maximized one becomes.
void WindowedScreen::AwaitSize()
{
    constexpr uint32_t kPatience = 500; // milliseconds, until the desktop's window manager has answered
    const auto native = NativeOf(window).info.x11;
    if (WordsOf(native.display, DefaultRootWindow(native.display), "_NET_SUPPORTING_WM_CHECK").empty())
        return;
    const PixelSize before = Size();
    for (const uint32_t start = Milliseconds(); Size() == before && Milliseconds() - start < kPatience; SDL_Delay(1))
        TakeEvents();
}

void WindowedScreen::Minimize()
{
    SDL_MinimizeWindow(window);
}

void WindowedScreen::BringToFront()
{
    if (isMinimized) {
        SDL_RestoreWindow(window); // to the size of before it was maximized
        if (isMaximized)
            SDL_MaximizeWindow(window);
    }
    SDL_RaiseWindow(window);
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

void WindowedScreen::SetTextPlace(const PixelRect* caret)
{
    const PixelRect place = caret ? *caret : PixelRect{};
    const SDL_Rect rect = {place.left * scale, place.top * scale, place.Width() * scale, place.Height() * scale};
    SDL_SetTextInputRect(&rect);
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
    if (Display* display = DisplayOf(window)) {
        XBell(display, 0);
        XFlush(display);
    }
}

bool WindowedScreen::IsAltGr() const
{
    constexpr KeyCode kRightAlt = 108;
    constexpr KeySym kThirdLevel = 0xFE03;
    Display* display = DisplayOf(window);
    XkbStateRec state = {};
    return display && XkbGetState(display, XkbUseCoreKbd, &state) == 0 &&
           XkbKeycodeToKeysym(display, kRightAlt, state.group, 0) == kThirdLevel;
}

// The desktop is asked itself: SDL calls every window restored that has just appeared, and tells of a maximized one
// only after its new size, which would then be taken for the size to come back to.
bool WindowedScreen::IsShownMaximized() const
{
    const auto native = NativeOf(window).info.x11;
    const std::vector<Atom> states = WordsOf(native.display, native.window, "_NET_WM_STATE");
    const auto has = [&](const char* state) {
        return std::ranges::count(states, XInternAtom(native.display, state, False)) != 0;
    };
    return has("_NET_WM_STATE_MAXIMIZED_HORZ") && has("_NET_WM_STATE_MAXIMIZED_VERT");
}

void WindowedScreen::TakeSizeState()
{
    isMaximized = IsShownMaximized();
    Add({.kind = isMaximized ? ScreenEvent::kMaximized : ScreenEvent::kRestored});
}

void WindowedScreen::TakeSize()
{
    if (!isMinimized && IsShownMaximized() != isMaximized)
        TakeSizeState();
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const PixelSize before = frame.Size();
    frame.Resize({(width + scale - 1) / scale, (height + scale - 1) / scale});
    copiesAll = true;
    frame.Invalidate();
    if (frame.Size() != before)
        Add({.kind = ScreenEvent::kResized});
}

uint32_t WindowedScreen::FrameDueIn()
{
    const bool isVisible = !(SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
    return isVisible ? frame.DueIn(Milliseconds()) : kForever;
}

void WindowedScreen::ShowFrame()
{
    if (FrameDueIn() != 0)
        return;
    std::vector<PixelRect> changed = frame.Paint(Milliseconds());
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface)
        return;
    if (copiesAll)
        changed = {RectAt({}, frame.Size())};
    copiesAll = false;
    std::vector<SDL_Rect> shown;
    for (const PixelRect& rect : changed) {
        const PixelRect part =
            Intersection({rect.left * scale, rect.top * scale, rect.right * scale, rect.bottom * scale},
                         {0, 0, surface->w, surface->h});
        if (part.IsEmpty())
            continue;
        CopyToWindow(part);
        shown.push_back({part.left, part.top, part.Width(), part.Height()});
    }
    if (!shown.empty())
        SDL_UpdateWindowSurfaceRects(window, shown.data(), static_cast<int>(shown.size()));
}

// `rect` is in display pixels. Whatever the display's colour depth, SDL converts.
void WindowedScreen::CopyToWindow(const PixelRect& rect)
{
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    const ScreenPicture& picture = frame.Picture();
    if (scale == 1 && surface->format->format == SDL_PIXELFORMAT_RGB888) {
        for (int32_t y = rect.top; y < rect.bottom; ++y)
            std::memcpy(static_cast<char*>(surface->pixels) + y * surface->pitch + rect.left * 4,
                        picture.Row(y) + rect.left, rect.Width() * 4);
        return;
    }
    SDL_Surface* source = SDL_CreateRGBSurfaceWithFormatFrom(picture.pixels, picture.size.width, picture.size.height,
                                                             32, picture.rowPixels * 4, SDL_PIXELFORMAT_RGB888);
    SDL_Rect from = {rect.left / scale, rect.top / scale, 0, 0};
    from.w = (rect.right + scale - 1) / scale - from.x;
    from.h = (rect.bottom + scale - 1) / scale - from.y;
    SDL_Rect to = {from.x * scale, from.y * scale, from.w * scale, from.h * scale};
    SDL_BlitScaled(source, &from, surface, &to);
    SDL_FreeSurface(source);
}
