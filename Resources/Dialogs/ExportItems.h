#pragma once

// The items of the dialogs in Export.rc, which reads this header too. A field's label is the item before it.

enum ExportOptionsItem {
    kOptionsVersions = 3,
    kOptionsFirstVersion = 4,
    kOptionsPreviews = 9,
    kOptionsFirstPreview = 10,
};

enum RasterSizeItem {
    kSizeEstimate = 4,
    kSizeWidth = 6, // each of these three has the list of its units behind it
    kSizeHeight = 9,
    kSizeResolution = 12,
    kSizeProportions = 15,
    kSizeReset = 16,
};

enum SequenceItem {
    kSequenceFirstFrame = 4,
    kSequenceFrameCount = 6,
    kSequenceName = 8,
    kSequenceFormat = 9,
    kSequenceRestore = 10,
    kSequenceOneFile = 11,
    kSequenceFormatLabel = 12,
};
