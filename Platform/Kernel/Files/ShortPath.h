#pragma once

#include <string>

// A path for a record that has little room: the path itself or, while this exists, that of a link to it.
class ShortPath {
public:
    ShortPath(const std::string& path, std::size_t room); // the program's; the room counts the closing zero
    ShortPath(const ShortPath&) = delete;
    ShortPath& operator=(const ShortPath&) = delete;
    ~ShortPath();

    const std::string& Get() const { return path; } // empty when there is none that fits

private:
    std::string path;
    std::string link; // a real path; empty without one
};
