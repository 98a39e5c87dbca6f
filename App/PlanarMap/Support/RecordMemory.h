#pragma once

#include <cstddef>
#include <cstdint>

// Memory for the records of a map: half-edges, arcs, curves, windings. A run makes and drops them by the
// hundred thousand, and asking the host for each took most of its time. So they are cut from large blocks,
// and given back they wait for the next record of their size. With the last record all blocks go.

void* TakeRecord(std::size_t size);
void GiveRecord(void* record, std::size_t size);
void* ShrinkRecord(void* record, std::size_t from, std::size_t to); // may move it
void DropRecords();                                                 // all there are, at once
int64_t RecordsInUse();

template<class Record>
Record* TakeRecord()
{
    return static_cast<Record*>(TakeRecord(sizeof(Record)));
}

template<class Record>
void GiveRecord(Record* record)
{
    GiveRecord(record, sizeof(Record));
}
