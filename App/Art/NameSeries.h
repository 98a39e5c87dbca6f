#pragma once

#include "App/Art/Artwork.h"

#include <string>
#include <unordered_map>
#include <unordered_set>

// Free names for many new objects, with one look at the artwork. While it exists, nothing else there is to be named.
class NameSeries {
public:
    explicit NameSeries(Artwork& artwork) : artwork(artwork) { artwork.nameSeries = this; }
    ~NameSeries() { artwork.nameSeries = nullptr; }
    NameSeries(const NameSeries&) = delete;
    NameSeries& operator=(const NameSeries&) = delete;

    std::string Next(int text); // an ObjectNameText

private:
    void Collect(const ArtList& list);

    Artwork& artwork;
    std::unordered_set<std::string> inUse;
    std::unordered_map<int, std::string> latest; // by text
};
