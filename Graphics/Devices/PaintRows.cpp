/*
 * Paints an area row by row: mask servers, the colour server, the bits of a bitmap area and the
 * alpha of the paint work on one span of pixels, which is then blended or put into the device. For
 * each span the masks come first and may narrow it, so colours are fetched, converted and packed
 * only for what remains. The rows share one scratch block that the device keeps, so the order of
 * the steps decides which row is free. The device must be set up, and the colour server begun,
 * beforehand.
 */
#include "Graphics/Devices/PaintRows.h"

#include "Graphics/Color/ConvertRows.h"
#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"

#include <algorithm>
#include <cstring>

namespace {

// Spare bytes behind the alpha row and both sample rows. The coverage row has none: what runs over
// its end lands in the alpha row.
constexpr size_t kSpare = 32;

// a * b / 255, where a `b` of 255 changes nothing.
uint8_t MultiplyAlpha(uint32_t a, uint32_t b)
{
    // b * 257 / 65536 falls just short of b / 255, so without its own case 255 would take one off.
    // The operands are not interchangeable: a = 128, b = 255 gives 128, but a = 255, b = 128 gives
    // 127.
    return uint8_t(b == 255 ? a : a * (b * 257) >> 16);
}

struct Span {
    int32_t x, count;

    bool IsEmpty() const { return count <= 0; }
    bool operator==(const Span&) const = default;
};

// One paint. Every row starts without coverage; soft clips, masks and the alpha of the paint multiply into it.
class RowPainter {
public:
    // Keeps references to the plan, the area and the bounds, so all three must outlive the
    // painter.
    RowPainter(PVXRasterDevice* device, const PVXPaintPlan& plan, const PVXRunArray& area, const PVXRect16& bounds)
        : device(device),
          work(*device->work),
          plan(plan),
          area(area),
          bounds(bounds)
    {
    }

    bool Paint()
    {
        if (!MakeRows())
            return false;
        work.blend.constant[4] = plan.alpha;
        BeginServers();
        // Blended spans go to blendRowsProc and need no begin and end around them. Rows that were
        // begun are ended even when one of them failed.
        const bool putsRows = plan.colorServer && !plan.blends;
        if (putsRows && !device->beginRowsProc(device, &bounds))
            return false;
        // Only runs that form no rectangle are walked pair by pair. A bitmap is painted over the
        // full width of the bounds, and CoverBits takes out what it leaves free.
        const bool done = area.kind == kSpanRuns && !area.IsRectangle() ? PaintSpans() : PaintWholeRows();
        if (putsRows)
            device->endRowsProc(device);
        return done;
    }

private:
    // Room for two rows of coverage and two of samples, in the block that the device keeps.
    bool MakeRows()
    {
        // Widths go up to a multiple of 4. For 101 pixels the width is 104 and the size 1136:
        // coverage at 0, alpha at 104, samples at 240, device samples at 688, each of the last
        // three with its spare bytes.
        const size_t width = (size_t(bounds.Width()) + 3) & ~size_t(3);
        const size_t size = std::max<size_t>(10 * width + 3 * kSpare, 1024);
        // The block only grows. Its old rows are not needed any more, so it is freed before the
        // larger one is asked for; after a failure the size is 0, and the next paint tries again.
        if (work.scratchSize < size) {
            if (work.scratch)
                device->memory.free(work.scratch, device->memory.clientData);
            work.scratch = static_cast<uint8_t*>(device->memory.alloc(uint32_t(size), device->memory.clientData));
            work.scratchSize = work.scratch ? size : 0;
        }
        if (!work.scratch)
            return false;
        coverageRow = work.scratch;
        alphaRow = coverageRow + width;
        sampleRow = alphaRow + width + kSpare;
        deviceRow = sampleRow + 4 * width + kSpare;
        return true;
    }

