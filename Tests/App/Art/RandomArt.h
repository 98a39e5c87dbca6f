#pragma once

#include "App/Art/Artwork.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"

#include <random>

class ArtPath;

// Trees of art with everything that they can hold, the same for the same seed. They lie on a page of 100 by 100.
class RandomArt {
public:
    explicit RandomArt(unsigned seed);

    int Below(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    bool Chance(int percent) { return Below(100) < percent; }
    float Coordinate() { return static_cast<float>(Below(1000)) / 10; }

    ArtPath* NewPath(); // closed or open, straight or curved
    ArtPath* NewClosedPath();
    Art* NewArt(int depth);
    ArtGroup* NewGroup(int depth);
    void Fill(ArtComplex& container, int count, int depth);
    Art& Pick(ArtComplex& root); // any object below it

    PaintAttributeTable table;
    // What may be in the trees.
    bool hasStrokes = true;
    bool hasPictures = true;
    bool hasLocks = true;
    bool hasGuides = true;
    bool hasClippingGroups = true;
    bool hasCrossings = false; // contours that cross themselves, or others of their compound

private:
    Art* NewCompound();
    Art* NewText();
    Art* NewPicture();
    ArtPath* NewContour(float x, float y, float size);
    ArtPath* NewPentagram(float x, float y, float size);

    FakeFontLibrary fonts; // of the texts
    std::minstd_rand random;
    int32_t fills = 0;
};
