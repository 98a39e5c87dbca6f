#include "PlugIns/Common/FormatShell/FormatProgress.h"

constexpr int32_t kHostProgressStrings = 265, kHostFileStatus = 4;

FormatProgress::FormatProgress(PlugInString text, int32_t total)
{
    const std::string ownText = formatHost.Text(text);
    const auto& progress = formatHost.progress;
    progress->Begin();
    progress->BeginBusyCursor();
    char status[256] = "";
    progress->LoadString(status, kHostProgressStrings, kHostFileStatus);
    progress->SetStatus(status);
    progress->SetText(ownText.c_str());
    progress->SetTotal(total);
    progress->SetValue(0);
    progress->SpinBusyCursor();
}

FormatProgress::~FormatProgress()
{
    formatHost.progress->End();
    formatHost.progress->EndBusyCursor();
}

KVErr FormatProgress::Reach(int32_t value)
{
    formatHost.progress->SetValue(value);
    formatHost.progress->SpinBusyCursor();
    return formatHost.progress->TestCancel() ? kLMStopped : kKVNoError;
}
