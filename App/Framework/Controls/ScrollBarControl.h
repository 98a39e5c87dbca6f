/*
 * A scroll bar as a dialog control, which adds no fields: its position and limits are asked of the
 * window each time.
 */
#pragma once

#include "App/Framework/Controls/Control.h"

class ScrollBarControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void Enable() override;
    void Disable() override;

    void SetValue(int32_t value) override; // only while it is enabled
    int32_t GetValue() const override;
    void SetMin(int32_t value) override;
    int32_t GetMin() const override;
    void SetMax(int32_t value) override;
    int32_t GetMax() const override;
};
