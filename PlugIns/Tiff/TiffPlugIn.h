#pragma once

#include "PlugIns/Common/FormatShell/FormatShell.h"

extern const FormatPlugIn kTiffPlugIn;

// The texts of tiff.rc.
constexpr PlugInString kTiffName = {100, 1}, kTiffReading = {100, 2}, kTiffWriting = {100, 3};

KVErr TiffCheckHeader(FormatStream& file);
KVErr TiffImport(FormatStream& file);     // its first picture
KVErr TiffWriteImage(FormatStream& file); // big-endian, as one uncompressed strip of RGB
