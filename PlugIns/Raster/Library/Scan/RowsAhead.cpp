#include "PlugIns/Raster/Library/Scan/RowsAhead.h"

#include "PlugIns/Raster/Library/Geometry/PrimitiveSurface.h"
#include "PlugIns/Raster/Library/Scan/Pixels.h"
#include "PlugIns/Raster/Library/Scan/RunOutput.h"
#include "PlugIns/Raster/Library/Scan/Skeleton.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"

#include <fstream>

namespace {

// Work is counted in edges and pixels, each of which takes about a twentieth of a microsecond.
constexpr int64_t kWorthwhile = 400'000, kWorkForEachThread = 20'000;
constexpr int64_t kWorkForEachPolygon = 60; // with less, making the polygons takes longest, and that can't be shared
constexpr int kMostThreads = 16;
constexpr int kRowsOfBand = 8; // fewer would often shade the sample rows that two bands share
constexpr int kMostRows = 16 * kRowsOfBand;
constexpr size_t kMostTrackers = 1 << 18;

// With the one that this thread has, which is the program's only one at work now. The load average would still count
// the threads of the picture before. On a busy machine more threads would only wait for one another.
size_t IdleProcessors()
{
    double averages[3];
    int running = 1;
    std::ifstream("/proc/loadavg") >> averages[0] >> averages[1] >> averages[2] >> running;
    return std::clamp(int(std::thread::hardware_concurrency()) - std::max(running, 1) + 1, 1, kMostThreads);
}

} // namespace

// What a thread paints with.
struct NiRowsAhead::Room {
    explicit Room(NiSkeleton& skeleton)
        : output(*skeleton.renderer.output),
          grid(skeleton.grid),
          painter(skeleton.renderer, grid.width * kNiFixedOne)
    {
        output.rows = &pixels;
        painter.mayReport = false;
    }

    bool Init(NiRenderer& renderer)
    {
        return painter.Init<NiRunOutput>({.left = grid.left, .right = grid.right}, renderer, grid, output) != nullptr;
    }

    NiPixel* pixels = nullptr; // of the output row that is completed next, if that is the band's
    RasterOutputDesc output;
    NiSampleGrid grid; // of its band
    NiRowPainter painter;
};

NiRowsAhead::NiRowsAhead(NiSkeleton& skeleton) : skeleton(skeleton)
{
}

NiRowsAhead::~NiRowsAhead()
{
    Clear();
}

// Lights that differ from place to place, and surfaces that remember anything, can't serve two threads.
NiStatus NiRowsAhead::Meet(const NiPrimitive& polygon)
{
    const NiRenderer& renderer = skeleton.renderer;
    ++polygons;
    if (!isShareable)
        return NI_OK;
    NiProcInstance& surface = *polygon.surface;
    if (renderer.options || renderer.globalList || skeleton.grid.supersampled ||
        renderer.kind != NiRendererKind::Scanline || (polygon.variableMask & PROC_WIREFRAME)) {
        isShareable = false;
        return NI_OK;
    }
    const NiStatus status = surface.IsPrepared() ? NI_OK : NiProcPrepare(surface, polygon.variableMask);
    const NiRTLightList* lights = polygon.state->lights;
    isShareable = (surface.state & PROC_REENTRANT) && !(lights && (lights->needs & PROC_ACTIVE));
    return status;
}

// Looks for processors once a frame.
bool NiRowsAhead::IsWorthwhile()
{
    const int64_t least = NiPaintingThreads ? 1 : std::max(kWorthwhile, polygons * kWorkForEachPolygon);
    if (!isShareable || work < least)
        return false;
    threads = NiPaintingThreads ? NiPaintingThreads : IdleProcessors();
    return isShareable = threads > 1;
}

int64_t NiRowsAhead::WorkOf(std::span<const NiEdgeTracker> trackers)
{
    if (trackers.empty())
        return 0;
    const int64_t width = int64_t{trackers.back().X()} - trackers.front().X();
    return int64_t(trackers.size()) + width / kNiFixedOne;
}

void NiRowsAhead::Begin(int sampleRow)
{
    const NiSampleGrid& grid = skeleton.grid;
    hasBegun = true;
    work = 0;
    gathered.firstRow = sampleRow / grid.step;
    firstOwnSample = sampleRow + grid.taps - grid.step;
    skeleton.edges.KeepPassed();
}

bool NiRowsAhead::Batch::Add(std::span<const NiEdgeTracker> crossing)
{
    return trackers.AppendAll(crossing) && rows.Append({trackers.size() - crossing.size(), crossing.size()});
}

void NiRowsAhead::Batch::Clear()
{
    rows.Clear();
    trackers.Clear();
    bands.Clear();
}

NiStatus NiRowsAhead::Add(int row, std::span<const NiEdgeTracker> crossing)
{
    const NiSampleGrid& grid = skeleton.grid;
    if (!grid.Draws(grid.FromTop(row)))
        crossing = {};
    if (!gathered.Add(crossing))
        return NO_MEMORY;
    work += WorkOf(crossing);
    return CompleteRows() >= kMostRows || gathered.trackers.size() > kMostTrackers ? HandOver() : NI_OK;
}

// Those that have all their sample rows.
int NiRowsAhead::CompleteRows() const
{
    const NiSampleGrid& grid = skeleton.grid;
    return std::max(0, (int(gathered.rows.size()) - grid.taps + grid.step) / grid.step);
}

NiStatus NiRowsAhead::Finish()
{
    const NiStatus status = HandOver();
    return status ? status : Complete();
}

