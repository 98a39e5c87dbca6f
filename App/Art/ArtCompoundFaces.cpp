/*
 * Turns a compound into the pieces of it that can be seen, or into a new clip if it is a mask. The
 * contours are united into faces, which are then cut by the clip faces so far. For a mask the
 * result replaces the clip faces; otherwise FacePainter makes a path or compound of each face for
 * the output. The answer is true only when the compound itself went into the output, so that the
 * caller must not delete it.
 */
#include "App/Art/ArtCompound.h"

#include "App/Art/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include <memory>

namespace {

constexpr int32_t kFlatness = 50;

// The faces of what the contours of a compound enclose, and what the clip faces show of them.
PlanarMapFaces FindVisibleFaces(const ArtComplex& leaves, const FaceRecordList& clipFaces)
{
    PtrList<Path2D> contours;
    for (Art* leaf : leaves.children)
        if (const int type = leaf->GetType(); type == kTypeArtPath || type == kTypeRasterArt)
            if (contours.Append(&static_cast<ArtPath*>(leaf)->path))
                return nullptr;
    PlanarMapFaces faces = PlanarMapRunPathList(contours, kPlanarUnion, 0, kFlatness);
    // An empty clip list means that nothing has been masked yet, so the union is already the
    // answer.
    if (!faces || clipFaces.IsEmpty())
        return faces;
    return PlanarMapRunTwoFaceLists(*faces, clipFaces, kPlanarIntersection, 0, kFlatness);
}

// Without faces nothing would be clipped; a mask that encloses nothing hides what comes behind it.
void HideEverything(ArtList& output, FaceRecordList& clipFaces)
{
    ArtPath nothing;
    nothing.SetFlags(kArtMask);
    nothing.BuildFaces(output, clipFaces);
}

// Paints what a compound enclosed in pieces of its own. Null without memory.
class FacePainter {
public:
    explicit FacePainter(const ArtCompound& source) : source(source) {}

    Art* NewArt(const FaceRecord& face) const;

private:
    ArtPath* NewPath(const Path2D& contour) const;

    const ArtCompound& source;
};

ArtPath* FacePainter::NewPath(const Path2D& contour) const
{
    std::unique_ptr<ArtPath> path(new ArtPath);
    if (!path || path->SetPath(contour))
        return nullptr;
    path->SetAttrIndexRaw(source.attrIndex);
    return path.release();
}

Art* FacePainter::NewArt(const FaceRecord& face) const
{
    if (face.holes.IsEmpty()) {
        ArtPath* const path = NewPath(*face.outline);
        // The piece stands by itself now, so it is neither a member nor a guide, but it is a
        // single contour: source flags of 0x46 become 0x12.
        if (path)
            path->flags = (source.flags | kArtPathArt) & ~(kArtCompoundMember | kArtGuide);
        return path;
    }
    // A face with holes becomes a compound again, the outline first and its holes after it.
    std::unique_ptr<ArtCompound> compound(new ArtCompound);
    if (!compound || compound->AppendNew(NewPath(*face.outline)))
        return nullptr;
    for (const Path2D* hole : face.holes)
        if (compound->AppendNew(NewPath(*hole)))
            return nullptr;
    compound->SetFlagsDeep(kArtFilled);
    // Replaces the compound's own flag word, so it has to follow the deep call, which is there for
    // the members.
    compound->flags = source.flags & ~(kArtCompoundMember | kArtGuide);
    compound->attrIndex = source.attrIndex;
    return compound.release();
}

} // namespace

bool ArtCompound::BuildFaces(ArtList& output, FaceRecordList& clipFaces)
{
    ArtList leaves;
    // When the leaves cannot be had, the compound goes to the output whole and unclipped. If even
    // that fails, the answer is false and it stays the caller's.
    if (CollectLeaves(leaves))
        return output.Append(this) == 0;
    userInterface->SpinBusyCursor();
    const ArtComplex& whole = static_cast<ArtComplex&>(*leaves[0]);
    const PlanarMapFaces visible = FindVisibleFaces(whole, clipFaces);
    if (!visible)
        return false;
    if (flags & kArtMask) {
        // The new faces were already cut by the old ones, so masks that follow one another narrow
        // the clip step by step. Detach lets go of the entries that clipFaces has just taken over.
        clipFaces.DeleteAll();
        clipFaces.TakeOver(*visible);
        visible->Detach();
        if (clipFaces.IsEmpty())
            HideEverything(output, clipFaces);
        return false;
    }
    const FacePainter painter(*this);
    for (const FaceRecord* face : *visible)
        if (output.AppendNew(painter.NewArt(*face)))
            break;
    return false;
}
