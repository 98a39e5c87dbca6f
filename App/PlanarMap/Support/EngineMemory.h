#pragma once

#include <cstddef>
#include <cstdint>

// The engine's allocator. It keeps freed blocks below 256 bytes in lists by their exact size, so that
// the small records of a run are taken and given back without asking the host. Callers state the size
// of what they free. Nothing answers null: exhausted memory is a failure.

void* malloc1(std::size_t n);                          // n >= 4
void* realloc1(void* p, std::size_t m, std::size_t n); // from m to n bytes; m is 0 for a null p
void free1(void* p, std::size_t n);
void alloc1flush();               // gives the kept blocks back to the host
void alloc1init(void (*purge)()); // `purge` then runs first in every flush

extern int64_t alloc1s;    // allocations so far
extern int64_t alloc1smax; // from this many on every allocation fails; 0 for no limit

// Room for `count` records, which are not initialised.
template<class Record>
Record* create1(std::size_t count = 1)
{
    return static_cast<Record*>(malloc1(count * sizeof(Record)));
}

template<class Record>
void destroy1(Record* records, std::size_t count = 1)
{
    free1(records, count * sizeof(Record));
}
