/*
 * Files the formats of the host and of plug-ins into lists by what they can do, and passes file
 * messages to the plug-in of a format. AddHostFormats and Add fill the lists with copies, which
 * GetFormat finds by position and FindFormat by type. Send builds the message, and while it is
 * being handled, ArtOfFormatMessage gives the art it is about.
 */
#include "App/PlugIn/FileFormatRegistry.h"

#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/Core/KVPlugins.h"
#include "App/PlugIn/Core/KVSendMessage.h"
#include "Platform/Kernel/Files/ShortPath.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <string_view>
#include <utility>

static Art* artOfMessage = nullptr;

Art* ArtOfFormatMessage()
{
    return artOfMessage;
}

FileFormat::FileFormat(FourCharCode type, uint32_t options, std::string name, std::string extension, KVPlugin* plugin)
    : type(type),
      options(options),
      name(std::move(name)),
      extension(std::move(extension)),
      plugin(plugin)
{
}

KVErr FileFormat::Send(const char* selector, const std::string& path, uint32_t option, Art* art, std::ios* stream) const
{
    LMFileFormatMessage message;
    const ShortPath file(path, sizeof message.file.path);
    // An empty result for a path that is not empty means that no form of it fits the message, so
    // the plug-in is not called.
    if (file.Get().empty() && !path.empty())
        return kFormatPathTooLong;
    file.Get().copy(message.file.path, file.Get().size());
    // The handle is the stream if there is one, otherwise the format itself.
    message.handle = stream ? static_cast<void*>(stream) : const_cast<FileFormat*>(this);
    message.option = option;

    // The outer value is put back after the call, so a message sent while another is being handled
    // leaves the art of the first in place.
    Art* const outer = std::exchange(artOfMessage, art);
    KVErr answer = kKVNoError;
    const KVErr error = KVSendMessage(plugin, kLMFileFormatCaller, selector, &message, &answer);
    artOfMessage = outer;
    // A stop is not a failure, and neither is explained for other selectors; the answer is
    // returned all the same.
    if (answer && answer != kLMStopped && std::string_view(selector) == kLMGoSelector)
        KVExplain(plugin->spec, "failed: " + KVErrorText(answer));
    // An error of the sending comes first, as the plug-in may then not have answered at all.
    return error ? error : answer;
}

void FileFormatRegistry::AddHostFormats()
{
    const auto named = [](int text) { return LoadUIString(kStringsFileDialogs, text); };
    constexpr uint32_t kArtwork = kLMImport | kLMWrite, kDocument = kLMReadDocument | kLMSaveDocument;
    const FileFormat artwork(kFileTypeText, kArtwork, named(kFormatNameArtwork), "lm");
    const FileFormat document(kFileTypeZV3F, kDocument, named(kFormatNameDocument), "vsc");
    // This list is set directly and holds just these two. Add files by options and does not touch
    // it.
    lists[kDocumentChoice] = {artwork, document};
    // The order of these calls is the order within each list: the current document format comes
    // before the two older ones.
    Add(document);
    Add({kFileTypeZV3E, kDocument, named(kFormatNameVersion17), "vsc"});
    Add({kFileTypeZV3D, kDocument, named(kFormatNameVersion9), "vsc"});
    Add(artwork);
    Add({kFileTypeEps, kArtwork, named(kFormatNameEps), "eps"});
    Add({kFileTypeBitmap, kArtwork, named(kFormatNameBitmap), "bmp"});
}

void FileFormatRegistry::Add(const FileFormat& format)
{
    constexpr std::pair<uint32_t, List> kFiling[] = {
        {kLMImport | kLMPlace, kImportable},
        {kLMReadDocument, kOpenable},
        {kLMWrite, kExportable},
        {kLMSaveDocument, kSavable},
    };
    // Plug-ins are asked for whole documents in 3DMF alone.
    const bool isDocument = !format.GetPlugin() || format.GetType() == kFileType3DMF;
    for (const auto& [options, list] : kFiling) {
        // One matching option is enough, and a format with both import and place still enters the
        // importable list once. A plug-in's format of a type other than 3DMF that can read
        // documents and import is filed as importable but not as openable.
        if ((format.GetOptions() & options) && (isDocument || (list != kOpenable && list != kSavable)))
            lists[list].push_back(format);
    }
}

const FileFormat* FileFormatRegistry::GetFormat(List list, int32_t index) const
{
    // An index outside the list, such as -1 for no choice, gives null.
    return index >= 0 && index < std::ssize(lists[list]) ? &lists[list][index] : nullptr;
}

const FileFormat* FileFormatRegistry::FindFormat(List list, FourCharCode type) const
{
    // If several formats in the list share a type, the one added first is found.
    const auto found = std::ranges::find(lists[list], type, &FileFormat::GetType);
    return found == lists[list].end() ? nullptr : &*found;
}
