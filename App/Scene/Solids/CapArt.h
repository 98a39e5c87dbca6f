#pragma once

#include "App/Art/Art.h"

#include <memory>

class ArtPath;
class Surface3D;

// The art's attribute, or 0 when that paints with a pattern, which surfaces cannot show.
int32_t PickAttrIndex(const Art& art);

// What caps show of the art that a solid is made of: its picture, or the tiles of its pattern. A solid with such
// caps gets attribute 0. Sets the notices, and runs inside a FailureTrap.
class CapArt {
public:
    void TakePicture(const ArtPath& outline); // if it is one
    void TakePattern(Art& item);              // if it has one; in place of a picture

    bool IsEmpty() const { return !shown; }
    void PutOn(Surface3D& cap) const; // copies, which fill its frame

private:
    std::unique_ptr<Art> shown;
    const Art* drawn = nullptr; // what the tiles are made from
};
