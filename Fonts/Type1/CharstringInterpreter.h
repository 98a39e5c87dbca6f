#pragma once

#include "Fonts/Type1/Charstrings.h"
#include "Fonts/Type1/GlyphDesign.h"

// Runs the charstring of a glyph. The design keeps its memory from one to the next. Raises.
void Type1CharstringInterpreter(const Charstrings& font, uint32_t glyph, GlyphDesign& design);
