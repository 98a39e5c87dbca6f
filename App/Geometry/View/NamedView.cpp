/*
 * Copies a view's name in and out of its fixed buffer, keeping at most 31 bytes and a closing
 * zero.
 */
#include "App/Geometry/View/NamedView.h"

#include <cstring>

void NamedView::SetName(const char* text)
{
    const std::size_t length = strnlen(text, kNameSize - 1);
    std::memmove(name, text, length);
    name[length] = 0;
}

void NamedView::GetName(char (&text)[kNameSize]) const
{
    std::memcpy(text, name, kNameSize);
}
