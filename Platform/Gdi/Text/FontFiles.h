#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Where a face lies on this desktop.
struct FontFile {
    std::string path; // empty when there are no fonts at all
    int32_t index = 0;
    float width = 1; // how wide it is to be drawn: a wider stand-in is condensed
};

// The face itself, or the nearest one there is; with a character, the nearest that has it.
FontFile FindFontFile(const std::string& face, int32_t weight, char32_t character = 0);

// The files of the user's and the system's scalable fonts, sorted.
std::vector<std::string> InstalledFontFiles();
