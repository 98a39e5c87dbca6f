#include "App/Framework/Dialogs/ProgressDialog.h"

#include "Platform/Gdi/Drawing.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"

enum ProgressItem { kMessageItem = 1, kBarItem = 2, kCancelButton = 3 };

ProgressDialog::ProgressDialog(Application* owner, std::string title, std::string message)
    : Dialog(owner, false),
      title(std::move(title)),
      firstMessage(std::move(message))
{
    current = this;
}

ProgressDialog::~ProgressDialog()
{
    current = nullptr;
}

uint16_t ProgressDialog::GetResourceId() const
{
    return kTemplateProgress;
}

bool ProgressDialog::OnCreate()
{
    bar = ToPixelRect(GetItem(kBarItem)->GetRect());
    ShowMessage(firstMessage);
    SetTitle(title);
    return !title.empty();
}

bool ProgressDialog::TakeFocus()
{
    hasFocus = true;
    return true;
}

// Renderers name their steps anew for every few objects. Ten times a second is all that anyone can read.
void ProgressDialog::ShowMessage(const std::string& text)
{
    constexpr uint32_t kReadingTime = 100; // milliseconds
    SetWindowTextA(GetItem(kMessageItem)->window, text.c_str());
    if (const uint32_t now = GetTickCount(); now - messageTime >= kReadingTime) {
        messageTime = now;
        UpdateWindow(handle);
    }
}

// Most reports change no pixel, and cost nothing here.
void ProgressDialog::ShowFraction(double fraction)
{
    const auto width = static_cast<int32_t>(fraction * Interior().Width());
    if (width <= filledWidth)
        return;
    filledWidth = width;
    InvalidateRect(handle, &bar, false);
    UpdateWindow(handle);
}

void ProgressDialog::Paint(const IntRect&, PaintRecord& paint)
{
    const PixelRect interior = Interior(), filled = RectAt(interior.TopLeft(), {filledWidth, interior.Height()});
    FrameRect(paint.dc, &bar, GetStockObject(BLACK_BRUSH));
    FillRect(paint.dc, &interior, GetStockObject(WHITE_BRUSH));
    FillRect(paint.dc, &filled, GetSysColorBrush(COLOR_HIGHLIGHT));
}

// Presses beside the button must not keep one on it waiting.
void ProgressDialog::TakeWaitingAnswer()
{
    UpdateWindow(handle); // the last message may not have had its turn
    cancelled |= TakeKeyPresses(VK_ESCAPE);
    WindowMessage press;
    while (!cancelled && PeekMessageA(&press, handle, WM_LBUTTONDOWN, WM_LBUTTONDOWN, PM_REMOVE))
        ItemHit(GetDlgCtrlID(press.window), LowHalf(press.lParam), HighHalf(press.lParam), 0);
}

bool ProgressDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    cancelled |= item == kCancelButton;
    return false;
}
