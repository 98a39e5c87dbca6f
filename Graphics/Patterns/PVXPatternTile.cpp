/*
 * Draws one cell of a pattern into a block of pixels and serves device rows from it. NewServer
 * checks that a tile suits, draws it through a temporary raster port and lets LookAtAlpha settle
 * what the server announces. From then on PatternTileSampler answers for a row: Sample lays the
 * tile at the places that the grid gives, and Repeat fills the rest of a periodic row. Server,
 * tile and pixels share one block, which goes with the last reference.
 */
#include "Graphics/Patterns/PVXPatternTile.h"

#include "Graphics/Devices/PixelFill.h"
#include "Graphics/Patterns/PVXPatternPort.h"
#include "Graphics/Ports/PVXGState.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

constexpr int32_t kPixelBytes = 4;
// 2,097,152, enough for 1024 by 512 pixels.
constexpr double kLargestTile = 2 << 20; // bytes
constexpr double kMostCellsPerPixel = 256;
constexpr double kMostRowsPerPixel = 16;
constexpr uint32_t kColorBytes = 0xFFFFFF00; // of a pixel's word

int32_t NearestPixel(double place)
{
    // Halves go up on both sides of 0: 2.5 gives 3 and -2.5 gives -2. Cells shifted by whole
    // pixels are therefore rounded alike.
    return int32_t(std::floor(place + 0.5));
}

void MixOver(const uint8_t* source, uint8_t& alpha, uint8_t* color)
{
    Fixed part = FixedOfByte(source[0]);
    if (alpha != 255) {
        // Colours are not multiplied by alpha, so the source's part has to be taken relative to
        // the joint alpha: a half over a half gives 3/4, and the source counts for 2/3 of the
        // colour. A source alpha of 0, which could make the divisor 0, is left out by PutOver.
        const Fixed both = kFixedOne - PVXFixMul(kFixedOne - FixedOfByte(alpha), kFixedOne - part);
        // Brings the fixed-point 1 down to 255 and not 256: (65536 - 256) >> 8.
        alpha = uint8_t((both - (both >> 8)) >> 8);
        part = PVXFixDiv(part, both);
    }
    for (int i = 1; i < kPixelBytes; ++i)
        color[i] = uint8_t(color[i] + ((source[i] - color[i]) * part >> 16));
}

// Lays pixels of a tile over those that earlier cells have left.
void PutOver(const uint8_t* source, uint8_t* alpha, uint8_t* colors, int32_t count)
{
    for (; count > 0; --count, source += kPixelBytes, ++alpha, colors += kPixelBytes) {
        if (source[0] == 0)
            continue;
        // Nothing lies below, or nothing of it would show, so the pixel is copied without mixing.
        if (*alpha == 0 || source[0] == 255) {
            *alpha = source[0];
            StoreWord(colors, LoadWord<uint32_t>(source) & kColorBytes);
        } else {
            MixOver(source, *alpha, colors);
        }
    }
}

// Fills the bytes with their first ones.
void Repeat(uint8_t* bytes, size_t filled, size_t size)
{
    // The copied part doubles: 3 bytes of 10 grow to 6, then the last 4 follow. It must not begin
    // with 0, or the loop would not end.
    for (; filled < size; filled *= 2)
        std::memcpy(bytes + filled, bytes, std::min(filled, size - filled));
}

} // namespace

