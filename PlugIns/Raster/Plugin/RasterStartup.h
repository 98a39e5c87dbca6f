#pragma once

#include "PlugIns/Interface/KVMessages.h"

// Gives the library the host's memory, and the host the view type.
KVErr RasterStartup(const KVMessageHeader& message);
