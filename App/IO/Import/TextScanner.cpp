/*
 * Turns the bytes of an artwork file into tokens, one for each call of NextToken. White space, '#'
 * passages and comments that say nothing are passed over in its loop, while a comment that begins
 * with a keyword yields that keyword and leaves the rest of its line for the next calls. Strings
 * are unescaped into a member that keeps its content until the next string is read.
 */
#include "App/IO/Import/TextScanner.h"

#include "App/IO/Import/ReadingStatus.h"

int TextScanner::NextToken()
{
    for (;;) {
        const int byte = SkipWhiteSpace();
        switch (byte) {
        case kEndOfInput:
            return kTokenEnd;
        case '#':
            // Stops before a '%', so a keyword comment further along the same line is still found.
            input.SkipWhile([](int next) { return next != '%' && !IsLineEnd(next); });
            continue;
        case '%':
            if (const int keyword = ReadComment())
                return keyword;
            continue;
        case '(':
            return ReadString();
        case ')':
            input.Get();
            return kLMCloseParenthesis;
        case '~': // data of a kind that is not read
            input.Get();
            status |= kReadSkippedPlacedFiles;
            return kLMTilde;
        }
        const int bracket = BracketKind(byte);
        if (!bracket)
            return ReadWord();
        input.Get();
        return bracket;
    }
}

int TextScanner::ReadWord()
{
    TakeWord(':');
    // A colon right behind the word becomes part of it before the lookup, so a keyword may end in
    // one.
    if (input.Peek() == ':')
        AppendToToken(static_cast<char>(input.Get()));
    return ClassifyWord(LMKeywords);
}

int TextScanner::ReadComment()
{
    input.Get();
    if (input.Peek() == '%')
        input.Get();
    const int first = input.Peek();
    if (first == '+' || first == '_') {
        input.Get();
        return kLMContinuation;
    }
    // A delimiter or the end of input counts as a plain name here. Names and numbers say nothing,
    // so their line is skipped and 0 sends NextToken on.
    const int word = first == kEndOfInput || IsOfClass(first, kDelimiter) ? kTokenName : ReadWord();
    if (word != kTokenName && !IsNumber(word))
        return word;
    SkipLine();
    return 0;
}

int TextScanner::ReadString()
{
    string.clear();
    // ReadEscape takes its bytes straight from the input, so an escaped parenthesis does not come
    // through here as one that opens or closes.
    TakeParentheses([this](int byte) {
        if (byte == '\\')
            ReadEscape();
        else
            string += static_cast<char>(byte);
    });
    SetToken(string);
    return kTokenString;
}

void TextScanner::ReadEscape()
{
    constexpr std::string_view kLetters = "bfnrt";
    constexpr std::string_view kMeanings = "\b\f\n\r\t";
    int value = input.Get();
    if (value == '\r' && input.Peek() == '\n')
        input.Get();
    // A backslash before a line end joins the two lines and adds nothing; CR LF counts as one line
    // end.
    if (IsLineEnd(value) || value == kEndOfInput)
        return;
    // Up to three octal digits make one byte: for \101 the value goes 1, 8, 65, which is 'A'. A
    // character that is neither a digit nor one of the letters stands for itself.
    if (IsOfClass(value, kOctalDigit)) {
        value -= '0';
        for (int digits = 1; digits < 3 && IsOfClass(input.Peek(), kOctalDigit); ++digits)
            value = 8 * value + input.Get() - '0';
    } else if (const std::size_t letter = kLetters.find(static_cast<char>(value)); letter != std::string_view::npos)
        value = kMeanings[letter];
    string += static_cast<char>(value);
}

int32_t TextScanner::ReadInt()
{
    NextToken();
    return TokenToInt();
}

float TextScanner::ReadFloat()
{
    NextToken();
    return TokenToFloat();
}

bool TextScanner::ReadLine(std::string& line)
{
    line.clear();
    input.SkipWhile([](int byte) { return byte == ' ' || byte == '\t'; });
    input.TakeWhile([](int byte) { return !IsLineEnd(byte); }, [&line](char byte) { line += byte; });
    // An empty line still answers true, as does a last line without a line end; false needs the
    // end of input with nothing read.
    return input.Get() != kEndOfInput || !line.empty();
}

int TextScanner::SkipBlanks()
{
    input.SkipWhile([](int byte) { return byte == ' ' || IsLineEnd(byte); });
    return input.Get();
}
