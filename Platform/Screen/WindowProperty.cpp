/*
 * Reads a window's property as a list of words and leaves it in place; a missing property and one
 * of another format both give an empty list.
 */
#include "Platform/Screen/WindowProperty.h"

std::vector<unsigned long> WordsOf(Display* display, Window window, const char* property)
{
    return WordsOf(display, window, XInternAtom(display, property, False));
}

std::vector<unsigned long> WordsOf(Display* display, Window window, Atom property)
{
    // In units of 32 bits; a longer list is cut off here.
    constexpr long kMostWords = 1024;
    Atom type = 0;
    int bits = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, property, 0, kMostWords, False, AnyPropertyType, &type, &bits, &count, &rest,
                       &data);
    if (!data)
        return {};
    const auto* const first = reinterpret_cast<const unsigned long*>(data);
    // Xlib hands out 32-bit items as longs, which take eight bytes each on 64-bit Linux. With
    // other formats `count` means bytes or shorts, and reading longs would run past the end.
    std::vector<unsigned long> words(first, first + (bits == 32 ? count : 0));
    XFree(data);
    return words;
}
