/*
 * Walks through a file and returns its objects one at a time. Containers are left open, so their
 * members come from later calls, and the end of one is reported as an object made up here. Tables
 * of contents and type declarations are read and passed over, though declared names are kept for
 * the objects of unknown type that follow. All other data go to the header reader, the field
 * reader or, without a table entry, into the object as bytes.
 */
#include "PlugIns/Metafile/Library/MetafileReader.h"

#include "PlugIns/Metafile/Library/Codecs/TextForm.h"
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "PlugIns/Metafile/Library/MetafileFields.h"

using enum MetafileType;

static bool IsForCaller(const MetafileObject& object)
{
    return object.type != kTableOfContents && object.type != kTypeDeclaration;
}

MetafileReader::MetafileReader(CallerStream& stream, MetafileEncoding encoding)
    : encoding(encoding),
      decoder(encoding == MetafileEncodingText ? NewTextDecoder(stream) : NewBinaryDecoder(stream, encoding))
{
}

MetafileObject MetafileReader::ReadNext()
{
    // Outside a container there is no end to look for, so the decoder is not asked. Inside one,
    // several hidden objects in a row may pass before something is returned or the end is found.
    while (openContainers == 0 || !decoder->IsAtObjectEnd()) {
        if (MetafileObject object = ReadObject(); IsForCaller(object))
            return object;
    }
    decoder->ReadObjectEnd();
    --openContainers;
    return MetafileObject(kEndContainer);
}

// Fails when the caller stops before all containers have been read to their ends.
void MetafileReader::Finish() const
{
    MetafileRequire(openContainers == 0, kMetafileClosedInsideObject);
}

// A container stays open.
MetafileObject MetafileReader::ReadObject()
{
    MetafileObject object = decoder->ReadObjectStart();
    if (object.type == kContainer) {
        MetafileRequire(++openContainers <= kMetafileDeepestNesting);
    } else {
        ReadData(object);
        // For a container this is left to ReadNext, after its last member.
        decoder->ReadObjectEnd();
    }
    return object;
}

void MetafileReader::ReadData(MetafileObject& object)
{
    switch (object.type) {
    case kHeader:
    case kReversedHeader:
        return MetafileReadHeader(*decoder, object);
    case kEndContainer:
        // Ends of containers are made by ReadNext, so one that stands in the file as an object is
        // an error.
        throw MetafileFailure{kMetafileMalformed};
    case kBeginGroup:
        return ReadBeginGroup(object);
    case kEndGroup:
        // Compared before it is lowered: with no group open, 0 > 0 fails.
        return MetafileRequire(openGroups-- > 0, kMetafileUnmatchedEndGroup);
    case kTableOfContents:
        // The result is dropped, but reading it moves the decoder on and checks the entries.
        MetafileReadToc(*decoder);
        return;
    case kTypeDeclaration:
        return ReadDeclaration();
    default:
        const MetafileTypeEntry* const entry = MetafileFindTypeByCode(object.type);
        // Without an entry the layout is unknown, so the data can only be kept whole.
        return entry ? MetafileReadFields(*decoder, *entry, object) : ReadUnknown(object);
    }
}

void MetafileReader::ReadBeginGroup(MetafileObject& object)
{
    // Checked before the nested read. ReadNested refuses an inner BeginGroup only after reading
    // it, so this limit is what bounds the recursion.
    MetafileRequire(++openGroups <= kMetafileDeepestNesting);
    object.nested.push_back(ReadNested());
    // The state is optional; a BeginGroup may hold the group alone.
    if (decoder->IsAtObjectEnd())
        return;
    object.nested.push_back(ReadNested());
    MetafileRequire(object.nested.back().type == kDisplayGroupState, kMetafileBadGroupState);
}

// What opens or closes something would leave the caller with ends whose starts it has never seen.
MetafileObject MetafileReader::ReadNested()
{
    MetafileObject object = ReadObject();
    MetafileRequire(IsForCaller(object) && object.type != kContainer && object.type != kBeginGroup &&
                    object.type != kEndGroup);
    return object;
}

void MetafileReader::ReadDeclaration()
{
    const auto code = static_cast<int32_t>(decoder->ReadUns());
    const std::string name = decoder->ReadString();
    MetafileRequire(name.size() <= kMetafileLongestWord, kMetafileBadTypeName);
    // Custom codes are negative, and emplace reports a code that was declared before. The test of
    // the sign comes first, so other codes are not stored.
    MetafileRequire(code < 0 && customTypes.emplace(code, name).second, kMetafileBadCustomType);
    // Moves the seed below every declared code: after -5 the next free one is -6.
    decoder->seeds.IncludeType(code);
}

void MetafileReader::ReadUnknown(MetafileObject& object)
{
    // Saved before the type is overwritten below, as the code is needed to find the name and to
    // write the object again.
    object.code = static_cast<int32_t>(object.type);
    if (const auto declared = customTypes.find(object.code); declared != customTypes.end() && object.type != kUnknown)
        object.name = declared->second;
    object.type = kUnknown;
    // The bytes are not interpreted, so they make sense only in this encoding; the writer's caller
    // is told when it differs.
    object.encoding = encoding;
    object.bytes = decoder->ReadRest();
}
