#pragma once

#include "PlugIns/Common/FormatShell/FormatShell.h"

extern const FormatPlugIn kRN3PlugIn;

// The texts of RN3.rc.
constexpr PlugInString kRN3Name = {100, 1}, kRN3Reading = {200, 1}, kRN3Writing = {200, 2};

KVErr RN3Check(FormatStream& file);
KVErr RN3Read(FormatStream& file);
KVErr RN3WriteImage(FormatStream& file); // as packed RGB
