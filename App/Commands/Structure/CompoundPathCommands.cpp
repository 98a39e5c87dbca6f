/*
 * Making a compound plans the deletion of the selected art, copies the outlines of these sources
 * into one list, unites and cuts them there, and adds the result in the same edit. The lowest
 * source that counts decides the paint, whether shapes are united at all, and whether the result
 * becomes the mask of a clipped picture. Since only copies are reshaped, the sources stay as they
 * were for an undo. Releasing moves the children of each compound to the artwork and plans to take
 * the member flag off them.
 */
#include "App/Commands/Structure/CompoundPathCommands.h"

#include "App/Art/Artwork.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Structure/CompoundHoles.h"
#include "App/Commands/Structure/WholeObjects.h"

#include <algorithm>

const ArtPath* FindFirstPath(const Art& art)
{
    if (art.GetType() == kTypeArtPath)
        return static_cast<const ArtPath*>(&art);
    const ArtComplex* const container = AsInnerContainer(&art);
    // Only the first child is followed at each level, so a group that begins with a text or
    // picture gives null even if a path comes later.
    return container && !container->children.IsEmpty() ? FindFirstPath(*container->children[0]) : nullptr;
}

namespace {

bool IsClippedPicture(const Art& art)
{
    return art.flags & kArtMadeCompound;
}

// What a clipped picture shows; null when it is not built as one. It has to have a width and a height.
const Art* FindPicture(const Art& clipped)
{
    if (clipped.GetType() != kTypeArtGroup)
        return nullptr;
    const ArtList& children = static_cast<const ArtGroup&>(clipped).children;
    // The first child is the mask and the second the picture, the order in which NewClippedPicture
    // builds them.
    if (children.Count() < 2 || children[1]->GetType() != kTypeRasterArt)
        return nullptr;
    const Rect2D bounds = children[1]->ExactBounds();
    return bounds.x1 > bounds.x0 && bounds.y1 > bounds.y0 ? children[1] : nullptr;
}

// --- These run inside a FailureTrap.

// Groups and texts give one item for each shape or letter, and groups with a mask what it shows. What is hidden in them
// is kept apart.
void CollectShapes(const Art& source, ArtList& shapes, ArtList& hidden)
{
    const int type = source.GetType();
    const ArtComplex* const container = AsInnerContainer(&source);
    // The second call passes the hidden list for both, and this comparison keeps it from calling
    // itself again without end. Everything below something hidden thus lands in that list.
    if (source.IsHidden() && &shapes != &hidden) {
        CollectShapes(source, hidden, hidden);
        hidden.SetFlagsAll(kArtHidden); // letters don't know it of their text
    } else if (type == kTypeArtPath || type == kTypeArtCompound) {
        shapes.AppendNew(source.Clone());
    } else if (IsClippedPicture(source)) {
        // Only the mask counts as a shape; the picture itself has no outline to give.
        CollectShapes(*container->children[0], shapes, hidden);
    } else if (type == kTypeArtGroup && (source.flags & kArtMask)) {
        // A copy is flattened, since what the mask leaves of the art is to be collected and not
        // the art itself.
        ArtList seen;
        seen.AppendNew(source.Clone());
        seen.FlattenCollect();
        for (const Art* art : seen)
            if (art->GetType() != kTypeArtGroup)
                CollectShapes(*art, shapes, hidden);
    } else if (container) {
        for (const Art* child : container->children)
            CollectShapes(*child, shapes, hidden);
    }
}

// Clicks that the pen has left behind do not count.
const Art& FindLowest(const PtrList<Art>& sources)
{
    const auto found =
        std::find_if_not(sources.begin(), sources.end(), [](const Art* art) { return IsLoneAnchor(*art); });
    // If there is nothing but lone anchors, the first source is taken. The list must not be empty.
    return found == sources.end() ? *sources[0] : **found;
}

// All are painted like the lowest of them, whichever is the largest.
std::unique_ptr<ArtCompound> NewCompound(const PtrList<Art>& sources, const Art& lowest,
                                         const PaintAttributeTable& attributes)
{
    // Overlaps matter only where something is filled or masks; for mere lines the shapes are left
    // alone until CutHoles.
    const bool isArea = lowest.GetFlagsDeep() & (kArtFilled | kArtMask);
    ArtList shapes, hidden;
    for (const Art* source : sources) {
        // Each source has a list of its own, so that its letters or shapes unite with one another
        // but not yet with those of other sources.
        ArtList ofSource;
        CollectShapes(*source, ofSource, hidden);
        if (isArea)
            UniteOverlaps(ofSource);
        shapes.MoveAllFrom(ofSource);
    }
    if (isArea)
        UniteHoles(shapes);
    // Hidden shapes join only after the uniting, so they are never merged into visible ones. In
    // CutHoles their area counts as zero, which keeps them from holding anything.
    shapes.MoveAllFrom(hidden);
    CutHoles(shapes);

    auto compound = std::make_unique<ArtCompound>();
    compound->MoveAllFrom(shapes);
    // Flags and paint are set after the shapes have moved in, so that they reach all of them.
    compound->SetFlagsDeep(kArtCompoundMember);
    compound->ClearFlagsDeep(kArtGuide);
    compound->SetAttrIndex(&attributes, lowest.GetAttrIndex(), false);
    compound->SyncFlags();
    return compound;
}

// The picture is stretched over the mask.
Art* NewClippedPicture(std::unique_ptr<ArtCompound> mask, const Art& picture)
{
    const Rect2D from = picture.ExactBounds();
    const Rect2D to = mask->ExactBounds();
    Matrix4 stretch;
    // The corner x0, y1 goes to the origin, is scaled there, and then goes to the same corner of
    // the mask. From x 10 to 30 and y 0 to 10, onto x 100 to 140 and y 50 to 70, both factors are
    // 2, and the point 30, 0 passes through 20, -10 and 40, -20 to 140, 50. FindPicture has ruled
    // out a width or height of zero, by which this divides.
    stretch.Translate(-from.x0, -from.y1, 0);
    stretch.Scale((to.x1 - to.x0) / (from.x1 - from.x0), (to.y1 - to.y0) / (from.y1 - from.y0), 1);
    stretch.Translate(to.x0, to.y1, 0);

    auto group = std::make_unique<ArtGroup>();
    mask->SetFlagsDeep(kArtMask);
    group->AppendNew(mask.release());
    group->AppendNew(picture.Clone());
    group->children[1]->Transform(stretch, false);
    // These flags and the order of the children are what IsClippedPicture and FindPicture look
    // for, so the result can be the lowest source of another compound.
    group->SetFlags(kArtMadeCompound | kArtMask);
    return group.release();
}

} // namespace

