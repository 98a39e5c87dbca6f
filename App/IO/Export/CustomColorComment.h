#pragma once

#include "App/Art/Paint/ColorValue.h"
#include "App/IO/Export/PostScriptString.h"
#include "App/IO/Streams/TextOutput.h"

// The line of a file's header that declares a custom colour. The others continue the comment that the first begins.
inline void DeclareCustomColor(TextOutput text, const ColorValue& color, bool isFirst)
{
    text << (isFirst ? "%%CMYKCustomColor: " : "%%+ ");
    text << color.c << ' ' << color.m << ' ' << color.y << ' ' << color.k << " (";
    for (const char byte : std::string_view(color.NameOrEmpty()))
        WriteStringByte(text, byte);
    (text << ')').EndLine();
}
