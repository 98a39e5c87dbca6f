#pragma once

#include <string>
#include <vector>

class Art;
class ArtList;
class ColorValue;
class CommandWindow;
class Matrix4;
class Object3D;
class PaintAttributeTable;
class Surface3D;

// All that a window's document holds, written out. Paint is written as it looks, whatever its index.
class Snapshot {
public:
    // A file leaves out what only this session needs, and has patterns as shapes; the last compares drawings without
    // any.
    enum Extent { kWhole, kAsStored, kAsDrawn };

    Snapshot(CommandWindow& window, const PaintAttributeTable& attributes, Extent extent = kWhole);

    // Empty when both hold the same, with coordinates within rounding; otherwise where they first differ.
    std::string ContentDifference(const Snapshot& other) const;

    std::string selection;
    std::string fault; // what must never be: wrong parents, stale summaries, indexes outside the table

private:
    struct Line {
        std::string text;
        std::vector<float> numbers;
        float slack = 0.02f;    // besides a thousandth of each
        bool mayVanish = false; // what is too small for the decimals of a file

        bool IsLike(const Line& other) const;
    };

    void AddMaterial(int index);
    void Add(const ColorValue& color);
    void Add(const Object3D& object);
    void AddParts(const Object3D& object);
    void AddShownOn(const Surface3D& surface, const Matrix4& matrix);
    void AddRecord(const Object3D& object);
    void Add(const ArtList* list, bool isSelectable = false);
    void Add(const Art& art, bool isSelectable);
    void AddAsDrawn(const ArtList* list);
    void AddAsStored(const Art& art);
    std::string Paint(int index);

    const PaintAttributeTable* attributes;
    Extent extent;
    uint32_t stateAround = 0; // kArtHidden and kArtLocked, of what the art lies in
    std::vector<Line> lines;
};
