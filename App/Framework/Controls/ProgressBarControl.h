#pragma once

#include "App/Framework/Controls/Control.h"

// The system's progress bar. Its limits have 16 bits.
class ProgressBarControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetValue(int32_t value) override;
    int32_t GetValue() const override { return position; }
    void SetMin(int32_t value) override;
    int32_t GetMin() const override { return minimum; }
    void SetMax(int32_t value) override;
    int32_t GetMax() const override { return maximum; }

private:
    int32_t position = 0;
    int32_t minimum = 0;
    int32_t maximum = 100; // as a new window has it
};
