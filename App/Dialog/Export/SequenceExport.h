#pragma once

#include <cstdint>
#include <string>

class DocumentWindow;
class FileFormat;

struct SequenceExportSettings {
    bool IsArtwork() const; // the format is not one of pictures

    const FileFormat* format = nullptr;
    int32_t firstFrame = 0;
    int32_t frameCount = 24;
    std::string baseName;
    bool restoreAfterExport = false;
    bool oneFile = false; // for artwork only
};

// Asks for a folder, and writes the frames in which the selection goes through all that was done to it since the
// sequence began. True when all were written; of a failure the user has been told. Whole frames stay in any case, and a
// file that was there stays until its successor is whole.
bool ExportFrames(DocumentWindow& document, const SequenceExportSettings& settings);