PVXServer* PVXPatternTile::NewServer(const PVXGState& state)
{
    // The state has to paint with a pattern port; the result of Of is not checked.
    CellGrid grid = PVXPatternPort::Of(state)->GridUnder(PVXPatternPort::MatrixIn(state));
    if (grid.IsEmpty())
        return nullptr;
    // After IsEmpty, because it divides by the length of the steps, and before the limits, which
    // are to judge the thinned grid.
    grid.ThinOut();
    const ExactBox& cell = grid.FirstCell();
    // Whole pixels around the cell: from 0.5 to 10.2 makes 11.
    const double width = std::ceil(cell.x1) - std::floor(cell.x0), height = std::ceil(cell.y1) - std::floor(cell.y0);
    const double size = width * height * kPixelBytes;
    // Judged in doubles, before the size is narrowed to int16_t.
    const bool suits = size <= kLargestTile && std::max(width, height) <= kDeviceLimit &&
                       grid.CellsPerPixel() <= kMostCellsPerPixel && grid.RowsPerPixel() <= kMostRowsPerPixel;
    void* const block = suits ? PVXNewPtr(state.memory, sizeof(PVXPatternTile) + size_t(size)) : nullptr;
    if (!block)
        return nullptr;
    auto* const tile = new (block) PVXPatternTile(*state.memory, grid, int16_t(width), int16_t(height));
    if (!tile->Draw(state)) {
        FreePatternTile(tile);
        return nullptr;
    }
    tile->LookAtAlpha();
    return &tile->server;
}

PVXPatternTile::PVXPatternTile(const PVXMemRecord& memory, const CellGrid& grid, int16_t width, int16_t height)
    : memory(memory),
      grid(grid),
      period(grid.Period()),
      cellsAdjoin(grid.CellsAdjoin())
{
    image.bounds = {0, 0, width, height};
    image.base = reinterpret_cast<uint8_t*>(this + 1);
    image.rowBytes = uint32_t(width * kPixelBytes);
    image.colorSpace = kPVXRGB | kPVXHasAlpha;
    image.bitsPerPixel = 8 * kPixelBytes;
    // Alpha 0 all over, so that what the cell leaves unpainted stays transparent.
    std::memset(image.base, 0, size_t(height) * image.rowBytes);

    server.GetRow = PatternTileSampler;
    server.AddRef = [](PVXServer* shared) { ++shared->refCount; };
    server.Release = Release;
    // Points back into the block, so a tile must stay where it was built.
    server.data = this;
    server.matrix = gIdentityMatrix;
    server.refCount = 1;
}

void PVXPatternTile::Release(PVXServer* server)
{
    if (--server->refCount <= 0)
        FreePatternTile(static_cast<PVXPatternTile*>(server->data));
}

void PVXPatternTile::FreePatternTile(PVXPatternTile* tile)
{
    // Copied out first, because the record lies in the block that is being freed.
    const PVXMemRecord memory = tile->memory;
    PVXDeletePtr(&memory, tile);
}

// The state's opacity is left to the device that paints from the tile.
bool PVXPatternTile::Draw(const PVXGState& state)
{
    PVXRasterDevice* const device = PVXNewRasterDev(&memory, &image, false);
    PVXPort* const port = device ? PVXNewRasterPort(&memory, 0, nullptr, device) : nullptr;
    bool done = false;
    if (port) {
        port->SetGrayCalibration(state.gray.Get());
        port->SetRGBCalibration(state.rgb.Get());
        port->SetCMYKCalibration(state.cmyk.Get());
        port->SetLabCalibration(state.lab.Get());
        if (PVXPatternPort::Of(state)->IsUncolored())
            port->SetColor(&state.paint);
        DrawCells(state, *port);
        // Read before the release, and the device is deleted only after the port that draws on it.
        done = !port->GetError();
        port->Release();
    }
    PVXDeleteRasterDev(device);
    return done;
}

// With the beginning of the next ones, for cells that do not fill their last pixels.
void PVXPatternTile::DrawCells(const PVXGState& state, PVXPort& port) const
{
    PVXPatternPort& pattern = *PVXPatternPort::Of(state);
    const PVXMatrix matrix = PVXPatternPort::MatrixIn(state);
    const ExactBox& cell = grid.FirstCell();
    // A cell of 7.5 by 10 is drawn twice side by side, at 0 and 7.5, and the second fills the
    // other half of the eighth pixel.
    const auto lastOf = [this](double size) { return cellsAdjoin && size != std::floor(size) ? 1 : 0; };
    for (int row = 0; row <= lastOf(cell.Height()); ++row)
        for (int column = 0; column <= lastOf(cell.Width()); ++column)
            pattern.PaintCell(matrix, column * cell.Width() - cell.x0, row * cell.Height() - cell.y0, port);
}

