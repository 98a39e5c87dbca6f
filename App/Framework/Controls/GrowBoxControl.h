#pragma once

#include "App/Framework/Controls/Control.h"

constexpr char kGrowBoxClass[] = "ZentuDialogGrowBox";

// The grip in the lower right corner of a dialog, by which it is sized.
class GrowBoxControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
};

bool RegisterGrowBoxClass();
