/*
 * Loads cursors, icons and bitmaps, from a module's resources or, without a module, from the
 * system's set. Icons and cursors are made once and remembered, failures included, so repeated
 * calls give the same handle. Bitmaps are made anew by each call, as a program may draw on them.
 */
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Pictures/PngPicture.h"
#include "Platform/Gdi/Pictures/SystemIcons.h"
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/Modules/Resources.h"

#include <map>
#include <string_view>

namespace {

struct ResourceBytes {
    const uint8_t* data = nullptr;
    size_t size = 0;

    ResourceBytes(ModuleHandle module, ResourceHandle resource)
        : data(static_cast<const uint8_t*>(LockResource(LoadResource(module, resource)))),
          size(SizeofResource(module, resource))
    {
    }
};

// Null for data that are no picture.
IconHandle MakeIcon(const ResourceBytes& bytes, bool isCursor)
{
    constexpr size_t kHotSpotSize = 4;
    IconPicture icon;
    size_t start = 0;
    if (isCursor) {
        // A cursor's data begin with the hot spot as two signed 16-bit numbers, and the picture
        // follows. Once both were read, at least 4 bytes exist and the size below cannot wrap.
        RecordReader reader(bytes.data, bytes.size);
        icon.hotSpot.x = reader.SignedWord();
        icon.hotSpot.y = reader.SignedWord();
        if (!reader.IsGood())
            return nullptr;
        start = kHotSpotSize;
    }
    PngPicture picture = ReadPng(bytes.data + start, bytes.size - start);
    icon.size = picture.size;
    icon.pixels = std::move(picture.pixels);
    return icon.size == PixelSize{} ? nullptr : CreateIconFrom(std::move(icon));
}

// The same bytes are made into a picture once, wherever their module lies by then.
IconHandle LoadPicture(ModuleHandle module, NameOrNumber name, int type)
{
    // The type is part of the key because the same bytes mean something else with a hot spot in
    // front. The transparent comparison finds a string_view without copying the resource; only a
    // new entry stores its bytes.
    static auto& made = *new std::map<int, std::map<std::string, IconHandle, std::less<>>>;
    const ResourceHandle resource = FindResourceA(module, name, type);
    if (!resource)
        return nullptr;
    const ResourceBytes bytes(module, resource);
    const std::string_view content(reinterpret_cast<const char*>(bytes.data), bytes.size);
    auto& ofType = made[type];
    auto place = ofType.find(content);
    if (place == ofType.end())
        place = ofType.emplace(content, MakeIcon(bytes, type == RT_CURSOR)).first;
    return place->second;
}

IconHandle LoadSystemPicture(int number, IconPicture (*make)(int number))
{
    // `make` belongs to the key, since a cursor and an icon may have the same number.
    static auto& made = *new std::map<std::pair<int, IconPicture (*)(int)>, IconHandle>;
    const auto [place, isNew] = made.try_emplace({number, make}, nullptr);
    if (isNew) {
        IconPicture picture = make(number);
        // A system cursor counts without pixels, being only a number; anything else needs some.
        const bool exists = picture.systemCursor != 0 || !picture.pixels.empty();
        place->second = exists ? CreateIconFrom(std::move(picture)) : nullptr;
    }
    return place->second;
}

IconPicture SystemCursor(int number)
{
    IconPicture cursor;
    // Only a listed number is taken over.
    for (int known :
         {IDC_ARROW, IDC_IBEAM, IDC_WAIT, IDC_SIZENWSE, IDC_SIZENESW, IDC_SIZEWE, IDC_SIZENS, IDC_SIZEALL}) {
        if (number == known)
            cursor.systemCursor = number;
    }
    return cursor;
}

} // namespace

CursorHandle LoadCursorA(ModuleHandle module, NameOrNumber name)
{
    return module ? LoadPicture(module, name, RT_CURSOR) : LoadSystemPicture(name.Number(), SystemCursor);
}

IconHandle LoadIconA(ModuleHandle module, NameOrNumber name)
{
    return module ? LoadPicture(module, name, RT_ICON) : LoadSystemPicture(name.Number(), DrawSystemIcon);
}

BitmapHandle LoadBitmapA(ModuleHandle module, NameOrNumber name)
{
    const ResourceHandle resource = FindResourceA(module, name, RT_BITMAP);
    if (!resource)
        return nullptr;
    const ResourceBytes bytes(module, resource);
    // The 32-bit bitmap has no use for opacity, so the picture is laid on white first.
    const PngPicture picture = ReadPngOnWhite(bytes.data, bytes.size);
    if (picture.size == PixelSize{})
        return nullptr;
    // CreateBitmap copies the rows, so the local picture may go afterwards.
    return CreateBitmap(picture.size.width, picture.size.height, 1, 32, picture.pixels.data());
}
