/*
 * Interprets the field lists of the type table, once for reading and once for writing, so that a
 * type needs no code of its own. Reading appends each number to the object, and Writing takes them
 * back in the same order. Both note the numbers that are counts as they pass, and later fields
 * look there for the length of a repeat, the size of raw data or the width of an index. A count
 * must therefore stand before the fields that depend on it.
 */
#include "PlugIns/Metafile/Library/MetafileFields.h"

#include <bit>

namespace {

using enum MetafileField::Kind;

// Decided by the count and not by the highest index: 255 things take one byte, but 256 take two,
// although their highest index is 255. Reader and writer must agree on this, or every later field
// shifts.
MetafileWidth WidthOfIndexAmong(uint64_t count)
{
    return count <= UINT8_MAX ? kMetafileUns8 : count <= UINT16_MAX ? kMetafileUns16 : kMetafileUns32;
}

class Reading {
public:
    Reading(MetafileDecoder& decoder, MetafileObject& object) : decoder(decoder), object(object) {}

    void Read(const MetafileFields& fields)
    {
        for (const MetafileField& field : fields)
            Read(field);
    }

private:
    void Read(const MetafileField& field);
    void Keep(const MetafileField& field, uint32_t number);

    MetafileDecoder& decoder;
    MetafileObject& object;
    // Begins anew with each object.
    MetafileCounts counts;
};

void Reading::Keep(const MetafileField& field, uint32_t number)
{
    object.numbers.push_back(number);
    // A count inside a repeat overwrites that of the round before, so the parts behind it follow
    // the latest one.
    if (field.keptAs != MetafileCount::kNone)
        counts[field.keptAs] = number;
}

void Reading::Read(const MetafileField& field)
{
    switch (field.kind) {
    case kUns32:
    case kInt32:
        // Signed numbers are read the same way, because the object keeps plain 32-bit patterns.
        return Keep(field, decoder.ReadUns());
    case kFloats:
        // For this kind, least is the number of floats.
        for (uint32_t index = 0; index < field.least; ++index)
            Keep(field, std::bit_cast<uint32_t>(decoder.ReadFloat32()));
        return;
    case kIndex:
        return Keep(field, decoder.ReadUns(WidthOfIndexAmong(field.amount.Of(counts))));
    case kEnum:
        return Keep(field, decoder.ReadEnum(field.table));
    case kFlags:
        return Keep(field, decoder.ReadFlags(field.table));
    case kString:
        object.bytes = decoder.ReadString();
        return;
    case kRawData:
        object.bytes = decoder.ReadRawData(field.amount.Of(counts));
        return;
    case kRepeat:
        // A count of zero reads nothing. With a huge count the loop ends at the first read that
        // fails, as no memory is set aside beforehand.
        for (uint64_t left = field.amount.Of(counts); left > 0; --left)
            Read(field.parts);
        return;
    case kRule:
    case kRuleForReading:
        // Checked at its place in the list, so the counts it uses must already have been read.
        return MetafileRequire(field.amount.Of(counts) >= field.least, field.error);
    // Layout for text, with no data behind it.
    case kBreak:
    case kComment:
    case kNumberedComment:
        return;
    }
}

class Writing {
public:
    Writing(MetafileEncoder& encoder, const MetafileObject& object) : encoder(encoder), object(object) {}

    void Write(const MetafileFields& fields, uint64_t round = 0)
    {
        for (const MetafileField& field : fields)
            Write(field, round);
    }
    // False when numbers are left over, for instance when a count says 2 and the object holds
    // values for 3.
    bool HasWrittenAll() const { return next == object.numbers.size(); }

private:
    void Write(const MetafileField& field, uint64_t round);
    uint32_t Take(const MetafileField& field);

    MetafileEncoder& encoder;
    const MetafileObject& object;
    MetafileCounts counts;
    // The number to be written next.
    std::size_t next = 0;
};

uint32_t Writing::Take(const MetafileField& field)
{
    // Get throws kMetafileMalformed once the numbers run out, which catches an object shorter than
    // its counts say.
    const auto number = object.Get<uint32_t>(next++);
    if (field.keptAs != MetafileCount::kNone)
        counts[field.keptAs] = number;
    return number;
}

void Writing::Write(const MetafileField& field, uint64_t round)
{
    switch (field.kind) {
    case kUns32:
        return encoder.WriteUns(Take(field));
    case kInt32:
        return encoder.WriteInt32(static_cast<int32_t>(Take(field)));
    case kFloats:
        for (uint32_t index = 0; index < field.least; ++index)
            encoder.WriteFloat32(std::bit_cast<float>(Take(field)));
        return;
    case kIndex:
        return encoder.WriteUns(Take(field), WidthOfIndexAmong(field.amount.Of(counts)));
    case kEnum:
        return encoder.WriteEnum(field.table, Take(field));
    case kFlags:
        return encoder.WriteFlags(field.table, Take(field));
    case kString:
        // Passing a C string ends the text at its first zero byte.
        return encoder.WriteString(object.bytes.c_str());
    case kRawData:
        // The size of raw data follows from numbers already written, so other bytes would make the
        // file contradict itself.
        MetafileRequire(object.bytes.size() == field.amount.Of(counts));
        return encoder.WriteRawData(object.bytes);
    case kRepeat:
        for (uint64_t each = 0, rounds = field.amount.Of(counts); each < rounds; ++each)
            Write(field.parts, each);
        return;
    case kRule:
        return MetafileRequire(field.amount.Of(counts) >= field.least, field.error);
    // Such a rule is stricter with files than with the caller's objects.
    case kRuleForReading:
        return;
    case kBreak:
        return encoder.MetafileNewline();
    case kComment:
        return encoder.WriteComment(field.comment);
    case kNumberedComment:
        return encoder.WriteNumberedComment(round);
    }
}

} // namespace

void MetafileReadFields(MetafileDecoder& decoder, const MetafileTypeEntry& type, MetafileObject& object)
{
    // Where data may be absent, a failure before the third number is taken to mean that there are
    // none, and what was read is dropped. From the third on the data had begun, so the failure
    // stands.
    constexpr std::size_t kNumbersOfFirstField = 3; // of all types whose data may be absent
    try {
        Reading(decoder, object).Read(type.fields);
    } catch (const MetafileFailure&) {
        if (type.data == MetafileTypeEntry::kRequired || object.numbers.size() >= kNumbersOfFirstField)
            throw;
        object.numbers.clear();
    }
}

void MetafileWriteFields(MetafileEncoder& encoder, const MetafileTypeEntry& type, const MetafileObject& object)
{
    // The counterpart of the case above: no numbers, no fields, and so no complaint about missing
    // ones.
    if (type.data == MetafileTypeEntry::kMayBeAbsent && object.numbers.empty())
        return;
    Writing writing(encoder, object);
    writing.Write(type.fields);
    // Too few numbers have already failed in Take, so this finds the surplus.
    MetafileRequire(writing.HasWrittenAll());
}
