#pragma once

#include "App/Scene/Objects/Scene3D.h"

class Art;

// Removes the attributes that nothing in a scene uses, and renumbers the others. Unless it is committed, all is as it
// was at the end; until then nobody else may change what is painted, or the table.
class AttributeCompaction {
public:
    AttributeCompaction(Scene3D& scene, DocumentWindow* window, bool keepCurrent); // see Scene3D::CompactAttributes
    AttributeCompaction(const AttributeCompaction&) = delete;
    AttributeCompaction& operator=(const AttributeCompaction&) = delete;
    ~AttributeCompaction();

    bool IsPossible() const { return isPossible; } // false without memory: then nothing was changed
    void Commit();

private:
    bool Run(DocumentWindow* window, bool keepCurrent);
    int FindOtherArt(DocumentWindow* window);
    int CollectIndexes();
    void GiveIndexes(IntList& indexes); // in the order in which they were collected

    Scene3D& scene;
    PaintAttributeTable* const table;
    PtrList<Art> otherArt; // of patterns, of object windows, and what generators keep besides
    bool isPossible = true;

    // How it was, while it can be taken back
    PtrList<PaintAttribute> entriesBefore;
    IntList indexesBefore;
    int32_t currentBefore = 0;
};
