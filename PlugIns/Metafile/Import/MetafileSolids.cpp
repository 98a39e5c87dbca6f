/*
 * Builds the host's solids from polygons, from primitives such as boxes and cones, and from
 * surface data stored in the program's own format. Geometry is read first, since asking the input
 * for the attributes behind it overwrites the record. The attributes are then consumed up to the
 * end of their container or to a record that belongs to the group. A new object is held by an
 * owning handle until its solid or group has taken it, so a failure on the way disposes of it.
 */
#include "PlugIns/Metafile/Import/MetafileSolids.h"

#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Metafile/MetafilePlugIn.h"
#include "PlugIns/Metafile/MetafileRecords.h"

namespace {

using enum MetafileType;

constexpr auto kOwnPatchMesh = static_cast<int32_t>(0xE2706174), kOwnRegion = static_cast<int32_t>(0xE272676E);

void RequireMemory(bool hasSufficed)
{
    MetafileRequire(hasSufficed, kMetafilePlugInNoMemory);
}

void AddSurface(ZVObject* solid, MadeObject surface)
{
    RequireMemory(Objects().gObject->GObjectAddSurface(solid, surface.get()) == 0);
    // Released only once the solid has accepted the surface, so it is neither lost nor disposed of
    // twice.
    surface.release();
}

// --- Attributes

// Behind an AttributeSet.
void MetafileApplyAttributes(MetafileInput& input, ZVObject* surface, bool isFilled)
{
    std::optional<MetafileColor> color;
    // Reads to the end of the set's container, passing through deeper ones such as a texture's. Of
    // several colours the last one counts.
    for (const int set = input.Depth(); const MetafileObject* const object = input.NextDetailWithin(set);) {
        if (object->type == kDiffuseColor)
            color = FloatsOf<MetafileColor>(*object);
    }

    const auto& entries = Host<ZVAttrDictEntrySuite>();
    const auto& dictionaries = Host<ZVAttrDictSuite>();
    ZVAttrDictEntry* entry = entries.NewEntry();
    RequireMemory(entry);
    if (color)
        Host<ZVLnmColorSuite>().SetRGB(entries.GetFillColor(entry), color->red, color->green, color->blue);
    else if (!isFilled)
        Host<ZVLnmColorSuite>().SetKind(entries.GetFillColor(entry), kZVNoColor);
    entries.SetNoStroke(entry);
    Objects().surface->SurfaceSetAttrIndex(surface, dictionaries.AddEntry(dictionaries.GetDocumentAttrDict(), &entry));
}

// A polygon has one normal, so the last one counts.
void MetafileApplyVertexNormals(MetafileInput& input, ZVObject* polygon, uint32_t sets)
{
    // A set is counted when its container closes back to the list's depth. With the list at depth
    // 2, each vertex opens to 3 and closes to 2; after four vertices the loop ends before the
    // list's own end, which is left to the caller. Containers nested deeper close to 3 or more and
    // don't count. If there are fewer sets than announced, the end of the list stops it.
    for (const int list = input.Depth(); sets > 0;) {
        const MetafileObject* const object = input.NextDetailWithin(list);
        if (!object)
            return;
        if (object->type == kNormal) {
            const auto normal = FloatsOf<ZVPoint3D>(*object);
            Objects().polygon->PolygonSetVector(polygon, &normal);
        }
        sets -= object->type == kEndContainer && input.Depth() == list;
    }
}

// --- Polygons

MadeObject PolygonOf(const MetafileObject& geometry, ZVObject* solid)
{
    constexpr std::size_t kCoordinates = 3;
    std::vector<ZVPoint3D> vertices;
    // The first number is the count, and coordinates follow in threes: four vertices make 13
    // numbers, read from 1, 4, 7 and 10.
    for (std::size_t number = 1; number < geometry.numbers.size(); number += kCoordinates)
        vertices.push_back(FloatsOf<ZVPoint3D>(geometry, number));

    const ZVPolygonTable& polygons = *Objects().polygon;
    MadeObject polygon = Made(polygons.PolygonNew(solid), polygons.PolygonDispose);
    RequireMemory(polygons.PolygonSetVertices(polygon.get(), geometry.Get<int32_t>(), vertices.data()) == 0);
    return polygon;
}

MadeObject MetafileImportPolygon(MetafileInput& input, const MetafileObject& geometry, ZVObject* parent)
{
    MadeObject solid = NewSolid(parent);
    // Has to come before the loop, whose first read replaces the record that geometry refers to.
    MadeObject polygon = PolygonOf(geometry, solid.get());
    // Holds until a fill style says otherwise. It reaches the attributes as it stands when their
    // set is met, so a style must precede the set.
    bool isFilled = true;
    for (const int own = input.Depth(); const MetafileObject* const object = input.NextDetailWithin(own);) {
        if (object->type == kAttributeSet)
            MetafileApplyAttributes(input, polygon.get(), isFilled);
        else if (object->type == kFillStyle)
            isFilled = object->Get<MetafileFill>() == kMetafileFilled;
        else if (object->type == kVertexAttributeSetList)
            MetafileApplyVertexNormals(input, polygon.get(), object->Get<MetafileSetList>().SetCount());
    }
    AddSurface(solid.get(), std::move(polygon));
    return solid;
}

// --- Primitives

// As it stands here, that of an object without data.
struct PrimitiveFrame {
    ZVPoint3D orientation = {0, 1, 0}, majorAxis = {0, 0, 1}, minorAxis = {1, 0, 0}, origin;
};

struct Primitive {
    MetafileType type;
    ZVBuildSolid ZVGObjectTable::*build;
    ZVPoint3D sizeInAxes;                 // 2 where the axis is a radius
    ZVPoint3D centerInAxes;               // from the origin
    std::span<const int32_t> faces;       // in the order of their attribute sets
    float ZVPoint3D::*diameter = nullptr; // of what is revolved; without any, the host would complain of the profile
};

// Position is the place in the file, value the host's surface: a cylinder's first set goes to
// surface 1 and its third to surface 0.
constexpr int32_t kBoxFaces[] = {0, 2, 1, 3, 4, 5}, kConeFaces[] = {0, 1}, kCylinderFaces[] = {1, 2, 0};
constexpr int32_t kSphereFaces[] = {0};

// The centres turn the file's origin into the middle that the host builds around: from a corner
// for the box, from the base for cone and cylinder, while that of an ellipsoid is already the
// middle.
constexpr Primitive kPrimitives[] = {
    {kBox, &ZVGObjectTable::GObjectBuildBox, {1, 1, 1}, {0.5f, 0.5f, 0.5f}, kBoxFaces},
    {kCone, &ZVGObjectTable::GObjectBuildCone, {2, 1, 2}, {0, 0.5f, 0}, kConeFaces, &ZVPoint3D::x},
    {kCylinder, &ZVGObjectTable::GObjectBuildCylinder, {2, 1, 2}, {0, 0.5f, 0}, kCylinderFaces, &ZVPoint3D::x},
    {kEllipsoid, &ZVGObjectTable::GObjectBuildSphere, {2, 2, 2}, {0, 0, 0}, kSphereFaces, &ZVPoint3D::y},
};

bool FindAttributeSet(MetafileInput& input)
{
    // Not limited to a container, so sets in containers further on are found too. The search ends
    // at a record for the group, which stays held back, so asking again gives false again.
    const MetafileObject* object = input.NextDetail();
    while (object && object->type != kAttributeSet)
        object = input.NextDetail();
    return object;
}

MadeObject MetafileImportPrimitive(MetafileInput& input, const MetafileObject& geometry, const Primitive& primitive,
                                   ZVObject* parent)
{
    const PrimitiveFrame frame = geometry.numbers.empty() ? PrimitiveFrame() : FloatsOf<PrimitiveFrame>(geometry);
    const auto along = [&](const ZVPoint3D& axes) {
        // The width comes from the minor axis, the height from the orientation and the depth from
        // the major axis. A box with 4, 2 and 6 there and its origin at 0 has the size {4, 2, 6}
        // and the centre {2, 1, 3}.
        return ZVPoint3D{frame.minorAxis.x * axes.x, frame.orientation.y * axes.y, frame.majorAxis.z * axes.z};
    };
    // Checked again after the arithmetic, because finite input can still overflow: a radius of
    // 3e38 doubled is infinite.
    const ZVPoint3D size = Finite(along(primitive.sizeInAxes));
    const ZVPoint3D center = Finite(frame.origin + along(primitive.centerInAxes));
    if (primitive.diameter && size.*primitive.diameter == 0)
        return {nullptr, nullptr};

    const ZVGObjectTable& solids = *Objects().gObject;
    // Null from the host isn't treated as a failure here: no attributes are read, and the caller
    // passes over the empty result.
    MadeObject solid((solids.*primitive.build)(parent, &center, &size, 0), solids.GObjectDispose);
    for (const int32_t face : primitive.faces) {
        // When the file has fewer sets than there are faces, the remaining faces stay as they were
        // built.
        if (solid && FindAttributeSet(input))
            MetafileApplyAttributes(input, solids.GObjectGetSurface(solid.get(), face), true);
    }
    return solid;
}

// --- The program's own surfaces

void ReadOwnSurface(ZVObject* surface, ZVReadSurface read, const std::string& record)
{
    // The host reads from a global memory block, so the record is copied into one. It is freed
    // when this function ends, also by an exception.
    const std::unique_ptr<GlobalBlock, decltype(&GlobalFree)> block(
        GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, record.size()), GlobalFree);
    RequireMemory(block != nullptr);
    std::ranges::copy(record, static_cast<char*>(GlobalLock(block.get())));
    // The address from GlobalLock holds only while the block is locked; the host is given the
    // handle, not the address.
    GlobalUnlock(block.get());
    RequireMemory(read(surface, block.get(), Host<ZVAttrDictSuite>().GetDocumentAttrDict()));
}

} // namespace

