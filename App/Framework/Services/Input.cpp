#include "App/Framework/Services/Input.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "Platform/User/User.h"

static uint32_t ToTicks(uint64_t milliseconds)
{
    constexpr uint64_t kTicksPerSecond = 60;
    return static_cast<uint32_t>(milliseconds * kTicksPerSecond / 1000);
}

uint32_t DoubleClickTicks()
{
    return ToTicks(GetDoubleClickTime());
}

uint32_t CaretBlinkTicks()
{
    return ToTicks(GetCaretBlinkTime());
}

bool IsKeyDown(int32_t key)
{
    return GetAsyncKeyState(key) < 0;
}

bool WasKeyDown(int32_t key)
{
    return GetKeyState(key) < 0;
}

static int32_t PrimaryButton()
{
    return GetSystemMetrics(SM_SWAPBUTTON) ? VK_RBUTTON : VK_LBUTTON;
}

bool IsPrimaryButtonDown()
{
    return IsKeyDown(PrimaryButton());
}

bool WasPrimaryButtonDown()
{
    return WasKeyDown(PrimaryButton());
}

IntPoint GetCursorPoint()
{
    PixelPoint point;
    GetCursorPos(&point);
    return ToIntPoint(point);
}

void MessageBeep0()
{
    MessageBeep(0);
}
