/*
 * Translates between clipboard format numbers with their handles and the MIME types with plain
 * bytes that other programs use. TypesOfFormat and FormatsOfTypes map the names in both
 * directions, while HandleFromDesktop and HandleForDesktop convert the contents. Pictures pass
 * through a packed DIB on the way, text changes its encoding and line ends, and registered formats
 * pass as unchanged bytes. The list of registered names is shared state, and a registered format's
 * number is its place in that list plus 0xC000.
 */
#include "Platform/Shell/Exchange/DesktopFormats.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"

#include <algorithm>
#include <cstring>
#include <strings.h>

namespace {

constexpr uint32_t kFirstRegisteredFormat = 0xC000;

// Names are only appended, so a number once given keeps its meaning. The list is never destroyed,
// which keeps it usable while static objects are torn down.
std::vector<std::string>& RegisteredNames()
{
    static auto& names = *new std::vector<std::string>;
    return names;
}

bool IsPicture(uint32_t format)
{
    return format == CF_DIB || format == CF_BITMAP || format == CF_METAFILEPICT;
}

// A CR before an LF is dropped and a lone CR becomes an LF: "a\r\nb\rc" turns into "a\nb\nc".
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
        // An LF that already follows a CR is left alone, so "\r\n" does not become "\r\r\n".
        if (text[i] == '\n' && (i == 0 || text[i - 1] != '\r'))
            result += '\r';
        result += text[i];
    }
    return result;
}

} // namespace

uint32_t RegisterClipboardFormatA(const char* name)
{
    std::vector<std::string>& names = RegisteredNames();
    size_t index = 0;
    // Case does not matter here, and the spelling registered first is the one that other programs
    // see.
    while (index < names.size() && strcasecmp(names[index].c_str(), name) != 0)
        ++index;
    if (index == names.size())
        names.emplace_back(name);
    return kFirstRegisteredFormat + static_cast<uint32_t>(index);
}

// Empty unless it is a registered one.
static std::string NameOfFormat(uint32_t format)
{
    const std::vector<std::string>& names = RegisteredNames();
    const size_t index = format - kFirstRegisteredFormat;
    return format >= kFirstRegisteredFormat && index < names.size() ? ToUtf8(names[index]) : "";
}

std::vector<std::string> TypesOfFormat(uint32_t format)
{
    if (IsPicture(format))
        return {kPngType, kBmpType};
    const std::string type = format == CF_TEXT ? kTextType : NameOfFormat(format);
    return type.empty() ? std::vector<std::string>() : std::vector{type};
}

std::vector<uint16_t> FormatsOfTypes(const std::vector<std::string>& types)
{
    std::vector<uint16_t> formats;
    for (const std::string& type : types)
        for (uint32_t index = 0; index < RegisteredNames().size(); ++index)
            if (type == NameOfFormat(kFirstRegisteredFormat + index))
                formats.push_back(static_cast<uint16_t>(kFirstRegisteredFormat + index));
    // One picture type yields both CF_DIB and CF_BITMAP. CF_METAFILEPICT is left out because
    // HandleFromDesktop cannot make one.
    for (const uint32_t format : {CF_DIB, CF_BITMAP, CF_TEXT})
        if (std::ranges::find_first_of(types, TypesOfFormat(format)) != types.end())
            formats.push_back(static_cast<uint16_t>(format));
    return formats;
}

void* HandleFromDesktop(uint32_t format, const std::function<std::string(const std::string& type)>& read)
{
    if (format == CF_DIB || format == CF_BITMAP) {
        // BMP is read only when the PNG is absent or gives no DIB.
        const std::string dib = DibOfPng(read(kPngType));
        return HandleOfDib(format, dib.empty() ? DibOfBmp(read(kBmpType)) : dib);
    }
    const std::string type = format == CF_TEXT ? kTextType : NameOfFormat(format);
    const std::string bytes = type.empty() ? "" : read(type);
    if (bytes.empty())
        return nullptr;
    return BlockOf(format == CF_TEXT ? LineEndsOfProgram(NearestFromUtf8(bytes)) + '\0' : bytes);
}

void* HandleOfDib(uint32_t format, const std::string& dib)
{
    return dib.empty() ? nullptr : format == CF_DIB ? static_cast<void*>(BlockOf(dib)) : BitmapOfDib(dib);
}

std::string DibOfHandle(uint32_t format, void* picture)
{
    if (format == CF_BITMAP)
        return DibOfBitmap(static_cast<BitmapHandle>(picture));
    const std::string bytes = BytesOf(static_cast<GlobalHandle>(picture));
    if (format == CF_DIB)
        return bytes;
    METAFILEPICT record;
    if (bytes.size() < sizeof record)
        return {};
    std::memcpy(&record, bytes.data(), sizeof record);
    return DibOfMetafile(record);
}

std::string HandleForDesktop(uint32_t format, void* handle, const std::string& type)
{
    if (IsPicture(format))
        return (type == kPngType ? PngOfDib : BmpOfDib)(DibOfHandle(format, handle));
    const std::string bytes = BytesOf(static_cast<GlobalHandle>(handle));
    // c_str() ends the text at its first NUL, since the block may be longer than the text in it.
    return format == CF_TEXT ? ToUtf8(LineEndsOfDesktop(bytes.c_str())) : bytes;
}
