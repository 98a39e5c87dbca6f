#pragma once

#include "App/Geometry/Point2D.h"

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

class ArtList;
struct RasterData;

// Pictures with as few pixels as they are shown with: who shows some and passes over others breaks thin lines. They
// are made when they are first drawn, and kept for the next time.
class ReducedPictures {
public:
    // From now on, those in this art are reduced, and no others are kept. Their pixels must stay as they are.
    void Follow(const ArtList& art);
    void Clear() { pictures.clear(); }

    // The picture itself when it isn't followed, can't be reduced, or is shown at about its own size or larger. `shown`
    // is the length of its sides on the device, in pixels.
    const RasterData& Get(const RasterData& picture, const Point2D& shown);

private:
    struct Release {
        void operator()(RasterData* data) const;
    };
    using Reference = std::unique_ptr<RasterData, Release>;
    struct Picture {
        Reference original;
        std::vector<Reference> reduced; // each to another size, the latest last
    };

    std::unordered_map<const RasterData*, Picture> pictures;
};

// Of the window that is being painted. Null at other times: in files and in print, each pixel counts.
inline ReducedPictures* paintedPictures = nullptr;

// Each pixel is the mean of those in its place, but lines are about as dark or light as they were. Null without memory,
// and for all but pictures of 32 bits.
RasterData* NewReducedPixels(const RasterData& pixels, int32_t width, int32_t height);
