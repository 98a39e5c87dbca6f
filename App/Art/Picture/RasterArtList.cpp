#include "App/Art/Picture/RasterArtList.h"

#include "App/Art/Art.h"
#include "App/Art/ObjectAge.h"

// Its array belongs to the operation too.
static PtrList<Art> RasterArtList;

void EnterRasterArtList(Art& art)
{
    if (RunningOperation() != 0)
        RasterArtList.Append(&art);
}

void LeaveRasterArtList(const Art& art)
{
    for (int32_t i = RasterArtList.Count() - 1; i >= 0; --i)
        if (RasterArtList[i] == &art) {
            RasterArtList.SetCursor(i);
            RasterArtList.RemoveAtCursor();
        }
}

void ReleaseRasterArtList()
{
    while (!RasterArtList.IsEmpty())
        delete RasterArtList[RasterArtList.Count() - 1]; // which leaves the list
    RasterArtList.Clear();
}

void ForgetRasterArtList()
{
    RasterArtList.Clear();
}
