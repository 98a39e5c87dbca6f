/*
 * Finds and opens installed fonts for the tests, and turns glyph bitmaps into text that can be
 * compared with a literal.
 */
#include "Tests/Fonts/TestFonts.h"

#include <filesystem>

std::vector<std::string> FontFilesIn(const std::string& folder, const std::string& ending)
{
    std::vector<std::string> paths;
    for (const auto& entry : std::filesystem::directory_iterator(kFontFolder + folder)) {
        if (entry.path().string().ends_with(ending))
            paths.push_back(entry.path());
    }
    // A directory is listed in no specified order.
    std::ranges::sort(paths);
    return paths;
}

std::unique_ptr<SBFont> OpenFace(const std::string& path)
{
    FontFaces faces;
    OpenFontFile(path, faces);
    return faces.empty() ? nullptr : std::move(faces[0]);
}

uint32_t GlyphOfCode(SBFont& font, uint8_t code)
{
    return font.GlyphOf(code, *SBGetPreDefinedEncoding(3));
}

// The first pass finds the width over all rows, the second writes them. Rows 0xA0 and 0xE0 give
// "#.#/###".
std::string PictureOf(const GlyphImage& image)
{
    const auto [rowBytes, height] = image.Map();
    const auto isSet = [&](int x, int y) { return image.Rows()[y * rowBytes + x / 8] & 0x80 >> x % 8; };
    int width = 0;
    for (int y = 0; y < height; ++y) {
        // Starting at the widest row so far, since columns before it cannot widen the picture.
        for (int x = width; x < rowBytes * 8; ++x)
            width = isSet(x, y) ? x + 1 : width;
    }
    std::string picture;
    for (int y = 0; y < height; ++y) {
        picture += y ? "/" : "";
        for (int x = 0; x < width; ++x)
            picture += isSet(x, y) ? '#' : '.';
    }
    return picture;
}
