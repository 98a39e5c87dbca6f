/*
 * Turns the selection into items that carry the centre and the normal of the one straight edge or
 * flat face selected in an object. That edge or face may lie deep inside nested containers, but
 * the item holds the outermost object, since that is what gets moved. Objects with several
 * candidates are skipped and reported once at the end, while the items of the others stay in the
 * list.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Structure/CompoundHoles.h"
#include "App/Commands/Transform/AlignItem.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "Resources/StringIds.h"

namespace {

// Goes down through the first selected child of each container. Null when that is selected as a whole.
template<class Node, class AsContainer>
Node* FindPartlySelectedLeaf(Node* node, AsContainer asContainer)
{
    while (const auto* const container = asContainer(node)) {
        const auto& children = container->children;
        const auto first =
            std::find_if(children.begin(), children.end(), [](Node* part) { return part->IsSelected(); });
        // A child that is selected as a whole offers no single edge or face to line up by.
        if (first == children.end() || (*first)->IsFullySelected())
            return nullptr;
        node = *first;
    }
    return node;
}

// The index of the one selected part that counts.
constexpr int32_t kNone = -1;
// Both markers are negative, so callers leave out both cases with one test for an index below
// zero.
constexpr int32_t kSeveral = -2;

template<class Part, class Test>
int32_t FindOnlySelected(const PtrList<Part>& parts, Test counts)
{
    // Selected parts 2 and 5 take this from -1 to 2 and then to -2, where it stays whatever
    // follows.
    int32_t found = kNone;
    for (int32_t i = 0; i < parts.Count(); i++)
        if (parts[i]->IsSelected() && counts(*parts[i]))
            found = found == kNone ? i : kSeveral;
    return found;
}

// Away from what is painted, whichever way the contour runs.
Vector3 NormalOfEdge(const ArtPath& art, int32_t index)
{
    const Path2D& contour = art.path;
    const Point2D along = UnitDirection(contour.GetAnchor(index), contour.GetAnchor(index + 1));
    // An edge along (1, 0) of a clockwise contour gets the normal (0, 1, 0), or (0, -1, 0) when
    // the contour is a hole.
    return contour.IsClockwise() != IsHole(art) ? Vector3(-along.y, along.x, 0) : Vector3(along.y, -along.x, 0);
}

} // namespace

int AlignItems::Add(BaseObject& object, bool isLocked, const Vector3& centre, const Vector3& normal)
{
    constexpr double kShortestNormal = 0.001;
    std::unique_ptr<AlignItem> item(new AlignItem);
    // Until Append() succeeds the unique_ptr owns the item and deletes it on failure. Afterwards
    // the list owns it, and release() prevents a second deletion.
    if (!item || Append(item.get()))
        return 1;
    item->object = &object;
    item->isLocked = isLocked;
    item->centre = centre;
    // AlignCommand passes no normal, and a zero vector must not be divided by its length.
    item->normal = normal.Length() > kShortestNormal ? normal * (1 / normal.Length()) : normal;
    item.release();
    return 0;
}

int AlignItems::CollectEdges(const Artwork& artwork)
{
    bool hasSeveral = false;
    for (Art* art : artwork.children) {
        if (!art->IsSelected() || art->IsFullySelected())
            continue;
        const Art* const leaf = FindPartlySelectedLeaf(art, [](Art* part) { return AsInnerContainer(part); });
        if (!leaf)
            continue;
        const ArtPath& shape = static_cast<const ArtPath&>(*leaf);
        const Path2D& contour = shape.path;
        const int32_t edge = FindOnlySelected(contour.segments, [](const Segment2D& part) { return !part.IsCurve(); });
        hasSeveral |= edge == kSeveral;
        if (edge < 0)
            continue;
        const Point2D middle = Interpolate(contour.GetAnchor(edge), contour.GetAnchor(edge + 1), 0.5);
        // The lock of the path that holds the edge counts here, not that of the outermost object.
        if (Add(*art, leaf->IsLocked(), InSpace(middle), NormalOfEdge(shape, edge)))
            return 1;
    }
    if (hasSeveral)
        userInterface->ErrorAlert(kErrorSeveralEdges);
    return 0;
}

int AlignItems::CollectFaces(const Scene3D& scene)
{
    bool hasSeveral = false;
    for (Object3D* object : scene.children) {
        if (!object->IsSelected())
            continue;
        if (object->GetType() == kTypeArtGObject) {
            // Such an object needs no selected face, as its own z axis serves as the normal. The
            // matrix may scale that axis; Add() brings it back to unit length.
            const Vector3 normal = TransformVector3({0, 0, 1}, object->GetMatrix());
            if (Add(*object, object->IsLocked(), object->Bounds().GetCenter(), normal))
                return 1;
            continue;
        }
        const Object3D* const leaf = object->IsFullySelected() ? nullptr : FindPartlySelectedLeaf(object, AsGroup);
        if (!leaf || leaf->GetType() != kTypeGObject)
            continue;
        const auto& surfaces = static_cast<const GObject*>(leaf)->surfaces;
        const int32_t index = FindOnlySelected(surfaces, [](const Surface3D& part) { return !part.IsPatchMesh(); });
        hasSeveral |= index == kSeveral;
        if (index < 0)
            continue;
        // The points of a clone are transformed, so the surface in the scene keeps its own.
        const std::unique_ptr<Surface3D> face(surfaces[index]->CloneGeometry());
        if (!face)
            return 1;
        face->owner = nullptr;
        face->TransformPoints(leaf->GetMatrix());
        // The cast to FlatSurface rests on the search above, which does not count patch meshes.
        if (Add(*object, leaf->IsLocked(), face->GetBounds().GetCenter(), static_cast<FlatSurface&>(*face).GetNormal()))
            return 1;
    }
    if (hasSeveral)
        userInterface->ErrorAlert(kErrorSeveralFaces);
    return 0;
}
