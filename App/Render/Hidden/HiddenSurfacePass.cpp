#include "App/Render/Hidden/HiddenSurfacePass.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Render/DropFaces.h"
#include "App/Render/Hidden/CommonRegion.h"
#include "App/Render/Hidden/Leeway.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Render/Hidden/RCFList.h"
#include "App/Render/Items/CutMarks.h"
#include "App/Render/Items/Outlines.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Render/RenderProgress.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int32_t kFacesCutAtOnce = 8;
constexpr std::size_t kFewestForCells = 32; // fewer faces are compared as quickly by their outlines

// Pieces of one flat face, or of one region of a mesh, lie side by side.
bool ArePiecesOfOneFace(const RenderItem& a, const RenderItem& b)
{
    if (a.Kind() == kItemPlanar)
        return a.source == b.source;
    if (b.Kind() != kItemPatch)
        return false;
    const auto& patchA = static_cast<const PatchRenderItem&>(a);
    const auto& patchB = static_cast<const PatchRenderItem&>(b);
    const auto regionOf = [](const PatchRenderItem& item) { return item.paramFace ? item.paramFace->parent : nullptr; };
    return patchA.mesh == patchB.mesh && regionOf(patchA) && regionOf(patchA) == regionOf(patchB);
}

// Whether two flat faces lie in one plane, as far as both reach.
bool AreFlush(const RenderItem& a, const RenderItem& b, const Camera& camera)
{
    if (a.Kind() != kItemPlanar || b.Kind() != kItemPlanar)
        return false;
    const auto &faceA = static_cast<const PlanarRenderItem&>(a), &faceB = static_cast<const PlanarRenderItem&>(b);
    const Leeway leeway(camera, a, b);
    const auto isFlushAt = [&](float x, float y) {
        const double depth = faceA.plane.SolveZ(x, y), gap = depth - faceB.plane.SolveZ(x, y);
        return leeway.IsLevel(gap * faceA.plane.normal.z, depth);
    };
    const float left = std::max(a.bounds.min.x, b.bounds.min.x), right = std::min(a.bounds.max.x, b.bounds.max.x);
    const float top = std::max(a.bounds.min.y, b.bounds.min.y), bottom = std::min(a.bounds.max.y, b.bounds.max.y);
    return isFlushAt(left, top) && isFlushAt(right, top) && isFlushAt(left, bottom);
}

bool HoldsPoint(const RenderItem& item, const Vector3& point)
{
    return item.outline->ContainsPoint2D(Point2DFromPoint3D(point));
}

// There the depth of the item tells nothing of what lies around the hole.
bool IsInHole(const Vector3& point, const RenderItem& item)
{
    return std::ranges::any_of(item.holes,
                               [&](const Path3D* hole) { return hole->ContainsPoint2D(Point2DFromPoint3D(point)); });
}

// Where a corner lies on an edge of the other, their outlines cross without a crossing being found.
bool LiesWithin(const RenderItem& inner, const RenderItem& outer)
{
    const Path3D& outline = *inner.outline;
    for (int32_t i = 0; i < outline.knots.Count(); i++)
        for (const double t : {0.5, 1.0})
            if (!HoldsPoint(outer, outline.knots[i]->Lerp(outline.GetAnchor(i), t)))
                return false;
    return true;
}

// Outlines with a side on one line don't cross there, although one face may reach over the other.
bool ReachesInto(const RenderItem& item, const RenderItem& other)
{
    const Path3D& outline = *item.outline;
    for (int32_t i = 0; i < outline.knots.Count(); i++) {
        const Vector3 middle = outline.knots[i]->Lerp(outline.GetAnchor(i), 0.5);
        if (RectOf(other.bounds).Contains(Point2DFromPoint3D(middle)) && HoldsPoint(other, middle))
            return true;
    }
    return false;
}

// Crossings of long curves may be missed, where these run close to each other.
bool MayOverlap(const RenderItem& a, const RenderItem& b)
{
    return a.Kind() == kItemPatch || b.Kind() == kItemPatch || ReachesInto(a, b) || ReachesInto(b, a);
}

// The middle of a round face may lie where another passes through it or touches it. There depth tells nothing.
bool AreLevelAt(const Vector3& anchor, float depth, const RenderItem& a, const RenderItem& b, const Camera& camera)
{
    const bool isCurved = a.Kind() == kItemPatch || b.Kind() == kItemPatch;
    const Leeway leeway(camera, a, b);
    const double gap = depth - anchor.z;
    return isCurved ? std::fabs(gap) < leeway.ErrorOfFacets() : leeway.IsLevel(gap, depth);
}

