#pragma once

#include "App/Document/Placing/ImportSource.h"

class FileFormat;

// The kinds of data that can be placed. Each reader tells the user what is wrong with them, but not that memory has run
// out.

// Art is read into such a copy of a table, so that the table keeps nothing of what is refused. Null without memory.
std::unique_ptr<PaintAttributeTable> WorkingCopyOf(const PaintAttributeTable& table);

// LM text. The status, of ReadingStatus, is left to the caller.
ImportResult ReadArtwork(std::istream& stream, PaintAttributeTable& paint, std::unique_ptr<ArtList>& art,
                         uint32_t& status);
ImportResult ReadArtworkFile(const FileSpec& file, PaintAttributeTable& paint, std::unique_ptr<ArtList>& art);
bool IsArtworkFile(const FileSpec& file);

// These two append a picture.
ImportResult ReadBitmapFile(const FileSpec& file, ArtList& art);
ImportResult ReadThroughPlugIn(const FileFormat& format, const FileSpec& file, ArtList& art);
bool IsBitmapFile(const FileSpec& file);

ImportResult RefuseImport(int error); // shows that error text
