/*
 * Finds pictures and their masks by number in one table that the functions here share.
 * LoadBitmapTable must fill it first; until then, and for a number outside the table, the size is
 * 0 by 0.
 */
#include "App/Framework/Controls/BitmapTable.h"

#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Services/DataResource.h"

#include <array>

namespace {

constexpr int kFirstEntry = 1001, kEntryCount = 29;

struct Entry {
    int image = 0;
    int mask = 0;
    PixelSize size;
};

std::array<Entry, kEntryCount> table;

Entry* FindEntry(int number)
{
    return number >= kFirstEntry && number < kFirstEntry + kEntryCount ? &table[number - kFirstEntry] : nullptr;
}

// The images come best first, and a width of 0 marks one that does not exist.
Entry BestEntry(int mask, std::initializer_list<int> images)
{
    for (const int image : images) {
        if (const PixelSize size = BitmapResourceSize(image); size.width > 0)
            return {image, mask, size};
    }
    return {};
}

} // namespace

bool LoadBitmapTable(ModuleHandle module, int id)
{
    table = {};
    std::optional<RecordReader> records = ReadDataResource(module, id);
    if (!records)
        return false;
    for (;;) {
        const int number = records->Word(), mask = records->Word();
        const int twoColors = records->Word(), sixteenColors = records->Word(), manyColors = records->Word();
        records->Word(); // how a display with a palette would keep and draw it
        // Tested after the sixth word and before anything is stored, so a record that is cut short
        // ends the loop without touching the table.
        if (!records->IsGood())
            return true;
        if (Entry* entry = FindEntry(number))
            *entry = BestEntry(mask, {manyColors, sixteenColors, twoColors});
    }
}

PixelSize BitmapTableSize(int number)
{
    const Entry* entry = FindEntry(number);
    return entry ? entry->size : PixelSize();
}

void DrawTableBitmap(int number, DeviceContext dc, int32_t x, int32_t y)
{
    if (const Entry* entry = FindEntry(number))
        DrawMaskedBitmap(dc, entry->image, entry->mask, x, y, true);
}
