/*
 * Hands out the records of a file one at a time, counting open containers on the way, with one
 * record of lookahead. A reader of details can thus stop at a record meant for its group, which
 * the next call returns again. There is one buffer, so each read overwrites the record before.
 */
#include "PlugIns/Metafile/Import/MetafileInput.h"

#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"
#include "PlugIns/Metafile/MetafileStream.h"

#include <utility>

using enum MetafileType;

static bool IsForGroup(MetafileType type)
{
    const MetafileTypeEntry* const entry = MetafileFindTypeByCode(type);
    // A type missing from the table has no entry and counts as a detail.
    return type == kMatrix || type == kBeginGroup || type == kEndGroup || (entry && entry->isGeometry);
}

MetafileInput::MetafileInput(ZVStream* stream) : file(MetafileStream::OpenForReading(stream))
{
}

const MetafileObject* MetafileInput::Next()
{
    // A held-back record was counted in depth when it was read, so it is returned without counting
    // it again.
    if (std::exchange(isHeldBack, false))
        return &current;
    const int32_t error = MetafileReadNext(file.get(), current);
    if (error == kMetafileEndOfFile)
        return nullptr;
    MetafileCheck(error);
    // Updated before returning: the end of a container already shows the depth outside it.
    depth += (current.type == kContainer) - (current.type == kEndContainer);
    return &current;
}

const MetafileObject* MetafileInput::NextDetail()
{
    const MetafileObject* const object = Next();
    isHeldBack = object && IsForGroup(object->type);
    return isHeldBack ? nullptr : object;
}

const MetafileObject* MetafileInput::NextDetailWithin(int containerDepth)
{
    // The depth is tested twice. Before reading, because an earlier reader may have consumed the
    // container's end; after reading, because this record may be that end. At a limit of 1, the
    // end that leads to 0 is consumed and gives null, and another call reads nothing.
    const MetafileObject* const object = depth >= containerDepth ? NextDetail() : nullptr;
    return depth >= containerDepth ? object : nullptr;
}
