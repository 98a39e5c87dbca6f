/*
 * Asks the host whether a document has children, and reports exhausted memory.
 */
#include "PlugIns/Draft/DraftHost.h"

#include "PlugIns/Common/HostView.h"

bool HoldsObjects(ZVObject* document)
{
    return Objects().group->GroupCountChildren(document) > 0;
}

void DraftReportError()
{
    ShowFailure(kHostHasNoMemory);
}
