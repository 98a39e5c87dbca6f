#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include <memory>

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
    const PlanarMapFaces visible =
        isClipped ? PlanarMapRunFaceAndFaces(FaceRecord(path.Clone()), clipFaces, kPlanarIntersection, 0, kFaceFlatness)
                  : nullptr;
    if (isMask) {
        if (visible)
            NarrowClipFaces(clipFaces, *visible, path.start);
        return;
    }
    if (!visible) {
        output.Keep(*this);
        return;
    }
    const auto newPiece = [this](const Path2D& contour) {
        std::unique_ptr<ArtPath> piece(static_cast<ArtPath*>(Clone()));
        piece->SetPath(contour);
        return piece.release();
    };
    if (visible->Count() == 1 && (*visible)[0]->holes.IsEmpty())
        return output.KeepAs(*this, newPiece(*(*visible)[0]->outline));
    for (const FaceRecord* face : *visible) {
        std::unique_ptr<Art> seen(NewFaceArt(*face, newPiece));
        if (seen->GetType() == kTypeArtCompound) {
            seen->ClearFlagsDeep(kArtGuide);
            seen->SetAttrIndex(nullptr, attrIndex, false);
        }
        output.Add(seen.release());
    }
}
