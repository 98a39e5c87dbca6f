#pragma once

#include <string>
#include <vector>

class Art;
class ArtList;
class Object3D;
class PaintAttributeTable;
class TestWindow;

// All that a window's document holds, written out. Paint is written as it looks, whatever its index.
class Snapshot {
public:
    Snapshot(TestWindow& window, const PaintAttributeTable& attributes);

    // Empty when both hold the same, with coordinates within rounding; otherwise where they first differ.
    std::string ContentDifference(const Snapshot& other) const;

    std::string selection;
    std::string fault; // what must never be: wrong parents, stale summaries, indexes outside the table

private:
    struct Line {
        std::string text;
        std::vector<float> numbers;
    };

    void Add(const Object3D& object);
    void AddParts(const Object3D& object);
    void AddRecord(const Object3D& object);
    void Add(const ArtList* list, bool isSelectable = false);
    void Add(const Art& art, bool isSelectable);
    std::string Paint(int index);

    const PaintAttributeTable* attributes;
    std::vector<Line> lines;
};
