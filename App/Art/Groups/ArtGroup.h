#pragma once

#include "App/Art/Groups/ArtComplex.h"
#include "App/System/Pooled.h"

// The plain container of art.
//
// In a clipping group (kArtClippingGroup) the first mask applies to the children behind it.
class ArtGroup : public Pooled<ArtGroup, 20, 20, ArtComplex> {
public:
    int GetType() const override { return kTypeArtGroup; }
    ArtGroup* NewInstance() const override;

    Art* FindByName(const char* name) override;
    void ToggleSelection() override;

    Art* CloneAsMask() const override;
    Art* Duplicate() const override { return Clone(); }
    Art* ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines) override;
    Art* MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly) override;
    Art* Expand(PaintAttributeTable& attributes, bool& changed) override;
    int CollectPathCopies(ArtList& list, int flags) override;
    int CollectLeaves(ArtList& list) override;
    void BuildFaces(VisibleArt& output, FaceRecordList& clipFaces) override;
    int32_t CountLeaves(int kind, bool counted) const override;

    int OutlineToPort(GfxPort& port) override; // ArtGroupDraw.cpp
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;

    // Clips the children of clipping groups by their masks, here and in the groups below. A group without a
    // mask stays as it is, and so does one whose clipping fails; then the answer is the FailureCode.
    int ApplyClipMask();

    // What the art counts for in the progress of clipping; shading groups are single units.
    static int32_t ProgressUnits(const ArtComplex& container);
    static void AddProgress(const ArtComplex& container);
};

// An empty group that keeps the place of art of which nothing is left. Inside a FailureTrap.
ArtGroup* NewPlaceholder(const Art& art);
