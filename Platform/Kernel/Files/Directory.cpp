/*
 * Asks the standard library about folders with error codes instead of exceptions, so that a
 * failure comes out as an empty string or false.
 */
#include "Platform/Kernel/Files/Directory.h"

#include <filesystem>

std::string CurrentDirectory()
{
    std::error_code error;
    return std::filesystem::current_path(error).string();
}

bool SetCurrentDirectory(const std::string& path)
{
    std::error_code error;
    std::filesystem::current_path(path, error);
    return !error;
}

bool IsDirectory(const std::string& path)
{
    std::error_code error;
    return std::filesystem::is_directory(path, error);
}
