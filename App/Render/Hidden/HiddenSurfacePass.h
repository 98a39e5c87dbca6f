#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/Hidden/DepthFirstWalk.h"
#include "App/Render/Hidden/OcclusionTest.h"
#include "App/Render/Hidden/PageCells.h"

class RCFList;

// Orders the items of a face list for painting. It holds them meanwhile. The steps are taken once, in turn.
class HiddenSurfacePass {
public:
    // Takes all items out of the list.
    HiddenSurfacePass(RCFList& items, const Camera& camera, const PaintAttributeTable& attributes);

    void DropCovered(); // in a crowd, and learns the depths of the others
    void OrderPairs();
    void EmitInOrder(RCFList& items); // hands back all that have not been dropped
    void CutCyclesOpen();

private:
    struct FaceSlot {
        std::unique_ptr<RenderItem> held; // until it is handed back or dropped
        RenderItem* item;                 // null once it is dropped
        int32_t place;                    // in the order of the scene
        float depth;                      // of the nearest point of its outline
        ItemEdges edges;
        ItemDepths depths = {};
        std::vector<FaceRecord*> cutFaces;       // of nearer items that have to be painted before it
        std::vector<const FaceSlot*> interlaced; // painted before it, but in front of it in places
        PlanarMapFaces artCover = {};            // what its art covers of the page, once it has been asked for
    };

    // How a pair is to be painted.
    enum Order { kAnyOrder, kFirstBehind, kSecondBehind, kFirstHidden, kSecondHidden };

    void OrderAgainstLater(int32_t first, std::span<const int32_t> later);
    void HideLines();
    void HideLines(int32_t farther, int32_t nearer);
    Order OrderOf(FaceSlot& first, FaceSlot& second) const;
    Order OrderFlush(const FaceSlot& first, const FaceSlot& second) const;
    static Order OrderOfPlaces(const FaceSlot& first, const FaceSlot& second);
    std::optional<Order> OrderNested(RenderItem& first, RenderItem& second) const;
    Order OrderByCommonRegion(FaceSlot& first, FaceSlot& second) const;
    bool IsOpaque(const RenderItem& item) const;
    bool HasLines(const RenderItem& item) const;
    bool HasOnlyLines(const RenderItem& item) const;
    bool AreLinesOfOnePaint(const RenderItem& a, const RenderItem& b) const;
    bool Hides(RenderItem& cover, const RenderItem& covered) const;
    void Hide(int32_t slot, int32_t cover); // drops it, unless its lines show beside the cover
    const FaceRecordList& CoverOf(FaceSlot& slot) const;
    PlanarMapFaces RestOf(const FaceSlot& slot) const;

    const Camera& camera;
    const PaintAttributeTable& attributes;
    std::vector<FaceSlot> slots; // the deepest first
    Graph before;                // of each slot: those that must be painted before it
};

// Which anchor lies inside the outer outline of the other item: that of b is tried first.
enum AnchorInside { kNoAnchorInside = 0, kAnchorOfBInA = 1, kAnchorOfAInB = 2 };
AnchorInside RenderItemDepthCompare(RenderItem& a, RenderItem& b, Vector3& anchor);
