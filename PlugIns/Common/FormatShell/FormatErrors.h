#pragma once

#include "PlugIns/Interface/LMSuites.h"

// What picture formats answer beside the host's codes and the system's.
constexpr KVErr kFormatUnreadable = FourCC("FMT?");
constexpr KVErr kFormatBadDepth = FourCC("RBIT");
constexpr KVErr kFormatBadKind = FourCC("RTYP");
