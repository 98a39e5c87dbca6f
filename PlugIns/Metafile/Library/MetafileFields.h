#pragma once

#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"
#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"

// The one reader and the one writer for all that the type table describes.

// An object grows only by what has been read, so no count can ask for more memory than the file has bytes for.
void MetafileReadFields(MetafileDecoder& decoder, const MetafileTypeEntry& type, MetafileObject& object);
// An object that has more or less than its counts say is kMetafileMalformed.
void MetafileWriteFields(MetafileEncoder& encoder, const MetafileTypeEntry& type, const MetafileObject& object);
