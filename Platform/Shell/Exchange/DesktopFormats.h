#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// The program's formats as the desktop's other programs know them, on the clipboard and in drags.

inline constexpr char kPngType[] = "image/png", kBmpType[] = "image/bmp";

std::vector<std::string> TypesOfFormat(uint32_t format);
std::vector<uint16_t> FormatsOfTypes(const std::vector<std::string>& types); // the program's own first

// The handle is the caller's; null when `read` answers nothing for the types of the format.
void* HandleFromDesktop(uint32_t format, const std::function<std::string(const std::string& type)>& read);
// As one of the types of the format.
std::string HandleForDesktop(uint32_t format, void* handle, const std::string& type);

// Between a packed DIB and a picture in that format; there is no way to a metafile.
std::string DibOfHandle(uint32_t format, void* picture);
void* HandleOfDib(uint32_t format, const std::string& dib);
