#pragma once

#include <string>

// An empty folder, gone at the end with what is in it.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    void operator=(const TemporaryFolder&) = delete;

    std::string Real(const std::string& name) const { return path + '/' + name; }
    std::string Program(const std::string& name) const; // "C:\..."
    void Write(const std::string& name, const std::string& content) const;
    std::string Read(const std::string& name) const; // "(none)" when there is no such file

private:
    std::string path;
};
