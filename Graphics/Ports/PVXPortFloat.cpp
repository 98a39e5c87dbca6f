/*
 * Turns the calls that come with floats, hinted points or image sources into the fixed calls of
 * the same port. Each one converts its input into locals or temporary blocks from the port's
 * memory, makes one virtual call, and then lets the converted data go. A kind of port therefore
 * needs to override only the fixed call to get both forms, but must copy what it wants to keep.
 * Image matrices are the exception: they stay floats and are marked by a flag. Images borrowed
 * from a source are handed back once the call is done.
 */
#include "Graphics/Ports/PVXPort.h"

#include <algorithm>

// The calls that come with floats, hinted points or an image of somebody's: each becomes the plain call.

namespace {

// A fixed copy of a float image record; it must stay where it is, as its record points into it.
class FixedImage {
public:
    // Only the decode arrays are converted. The pixels and the colour table are still those of the
    // float image, which must outlive this object. Without alpha, the alpha fields keep the zeros
    // from the record's initializer.
    FixedImage(const PVXFloatImageRecord& image, bool withAlpha)
    {
        record.bounds = image.bounds;
        record.base = image.base;
        record.rowBytes = image.rowBytes;
        record.colorSpace = image.colorSpace;
        record.bitsPerPixel = image.bitsPerPixel;
        record.colorCount = image.colorCount;
        record.colorTable = image.colorTable;
        // There are two numbers to a pair, so a colour space with 3 pairs fills 6 entries. The
        // array has room for 5 pairs, which DecodePairsOf must not exceed.
        record.decode = Convert(image.decode, decode, 2 * DecodePairsOf(image.colorSpace));
        if (withAlpha) {
            record.alphaBase = image.alphaBase;
            record.alphaRowBytes = image.alphaRowBytes;
            record.alphaBits = image.alphaBits;
            record.alphaDecode = Convert(image.alphaDecode, alphaDecode, 2);
        }
    }
    FixedImage(const FixedImage&) = delete;
    FixedImage& operator=(const FixedImage&) = delete;

    PVXImageRecord record = {};

private:
    // Null stands for no decode array, so a missing one stays missing in the fixed record and does
    // not point to unset numbers.
    static const Fixed* Convert(const float* values, Fixed* out, int count)
    {
        if (!values || count == 0)
            return nullptr;
        std::transform(values, values + count, out, FixedFromDouble);
        return out;
    }

    Fixed decode[10];
    Fixed alphaDecode[2];
};

constexpr int kInlineDashes = 10;
constexpr uint32_t kInlineExtras = 4;

// The font, encoding and glyph pointers are shared with the float record, not copied. The extras
// go into the caller's buffer, which must have room for extraCount values and live as long as the
// record.
void ConvertShowRecord(const PVXFloatShowRecord& from, PVXShowRecord& to, Fixed* extras, uint32_t extraCount)
{
    // Clears next, so that a record from raw memory ends its list, and leaves the extras null and
    // their count 0 when there is no buffer for them.
    to = {};
    to.font = from.font;
    to.encoding = from.encoding;
    to.fontServer = from.fontServer;
    to.glyphs = from.glyphs;
    to.byteLength = from.byteLength;
    std::transform(from.fontMatrix, from.fontMatrix + 4, to.fontMatrix, FixedFromDouble);
    if (extras && from.extras) {
        to.extraCount = extraCount;
        // transform returns the end of what it wrote: with 3 extras that is extras + 3, and taking
        // 3 off gives the start again.
        to.extras = std::transform(from.extras, from.extras + extraCount, extras, FixedFromDouble) - extraCount;
    }
    to.flags = from.flags;
    to.origin = {FixedFromDouble(from.originX), FixedFromDouble(from.originY)};
}

} // namespace

void PVXPort::HintedMoveTo(const PVXHintedPoint* point)
{
    PVXPoint resolved;
    ResolveHintedPoint(*point, resolved, nullptr);
    // MoveTo is virtual, so the resolved point takes the same way as a plain one. It is a local,
    // valid only during the call.
    MoveTo(&resolved);
}

void PVXPort::HintedLineTo(const PVXHintedPoint* point)
{
    PVXPoint resolved;
    ResolveHintedPoint(*point, resolved, nullptr);
    LineTo(&resolved);
}

void PVXPort::HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3)
{
    PVXPoint resolved[3];
    ResolveHintedPoint(*p1, resolved[0], nullptr);
    ResolveHintedPoint(*p2, resolved[1], nullptr);
    ResolveHintedPoint(*p3, resolved[2], nullptr);
    CurveTo(&resolved[0], &resolved[1], &resolved[2]);
}

void PVXPort::SetLineWidthFloat(float width)
{
    SetLineWidth(FixedFromDouble(width));
}

void PVXPort::SetLineDashFloat(float phase, int32_t count, const float* values)
{
    Fixed few[kInlineDashes] = {};
    Fixed* converted = few;
    // Up to 10 dashes fit in the local array; 11 need a block. If there is no memory for it, the
    // error is set and SetLineDash is not called, so the port keeps its former dash.
    if (count > kInlineDashes) {
        converted = static_cast<Fixed*>(PVXNewPtr(&memory, size_t(count) * sizeof(Fixed)));
        if (!converted) {
            SetError();
            return;
        }
    }
    for (int32_t i = 0; i < count; ++i)
        converted[i] = FixedFromDouble(values[i]);
    SetLineDash(FixedFromDouble(phase), count, converted);
    // Only a block from PVXNewPtr may be freed; for short patterns the pointer still refers to the
    // local array.
    if (converted != few)
        PVXDeletePtr(&memory, converted);
}

