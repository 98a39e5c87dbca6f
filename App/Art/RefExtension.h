#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/ObjectExtension.h"

#include <memory>

// How an object was extruded.
class RefExtension : public ObjectExtension {
public:
    explicit RefExtension(int32_t setting1 = 0) : ObjectExtension(kGeneratorExtrude), setting1(setting1) {}

    RefExtension* Clone() const override;

    int CollectAttrIndexes(IntList& list) const override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes) override;
    void ShiftAttrIndexes(int32_t delta) override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index) override;
    ArtList* GetDrawnArt() const override { return memoryList.get(); }

    int32_t setting1;
    int32_t setting2 = 0;
    float depth = 0;
    // Any of these may be null.
    std::unique_ptr<ArtList> artList; // what was extruded
    std::unique_ptr<Art> art;
    std::unique_ptr<ArtList> memoryList; // the same as it was drawn, before strokes became outlines
};