// Lets the helpers go on with what has been gathered, once the batch before is done.
NiStatus NiRowsAhead::HandOver()
{
    const int count = CompleteRows();
    if (const NiStatus status = Complete())
        return status;
    if (count == 0)
        return NI_OK;
    std::swap(gathered, painting);
    gathered.Clear();
    const size_t roomCount = MakeBands(count) && KeepSharedRows(count) ? MakeRooms() : 0;
    if (roomCount == 0) {
        Clear();
        return NO_MEMORY;
    }
    work = 0;
    nextBand = 0;
    try {
        helpers.reserve(kMostThreads);
        for (size_t i = 1; i < roomCount; ++i)
            helpers.emplace_back([this, room = rooms[i].get()] { PaintBands(*room); });
    } catch (const std::system_error&) { // with fewer threads it only takes longer
    } catch (const std::bad_alloc&) {
    }
    return NI_OK;
}

bool NiRowsAhead::MakeBands(int outputRows)
{
    const int end = painting.firstRow + outputRows;
    for (int row = painting.firstRow; row < end; row += kRowsOfBand)
        if (!painting.bands.Append({row, std::min(row + kRowsOfBand, end), row}))
            return false;
    return painting.pixels.Resize(size_t(outputRows) * skeleton.grid.endPixel);
}

// The last sample rows are also the first of the next output row.
bool NiRowsAhead::KeepSharedRows(int outputRows)
{
    gathered.firstRow = painting.firstRow + outputRows;
    for (size_t i = size_t(outputRows) * skeleton.grid.step; i < painting.rows.size(); ++i)
        if (!gathered.Add(painting.TrackersOf(painting.rows[i])))
            return false;
    return true;
}

// As many as the work is worth, or as there is memory for.
size_t NiRowsAhead::MakeRooms()
{
    size_t mostEdges = 0;
    for (const WaitingRow& row : painting.rows)
        mostEdges = std::max(mostEdges, row.trackerCount);
    const size_t wanted = isShareable ? std::min<size_t>(threads, 1 + work / kWorkForEachThread) : 1;
    while (rooms.size() < wanted) {
        NiOwned<Room> room(NiNew<Room>(skeleton));
        if (!room || !room->Init(skeleton.renderer) || !rooms.Append(std::move(room)))
            break;
    }
    size_t ready = 0;
    while (ready < std::min(wanted, rooms.size()) && rooms[ready]->painter.Reserve(mostEdges))
        ++ready;
    return ready;
}

void NiRowsAhead::PaintBands(Room& room)
{
    for (size_t i = nextBand++; i < painting.bands.size(); i = nextBand++)
        PaintBand(painting.bands[i], room);
}

NiStatus NiRowsAhead::PaintBand(Band& band, Room& room) const
{
    const NiSampleGrid& whole = skeleton.grid;
    room.grid.firstRow = std::max(whole.firstRow, band.firstRow);
    room.grid.endRow = std::min(whole.endRow, band.endRow);
    room.painter.BeginFrame();
    band.painted = band.firstRow;
    for (int sample = band.firstRow * whole.step; band.painted < band.endRow; ++sample) {
        const int completed = whole.Completes(sample);
        room.pixels = completed >= band.firstRow ? PixelsOf(completed) : nullptr;
        if (room.pixels)
            std::fill_n(room.pixels, whole.endPixel, NiPixel{});
        const WaitingRow& row = painting.rows[sample - painting.firstRow * whole.step];
        const NiStatus status =
            room.grid.Draws(sample) ? room.painter.Paint(whole.FromTop(sample), painting.TrackersOf(row)) : NI_OK;
        if (status) {
            room.painter.Clear();
            return status;
        }
        band.painted += completed >= band.firstRow;
    }
    return NI_OK;
}

NiPixel* NiRowsAhead::PixelsOf(int outputRow) const
{
    return &painting.pixels[size_t(outputRow - painting.firstRow) * skeleton.grid.endPixel];
}

// Takes part in the batch that is being painted, and hands it to the application. What has failed because it needs the
// application is painted again.
NiStatus NiRowsAhead::Complete()
{
    if (painting.bands.empty())
        return NI_OK;
    Room& own = *rooms[0];
    if (!helpers.empty())
        PaintBands(own);
    helpers.clear();

    own.painter.mayReport = true;
    NiStatus status = NI_OK;
    for (size_t i = 0; i < painting.bands.size() && !status; ++i) {
        Band& band = painting.bands[i];
        const NiStatus failure = band.painted < band.endRow ? PaintBand(band, own) : NI_OK;
        status = Deliver(band);
        if (failure)
            status = failure;
    }
    own.painter.mayReport = false;
    painting.Clear();
    if (status)
        gathered.Clear();
    skeleton.edges.DropPassedAbove(skeleton.grid.FromTop(gathered.firstRow * skeleton.grid.step));
    return status;
}

// As if it had only now been painted.
NiStatus NiRowsAhead::Deliver(const Band& band) const
{
    const NiSampleGrid& grid = skeleton.grid;
    for (int row = band.firstRow; row < band.painted; ++row) {
        if (NiPixel* out = grid.Wants(row) ? NiRowBufferOf(*skeleton.renderer.output) : nullptr) {
            const NiPixel* painted = PixelsOf(row);
            for (int x = grid.firstPixel; x < grid.endPixel; ++x)
                out[x] = NiPixelOver(painted[x], out[x]);
        }
        if (const NiStatus status = skeleton.ReportRow(row))
            return status;
    }
    return NI_OK;
}

void NiRowsAhead::Clear()
{
    nextBand = painting.bands.size();
    helpers.clear();
    gathered.Clear();
    painting.Clear();
    hasBegun = false;
    isShareable = true;
    work = polygons = 0;
}
