/*
 * Decodes the binary encodings. The constructor reads the header, follows the chain of tables of
 * contents to learn which positions have ids, and returns to the start. From then on
 * ReadObjectStart loads a whole top-level object into data, or enters a member within it, and
 * values are taken from there up to the innermost limit. Each ReadObjectStart needs its
 * ReadObjectEnd, which leaves next where the following object begins. The sum of dataPosition and
 * next is the place in the file.
 */
#include "PlugIns/Metafile/Library/Codecs/BinaryForm.h"
#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"
#include "PlugIns/Metafile/Library/MetafileContents.h"

#include <bit>
#include <unordered_map>
#include <unordered_set>

namespace {

// Holds one object of the top level at a time; those within it only narrow the limit.
class BinaryDecoder final : public MetafileDecoder {
public:
    BinaryDecoder(CallerStream& stream, MetafileEncoding encoding);

    uint32_t ReadUns(MetafileWidth width = kMetafileUns32) override { return NumberOf(Take(width)); }
    float ReadFloat32() override { return std::bit_cast<float>(ReadUns()); }
    uint32_t ReadEnum(MetafileEnumTable) override { return ReadUns(); }
    uint32_t ReadFlags(MetafileEnumTable) override { return ReadUns(); }
    std::string ReadString() override;
    std::string ReadRawData(uint64_t length) override;
    std::string ReadRest() override { return std::string(Take(Rest().size())); }
    MetafileType ReadType() override { return static_cast<MetafileType>(ReadUns()); }
    MetafileLocation ReadReference() override;

    MetafileObject ReadObjectStart() override;
    bool IsAtObjectEnd() const override;
    void ReadObjectEnd() override;

private:
    void ReadTablesOfContents();
    MetafileToc ReadTocAt(uint64_t position);
    void MoveTo(uint64_t position);
    uint32_t MetafileFindReferenceAt(uint64_t position) const;
    MetafileType FetchObject();
    MetafileType EnterMember();

    std::string_view Rest() const { return std::string_view(data).substr(next, limits.back() - next); }
    std::string_view Take(uint64_t length);
    uint32_t NumberOf(std::string_view bytes) const;

    CallerStream& stream;
    const MetafileEncoding encoding;
    std::unordered_map<uint64_t, uint32_t> idAtPosition;

