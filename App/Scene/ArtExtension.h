#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/ObjectExtension.h"

#include <memory>

// How an object was revolved.
class ArtExtension final : public ObjectExtension {
public:
    explicit ArtExtension(int32_t caps = 0, float angle = 0)
        : ObjectExtension(kGeneratorRevolve),
          angle(angle),
          caps(caps)
    {
    }

    ArtExtension* Clone() const override;

    int CollectAttrIndexes(IntList& list) const override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes) override;
    void ShiftAttrIndexes(int32_t delta) override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index) override;
    ArtList* GetDrawnArt() const override { return replacementProfile.get(); }

    float angle;  // degrees
    int32_t caps; // whether the ends and sides are closed
    // Either may be null.
    std::unique_ptr<ArtList> profile;            // what was revolved
    std::unique_ptr<ArtList> replacementProfile; // the same as it was drawn, before strokes became outlines
    Point2D axisStart;                           // in the profile's plane
    Point2D axisEnd;
    float axisX = 0; // what of that plane lies at 0 in the solid: halfway between them when it is new
    // Degrees by which the solid is turned about the axis, so that no seam lies exactly on its outline. In those of
    // earlier versions its matrix does that.
    float seamTurn = 0;
};
