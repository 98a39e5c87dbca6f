#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_DRIVER_H
#include FT_MODULE_H
#include FT_OUTLINE_H

#include <string>

// FreeType with one font at one size, to compare with. It obeys hints in both directions, as we do.
class Witness {
public:
    static constexpr int kHintedBits = FT_LOAD_TARGET_MONO | FT_LOAD_NO_AUTOHINT | FT_LOAD_NO_BITMAP;
    static constexpr int kUnhinted = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;

    Witness(const std::string& path, int pixels)
    {
        const FT_UInt version = TT_INTERPRETER_VERSION_35;
        FT_Init_FreeType(&library);
        FT_Property_Set(library, "truetype", "interpreter-version", &version);
        FT_New_Face(library, path.c_str(), 0, &face);
        FT_Set_Pixel_Sizes(face, pixels, pixels);
    }
    ~Witness() { FT_Done_FreeType(library); }
    Witness(const Witness&) = delete;

    FT_GlyphSlot Load(uint32_t glyph, int how)
    {
        FT_Load_Glyph(face, glyph, how);
        return face->glyph;
    }

    FT_Face face = nullptr;

private:
    FT_Library library = nullptr;
};
