/*
 * Reads a recorded list from its stream and turns each record into a call on a target port.
 * PlayWith rewinds the stream, runs a ListPlayer over it and puts the position back; the player's
 * loop takes a code, and Play picks how its operands are read. Apart from listed objects, what the
 * target gets by pointer lies in the reader or in a local, and lasts no longer than the record. A
 * record that cannot be read whole stops the play, and the target, if there is one, is then told
 * of an error.
 */
#include "Graphics/Lists/ListReader.h"
#include "Graphics/Lists/PVXDisplayListPort.h"

#include <algorithm>

// The records of a display list become calls again.

namespace {

// What a record holds for a parameter, and how that is handed over.
template<class Parameter>
struct Operand {
    Parameter Argument() const { return value; }
    Parameter value;
};

// A value passed by pointer stands in the record itself. The target gets the address of the copy
// held here, which lasts only for the call.
template<class Value>
struct Operand<const Value*> {
    const Value* Argument() const { return &value; }
    Value value;
};

// Each step answers false when its record is not whole.
class ListPlayer {
public:
    ListPlayer(PVXStream& stream, const PVXMemRecord* memory, const ListedObjects& objects, PVXPort* target)
        : reader(stream, memory),
          objects(objects),
          target(target)
    {
    }

    bool PlayAll(PVXCommentProc proc)
    {
        commentProc = proc;
        // Running out of codes ends the loop as success. The record's room is given back only
        // after its call was made; when a record fails, the reader's destructor does it.
        for (ListCode code; reader.Read(code); reader.EndRecord())
            if (!Play(code))
                return false;
        return true;
    }
    bool PlayEnclosed()
    {
        isEnclosed = true;
        target->GSave();
        const bool done = PlayAll(nullptr);
        // saves counts what the list left open, and one more is due for the GSave above: with 2
        // open, the loop runs for 2, 1 and 0 and restores three times. It runs after a failure
        // too, so the target is not left in the list's state.
        for (; saves >= 0; --saves)
            target->GRestore();
        return done;
    }

private:
    bool Play(ListCode code);

    // For calls whose record is nothing but their arguments.
    template<class... Parameters>
    bool Call(void (PVXPort::*operation)(Parameters...))
    {
        // Operands are read in the order of the parameters, and the call is made only when all
        // were there. Being parameters of the lambda, they outlive the call that may point to
        // them.
        const auto call = [&](Operand<Parameters>... operands) {
            return reader.Read(operands.value...) && Tell(operation, operands.Argument()...);
        };
        return call(Operand<Parameters>()...);
    }
    template<class Operation, class... Arguments>
    bool Tell(Operation operation, Arguments... arguments)
    {
        // Without a target the operands have still been read, so the stream stands at the next
        // record and comments still reach their proc.
        if (target)
            (target->*operation)(arguments...);
        return true;
    }

    template<class Operation>
    bool Save(Operation operation)
    {
        const bool done = Call(operation);
        // Only a whole record counts. A transparency group is counted like a GSave, so a GRestore
        // pays for either.
        saves += done;
        return done;
    }
    bool Restore()
    {
        // An enclosed list cannot undo the GSave that PlayEnclosed made before it; a GRestore too
        // many is passed over. Played by PlayAll alone, a list may restore what the target saved
        // earlier.
        if (isEnclosed && saves == 0)
            return true;
        --saves;
        return Call(&PVXPort::GRestore);
    }

    bool Comment();
    bool ReadHinted(const PVXHintedPoint*& point);
    template<class... Points>
    bool Hinted(void (PVXPort::*operation)(Points...))
    {
        const auto call = [&](Points... points) { return (ReadHinted(points) && ...) && Tell(operation, points...); };
        return call(Points()...);
    }
    bool Concat();
    bool Dash();
    bool Color(bool withAlpha);
    template<class Object>
    bool ReadReference(ListedKind kind, Object*& object)
    {
        ListedReference reference;
        // Only the index matters here: the table knows the object's kind, and the caller says
        // which it needs.
        return reader.Read(reference) && objects.Find(kind, reference.object, object);
    }
    bool Pattern();
    bool Server(void (PVXPort::*operation)(PVXServer*));
    // Null stays null.
    template<class Item>
    bool ReadPart(ListIndex index, Item*& items, size_t size)
    {
        // A null index means that the record has no bytes for this part, so nothing is read and
        // the pointer keeps the caller's value.
        return index == kListNull || reader.ReadData(items, size);
    }
    bool ReadSamples(const ListedImage& listed, PVXImageRecord& image);
    bool Image();
    bool ClipImage();
    bool ReadShow(PVXShowRecord& record);
    bool Show();

