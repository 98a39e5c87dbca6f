/*
 * Gives the scene, the view and the view type their string numbers and two small host calls.
 */
#pragma once

#include "PlugIns/Common/HostView.h"

constexpr PlugInString kDraftName = {100, 1}, kDraftProgressText = {100, 2};

inline bool HoldsObjects(ZVObject* document)
{
    return Objects().group->GroupCountChildren(document) > 0;
}

inline void DraftReportError() // that memory has run out
{
    ShowFailure(kHostHasNoMemory);
}
