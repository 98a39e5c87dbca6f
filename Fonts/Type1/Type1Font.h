#pragma once

#include "Fonts/SBFont.h"

bool IsType1File(std::string_view start); // PFA or PFB, by how it begins

std::unique_ptr<SBFont> OpenType1Font(const std::string& path); // raises