    ListReader reader;
    const ListedObjects& objects;
    PVXPort* const target; // may be null
    PVXCommentProc commentProc = nullptr;
    bool isEnclosed = false;
    int32_t saves = 0; // not yet restored
};

// Each case must consume exactly what its record holds, since no length tells where the next one
// begins. Concat and Show are called through this because the enumerators of those names hide the
// methods. An unknown code stops the play.
bool ListPlayer::Play(ListCode code)
{
    using enum ListCode;
    // clang-format off
    switch (code) {
    case AddComment:             return Comment();
    case NewPath:                return Call(&PVXPort::NewPath);
    case MoveTo:                 return Call(&PVXPort::MoveTo);
    case RMoveTo:                return Call(&PVXPort::RMoveTo);
    case LineTo:                 return Call(&PVXPort::LineTo);
    case CurveTo:                return Call(&PVXPort::CurveTo);
    case CurveToV:               return Call(&PVXPort::CurveToV);
    case ClosePath:              return Call(&PVXPort::ClosePath);
    case MoveToFloat:            return Call(&PVXPort::MoveToFloat);
    case LineToFloat:            return Call(&PVXPort::LineToFloat);
    case CurveToFloat:           return Call(&PVXPort::CurveToFloat);
    case CurveToVFloat:          return Call(&PVXPort::CurveToVFloat);
    case HintedMoveTo:           return Hinted(&PVXPort::HintedMoveTo);
    case HintedLineTo:           return Hinted(&PVXPort::HintedLineTo);
    case HintedCurveTo:          return Hinted(&PVXPort::HintedCurveTo);
    case Clip:                   return Call(&PVXPort::Clip);
    case EOClip:                 return Call(&PVXPort::EOClip);
    case StrokePathClip:         return Call(&PVXPort::StrokePathClip);
    case GSave:                  return Save(&PVXPort::GSave);
    case GRestore:               return Restore();
    case Concat:                 return this->Concat();
    case Translate:              return Call(&PVXPort::Translate);
    case Scale:                  return Call(&PVXPort::Scale);
    case SetLineWidth:           return Call(&PVXPort::SetLineWidth);
    case SetLineDash:            return Dash();
    case SetLineCap:             return Call(&PVXPort::SetLineCap);
    case SetLineJoin:            return Call(&PVXPort::SetLineJoin);
    case SetMiterLimit:          return Call(&PVXPort::SetMiterLimit);
    case SetColor:               return Color(false);
    case SetColorAlpha:          return Color(true);
    case SetGray:                return Call(&PVXPort::SetGray);
    case SetRGBColor:            return Call(&PVXPort::SetRGBColor);
    case SetCMYKColor:           return Call(&PVXPort::SetCMYKColor);
    case SetCalGray:             return Call(&PVXPort::SetCalGray);
    case SetCalRGBColor:         return Call(&PVXPort::SetCalRGBColor);
    case SetCalCMYKColor:        return Call(&PVXPort::SetCalCMYKColor);
    case SetLabColor:            return Call(&PVXPort::SetLabColor);
    case SetGrayCalibration:     return Call(&PVXPort::SetGrayCalibration);
    case SetRGBCalibration:      return Call(&PVXPort::SetRGBCalibration);
    case SetCMYKCalibration:     return Call(&PVXPort::SetCMYKCalibration);
    case SetLabCalibration:      return Call(&PVXPort::SetLabCalibration);
    case SetOverPrint:           return Call(&PVXPort::SetOverPrint);
    case Fill:                   return Call(&PVXPort::Fill);
    case EOFill:                 return Call(&PVXPort::EOFill);
    case Stroke:                 return Call(&PVXPort::Stroke);
    case ImageAlpha:             return Image();
    case Show:                   return this->Show();
    case SetPattern:             return Pattern();
    case SetColorServer:         return Server(&PVXPort::SetColorServer);
    case SetOpacity:             return Call(&PVXPort::SetOpacity);
    case SetAlphaServer:         return Server(&PVXPort::SetAlphaServer);
    case ClipAlpha:              return Call(&PVXPort::ClipAlpha);
    case ClipAlphaServer:        return Server(&PVXPort::ClipAlphaServer);
    case PopClipAlphaServer:     return Call(&PVXPort::PopClipAlphaServer);
    case ClipAlphaImage:         return ClipImage();
    case StartTransparencyGroup: return Save(&PVXPort::StartTransparencyGroup);
    }
    // clang-format on
    return false;
}

bool ListPlayer::Comment()
{
    uint32_t kind;
    int32_t length;
    const void* data;
    // A negative length reads no bytes; without the max it would become a huge size_t.
    if (!reader.Read(kind, length) || !reader.ReadData(data, size_t(std::max(length, 0))))
        return false;
    if (commentProc)
        commentProc(target, kind, data, length);
    return true;
}

bool ListPlayer::ReadHinted(const PVXHintedPoint*& point)
{
    uint32_t size;
    // The size is compared with the struct first, so that the fixed part is there before Size()
    // looks at it. Then the record's size and the point's own must agree.
    return reader.Read(size) && size >= sizeof *point && reader.ReadData(point, size) && point->Size() == size;
}

bool ListPlayer::Concat()
{
    PVXMatrix matrix;
    return reader.Read(matrix.fixed, matrix.isFloat) && Tell(&PVXPort::Concat, &matrix.fixed, matrix.isFloat != 0);
}

bool ListPlayer::Dash()
{
    Fixed phase;
    int32_t count;
    const Fixed* values;
    // count is checked before it becomes a size; 3 values take 12 bytes.
    return reader.Read(phase, count) && count >= 0 && reader.ReadData(values, size_t(count) * sizeof(Fixed)) &&
           Tell(&PVXPort::SetLineDash, phase, count, values);
}

bool ListPlayer::Color(bool withAlpha)
{
    ListedColor listed;
    Fixed alpha = kFixedOne;
    if (!reader.Read(listed) || (withAlpha && !reader.Read(alpha)))
        return false;
    PVXColor color = {nullptr, listed.tint, listed.model, listed.calibrated, {}, alpha};
    std::ranges::copy(listed.component, color.component);
    uint32_t size;
    // listed.name only tells whether a name follows. The size includes the closing zero, so "Red"
    // comes as 4 bytes and byte 3 must be 0. A size of 0 is refused first, for size - 1 would
    // wrap.
    if (listed.name && !(reader.Read(size) && size > 0 && reader.ReadData(color.name, size) && !color.name[size - 1]))
        return false;
    return Tell(withAlpha ? &PVXPort::SetColorAlpha : &PVXPort::SetColor, &color);
}

bool ListPlayer::Pattern()
{
    PVXPort* pattern;
    PVXMatrix matrix;
    return ReadReference(ListedKind::pattern, pattern) && reader.Read(matrix.fixed, matrix.isFloat) &&
           Tell(&PVXPort::SetPattern, pattern, &matrix.fixed, matrix.isFloat != 0);
}

bool ListPlayer::Server(void (PVXPort::*operation)(PVXServer*))
{
    PVXServer* server;
    // Index 0 is a whole record too, and hands the target a null server.
    return ReadReference(ListedKind::server, server) && Tell(operation, server);
}

bool ListPlayer::ReadSamples(const ListedImage& listed, PVXImageRecord& image)
{
    image.bounds = listed.bounds;
    image.rowBytes = listed.rowBytes;
    image.colorSpace = listed.colorSpace;
    image.bitsPerPixel = listed.bitsPerPixel;
    const size_t decodeSize = listed.DecodeSize(), tableSize = listed.ColorTableSize();
    // Without a table the count becomes 0 whatever the record says, so that count and table agree.
    image.colorCount = tableSize ? listed.colorCount : 0;
    // The order is that of the bytes in the record. A decode array or table of size 0 is not read
    // and stays null from the caller's empty image.
    return (!decodeSize || reader.ReadData(image.decode, decodeSize)) &&
           (!tableSize || reader.ReadData(image.colorTable, tableSize)) &&
           ReadPart(listed.base, image.base, listed.SizeOfRows(listed.rowBytes));
}

bool ListPlayer::Image()
{
    ListedImage listed;
    ListedAlpha alpha;
    PVXMatrix matrix;
    uint32_t flags;
    PVXImageRecord image = {};
    if (!reader.Read(listed, alpha, matrix.fixed, flags) || !ReadSamples(listed, image))
        return false;
    image.alphaRowBytes = alpha.rowBytes;
    image.alphaBits = alpha.bits;
    // The alpha's rows share the height of the image's bounds but have their own row size: 10 rows
    // of 4 bytes make 40.
    return ReadPart(alpha.base, image.alphaBase, listed.SizeOfRows(alpha.rowBytes)) &&
           ReadPart(alpha.decode, image.alphaDecode, 2 * sizeof(Fixed)) &&
           Tell(&PVXPort::ImageAlpha, &image, &matrix.fixed, flags);
}

bool ListPlayer::ClipImage()
{
    ListedImage listed;
    PVXMatrix matrix;
    uint32_t flags;
    PVXImageRecord image = {};
    return reader.Read(listed, matrix.fixed, flags) && ReadSamples(listed, image) &&
           Tell(&PVXPort::ClipAlphaImage, &image, &matrix.fixed, flags);
}

bool ListPlayer::ReadShow(PVXShowRecord& record)
{
    ListedShow listed;
    if (!reader.Read(listed))
        return false;
    // Make gives raw room, so the fields are cleared first; extras then stays null when there are
    // none.
    record = {};
    record.byteLength = listed.byteLength;
    std::ranges::copy(listed.fontMatrix, record.fontMatrix);
    std::ranges::copy(listed.fontOffset, record.fontOffset);
    record.extraCount = listed.extraCount;
    record.flags = listed.flags;
    record.origin = listed.origin;
    return objects.Find(ListedKind::lent, listed.font, record.font) &&
           objects.Find(ListedKind::lent, listed.encoding, record.encoding) &&
           objects.Find(ListedKind::lent, listed.fontServer, record.fontServer) &&
           reader.ReadData(record.glyphs, listed.byteLength) &&
           (!listed.extraCount || reader.ReadData(record.extras, listed.extraCount * sizeof(Fixed)));
}

bool ListPlayer::Show()
{
    uint32_t flags, count;
    PVXShowRecord* records;
    if (!reader.Read(flags, count) || count == 0 || !reader.Make(records, count * sizeof *records))
        return false;
    for (uint32_t i = 0; i < count; ++i) {
        if (!ReadShow(records[i]))
            return false;
        // The records lie in one array, made before the first is read, so next can point to one
        // not yet filled. With a count of 3, records 0 and 1 point to their successors and record
        // 2 to null.
        records[i].next = i + 1 < count ? &records[i + 1] : nullptr;
    }
    return Tell(&PVXPort::Show, records, flags);
}

} // namespace

