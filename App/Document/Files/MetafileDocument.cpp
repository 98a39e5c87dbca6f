#include "App/Document/Files/MetafileDocument.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <istream>
#include <ostream>

// The plug-in finds the document as the current one.
static KVErr SendStream(DocumentWindow& document, FileFormatRegistry::List list, uint32_t option, std::ios& stream)
{
    const FileFormat* const format = application->fileFormatRegistry->FindFormat(list, kFileType3DMF);
    if (!format)
        return kLMStopped;
    const ScopedValue<Window*> current(application->currentWindow, &document);
    return format->Send(kLMGoSelector, "", option, nullptr, &stream);
}

static bool Report(KVErr answer, bool isStreamSound, int failure)
{
    const bool isDone = answer == kKVNoError && isStreamSound;
    if (!isDone && answer != kLMStopped)
        application->ErrorAlert(kStringsFailures, failure);
    return isDone;
}

bool Import3DMFViaPlugin(DocumentWindow& document, std::istream& stream)
{
    const KVErr answer = SendStream(document, FileFormatRegistry::kOpenable, kLMReadDocument, stream);
    return Report(answer, !stream.bad(), kFailureCannotOpen);
}

bool Write3DMFViaPlugin(DocumentWindow& document, std::ostream& stream)
{
    const KVErr answer = SendStream(document, FileFormatRegistry::kExportable, kLMWrite, stream);
    return Report(answer, !stream.flush().fail(), kFailureCannotWrite);
}
