/*
 * Numbers the sample templates and their controls; the items run from 1 to 16 without a gap,
 * because a template with a gap does not open.
 */
#pragma once

enum SampleTemplate {
    kSampleModal = 9000,
    kSamplePalette = 9001,
    kSampleWithGap = 9002,
    kSampleMissing = 9003,
};

enum SampleItem {
    kSampleOk = 1,
    kSampleCancel = 2,
    kSampleLabel = 3,
    kSampleLength = 4,
    kSampleCount = 5,
    kSampleName = 6,
    kSampleSlider = 7,
    kSampleCheckBox = 8,
    kSamplePopup = 9,
    kSampleScrollBar = 10,
    kSampleTrackbar = 11,
    kSampleProgressBar = 12,
    kSampleList = 13,
    kSamplePicture = 14,
    kSampleGrowBox = 15,
    kSampleFrame = 16,
};