    std::string data;
    uint64_t dataPosition = 0; // in the file
    std::size_t next = 0;
    std::vector<std::size_t> limits; // the ends of the open objects, the innermost last
};

BinaryDecoder::BinaryDecoder(CallerStream& stream, MetafileEncoding encoding) : stream(stream), encoding(encoding)
{
    ReadTablesOfContents();
    MoveTo(0);
}

// --- Opening

void BinaryDecoder::ReadTablesOfContents()
{
    MetafileObject header = ReadObjectStart();
    MetafileRequire(header.type == MetafileType::kHeader);
    MetafileReadHeader(*this, header);
    ReadObjectEnd();

    std::unordered_set<uint64_t> seen;
    for (uint64_t position = header.contents->position; position != 0;) {
        // A position met twice would make the chain endless, so it is refused.
        MetafileRequire(seen.insert(position).second);
        const MetafileToc toc = ReadTocAt(position);
        // The first entry for a position stays, as emplace ignores later ones.
        for (const MetafileReference& entry : toc.entries)
            idAtPosition.emplace(entry.location.position, entry.id);
        seeds.Include(toc.seeds);
        position = toc.next.position;
    }
}

MetafileToc BinaryDecoder::ReadTocAt(uint64_t position)
{
    const int32_t error = MetafileAttempt([&] {
        MoveTo(position);
        MetafileRequire(FetchObject() == MetafileType::kTableOfContents);
    });
    // For a reader of objects the end of the file is a normal outcome, but not at a position that
    // the file itself names, so these two codes are replaced by the default one.
    MetafileRequire(error != kMetafileEndOfFile && error != kMetafileStreamFailed);
    MetafileCheck(error);
    MetafileToc toc = MetafileReadToc(*this);
    ReadObjectEnd();
    return toc;
}

void BinaryDecoder::MoveTo(uint64_t position)
{
    // No object may be open here, or the next ReadObjectStart would enter a member of the old
    // data.
    stream.Seek(position);
    dataPosition = position;
    next = 0;
}

// --- Values

std::string_view BinaryDecoder::Take(uint64_t length)
{
    // Compared with what is left, since a sum with next could wrap. The view points into data and
    // holds only until the next FetchObject.
    MetafileRequire(length <= limits.back() - next);
    next += length;
    return {&data[next - length], length};
}

uint32_t BinaryDecoder::NumberOf(std::string_view bytes) const
{
    const int width = static_cast<int>(bytes.size());
    uint32_t number = 0;
    // The bytes 00 00 00 08 give 8 in the swapped encoding and 0x08000000 otherwise.
    for (int index = 0; index < width; ++index)
        number |= uint32_t{static_cast<uint8_t>(bytes[index])} << ShiftOfByte(index, width, encoding);
    return number;
}

// A string is always the last field, so its padding is the object's.
std::string BinaryDecoder::ReadString()
{
    // Without a terminator find gives npos, which is more than is left, and Take throws.
    std::string text(Take(Rest().find('\0')));
    Take(1);
    return text;
}

std::string BinaryDecoder::ReadRawData(uint64_t length)
{
    std::string bytes(Take(length));
    Take(PaddingAfter(length));
    return bytes;
}

MetafileLocation BinaryDecoder::ReadReference()
{
    // The high word comes first whatever the order of bytes, and the braces make the calls run
    // from left to right.
    const MetafileUns64 position = {ReadUns(), ReadUns()};
    return {encoding, position.Value(), {}};
}

// --- Objects

// 0 where no table of contents names an object.
uint32_t BinaryDecoder::MetafileFindReferenceAt(uint64_t position) const
{
    const auto listed = idAtPosition.find(position);
    return listed == idAtPosition.end() ? 0 : listed->second;
}

MetafileObject BinaryDecoder::ReadObjectStart()
{
    // Looked up before the frame is read, since reading it moves the position.
    const uint32_t id = MetafileFindReferenceAt(dataPosition + next);
    MetafileObject object(limits.empty() ? FetchObject() : EnterMember());
    if (id != 0)
        object.label = {static_cast<int32_t>(id), {}};
    return object;
}

MetafileType BinaryDecoder::FetchObject()
{
    char type[kMetafileWord], size[kMetafileWord];
    const int32_t error = stream.TryRead(type);
    // Only a failure at the type counts as the end of the file. Once there is a type, a missing
    // size or missing data keeps the stream's own code.
    MetafileRequire(error != kMetafileStreamFailed, kMetafileEndOfFile);
    MetafileCheck(error);
    MetafileCheck(stream.TryRead(size));
    stream.Read(data, NumberOf({size, sizeof size}));

    // Here next still counts the data of the object before, so this passes over that and the new
    // frame.
    dataPosition += next + sizeof type + sizeof size;
    next = 0;
    limits.push_back(data.size());
    return static_cast<MetafileType>(NumberOf({type, sizeof type}));
}

MetafileType BinaryDecoder::EnterMember()
{
    const MetafileType type = ReadType();
    const uint32_t size = ReadUns();
    MetafileRequire(size <= Rest().size(), kMetafileOverrunsContainer);
    limits.push_back(next + size);
    return type;
}

bool BinaryDecoder::IsAtObjectEnd() const
{
    // The fields may end before the padding: a text of 6 characters and its terminator bring next
    // to 7, and one byte of padding leads to 8. Counting from the start of data also suits members
    // that begin at whole words.
    return next == limits.back() || next + PaddingAfter(next) == limits.back();
}

void BinaryDecoder::ReadObjectEnd()
{
    MetafileRequire(IsAtObjectEnd(), kMetafileDataLeft);
    next = limits.back();
    limits.pop_back();
}

} // namespace

std::unique_ptr<MetafileDecoder> NewBinaryDecoder(CallerStream& stream, MetafileEncoding encoding)
{
    return std::make_unique<BinaryDecoder>(stream, encoding);
}
