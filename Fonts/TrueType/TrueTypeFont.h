#pragma once

#include "Fonts/SBFont.h"

// Adds the face of a TrueType file, or those of a collection; `start` is how the file begins. Raises.
void OpenTrueTypeFonts(const std::string& path, std::string_view start, FontFaces& faces);
