/*
 * Turns objects that answer queries about their polygons into polygon primitives. PolygonCollector
 * runs the queries in a fixed order: HasGeometry once, then for each polygon NextPolygon,
 * BeginVertices and NextVertex until there are no more. The same loop serves the application's
 * callbacks and, through PolyListReader, the library's own NiPolyList. Each polygon is copied into
 * a primitive of its own and added to the renderer before the next is asked for.
 */
#include "PlugIns/Raster/Library/Geometry/OldInterface.h"

#include "PlugIns/Raster/Library/Geometry/Polygon.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

namespace {

constexpr size_t kLeastVertices = 3;

// Answers the geometry queries for a NiPolyList. The handle of a polygon is its number, from 1.
struct PolyListReader {
    static NiReply HasGeometry(void*, void*) { return NiReply::Done; }

    static NiReply NextPolygon(void*, void* object, intptr_t& polygon, uint32_t& flags, uint16_t& attribute)
    {
        constexpr std::pair<uint32_t, uint32_t> kFlagsOfOptions[] = {{POLY_LIST_FLAGS_6, 6},
                                                                     {POLY_LIST_FLAG_4, 4},
                                                                     {POLY_LIST_FLAG_2, 2},
                                                                     {POLY_LIST_NEVER_HIT, POLY_NEVER_HIT}};
        const auto& list = *static_cast<const NiPolyList*>(object);
        // The handle of the polygon before is also the index of the next one: 0 at the start gives
        // polygons[0] and handle 1.
        if (size_t(polygon) >= list.polygons.size())
            return NiReply::None;
        const NiPolyList::Polygon& next = list.polygons[polygon++];
        attribute = next.attribute;
        flags = next.flags;
        // Options add to the polygon's own flags and take none away. A polygon without flags in a
        // list with POLY_LIST_FLAGS_6 and POLY_LIST_FLAG_4 gets 6 | 4 = 6.
        for (const auto& [option, added] : kFlagsOfOptions)
            flags |= list.options & option ? added : 0;
        return NiReply::Done;
    }

    static NiReply BeginVertices(void* reader, void* object, intptr_t, uint16_t& layout, uint16_t& floatsPerVertex)
    {
        const auto& list = *static_cast<const NiPolyList*>(object);
        // NextVertex counts from here, so each polygon has to begin with this call.
        static_cast<PolyListReader*>(reader)->vertexCursor = 0;
        layout = list.layout;
        floatsPerVertex = list.floatsPerVertex;
        return NiReply::Done;
    }

    // A number outside the list's arrays ends the polygon.
    static NiReply NextVertex(void* reader, void* object, intptr_t handle, float* vertex)
    {
        const auto& list = *static_cast<const NiPolyList*>(object);
        const NiPolyList::Polygon& polygon = list.polygons[handle - 1];
        size_t& cursor = static_cast<PolyListReader*>(reader)->vertexCursor;
        // With `first` 4 and the cursor at 2 this is 6: vertex 6 itself, or in an indexed list the
        // vertex that indices[6] names.
        size_t index = polygon.first + cursor;
        if (cursor++ >= polygon.vertexCount)
            return NiReply::None;
        if (list.options & POLY_LIST_INDEXED) {
            if (index >= list.indices.size())
                return NiReply::None;
            index = list.indices[index];
        }
        // The division rounds down, so an incomplete vertex at the end of the array is not read.
        // It cannot be by zero here, as CollectVertices has already refused vertices smaller than
        // a position.
        if (index >= list.vertices.size() / list.floatsPerVertex)
            return NiReply::None;
        std::copy_n(&list.vertices[index * list.floatsPerVertex], list.floatsPerVertex, vertex);
        return NiReply::Done;
    }

    size_t vertexCursor = 0;
};

constexpr NiGeometryCallbacks kPolyListQueries = {PolyListReader::HasGeometry, PolyListReader::NextPolygon,
                                                  PolyListReader::BeginVertices, PolyListReader::NextVertex};

// Keeps references and plain pointers, so the queries, the data and the object must outlive it.
class PolygonCollector {
public:
    PolygonCollector(const NiGeometryCallbacks& queries, void* data, void* object)
        : queries(queries),
          data(data),
          object(object)
    {
    }

