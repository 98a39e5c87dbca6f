#pragma once

#include <string>

// Empty when there is none.
std::string CurrentDirectory();
bool SetCurrentDirectory(const std::string& path);
bool IsDirectory(const std::string& path);
