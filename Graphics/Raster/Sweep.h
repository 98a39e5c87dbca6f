#pragma once

#include "Graphics/Raster/EdgeTable.h"
#include "Graphics/Raster/ScanConvert.h"
#include "Graphics/Raster/SpanWriter.h"

// Goes down the rows with the edges that cross them, in order from left to right, and writes what lies between.
class Sweep {
public:
    // What the sweep needs in scratch memory: for each edge, and in all.
    static constexpr size_t kRoomForEdge = 2 * sizeof(int64_t) + 2 * sizeof(int32_t) + sizeof(int16_t);
    static size_t RoomFor(const EdgeTable& table);
    // What the run array must have room for.
    static int64_t MostRunBytes(const EdgeTable& table, const PVXRect16& bounds);

    Sweep(const EdgeTable& table, void* room, const PVXRect16& bounds, PVXRunArray& runs);
    void Run(PVXFillRule rule);
    // How many edges were looked at to find those that go on where others end.
    int64_t Tries() const { return tries; }

private:
    void ListByFirstRow();
    void TakeIn();
    void Put(const PVXEdge& edge, int32_t at);
    void DropEnded();
    int32_t TakeSuccessor(int64_t endX, int64_t mostTries);
    int32_t FindNextChange() const;

    void WritePairRows(int32_t stop);
    void AddRowByRow(SpanWriter& rows, int32_t n, int64_t x0, int64_t step0, int64_t x1, int64_t step1) const;
    bool AreApart(int64_t x0, int64_t x1) const;

    template<PVXFillRule rule>
    void WriteRows(int32_t stop);
    template<PVXFillRule rule>
    void WriteRow(SpanWriter& rows);
    int32_t SteadyRows(int32_t left) const;
    bool StayInOrder(int32_t rowCount) const;
    template<PVXFillRule rule>
    void WriteSteadyRows(SpanWriter& rows, int32_t rowCount);
    template<PVXFillRule rule>
    int16_t* WriteSpans(const int16_t* columns, int16_t* out) const;

    void Sort(int16_t* columns);
    int32_t MoveLeft(int16_t* columns, int32_t at);
    void SortMany(int16_t* columns);

    PVXEdge* const edges;
    const int32_t edgeCount;
    const int32_t bottom;
    const PVXRect16 bounds;
    SpanWriter writer;
    int32_t row;

    // The edges that cross the row; an array for each value, so that all step at once.
    int32_t count = 0;
    int64_t tries = 0;
    int32_t firstEnd = INT32_MAX; // the row behind the last that all of them cross
    int64_t* x;
    int64_t* step;
    int32_t* last;
    int32_t* winding;
    int16_t* columns;
    int32_t* firstInRow; // for each row the first edge that begins there, or -1
};
