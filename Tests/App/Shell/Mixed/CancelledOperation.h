#pragma once

#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "Resources/StringIds.h"

// A long operation whose Cancel has been pressed; those that run inside it hear of that when they first ask.
struct CancelledOperation : ProgressScope {
    CancelledOperation() : ProgressScope(kProgressMessageRendering, 100)
    {
        constexpr int kCancelButton = 3;
        ProgressDialog::Current()->ItemHit(kCancelButton, 0, 0, 0);
    }
};
