/*
 * Creates pens, brushes and stock objects and keeps the one table that turns their handles into
 * records. AddObject stores a record and writes the new handle back into it, which lets
 * SelectObject answer the handle of whatever it replaces. The table holds just one share of a
 * record, so deleting an object ends its handle, while a context that has it selected keeps the
 * record itself.
 */
#include "Platform/Gdi/HandleTable.h"
#include "Platform/Gdi/ObjectRecords.h"
#include "Platform/Gdi/Text/TextFont.h"

#include <map>

namespace {

using ObjectTable = HandleTable<GdiHandle, ObjectRecord>;

ObjectTable& Objects()
{
    static ObjectTable& table = *new ObjectTable; // outlives whatever lets go of objects at the end
    return table;
}

// BrushRecord keeps only a pointer to its pattern, so the bytes must outlive the brushes that use
// them.
constexpr uint8_t kRisingRight[8] = {0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80};

// In pixels: the fonts of controls, and of whatever never asks for one.
constexpr int32_t kControlFontHeight = -11;
constexpr int32_t kSystemFontHeight = -12;

std::shared_ptr<ObjectRecord> MakeStockObject(int32_t object)
{
    const auto brush = [](GdiColor color) { return std::make_shared<BrushRecord>(color); };
    const auto pen = [](int32_t style, GdiColor color) { return std::make_shared<PenRecord>(style, 1, color); };
    const auto font = [](int32_t height, int32_t weight) {
        return std::make_shared<FontRecord>(TextFont::Find(height, weight, "MS Sans Serif"));
    };
    switch (object) {
    case WHITE_BRUSH:
        return brush(MakeColor(255, 255, 255));
    case GRAY_BRUSH:
        return brush(MakeColor(128, 128, 128));
    case BLACK_BRUSH:
        return brush(0);
    case HOLLOW_BRUSH: {
        const auto hollow = brush(0);
        // The flag, not the colour, is what makes FillRect and FrameRect skip the painting.
        hollow->isHollow = true;
        return hollow;
    }
    case BLACK_PEN:
        return pen(PS_SOLID, 0);
    case NULL_PEN:
        return pen(PS_NULL, 0);
    // Both numbers give the same look, but GetStockObject keeps a separate record and handle for
    // each.
    case ANSI_VAR_FONT:
    case DEFAULT_GUI_FONT:
        return font(kControlFontHeight, FW_NORMAL);
    case SYSTEM_FONT:
        return font(kSystemFontHeight, FW_BOLD);
    default:
        return nullptr;
    }
}

} // namespace

GdiHandle AddObject(std::shared_ptr<ObjectRecord> record)
{
    // The reference is taken before record is moved away; the table then keeps the object alive
    // while its handle is filled in. The record must not be null.
    ObjectRecord& added = *record;
    return added.handle = Objects().Add(std::move(record));
}

GdiHandle AddStockObject(std::shared_ptr<ObjectRecord> record)
{
    record->isStock = true;
    return AddObject(std::move(record));
}

std::shared_ptr<ObjectRecord> FindObject(GdiHandle handle)
{
    return Objects().Find(handle);
}

PenHandle CreatePen(int32_t style, int32_t width, GdiColor color)
{
    if (style != PS_SOLID && style != PS_DOT && style != PS_NULL)
        return nullptr;
    // Widths below 1 become 1, so a pen made with width 0 still draws.
    return AddObject(std::make_shared<PenRecord>(style, width < 1 || style == PS_DOT ? 1 : width, color));
}

BrushHandle CreateSolidBrush(GdiColor color)
{
    return AddObject(std::make_shared<BrushRecord>(color));
}

BrushHandle CreateHatchBrush(int32_t hatch, GdiColor color)
{
    return hatch == HS_BDIAGONAL ? AddObject(std::make_shared<BrushRecord>(color, kRisingRight)) : nullptr;
}

GdiHandle GetStockObject(int32_t object)
{
    // Each stock object is made when first asked for and then keeps its handle, which stays good
    // because DeleteObject leaves stock objects in the table. Unknown numbers give null and are
    // not remembered.
    static std::map<int32_t, GdiHandle> made;
    const auto found = made.find(object);
    if (found != made.end())
        return found->second;
    const std::shared_ptr<ObjectRecord> record = MakeStockObject(object);
    return record ? made[object] = AddStockObject(record) : nullptr;
}

bool DeleteObject(GdiHandle object)
{
    const std::shared_ptr<ObjectRecord> record = FindObject(object);
    // Deleting a stock object leaves it in place and still answers true; only a handle that finds
    // nothing gives false.
    if (record && !record->isStock)
        Objects().Remove(object);
    return record != nullptr;
}
