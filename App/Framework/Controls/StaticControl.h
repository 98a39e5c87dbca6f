#pragma once

#include "App/Framework/Controls/Control.h"

// A text, frame or picture. A click on it reaches the dialog as one on a button does.
class StaticControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetAlignment(int alignment) override { SetAlignmentStyle(alignment); }
    int GetAlignment() const override { return GetAlignmentStyle(); }

    // Draws all of it, whatever its style. With WS_TABSTOP it then shows the focus, and the space bar clicks it.
    std::function<void(DeviceContext dc, const PixelRect& area)> painter;

protected:
    LRESULT OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    void RunPainter() const;
};

// Answers WM_PAINT for the styles that the program draws itself: SS_GRAYRECT is empty, for the dialog to draw in; the
// black, gray and white frames are sunken, etched and raised; SS_SIMPLE shows the icon or bitmap whose number is its
// text. False for other styles.
bool PaintStaticByStyle(WindowHandle control);
