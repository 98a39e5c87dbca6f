#include "App/Render/Items/LinesBeside.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <algorithm>
#include <map>
#include <vector>

namespace {

// Calls visit(from, segment) for those that are stroked, or for those that are not, until it answers true.
template<class Visit>
bool AnySegment(const Path2D& contour, bool isStroked, const Visit& visit)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        if (!(contour.segments[i]->flags & kSegNoStroke) == isStroked &&
            visit(contour.GetAnchor(i), *contour.segments[i]))
            return true;
    return false;
}

// Whether a stroke of the contour runs along a side of the face that has none, so close that it reaches into the face.
bool ReachesInto(const Path2D& contour, const FaceRecord& face, double reach)
{
    const auto runsAlong = [&](const Point2D& from, const Segment2D& line) {
        return std::ranges::all_of(std::array{0.4, 0.6}, [&](double t) {
            const Point2D point = line.PointAt(from, static_cast<float>(t));
            return AnySegment(*face.outline, false, [&](const Point2D& start, const Segment2D& side) {
                Rect2D box(start);
                for (int i = 0; i < 3; i++)
                    box.Extend(side.GetPoint(i));
                box.Inset(static_cast<float>(-reach), static_cast<float>(-reach));
                return box.Contains(point) &&
                       (ClosestChord(start, side, point).ClosestTo(point) - point).Length() < reach;
            });
        });
    };
    return AnySegment(contour, true, runsAlong);
}

} // namespace

void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes)
{
    std::map<std::pair<const PatMesh*, int>, std::vector<PatchRenderItem*>> surfaces; // as the eye sees them
    for (RenderItem* item : items)
        if (item->Kind() == kItemPatch && item->HasWideStroke(attributes)) {
            auto* const face = static_cast<PatchRenderItem*>(item);
            surfaces[{face->mesh, SideOf(*face->paramFace)}].push_back(face);
        }
    for (const auto& [surface, faces] : surfaces)
        for (PatchRenderItem* face : faces) {
            PollRenderCancel();
            const double reach = attributes[face->attrIndex].lineWidth / 2;
            for (const PatchRenderItem* other : faces)
                for (const FaceRecord* piece : other->faces)
                    if (other != face && std::ranges::any_of(face->faces, [&](const FaceRecord* own) {
                            return ReachesInto(*piece->outline, *own, reach);
                        }))
                        face->linesBeside.Append(piece->outline->Clone());
        }
}
