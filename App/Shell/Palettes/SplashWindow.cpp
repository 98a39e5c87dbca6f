/*
 * Shows the program's picture, either as a modeless window that reports the stages of the start or
 * as a modal box with running credits. The static pointer refers to the one that exists: the
 * constructor sets it, the destructor clears it, and the free functions work through it. In the
 * modal box a timer first loads the credits and then moves them by one row a tick, each time
 * invalidating the area that Paint fills.
 */
#include "App/Shell/Palettes/SplashWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

enum SplashItem { kVersionLine = 2, kSpareLine = 6, kStageLine = 7, kCreditsItem = 9 };

constexpr uintptr_t kCreditsTimer = 2;
constexpr uint32_t kCreditsDelay = 2000, kCreditsRowTime = 50; // milliseconds
constexpr int32_t kCreditsOverhang = 230;                      // pixels right of their item

static SplashWindow* splash = nullptr;

void ShowSplash(Application* owner, SplashMode mode)
{
    // While one exists, no second is made; a modeless one is just shown again and painted at once.
    if (!splash && !RunDialog(new SplashWindow(owner, mode)))
        return;
    if (splash && !splash->modal) {
        splash->Show();
        UpdateWindow(splash->handle);
    }
}

void SplashStage(int stage, const char* text)
{
    // Does nothing without a modeless splash, so stages can be reported whether or not one is up.
    // A null text adds nothing to the stage's string.
    if (splash && !splash->modal)
        splash->ShowStage(LoadUIString(kStringsStartStages, stage) + (text ? text : ""));
}

void CloseSplash()
{
    if (splash && !splash->modal)
        splash->owner->RemoveWindow(splash);
}

SplashWindow::SplashWindow(Application* owner, SplashMode mode) : Dialog(owner, false)
{
    // Must be set before the window is created, because OnCreate reads it to decide about the
    // timer.
    modal = mode == kSplashAbout;
    splash = this;
}

SplashWindow::~SplashWindow()
{
    // Still null when the box closed before the first tick or the bitmap didn't load.
    DeleteObject(credits);
    splash = nullptr;
}

uint16_t SplashWindow::GetResourceId() const
{
    return kTemplateSplash;
}

bool SplashWindow::OnCreate()
{
    for (const int line : {kVersionLine, kSpareLine})
        GetItem(line)->SetAlignment(kAlignRight);
    GetItem(kSpareLine)->SetText("");
    if (modal)
        SetTimer(handle, kCreditsTimer, kCreditsDelay, nullptr);
    return true;
}

void SplashWindow::ShowStage(const std::string& text)
{
    GetItem(kStageLine)->SetText(text);
    GetTickCount(); // no message loop runs yet: this lets the screen show it
}

void SplashWindow::EnableMenuCommands(Menu& menu)
{
    menu.EnableAll(false);
}

bool SplashWindow::ItemHit(int, int32_t, int32_t, uint16_t)
{
    PostClose();
    return false;
}

LRESULT SplashWindow::WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
    case WM_MBUTTONDOWN:
    case WM_KEYDOWN:
        PostClose();
        return 0;
    case WM_TIMER:
        ScrollCredits();
        return 0;
    case WM_CTLCOLORDLG:
    case WM_CTLCOLORSTATIC:
        // The text gets the same background color as the brush that fills the dialog, so no box
        // shows around the lines. The brush belongs to the system and must not be deleted.
        SetBkColor(FromParam<DeviceContext>(wParam), GetSysColor(COLOR_WINDOW));
        return AsParam(GetSysColorBrush(COLOR_WINDOW));
    default:
        return Dialog::WindowProc(window, message, wParam, lParam);
    }
}

// --- The credits

PixelRect SplashWindow::CreditsArea() const
{
    PixelRect area = ToPixelRect(GetItem(kCreditsItem)->GetRect());
    area.right += kCreditsOverhang;
    return area;
}

void SplashWindow::ScrollCredits()
{
    if (!credits) {
        // The first tick ends the long delay. The timer stops before the loading, so a failure
        // leaves none running; after a success the same timer starts again at the row time.
        KillTimer(handle, kCreditsTimer);
        credits = LoadBitmapA(owner->resourceModule, kBitmapCredits);
        if (!credits)
            return;
        SetTimer(handle, kCreditsTimer, kCreditsRowTime, nullptr);
    }
    // At 50 milliseconds a row this comes to about 20 rows a second.
    ++scrolled;
    const PixelRect area = CreditsArea();
    InvalidateRect(handle, &area, false);
}

// They come in at the bottom, and begin again behind their last row.
void SplashWindow::Paint(const IntRect&, PaintRecord& paint)
{
    BitmapDescription picture;
    if (!credits || !GetObjectA(credits, &picture))
        return;
    const PixelRect area = CreditsArea();
    const int32_t unclipped = SaveDC(paint.dc);
    const RegionHandle clip = CreateRectRgn(area.left, area.top, area.right, area.bottom);
    SelectClipRgn(paint.dc, clip);
    // SelectClipRgn works with a copy, so the region can go at once. RestoreDC later removes the
    // clipping.
    DeleteObject(clip);
    // Copies of the picture are stacked downwards, and those that end above the area are skipped.
    // With an area from 100 to 200, a picture 300 high and 450 rows scrolled, the first copy runs
    // from -250 to 50 and is skipped; the second starts at 50 and fills the area.
    for (int32_t top = area.bottom - scrolled; top < area.bottom; top += picture.height) {
        if (top + picture.height > area.top)
            BlitBitmap(paint.dc, credits, area.left, top);
    }
    RestoreDC(paint.dc, unclipped);
}
