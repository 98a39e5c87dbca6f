#pragma once

#include "Platform/Gdi/Metafiles.h"

#include <functional>
#include <vector>

// The calls that drew it, each ready to be made again on another context.
struct MetafileRecord {
    std::vector<std::function<void(DeviceContext)>> calls;
    bool isComplete = true;
};
