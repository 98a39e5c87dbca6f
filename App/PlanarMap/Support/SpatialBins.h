#pragma once

#include "App/PlanarMap/Exact/IntegerGeometry.h"

// Finds an item near a point: a square grid with about one item to a cell. The items are the client's;
// those of a cell are threaded through a link that the client keeps for them. An item's point must not
// change while it is in here.
struct iplbin {
    void* item; // what a search answers while there is no grid
    void (*rp)(void* item, iplpnt* point);
    void* (*rg)(void* item);
    void (*rs)(void* item, void* next);
    void** cells;
    void* overflow; // the items outside the grid
    int32_t count;
    int32_t m; // cells on a side, 0 for no grid
    iplbox box;
    int32_t w; // size of a cell
    int32_t h;
};

iplbin* iplbincre(void* item, void (*rp)(void* item, iplpnt* point), void* (*rg)(void* item),
                  void (*rs)(void* item, void* next));
void iplbindes(iplbin* b); // the items stay as they are
iplbin* iplbinins(iplbin* b, void* r);
iplbin* iplbindel(iplbin* b, void* r);
iplbin* iplbinbld(iplbin* b);   // lays the grid anew
iplbin* iplbinrebld(iplbin* b); // only when the number of items has left its range
void* iplbinfin(const iplbin* b, const iplpnt* p);
