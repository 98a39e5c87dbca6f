#pragma once

#include "App/Framework/Controls/Control.h"

// The system's slider. It answers what was last set; its dialog sets what the user does with the thumb.
class TrackbarControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetValue(int32_t value) override;
    int32_t GetValue() const override { return position; }
    void SetMin(int32_t value) override;
    int32_t GetMin() const override { return rangeMin; }
    void SetMax(int32_t value) override;
    int32_t GetMax() const override { return rangeMax; }

private:
    int32_t position = 0;
    int32_t rangeMin = 0;
    int32_t rangeMax = 0;
};
