/*
 * Declares the splitter, whose one public method appends tokens to the reader it was made with. It
 * holds only a reference, so the reader has to outlive it.
 */
#pragma once

#include "Resources/Compiler/SourceReader.h"

#include <map>

// Cuts a source file and those that it includes into words.
class SourceReader::Splitter {
public:
    explicit Splitter(SourceReader& reader) : reader(reader) {}

    void Split(const std::string& path);

private:
    void SplitLine(std::string_view line);
    void SplitDirective(std::string_view line);
    bool SplitDeclaration(std::string_view line);
    std::vector<Token> WordsOf(std::string_view text);
    void AddWord(const std::string& word);
    size_t AddNumber(std::string_view text);
    size_t AddText(std::string_view text);
    size_t AddCode(std::string_view text);
    char TakeEscape(std::string_view& text);
    void Add(Kind kind, std::string text, SourceNumber number = {});
    std::string_view WithoutComments(std::string_view line, std::string& kept);
    [[noreturn]] void Fail(const std::string& message) const;

    SourceReader& reader;
    // Shared by the whole tree of includes, so a definition also holds in the files that come
    // after it.
    std::map<std::string, std::vector<Token>> defined;
    // An index into the reader's files; with line, the place that new tokens and errors get.
    size_t file = 0;
    int line = 0;
    int depth = 0;
    bool isInComment = false;
    bool isInEnum = false;
};
