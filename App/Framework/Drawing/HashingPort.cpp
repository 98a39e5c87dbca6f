#include "App/Framework/Drawing/HashingPort.h"

#include "App/Art/Paint/ColorValue.h"
#include "App/Art/Paint/Hasher.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Geometry/Matrix4.h"

HashingPort::HashingPort(Hasher& hasher) : hasher(hasher), stream{Take, this}
{
    port = PVXNewDisplayListPort(&graphicsMemory, &stream);
}

// What replaces the library's matrix is not put into its list.
void HashingPort::SetMatrix(const Matrix4& matrix)
{
    hasher.AddBytes(matrix.m, sizeof matrix.m);
}

// The library's list names a pattern without telling what it looks like.
void HashingPort::SetPattern(const ColorValue& color, PaintAttributeTable& table)
{
    SetColor(color);
    hasher.AddBytes(&color.pattern->tileBounds, sizeof(Rect2D));
    HashingPort cell(hasher);
    DrawCell(cell, *color.pattern, table);
}

void HashingPort::Take(PVXStream* stream, uint32_t operation, void* bytes, int32_t* length)
{
    if (operation == kPVXStreamWrite)
        static_cast<HashingPort*>(stream->data)->hasher.AddBytes(bytes, static_cast<size_t>(*length));
}
