#pragma once

#include <string>

// The language the system speaks to its user, as a two- or three-letter code such as "en" or "ja".
std::string SystemLanguage();
