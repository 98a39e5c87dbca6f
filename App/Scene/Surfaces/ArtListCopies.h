#pragma once

#include <map>

class ArtList;

// The sides of a solid share one list of mapped art. While one of these exists, so do the copies of the sides.
class ArtListCopies {
public:
    ArtListCopies();
    ~ArtListCopies();
    ArtListCopies(const ArtListCopies&) = delete;
    ArtListCopies& operator=(const ArtListCopies&) = delete;

    // With a reference for the caller; null without memory.
    static ArtList* CopyOf(const ArtList& source);

private:
    std::map<const ArtList*, ArtList*> copies; // with a reference each
    ArtListCopies* const around;
};
