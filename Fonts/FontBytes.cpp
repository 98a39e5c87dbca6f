/*
 * Reads a part of a font file, cut to what the file holds.
 */
#include "Fonts/FontBytes.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

std::string ReadFontFile(const std::string& path, uint64_t offset, size_t size)
{
    std::error_code error;
    const uint64_t length = std::filesystem::file_size(path, error); // only regular files have one
    if (error || offset >= length)
        return {};
    std::string bytes(std::min<uint64_t>(size, length - offset), '\0');
    std::ifstream file(path, std::ios::binary);
    file.seekg(offset).read(bytes.data(), bytes.size());
    // Fewer bytes may arrive than were measured, when the file shrinks in between.
    bytes.resize(file.gcount());
    return bytes;
}
