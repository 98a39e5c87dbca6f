#pragma once

#include "App/Framework/Dialogs/Dialog.h"

// What the user sees of Progress.h. It never ends by itself, and never takes the keyboard.
class ProgressDialog : public Dialog {
public:
    ProgressDialog(Application* owner, std::string title, std::string message);
    ~ProgressDialog() override;

    static ProgressDialog* Current() { return current; } // there is one at a time

    void ShowMessage(const std::string& text);
    void ShowFraction(double fraction); // unless it has shown more
    void TakeWaitingAnswer();           // a click or Esc; no message loop runs meanwhile
    bool IsCancelled() const { return cancelled; }

    uint16_t GetResourceId() const override;
    bool OnCreate() override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    bool TakeFocus() override;
    bool IsProgressDialog() const override { return true; }
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;

private:
    PixelRect Interior() const { return bar.Inset(1, 1); }

    static inline ProgressDialog* current = nullptr;

    std::string title;
    std::string firstMessage;
    PixelRect bar;
    int32_t filledWidth = 0;
    uint32_t messageTime = 0; // when one was last painted
    bool cancelled = false;
};
