#pragma once

#include <string>
#include <string_view>
#include <vector>

// The text of a Type 1 font is a PostScript program of a fixed form, so it is searched, not run.

// The program of a PFA file, or of a PFB file without the heads of its segments. The file may be cut off.
std::string JoinSegments(std::string_view file);

// What follows "eexec", in the clear. Raises when there is nothing.
std::string DecryptPrivatePart(std::string_view program);
// A negative count of leading bytes says that it is not encrypted.
std::string DecryptCharstring(std::string_view cipher, int leadingBytes);

// Reads tokens; behind the end they are empty, and what is no number is 0.
class ProgramText {
public:
    explicit ProgramText(std::string_view text) : rest(text) {}

    bool SkipPast(std::string_view token); // false, and nothing is skipped, when it does not come
    std::string_view Token();              // brackets and braces count as blanks
    double Number();                       // also with a radix, as in 8#40
    std::vector<double> Numbers();         // in brackets or braces
    std::string String();                  // in parentheses
    std::string_view Binary();             // "3 RD abc"; raises when the text ends within it

private:
    std::string_view rest;
};

// Behind the key where it is defined; empty when the font has no such entry. Many fonts first look at the entries of a
// font of their name that the printer may have already.
ProgramText EntryOf(std::string_view program, std::string_view key);
