#include "App/System/Scratch.h"

#include "App/System/Allocation.h"
#include "App/System/BlockMgr.h"
#include "App/System/ScratchList.h"

#include <cassert>
#include <utility>

static unsigned scratchLevel = 0;
static unsigned suspendedLevel = 0;

static constinit BlockMgr trackingNodes(sizeof(TrackingNode), 300, 3000, BlockMgr::kOutsideScratch);
static TrackingNode* ScratchList = nullptr;

static void (*releaseRasterArtList)() = nullptr;
static void (*forgetRasterArtList)() = nullptr;

unsigned GetScratchLevel()
{
    return scratchLevel;
}

int BeginScratch()
{
    assert(suspendedLevel == 0 && "an operation can't begin while scratch mode is suspended");
    if (scratchLevel++ == 0) {
        ForEachPoolBeginScratch();
        trackingNodes.BeginScratch();
    }
    return 0;
}

void EndScratch()
{
    if (scratchLevel == 0 || --scratchLevel > 0)
        return;
    for (const TrackingNode* node = ScratchList; node; node = node->next)
        node->header->owner = nullptr;
    ScratchList = nullptr;
    trackingNodes.AbortScratch();
    if (forgetRasterArtList)
        forgetRasterArtList();
    ForEachPoolEndScratch();
}

void AbortScratch()
{
    if (scratchLevel == 0)
        return;
    if (releaseRasterArtList)
        releaseRasterArtList();
    while (ScratchList) {
        BlockHeader* header = ScratchList->header;
        LeaveScratchList(ScratchList);
        MemFree(header);
    }
    trackingNodes.AbortScratch();
    ForEachPoolAbortScratch();
    scratchLevel = 0;
}

void SuspendScratch()
{
    suspendedLevel = std::exchange(scratchLevel, 0);
    ForEachPoolSwapScratchLists();
}

void ResumeScratch()
{
    scratchLevel = std::exchange(suspendedLevel, 0);
    ForEachPoolSwapScratchLists();
}

void SetRasterArtListProcedures(void (*release)(), void (*forget)())
{
    releaseRasterArtList = release;
    forgetRasterArtList = forget;
}

TrackingNode* NewTrackingNode()
{
    return static_cast<TrackingNode*>(trackingNodes.Alloc());
}

void FreeTrackingNode(TrackingNode* node)
{
    trackingNodes.Free(node);
}

void EnterScratchList(TrackingNode* node, BlockHeader* header)
{
    *node = {nullptr, ScratchList, header};
    if (ScratchList)
        ScratchList->previous = node;
    ScratchList = node;
}

void LeaveScratchList(TrackingNode* node)
{
    (node->previous ? node->previous->next : ScratchList) = node->next;
    if (node->next)
        node->next->previous = node->previous;
    FreeTrackingNode(node);
}