MadeObject Made(ZVObject* object, void (*dispose)(ZVObject*))
{
    // Null from the host's constructors counts as a lack of memory, so what this returns is never
    // null.
    RequireMemory(object);
    return {object, dispose};
}

MadeObject NewSolid(ZVObject* parent)
{
    return Made(Objects().gObject->GObjectNew(parent), Objects().gObject->GObjectDispose);
}

MadeObject MetafileImportGeometry(MetafileInput& input, const MetafileObject& geometry, ZVObject* parent)
{
    if (geometry.type == kPolygon)
        return MetafileImportPolygon(input, geometry, parent);
    // The general polygons and grids that export writes are in neither place, so they give null
    // and are passed over.
    if (const auto* const found = std::ranges::find(kPrimitives, geometry.type, &Primitive::type);
        found != std::end(kPrimitives))
        return MetafileImportPrimitive(input, geometry, *found, parent);
    return {nullptr, nullptr};
}

bool MetafileImportOwnSurface(const MetafileObject& object, ZVObject* solid)
{
    const bool isMesh = object.code == kOwnPatchMesh;
    // The code is looked at only together with the unknown type; any other record is refused
    // before anything is made.
    if (object.type != kUnknown || (!isMesh && object.code != kOwnRegion))
        return false;
    const ZVPatchMeshTable& meshes = *Objects().patchMesh;
    const ZVRegionTable& regions = *Objects().region;
    MadeObject surface =
        Made(isMesh ? meshes.PatchMeshNew(solid) : regions.RegionNew(solid), Objects().polygon->PolygonDispose);
    ReadOwnSurface(surface.get(), isMesh ? meshes.PatchMeshCall2 : regions.RegionReadFromGlobal, object.bytes);
    AddSurface(solid, std::move(surface));
    return true;
}
