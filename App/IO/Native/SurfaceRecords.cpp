/*
 * Stores polygons, regions and patch meshes, and reads them back. Each record holds the common
 * fields, then the shape, then the artwork, and Surface3D passes the work to the kind at hand.
 * Reading starts after the tag, on a surface already made to suit it. It answers false if the
 * input ends before the artwork or the shape is of no use, and the caller then drops the surface.
 * Patches are first gathered in PatchRecords, because they refer to each other by their place in
 * the record.
 */
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Native/StoredArt.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <vector>

// --- What all surfaces have

static void BeginSurface(OStrm3D& stream, NativeKeyword tag, const Surface3D& surface, const char* flagsLabel)
{
    stream.BeginRecord(tag);
    if (stream.Version() >= kSinceSurfaceNames)
        stream.WriteObjectRef(surface.GetName());
    stream.WriteFlags(surface.flags, flagsLabel);
    stream.WriteInt(surface.attrIndex, "attrIndex");
}

static void ReadCommonFields(NativeReader& reader, Surface3D& surface, const PaintAttributeTable& attributes)
{
    if (reader.version >= kSinceSurfaceNames)
        surface.SetName(reader.ReadString().c_str());
    surface.flags = reader.ReadUnsigned();
    const int32_t index = reader.ReadInt();
    // An index outside the table becomes 0: with five attributes 4 is kept, while 5 and -1 are
    // not.
    surface.attrIndex = index >= 0 && index < attributes.Count() ? index : 0;
}

static void WriteMapPlacement(OStrm3D& stream, const Surface3D& surface)
{
    stream.WritePoint2(surface.mapOffset);
    stream.WriteScale(surface.mapScale);
}

static void ReadMapPlacement(NativeReader& reader, Surface3D& surface)
{
    // Older records lack both fields, so the surface keeps the placement it was made with.
    if (reader.version < kSinceMapPlacement)
        return;
    surface.mapOffset = reader.ReadPoint2();
    surface.mapScale = reader.ReadPoint2();
}

static void WriteSurfaceArtwork(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes)
{
    OStrm3D::ArtOutput writer(stream);
    stream.BeginRecord(kTagArtwork);
    WriteStoredArt(writer.output, art, attributes);
    stream.EndRecord(kTagArtwork);
}

// The last field of every surface. Answers whether all those before it were there.
static bool ReadSurfaceArtwork(NativeReader& reader, Surface3D& surface, PaintAttributeTable& attributes)
{
    // Only the end of the input counts as a failure. Another token in this place leaves the
    // surface without art but still acceptable.
    const int tag = reader.ReadToken();
    if (ArtList* const art = tag == kTagArtwork ? reader.ReadArtList(attributes).release() : nullptr) {
        surface.SetArtB(art, 0);
        // Gives up the reference that came with the list, now that the surface has been given it.
        art->Release();
    }
    return tag != kTokenEnd;
}

// The art is the caller's choice and need not be the surface's own: it may be a converted list, or
// null where another surface holds the shared art.
void Surface3D::WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const
{
    if (GetType() == kTypePatMesh)
        static_cast<const PatMesh*>(this)->WriteNative(stream, art, attributes);
    else if (GetType() == kTypePolygon3D)
        static_cast<const Polygon3D*>(this)->WriteNative(stream, art, attributes);
    else
        static_cast<const Region3D*>(this)->WriteNative(stream, art, attributes);
}

bool Surface3D::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    if (GetType() == kTypePatMesh)
        return static_cast<PatMesh*>(this)->ReadNative(reader, attributes);
    if (GetType() == kTypePolygon3D)
        return static_cast<Polygon3D*>(this)->ReadNative(reader, attributes);
    return static_cast<Region3D*>(this)->ReadNative(reader, attributes);
}

// --- Polygons

void Polygon3D::WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const
{
    BeginSurface(stream, kTagPolygon3D, *this, "flags");
    WriteMapPlacement(stream, *this);
    stream.WriteInt(vertexCount, "nverts");
    for (const Vector3& vertex : Vertices())
        stream.WritePoint3(vertex);
    WriteSurfaceArtwork(stream, art, attributes);
    stream.EndRecord(kTagPolygon3D);
}