void PVXPort::SetMiterLimitFloat(float limit)
{
    SetMiterLimit(FixedFromDouble(limit));
}

void PVXPort::SetGrayFloat(float gray)
{
    // No range is enforced here or in the other colour calls; the values are converted as they
    // come.
    SetGray(FixedFromDouble(gray));
}

void PVXPort::SetRGBColorFloat(float r, float g, float b)
{
    SetRGBColor(FixedFromDouble(r), FixedFromDouble(g), FixedFromDouble(b));
}

void PVXPort::SetCMYKColorFloat(float c, float m, float y, float k)
{
    SetCMYKColor(FixedFromDouble(c), FixedFromDouble(m), FixedFromDouble(y), FixedFromDouble(k));
}

void PVXPort::SetCalGrayFloat(float gray)
{
    SetCalGray(FixedFromDouble(gray));
}

void PVXPort::SetCalRGBColorFloat(float r, float g, float b)
{
    SetCalRGBColor(FixedFromDouble(r), FixedFromDouble(g), FixedFromDouble(b));
}

void PVXPort::SetCalCMYKColorFloat(float c, float m, float y, float k)
{
    SetCalCMYKColor(FixedFromDouble(c), FixedFromDouble(m), FixedFromDouble(y), FixedFromDouble(k));
}

void PVXPort::SetLabColorFloat(float lightness, float a, float b)
{
    SetLabColor(FixedFromDouble(lightness), FixedFromDouble(a), FixedFromDouble(b));
}

void PVXPort::ImageFloat(const PVXFloatImageRecord* image, const PVXFloatMatrix* matrix, uint32_t flags)
{
    // Only images of kind 0 can be converted; others are skipped without setting the error.
    if (image->kind != 0)
        return;
    const FixedImage converted(*image, true);
    // The matrix is not converted. ImageAlpha takes it as an untyped pointer, and without the
    // added flag would read the floats as Fixed.
    ImageAlpha(&converted.record, matrix, flags | kPVXImageFloatMatrix);
}

void PVXPort::ImageFromServer(PVXImageSource* source, const PVXFloatMatrix* matrix, uint32_t flags)
{
    if (PVXFloatImageRecord* image = source->GetImage()) {
        ImageFloat(image, matrix, flags);
        // Must come after the drawing, because the converted record still points to the pixels of
        // this image.
        source->ReturnImage(image);
    }
}

void PVXPort::ClipAlphaImageFromServer(PVXImageSource* source, const PVXFloatMatrix* matrix, uint32_t flags)
{
    PVXFloatImageRecord* image = source->GetImage();
    if (!image)
        return;
    // The kind is tested around the drawing, not by an early return, so that an image of another
    // kind is also given back to the source.
    if (image->kind == 0) {
        // The image itself serves as the alpha here, so its separate alpha fields are left out.
        const FixedImage converted(*image, false);
        ClipAlphaImage(&converted.record, matrix, flags | kPVXImageFloatMatrix);
    }
    source->ReturnImage(image);
}

// Builds a fixed copy of the whole list, shows it with one call and frees it. The first record and
// its extras live on the stack, so a text of one piece needs no allocation.
void PVXPort::ShowFloat(const PVXFloatShowRecord* records, uint32_t flags)
{
    if (!records)
        return;
    PVXShowRecord first;
    Fixed firstExtras[kInlineExtras];
    ConvertShowRecord(*records, first, firstExtras, std::min(records->extraCount, kInlineExtras));

    // What memory does not suffice for is left out: the rest of the list, or the extras of a record.
    PVXShowRecord* last = &first;
    for (const PVXFloatShowRecord* from = records->next; from; from = from->next) {
        auto* record = static_cast<PVXShowRecord*>(PVXNewPtr(&memory, sizeof(PVXShowRecord)));
        if (!record)
            break;
        auto* extras = from->extraCount && from->extras
                           ? static_cast<Fixed*>(PVXNewPtr(&memory, size_t(from->extraCount) * sizeof(Fixed)))
                           : nullptr;
        // If the block for the extras could not be had, extras is null and the record is still
        // shown, only without them.
        ConvertShowRecord(*from, *record, extras, from->extraCount);
        last->next = record;
        last = record;
    }

    Show(&first, flags);

    // Starts after the first record, which is on the stack. The next pointer is read before its
    // record is freed.
    for (PVXShowRecord* record = first.next; record;) {
        PVXShowRecord* next = record->next;
        PVXDeletePtr(&memory, const_cast<Fixed*>(record->extras));
        PVXDeletePtr(&memory, record);
        record = next;
    }
}

void PVXPort::StartTransparencyGroupFloat(float x0, float y0, float x1, float y1)
{
    // The corners keep the order in which they were given; they are not sorted.
    const PVXRect bounds = {FixedFromDouble(x0), FixedFromDouble(y0), FixedFromDouble(x1), FixedFromDouble(y1)};
    StartTransparencyGroup(&bounds);
}
