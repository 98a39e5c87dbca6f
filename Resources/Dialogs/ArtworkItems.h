#pragma once

// The items of the dialogs in Artwork.rc, which reads this header too.

enum ObjectBarItem {
    kObjectBarApply = 1,
    kObjectBarViewers = 2,
};

enum AverageItem {
    kAverageLabel = 3,
    kAverageSameY = 4,
    kAverageSameX = 5,
    kAverageSamePlace = 6,
};

enum FontItem {
    kFontApply = 1,
    kFontFamilyLabel = 2,
    kFontFamily = 3,
    kFontStyle = 4,
    kFontSizeLabel = 5,
    kFontSize = 6,
    kFontDirection = 7,
    kFontSpacingLabel = 8,
    kFontSpacing = 9,
    kFontSpacingUnit = 10,
    kFontStyleLabel = 11,
    kFontDirectionLabel = 13,
};