// Whether a stroked side of the first face and a side of the second run along each other on the page.
bool ShareEdge(const FaceRecord& stroked, const FaceRecord& other)
{
    constexpr float kClose = 0.5f; // half a pixel, in a view at 100 %
    Outlines strokedSides(kClose), sides(kClose);
    strokedSides.Add(*stroked.outline, kSegNoStroke);
    sides.Add(*other.outline);
    return strokedSides.AnyRunsAlong(sides) || sides.AnyRunsAlong(strokedSides);
}

int32_t CountContours(const FaceRecordList& faces)
{
    int32_t count = 0;
    for (const FaceRecord* face : faces)
        count += 1 + face->holes.Count();
    return count;
}

// As the faces of items do. Of two that overlap and run different ways, the common part would count as free.
void MakeClockwise(FaceRecordList& faces)
{
    for (FaceRecord* face : faces) {
        if (face->outline->IsClockwise())
            continue;
        face->outline->Reverse();
        for (Path2D* hole : face->holes)
            hole->Reverse();
    }
}

// What the art of a face covers; a piece of a face has the art of all of it. Null where there is more than filled
// shapes: a stroke or a picture covers its surroundings too.
PlanarMapFaces FindCoverOfArt(const RenderItem& item)
{
    const std::unique_ptr<ArtList> shown(item.mappedArt.Clone());
    if (shown->FlattenCollect())
        return nullptr;
    PlanarMapFaces cover(new FaceRecordList);
    for (Art* shape : *shown) {
        if (shape->flags & kArtGuide)
            continue;
        const bool isShape = shape->GetType() == kTypeArtPath || shape->GetType() == kTypeArtCompound;
        if (!isShape || (shape->flags & kArtStroked))
            return nullptr;
        PtrList<Path2D> contours;
        for (ArtPath* path : PathsOf(*shape))
            contours.Append(&path->path);
        const PlanarMapFaces painted = shape->flags & kArtFilled ? FindPaintedFaces(contours) : nullptr;
        while (painted && !painted->IsEmpty())
            cover->Append(painted->PopFront());
    }
    if (!cover->IsEmpty())
        cover = PlanarMapRunTwoFaceLists(*cover, item.faces, kPlanarIntersection, 0, kFaceFlatness);
    if (cover)
        MakeClockwise(*cover);
    return cover;
}

// What the nearer faces leave of a face; null when that can't be found. They are taken a few at a time: in one run all
// of them would be crossed with each other, also where nothing of the face is left.
PlanarMapFaces Without(const FaceRecord& face, std::span<FaceRecord* const> nearer)
{
    PlanarMapFaces rest;
    const auto reachesRest = [&rest](const FaceRecord& cover) {
        return !rest || std::ranges::any_of(*rest, [&](const FaceRecord* piece) {
            return ReachIntoEachOther(piece->GetBounds(), cover.GetBounds());
        });
    };
    for (auto next = nearer.begin(); next != nearer.end();) {
        PollRenderCancel();
        const int32_t most = std::max(kFacesCutAtOnce, rest ? CountContours(*rest) : 0); // every run reads all of it
        PtrList<FaceRecord> few;
        for (; next != nearer.end() && few.Count() < most; ++next)
            if (reachesRest(**next))
                few.Append(*next);
        if (few.IsEmpty())
            break;
        rest = rest ? PlanarMapRunTwoFaceLists(*rest, few, kPlanarDifference, 0, kFaceFlatness)
                    : PlanarMapRunFaceAndFaces(face, few, kPlanarDifference, 0, kFaceFlatness);
        if (!rest)
            break;
    }
    return rest;
}

// Like the wall of a pipe that is seen from its end.
bool StandsOnEdge(const PatchRenderItem& item, const Camera& camera)
{
    constexpr double kOnEdge = 0.1; // six degrees
    return std::fabs(FacingAt(*item.mesh, camera, PointOfFace(*item.paramFace))) < kOnEdge;
}

// What rounding leaves beside a cut. Print paints it a pixel wide, and nothing tells its order. Of a curved face it is
// kept unless it stands on edge: there is so much of it that pixels between the other parts would stay empty.
bool HasNoWidth(const RenderItem& item, const Camera& camera)
{
    constexpr double kNoWidth = 0.001;
    constexpr double kNoRadius = 0.1; // that of an eight is larger, although its halves cancel out
    const Path2D& outline = *item.faces[0]->outline;
    const Rect2D& bounds = outline.GetBounds();
    const double length = (bounds.MaxCorner() - bounds.MinCorner()).Length();
    return std::fabs(SignedAreaWithinCurves(outline)) < kNoWidth * length && item.InnerRadius() < kNoRadius &&
           (item.Kind() == kItemPlanar || StandsOnEdge(static_cast<const PatchRenderItem&>(item), camera));
}

