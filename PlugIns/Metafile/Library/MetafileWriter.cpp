/*
 * Turns objects into calls on an encoder, one Write per object and then one Finish. Write first
 * declares new custom types, then puts out the label, the start, the data and the end; a container
 * gets its end only when a kEndContainer arrives. Along the way labels, custom types and headers
 * feed the table of contents, which Finish sends through Write like any other object.
 */
#include "PlugIns/Metafile/Library/MetafileWriter.h"

#include "PlugIns/Metafile/Library/MetafileFields.h"
#include "PlugIns/Metafile/Library/Types/LetterCase.h"

#include <utility>

using enum MetafileType;

static MetafileType TypeInFile(const MetafileObject& object)
{
    // The real code of a custom type, as kUnknown itself must not reach the file.
    return object.type == kUnknown ? static_cast<MetafileType>(object.code) : object.type;
}

MetafileWriter::MetafileWriter(CallerStream& stream, MetafileEncoding encoding)
    : encoding(encoding),
      encoder(encoding == MetafileEncodingText ? NewTextEncoder(stream) : NewBinaryEncoder(stream, encoding))
{
}

void MetafileWriter::Write(const MetafileObject& object)
{
    // A container's label is registered before its content is known. If a mesh follows, the entry
    // changes from kContainer to kMesh; if the container ends at once, it keeps kContainer.
    if (std::exchange(containerAwaitsType, false) && object.type != kEndContainer)
        toc.entries.back().type = TypeInFile(object);
    MetafileDeclareType(object);

    if (object.type == kEndContainer) {
        MetafileRequire(openContainers-- > 0, kMetafileUnmatchedEnd);
        EndObject();
    } else if (object.type != kTypeDeclaration) {
        WriteObject(object);
    }
    encoder->Flush();
}

bool MetafileWriter::IsForeign(const MetafileObject& object) const
{
    // Unknown bytes go out verbatim, so they only make sense in the encoding they came from. Write
    // does not check this; the caller has to ask first.
    return (object.type == kUnknown && object.encoding != encoding) ||
           std::ranges::any_of(object.nested, [&](const MetafileObject& nested) { return IsForeign(nested); });
}

void MetafileWriter::Finish()
{
    // Otherwise the table of contents would land inside the open container.
    MetafileRequire(openContainers == 0, kMetafileClosedInsideObject);
    if (toc.seeds == MetafileSeeds())
        return;
    encoder->MetafileWriteTocPreamble();
    Write(MetafileObject(kTableOfContents));
}

// Before the label, which would otherwise name the declaration.
void MetafileWriter::MetafileDeclareType(const MetafileObject& object)
{
    // Nested types are declared now, since no declaration is written once the group has begun.
    for (const MetafileObject& nested : object.nested)
        MetafileDeclareType(nested);
    if (object.type != kUnknown && object.type != kTypeDeclaration)
        return;
    MetafileRequire(object.code < 0 && object.code != static_cast<int32_t>(kUnknown), kMetafileBadCustomType);
    const auto [declared, isNew] = customTypes.emplace(object.code, object.name);
    // A code seen again as "foo" after "Foo" passes and is not declared twice; "Bar" fails.
    MetafileRequire(IsSameName(declared->second, object.name), kMetafileBadCustomType);
    if (!isNew)
        return;
    toc.seeds.IncludeType(object.code);
    encoder->WriteObjectStart(kTypeDeclaration);
    encoder->WriteInt32(object.code);
    encoder->WriteString(object.name.c_str());
    EndObject();
}

void MetafileWriter::MetafileRegisterLabel(const MetafileLabel& label, MetafileType type)
{
    const auto id = static_cast<uint32_t>(label.id);
    MetafileRequire(id != UINT32_MAX, kMetafileBadReference);
    MetafileRequire(labelIds.insert(id).second, kMetafileSameLabelId);
    // Label 7 gives 8; the largest id is refused above because this sum would wrap to 0.
    toc.seeds.Include({.reference = id + 1});
    toc.entries.push_back({id, encoder->WriteLabel(label), type});
    containerAwaitsType = type == kContainer;
}

// A container stays open.
void MetafileWriter::WriteObject(const MetafileObject& object)
{
    if (object.label)
        MetafileRegisterLabel(*object.label, TypeInFile(object));
    encoder->WriteObjectStart(TypeInFile(object));
    if (object.type == kContainer) {
        ++openContainers;
        encoder->MetafileNewline();
    } else {
        WriteData(object);
        EndObject();
    }
}

void MetafileWriter::WriteData(const MetafileObject& object)
{
    switch (object.type) {
    case kHeader:
    case kReversedHeader:
        toc.seeds.Include(object.seeds);
        return MetafileWriteHeader(*encoder, object);
    case kBeginGroup:
        return WriteBeginGroup(object);
    case kTableOfContents:
        return MetafileWriteToc(*encoder, toc);
    case kUnknown:
        encoder->MetafileNewline();
        return encoder->WriteVerbatim(object.bytes);
    default:
        const MetafileTypeEntry* const entry = MetafileFindTypeByCode(object.type);
        MetafileRequire(entry, kMetafileBadTypeName);
        return MetafileWriteFields(*encoder, *entry, object);
    }
}

void MetafileWriter::WriteBeginGroup(const MetafileObject& object)
{
    MetafileRequire(!object.nested.empty(), kMetafileNoGroupObject);
    encoder->MetafileNewline();
    for (const MetafileObject& nested : object.nested) {
        // WriteObject would leave a nested container open beyond the end of its group.
        MetafileRequire(nested.type != kContainer && nested.type != kEndContainer);
        WriteObject(nested);
    }
}

void MetafileWriter::EndObject()
{
    encoder->WriteObjectEnd();
    encoder->MetafileNewline();
}
