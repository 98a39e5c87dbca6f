#pragma once

#include "Fonts/SBFont.h"

// The fonts that are installed for the tests.

inline const std::string kFontFolder = "/usr/share/fonts/";
inline const std::string kDejaVuSans = kFontFolder + "truetype/dejavu/DejaVuSans.ttf";
inline const std::string kLiberationSerif = kFontFolder + "truetype/liberation/LiberationSerif-Regular.ttf";
inline const std::string kNimbusSans = kFontFolder + "type1/urw-base35/NimbusSans-Regular.t1";
inline const std::string kNimbusRoman = kFontFolder + "type1/urw-base35/NimbusRoman-Regular.t1";

std::vector<std::string> FontFilesIn(const std::string& folder, const std::string& ending); // sorted
std::unique_ptr<SBFont> OpenFace(const std::string& path);                                  // null without one
uint32_t GlyphOfCode(SBFont& font, uint8_t code);                                           // in code page 1252

inline FontMatrix SizeOf(double pixels)
{
    return {pixels, 0, 0, pixels};
}

// Its rows from the top, with '/' between them, and without the blank columns at the right: "#.#/###".
std::string PictureOf(const GlyphImage& image);
