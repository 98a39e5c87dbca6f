#pragma once

#include <utility>
#include <vector>

class ArtList;
class RasterArt;
struct RasterData;

// While it lives, the pictures of a list have as few pixels as they are shown with: who shows some and passes over
// others breaks thin lines. Without memory they stay as they are.
class ReducedPictures {
public:
    ReducedPictures(const ArtList& art, double share); // of their width and height, below 1
    ReducedPictures(const ReducedPictures&) = delete;
    ~ReducedPictures();

private:
    std::vector<std::pair<RasterArt*, RasterData*>> originals;
};

// Each pixel is the mean of those in its place, but lines are about as dark or light as they were. Null without memory,
// and for all but pictures of 32 bits.
RasterData* NewReducedPixels(const RasterData& pixels, double share);