    void BeginServers()
    {
        // Only SetUp is called for the colour server, because PaintThroughServers has called its
        // Begin. The masks get both calls in BeginMask.
        if (PVXServer* server = plan.colorServer) {
            if (server->SetUp)
                server->SetUp(server->data, device, &bounds, plan.calibration);
            // Converters may leave the pad of a sample as it is.
            std::memset(deviceRow, 0, size_t(bounds.Width()) * 4);
            packsGray = PacksGray(*server);
            if (!packsGray)
                convert = device->getColorConversionProc(device, server->model, plan.calibration);
        }
        if (plan.alphaServer)
            BeginMask(*plan.alphaServer);
        for (const PVXClipAlphaNode* node = plan.softClips; node; node = node->next)
            BeginMask(*node->server);
    }
    void BeginMask(PVXServer& server)
    {
        if (server.Begin)
            server.Begin(&server, plan.current);
        if (server.SetUp)
            server.SetUp(server.data, device, &bounds, nullptr);
    }
    // Whether grays go straight to the colour indices of the device.
    bool PacksGray(const PVXServer& server) const
    {
        // Such grays skip the conversion and are packed in PutStretch. Coverage rules this out,
        // since PutPixels steps through the samples of an RGB device by 4 bytes, and a gray has
        // one.
        return server.model == kPVXGray && !plan.blends && !NeedsCoverage() && work.bitsPerPixel <= 8 &&
               (work.image->colorSpace & kPVXModelMask) == kPVXRGB;
    }
    bool NeedsCoverage() const
    {
        // Known before the first row, so that device pixels are asked for only where no coverage
        // can split them. The paint's alpha is missing here because callers test plan.blends as
        // well.
        return plan.softClips || plan.alphaServer || area.kind != kSpanRuns ||
               (plan.colorServer && (plan.colorServer->flags & kPVXServerHasAlpha));
    }

    bool PaintWholeRows()
    {
        bool done = true;
        // A failed row does not stop the others. PaintSpan stands left of the && so that it runs
        // even after a failure.
        for (int32_t y = bounds.y0; y < bounds.y1; ++y, work.NextRow())
            done = PaintSpan(y, {bounds.x0, bounds.Width()}) && done;
        return done;
    }
    bool PaintSpans()
    {
        bool done = true;
        // A row of runs is a number of pairs followed by the pairs, each a start and an end that
        // is no longer inside.
        const int16_t* row = FindRunRow(area, bounds.y0);
        for (int32_t y = bounds.y0; y < bounds.y1; ++y, work.NextRow()) {
            const int16_t* pair = row + 1;
            // Steps on first, because the start of the next row is also the end of this row's
            // pairs.
            row = NextRunRow(row);
            for (; pair < row; pair += 2) {
                // The area may reach beyond the bounds: the pair 10, 20 within bounds from 15 to
                // 50 becomes the span at 15 with 5 pixels.
                const int32_t x0 = std::max(pair[0], bounds.x0), x1 = std::min(pair[1], bounds.x1);
                if (x0 < x1)
                    done = PaintSpan(y, {x0, x1 - x0}) && done;
            }
        }
        return done;
    }

    bool PaintSpan(int32_t y, Span span)
    {
        coverage = nullptr;
        // Each server may narrow the span, and the next one is asked only for the rest. A span
        // with nothing left is a success, not a failure.
        for (const PVXClipAlphaNode* node = plan.softClips; node; node = node->next)
            if (!TakeMask(*node->server, y, span))
                return true;
        if (plan.alphaServer && !TakeMask(*plan.alphaServer, y, span))
            return true;
        const uint8_t* colors = nullptr;
        bool areDevicePixels = false;
        if (plan.colorServer && !TakeColors(y, span, colors, areDevicePixels))
            return true;
        // Comes after the colours, when the span is final and the server's alpha has been taken
        // out of alphaRow.
        if (area.kind == kBitmapRuns)
            CoverBits(y, span);
        CoverAlpha(span);
        if (plan.blends)
            return device->blendRowsProc(device, y, span.x, span.count, colors, coverage);
        return PutPixels(y, span, colors, areDevicePixels);
    }

    // ---- Coverage

    void Skip(Span& span, int32_t x)
    {
        // Keeps coverage[0] at the first pixel of the span: when a span at 10 now starts at 14,
        // the pointer moves on by 4.
        if (coverage)
            coverage += x - span.x;
        span.x = x;
    }
    void Multiply(const uint8_t* row, int32_t count)
    {
        // The first mask is copied, not pointed to, because the row may belong to the server and
        // later steps write into the coverage.
        if (!coverage) {
            coverage = coverageRow;
            std::memcpy(coverage, row, size_t(count));
            return;
        }
        for (int32_t i = 0; i < count; ++i)
            coverage[i] = MultiplyAlpha(row[i], coverage[i]);
    }