// The line of a narrow face lies mostly in the next one, and shows there.
bool IsNarrowForItsLines(const RenderItem& item, const PaintAttributeTable& attributes)
{
    constexpr double kNarrow = 0.1; // of the width of a line
    return item.HasWideStroke(attributes) && item.InnerRadius() < kNarrow * attributes[item.attrIndex].lineWidth;
}

} // namespace

AnchorInside RenderItemDepthCompare(RenderItem& a, RenderItem& b, Vector3& anchor)
{
    anchor = b.GetAnchor();
    if (HoldsPoint(a, anchor))
        return kAnchorOfBInA;
    anchor = a.GetAnchor();
    return HoldsPoint(b, anchor) ? kAnchorOfAInB : kNoAnchorInside;
}

HiddenSurfacePass::HiddenSurfacePass(RCFList& items, const Camera& camera, const PaintAttributeTable& attributes)
    : camera(camera),
      attributes(attributes)
{
    slots.reserve(static_cast<std::size_t>(items.Count()));
    while (!items.IsEmpty()) {
        std::unique_ptr<RenderItem> held(items.PopFront());
        RenderItem* const item = held.get();
        if (!HasLines(*item) && HasNoWidth(*item, camera)) // nor is it placed art
            continue;
        const float depth = std::isnan(item->bounds.min.z) ? 0 : item->bounds.min.z;
        const int32_t place = static_cast<int32_t>(slots.size());
        slots.push_back({std::move(held), item, place, depth, ItemEdges(*item), {}, {}, {}});
    }
    userInterface->SpinBusyCursor();
    std::ranges::stable_sort(slots, std::greater(), &FaceSlot::depth);
}

// --- Pairs

void HiddenSurfacePass::DropCovered()
{
    if (slots.size() < kFewestForCells)
        return;
    std::vector<const RenderItem*> items;
    for (const FaceSlot& slot : slots)
        items.push_back(slot.item);
    PageCells cells(items, camera);
    for (FaceSlot& slot : slots) {
        PollRenderCancel();
        slot.depths = cells.DepthsOf(*slot.item);
        if (IsOpaque(*slot.item))
            cells.Cover(slot.depths);
    }
    std::erase_if(slots, [&cells](const FaceSlot& slot) {
        return !slot.item->IsPlacedArt() && cells.IsCovered(slot.depths); // which may reach beyond its frame
    });
}

void HiddenSurfacePass::OrderPairs()
{
    before.resize(slots.size());
    std::vector<Rect2D> rects;
    for (const FaceSlot& slot : slots)
        rects.push_back(RectOf(slot.item->bounds));
    OverlapIndex index(rects);

    const int32_t progressAtStart = userInterface->ProgressGetValue();
    for (int32_t slot = 0; slot < std::ssize(slots); slot++) {
        userInterface->ProgressSetValue(progressAtStart + slot + 1);
        userInterface->SpinBusyCursor();
        PollRenderCancel();
        if (slots[slot].item)
            OrderAgainstLater(slot, index.Find(rects[slot], slot + 1));
    }
    HideLines();
}

void HiddenSurfacePass::OrderAgainstLater(int32_t first, std::span<const int32_t> later)
{
    for (const int32_t second : later) {
        if (!slots[second].item)
            continue;
        switch (OrderOf(slots[first], slots[second])) {
        case kAnyOrder:
            break;
        case kFirstBehind:
            before[second].push_back(first);
            break;
        case kSecondBehind:
            before[first].push_back(second);
            break;
        case kFirstHidden:
            Hide(first, second);
            if (!slots[first].item)
                return;
            break;
        case kSecondHidden:
            Hide(second, first);
            break;
        }
    }
}

// Only now is it known which faces are dropped: none of those may take part.
void HiddenSurfacePass::HideLines()
{
    for (int32_t nearer = 0; nearer < std::ssize(slots); nearer++)
        for (const int32_t farther : before[nearer])
            if (slots[nearer].item && slots[farther].item)
                HideLines(farther, nearer);
}

// A line lies half on either side of its edge. Where an edge of what hides it runs along it, one half would show.
void HiddenSurfacePass::HideLines(int32_t farther, int32_t nearer)
{
    PollRenderCancel();
    const RenderItem &outlined = *slots[farther].item, &cover = *slots[nearer].item;
    const bool isInterlaced = std::ranges::count(slots[nearer].interlaced, &slots[farther]) > 0;
    if (!outlined.IsPlacedArt() && HasLines(outlined) && !HasLines(cover) && IsOpaque(cover) && !isInterlaced &&
        ShareEdge(*outlined.faces[0], *cover.faces[0]))
        slots[farther].cutFaces.push_back(cover.faces[0]);
}

