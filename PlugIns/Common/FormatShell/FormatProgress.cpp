/*
 * Shows the host's progress display and busy cursor from construction to destruction, so a caller
 * that returns early on an error or a cancel still ends both. Reach moves the bar between 0 and
 * the total and asks about the cancel.
 */
#include "PlugIns/Common/FormatShell/FormatProgress.h"

constexpr int32_t kHostProgressStrings = 265, kHostFileStatus = 4;

FormatProgress::FormatProgress(PlugInString text, int32_t total)
{
    // A named string, as the pointer passed to SetText must stay valid during that call.
    const std::string ownText = TextOf(text);
    const auto& progress = Host<ZVProgressSuite>();
    progress.Begin();
    progress.BeginBusyCursor();
    char status[256] = "";
    progress.LoadString(status, kHostProgressStrings, kHostFileStatus);
    progress.SetStatus(status);
    progress.SetText(ownText.c_str());
    progress.SetTotal(total);
    progress.SetValue(0);
    progress.SpinBusyCursor();
}

FormatProgress::~FormatProgress()
{
    Host<ZVProgressSuite>().End();
    Host<ZVProgressSuite>().EndBusyCursor();
}

KVErr FormatProgress::Reach(int32_t value)
{
    Host<ZVProgressSuite>().SetValue(value);
    Host<ZVProgressSuite>().SpinBusyCursor();
    return Host<ZVProgressSuite>().TestCancel() ? kLMStopped : kKVNoError;
}
