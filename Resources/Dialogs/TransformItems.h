#pragma once

// The items of the dialogs in Transform.rc, which reads this header too.
// A field's label is the item before it; item 1 applies.

enum MoveItem {
    kMoveFieldX = 3,
    kMoveFieldY = 5,
    kMoveFieldZ = 7,
    kMoveToPosition = 8,
    kMoveByOffsets = 9,
    kMoveCopy = 10,
    kMoveReset = 11,
};

enum RotateItem {
    kRotateFieldX = 3,
    kRotateFieldY = 5,
    kRotateFieldZ = 7,
    kRotateFirstUnit = 8,
    kRotateSceneAxes = 11,
    kRotateOwnAxes = 12,
    kRotateCopy = 13,
    kRotateReset = 14,
};

enum ScaleItem {
    kScaleCopy = 2,
    kScaleReset = 3,
    kScaleUniform = 5,
    kScalePerAxis = 6,
    kScaleSceneAxes = 7,
    kScaleOwnAxes = 8,
    kScaleFieldX = 10,
    kScaleFieldY = 13,
    kScaleFieldZ = 16,
};