bool Polygon3D::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    ReadCommonFields(reader, *this, attributes);
    ReadMapPlacement(reader, *this);
    std::vector<Vector3> points;
    reader.input.Repeat(reader.ReadInt(), [&](int32_t) { points.push_back(reader.ReadPoint3()); });
    // The number of vertices is that of the points gathered, not the one stated in the record.
    SetVertices(static_cast<int32_t>(points.size()), points.data());
    // The artwork is read first, so the reader gets past it even when there are no vertices.
    return ReadSurfaceArtwork(reader, *this, attributes) && vertexCount > 0;
}

// --- Regions

enum KnotKind : int32_t { kStraightKnot = 0, kCurvedKnot = 1 };

// The count comes before the start point, which it leaves out. A line and then a curve give 2, the
// start, 0 and one point, 1 and three points.
void Path3D::WriteNative(OStrm3D& stream) const
{
    stream.WriteInt(knots.Count(), "path elements");
    stream.WritePoint3(start, "start");
    for (const PathElem3D* knot : knots) {
        stream.WriteInt(knot->IsCurve() ? kCurvedKnot : kStraightKnot);
        if (knot->IsCurve()) {
            stream.WritePoint3(knot->GetPoint(0));
            stream.WritePoint3(knot->GetPoint(1));
        }
        stream.WritePoint3(knot->GetEndPoint());
    }
}

void Path3D::ReadNative(NativeReader& reader)
{
    const int32_t count = reader.ReadInt();
    start = reader.ReadPoint3();
    reader.input.Repeat(count, [&](int32_t) {
        const int32_t kind = reader.ReadInt();
        // An element of another kind adds nothing, and no points are read for it.
        if (kind == kStraightKnot)
            AppendLine(reader.ReadPoint3());
        else if (kind == kCurvedKnot) {
            // The braces matter: their calls run from left to right, while the order of calls
            // among function arguments is not fixed and could mix up the points.
            const Vector3 points[] = {reader.ReadPoint3(), reader.ReadPoint3(), reader.ReadPoint3()};
            AppendCurve(points[0], points[1], points[2]);
        }
    });
}

void Region3D::WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const
{
    BeginSurface(stream, kTagRegion3D, *this, "Flags");
    // The frame is there only if the flag is set. ReadNative tests the same flag, so it must have
    // read the flags by then.
    if (flags & kSurfaceFrameValid)
        for (const Vector3& point : {frame.origin, frame.up, frame.across})
            stream.WritePoint3(point);
    WriteMapPlacement(stream, *this);
    outline.WriteNative(stream);
    stream.WriteInt(holes.Count(), "hole count");
    for (const Path3D* hole : holes)
        hole->WriteNative(stream);
    WriteSurfaceArtwork(stream, art, attributes);
    stream.EndRecord(kTagRegion3D);
}

bool Region3D::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    ReadCommonFields(reader, *this, attributes);
    if (flags & kSurfaceFrameValid)
        for (Vector3* const point : {&frame.origin, &frame.up, &frame.across})
            *point = reader.ReadPoint3();
    ReadMapPlacement(reader, *this);
    outline.ReadNative(reader);
    reader.input.Repeat(reader.ReadInt(), [&](int32_t) {
        auto hole = std::make_unique<Path3D>();
        hole->ReadNative(reader);
        // A hole without elements is freed here and not added.
        if (!hole->knots.IsEmpty())
            AddHole(hole.release());
    });
    if (!ReadSurfaceArtwork(reader, *this, attributes) || outline.knots.IsEmpty())
        return false;
    if (flags & kSurfaceCap) // older documents have mirrored frames on the backs of extruded solids
        TurnFrameOutward();
    return true;
}

// --- Patch meshes

void PatMesh::WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const
{
    BeginSurface(stream, kTagPatchMesh, *this, "flags");
    stream.WriteInt(patchCount, "nPatches");
    // Reading takes neighbours as positions in the record, so the order of the patches matters.
    // Only this list of pointers is sorted; the mesh stays as it is.
    std::vector<const BezierPatch*> byId(Patches().begin(), Patches().end());
    std::ranges::sort(byId, {}, &BezierPatch::id);
    for (const BezierPatch* patch : byId)
        stream.WritePatch(*patch);
    WriteSurfaceArtwork(stream, art, attributes);
    stream.EndRecord(kTagPatchMesh);
}

