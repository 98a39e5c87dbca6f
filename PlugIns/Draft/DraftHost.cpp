#include "PlugIns/Draft/DraftHost.h"

void DraftReportError()
{
    constexpr PlugInString kNoMemory = {153, 9}; // the host's
    constexpr uint16_t kAlert = 811;
    Host<ZVVDIUtilSuite>().ShowAlert(kAlert, TextOf(kNoMemory, nullptr).c_str(), 1);
}
