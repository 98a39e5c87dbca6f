/*
 * Turns drawing calls into the bytes of a list. A record starts with its ListCode, followed by
 * values of fixed size and then by the data that those values announce. Pointers become marks,
 * kListFollows or kListNull, and servers, patterns and fonts become indices from objects. All
 * bytes pass through Write, which gives up for good at the first failure, so a method may go on
 * writing without a check after each step. The order of the writes is the format that a player
 * reads back.
 */
#include "Graphics/Lists/PVXDisplayListPort.h"

#include <algorithm>

namespace {

ListIndex Follows(const void* data)
{
    return data ? kListFollows : kListNull;
}

// No head stands for the library's default of this moment.
template<class Head, class Full>
Head HeadOf(const Head* head, void (*make)(const Head*, Full*))
{
    // With null, make fills a full record and the return keeps its head. The list holds the values
    // themselves, so a later change of the default does not reach it.
    if (head)
        return *head;
    Full record;
    make(nullptr, &record);
    return record;
}

ListedImage Listed(const PVXImageRecord& image)
{
    const bool isKnown = DecodePairsOf(image.colorSpace) > 0;
    // Count and table must agree, so when one is missing both are dropped: 256 colours with a null
    // table are listed as colorCount 0 and kListNull.
    const uint8_t* const colors = isKnown && image.colorCount ? image.colorTable : nullptr;
    return {.bounds = image.bounds,
            .base = Follows(image.base),
            .rowBytes = image.rowBytes,
            .colorSpace = image.colorSpace,
            .bitsPerPixel = image.bitsPerPixel,
            .decode = Follows(isKnown ? image.decode : nullptr),
            .colorCount = colors ? image.colorCount : 0,
            .colorTable = Follows(colors)};
}

} // namespace

PVXPort* PVXNewDisplayListPort(const PVXMemRecord* memory, PVXStream* stream)
{
    return NewPort<PVXDisplayListPort>(memory, stream);
}

PVXDisplayListPort::PVXDisplayListPort(const PVXMemRecord& memory, PVXStream* stream, uint32_t type)
    : PVXPort(memory, type, nullptr),
      store(Memory()),
      stream(stream ? stream : store.Stream()),
      objects(Memory())
{
}

// A list that is played onto itself is not added to: the stream stands where it is being read.
void PVXDisplayListPort::Write(const void* bytes, size_t count)
{
    // The stream counts in int32_t, so a larger size is refused rather than cast. A stream that
    // takes only a part of the bytes ends the list too, and the broken record may stay at its end.
    if (!isCutShort && !isPlaying && count > 0)
        isCutShort = count > INT32_MAX || !stream->Write(bytes, int32_t(count));
    // Set again by each later call, even one without bytes, so clearing it through GetError does
    // not hide that the list is incomplete.
    if (isCutShort || isPlaying)
        error = true;
}

ListIndex PVXDisplayListPort::IndexOf(ListedKind kind, const void* object)
{
    ListIndex index = kListNull;
    // A failed Add raises no error here: the callers write the index next, and that Write sees
    // isCutShort.
    if (!isCutShort && !isPlaying)
        isCutShort = !objects.Add(kind, const_cast<void*>(object), index);
    return index;
}

PVXFixedMatrix PVXDisplayListPort::Words(const void* matrix)
{
    PVXFixedMatrix words;
    // Copied bit for bit, without conversion: 1.0 stays 0x3F800000 from a float matrix and
    // 0x00010000 from a fixed one.
    std::memcpy(&words, matrix, sizeof words);
    return words;
}

void PVXDisplayListPort::AddComment(uint32_t kind, const void* data, int32_t length)
{
    Record(Code::AddComment, kind, length);
    Write(data, size_t(std::max(length, 0)));
}

// ---- The path and its line

void PVXDisplayListPort::CurveTo(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3)
{
    Record(Code::CurveTo, *p1, *p2, *p3);
}

void PVXDisplayListPort::CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3)
{
    Record(Code::CurveToFloat, x1, y1, x2, y2, x3, y3);
}

void PVXDisplayListPort::HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3)
{
    RecordHinted(Code::HintedCurveTo, {p1, p2, p3});
}

void PVXDisplayListPort::RecordHinted(Code code, std::initializer_list<const PVXHintedPoint*> points)
{
    Record(code);
    for (const PVXHintedPoint* point : points) {
        // Hinted points differ in size, so each has its own size in front of it.
        Record(uint32_t(point->Size()));
        Write(point, point->Size());
    }
}

void PVXDisplayListPort::SetLineDash(Fixed phase, int32_t count, const Fixed* values)
{
    // Clamped before it is recorded, so that the listed count matches the data: 3 is followed by
    // 12 bytes, -1 becomes 0 and is followed by none.
    count = std::max(count, 0);
    Record(Code::SetLineDash, phase, count);
    Write(values, size_t(count) * sizeof(Fixed));
}

// ---- The paint

void PVXDisplayListPort::RecordColor(Code code, const PVXColor& color)
{
    if (!recordsColors)
        return;
    Record(code, Follows(color.name), color.tint, color.model, color.calibrated, color.component);
    if (code == Code::SetColorAlpha)
        Record(color.alpha);
    if (!color.name)
        return;
    // The closing zero is counted and written, so "Red" is listed as 4 and four bytes.
    const size_t size = std::strlen(color.name) + 1;
    Record(uint32_t(size));
    Write(color.name, size);
}

void PVXDisplayListPort::SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k)
{
    RecordPaint(Code::SetCalCMYKColor, c, m, y, k);
}

void PVXDisplayListPort::SetGrayCalibration(const PVXGrayCalibrationHead* calibration)
{
    Record(Code::SetGrayCalibration, HeadOf(calibration, MakeGrayCalibration));
}

