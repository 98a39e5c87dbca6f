#pragma once

#include "App/IO/Import/LMKeywords.h"

#include <string>

// Splits an artwork file into tokens: PostScript, whose comments count where they begin with a keyword.
class TextScanner : public Scanner {
public:
    explicit TextScanner(std::istream& stream) : Scanner(stream) {}

    int NextToken(); // a TokenKind or an LMToken
    // The last string with its escapes replaced, however long it is.
    const std::string& String() const { return string; }

    // Of the next token, whatever it is.
    int32_t ReadInt();
    float ReadFloat();

    // The rest of the line, without the blanks before it; false when the input had ended.
    bool ReadLine(std::string& line);
    // Takes the next byte that is no blank and no line end, and answers it or kEndOfInput.
    int SkipBlanks();

    uint32_t status = 0; // of ReadingStatus; it is the reader's to add to

private:
    int ReadWord();
    int ReadComment(); // 0 for one that says nothing
    int ReadString();
    void ReadEscape();

    std::string string;
};
