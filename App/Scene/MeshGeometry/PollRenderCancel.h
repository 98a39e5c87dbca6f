#pragma once

#include "App/Art/UserInterface.h"
#include "App/System/Failure.h"

#include <source_location>

// Raises the cancel failure when the user has given up.
inline void PollRenderCancel(std::source_location place = std::source_location::current())
{
    if (userInterface->ProgressPollCancel())
        RaiseFailure(place.file_name(), static_cast<int>(place.line()), kFailUserCancel);
}
