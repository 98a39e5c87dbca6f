/*
 * Writes the binary encodings. Everything is gathered in pending, where WriteObjectEnd fills in
 * the size that WriteObjectStart left as 0, and Flush passes it to the stream once no object is
 * open. WriteTOCReference likewise leaves 0 for the position of a table of contents, and
 * MetafileWriteTocPreamble goes back in the stream to fill it in before that table is written.
 */
#include "PlugIns/Metafile/Library/Codecs/BinaryForm.h"
#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"

#include <bit>

namespace {

// Sizes are filled in in memory, so the stream is only moved for the table of contents.
class BinaryEncoder final : public MetafileEncoder {
public:
    BinaryEncoder(CallerStream& stream, MetafileEncoding encoding)
        : stream(stream),
          encoding(encoding),
          flushed(stream.Tell())
    {
    }

    void WriteUns(uint32_t value, MetafileWidth width = kMetafileUns32) override;
    void WriteInt32(int32_t value) override { WriteUns(static_cast<uint32_t>(value)); }
    void WriteFloat32(float value) override { WriteUns(std::bit_cast<uint32_t>(value)); }
    void WriteEnum(MetafileEnumTable, uint32_t value) override { WriteUns(value); }
    void WriteFlags(MetafileEnumTable, uint32_t value) override { WriteUns(value); }
    void WriteString(std::string_view text) override { WriteRawData(std::string(text) + '\0'); }
    // The padding follows from the length of these bytes alone: a text of 4 characters makes 5
    // bytes with its terminator and gets 3 more.
    void WriteRawData(std::string_view bytes) override { pending.append(bytes).append(PaddingAfter(bytes.size()), 0); }
    void WriteVerbatim(std::string_view bytes) override { pending += bytes; }
    void WriteType(MetafileType type) override { WriteUns(static_cast<uint32_t>(type)); }
    void WriteReference(const MetafileLocation& location) override { WritePosition(location.position); }

    void WriteObjectStart(MetafileType type) override;
    void WriteObjectEnd() override;
    // Nothing is written for a label. The answer is the present position, so this must be called
    // right before WriteObjectStart.
    MetafileLocation WriteLabel(const MetafileLabel&) override { return {encoding, Position(), {}}; }
    void Flush() override;

    void WriteTOCReference(const std::optional<MetafileLocation>& location) override;
    void MetafileWriteTocPreamble() override;

private:
    uint64_t Position() const { return flushed + pending.size(); }
    void Store(char* place, uint32_t value, int width) const;
    void WritePosition(uint64_t position);

    CallerStream& stream;
    const MetafileEncoding encoding;
    uint64_t flushed; // the position of `pending`
    std::string pending;
    std::vector<std::size_t> dataStarts; // of the open objects, in `pending`
    std::optional<uint64_t> tocField;
};

void BinaryEncoder::Store(char* place, uint32_t value, int width) const
{
    for (int index = 0; index < width; ++index)
        place[index] = static_cast<char>(value >> ShiftOfByte(index, width, encoding));
}

void BinaryEncoder::WriteUns(uint32_t value, MetafileWidth width)
{
    char bytes[kMetafileUns32];
    Store(bytes, value, width);
    pending.append(bytes, width);
}

void BinaryEncoder::WritePosition(uint64_t position)
{
    const auto [high, low] = MetafileUns64::Of(position);
    WriteUns(high);
    WriteUns(low);
}

void BinaryEncoder::WriteObjectStart(MetafileType type)
{
    WriteType(type);
    WriteUns(0);
    dataStarts.push_back(pending.size());
}

void BinaryEncoder::WriteObjectEnd()
{
    const std::size_t start = dataStarts.back();
    dataStarts.pop_back();
    // Comes before the size is measured, since that includes the padding: 6 bytes of data are
    // stored as 8.
    pending.append(PaddingAfter(pending.size() - start), 0);
    MetafileRequire(pending.size() - start <= UINT32_MAX, kMetafileNoMemory);
    Store(&pending[start - kMetafileWord], static_cast<uint32_t>(pending.size() - start), kMetafileUns32);
}

void BinaryEncoder::Flush()
{
    // An open object still has 0 for its size, and that place must stay in memory until it is
    // filled in.
    if (!dataStarts.empty())
        return;
    stream.Write(pending);
    flushed += pending.size();
    pending.clear();
}

void BinaryEncoder::WriteTOCReference(const std::optional<MetafileLocation>&)
{
    // Only the latest place is remembered, so an earlier one has to be filled in before this call.
    tocField = Position();
    WritePosition(0);
}

void BinaryEncoder::MetafileWriteTocPreamble()
{
    if (!tocField)
        return;
    // Needs an empty pending and no open object: then the table begins at flushed, and Flush
    // writes the position alone. With the field at 20 and the table at 500, 500 is written at 20
    // and the stream returns to 500.
    const uint64_t table = flushed;
    stream.Seek(flushed = *tocField);
    WritePosition(table);
    Flush();
    stream.Seek(flushed = table);
}

} // namespace

std::unique_ptr<MetafileEncoder> NewBinaryEncoder(CallerStream& stream, MetafileEncoding encoding)
{
    return std::make_unique<BinaryEncoder>(stream, encoding);
}
