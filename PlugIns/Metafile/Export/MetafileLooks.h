#pragma once

#include "PlugIns/Metafile/Library/MetafileObject.h"
#include "PlugIns/Metafile/MetafileRecords.h"

std::optional<MetafileColor> FillColorOf(ZVObject* surface);

// Artwork as a PixmapTexture. Nothing when there is none, or when it can't be rendered, which the user is told.
std::optional<MetafileObject> MetafileSurfaceTexture(ZVObject* surface);
std::optional<MetafileObject> MetafileArtTexture(ZVObject* artObject);
