#include "App/Framework/Drawing/HashingPort.h"

#include "App/Art/Paint/Hasher.h"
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

// The library's list names a pattern without telling what it looks like, so this is like no other drawing.
void HashingPort::SetPattern(const ColorValue& color, PaintAttributeTable&)
{
    static uint64_t patterns = 0;
    SetColor(color);
    hasher.Add(++patterns);
}

void HashingPort::Take(PVXStream* stream, uint32_t operation, void* bytes, int32_t* length)
{
    if (operation == kPVXStreamWrite)
        static_cast<HashingPort*>(stream->data)->hasher.AddBytes(bytes, static_cast<size_t>(*length));
}
