#pragma once

#include "PlugIns/Common/PlugInStrings.h"
#include "PlugIns/Interface/LMSuites.h"

// The progress display and the busy cursor, for as long as it exists.
class FormatProgress {
public:
    FormatProgress(PlugInString text, int32_t total);
    FormatProgress(const FormatProgress&) = delete;
    FormatProgress& operator=(const FormatProgress&) = delete;
    ~FormatProgress();

    [[nodiscard]] KVErr Reach(int32_t value); // kLMStopped once the user has cancelled
};
