#pragma once

#include <map>
#include <optional>
#include <string>

// The text file that keeps the registry:
//
//     [Zentu.Vertiscape\shell\open\command]
//     @=C:\opt\vertiscape\vertiscape %1
//
// "@" is the default value. "%" and two digits stand for characters that would be misread. What is not changed is
// written back as it was read, also lines that mean nothing here.
//
// Keys are names joined by backslashes; they and the names of values match without regard to case.
class RegistryFile {
public:
    // True for a file that does not exist yet. False when it cannot be read: then it must not be written either.
    bool Read(const std::string& path);
    // All or nothing: whoever reads at any moment, and whatever fails, there is one whole file.
    bool Write(const std::string& path) const;

    bool HasKey(const std::string& key) const; // also for those above a key that is there
    void AddKey(const std::string& key);
    void RemoveKey(const std::string& key); // with everything below it

    // An empty name is the default value's.
    std::optional<std::string> GetValue(const std::string& key, const std::string& name) const;
    void SetValue(const std::string& key, const std::string& name, const std::string& value);

private:
    struct Key {
        std::string heading;                       // its line
        std::map<std::string, std::string> values; // their lines, by their names in capitals
        std::string otherLines;
    };

    Key* ReadLine(const std::string& line, Key* key);

    std::string firstLines;          // before any key
    std::map<std::string, Key> keys; // by their names in capitals
};
