#include "Platform/Shell/Exchange/Clipboard.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Platform/User/ScreenAccess.h"

#include <cstring>
#include <map>
#include <memory>
#include <strings.h>
#include <utility>
#include <vector>

namespace {

constexpr uint32_t kFirstRegisteredFormat = 0xC000;
constexpr char kPngType[] = "image/png", kBmpType[] = "image/bmp";

std::vector<std::string>& RegisteredNames()
{
    static auto& names = *new std::vector<std::string>;
    return names;
}

// The name that other programs know a format of the program's own by; empty for the others.
std::string NameOf(uint32_t format)
{
    const std::vector<std::string>& names = RegisteredNames();
    const size_t index = format - kFirstRegisteredFormat;
    return format >= kFirstRegisteredFormat && index < names.size() ? ToUtf8(names[index]) : "";
}

std::string LineEndsOfDesktop(const std::string& text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] != '\r')
            result += text[i];
        else if (i + 1 == text.size() || text[i + 1] != '\n')
            result += '\n';
    return result;
}

std::string LineEndsOfProgram(const std::string& text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n' && (i == 0 || text[i - 1] != '\r'))
            result += '\r';
        result += text[i];
    }
    return result;
}

class Clipboard {
public:
    bool Open(WindowHandle window);
    void Empty();
    void* Set(uint32_t format, void* handle);
    void* Get(uint32_t format);
    void Close();

    bool IsOpen() const { return isOpen; }

private:
    bool IsStillOurs() const;
    void FreeData();
    void* Find(uint32_t format) const;
    std::string OwnDib() const;
    std::string DesktopDib() const;
    void* Make(uint32_t format) const;
    std::vector<ClipboardItem> Items() const;

    bool isOpen = false;
    bool isOurs = false;    // `data` is what this program has put there
    bool isChanged = false; // and the others do not know it yet
    uint32_t number = 0;    // of the desktop's clipboard, when the data were offered or read
    WindowHandle owner = nullptr;
    std::map<uint32_t, void*> data; // by format; of another owner's only what was asked for
};

bool Clipboard::IsStillOurs() const
{
    return isOurs && number == CurrentScreen().ClipboardNumber() && (!owner || IsWindow(owner));
}

void Clipboard::FreeData()
{
    for (const auto& [format, handle] : std::exchange(data, {}))
        FreeClipboardData(format, handle);
}

bool Clipboard::Open(WindowHandle window)
{
    if (std::exchange(isOpen, true))
        return false;
    if (!IsStillOurs()) {
        // Decoding a picture takes long, so what another program offered is kept while it is on offer.
        const uint32_t now = CurrentScreen().ClipboardNumber();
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
    isOurs = isChanged = true;
}

void* Clipboard::Set(uint32_t format, void* handle)
{
    if (!handle)
        return nullptr;
    if (!isOurs)
        Empty(); // what another program put there can't be added to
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
    if (void* const dib = Find(CF_DIB))
        return BytesOf(static_cast<GlobalHandle>(dib));
    if (void* const bitmap = Find(CF_BITMAP))
        return DibOfBitmap(static_cast<BitmapHandle>(bitmap));
    const std::string picture = BytesOf(static_cast<GlobalHandle>(Find(CF_METAFILEPICT)));
    METAFILEPICT record;
    if (picture.size() < sizeof record)
        return {};
    std::memcpy(&record, picture.data(), sizeof record);
    return DibOfMetafile(record);
}

std::string Clipboard::DesktopDib() const
{
    const std::string dib = DibOfPng(CurrentScreen().ClipboardData(kPngType));
    return dib.empty() ? DibOfBmp(CurrentScreen().ClipboardData(kBmpType)) : dib;
}

// What was put there in another form.
void* Clipboard::Make(uint32_t format) const
{
    if (format == CF_DIB || format == CF_BITMAP) {
        const std::string dib = isOurs ? OwnDib() : DesktopDib();
        return dib.empty() ? nullptr : format == CF_DIB ? static_cast<void*>(BlockOf(dib)) : BitmapOfDib(dib);
    }
    const std::string type = format == CF_TEXT ? kTextType : NameOf(format);
    if (isOurs || type.empty())
        return nullptr;
    const std::string bytes = CurrentScreen().ClipboardData(type);
    if (bytes.empty())
        return nullptr;
    return BlockOf(format == CF_TEXT ? LineEndsOfProgram(FromUtf8(bytes)) + '\0' : bytes);
}

void* Clipboard::Get(uint32_t format)
{
    if (void* const found = Find(format))
        return found;
    void* const made = Make(format);
    if (made)
        data[format] = made;
    return made;
}

std::vector<ClipboardItem> Clipboard::Items() const
{
    std::vector<ClipboardItem> items;
    for (const auto& [format, handle] : data) {
        const std::string name = NameOf(format);
        if (format != CF_TEXT && name.empty())
            continue;
        const std::string bytes = BytesOf(static_cast<GlobalHandle>(handle));
        if (format == CF_TEXT)
            items.push_back({kTextType, ToUtf8(LineEndsOfDesktop(bytes.c_str()))});
        else
            items.push_back({name, bytes});
    }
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
    if (!std::exchange(isChanged, false))
        return;
    PlatformScreen& screen = CurrentScreen();
    number = screen.ClipboardNumber() + 1; // unless another program comes between
    screen.OfferClipboard(Items());
}

Clipboard& TheClipboard()
{
    static auto& clipboard = *new Clipboard;
    return clipboard;
}

} // namespace

uint32_t RegisterClipboardFormatA(const char* name)
{
    std::vector<std::string>& names = RegisteredNames();
    size_t index = 0;
    while (index < names.size() && strcasecmp(names[index].c_str(), name) != 0)
        ++index;
    if (index == names.size())
        names.emplace_back(name);
    return kFirstRegisteredFormat + static_cast<uint32_t>(index);
}

uint32_t GetClipboardSequenceNumber()
{
    return CurrentScreen().ClipboardNumber();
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
