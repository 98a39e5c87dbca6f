#pragma once

#include <cstdint>
#include <list>
#include <vector>

struct RasterData;

// The pictures that were painted last for plug-ins. After most changes of a scene the same are wanted again, and large
// artwork takes far longer to paint than all else.
//
// A picture goes by the hash of all that was drawn for it, so it need not be told of any change.
class LatestPictures {
public:
    // False when there is none of that drawing. The pixels have the size that they had.
    bool CopyTo(RasterData& picture, uint64_t drawing);
    void Keep(const RasterData& picture, uint64_t drawing); // unless there is no memory
    void Clear();

private:
    // In artwork, most pixels are like the one before them: of equal ones in a row, one is kept, and their number.
    struct Entry {
        Entry(const RasterData& picture, uint64_t drawing);
        int64_t ByteCount() const;

        uint64_t drawing;
        int64_t pictureBytes;
        std::vector<uint32_t> pixels;
        std::vector<uint8_t> counts;
    };

    std::list<Entry> entries; // the last used first
    int64_t byteCount = 0;    // of all of them
};

inline LatestPictures latestPictures;
