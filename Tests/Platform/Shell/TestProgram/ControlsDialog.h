#pragma once

#include "Tests/Platform/Shell/TestProgram/TestProgram.h"

// A modal dialog with every control of the system. Answers the button that ended it.
int32_t RunControlsDialog(TestProgram& program);

enum ControlId : int32_t {
    kNameField = 3,
    kCheckBox = 4,
    kThreeStates = 5,
    kFirstRadio = 6,
    kSecondRadio = 7,
    kChoice = 8,
    kList = 9,
    kScrollBar = 10,
    kTrackbar = 11,
    kProgress = 12,
    kDrawnList = 13,
};
