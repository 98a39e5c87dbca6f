/*
 * Cuts a path to the areas that the masks before it leave visible. BuildFaces intersects the path
 * with the clip faces gathered so far: a mask narrows those faces for the art that follows, other
 * art goes to the output whole, reshaped or as new pieces. True means that the path itself is now
 * in the output.
 */
#include "App/Art/ArtCompound.h"
#include "App/Art/ArtPath.h"
#include "App/Art/ClipFaces.h"
#include "App/Art/UserInterface.h"
#include "App/PlanarMap/PlanarMapRuns.h"

#include <memory>

namespace {

constexpr int32_t kFlatness = 50;

// A face whose outline belongs to somebody else.
class BorrowedOutline : public FaceRecord {
public:
    explicit BorrowedOutline(Path2D& outline) : FaceRecord(&outline) {}
    // The base must find no outline when it is destroyed, because the path still owns it.
    ~BorrowedOutline() { outline = nullptr; }
};

} // namespace

ArtPath* ArtPath::CloneWith(const Path2D& contour) const
{
    std::unique_ptr<ArtPath> copy(static_cast<ArtPath*>(Clone()));
    return copy && !copy->SetPath(contour) ? copy.release() : nullptr;
}

ArtComplex* ArtPath::CompoundOf(const FaceRecord& face) const
{
    // A face with two holes gives three children, the outline first. Any failure gives up the
    // whole compound.
    std::unique_ptr<ArtCompound> compound(new ArtCompound);
    if (!compound || compound->children.Reserve(face.holes.Count() + 1) ||
        compound->AppendNew(CloneWith(*face.outline)))
        return nullptr;
    for (const Path2D* hole : face.holes)
        if (compound->AppendNew(CloneWith(*hole)))
            return nullptr;
    compound->SetFlagsDeep(kArtCompoundMember);
    compound->ClearFlagsDeep(kArtGuide);
    compound->SetAttrIndex(nullptr, attrIndex, false);
    return compound.release();
}

bool ArtPath::BuildFaces(ArtList& output, FaceRecordList& clipFaces)
{
    userInterface->SpinBusyCursor();
    const bool isMask = flags & kArtMask;
    if (clipFaces.IsEmpty()) {
        if (isMask)
            AppendClipFace(clipFaces, path.Clone());
        return !isMask && output.Append(this) == 0;
    }

    const PlanarMapFaces visible =
        PlanarMapRunFaceAndFaces(BorrowedOutline(path), clipFaces, kPlanarIntersection, 0, kFlatness);
    if (!visible)
        return false;
    if (isMask) {
        NarrowClipFaces(clipFaces, *visible, path.start);
        return false;
    }
    // A single face without holes reshapes this path instead of making a copy.
    if (visible->Count() == 1 && (*visible)[0]->holes.IsEmpty())
        return SetPath(*(*visible)[0]->outline) == 0 && output.Append(this) == 0;
    for (const FaceRecord* face : *visible) {
        Art* const piece = face->holes.IsEmpty() ? static_cast<Art*>(CloneWith(*face->outline)) : CompoundOf(*face);
        if (output.AppendNew(piece))
            break;
    }
    return false;
}
