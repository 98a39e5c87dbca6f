#pragma once

#include <map>
#include <string>
#include <vector>

// From words such as "0 500 hsbw 10 hlineto endchar".
std::string AssembleCharstring(const std::string& text);

// The private part of a font in the clear, with the usual subroutines 0 to 3 for flex and these behind them.
std::string PrivatePartOf(const std::map<std::string, std::string>& glyphs, const std::string& hints = "",
                          const std::vector<std::string>& subroutines = {});
