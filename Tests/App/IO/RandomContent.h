#pragma once

#include "Tests/App/IO/FileFixtures.h"

#include <random>

class ArtPath;
class GObject;
class Surface3D;

// Everything that files can hold, the same for the same seed. Art lies on a page of 200 by 200. It needs
// FileSurroundings.
class RandomContent {
public:
    RandomContent(unsigned seed, PaintAttributeTable& attributes) : random(seed * 7919 + 1), attributes(attributes) {}

    void AddAttributes();
    void Fill(ArtList& art, int count);
    void Fill(Document3D& document, int count); // adds the attributes too

    bool hasText = true;
    bool hasInks = true;           // else all is gray, but for pictures of red, green and blue
    bool hasBrokenStrokes = false; // they come back as several paths

private:
    int Below(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    bool Chance(int percent) { return Below(100) < percent; }
    float Between(int least, int most) { return least + Below(100 * (most - least)) / 100.0f; }
    Point2D Place() { return {Between(30, 170), Between(30, 170)}; }
    Vector3 Position() { return {Between(-200, 200), Between(-200, 200), Between(-200, 200)}; }
    std::string Name();
    ColorValue Color();
    Matrix4 Placement();

    ArtPath* NewContour(const Point2D& center, float size, bool closed);
    Art* NewCompound();
    Art* NewText();
    Art* NewPicture();
    Art* NewGroup(int depth);
    Art* NewArt(int depth);
    ArtList* NewList();

    void MapArt(Surface3D& surface);
    GObject* NewSolid();
    void AddExtension(Object3D& object);
    Object3D* NewObject(int depth);

    std::minstd_rand random;
    PaintAttributeTable& attributes;
};