HiddenSurfacePass::Order HiddenSurfacePass::OrderOf(FaceSlot& first, FaceSlot& second) const
{
    if (ArePiecesOfOneFace(*first.item, *second.item) || AreLinesOfOnePaint(*first.item, *second.item))
        return kAnyOrder;
    if (first.edges.object != second.edges.object && AreFlush(*first.item, *second.item, camera))
        return OrderFlush(first, second);
    // A curved face may bulge out of the depths of its outline.
    const bool areFlat = first.item->Kind() == kItemPlanar && second.item->Kind() == kItemPlanar;
    if (areFlat && second.item->DepthMax() < first.depth)
        return kFirstBehind;
    const DepthOrder inCells = CompareDepths(first.depths, second.depths);
    if (inCells == DepthOrder::kApart)
        return kAnyOrder;
    PollRenderCancel();
    const Occlusion occlusion = RenderItemOcclusionTest(camera, second.edges, first.edges);
    if (occlusion == kOcclusionABehind || occlusion == kOcclusionBBehind)
        return occlusion == kOcclusionABehind ? kSecondBehind : kFirstBehind;
    if (occlusion == kOcclusionNoCrossing)
        if (const std::optional<Order> nested = OrderNested(*first.item, *second.item))
            return *nested;
    if (inCells != DepthOrder::kUnknown)
        return inCells == DepthOrder::kFirstBehind ? kFirstBehind : kSecondBehind;
    return OrderByCommonRegion(first, second);
}

HiddenSurfacePass::Order HiddenSurfacePass::OrderFlush(const FaceSlot& first, const FaceSlot& second) const
{
    const bool haveCommon = CommonRegion(camera, *first.item, *second.item).front != CommonRegion::kNeither;
    return haveCommon ? OrderOfPlaces(first, second) : kAnyOrder;
}

// Where no depth tells. As with drawn art, the later lies on top.
HiddenSurfacePass::Order HiddenSurfacePass::OrderOfPlaces(const FaceSlot& first, const FaceSlot& second)
{
    return first.place < second.place ? kFirstBehind : kSecondBehind;
}

// The outlines don't cross: one face lies inside the other, or they lie apart.
std::optional<HiddenSurfacePass::Order> HiddenSurfacePass::OrderNested(RenderItem& first, RenderItem& second) const
{
    Vector3 anchor;
    const AnchorInside inside = RenderItemDepthCompare(second, first, anchor);
    if (inside == kNoAnchorInside)
        return MayOverlap(first, second) ? std::nullopt : std::optional(kAnyOrder);
    const RenderItem& holder = inside == kAnchorOfBInA ? second : first;
    const std::optional<float> depth = holder.DepthAt(camera, Point2DFromPoint3D(anchor));
    if (!depth || AreLevelAt(anchor, *depth, first, second, camera) || IsInHole(anchor, holder))
        return std::nullopt;
    if (inside == kAnchorOfBInA)
        return *depth > anchor.z ? kSecondBehind : Hides(second, first) ? kFirstHidden : kFirstBehind;
    return *depth > anchor.z ? kFirstBehind : Hides(first, second) ? kSecondHidden : kSecondBehind;
}

HiddenSurfacePass::Order HiddenSurfacePass::OrderByCommonRegion(FaceSlot& first, FaceSlot& second) const
{
    const CommonRegion common(camera, *first.item, *second.item);
    if (common.front == CommonRegion::kNeither)
        return kAnyOrder;
    if (common.isLevel && first.edges.object != second.edges.object)
        return OrderOfPlaces(first, second);
    const bool isFirstInFront = common.front == CommonRegion::kFirst;
    if (common.isInterlaced)
        (isFirstInFront ? first : second).interlaced.push_back(isFirstInFront ? &second : &first);
    return isFirstInFront ? kSecondBehind : kFirstBehind;
}

bool HiddenSurfacePass::IsOpaque(const RenderItem& item) const
{
    const bool isFilled = (item.flags & kItemPainted) || ((item.flags & kItemStrokeOnly) && !item.mappedArt.IsEmpty());
    return isFilled && attributes[item.attrIndex].fillColor.kind != kColorNone;
}

bool HiddenSurfacePass::HasLines(const RenderItem& item) const
{
    return item.IsPlacedArt() || attributes[item.attrIndex].strokeColor.kind != kColorNone;
}

