/*
 * Adds each typed character to the remembered beginning and searches the list, round its end and
 * without regard to case, for an item that has it.
 */
#include "Platform/User/Controls/TypedBeginning.h"

#include "Platform/Kernel/Clock.h"
#include "Platform/Kernel/TextCode.h"

constexpr uint32_t kLongestPause = 1000; // milliseconds

int32_t TypedBeginning::Find(char character, int32_t current, int32_t count, const TextOfItem& textOf)
{
    const uint32_t now = GetTickCount();
    // Unsigned subtraction stays right when the tick count wraps to 0.
    if (now - timeOfLast > kLongestPause)
        letters.clear();
    const bool goesOn = !letters.empty();
    // A space can continue a name but not start one. The cast keeps characters above 127 from
    // counting as negative.
    if (static_cast<uint8_t>(character) < (goesOn ? ' ' : ' ' + 1))
        return -1;
    timeOfLast = now;
    letters += UpperCase(character);

    const auto find = [&](const std::string& beginning, int32_t from) {
        for (int32_t i = 0; i < count; ++i) {
            const int32_t index = (from + i) % count;
            if (UpperCase(textOf(index).substr(0, beginning.size())) == beginning)
                return index;
        }
        return -1;
    };
    const int32_t found = find(letters, goesOn ? 0 : current + 1); // a whole name comes before longer ones
    // With no item in "BB", a second B steps to the next item in B after `current`.
    const bool isOneLetter = letters.find_first_not_of(letters[0]) == std::string::npos; // again and again
    return found < 0 && isOneLetter ? find(letters.substr(0, 1), current + 1) : found;
}