void PVXDisplayListPort::SetRGBCalibration(const PVXRGBCalibrationHead* calibration)
{
    Record(Code::SetRGBCalibration, HeadOf(calibration, MakeRGBCalibration));
}

void PVXDisplayListPort::SetCMYKCalibration(const PVXCMYKCalibrationHead* calibration)
{
    Record(Code::SetCMYKCalibration, HeadOf(calibration, MakeCMYKCalibration));
}

void PVXDisplayListPort::SetLabCalibration(const PVXLabCalibrationHead* calibration)
{
    Record(Code::SetLabCalibration, HeadOf(calibration, MakeLabCalibration));
}

void PVXDisplayListPort::RecordReference(Code code, ListedKind kind, void* object)
{
    Record(code);
    // Asked between the two writes, because the chain links the ListedReference and not the code
    // before it.
    const int32_t position = stream->Tell();
    // Each reference holds the position of the one before it, the first holds -1. With references
    // at 100 and 260, the second holds 100 and newestReference becomes 260.
    Record(ListedReference{kind, IndexOf(kind, object), newestReference});
    // While playing nothing was written, so the position is no reference and must stay out of the
    // chain.
    if (!isPlaying)
        newestReference = position;
}

bool PVXDisplayListPort::SetPattern(PVXPort* pattern, const void* matrix, bool isFloat)
{
    if (pattern == this) { // it would keep itself alive
        SetError();
        return false;
    }
    RecordReference(Code::SetPattern, ListedKind::pattern, pattern);
    Record(Words(matrix), uint32_t(isFloat));
    return !isCutShort;
}

// ---- Images and text

// The client's last row may end with its last pixel.
void PVXDisplayListPort::WriteRows(const ListedImage& listed, const uint8_t* base, uint32_t rowBytes,
                                   int64_t bitsPerPixel)
{
    static constexpr uint8_t kZeros[64] = {};
    const size_t size = listed.SizeOfRows(rowBytes);
    if (!base || size == 0)
        return;
    // Counts the bytes of the last row behind its last pixel, which may not be read. 10 pixels of
    // 1 bit take (10 + 7) / 8 = 2 bytes, so with rowBytes 4 unused is 2. The clamp keeps it at 0
    // when the pixels need more than rowBytes.
    size_t unused = rowBytes - size_t(std::clamp<int64_t>((listed.bounds.Width() * bitsPerPixel + 7) / 8, 0, rowBytes));
    Write(base, size - unused);
    // Zeros fill the last row up to rowBytes, at most 64 at a time: 150 go as 64, 64 and 22.
    for (size_t part; unused > 0 && !isCutShort; unused -= part) {
        part = std::min(unused, sizeof kZeros);
        Write(kZeros, part);
    }
}

void PVXDisplayListPort::WriteSamples(const ListedImage& listed, const PVXImageRecord& image)
{
    // The sizes come from listed and not from the image, so the data fits the record already
    // written, even where Listed left something out.
    Write(image.decode, listed.DecodeSize());
    Write(image.colorTable, listed.ColorTableSize());
    WriteRows(listed, image.base, image.rowBytes, image.bitsPerPixel);
}

void PVXDisplayListPort::ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    const ListedImage listed = Listed(*image);
    // The decode pair counts only along with alpha samples. PVXImage leaves alphaBase null, so
    // neither is written for it.
    const Fixed* const alphaDecode = image->alphaBase ? image->alphaDecode : nullptr;
    const ListedAlpha alpha = {Follows(image->alphaBase), image->alphaRowBytes, image->alphaBits, Follows(alphaDecode)};
    Record(Code::ImageAlpha, listed, alpha, Words(matrix), flags);
    WriteSamples(listed, *image);
    WriteRows(listed, image->alphaBase, image->alphaRowBytes, image->alphaBits);
    if (alphaDecode)
        Record(alphaDecode[0], alphaDecode[1]);
}

void PVXDisplayListPort::ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    const ListedImage listed = Listed(*image);
    Record(Code::ClipAlphaImage, listed, Words(matrix), flags);
    WriteSamples(listed, *image);
}

void PVXDisplayListPort::RecordShow(const PVXShowRecord& record)
{
    // Null glyphs or extras force their count to 0, or Write would be told to copy from null.
    const uint32_t byteLength = record.glyphs ? record.byteLength : 0;
    const uint32_t extraCount = record.extras ? record.extraCount : 0;
    ListedShow listed = {.next = Follows(record.next),
                         .font = IndexOf(ListedKind::lent, record.font),
                         .encoding = IndexOf(ListedKind::lent, record.encoding),
                         .fontServer = IndexOf(ListedKind::lent, record.fontServer),
                         .glyphs = Follows(record.glyphs),
                         .byteLength = byteLength,
                         .fontMatrix = {},
                         .fontOffset = {record.fontOffset[0], record.fontOffset[1]},
                         .extras = extraCount ? kListFollows : kListNull,
                         .extraCount = extraCount,
                         .flags = record.flags,
                         .origin = record.origin};
    std::ranges::copy(record.fontMatrix, listed.fontMatrix);
    Record(listed);
    Write(record.glyphs, byteLength);
    Write(record.extras, extraCount * sizeof(Fixed));
}

void PVXDisplayListPort::Show(const PVXShowRecord* records, uint32_t flags)
{
    // Counted in a first walk because the count stands ahead of the entries. An empty chain adds
    // nothing to the list, not even the code.
    uint32_t count = 0;
    for (const PVXShowRecord* record = records; record; record = record->next)
        ++count;
    if (count > 0)
        Record(Code::Show, flags, count);
    for (const PVXShowRecord* record = records; record; record = record->next)
        RecordShow(*record);
}