// Recording goes on where it was. A list is not played within itself: patterns that paint with each other would never
// end.
template<class Player>
bool PVXDisplayListPort::PlayWith(Player play)
{
    if (isPlaying)
        return false;
    isPlaying = true;
    // The reader takes more from the stream than it uses, so the position after a play is no
    // guide. The end is kept here and sought again, also when the play failed.
    const int32_t end = stream->Tell();
    stream->Seek(0);
    const bool done = play();
    stream->Seek(end);
    isPlaying = false;
    // A list that was cut short is played as far as it goes, but still answers false.
    return done && !isCutShort;
}

void PVXDisplayListPort::Play(PVXPort* target, PVXCommentProc commentProc)
{
    if (!PlayWith([&] { return ListPlayer(*stream, Memory(), objects, target).PlayAll(commentProc); }) && target)
        target->SetError();
}

void PVXDisplayListPort::PlayEnclosed(PVXPort& target)
{
    if (!PlayWith([&] { return ListPlayer(*stream, Memory(), objects, &target).PlayEnclosed(); }))
        target.SetError();
}

void PVXPlayDisplayList(PVXPort* port, PVXPort* target, PVXCommentProc commentProc)
{
    if (port->GetPortType() == kPVXDisplayListPort || port->GetPortType() == kPVXPatternPort)
        static_cast<PVXDisplayListPort*>(port)->Play(target, commentProc);
}
