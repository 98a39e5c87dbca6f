/*
 * Reads and writes the fields of a table of contents and of the file header. Both work on a
 * decoder or encoder that is already inside the object, so its start and end are left to the
 * caller. A header carries the place of the first table, and each table carries the place of the
 * next one and the seeds for new reference ids and custom types.
 */
#include "PlugIns/Metafile/Library/MetafileContents.h"

#include "PlugIns/Metafile/Library/Types/MetafileTypeTable.h"

constexpr MetafileHeader kOurs;
constexpr uint32_t kEntriesWithTypes = 1, kEntrySize = 16;

MetafileToc MetafileReadToc(MetafileDecoder& decoder)
{
    // Braces evaluate from left to right, which keeps these reads in file order; a call with round
    // brackets would not promise that.
    MetafileToc toc = {decoder.ReadReference(), {decoder.ReadUns(), static_cast<int32_t>(decoder.ReadUns())}, {}};
    const bool hasTypes = decoder.ReadUns() >= kEntriesWithTypes;
    decoder.ReadUns(); // the size of an entry follows from that
    for (uint32_t left = decoder.ReadUns(); left > 0; --left) {
        const uint32_t id = decoder.ReadUns();
        // The seed is the next free id, so with a seed of 5 the entries may use 0 to 4.
        MetafileRequire(id < toc.seeds.reference, kMetafileBadReference);
        // The list grows by one entry per entry read instead of reserving the stated count, which
        // a damaged file could set to anything.
        toc.entries.push_back({id, decoder.ReadReference(), hasTypes ? decoder.ReadType() : MetafileType{}});
    }
    return toc;
}

void MetafileWriteToc(MetafileEncoder& encoder, const MetafileToc& toc)
{
    encoder.MetafileNewline();
    // Only the label is given; encoding and position keep their defaults, as no table follows.
    encoder.WriteReference({.label = "nextTOC"});
    encoder.WriteUns(toc.seeds.reference);
    encoder.WriteComment("reference Seed");
    // Signed, so that text shows -1 and not 4294967295.
    encoder.WriteInt32(toc.seeds.type);
    encoder.WriteComment("type Seed");
    encoder.WriteUns(kEntriesWithTypes);
    encoder.WriteUns(kEntrySize);
    encoder.WriteComment("tocEntry type/size");
    encoder.WriteUns(static_cast<uint32_t>(toc.entries.size()));
    encoder.WriteComment("nEntries");
    for (const auto& [id, location, type] : toc.entries) {
        encoder.WriteUns(id);
        encoder.WriteReference(location);
        encoder.WriteType(type);
        encoder.MetafileNewline();
    }
}

void MetafileReadHeader(MetafileDecoder& decoder, MetafileObject& header)
{
    const MetafileHeader numbers = {decoder.ReadUns(kMetafileUns16), decoder.ReadUns(kMetafileUns16),
                                    decoder.ReadFlags(MetafileHeaderFlags())};
    MetafileRequire(numbers.majorVersion != 0, kMetafileVersionZero);
    // Ours is 1.0, so 1.0 passes, while 1.1 and 2.0 are both refused.
    MetafileRequire(numbers.majorVersion == kOurs.majorVersion && numbers.minorVersion <= kOurs.minorVersion,
                    kMetafileVersionTooNew);
    header.Add(numbers);
    header.contents = decoder.ReadReference();
    header.seeds = decoder.seeds;
}

void MetafileWriteHeader(MetafileEncoder& encoder, const MetafileObject& header)
{
    // Both seeds are checked before the first write. Reference ids grow from 1 and must fit a
    // signed number; type codes fall from -1.
    MetafileRequire(header.seeds.reference <= INT32_MAX, kMetafileBadReference);
    MetafileRequire(header.seeds.type < 0, kMetafileBadCustomType);
    encoder.WriteUns(kOurs.majorVersion, kMetafileUns16);
    encoder.WriteUns(kOurs.minorVersion, kMetafileUns16);
    // The flags are the third number of the header, and an object with fewer than three fails
    // here.
    encoder.WriteFlags(MetafileHeaderFlags(), header.Get<MetafileHeader>().flags);
    encoder.WriteTOCReference(header.contents);
}
