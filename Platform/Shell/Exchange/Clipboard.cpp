/*
 * Keeps the program's side of the desktop's clipboard in one object. Handles put there stay in a
 * map by format; Close offers them to the desktop under its types. What another program offers is
 * fetched and converted only when Get asks for it, and is kept in the same map. Open decides
 * whether the map still holds good by comparing the desktop's clipboard number with the remembered
 * one. Apart from asking what is on offer, everything has to happen between Open and Close.
 */
#include "Platform/Shell/Exchange/Clipboard.h"

#include "Platform/Kernel/LastError.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Platform/Shell/Exchange/DesktopFormats.h"
#include "Platform/User/Input/PastedData.h"
#include "Platform/User/ScreenAccess.h"

#include <algorithm>
#include <map>
#include <memory>
#include <utility>
#include <vector>

namespace {

class Clipboard {
public:
    bool Open(WindowHandle window);
    void Empty();
    void* Set(uint32_t format, void* handle);
    void* Get(uint32_t format);
    void Close();

    bool IsOpen() const { return isOpen; }
    bool Offers(uint32_t format) const;

private:
    bool IsStillOurs() const;
    void FreeData();
    void* Find(uint32_t format) const;
    std::string OwnDib() const;
    void* Make(uint32_t format);
    std::vector<ClipboardItem> Items() const;

    bool isOpen = false;
    bool isOurs = false;    // `data` is what this program has put there
    bool isChanged = false; // and the others do not know it yet
    uint32_t number = 0;    // of the desktop's clipboard, when the data were offered or read
    WindowHandle owner = nullptr;
    std::map<uint32_t, void*> data; // by format; of another owner's only what was asked for
    PastedData pasted;              // since it was opened
};

bool Clipboard::IsStillOurs() const
{
    // Another number means that somebody has put something there since. Data set under a window
    // also stop counting as ours when that window is gone; a null owner skips this test.
    return isOurs && number == CurrentScreen().ClipboardNumber() && (!owner || IsWindow(owner));
}

void Clipboard::FreeData()
{
    // The map is empty before the first handle is freed, so no freed handle can be found in it.
    for (const auto& [format, handle] : std::exchange(data, {}))
        FreeClipboardData(format, handle);
}

bool Clipboard::Open(WindowHandle window)
{
    if (std::exchange(isOpen, true))
        return false;
    pasted = {};
    if (!IsStillOurs()) {
        // Decoding a picture takes long, so what another program offered is kept while it is on offer.
        const uint32_t now = CurrentScreen().ClipboardNumber();
        // With 7 remembered and 7 now, what was read from another program stays; with 8 it is
        // freed. Our own data that no longer count as ours go in either case.
        if (std::exchange(number, now) != now || isOurs)
            FreeData();
        isOurs = false;
        owner = window;
    }
    return true;
}

void Clipboard::Empty()
{
    FreeData();
    // Marked as changed even with nothing in it, so that closing right after this offers an empty
    // clipboard to the others.
    isOurs = isChanged = true;
}

void* Clipboard::Set(uint32_t format, void* handle)
{
    if (!handle)
        return nullptr;
    if (!isOurs)
        Empty(); // what another program put there can't be added to
    // Setting the same handle again must not free it, as it is stored once more below.
    if (const auto before = data.find(format); before != data.end() && before->second != handle)
        FreeClipboardData(format, before->second);
    isChanged = true;
    return data[format] = handle;
}

void* Clipboard::Find(uint32_t format) const
{
    const auto found = data.find(format);
    return found == data.end() ? nullptr : found->second;
}

std::string Clipboard::OwnDib() const
{
    // The first of these that is there decides. The metafile comes last, since it has to be drawn
    // to become pixels.
    for (const uint32_t format : {CF_DIB, CF_BITMAP, CF_METAFILEPICT})
        if (void* const picture = Find(format))
            return DibOfHandle(format, picture);
    return {};
}

// What was put there in another form.
void* Clipboard::Make(uint32_t format)
{
    if (!isOurs)
        return HandleFromDesktop(format, [this](const std::string& type) { return pasted.Read(type); });
    // Of our own data only pictures are converted; any other format is there as it was put or not
    // at all.
    return format == CF_DIB || format == CF_BITMAP ? HandleOfDib(format, OwnDib()) : nullptr;
}

bool Clipboard::Offers(uint32_t format) const
{
    if (IsStillOurs())
        return Find(format) || ((format == CF_DIB || format == CF_BITMAP) && !OwnDib().empty());
    const std::vector<uint16_t> formats = FormatsOfTypes(CurrentScreen().ClipboardTypes());
    return std::ranges::find(formats, format) != formats.end();
}

void* Clipboard::Get(uint32_t format)
{
    if (void* const found = Find(format))
        return found;
    void* const made = Make(format);
    // Only a success is kept. After a failure the next call tries again, and the last error tells
    // how the reading went.
    if (made)
        data[format] = made;
    else
        SetLastError(pasted.Failure());
    return made;
}

std::vector<ClipboardItem> Clipboard::Items() const
{
    std::vector<ClipboardItem> items;
    for (const auto& [format, handle] : data)
        for (const std::string& type : TypesOfFormat(format))
            if (type != kPngType && type != kBmpType)
                items.push_back({type, HandleForDesktop(format, handle, type)});
    // Large pictures take their time, and often nobody asks for them.
    if (const auto dib = std::make_shared<const std::string>(OwnDib()); !dib->empty()) {
        items.push_back({.type = kPngType, .make = [dib] { return PngOfDib(*dib); }});
        items.push_back({.type = kBmpType, .make = [dib] { return BmpOfDib(*dib); }});
    }
    return items;
}

void Clipboard::Close()
{
    isOpen = false;
    // Without a change nothing is offered: a program that only reads must not take the clipboard
    // from its owner.
    if (!std::exchange(isChanged, false))
        return;
    PlatformScreen& screen = CurrentScreen();
    // Offering raises the number by one: 7 now means that ours will be 8. If another program gets
    // in first, the number moves past 8 and the data stop counting as ours.
    number = screen.ClipboardNumber() + 1; // unless another program comes between
    screen.OfferClipboard(Items());
}

Clipboard& TheClipboard()
{
    // It is never deleted, so code that runs while the program ends can still use it.
    static auto& clipboard = *new Clipboard;
    return clipboard;
}

} // namespace

uint32_t GetClipboardSequenceNumber()
{
    return CurrentScreen().ClipboardNumber();
}

bool IsClipboardFormatAvailable(uint32_t format)
{
    return TheClipboard().Offers(format);
}

bool IsClipboardSilent()
{
    return CurrentScreen().IsClipboardSilent();
}

bool OpenClipboard(WindowHandle owner)
{
    return TheClipboard().Open(owner);
}

bool EmptyClipboard()
{
    if (!TheClipboard().IsOpen())
        return false;
    TheClipboard().Empty();
    return true;
}

void* SetClipboardData(uint32_t format, void* data)
{
    return TheClipboard().IsOpen() ? TheClipboard().Set(format, data) : nullptr;
}

void* GetClipboardData(uint32_t format)
{
    return TheClipboard().IsOpen() ? TheClipboard().Get(format) : nullptr;
}

bool CloseClipboard()
{
    if (!TheClipboard().IsOpen())
        return false;
    TheClipboard().Close();
    return true;
}
