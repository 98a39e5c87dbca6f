/*
 * Collects the result of masking in painting order and builds art from faces. `all` has the order,
 * while `pieces` and `shapes` own what is new until `MoveTo` hands it on, so that a collection
 * given up midway deletes only new objects. Kept objects are not altered before `MoveTo`.
 */
#include "App/Art/Clip/VisibleArt.h"

#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/PlanarMap/FaceRecordList.h"

void VisibleArt::Add(Art* piece)
{
    std::unique_ptr<Art> made(piece);
    // `made` owns the piece until `pieces` has it, and has let go by the time the second `Append`
    // runs, so one owner is left wherever memory runs out.
    pieces.Append(made.get());
    all.Append(made.release());
}

void VisibleArt::KeepAs(ArtPath& art, ArtPath* shape)
{
    // The shape gets its owner before anything else can fail. Both lists grow together, as
    // `MoveTo` pairs them by index.
    shapes.Append(shape);
    reshaped.Append(&art);
    Keep(art);
}

void VisibleArt::MoveTo(PtrList<Art>& receiver)
{
    for (int32_t i = 0; i < reshaped.Count(); i++) {
        Path2D& contour = reshaped[i]->path;
        contour.start = shapes[i]->path.start;
        contour.flags = shapes[i]->path.flags;
        contour.TakeSegments(shapes[i]->path);
        reshaped[i]->Changed(kBoundsChanged);
    }
    // Marking everything and then unmarking the new pieces leaves the mark on just the kept
    // objects.
    for (Art* art : all)
        art->flags |= kArtTaken;
    for (Art* piece : pieces)
        piece->flags &= ~kArtTaken;
    pieces.Clear();
    receiver.TakeOver(all);
    all.Detach();
}

void AddFace(ArtCompound& compound, const FaceRecord& face,
             const std::function<ArtPath*(const Path2D& contour)>& newPath)
{
    compound.AppendChild(newPath(*face.outline));
    for (const Path2D* hole : face.holes)
        compound.AppendChild(newPath(*hole));
}

Art* NewFaceArt(const FaceRecord& face, const std::function<ArtPath*(const Path2D& contour)>& newPath)
{
    if (face.holes.IsEmpty())
        return newPath(*face.outline);
    std::unique_ptr<ArtCompound> compound(new ArtCompound);
    AddFace(*compound, face, newPath);
    compound->SyncFlags(); // it does not follow a child that comes
    return compound.release();
}

std::unique_ptr<ArtCompound> NewFacesArt(const FaceRecordList& faces,
                                         const std::function<ArtPath*(const Path2D& contour)>& newPath)
{
    // Without faces the answer is an empty compound, not null.
    std::unique_ptr<ArtCompound> compound(new ArtCompound);
    for (const FaceRecord* face : faces)
        AddFace(*compound, *face, newPath);
    return compound;
}
