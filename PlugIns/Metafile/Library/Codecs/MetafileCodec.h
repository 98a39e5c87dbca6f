#pragma once

#include "PlugIns/Metafile/Library/CallerStream.h"
#include "PlugIns/Metafile/Library/Types/MetafileField.h"

#include <memory>

// What differs between the encodings: how a value, the frame of an object and a place in the file are spelled.
// Failures are thrown.

enum MetafileWidth { kMetafileUns8 = 1, kMetafileUns16 = 2, kMetafileUns32 = 4 }; // bytes

// An entry of a table of contents.
struct MetafileReference {
    uint32_t id = 0;
    MetafileLocation location;
    MetafileType type = {}; // of a custom type, its own code
};

// A decoder has read the tables of contents when it is made, and stands before the first object.
class MetafileDecoder {
public:
    virtual ~MetafileDecoder() = default;

    virtual uint32_t ReadUns(MetafileWidth width = kMetafileUns32) = 0; // or an Int32, as its bits
    virtual float ReadFloat32() = 0;
    virtual uint32_t ReadEnum(MetafileEnumTable table) = 0;
    virtual uint32_t ReadFlags(MetafileEnumTable table) = 0;
    virtual std::string ReadString() = 0;
    virtual std::string ReadRawData(uint64_t length) = 0;
    virtual std::string ReadRest() = 0; // of the object, as it stands there
    virtual MetafileType ReadType() = 0;
    virtual MetafileLocation ReadReference() = 0;

    // Answers the type as the file has it, with the label; of a name in text that means nothing, kUnknown and that
    // name.
    virtual MetafileObject ReadObjectStart() = 0;
    virtual bool IsAtObjectEnd() const = 0;
    virtual void ReadObjectEnd() = 0;

    MetafileSeeds seeds;
};

// An encoder gathers what it is given, until Flush finds that nothing of it can change any more.
class MetafileEncoder {
public:
    virtual ~MetafileEncoder() = default;

    virtual void WriteUns(uint32_t value, MetafileWidth width = kMetafileUns32) = 0;
    virtual void WriteInt32(int32_t value) = 0;
    virtual void WriteFloat32(float value) = 0;
    virtual void WriteEnum(MetafileEnumTable table, uint32_t value) = 0;
    virtual void WriteFlags(MetafileEnumTable table, uint32_t value) = 0;
    virtual void WriteString(std::string_view text) = 0;
    virtual void WriteRawData(std::string_view bytes) = 0;
    virtual void WriteVerbatim(std::string_view bytes) = 0;
    virtual void WriteType(MetafileType type) = 0;
    virtual void WriteReference(const MetafileLocation& location) = 0;

    virtual void WriteObjectStart(MetafileType type) = 0;
    virtual void WriteObjectEnd() = 0;
    virtual MetafileLocation WriteLabel(const MetafileLabel& label) = 0; // before the object; answers where that is
    virtual void Flush() = 0;

    // A place that names the table of contents; and before that table, whatever makes the last such place true.
    virtual void WriteTOCReference(const std::optional<MetafileLocation>& location) = 0;
    virtual void MetafileWriteTocPreamble() = 0;

    // --- The layout of text
    virtual void MetafileNewline() {}
    virtual void WriteComment(std::string_view) {}
    virtual void WriteNumberedComment(uint64_t) {}
};

std::unique_ptr<MetafileDecoder> NewBinaryDecoder(CallerStream& stream, MetafileEncoding encoding);
std::unique_ptr<MetafileDecoder> NewTextDecoder(CallerStream& stream);
std::unique_ptr<MetafileEncoder> NewBinaryEncoder(CallerStream& stream, MetafileEncoding encoding);
std::unique_ptr<MetafileEncoder> NewTextEncoder(CallerStream& stream);
