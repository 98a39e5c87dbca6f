/*
 * Splits a compound into the faces that are still visible behind the masks met so far. The
 * contours of its member paths are first united in a planar map, and that union is then
 * intersected with the clip faces. A compound that is itself a mask adds nothing to the output but
 * narrows the clip faces for whatever comes after it. Otherwise the output receives one new object
 * for each visible face.
 */
#include "App/Art/Paths/ArtCompound.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include <memory>

namespace {

// The faces of what the contours of a compound enclose, and what the clip faces show of them. Null when the
// planar map fails.
PlanarMapFaces FindVisibleFaces(ArtCompound& compound, const FaceRecordList& clipFaces)
{
    PtrList<Path2D> contours;
    compound.ForEachOfType(
        [&contours](Art& art) {
            // These are addresses of paths inside the members, which go on owning them.
            contours.Append(&static_cast<ArtPath&>(art).path);
            return 0;
        },
        kTypeArtPath);
    PlanarMapFaces faces = PlanarMapRunPathList(contours, kPlanarUnion, 0, kFaceFlatness);
    if (!faces || clipFaces.IsEmpty())
        return faces;
    return PlanarMapRunTwoFaceLists(*faces, clipFaces, kPlanarIntersection, 0, kFaceFlatness);
}

} // namespace

void ArtCompound::BuildFaces(VisibleArt& output, FaceRecordList& clipFaces)
{
    userInterface->SpinBusyCursor();
    const PlanarMapFaces visible = FindVisibleFaces(*this, clipFaces);
    if (flags & kArtMask) {
        if (visible)
            NarrowClipFaces(clipFaces, *visible, Bounds().MinCorner());
        return;
    }
    // The failure has to be caught before the loop, which dereferences the faces.
    if (!visible) {
        output.Keep(*this);
        return;
    }
    const auto newPath = [this](const Path2D& contour) {
        std::unique_ptr<ArtPath> piece(new ArtPath);
        piece->SetPath(contour);
        piece->SetAttrIndexRaw(attrIndex);
        piece->SetFlags(flags & kArtFilled);
        return piece.release();
    };
    for (const FaceRecord* face : *visible) {
        std::unique_ptr<Art> seen(NewFaceArt(*face, newPath));
        // A face stands alone in the output, so it must not go on claiming to be a member of a
        // compound.
        const uint32_t look = flags & ~(kArtCompoundMember | kArtGuide);
        if (seen->GetType() == kTypeArtPath)
            static_cast<ArtPath&>(*seen).TakeFlags(look | kArtPathArt);
        else
            seen->flags = look;
        seen->SetAttrIndex(nullptr, attrIndex, false);
        output.Add(LockOrHideLike(*this, seen.release()));
    }
}
