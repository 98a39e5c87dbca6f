#include "App/Views/Generators/FlatOutlines.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Scene/Objects/GObject.h"
#include "App/System/Failure.h"

namespace {

constexpr int kFaces = MapArtworkCommand::kBoxFaces, kTopFace = 4, kBottomFace = 5;

Point2D PlaceInCross(const MapArtworkCommand::FaceRects& faces, int face)
{
    const float row = faces[kBottomFace].y1;
    if (face >= kTopFace)
        return {faces[0].x1, face == kTopFace ? row + faces[0].y1 : 0};
    Point2D place(0, row);
    for (int before = 0; before < face; ++before)
        place.x += faces[before].x1;
    return place;
}

void DrawOutlineList(const ArtList& list, ViewMapping& mapping)
{
    for (const Art* const item : list) {
        if (const ArtComplex* const group = AsInnerContainer(item)) {
            DrawOutlineList(group->children, mapping);
        } else if (item->GetType() == kTypeArtPath && (item->flags & kArtGuide)) {
            const Path2D& contour = static_cast<const ArtPath*>(item)->path;
            mapping.Port()->SetPenPattern(contour.flags & kPathSideMark2 ? kPenLightGray : kPenWhite);
            contour.DrawOutline(mapping);
        }
    }
}

} // namespace

void FlatOutlines::Clear()
{
    guides.reset();
    centre = {};
    faceRects = {};
}

bool FlatOutlines::Build(const std::function<int(ArtList&)>& addGuides)
{
    const BusyCursorGuard busy;
    Clear();
    std::unique_ptr<ArtList> made(new ArtList);
    if (!made || addGuides(*made) != 0)
        return false;
    Rect2D bounds;
    made->GetBounds(bounds, false, nullptr);
    centre = bounds.GetCenter();
    made->TranslateSelected(-centre, false);
    guides = std::move(made);
    return true;
}

bool FlatOutlines::BuildSurface(Surface3D& surface, const Object3D& object, Camera& camera)
{
    return Build([&](ArtList& list) {
        return surface.AddMapFrameArt(camera, object.GetMatrix(), list, faceRects[0], surface.GetMapMode());
    });
}

bool FlatOutlines::BuildCross(Object3D& box, Camera& camera)
{
    return Build([&](ArtList& list) -> int {
        ArtList faces[kFaces];
        box.ResetSurfaceIterator();
        for (int face = 0; face < kFaces; ++face)
            if (box.NextSurface()->AddMapFrameArt(camera, box.GetMatrix(), faces[face], faceRects[face], kMapArcLength))
                return kFailOutOfMemory;
        for (int face = 0; face < kFaces; ++face) {
            faces[face].TranslateSelected(PlaceInCross(faceRects, face), false);
            if (list.MoveAllFrom(faces[face]))
                return kFailOutOfMemory;
        }
        return 0;
    });
}

void FlatOutlines::Draw(ViewMapping& mapping) const
{
    if (!guides)
        return;
    DrawOutlineList(*guides, mapping);
    mapping.Port()->SetPenPattern(kPenSolid);
    guides->DrawFiltered(mapping, kDrawAll, nullptr);
}
