#pragma once

#include "App/Framework/Controls/Control.h"

// A slider (Slider.h) with one thumb. It begins at 50 of 0 to 100.
class SliderControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetValue(int32_t value) override; // ignored while the user drags
    int32_t GetValue() const override;
    void SetMin(int32_t value) override;
    int32_t GetMin() const override;
    void SetMax(int32_t value) override;
    int32_t GetMax() const override;

    // Draws in the band above the track, behind the thumb.
    std::function<void(DeviceContext dc, const PixelRect& band)> scalePainter;

protected:
    LRESULT OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam) override;
};
