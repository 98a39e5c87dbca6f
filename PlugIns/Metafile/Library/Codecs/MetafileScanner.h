#pragma once

#include "PlugIns/Metafile/Library/Codecs/TextForm.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The tokens of a text. Each Scan also passes the blanks and comments behind what it takes; where there is no such
// token it answers nothing and stays. No locale has a say.
class MetafileScanner {
public:
    enum Base { kDecimal, kByPrefix }; // 0x makes a number hexadecimal, 0 octal

    explicit MetafileScanner(std::string_view text) : rest(text) {}

    bool IsAtEnd() const { return rest.empty() || IsAt(kMetafileEndOfText); }
    bool IsAt(char mark) const { return rest.starts_with(mark); }
    std::string_view Rest() const { return rest; }

    bool Scan(char mark);
    std::optional<uint32_t> ScanInteger(Base base); // the low bits of it, with or without a sign
    std::optional<float> ScanFloat();
    std::string ScanQuoted(); // throws where there is none

    // --- These pass nothing else

    bool Take(std::string_view prefix);
    std::string_view TakeWhile(auto belongs, std::size_t most = std::string_view::npos)
    {
        std::size_t length = 0;
        while (length < rest.size() && length < most && belongs(rest[length]))
            ++length;
        return TakeFirst(length);
    }
    std::string_view MetafileSkipObject(); // up to the parenthesis that closes it; throws where there is none
    void MetafileSkipBlanks();             // and comments

private:
    std::string_view TakeFirst(std::size_t length);
    char MetafileReadChar(); // throws at the end
    bool TakeSign();         // true for a minus
    bool TakeHexPrefix();
    void SkipLine();
    void MoveBehind(const char* tokenEnd);

    std::string_view rest;
};
