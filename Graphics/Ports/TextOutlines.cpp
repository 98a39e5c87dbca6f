/*
 * Turns a list of show records into one path in user space, then fills, strokes or clips the port
 * with it. A starting point is found first, each record's origin moves it, and the font server
 * gets its address along with the record, so that one position runs through the whole list.
 * Without a starting point the port's path stays untouched.
 */
#include "Graphics/Ports/TextOutlines.h"

#include "Graphics/Ports/PVXGState.h"

bool StartOfTextOnDevice(const PVXGState& state, const PVXShowRecord& first, PVXPoint& position)
{
    if (!(first.flags & kPVXShowAbsolute))
        return state.path.CurrentPoint(position);
    MoveToOrigin(first, state.path.Matrix(), position);
    return true;
}

bool StartOfTextInUserSpace(const PVXGState& state, const PVXShowRecord& first, PVXPoint& position)
{
    if (first.flags & kPVXShowAbsolute) {
        position = first.origin;
        return true;
    }
    // The current point is held in device space, so without an inverse matrix there is no start in
    // user space.
    const PVXMatrix* const inverse = state.path.InverseMatrix();
    return inverse && state.path.CurrentPoint(position) && inverse->Map(position);
}

void MoveToOrigin(const PVXShowRecord& record, const PVXMatrix& matrix, PVXPoint& position)
{
    PVXPoint origin = record.origin;
    if (record.flags & kPVXShowAbsolute) {
        matrix.Map(origin);
        position = origin;
    } else if (record.flags & kPVXShowRelative) {
        // A relative origin is a distance, so the matrix's translation must stay out of it.
        matrix.MapVector(origin);
        position = {SaturateToFixed(int64_t(position.x) + origin.x), SaturateToFixed(int64_t(position.y) + origin.y)};
    }
}

bool TextToPath(PVXPort& port, const PVXShowRecord* records, PVXPoint& end)
{
    if (!StartOfTextInUserSpace(*port.CurrentGState(), *records, end))
        return false;
    port.NewPath();
    for (const PVXShowRecord* record = records; record; record = record->next) {
        // The first record passes here too: an absolute origin is merely set again, while a
        // relative one is added only now.
        MoveToOrigin(*record, gIdentityMatrix, end);
        const SBFontServer& server = *record->fontServer;
        void *iterator = nullptr, *glyphs = nullptr;
        server.NewShowOutlineIter(record, &end, &iterator, &glyphs);
        if (!glyphs)
            continue;
        if (iterator)
            server.ShowOutlineToPath(&port, iterator, 1);
        server.DeleteShowOutlineIter(record, iterator, glyphs);
    }
    return true;
}

// Each use of the path but the last gets a copy of it.
void PaintTextPath(PVXPort& port, uint32_t flags)
{
    const auto paint = [&](void (PVXPort::*operation)(), bool keepsPath) {
        if (keepsPath)
            port.GSave();
        (port.*operation)();
        if (keepsPath)
            port.GRestore();
    };
    if (flags & kPVXShowFill)
        paint(&PVXPort::Fill, flags & (kPVXShowStroke | kPVXShowClip));
    if (flags & kPVXShowStroke)
        paint(&PVXPort::Stroke, flags & kPVXShowClip);
    if (flags & kPVXShowClip) {
        port.Clip();
        port.NewPath();
    }
}

void ShowAsOutlines(PVXPort& port, const PVXShowRecord* records, uint32_t flags)
{
    PVXPoint end;
    if (!TextToPath(port, records, end))
        return;
    PaintTextPath(port, flags);
    // Painting has used up the path, so the current point is set anew. The flags must match
    // exactly: with a stroke or clip added, no point is left.
    if (flags == kFillAndKeepEnd)
        port.MoveTo(&end);
}
