#pragma once

// The PostScript names of the glyphs for the 256 character codes of Western text.
extern const char* const GlyphNames[256];
