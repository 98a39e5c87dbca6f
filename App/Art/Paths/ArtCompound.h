#pragma once

#include "App/Art/Paint/ArtOfOnePaint.h"

// Several contours painted together with one paint attribute: those inside a larger one are its holes.
class ArtCompound : public ArtOfOnePaint {
public:
    int GetType() const override { return kTypeArtCompound; }
    ArtCompound* NewInstance() const override;

    void ClearFlagsDeep(uint32_t bits) override; // the children stay members

    Art* Clone() const override;
    Art* CloneAsMask() const override;
    Art* Duplicate() const override { return Clone(); }
    Art* ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines) override;
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;
    int CollectPathCopies(ArtList& list, int flags) override;
    int CollectLeaves(ArtList& list) override; // one compound of all contours
    void BuildFaces(VisibleArt& output, FaceRecordList& clipFaces) override;

    int OutlineToPort(GfxPort& port) override; // ArtCompoundDraw.cpp
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;
    bool HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit) override; // ArtCompoundHit.cpp
    bool HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit) override;

protected:
    void Adopt(Art& child) override; // as a member of the compound, whose locked and hidden bits don't follow

private:
    Art* OutlineParts(PaintAttributeTable& attributes, bool& outlined) const override;
};

// For sorting lists of art: the largest bounds come first.
int CompareByBoundsArea(const void* a, const void* b);
