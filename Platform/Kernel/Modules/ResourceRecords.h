#pragma once

#include "Platform/Kernel/Parameters.h"

#include <cstddef>
#include <cstring>
#include <string>

// What the resource compiler writes and the areas read. Numbers are little-endian and unaligned, texts end with a NUL.
//
// RT_STRING       one resource for each text, under its number: the characters, without a NUL.
// RT_BITMAP       a PNG.
// RT_ICON         a PNG with its alpha channel.
// RT_CURSOR       int16 x, int16 y of the hot spot, then a PNG as for icons.
// RT_RCDATA       bytes as the source lists them.
// RT_ACCELERATOR  records of uint16 flags, uint16 key, uint16 command, uint16 0.
// RT_MENU         items; after one with MF_POPUP come the items of its submenu; MF_END marks the last of each menu:
//                 uint16 flags, uint16 command id (of a submenu 0), text.
// RT_DIALOG       uint32 style, uint32 extended style, int16 x, y, width, height in dialog units, uint16 controls,
//                 class name (empty: the system's dialog class), title, uint16 font size in points, font name;
//                 then for each control uint32 style, uint32 extended style, int16 x, y, width, height, uint16 id,
//                 class name, text. WS_CHILD and WS_VISIBLE are written out.

constexpr uint16_t FVIRTKEY = 1, FNOINVERT = 2, FSHIFT = 4, FCONTROL = 8, FALT = 0x10; // accelerator flags

// A dialog unit is a quarter of the width and an eighth of the height of an average character of the dialog font,
// which is the same on every desktop, so that layouts are too.
constexpr int32_t kDialogCharWidth = 6, kDialogCharHeight = 13;

constexpr int32_t DialogUnitsToPixelsX(int32_t units)
{
    return (units * kDialogCharWidth + 2) / 4;
}

constexpr int32_t DialogUnitsToPixelsY(int32_t units)
{
    return (units * kDialogCharHeight + 4) / 8;
}

// Reads one field after the other; past the end everything is 0 and IsGood answers false.
class RecordReader {
public:
    RecordReader(const void* data, size_t size) : next(static_cast<const char*>(data)), end(next + size) {}

    uint16_t Word() { return Number<uint16_t>(); }
    int32_t SignedWord() { return Number<int16_t>(); }
    uint32_t LongWord() { return Number<uint32_t>(); }

    std::string Text()
    {
        const void* stop = next == end ? nullptr : std::memchr(next, 0, end - next);
        if (!stop) {
            Fail();
            return {};
        }
        const std::string text(next, static_cast<const char*>(stop));
        next += text.size() + 1;
        return text;
    }

    bool IsAtEnd() const { return next == end; }
    bool IsGood() const { return good; }

private:
    template<class T>
    T Number()
    {
        if (static_cast<size_t>(end - next) < sizeof(T)) {
            Fail();
            return 0;
        }
        T value;
        std::memcpy(&value, next, sizeof value);
        next += sizeof value;
        return value;
    }

    void Fail()
    {
        good = false;
        next = end;
    }

    const char* next;
    const char* end;
    bool good = true;
};
