#pragma once

#include "PlugIns/Common/PlugInStrings.h"

constexpr PlugInString kDraftName = {100, 1}, kDraftProgressText = {100, 2};

bool HoldsObjects(ZVObject* document);
void DraftReportError(); // that memory has run out
