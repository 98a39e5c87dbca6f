#include "App/System/Scratch.h"

#include "App/System/Allocation.h"
#include "App/System/BlockMgr.h"
#include "App/System/Failure.h"
#include "App/System/ScratchList.h"

static uint32_t operationsBegun = 0;

static constinit BlockMgr trackingNodes(sizeof(TrackingNode), 300, 3000, BlockMgr::kOutsideScratch);
static TrackingNode* ScratchList = nullptr; // the newest first, so those of suspended operations come last

static void (*releaseRasterArtList)() = nullptr;
static void (*forgetRasterArtList)() = nullptr;

int BeginScratch()
{
    if (scratchState.level++ == 0)
        scratchState.operation = ++operationsBegun;
    return 0;
}

// Null when the running operation has no block left.
static BlockHeader* TakeOffScratchList()
{
    if (!ScratchList || ScratchList->operation != RunningOperation())
        return nullptr;
    BlockHeader* const header = ScratchList->header;
    LeaveScratchList(ScratchList);
    return header;
}

void EndScratch()
{
    if (scratchState.level == 0 || --scratchState.level > 0)
        return;
    if (forgetRasterArtList)
        forgetRasterArtList();
    while (BlockHeader* const header = TakeOffScratchList())
        header->owner = nullptr;
    scratchState = {};
}

void AbortScratch()
{
    if (scratchState.level == 0)
        return;
    if (releaseRasterArtList)
        releaseRasterArtList();
    while (BlockHeader* const header = TakeOffScratchList())
        MemFree(header);
    FreeElementsOfOperation(RunningOperation());
    scratchState = {};
}

void SetRasterArtListProcedures(void (*release)(), void (*forget)())
{
    releaseRasterArtList = release;
    forgetRasterArtList = forget;
}

TrackingNode* NewTrackingNode()
{
    void* const node = trackingNodes.Alloc();
    if (!node)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return static_cast<TrackingNode*>(node);
}

void FreeTrackingNode(TrackingNode* node)
{
    trackingNodes.Free(node);
}

void EnterScratchList(TrackingNode* node, BlockHeader* header)
{
    *node = {nullptr, ScratchList, header, RunningOperation()};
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