int MakeCompoundPathCommand::Do()
{
    KeepSelectedIf(artwork, IsFree);
    for (Art* art : artwork.children)
        if (art->IsSelected())
            artEdit.Delete(*art);
    // The sources are read from the plan, so an incomplete one would leave art out of the
    // compound.
    if (!artEdit.IsComplete())
        return 1;
    const PtrList<Art>& sources = artEdit.Deleted();
    if (sources.IsEmpty())
        return kCommandRefused;
    const Art& lowest = FindLowest(sources);
    const Art* const picture = IsClippedPicture(lowest) ? FindPicture(lowest) : nullptr;
    // A clipped picture that is not built as expected is refused, rather than turned into a
    // compound that has lost its picture.
    if (!FindFirstPath(lowest) || (IsClippedPicture(lowest) && !picture))
        return kCommandRefused;

    artEdit.Add(artwork, MakeWhole([&] {
                    auto compound = NewCompound(sources, lowest, attributes);
                    compound->SetName(artwork.MakeUniqueName(nullptr, kNameOfCompound).c_str());
                    Art* const made = picture ? NewClippedPicture(std::move(compound), *picture) : compound.release();
                    made->Select(1, 0);
                    return made;
                }));
    return artEdit.Apply();
}

int ReleaseCompoundPathCommand::Do()
{
    KeepSelectedIf(artwork, IsFree);
    DissolveContainers(artEdit, artwork, kTypeArtCompound);
    for (Art* compound : artEdit.Deleted()) {
        for (Art* child : AsInnerContainer(compound)->children) {
            // Children go in one after another, which keeps their order among themselves.
            artEdit.PutIn(artwork, *child);
            child->ForEachOfType(
                [this](Art& art) {
                    // A child that is itself a compound loses the flag, as it no longer lies in
                    // one.
                    role.Plan(art, false);
                    return art.GetType() == kTypeArtCompound; // its own paths stay members
                },
                0);
        }
    }
    return Redo();
}
