#pragma once

#include "App/Framework/Controls/Control.h"

// A push button, check box, radio button or group box. Its value is the check mark.
class ButtonControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetValue(int32_t value) override;
    int32_t GetValue() const override;
};