// It hides nothing.
bool HiddenSurfacePass::HasOnlyLines(const RenderItem& item) const
{
    return item.mappedArt.IsEmpty() && attributes[item.attrIndex].fillColor.kind == kColorNone;
}

bool HiddenSurfacePass::AreLinesOfOnePaint(const RenderItem& a, const RenderItem& b) const
{
    const PaintAttribute &paintA = attributes[a.attrIndex], &paintB = attributes[b.attrIndex];
    return HasOnlyLines(a) && HasOnlyLines(b) && paintA.lineWidth == paintB.lineWidth &&
           paintA.strokeColor.Equals(paintB.strokeColor);
}

// Of a face in front of another whose anchor it holds.
bool HiddenSurfacePass::Hides(RenderItem& cover, const RenderItem& covered) const
{
    return cover.HoleCount() == 0 && !cover.mappedArt.IsEmpty() &&
           attributes[cover.attrIndex].fillColor.kind != kColorNone && !HoldsPoint(covered, cover.GetAnchor()) &&
           LiesWithin(covered, cover);
}

void HiddenSurfacePass::Hide(int32_t slot, int32_t cover)
{
    RenderItem& item = *slots[slot].item;
    if (IsNarrowForItsLines(item, attributes)) {
        item.isHidden = true;
        before[cover].push_back(slot);
        return;
    }
    slots[slot].held.reset();
    slots[slot].item = nullptr;
    before[slot].clear();
}

// --- The order

// What lies behind a face without a fill shows in the gaps of its art.
const FaceRecordList& HiddenSurfacePass::CoverOf(FaceSlot& slot) const
{
    const RenderItem& item = *slot.item;
    if (attributes[item.attrIndex].fillColor.kind != kColorNone)
        return item.faces;
    if (!slot.artCover)
        slot.artCover = FindCoverOfArt(item);
    return slot.artCover ? *slot.artCover : item.faces;
}

void HiddenSurfacePass::EmitInOrder(RCFList& items)
{
    const auto emit = [&](int32_t slot) {
        if (slots[slot].item)
            items.Add(std::move(slots[slot].held));
    };
    // The farther face is waiting for the nearer one, so it is painted later: without what the nearer one covers.
    // Two that are interlaced exchange their roles, or both would give up the parts where the farther one shows.
    const auto cutLater = [this](int32_t nearer, int32_t farther) {
        if (std::erase(slots[nearer].interlaced, &slots[farther]))
            slots[farther].interlaced.push_back(&slots[nearer]);
        else
            for (FaceRecord* face : CoverOf(slots[nearer]))
                slots[farther].cutFaces.push_back(face);
    };
    DepthFirstWalk walk(before);
    // A line along an edge that two faces share lies half on the other one. So it is painted after both, if it can be.
    for (const bool hasLines : {false, true})
        for (int32_t slot = 0; slot < std::ssize(slots); slot++)
            if (slots[slot].item && HasLines(*slots[slot].item) == hasLines)
                walk.From(slot, emit, cutLater);
}

// Null when the face stays whole.
PlanarMapFaces HiddenSurfacePass::RestOf(const FaceSlot& slot) const
{
    const RenderItem& item = *slot.item;
    PlanarMapFaces rest = Without(*item.faces[0], slot.cutFaces);
    for (const FaceSlot* other : slot.interlaced) {
        PollRenderCancel();
        if (!other->item || HasOnlyLines(*other->item) || (rest && rest->IsEmpty()))
            continue;
        if (PlanarMapFaces less = WithoutPartsBehind(camera, rest ? *rest : item.faces, item, *other->item))
            rest = std::move(less);
    }
    return rest;
}

void HiddenSurfacePass::CutCyclesOpen()
{
    std::vector<PlanarMapFaces> rests; // no face changes before all are known
    for (const FaceSlot& slot : slots)
        rests.push_back(slot.item ? RestOf(slot) : nullptr);

    for (std::size_t slot = 0; slot < slots.size(); slot++) {
        if (!rests[slot]) // after a failed run too: better whole than lost
            continue;
        const RenderItem& item = *slots[slot].item;
        FaceRecordList& faces = slots[slot].item->faces;
        // Left between two curves that should be one, and yet painted a pixel wide.
        DropFaces(*rests[slot], [&](const FaceRecord& rest) { return IsNegligible(InnerCircleOf(rest), item); });
        if (HasLines(item))
            for (FaceRecord* rest : *rests[slot])
                MarkCuts(*rest, *faces[0], Cuts::kHidden);
        faces.DeleteAll();
        faces.Reserve(rests[slot]->Count());
        while (!rests[slot]->IsEmpty())
            faces.Append(rests[slot]->PopFront());
    }
}
