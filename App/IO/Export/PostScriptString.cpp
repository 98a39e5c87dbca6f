/*
 * Writes bytes so that a PostScript string gives them back unchanged.
 */
#include "App/IO/Export/PostScriptString.h"

#include "App/IO/Streams/TextOutput.h"

void WriteStringByte(TextOutput& output, uint8_t byte)
{
    if (byte == '\n' || byte == '\r' || byte == '\f')
        return WriteOctalByte(output, byte);
    if (byte == '(' || byte == ')' || byte == '\\')
        output << '\\';
    output << static_cast<char>(byte);
}

void WriteOctalByte(TextOutput& output, uint8_t byte)
{
    output << '\\';
    // Three digits always, so a digit that follows isn't read as part: 13 gives \015.
    for (const int shift : {6, 3, 0})
        output << static_cast<char>('0' + (byte >> shift & 7));
}
