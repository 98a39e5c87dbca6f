#pragma once

#include "App/IO/Scanning/Scanner.h"

#include <set>
#include <string>

// Artwork files draw with the words of their format alone. Other PostScript draws with its own, and with those that a
// file defines by them: what looks like a word of the format may then mean anything.
class ForeignWords {
public:
    void FollowHeader(std::string_view kind); // what follows "%!", up to its number
    // Each further token in turn. In a prolog words are defined, and none draws.
    void Follow(int token, std::string_view word, bool isInProlog);

    bool HaveDrawn() const { return haveDrawn; }
    // At its end: it is another program's, and what looks like art is none.
    bool ReplaceTheFormat(bool seemsToHaveArt) const;

private:
    bool Draws(std::string_view word) const;

    std::set<std::string, std::less<>> drawing; // as the file defines them
    std::string defined;                        // the last name that was to get a meaning
    int64_t depth = 0;                          // of braces
    bool haveDrawn = false;
    bool isOfFormat = false; // whose own procedures define its words, too
};
