#pragma once

#include "App/Framework/Controls/DialogItem.h"

class Dialog;

// An item that is a child window of its dialog. The window belongs to the dialog.
class Control : public DialogItem {
public:
    explicit Control(Dialog* owner) : owner(owner) {}
    ~Control() override;

    virtual bool Attach(WindowHandle child);

    void Show() override;
    void Hide() override;
    void Enable() override;
    void Disable() override;
    void Focus() override;
    void Invalidate() override;

    void SetText(const std::string& text) override; // shown at once
    std::string GetText() const override;
    void SetFont(int kind) override;
    int GetFont() const override { return fontKind; }

    IntRect GetRect() const override;
    void SetRect(const IntRect& rect) override;
    void MoveTo(int32_t left, int32_t top, int32_t width, int32_t height) override;
    void SetPosition(int32_t x, int32_t y) override;

protected:
    // From then on the window's messages come to OnMessage.
    void Subclass();
    virtual LRESULT OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam);
    LRESULT CallOldProc(uint32_t message, WPARAM wParam, LPARAM lParam);

    LRESULT Send(uint32_t message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    uint32_t Style() const;
    // For texts and fields, whose styles say it alike.
    void SetAlignmentStyle(int alignment);
    int GetAlignmentStyle() const;

    Dialog* owner;

private:
    void Unsubclass();
    static LRESULT SubclassProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    WindowProcedure oldProcedure = nullptr;
    int fontKind = 0;
};

PixelRect RectInParent(WindowHandle control);

// In help mode a control shows the help cursor and leaves a press to its dialog. True when the message was for that.
bool AnswerHelpMode(WindowHandle control, uint32_t message, WPARAM wParam);

// WM_CTLCOLORDLG and its like, for dialogs and alerts.
LRESULT AnswerControlColors(uint32_t message, WPARAM context, LPARAM control);
