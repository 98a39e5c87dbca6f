/*
 * Fills the tables through which plug-ins make, inspect and change surfaces: what is common to
 * them, then patch meshes, polygons and regions. Entries that need paint attributes find them
 * through the surface's scene, so they fail for a surface that is in none. Reading a record is the
 * exception, as the plug-in supplies the table itself. Out-of-range indices are caught here before
 * the host's arrays are touched.
 */
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/PlugIn/Suites/SurfaceRecords.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

// Takes a pointer, so null reaches delete, which ignores it.
static constexpr auto kSurfaceDisposer = Slot([](Surface3D* surface) { delete surface; });

// Answers 0 when the block is null or the surface has no scene, before anything is written.
static constexpr auto kSurfaceWriter = Slot([](Surface3D& surface, GlobalHandle block) {
    PaintAttributeTable* const table = AttributesOf(surface.GetScene());
    return table && block && WriteObjectNative(surface, block, *table);
});

// Takes a surface just made, which may be null for want of memory.
static Surface3D* WithOwner(Surface3D* surface, Object3D* owner)
{
    // Sets just the link from the surface to its owner; nothing here enters the surface among the
    // owner's own.
    if (surface)
        surface->owner = owner;
    return surface;
}

// SurfaceExtendBounds replaces the box with the surface's bounds; what the box held before is
// lost.
const ZVSurfaceTable kZVSurfaceTable = {
    .SurfaceGetParent = kGetter<Surface3D, &Surface3D::owner>,
    .SurfaceGetAttributes = Slot<1>([](Surface3D& surface, ZVAttrDictEntry*& entry) {
        const PaintAttributeTable* const table = AttributesOf(surface.GetScene());
        // The plug-in gets the address of the entry in the scene's table, not a copy. Success is
        // 0; without a table the answer is 1 and the plug-in's pointer stays as it was.
        if (table)
            entry = ToFace(&(*table)[surface.GetAttrIndex()]);
        return !table;
    }),
    .SurfaceGetAttrIndex = kGetter<Surface3D, &Surface3D::attrIndex>,
    .SurfaceSetAttrIndex = Slot([](Surface3D& surface, int32_t index) { surface.SetAttrIndex(nullptr, index, false); }),
    .SurfaceGetMapOffset = Slot([](Surface3D& surface, Point2D& offset) { offset = surface.GetMapOffset(); }),
    .SurfaceGetMapScale = Slot([](Surface3D& surface, Point2D& scale) { scale = surface.GetMapScale(); }),
    .SurfaceExtendBounds = Slot([](Surface3D& surface, BBox3D& box) { box = surface.GetBounds(); }),
    .SurfaceGetArtBounds = Slot([](Surface3D& surface, Rect2D& bounds) { return surface.GetArtBounds(bounds); }),
    .SurfaceRenderArtPreview = Slot([](Surface3D& surface, const Rect2D& part, int32_t width, int32_t height) {
        // Without a scene there is no table to paint from, and the answer is null.
        PaintAttributeTable* const table = AttributesOf(surface.GetScene());
        return table ? surface.RasterizeMappedArt(part, width, height, *table) : nullptr;
    }),
    .SurfaceGetMappingRect =
        Slot([](Surface3D& surface, const Vector3& point, Point2D& inMap) { inMap = surface.PointToMap(point); }),
    .SurfaceIsSelected = Slot([](Surface3D& surface) { return surface.IsSelected(); }),
    .SurfaceIsFullySelected = Slot([](Surface3D& surface) { return surface.IsFullySelected(); }),
};

