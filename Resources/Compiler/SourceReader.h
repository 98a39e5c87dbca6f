#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What is wrong in a source, as "file:line: error: ...".
struct SourceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct SourceNumber {
    uint32_t value = 0;
    bool isLong = false; // 32 bits where it is written as data

    bool IsShort() const // signed or not
    {
        const auto number = static_cast<int32_t>(value);
        return number >= INT16_MIN && number <= UINT16_MAX;
    }
};

// A resource source, word by word. "#include" brings in other files, "#define" names numbers and texts, and so do
// the enums and constants of a plain C++ header. Sources are UTF-8; their texts become Windows-1252. Everything that
// can't be taken as asked is a SourceError.
class SourceReader {
public:
    explicit SourceReader(const std::string& path);

    bool IsAtEnd() const { return Next().kind == Kind::End; }
    bool IsText() const { return Next().kind == Kind::Text; }
    bool IsWord() const { return Next().kind == Kind::Word; }
    [[noreturn]] void Fail(const std::string& message) const; // about the word taken last
    [[noreturn]] void FailAtNext(const std::string& message) const;
    std::string Place() const; // "file:line" of the word taken last

    // Keywords in any case. These only take what they name.
    bool TakeWord(std::string_view keyword);
    bool TakeSymbol(char symbol);
    bool TakeEnd(); // of a block

    void Begin(); // of a block: "BEGIN" or "{"
    void Comma();
    std::string Word(const char* what);
    std::string Text(); // texts that follow each other are one
    SourceNumber Number();
    uint16_t ShortNumber();               // of 16 bits, signed or not
    uint32_t Flags(uint32_t already = 0); // joined by "|"; "NOT" takes some away

    // The content of a file that the word taken last names, beside the source that names it.
    std::string ReadFile(const std::string& name);
    const std::vector<std::string>& Files() const { return files; } // all that were read

private:
    enum class Kind { Word, Number, Text, Symbol, End };
    struct Token {
        Kind kind = Kind::End;
        std::string text;
        SourceNumber number;
        size_t file = 0;
        int line = 0;
    };
    class Splitter;

    const Token& Next() const { return tokens[next]; }
    const Token& Take();
    SourceNumber Term();
    [[noreturn]] void FailAt(const Token& token, const std::string& message) const;

    std::vector<std::string> files;
    std::vector<Token> tokens; // the last one is the end
    size_t next = 0;
};
