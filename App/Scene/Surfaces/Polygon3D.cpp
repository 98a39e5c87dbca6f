/*
 * Holds a facet's vertices in one block and derives the normal, the map frame and the guide art
 * from them. SetVertices and FreeVertices are where the block changes hands, and the count tells
 * which allocator it came from, so pointer and count have to change together. GetFrame reads its
 * corners straight from the vertices, so the frame follows a transform without being updated.
 */
#include "App/Scene/Surfaces/Polygon3D.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/ModelMatrixGuard.h"

#include <algorithm>
#include <memory>

// Nearly all polygons are the sides of solids, which have four vertices.
constexpr int32_t kQuad = 4;
static constinit BlockMgr quadPool{kQuad * sizeof(Vector3), 30, 300};

void Polygon3D::SetDefaultName(int number)
{
    SetName(DefaultObjectName(kNameOfPolygon, number).c_str());
}

Polygon3D* Polygon3D::CloneGeometry() const
{
    std::unique_ptr<Polygon3D> copy(new Polygon3D);
    if (!copy || copy->SetVertices(vertexCount, vertices))
        return nullptr;
    CopySettingsTo(*copy);
    return copy.release();
}

int Polygon3D::SetVertices(int32_t count, const Vector3* points)
{
    // The old block goes first, so the points must not lie in this polygon's own vertices.
    FreeVertices();
    if (count < 1)
        return 0;
    vertices = count == kQuad ? static_cast<Vector3*>(quadPool.Alloc())
                              : AllocateArray<Vector3>(static_cast<std::size_t>(count)).release();
    if (!vertices)
        return 1;
    // Set only once the block exists: after a failed allocation the polygon stays empty, with a
    // null pointer and a count of 0.
    vertexCount = count;
    if (points)
        std::uninitialized_copy_n(points, count, vertices);
    else
        std::uninitialized_value_construct_n(vertices, count);
    return 0;
}

void Polygon3D::FreeVertices()
{
    // Must make the same choice as SetVertices: a block for four vertices goes back to the pool,
    // one of another size to the general allocator.
    if (vertexCount == kQuad)
        quadPool.Free(vertices);
    else
        ReleaseBlock(vertices);
    vertices = nullptr;
    vertexCount = 0;
}

// --- Geometry

void Polygon3D::TransformPoints(const Matrix4& matrix)
{
    for (Vector3& vertex : Vertices())
        vertex = TransformPoint3(vertex, matrix);
}

void Polygon3D::TranslatePoints(const Vector3& vector)
{
    for (Vector3& vertex : Vertices())
        vertex += vector;
}

BBox3D Polygon3D::GetBounds() const
{
    // Starts at a vertex, since a box begun at zero would always take in the origin.
    BBox3D box(vertexCount > 0 ? vertices[0] : Vector3());
    for (const Vector3& vertex : Vertices())
        box.Extend(vertex);
    return box;
}

int Polygon3D::ReverseOrientation()
{
    // Vertex 0 changes too, and the frame with it: a, b, c, d had its origin at a, and d, c, b, a
    // has it at d.
    std::ranges::reverse(Vertices());
    return 0;
}

// The first three vertices may turn against the rest: at a dent, or where a bevel makes a short side shrink to less
// than nothing. The side is then that of the greater part of the area.
Vector3 Polygon3D::GetNormal() const
{
    if (!HasFrame())
        return {};
    // Sums the triangles fanned out from vertex 0, each signed against the first. For (0,0),
    // (2,1), (4,0), (2,4), with its dent at the second vertex, the first product is -4 and the
    // next 16. Measured along the first they add up to 4 - 16 = -12, so the first direction is
    // turned round.
    const auto fanAt = [this](int32_t i) { return Cross(vertices[i - 1] - vertices[0], vertices[i] - vertices[0]); };
    const Vector3 first = Normalized(fanAt(2));
    double area = 0; // twice
    for (int32_t i = 2; i < vertexCount; i++)
        area += Dot(first, fanAt(i));
    return area < 0 ? -first : first;
}

// --- Map space

MapFrame Polygon3D::GetFrame() const
{
    return HasFrame() ? MapFrame{vertices[0], vertices[1], vertices[std::min(vertexCount, kQuad) - 1]} : MapFrame();
}

Rect2D Polygon3D::GetMapArea() const
{
    Rect2D area({}, GetMapExtent());
    for (const Vector3& vertex : Vertices())
        area.Extend(PointToMap(vertex));
    return area;
}

int Polygon3D::AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode)
{
    frame = GetMapFrameRect(matrix, mode);
    const ModelMatrixGuard placed(camera, matrix);
    const std::unique_ptr<Polygon3D> seen(CloneGeometry());
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    std::unique_ptr<ArtPath> guide(NewFrameGuide(frame.MaxCorner()));
    if (!seen || !group || !guide)
        return 1;
    // Only the clone moves into view space. The normal kept below is thus a view space normal,
    // while the vertices stay as they were.
    seen->TransformPoints(camera.GetViewMatrix());
    normal = seen->GetNormal();
    guide->path.flags |= FacingMark(FacesAway(camera, normal, seen->GetFrame().origin));
    return group->AppendNew(guide.release()) || list.AppendNew(group.release());
}
