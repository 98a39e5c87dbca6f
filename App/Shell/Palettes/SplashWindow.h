#pragma once

#include "App/Framework/Dialogs/Dialog.h"

enum SplashMode { kSplashAtStart = 0, kSplashAbout = 1 };

// The program's picture. At the start it says what is being done; as the About box it is modal, and after two seconds
// lets the credits run. A click or a key ends it. There is one at a time.
class SplashWindow : public Dialog {
public:
    SplashWindow(Application* owner, SplashMode mode);
    ~SplashWindow() override;

    void ShowStage(const std::string& text);

    uint16_t GetResourceId() const override;
    bool OnCreate() override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    void EnableMenuCommands(Menu& menu) override;
    LRESULT WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    PixelRect CreditsArea() const;
    void ScrollCredits();

    BitmapHandle credits = nullptr; // once they run
    int32_t scrolled = 0;           // rows of them that have come into view
};

void ShowSplash(Application* owner, SplashMode mode);    // the About box has ended when this returns
void SplashStage(int stage, const char* text = nullptr); // a StartStageString, and what follows it
void CloseSplash();
