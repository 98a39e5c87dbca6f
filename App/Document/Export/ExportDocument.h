#pragma once

#include "App/Document/Export/WindowArt.h"
#include "App/IO/Export/PsOutput.h"
#include "App/IO/Streams/FileStreams.h"

#include <functional>

// The Export command of documents and objects: asks for a file, its type and whatever else that needs, and writes it.
void ExportDocument(ViewWindow& window);

// These write one file, whole or not at all. False when it was stopped, and after a failure, which has been told.
bool ExportArtwork(ViewWindow& window, const WindowArt& art, const FileSpec& file, FourCharCode type, WriteMode mode,
                   PreviewKind preview);
bool ExportPicture(RasterArt& picture, const FileSpec& file, FourCharCode type); // as BMP, or through a plug-in
bool ExportMetafile(DocumentWindow& document, const FileSpec& file);

// An area of the art on white, in that many pixels. Null after a cancel, and without memory, which has been told.
std::unique_ptr<RasterArt> RasterizeArea(const WindowArt& art, const Rect2D& area, int32_t width, int32_t height);

// The frame of all these writes: WriteWholeFile, and what the user is told of a failure. `write` answers a FailureCode;
// with kFailUserCancel there is nothing more to say.
bool WriteOrTell(const FileSpec& file, const std::function<int(FileDraft& draft)>& write);
void SetUpForWindow(PsOutput& output, ViewWindow& window, WriteMode mode, PreviewKind preview); // with its page
