#include "App/Art/Picture/RasterArtList.h"

#include "App/Art/Art.h"
#include "App/System/Scratch.h"

#include <vector>

namespace {

struct Entry {
    Art* art;
    uint32_t operation;
};

// Those of suspended operations come first. It lasts as long as any art may.
std::vector<Entry>& RasterArtList = *new std::vector<Entry>;

bool EndsWithOwnEntry()
{
    return !RasterArtList.empty() && RasterArtList.back().operation == RunningOperation();
}

} // namespace

void EnterRasterArtList(Art& art)
{
    if (RunningOperation() == 0)
        return;
    SetRasterArtListProcedures(ReleaseRasterArtList, ForgetRasterArtList);
    RasterArtList.push_back({&art, RunningOperation()});
}

void LeaveRasterArtList(const Art& art)
{
    std::erase_if(RasterArtList, [&](const Entry& entry) { return entry.art == &art; });
}

void ReleaseRasterArtList()
{
    while (EndsWithOwnEntry())
        delete RasterArtList.back().art; // which leaves the list
}

void ForgetRasterArtList()
{
    while (EndsWithOwnEntry())
        RasterArtList.pop_back();
}
