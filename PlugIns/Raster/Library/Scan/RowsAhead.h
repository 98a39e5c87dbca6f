#pragma once

#include "PlugIns/Raster/Library/Scan/RowPainter.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

#include <atomic>
#include <thread>
#include <vector>

struct NiSampleGrid;
struct NiSkeleton;

// How many threads paint a picture. 0: as many as find an idle processor, and only one while the picture is small.
inline size_t NiPaintingThreads = 0;

// Lets the scan run ahead of the painting, which other threads do meanwhile, a batch of rows after the other. It begins
// when a picture has proved to be worth that, and what the picture shows is the same. The application hears nothing
// from these threads, and gives them no memory.
class NiRowsAhead {
public:
    explicit NiRowsAhead(NiSkeleton& skeleton);
    ~NiRowsAhead();

    // Before a polygon gets its edges: whoever paints them must find its surface prepared.
    NiStatus Meet(const NiPrimitive& polygon);

    // Counts a row that has been painted without it.
    void NotePainted(std::span<const NiEdgeTracker> trackers, int64_t layeredPixels)
    {
        work += WorkOf(trackers) + layeredPixels;
    }
    bool IsWorthwhile();

    // It gets every row from this one on, the first sample row of an output row. Those that the output row before needs
    // too are also painted without it.
    void Begin(int sampleRow);
    bool HasBegun() const { return hasBegun; }
    bool Owns(int sampleRow) const { return hasBegun && sampleRow >= firstOwnSample; }
    NiStatus Add(int row, std::span<const NiEdgeTracker> crossing);

    // Paints the rest. After a failure nothing is left.
    NiStatus Finish();

    void Clear();

private:
    struct Room;

    struct WaitingRow {
        size_t firstTracker, trackerCount;
    };

    // Rows of the output.
    struct Band {
        int firstRow, endRow;
        int painted; // those before it
    };

    struct Batch {
        std::span<const NiEdgeTracker> TrackersOf(const WaitingRow& row) const
        {
            return {trackers.data() + row.firstTracker, row.trackerCount};
        }
        bool Add(std::span<const NiEdgeTracker> crossing);
        void Clear();

        int firstRow = 0;         // of the output
        NiArray<WaitingRow> rows; // from its first sample row on
        NiArray<NiEdgeTracker> trackers;
        NiArray<Band> bands;
        NiArray<NiPixel> pixels;
    };

    static int64_t WorkOf(std::span<const NiEdgeTracker> trackers);
    int CompleteRows() const;
    NiStatus HandOver();
    bool KeepSharedRows(int outputRows);
    bool MakeBands(int outputRows);
    size_t MakeRooms();
    void PaintBands(Room& room);
    NiStatus PaintBand(Band& band, Room& room) const;
    NiStatus Deliver(const Band& band) const;
    NiStatus Complete();
    NiPixel* PixelsOf(int outputRow) const;

    NiSkeleton& skeleton;
    bool isShareable = true; // there are threads, and no polygon so far that only the application's can paint
    size_t threads = 1;
    bool hasBegun = false;
    int64_t work = 0;     // since the last batch
    int64_t polygons = 0; // met so far
    int firstOwnSample = 0;
    Batch gathered, painting;
    NiArray<NiOwned<Room>> rooms; // the first is the application's thread's
    std::atomic<size_t> nextBand = 0;
    std::vector<std::jthread> helpers;
};
