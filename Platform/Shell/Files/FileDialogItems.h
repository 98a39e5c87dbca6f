#pragma once

#include "Platform/Shell/CommonDialogs.h"

// The controls of the dialog for files.
enum FileItem : int32_t {
    kPlaces = 1100,
    kPathLabel,
    kPath,
    kUp,
    kNewFolder,
    kHeading,
    kNameLabel,
    kTypeLabel,
    kFiles = 1120,
    kFileName = 1152,
    // The types are in kFileTypeCombo.
};

// Where the columns of the list end, from its right edge.
constexpr int32_t kTimeWidth = 118, kSizeWidth = 70;
constexpr int32_t kEntryHeight = 20, kPlaceHeight = 24, kHeadingHeight = 20;