const ZVPatchMeshTable kZVPatchMeshTable = {
    .PatchMeshNew = Slot([](Object3D* object) {
        PatMesh* const mesh = new PatMesh;
        // The object serves to find the scene in which the name has to be unique; the mesh is not
        // attached to it here. With no object or no scene the mesh is returned without a name
        // being assigned. The test of mesh covers an allocation that gave null.
        if (Scene3D* const scene = mesh && object ? object->GetScene() : nullptr) {
            mesh->SetDefaultName(1);
            scene->AssignUniqueName(mesh, kNameOfPatchMesh);
        }
        return mesh;
    }),
    .PatchMeshGetWord19 = kGetter<PatMesh, &PatMesh::columns>,
    .PatchMeshGetWord20 = kGetter<PatMesh, &PatMesh::rows>,
    .PatchMeshGetWord21 = kGetter<PatMesh, &PatMesh::patchCount>,
    .PatchMeshGetPatch = Slot([](PatMesh& mesh, int32_t column, int32_t row, ZVPatch*& patch) {
        // Column and row are clamped, which needs at least one patch to clamp to, so an empty mesh
        // gives null.
        patch = mesh.patchCount > 0 ? ToFace(mesh.PatchSlotClamped(column, row)) : nullptr;
    }),
    .PatchMeshGetPatchAt = Slot([](PatMesh& mesh, int32_t index, ZVPatch*& patch) {
        // No clamping here: with 6 patches, 0 to 5 give a patch, while -1 and 6 give null.
        patch = index >= 0 && index < mesh.patchCount ? ToFace(mesh.PatchSlot(index)) : nullptr;
    }),
    .PatchMeshCall = kSurfaceWriter,
    .PatchMeshCall2 = Slot([](PatMesh& mesh, GlobalHandle block, PaintAttributeTable& table) {
        // The table comes from the plug-in, so a mesh that is in no scene yet can be read too.
        return ReadSurfaceFromGlobal(mesh, block, table);
    }),
};

const ZVPolygonTable kZVPolygonTable = {
    .PolygonNew = Slot([](Object3D* parent) { return WithOwner(new Polygon3D, parent); }),
    .PolygonDispose = kSurfaceDisposer,
    .PolygonCountVertices = kGetter<Polygon3D, &Polygon3D::vertexCount>,
    .PolygonGetVertex = Slot([](Polygon3D& polygon, int32_t index, Vector3& vertex) {
        // For an index outside the polygon the vertex is left untouched, and the plug-in is not
        // told.
        if (index >= 0 && index < polygon.vertexCount)
            vertex = polygon.vertices[index];
    }),
    .PolygonSetVertices = Slot([](Polygon3D& polygon, int32_t count, const Vector3* vertices) {
        // The array is taken by pointer, so null is not stopped here but goes on to SetVertices.
        return polygon.SetVertices(count, vertices);
    }),
    .PolygonGetNormal = Slot([](Polygon3D& polygon, Vector3& normal) { normal = polygon.GetNormal(); }),
    .PolygonSetVector = Slot([](Polygon3D& polygon, const Vector3& normal) { polygon.normal = normal; }),
};

// A null region counts 1 contour, as does a region without holes. RegionAddHole turns AddHole's 0,
// its success, into true. RegionSetVector stores the vector in viewNormal as given, without
// scaling it to unit length.
const ZVRegionTable kZVRegionTable = {
    .RegionNew = Slot([](Object3D* parent) { return WithOwner(new Region3D, parent); }),
    .RegionDispose = kSurfaceDisposer,
    .RegionCountContours = Slot<1>([](Region3D& region) { return region.holes.Count() + 1; }),
    .RegionGetContour = Slot([](Region3D& region, int32_t index) {
        // Contour 0 is the outline and the holes follow. A region with two holes counts 3
        // contours: index 2 gives holes[1], and index 3 gives null.
        return index == 0                                   ? &region.outline
               : index > 0 && index <= region.holes.Count() ? region.holes[index - 1]
                                                            : nullptr;
    }),
    .RegionGetNormal = Slot([](Region3D& region, Vector3& normal) { normal = region.GetNormal(); }),
    .RegionSetVector = Slot([](Region3D& region, const Vector3& normal) { region.viewNormal = normal; }),
    .RegionGetFrame = Slot([](Region3D& region, Vector3& origin, Vector3& up, Vector3& across) {
        // One call supplies all three vectors, so they belong to the same frame. If the plug-in
        // leaves out any of the three pointers, none is written.
        const MapFrame frame = region.GetFrame();
        origin = frame.origin;
        up = frame.up;
        across = frame.across;
    }),
    .RegionTakeContours = Slot([](Region3D& region, Path3D& outline) { return region.TakeContours(&outline); }),
    .RegionAddHole = Slot([](Region3D& region, Path3D& hole) { return region.AddHole(&hole) == 0; }),
    .RegionWriteNative = kSurfaceWriter,
    .RegionReadFromGlobal = Slot([](Region3D& region, GlobalHandle block, PaintAttributeTable& table) {
        return ReadSurfaceFromGlobal(region, block, table);
    }),
};