void PVXPatternTile::LookAtAlpha()
{
    uint8_t* const end = image.base + size_t(image.bounds.y1) * image.rowBytes;
    // Opaque pixels are not enough: where the cells leave gaps, the row still needs its alpha.
    bool isOpaque = grid.IsCoveredBy(image.bounds.x1, image.bounds.y1), isHard = true;
    for (const uint8_t* pixel = image.base; pixel < end; pixel += kPixelBytes) {
        isOpaque &= *pixel == 255;
        isHard &= *pixel == 255 || *pixel == 0;
    }
    if (isOpaque) {
        image.colorSpace = kPVXRGB;
        for (uint8_t* pixel = image.base; pixel < end; pixel += kPixelBytes)
            *pixel = 0; // the pad of a sample
    } else {
        server.flags = isHard ? kPVXServerHasAlpha | kPVXServerHardAlpha : kPVXServerHasAlpha;
    }
    server.model = image.colorSpace;
}

void PVXPatternTile::Sample(const Span& span) const
{
    const int32_t width = image.bounds.x1, height = image.bounds.y1, end = span.x + span.count;
    // How many pixels of the tile a cell has: up to the next one, if that adjoins.
    const auto pixelsOf = [this](double place, double cellSize, int32_t tileSize) {
        // Cuts the tile where its neighbour begins: with cells 7.5 wide, the one at 0 gets 8
        // pixels and the one at 7.5 gets 15 - 8 = 7.
        return cellsAdjoin ? std::min(NearestPixel(place + cellSize) - NearestPixel(place), tileSize) : tileSize;
    };
    // Stays 0 where no cell lands, and tells PutOver that a pixel is still free.
    if (span.alpha)
        std::memset(span.alpha, 0, size_t(span.count));
    // Wider than needed by the tile's size and by the rounding; cells that miss the row or the
    // span after all are dropped below.
    const ExactBox places = {double(span.x - width), double(span.y - height), double(end), span.y + 1.0};
    grid.ForPlacesIn(places, [&](const PVXExactPoint& place) {
        const int32_t left = NearestPixel(place.x), row = span.y - NearestPixel(place.y);
        const int32_t right = left + pixelsOf(place.x, grid.FirstCell().Width(), width);
        const int32_t from = std::max(left, span.x), count = std::min(right, end) - from;
        if (row < 0 || row >= pixelsOf(place.y, grid.FirstCell().Height(), height) || count <= 0)
            return;
        // Skips the tile's columns left of the span: a tile at 95 and a span from 100 begin with
        // column 5.
        const uint8_t* const source = image.base + size_t(row) * image.rowBytes + (from - left) * kPixelBytes;
        uint8_t* const colors = span.colors + (from - span.x) * kPixelBytes;
        if (span.alpha)
            PutOver(source, span.alpha + (from - span.x), colors, count);
        else
            std::memcpy(colors, source, size_t(count) * kPixelBytes);
    });
}

void PVXPatternTile::PatternTileSampler(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t* alphaRow,
                                        uint8_t** row, uint32_t*)
{
    const PVXPatternTile& tile = *static_cast<const PVXPatternTile*>(data);
    // One period is sampled and the rest copied: with a period of 8, a row of 100 pixels costs 8.
    // It may begin at whatever x, since each pixel equals the one a period before it.
    const int32_t sampled = tile.period > 0 ? std::min(tile.period, *count) : *count;
    // Also keeps a filled length of 0 from Repeat.
    if (sampled <= 0)
        return;
    tile.Sample({*x, y, sampled, alphaRow, *row});
    Repeat(*row, size_t(sampled) * kPixelBytes, size_t(*count) * kPixelBytes);
    if (alphaRow)
        Repeat(alphaRow, size_t(sampled), size_t(*count));
}
