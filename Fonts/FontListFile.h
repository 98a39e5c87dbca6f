#pragma once

#include "Fonts/SBFont.h"

// Adds the faces of the files. What the user's list of fonts tells of a file that has not changed since is taken from
// there: its faces are then not read until a glyph is asked for. The list is brought up to date.
void ListFonts(const std::vector<std::string>& paths, FontFaces& faces);
