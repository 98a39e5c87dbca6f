#pragma once

#include "App/IO/Export/PsOutput.h"

struct PictureSize {
    int32_t width = 0; // pixels
    int32_t height = 0;
    int32_t resolution = 72; // pixels per inch
};

// What the user is asked during an export, with a proposal; false after Cancel. The program sets them at its start;
// until then every proposal is taken.
inline bool (*AskExportOptions)(WriteMode& mode, PreviewKind& preview) = [](WriteMode&, PreviewKind&) { return true; };
inline bool (*AskPictureSize)(int32_t bytesPerPixel, PictureSize& size) = [](int32_t, PictureSize&) { return true; };