namespace {

// The patches of a record in its order, until they are known to make a grid.
class PatchRecords {
public:
    explicit PatchRecords(NativeReader& reader)
    {
        reader.input.Repeat(reader.ReadInt(), [&](int32_t) {
            // A neighbour may come later in the record, so only its number is kept for now. Each
            // patch has its own allocation and stays in place while the vector grows.
            Record& record = records.emplace_back(std::make_unique<BezierPatch>());
            record.neighbours = reader.ReadPatch(*record.patch);
        });
    }

    // Hands the patches to the mesh; false unless each of its slots gets exactly one.
    bool MoveInto(PatMesh& mesh)
    {
        // The mesh is not touched until both checks have passed.
        if (!MeasureGrid() || !FindSlots())
            return false;
        // All links must be made before the loop below, which releases the patches and leaves null
        // pointers in the records.
        for (Record& record : records)
            Link(record);
        mesh.SetGridSize(columns, rows);
        // Each patch spans one unit of the parameters, as its origin is its column and row.
        mesh.extentU = static_cast<float>(columns);
        mesh.extentV = static_cast<float>(rows);
        for (Record& record : records) {
            BezierPatch*& slot = mesh.PatchSlot(record.patch->id);
            slot = record.patch.release();
        }
        return true;
    }

private:
    struct Record {
        explicit Record(std::unique_ptr<BezierPatch> patch) : patch(std::move(patch)) {}

        std::unique_ptr<BezierPatch> patch;
        std::array<int32_t, kPatchEdgeCount> neighbours{};
        int32_t column = 0;
        int32_t row = 0;
    };

    int32_t Count() const { return static_cast<int32_t>(records.size()); }

    bool MeasureGrid()
    {
        for (Record& record : records) {
            const Point2D& place = record.patch->paramOrigin;
            // Written as a negation so that NaN fails too. The upper bound keeps the casts in
            // range, and no grid of n patches has a column or row n.
            if (!(place.x >= 0 && place.x < Count() && place.y >= 0 && place.y < Count()))
                return false;
            record.column = static_cast<int32_t>(place.x);
            record.row = static_cast<int32_t>(place.y);
            columns = std::max(columns, record.column + 1);
            rows = std::max(rows, record.row + 1);
        }
        // Six patches reaching column 2 and row 1 give 3 * 2 = 6 and pass; five with the same
        // reach fail. An empty record also fails, as CheckedProduct refuses a size of 0.
        return CheckedProduct({columns, rows}, Count()) == Count();
    }

    bool FindSlots()
    {
        std::vector<bool> isTaken(records.size());
        for (Record& record : records) {
            BezierPatch& patch = *record.patch;
            // The id is worked out anew, row by row: with three columns, column 2 of row 1 gets 5.
            // It stays below the number of records because MeasureGrid has matched that to columns
            // * rows.
            patch.id = record.row * columns + record.column;
            patch.paramOrigin = {static_cast<float>(record.column), static_cast<float>(record.row)};
            // There are as many patches as slots, so if no slot is taken twice, none is left
            // empty.
            if (isTaken[patch.id])
                return false;
            isTaken[patch.id] = true;
        }
        return true;
    }

    // Whoever walks over a mesh relies on a neighbour lying beside the patch, or across the seam.
    void Link(Record& record) const
    {
        for (const PatchEdge edge : kPatchEdges) {
            const int32_t index = record.neighbours[edge];
            // Adding columns keeps the remainder from being negative: with three columns, going
            // back from column 0 gives (0 - 1 + 3) % 3 = 2, across the seam.
            const int32_t column = (record.column + (edge == kEdgeU1) - (edge == kEdgeU0) + columns) % columns;
            const int32_t row = (record.row + (edge == kEdgeV1) - (edge == kEdgeV0) + rows) % rows;
            // The number from the record is used only if it names the patch expected there;
            // otherwise no link is set.
            if (index >= 0 && index < Count() && records[index].column == column && records[index].row == row)
                record.patch->neighbours[edge] = records[index].patch.get();
        }
    }

    std::vector<Record> records;
    int32_t columns = 0;
    int32_t rows = 0;
};

} // namespace

bool PatMesh::ReadNative(NativeReader& reader, PaintAttributeTable& attributes)
{
    ReadCommonFields(reader, *this, attributes);
    PatchRecords records(reader);
    // If the artwork is missing the patches never reach the mesh, and are freed with the records.
    return ReadSurfaceArtwork(reader, *this, attributes) && records.MoveInto(*this);
}
