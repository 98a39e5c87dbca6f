#include "PlugIns/Draft/DraftHost.h"

#include "PlugIns/Interface/ZVServiceSuites.h"

constexpr int32_t kLongestText = 256;

std::string LoadDraftString(DraftString string)
{
    constexpr int32_t kOwnStrings = 100;
    char text[kLongestText] = "";
    Host<ZVVDIUtilSuite>().LoadPluginString(DraftPlugin, kOwnStrings, string, text, sizeof text);
    return text;
}

void DraftReportError()
{
    constexpr int32_t kHostFailures = 153, kNoMemory = 9;
    constexpr uint16_t kAlert = 811;
    char text[kLongestText] = "";
    Host<ZVVDIUtilSuite>().LoadPluginString(nullptr, kHostFailures, kNoMemory, text, sizeof text);
    Host<ZVVDIUtilSuite>().ShowAlert(kAlert, text, 1);
}
