/*
 * Reads and writes 3DMF by handing a stream to the plug-in format that is registered for it.
 * SendStream serves both directions, and its two callers turn the answer into their own kind of
 * result, with a stop by the user kept apart from a failure.
 */
#include "App/Document/Files/MetafileDocument.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <istream>
#include <ostream>

// The plug-in finds the document as the current one.
static KVErr SendStream(DocumentWindow& document, FileFormatRegistry::List list, uint32_t option, std::ios& stream)
{
    const FileFormat* const format = application->fileFormatRegistry->FindFormat(list, kFileType3DMF);
    if (!format)
        return kLMNotImplemented;
    // Needs its name: an unnamed object would end with this statement, before the plug-in is
    // called.
    const ScopedValue<Window*> current(application->currentWindow, &document);
    return format->Send(kLMGoSelector, "", option, nullptr, &stream);
}

bool Import3DMFViaPlugin(DocumentWindow& document, std::istream& stream)
{
    const KVErr answer = SendStream(document, FileFormatRegistry::kOpenable, kLMReadDocument, stream);
    // Asks for bad and not fail, because reading up to the end of a stream may set the fail bit
    // without any error.
    const bool isRead = answer == kKVNoError && !stream.bad();
    if (!isRead && answer != kLMStopped)
        application->ErrorAlert(kStringsFailures, kFailureCannotOpen);
    return isRead;
}

int Write3DMFViaPlugin(DocumentWindow& document, std::ostream& stream)
{
    const KVErr answer = SendStream(document, FileFormatRegistry::kExportable, kLMWrite, stream);
    if (answer == kLMStopped)
        return kFailUserCancel;
    // Flushed here so that a failure to write the last buffered bytes still counts.
    return answer == kKVNoError && !stream.flush().fail() ? kFailNone : kFailDiskFull;
}
