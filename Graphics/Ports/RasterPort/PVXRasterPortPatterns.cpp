#include "Graphics/Patterns/PVXPatternPort.h"
#include "Graphics/Patterns/PVXPatternTile.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <utility>

// Patterns as paint: from a tile where one can be made, else cell by cell.

// A state with a pattern has no colour server but that of its tile, and its copies share that.
bool PVXRasterPort::MakePatternTile()
{
    if (State()->colorServer)
        return true;
    PVXServer* const server = PVXPatternTile::NewServer(*State());
    if (!server)
        return false;
    SetColorServerKeepPattern(server);
    server->Release(server);
    return true;
}

void PVXRasterPort::PaintPatternCells(const PVXRunArray& runs)
{
    PVXRect16 area;
    if (!IntersectRects(runs.bounds, PaintLimit(), area))
        return;
    PVXPatternPort& pattern = *PVXPatternPort::Of(*State());
    const PVXMatrix matrix = PVXPatternPort::MatrixIn(*State());
    void* const textMask = std::exchange(maskRoom, nullptr); // it may be a soft clip now, and cells may have text
    GSave();
    if (State()) {
        ClipToRuns(&runs);
        pattern.PaintCells({area.x0 * kFixedOne, area.y0 * kFixedOne, area.x1 * kFixedOne, area.y1 * kFixedOne}, matrix,
                           *this);
    }
    GRestore();
    ReleaseRoom(maskRoom, 0);
    maskRoom = textMask;
}
