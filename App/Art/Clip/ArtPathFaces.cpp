#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include <algorithm>
#include <memory>

namespace {

// Null when the path is seen as it is, and when the planar map fails.
PlanarMapFaces FindVisibleFaces(const ArtPath& art, const FaceRecordList& clipFaces)
{
    // The outline of a stroke crosses itself beside corners, and where the stroke does.
    const bool isTangled = (art.flags & kArtStrokeOutline) && !IsPaintedOutline(art.path);
    if (clipFaces.IsEmpty() && !isTangled)
        return nullptr;
    return PlanarMapRunFaceAndFaces(FaceRecord(art.path.Clone()), clipFaces,
                                    clipFaces.IsEmpty() ? kPlanarUnion : kPlanarIntersection, 0, kFaceFlatness);
}

void StartNear(ArtPath& art, const Point2D& place)
{
    const PtrList<Segment2D>& segments = art.path.segments;
    const auto distance = [&place](const Segment2D* segment) { return (segment->GetEndPoint() - place).Length(); };
    art.RotateStartAfter(static_cast<int32_t>(std::ranges::min_element(segments, {}, distance) - segments.begin()));
}

} // namespace

// Where the planar map fails, the object is seen whole and the mask hides nothing.
void ArtPath::BuildFaces(VisibleArt& output, FaceRecordList& clipFaces)
{
    userInterface->SpinBusyCursor();
    const bool isMask = flags & kArtMask;
    const bool isClipped = !clipFaces.IsEmpty();
    if (isMask && !isClipped) {
        clipFaces.Append(new FaceRecord(path.Clone()));
        return;
    }
    const PlanarMapFaces visible = FindVisibleFaces(*this, clipFaces);
    if (isMask) {
        if (visible)
            NarrowClipFaces(clipFaces, *visible, path.start);
        return;
    }
    if (!visible) {
        output.Keep(*this);
        return;
    }
    const auto newPiece = [this, isClipped](const Path2D& contour) {
        std::unique_ptr<ArtPath> piece(static_cast<ArtPath*>(Clone()));
        piece->SetPath(contour);
        if (!isClipped) // the walls of a solid are known by their order when it is built again
            StartNear(*piece, path.start);
        return piece.release();
    };
    if (visible->Count() == 1 && (*visible)[0]->holes.IsEmpty())
        return output.KeepAs(*this, newPiece(*(*visible)[0]->outline));
    for (const FaceRecord* face : *visible) {
        std::unique_ptr<Art> seen(NewFaceArt(*face, newPiece));
        if (seen->GetType() == kTypeArtCompound) {
            seen->ClearFlagsDeep(kArtGuide);
            seen->SetFlags(flags & (kArtFilled | kArtStrokeOutline));
            seen->SetAttrIndex(nullptr, attrIndex, false);
        }
        output.Add(seen.release());
    }
}
