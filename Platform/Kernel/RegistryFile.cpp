/*
 * Keeps a registry file in memory as headings with their lines, and writes it back. Keys and
 * values are found by names in capitals, while the lines themselves are stored as they stand in
 * the file, so that what nobody changes is written back with its spelling. Characters that would
 * confuse the format are written as `%` and two hexadecimal digits. Escape and Unescape convert
 * between those lines and the plain text that callers see.
 */
#include "Platform/Kernel/RegistryFile.h"

#include "Platform/Kernel/Files/WriteAll.h"
#include "Platform/Kernel/TextCode.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr char kDigits[] = "0123456789ABCDEF";

int DigitValue(char digit)
{
    // Only capitals count as digits: `%3D` is a code, `%3d` is plain text.
    const char* const found = digit ? std::char_traits<char>::find(kDigits, 16, digit) : nullptr;
    return found ? static_cast<int>(found - kDigits) : -1;
}

// The character that "%" and two digits at `at` stand for, or -1.
int ReadCode(const std::string& text, size_t at)
{
    // Both digits must lie inside the text. `%41` gives 4 << 4 | 1 = 65, the letter A.
    if (text[at] != '%' || at + 2 >= text.size() || DigitValue(text[at + 1]) < 0 || DigitValue(text[at + 2]) < 0)
        return -1;
    return DigitValue(text[at + 1]) << 4 | DigitValue(text[at + 2]);
}

bool IsMisread(const std::string& text, size_t at)
{
    // `=` would end a name, `]` a heading, and `@` alone is the default value. A percent sign is
    // coded only where it would read as a code: `100%` stays, `%41` becomes `%2541`. The first
    // test also catches NUL, which strchr would find at the end of its list.
    return static_cast<unsigned char>(text[at]) < ' ' || std::strchr("=]@", text[at]) || ReadCode(text, at) >= 0;
}

std::string Escape(const std::string& text)
{
    std::string escaped;
    for (size_t i = 0; i < text.size(); ++i)
        if (IsMisread(text, i)) {
            escaped += '%';
            escaped += kDigits[static_cast<unsigned char>(text[i]) >> 4];
            escaped += kDigits[text[i] & 0xF];
        } else
            AppendUtf8(escaped, ToCodePoint(text[i]));
    return escaped;
}

std::string Unescape(const std::string& text)
{
    const std::string escaped = FromUtf8(text);
    std::string plain;
    for (size_t i = 0; i < escaped.size(); ++i) {
        const int code = ReadCode(escaped, i);
        plain += code < 0 ? escaped[i] : static_cast<char>(code);
        // Steps over the two digits of a code.
        i += code < 0 ? 0 : 2;
    }
    return plain;
}

} // namespace

bool RegistryFile::Read(const std::string& path)
{
    std::ifstream lines(path);
    // A file that does not exist yet counts as an empty registry, not as an error.
    if (!lines)
        return errno == ENOENT;
    Key* key = nullptr;
    for (std::string line; std::getline(lines, line);)
        key = ReadLine(line, key);
    return !lines.bad();
}

// The key that the lines after this one belong to.
RegistryFile::Key* RegistryFile::ReadLine(const std::string& line, Key* key)
{
    // Sorts a line into one of three kinds: a heading, a value of the current key, or anything
    // else. The last kind is kept as text for Write, but empty lines are dropped because Write
    // puts its own between keys.
    const size_t equals = line.find('=');
    if (line.starts_with('[') && line.ends_with(']')) {
        key = &keys[UpperCase(Unescape(line.substr(1, line.size() - 2)))];
        key->heading = line;
    } else if (key && equals != std::string::npos && equals > 0) {
        const std::string name = line.substr(0, equals);
        // The whole line is stored, name included. If a name comes twice, the later line wins.
        key->values[name == "@" ? "" : UpperCase(Unescape(name))] = line;
    } else if (!line.empty())
        (key ? key->otherLines : firstLines) += line + '\n';
    return key;
}

bool RegistryFile::Write(const std::string& path) const
{
    std::string text = firstLines;
    for (const auto& [keyName, key] : keys) {
        text += (text.empty() ? "" : "\n") + key.heading + '\n';
        for (const auto& [name, line] : key.values)
            text += line + '\n';
        text += key.otherLines;
    }

    // The text goes to a second file that then replaces the first by renaming, so a reader finds
    // either the old content or the new. fsync comes first so that the new content is on disk
    // before it takes the name.
    const std::string next = path + ".new";
    const int file = open(next.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0)
        return false;
    const bool isWritten = WriteAll(file, text) && fsync(file) == 0;
    // close stands first in the condition so that it runs even if writing failed.
    if (close(file) == 0 && isWritten && rename(next.c_str(), path.c_str()) == 0)
        return true;
    unlink(next.c_str());
    return false;
}

bool RegistryFile::HasKey(const std::string& key) const
{
    // A key also exists if only something below it does: `A\B` makes `A` exist. The backslash in
    // `below` keeps `AB` from counting as part of `A`.
    const std::string name = UpperCase(key), below = name + '\\';
    const auto first = keys.lower_bound(below);
    return keys.contains(name) || (first != keys.end() && first->first.starts_with(below));
}

void RegistryFile::AddKey(const std::string& key)
{
    // An existing heading keeps the spelling it was first given.
    Key& added = keys[UpperCase(key)];
    if (added.heading.empty())
        added.heading = '[' + Escape(key) + ']';
}

void RegistryFile::RemoveKey(const std::string& key)
{
    const std::string name = UpperCase(key), below = name + '\\';
    keys.erase(name);
    std::erase_if(keys, [&](const auto& entry) { return entry.first.starts_with(below); });
}

std::optional<std::string> RegistryFile::GetValue(const std::string& key, const std::string& name) const
{
    const auto found = keys.find(UpperCase(key));
    if (found == keys.end())
        return {};
    const auto value = found->second.values.find(UpperCase(name));
    if (value == found->second.values.end())
        return {};
    // The first `=` is the separator, since one inside the name is coded. A line `x=` gives an
    // empty text, unlike a missing value, which gives no result.
    return Unescape(value->second.substr(value->second.find('=') + 1));
}

void RegistryFile::SetValue(const std::string& key, const std::string& name, const std::string& value)
{
    // The key needs its heading first, or Write would put out the value without one. Name `a=b`
    // with value `c` is stored as `a%3Db=c`.
    AddKey(key);
    keys[UpperCase(key)].values[UpperCase(name)] = (name.empty() ? "@" : Escape(name)) + '=' + Escape(value);
}
