/*
 * Builds the flat outlines of a surface, or of a box's six faces laid out as a cross, and draws
 * them as guides. Build gathers the art, remembers its centre and shifts it to the origin, while
 * the callbacks record each face's rectangle. After BuildCross, those rectangles let FollowFaces
 * move existing art from the layout stored in the box's surfaces to the new one. A failed build
 * leaves no guides, and Draw then does nothing.
 */
#include "App/Views/Generators/FlatOutlines.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/PointMapping.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Scene/Objects/GObject.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace {

constexpr int kFaces = MapArtworkCommand::kBoxFaces, kTopFace = 4, kBottomFace = 5;

Point2D PlaceInCross(const MapArtworkCommand::FaceRects& faces, int face)
{
    // The four sides stand in a row on top of the bottom face's height. With sides 100, 60, 100
    // and 60 wide and 80 high and a bottom 60 high, face 2 goes to (160, 60), the top to (100,
    // 140) and the bottom to (100, 0).
    const float row = faces[kBottomFace].y1;
    if (face >= kTopFace)
        return {faces[0].x1, face == kTopFace ? row + faces[0].y1 : 0};
    Point2D place(0, row);
    for (int before = 0; before < face; ++before)
        place.x += faces[before].x1;
    return place;
}

// A row or column of faces, as it was when the art was drawn and as it is now.
struct Band {
    struct Extent {
        float start, length;
    };
    Extent then, now;

    float Growth() const { return now.length / then.length; }
};

// Beyond the ends the outer ones go on.
float MoveAlong(std::span<const Band> bands, float place, Band::Extent Band::*from, Band::Extent Band::*to)
{
    const Band* band = &bands.front();
    for (const Band& next : bands)
        if (place > (next.*from).start)
            band = &next;
    return (band->*to).start + (place - (band->*from).start) * (band->*to).length / (band->*from).length;
}

class CrossMapping final : public PointMapping {
public:
    CrossMapping(Object3D& box, const MapArtworkCommand::FaceRects& faces)
    {
        Band inWidth[kFaces], inHeight[kFaces];
        // The faces are told apart only by their order, so the iteration has to start afresh, and
        // the box must have all six surfaces.
        box.ResetSurfaceIterator();
        for (int face = 0; face < kFaces; ++face) {
            const Surface3D& surface = *box.NextSurface();
            const Point2D offset = surface.GetMapOffset(), scale = surface.GetMapScale();
            const Point2D now = PlaceInCross(faces, face), size = faces[face].MaxCorner();
            // The stored mapping is inverted to find where the face was: an offset of -100 and a
            // scale of 0.01 mean a start at 100 and a length of 100.
            inWidth[face] = {{-offset.x, 1 / scale.x}, {now.x, size.x}};
            inHeight[face] = {{-offset.y, 1 / scale.y}, {now.y, size.y}};
        }
        std::copy_n(inWidth, std::size(columns), columns);
        // From low to high, as MoveAlong needs them. Face 0 stands for the row of sides, and the
        // columns come from the four sides alone.
        std::ranges::copy(std::array{inHeight[kBottomFace], inHeight[0], inHeight[kTopFace]}, rows);
    }

    Point2D Map(const Point2D& point) override { return Follow(point, &Band::then, &Band::now); }
    Point2D MapBack(const Point2D& point) override { return Follow(point, &Band::now, &Band::then); }
    bool KeepsTextsWhole() const override { return true; }

    // Columns are compared with columns and rows with rows. If all columns grew by 1.2 and no row
    // grew, the change is still even.
    bool IsEven() const { return IsEven(columns) && IsEven(rows); }

private:
    Point2D Follow(const Point2D& point, Band::Extent Band::*from, Band::Extent Band::*to) const
    {
        return {MoveAlong(columns, point.x, from, to), MoveAlong(rows, point.y, from, to)};
    }
    static bool IsEven(std::span<const Band> bands)
    {
        constexpr float kUnnoticed = 1e-3f;
        return std::ranges::all_of(bands, [&](const Band& band) {
            return std::fabs(band.Growth() / bands.front().Growth() - 1) < kUnnoticed;
        });
    }

    Band columns[kTopFace], rows[3];
};

void DrawOutlineList(const ArtList& list, ViewMapping& mapping)
{
    for (const Art* const item : list) {
        if (const ArtComplex* const group = AsInnerContainer(item)) {
            DrawOutlineList(group->children, mapping);
        } else if (item->GetType() == kTypeArtPath && (item->flags & kArtGuide)) {
            const Path2D& contour = static_cast<const ArtPath*>(item)->path;
            // The pattern stays set afterwards, so the caller has to restore the solid pen.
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
    // Comes first, so that a failure cannot leave the former guides in place.
    Clear();
    std::unique_ptr<ArtList> made(new ArtList);
    if (!made || addGuides(*made) != 0)
        return false;
    Rect2D bounds;
    made->GetBounds(bounds, false, nullptr);
    centre = bounds.GetCenter();
    // `centre` keeps the offset, which is otherwise lost once the art lies around the origin.
    made->TranslateSelected(-centre, false);
    guides = std::move(made);
    return true;
}

bool FlatOutlines::BuildSurface(Surface3D& surface, const Object3D& object, Camera& camera)
{
    return Build([&](ArtList& list) {
        // Only the first rectangle is filled here; the others stay empty, so FollowFaces cannot
        // work from this build.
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
        // A second loop, because a face's place depends on other faces' rectangles: even face 0
        // needs the height of the bottom, which is measured last.
        for (int face = 0; face < kFaces; ++face) {
            faces[face].TranslateSelected(PlaceInCross(faceRects, face), false);
            if (list.MoveAllFrom(faces[face]))
                return kFailOutOfMemory;
        }
        return 0;
    });
}

bool FlatOutlines::FollowFaces(Object3D& box, Art& art) const
{
    CrossMapping mapping(box, faceRects);
    // When the growth is even the art is left untouched, and false tells the caller so.
    if (mapping.IsEven())
        return false;
    art.MapPoints(mapping);
    return true;
}

void FlatOutlines::Draw(ViewMapping& mapping) const
{
    if (!guides)
        return;
    DrawOutlineList(*guides, mapping);
    mapping.Port()->SetPenPattern(kPenSolid);
    guides->DrawFiltered(mapping, kDrawAll, nullptr);
}
