#pragma once

#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Windows/Windows.h"

// Palettes float above the main frame under a small caption, and look active together with it.

constexpr uint32_t kCloseAllPalettes = 0xE000; // a command of their caption menu

// What a palette's procedure calls in place of `defaultProc`, and the frame's in place of DefFrameProcA.
LRESULT PaletteDefProc(WindowProcedure defaultProc, WindowHandle window, uint32_t message, WPARAM wParam,
                       LPARAM lParam);
LRESULT FrameDefProc(WindowHandle frame, WindowHandle mdiClient, uint32_t message, WPARAM wParam, LPARAM lParam);

bool IsCloseCommand(WPARAM systemCommand);
bool IsPaletteWindow(WindowHandle window);
bool IsAppActive(); // the active window is the frame or a palette
bool IsPaletteDialogMessage(const WindowMessage& message);
int32_t PaletteCaptionHeight();

void ClosePalettes();
void EnablePalettes(bool enable);
void RedrawPaletteCaptions(WindowHandle frame, bool active);

// While one exists the program itself moves the activation, and captions stay as they look.
class ActivationGuard {
public:
    ActivationGuard() { ++count; }
    ~ActivationGuard() { --count; }
    ActivationGuard(const ActivationGuard&) = delete;
    ActivationGuard& operator=(const ActivationGuard&) = delete;

    static bool IsSet() { return count > 0; }

private:
    static inline int count = 0;
};
