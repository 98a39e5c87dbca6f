#pragma once

#include "Tests/Fonts/TestFonts.h"

// In code page 1252, upright where y grows downwards. The text must outlive it.
inline PVXShowRecord ShowRecordOf(SBFont& font, std::string_view text, double size, double x = 0, double y = 0)
{
    PVXShowRecord record = {};
    record.font = &font;
    record.encoding = SBGetPreDefinedEncoding(3);
    record.fontServer = SBGetPVXFontServer();
    record.glyphs = text.data();
    record.byteLength = static_cast<uint32_t>(text.size());
    record.fontMatrix[0] = record.fontMatrix[3] = FixedFromDouble(size);
    record.flags = kPVXShowAbsolute;
    record.origin = {FixedFromDouble(x), FixedFromDouble(y)};
    return record;
}

// The library's, but that it has no hinted images.
inline const SBFontServer* OutlineServer()
{
    static SBFontServer server = *SBGetPVXFontServer();
    server.RasterShow = [](auto...) -> int32_t { return kPVXGlyphsTooLarge; };
    return &server;
}
