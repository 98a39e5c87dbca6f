/*
 * Shows text by way of the font servers. For filled text, HoldText has them make copies, which
 * HoldCopy gathers as long as the replay procedure and paint stay the same, and FlushText writes
 * them together. Strokes and clips are written at once, by the font server if it can and otherwise
 * as a path of outlines. Since held text is not in the output yet, whatever paints next must call
 * FlushText first.
 */
#include "Graphics/Patterns/PVXPatternPort.h"
#include "Graphics/Ports/TextOutlines.h"
#include "Graphics/PostScript/PVXPSPort.h"

// Text as PostScript. The font servers write the glyphs; where they cannot, the outlines become a path.

namespace {

constexpr uint32_t kStrokeAndClip = kPVXShowStroke | kPVXShowClip;

} // namespace

void PVXPSPort::FlushText()
{
    // The colour is there whenever a copy is, because HoldCopy sets it before it adds the first
    // one.
    if (!pending.copies.IsEmpty()) {
        Written().SetPaint(writer, *pending.color, pending.overPrint);
        pending.replay(pending.copies.Data(), pending.copies.Count(), writer.output, writer.device);
        pending.copies.Clear();
    }
}

// In the state's colour. A copy that finds no room is written at once.
void PVXPSPort::HoldCopy(PVXShowReplayProc replay, void* copy)
{
    const PSColor color = ColorOf(state->paint);
    const bool overPrint = state->overPrint;
    // Two black runs and a red one, for instance, make two batches: the red one sends off the
    // black ones first. Position and matrix may differ within a batch, as CopyShow has been given
    // them for each copy.
    if (pending.replay != replay || pending.color != color || pending.overPrint != overPrint) {
        FlushText();
        pending.replay = replay;
        pending.color.emplace(color);
        pending.overPrint = overPrint;
    }
    if (pending.copies.Reserve(1)) {
        pending.copies.Add(copy);
        return;
    }
    // The copies held so far go first, or this one would end up beneath them.
    FlushText();
    Written().SetPaint(writer, color, overPrint);
    replay(&copy, 1, writer.output, writer.device);
}

// The position is in device space, and moves to the end.
void PVXPSPort::HoldText(const PVXShowRecord* records, PVXPoint& position)
{
    const PVXMatrix& matrix = state->path.Matrix();
    for (const PVXShowRecord* record = records; record; record = record->next) {
        MoveToOrigin(*record, matrix, position);
        PVXShowReplayProc replay = nullptr;
        void* copy = nullptr;
        record->fontServer->CopyShow(record->fontServer, record, &matrix, &position, &replay, &copy);
        // Without a replay procedure there is nothing to hold, and the next record has its turn.
        if (replay)
            HoldCopy(replay, copy);
    }
}

// False when the font server leaves it to the port.
bool PVXPSPort::ShowDirectly(const PVXShowRecord& record, uint32_t flags)
{
    PVXPoint position;
    if (!StartOfTextInUserSpace(*state, record, position))
        return false;
    // The position is in user space here, hence the identity matrix; the real one goes to the font
    // server separately.
    MoveToOrigin(record, gIdentityMatrix, position);
    if (flags & kPVXShowClip)
        SaveOnce();
    if (flags & kPVXShowStroke)
        WritePaint(state->paint, state->overPrint);
    uint8_t handled = 0;
    record.fontServer->PSShow(record.fontServer, &record, this, &state->path.Matrix(), &position, writer.output,
                              writer.device, &handled);
    if (!handled)
        return false;
    // The server has only written the glyphs as a path, so the operator that uses it follows here.
    if (flags & kPVXShowStroke)
        StrokeWrittenPath(flags & kPVXShowClip ? kPVXStrokeAndClip : kPVXStrokePath);
    else
        WriteOperator(kPVXClipPath);
    state->NewPath();
    return true;
}

void PVXPSPort::StrokeOrClipText(const PVXShowRecord* records, uint32_t flags)
{
    FlushText();
    // Only a single record may go directly. Each would get a clip operator of its own, and two
    // clips in a row leave just what they have in common.
    if (!records->next && ShowDirectly(*records, flags))
        return;
    PVXPoint end;
    if (!State() || !TextToPath(*this, records, end))
        return;
    // Stroke and clip together need the one operator that does both, since a plain stroke would
    // use up the path before the clip.
    if (flags != kStrokeAndClip)
        PaintTextPath(*this, flags);
    else if (State())
        StrokeWith(kPVXStrokeAndClip);
}

void PVXPSPort::Show(const PVXShowRecord* records, uint32_t flags)
{
    if (!State() || !records)
        return;
    PVXPoint position;
    if (!StartOfTextOnDevice(*state, *records, position)) {
        SetError();
        return;
    }
    if (state->StrokesAreOutlines() || PVXPatternPort::Of(*state)) {
        if (flags & (kPVXShowFill | kStrokeAndClip))
            ShowAsOutlines(*this, records, flags);
        return;
    }
    if (flags & kPVXShowFill)
        HoldText(records, position);
    // The fill is held before this, so strokes come to lie on top of it. Other flags are masked
    // off because StrokeOrClipText compares for the exact pair.
    if (flags & kStrokeAndClip)
        StrokeOrClipText(records, flags & kStrokeAndClip);
    else if (flags == kFillAndKeepEnd)
        state->DeviceMoveTo(position);
}
