#pragma once

#include <string>

// Texts of controls and menus mark their access key with "&"; "&&" is one "&".
char AccessKeyOf(const std::string& text); // in capitals; 0 without one
std::string WithoutAccessMarks(const std::string& text);