    // Stops at the first error; polygons added before it stay with the renderer. None, from
    // HasGeometry or NextPolygon, is the normal end, and any other reply that ends the loop
    // becomes TERMINATE.
    NiStatus AddPolygons(NiRenderer& renderer, uint32_t primitiveFlags)
    {
        NiReply reply = queries.HasGeometry(data, object);
        // Declared outside the loop, so a callback that leaves them unset repeats the values of
        // the polygon before.
        uint32_t flags = 0;
        uint16_t attribute = 0;
        while (reply == NiReply::Done &&
               (reply = queries.NextPolygon(data, object, handle, flags, attribute)) == NiReply::Done) {
            NiVertexArray vertices = {};
            NiRef<NiPrimitive> polygon;
            if (NiStatus status = CollectVertices(vertices))
                return status;
            // Copies the vertices, which frees `values` for the next polygon.
            if (NiStatus status = NiMakePolygon(*renderer.environment.context, vertices, attribute, polygon))
                return status;
            polygon->DataAs<NiPolyData>().flags = flags;
            polygon->flags |= primitiveFlags | (flags & POLY_HOLE ? PRIM_HOLE : 0u);
            if (NiStatus status = renderer.AddPrimitive(*polygon, nullptr))
                return status;
        }
        return reply == NiReply::None ? NI_OK : TERMINATE;
    }

private:
    // The vertices it answers point into `values` and last until the next call.
    NiStatus CollectVertices(NiVertexArray& vertices)
    {
        uint16_t size = 0;
        NiReply reply = queries.BeginVertices(data, object, handle, vertices.layout, size);
        if (reply == NiReply::Done && size < kNiPositionSize)
            return BAD_NUM_VARS;
        while (reply == NiReply::Done) {
            // Makes room for one vertex more than there are, since the reply that ends the polygon
            // comes only after asking for another. A triangle asks for room four times.
            if (!values.Resize((vertices.count + 1) * size))
                return NO_MEMORY;
            reply = queries.NextVertex(data, object, handle, &values[vertices.count * size]);
            vertices.count += reply == NiReply::Done;
        }
        // Taken only after the loop, because growing the array may move it.
        vertices.values = values.data();
        vertices.size = size;
        if (reply != NiReply::None)
            return TERMINATE;
        return vertices.count < kLeastVertices ? DEGENERATE_GEOMETRY : NI_OK;
    }

    const NiGeometryCallbacks& queries;
    void* data;
    void* object;
    intptr_t handle = 0;
    NiArray<float> values;
};

NiStatus Traverse(NiRenderer& renderer, NiPrimitive& primitive)
{
    const auto& source = primitive.DataAs<NiOldIntfData>();
    // Lives as long as the collector, which passes it back to each query as `data`. The
    // application's callbacks get `appData` in its place.
    PolyListReader reader;
    PolygonCollector collector = source.list
                                     ? PolygonCollector(kPolyListQueries, &reader, source.list.get())
                                     : PolygonCollector(renderer.app.geometry, renderer.appData, source.appObject);
    return collector.AddPolygons(renderer, PRIM_IN_OBJECT_SPACE | (primitive.flags & PRIM_OVERLAY));
}

} // namespace

constinit const NiPrimClass kNiOldInterfaceClass = {
    .id = CLASS_OLD_INTERFACE,
    .Traverse = Traverse,
    .NewData = NiNewData<NiOldIntfData>,
    .FreeData = NiFreeData<NiOldIntfData>,
};

NiStatus NiMakeOldInterface(NiContext& context, NiOldIntfData data, NiRef<NiPrimitive>& primitive)
{
    const NiStatus status = NiPrimitiveMake(context, CLASS_OLD_INTERFACE, primitive);
    if (!status)
        primitive->DataAs<NiOldIntfData>() = std::move(data);
    return status;
}
