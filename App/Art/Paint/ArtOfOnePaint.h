#pragma once

#include "App/Art/Groups/ArtComplex.h"

// A container that is painted as a whole: it has one attribute, and so have all of its parts.
class ArtOfOnePaint : public ArtComplex {
public:
    Art* MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly) override;

    int32_t GetAttrIndex() const override { return attrIndex; }
    int CollectAttrIndexes(IntList& list, bool selectedOnly) const override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly) override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly) override;
    void ShiftAttrIndexes(int32_t delta, bool selectedOnly) override;

    int32_t attrIndex = 0;

private:
    // The outlines of the strokes of all parts; null where there are none. Runs inside a FailureTrap.
    virtual Art* OutlineParts(PaintAttributeTable& attributes, bool& outlined) const = 0;
};
