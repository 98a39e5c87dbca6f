/*
 * Draws the patches of a mesh as line art in the mesh's own parameters. BuildGridArt adds one
 * paint to the table and passes its index down, so the lines of every patch share it.
 * NewPatchLines then makes a group for one patch, and the caller takes over the finished grid.
 */
#include "App/Render/Mesh/GridArt.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Mesh/PatMesh.h"

#include <memory>

int32_t AddOutlinePaint(PaintAttributeTable& attributes)
{
    return attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0), 0);
}

static ArtGroup* NewPatchLines(const BezierPatch& patch, int32_t paint, bool innerLines)
{
    auto lines = std::make_unique<ArtGroup>();
    const auto append = [&](std::initializer_list<Point2D> points) -> Path2D& {
        ArtPath* const line = new ArtPath(patch.paramOrigin + *points.begin());
        for (const Point2D& point : points)
            line->path.AppendNew(new LineSegment2D(patch.paramOrigin + point));
        line->SetFlags(kArtStroked | kArtUnclipped | kArtNoRefit);
        line->attrIndex = paint;
        lines->AppendChild(line);
        return line->path;
    };
    append({{0, 0}, {0, 1}, {1, 1}, {1, 0}, {0, 0}}).flags |= kPathClosed;

    // A patch spans one unit each way from its paramOrigin, so at an origin of (2, 0) the inner
    // lines of constant s lie at 2 1/3 and 2 2/3.
    constexpr float kThirds[] = {1.0f / 3, 2.0f / 3};
    // With kPatchStraightV only the two lines of constant s are drawn, otherwise four.
    if (innerLines && !(patch.flags & kPatchStraightV))
        for (const float t : kThirds)
            append({{0, t}, {1, t}});
    if (innerLines)
        for (const float s : kThirds)
            append({{s, 0}, {s, 1}});
    return lines.release();
}

ArtGroup* BuildGridArt(const PatMesh& mesh, PaintAttributeTable& attributes, bool innerLines)
{
    const int32_t paint = AddOutlinePaint(attributes);
    auto grid = std::make_unique<ArtGroup>();
    for (const BezierPatch* patch : mesh.Patches())
        grid->AppendChild(NewPatchLines(*patch, paint, innerLines));
    return grid.release();
}