    // False when the mask has nothing here.
    bool TakeMask(PVXServer& server, int32_t y, Span& span)
    {
        const uint32_t model = server.model & kPVXModelMask;
        // sampleRow is free for a coloured mask, as the colours are fetched after all masks.
        uint8_t* row = model == kPVXGray ? alphaRow : sampleRow;
        uint32_t flags = 0;
        int32_t x = span.x;
        // The server may move the start, shorten the count and point `row` to memory of its own.
        // The row it gives begins at the new x.
        server.GetRow(server.data, y, &x, &span.count, nullptr, &row, &flags);
        Skip(span, x);
        if (span.IsEmpty())
            return false;
        if (model != kPVXGray) { // a coloured mask counts by its luminance
            const PVXRowConverter toGray = model == kPVXRGB    ? ConvertRGBRowToGray
                                           : model == kPVXCMYK ? ConvertCMYKRowToGray
                                                               : ConvertLabRowToGray;
            toGray(device, nullptr, row, alphaRow, span.count);
            row = alphaRow;
        }
        Multiply(row, span.count);
        return true;
    }

    void CoverBits(int32_t y, const Span& span)
    {
        const uint8_t* const bits = area.Bits() + int64_t(y - area.bounds.y0) * area.extent;
        if (!coverage)
            Fill(255, span);
        // Eight at a time, as bytes of ones and zeros. The last ones may reach into the alpha row, which is free by
        // now.
        const uint64_t* const pixelsOf = GetByteExpansionTable();
        // The highest bit is the leftmost pixel. With first = 13 the shift is 5, and the first
        // eight pixels are the low 3 bits of byte 1 and the high 5 bits of byte 2.
        const int32_t first = span.x - area.bounds.x0, shift = first & 7;
        const uint8_t* byte = bits + (first >> 3);
        for (int32_t i = 0; i < span.count; i += 8, ++byte) {
            // Reads the next byte only if pixels of the span lie in it, so the last row is not
            // read past its end: shift 5 with 3 pixels left stays within one byte.
            const int next = shift + span.count - i > 8 ? byte[1] >> (8 - shift) : 0;
            StoreWord(coverage + i, LoadWord<uint64_t>(coverage + i) & pixelsOf[(*byte << shift & 0xFF) | next]);
        }
    }
    // Without a row of its own a blend uses the paint's alpha; only the alpha of a device needs one.
    void CoverAlpha(const Span& span)
    {
        // An alpha of 255 must skip the loop, since MultiplyAlpha would turn a coverage of 128
        // into 127.
        if (coverage && plan.alpha != 255) {
            for (int32_t i = 0; i < span.count; ++i)
                coverage[i] = MultiplyAlpha(plan.alpha, coverage[i]);
        } else if (!coverage && (work.image->colorSpace & kPVXHasAlpha)) {
            Fill(plan.alpha, span);
        }
    }
    void Fill(uint8_t alpha, const Span& span)
    {
        coverage = coverageRow;
        std::memset(coverage, alpha, size_t(span.count));
    }

    // ---- Colours

