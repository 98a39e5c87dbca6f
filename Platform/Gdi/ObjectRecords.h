#pragma once

#include "Platform/Gdi/Pixels/PixelBlock.h"
#include "Platform/Gdi/Pixels/PixelRegion.h"
#include "Platform/Kernel/ClearedPixels.h"

#include <memory>

class ContextRecord;
class TextFont;

// What handles of drawing objects stand for. A context shares the objects selected into it, so that they outlive their
// handles.
struct ObjectRecord {
    virtual ~ObjectRecord() = default;

    GdiHandle handle = nullptr;
    bool isStock = false; // always there
};

struct PenRecord : ObjectRecord {
    PenRecord(int32_t style, int32_t width, GdiColor color) : style(style), width(width), color(color) {}

    int32_t style;
    int32_t width;
    GdiColor color;
};

struct BrushRecord : ObjectRecord {
    explicit BrushRecord(GdiColor color, const uint8_t* pattern = nullptr) : color(color), pattern(pattern) {}

    GdiColor color;
    const uint8_t* pattern; // as of Ink
    bool isHollow = false;
};

struct FontRecord : ObjectRecord {
    explicit FontRecord(std::shared_ptr<TextFont> font) : font(std::move(font)) {}

    std::shared_ptr<TextFont> font;
};

struct BitmapRecord : ObjectRecord {
    BitmapRecord(PixelSize size, int32_t depth); // black

    const ClearedPixels memory;
    PixelBlock pixels;
    bool isSection = false;          // the program knows where the pixels are
    ContextRecord* holder = nullptr; // the context that draws on it
};

struct RegionRecord : ObjectRecord {
    explicit RegionRecord(const PixelRegion& set) : set(set) {}

    PixelRegion set;
};

GdiHandle AddObject(std::shared_ptr<ObjectRecord> record);
GdiHandle AddStockObject(std::shared_ptr<ObjectRecord> record);
std::shared_ptr<ObjectRecord> FindObject(GdiHandle handle);

// Null when the handle is of another kind.
template<class Record>
std::shared_ptr<Record> FindObject(GdiHandle handle)
{
    return std::dynamic_pointer_cast<Record>(FindObject(handle));
}

template<class Record>
std::shared_ptr<Record> StockObject(int32_t object)
{
    return FindObject<Record>(GetStockObject(object));
}

// The one bitmap that any number of contexts may hold: a single pixel that nobody looks at.
const std::shared_ptr<BitmapRecord>& EmptyBitmap();
