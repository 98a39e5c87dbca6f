#pragma once

class PaintAttributeTable;

// What builders have put on caps. They only set these: a command clears them first and tells the user afterwards.
inline bool RasterArtNotice = false;   // a picture
inline bool ExpandedArtNotice = false; // a pattern, as tiles

// The table of the document in front, in which builders look up patterns; null when there is none. The
// program sets it at its start.
inline PaintAttributeTable* (*GetActiveAttributes)() = nullptr;
