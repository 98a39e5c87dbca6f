#pragma once

#include <cstdint>
#include <string_view>

// What stands before the PostScript in an EPS file with a preview.
constexpr std::string_view kDosEpsMagic = "\xC5\xD0\xD3\xC6";
constexpr uint32_t kDosEpsHeaderSize = 30;
