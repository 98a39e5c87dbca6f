/*
 * Numbers the running operation one above the count of finished ones, which aborting and ending
 * both raise; 0 means none is running.
 */
#include "App/Art/ObjectAge.h"

#include "App/Art/Picture/RasterArtList.h"

static uint32_t finishedOperations = 0;

static void AbortOperation()
{
    ReleaseRasterArtList();
    ++finishedOperations;
}

static void EndOperation()
{
    ForgetRasterArtList();
    ++finishedOperations;
}

uint32_t RunningOperation()
{
    if (GetScratchLevel() == 0)
        return 0;
    SetRasterArtListProcedures(AbortOperation, EndOperation);
    return finishedOperations + 1;
}
