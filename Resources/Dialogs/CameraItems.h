#pragma once

// The items of the dialogs in Camera.rc, which reads this header too. A field's label is the item before it.

enum ViewRotateItem {
    kOrbitLens = 3, // a row is named for its slider: its field and its unit are the two behind
    kOrbitAround = 7,
    kOrbitAbove = 11,
    kOrbitRoll = 15,
};

enum CameraItem {
    kCameraAdd = 3,
    kCameraDelete = 4,
    kCameraName = 6,
    kCameraViews = 7,
    kCameraLens = 9,
    kCameraAround = 11,
    kCameraAbove = 13,
    kCameraRoll = 15,
    kCameraFirstUnit = 16,
    kCameraViewsLabel = 20,
};
