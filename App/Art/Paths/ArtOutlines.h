#pragma once

#include "App/PlanarMap/PlanarMapArt.h"

#include <vector>

class Art;

// An art object as the planar-map runs read it. The object stays as it is meanwhile.
class ArtOutlines final : public PlanarMapArt {
public:
    explicit ArtOutlines(const Art& art);

    int GetType() const override;
    Rect2D ExactBounds() const override;
    int32_t CountOutlines() const override { return static_cast<int32_t>(outlines.size()); }
    const Path2D& GetOutline(int32_t index) const override { return *outlines[static_cast<std::size_t>(index)]; }

private:
    const Art& art;
    std::vector<const Path2D*> outlines;
};