    // False when the server has nothing here.
    bool TakeColors(int32_t y, Span& span, const uint8_t*& colors, bool& areDevicePixels)
    {
        PVXServer& server = *plan.colorServer;
        const bool hasAlpha = server.flags & kPVXServerHasAlpha;
        uint8_t* row = sampleRow;
        uint32_t flags = 0;
        // The same span again: the server learns that the last row's pixels are still there and
        // may answer with kPVXRowRepeats instead of new samples.
        if (kept && span == keptSpan) {
            flags = kPVXRowIsKept;
        } else if (!plan.blends && !NeedsCoverage()) {
            // The server finds the left edge of the image in the first two bytes of the row it is
            // to fill. This is not done for a kept row, whose pixels may lie in this very buffer.
            const int16_t x0 = int16_t(work.imageX0);
            std::memcpy(row, &x0, sizeof x0);
            flags = kPVXRowDeviceWanted;
        }
        keptSpan = span;
        int32_t x = span.x;
        server.GetRow(server.data, y, &x, &span.count, hasAlpha ? alphaRow : nullptr, &row, &flags);
        Skip(span, x);
        if (span.IsEmpty())
            return false;
        // The kept pixels are already packed, so they pass as device pixels, and `kept` stays set
        // for further repeats.
        if (flags & kPVXRowRepeats) {
            colors = kept;
            areDevicePixels = true;
            return true;
        }
        kept = nullptr;
        if (hasAlpha)
            Multiply(alphaRow, span.count);
        areDevicePixels = flags & kPVXRowIsDevice;
        if (!areDevicePixels && convert) {
            convert(device, plan.calibration, row, deviceRow, span.count);
            row = deviceRow;
        }
        // Packing must not write over its source, so it gets the buffer that does not hold the
        // colours.
        packedRow = row == deviceRow ? sampleRow : deviceRow;
        colors = row;
        return true;
    }

    // Replaces the pixels that are covered at all.
    bool PutPixels(int32_t y, const Span& span, const uint8_t* colors, bool areDevicePixels)
    {
        if (!coverage)
            return PutStretch(y, span, colors, areDevicePixels);
        // Coverage 0, 0, 255, 255, 0, 255 at x = 10 puts two pixels at 12 and one at 15. With 4
        // bytes a sample their colours start at bytes 8 and 20.
        const int32_t sampleBytes = (work.image->colorSpace & kPVXModelMask) == kPVXGray ? 1 : 4;
        const uint8_t* const end = coverage + span.count;
        bool done = true;
        for (const uint8_t* first = coverage; first < end;) {
            first = std::find_if(first, end, [](uint8_t alpha) { return alpha != 0; });
            const uint8_t* const last = std::find(first, end, 0);
            const int32_t skipped = int32_t(first - coverage);
            if (first < last)
                done =
                    PutStretch(y, {span.x + skipped, int32_t(last - first)}, colors + skipped * sampleBytes, false) &&
                    done;
            first = last;
        }
        return done;
    }
    bool PutStretch(int32_t y, const Span& span, const uint8_t* colors, bool areDevicePixels)
    {
        // Must come before packing, because the packing procedure is given a count but no x.
        work.SetPackStart(span.x);
        if (!areDevicePixels) {
            const auto pack = packsGray ? PackGrayRowToIndexedRGB : device->packRowProc;
            if (pack) {
                pack(device, colors, packedRow, span.count);
                colors = packedRow;
            }
            // With coverage this may be just one stretch of the span, and masks may reuse the
            // buffers, so such pixels are not kept.
            if (!coverage && !work.colors.grayDither)
                kept = colors;
        }
        return device->putRowProc(device, colors, span.x - work.imageX0, span.count, y, work.rowPointer);
    }

    PVXRasterDevice* device;
    PVXDeviceWork& work;
    const PVXPaintPlan& plan;
    const PVXRunArray& area;
    const PVXRect16& bounds;

    uint8_t* coverageRow = nullptr;
    uint8_t* alphaRow = nullptr;  // what one server adds to the coverage
    uint8_t* sampleRow = nullptr; // of the colour server
    uint8_t* deviceRow = nullptr; // converted
    uint8_t* packedRow = nullptr; // that of the two which is free

    // Null when grays are packed directly or the device names no conversion; the samples then go
    // on as the server gave them.
    PVXRowConverter convert = nullptr;
    bool packsGray = false;
    const uint8_t* kept = nullptr; // the last row's pixels, if they would do for another row
    Span keptSpan = {0, 0};        // as it was asked for
    uint8_t* coverage = nullptr;   // of the span at work, or null: full
};

} // namespace

// A plan without a colour server must blend, since PutPixels needs a row of colours. PlanAlpha
// sees to that for masked solid colours.
bool PaintRows(PVXRasterDevice* device, const PVXPaintPlan& plan, const PVXRunArray& area, const PVXRect16& bounds)
{
    return RowPainter(device, plan, area, bounds).Paint();
}
