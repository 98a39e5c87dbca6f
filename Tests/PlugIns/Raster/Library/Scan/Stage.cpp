/*
 * Runs a renderer for tests: it prepares the context, table cache, camera and output, builds
 * primitives and collects the picture. Camera and output have to be set before Open, and Add needs
 * the renderer that Open makes. The renderer draws into a single row, which TakeRow copies into
 * the picture; Sketch, MeanDifference and Save read it from there. Errors go to a static list that
 * all stages share. A primitive that could not be made is null, which Add turns into NO_MEMORY.
 */
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include "PlugIns/Raster/Tables/Table.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "Tests/Graphics/Raster/PngWriter.h"

// Empties the shared error list, so making a second stage drops what the first one reported. The
// output keeps the addresses of rowStart and of the stage itself, so a Stage has to stay where it
// was made. If the context fails, the members stay null and Open answers NO_MEMORY.
Stage::Stage(int width, int height, int filterType)
{
    reported.clear();
    stopsAtFailure = false;
    output = {.width = int16_t(width),
              .height = int16_t(height),
              .aspectX = float(width),
              .aspectY = float(height),
              .filterType = int16_t(filterType),
              .rows = &rowStart,
              .appData = this};
    camera = {.projection = NiProjection::Parallel,
              .eye = {width / 2.0f, height / 2.0f, -1000},
              .viewSize = float(std::min(width, height)),
              .hither = 10,
              .yon = 4000,
              .matrix = {}};
    NiContext* made = nullptr;
    if (NfContextNew(made))
        return;
    context.reset(made);
    NfTableCacheNew(tables);
    NfSetErrorCallback(*context, [](NiStatus status, intptr_t) -> int32_t {
        reported.push_back(status);
        return stopsAtFailure;
    });
}

Stage::~Stage()
{
    // The renderer was made with the table cache, so it is let go first. The context is declared
    // before the other members and is therefore destroyed last.
    renderer = nullptr;
    NfTableCacheFree(tables);
}

void Stage::LookAt(const NiVector& eye, const NiVector& target, float viewAngle)
{
    camera.projection = NiProjection::Perspective;
    camera.eye = eye;
    // The aim is a direction from the eye, not a point, and is not normalised here.
    camera.aim = target - eye;
    camera.viewAngle = viewAngle;
}

void Stage::Crop(int x, int y, int width, int height)
{
    // The window counts only with this flag. Width and height stay as they are, so the picture
    // keeps its full size.
    output.flags |= OUTPUT_CROPPED;
    output.windowX = int16_t(x);
    output.windowY = int16_t(y);
    output.windowWidth = int16_t(width);
    output.windowHeight = int16_t(height);
}

NiStatus Stage::Open(const char* options, NiRendererKind kind)
{
    // The order has to match the enum Attribute, whose values are used as indices into this list.
    static constexpr const char* kColors[] = {"flat color=1,0,0", "flat color=0,1,0", "flat color=0,0,1",
                                              "flat color=0,0,1,0.5,1,1,1,1"};
    if (!context || !tables)
        return NO_MEMORY;
    if (NiStatus status = NfRenderNew(*context, kind, renderer, this, &output, &camera, tables, options))
        return status;
    // Only the scanline kind gets TakeRow; with another kind, nothing here copies rows into the
    // picture.
    if (kind == NiRendererKind::Scanline)
        NfSetProgressCallbacks(*renderer, nullptr, TakeRow, nullptr);
    // The object is the address that Defer handed over, a function held in the list of supplies.
    const auto supply = [](void* object) { return int32_t((*static_cast<std::function<NiStatus()>*>(object))()); };
    NfPrimitiveSetCallbacks(*renderer, supply, NiPrimitiveRelease);
    return renderer->SetAttributes(kColors);
}

NiStatus Stage::Render()
{
    row.assign(output.width, background);
    // Assigning can move the row's storage, so the pointer that the output refers to is set anew
    // for each render.
    rowStart = row.data();
    pixels.assign(size_t(output.width) * output.height, background);
    rowsReported.clear();
    return NfRender(*renderer);
}

int32_t Stage::TakeRow(RasterOutputDesc& output, int32_t rowsFinished, int32_t)
{
    Stage& stage = *static_cast<Stage*>(output.appData);
    // The count includes the row just finished: the first call brings 1 and fills the top row of
    // the picture.
    std::ranges::copy(stage.row, &stage.pixels[size_t(rowsFinished - 1) * output.width]);
    // The next row is drawn in the same buffer, so without this the places it leaves uncovered
    // would show the row before.
    std::ranges::fill(stage.row, stage.background);
    stage.rowsReported.push_back(rowsFinished);
    // A nonzero answer stops the render, after the row has been stored. The default of -1 matches
    // no row.
    return rowsFinished == stage.stopAtRow;
}

// `size` is the number of floats in a vertex: 20 floats of size 5 make four vertices.
Stage::Ref Stage::Polygon(const std::vector<float>& vertices, int size, uint16_t layout, uint16_t attribute)
{
    Ref polygon;
    NiMakePolygon(*context, {vertices.data(), vertices.size() / size, size, layout}, attribute, polygon);
    return polygon;
}

Stage::Ref Stage::Polygon(const std::vector<NiVector>& corners, uint16_t attribute)
{
    std::vector<float> vertices;
    for (const NiVector& corner : corners)
        vertices.insert(vertices.end(), {corner.x, corner.y, corner.z});
    return Polygon(vertices, kNiPositionSize, 0, attribute);
}

Stage::Ref Stage::Rectangle(float x0, float y0, float x1, float y1, float z, uint16_t attribute)
{
    // Seen from the eye the corners run clockwise, which makes this the front. That holds while x0
    // < x1 and y0 < y1; swapping one pair turns the rectangle round.
    return Polygon({{x0, y0, z}, {x0, y1, z}, {x1, y1, z}, {x1, y0, z}}, attribute);
}

Stage::Ref Stage::Sphere(const NiVector& center, float radius, uint16_t attribute, int resolution)
{
    Ref sphere;
    if (!NiPrimitiveMake(*context, CLASS_SPHERE, sphere))
        sphere->DataAs<NiSphereData>() = {.center = center,
                                          .radius = radius,
                                          .attribute = attribute,
                                          .layout = LAYOUT_NORMAL | LAYOUT_UV | LAYOUT_OBJECT_POINT,
                                          .resolution = int16_t(resolution)};
    return sphere;
}

Stage::Ref Stage::Mesh(float x0, float y0, float side, int cells, uint16_t attribute)
{
    const uint32_t across = cells + 1;
    // For 2 cells a side this asks for 9 vertices, 8 triangles and 8 floats a vertex: position,
    // normal and the two coordinates.
    const NiTriMeshRequest request = {across * across, 2u * cells * cells, 8};
    Ref primitive;
    if (NiPrimitiveMake(*context, CLASS_TRIANGLE_MESH, primitive, &request))
        return nullptr;
    auto& mesh = primitive->DataAs<NiTriMeshData>();
    mesh.layout = LAYOUT_NORMAL | LAYOUT_UV;
    mesh.attribute = attribute;
    float* vertex = mesh.vertices.data();
    NiTriangle* triangle = mesh.triangles.data();
    for (uint32_t i = 0; i < request.vertexCount; ++i) {
        const float u = float(i % across) / cells, v = float(i / across) / cells;
        vertex = std::ranges::copy(std::array<float, 8>{x0 + u * side, y0 + v * side, 0, 0, 0, -1, u, v}, vertex).out;
        // Vertices of the last column and the top row start no cell; there u or v is exactly 1, as
        // cells / cells has no rounding. With 2 cells, vertex 0 gives the triangles 0, 3, 4 and 0,
        // 4, 1, wound like Rectangle.
        if (u < 1 && v < 1) {
            *triangle++ = {i, i + across, i + across + 1};
            *triangle++ = {i, i + across + 1, i + 1};
        }
    }
    return primitive;
}

Stage::Ref Stage::Container(NiPrimClassId classId, const std::vector<Ref>& children)
{
    Ref container;
    if (NiPrimitiveMake(*context, classId, container))
        return nullptr;
    for (const Ref& child : children)
        if (!child || container->primClass->AddChild(*container, *child, nullptr))
            return nullptr;
    return container;
}

NiStatus Stage::Add(const Ref& primitive)
{
    return primitive ? renderer->AddPrimitive(*primitive, nullptr) : NO_MEMORY;
}

NiStatus Stage::AddBounded(const Ref& primitive)
{
    NiBound bound;
    const NiStatus status =
        primitive ? primitive->primClass->GetBounds(*primitive, NiBoundKind::Box, bound) : NO_MEMORY;
    return status ? status : renderer->AddPrimitive(*primitive, &bound.box);
}

NiStatus Stage::Defer(std::function<NiStatus()> supply, const NiBox* bound)
{
    // The renderer keeps the function's address until it asks for the object. A list never moves
    // its elements, so later calls leave that address valid.
    return renderer->AddDeferred(&supplies.emplace_back(std::move(supply)), bound);
}

NiStatus Stage::AddChessboard(const char* name, int side, int squares)
{
    NiTableRef table;
    NiStatus status = NfTableNew(table, context.get(), NiResidency::Memory);
    const int32_t sizes[] = {side, side};
    if (status || (status = NfTableInit(table.get(), NiDataType::RGBA8, sizes, NiOrganisation::Array2D)))
        return status;
    for (int i = 0; i < side * side; ++i) {
        // Multiplying before dividing gives the number of the square, even if the squares do not
        // divide the side evenly. For side 8 and 2 squares, x = 5 and y = 1 give 1 + 0, which is
        // odd and so white; the first square is black.
        const uint8_t grey = (i % side * squares / side + i / side * squares / side) % 2 * 255;
        reinterpret_cast<NiRGBA8*>(table->data)[i] = {grey, grey, grey, 255};
    }
    return NfTableCacheAdd(tables, name, "", table.get());
}

NiHit Stage::Trace(NiPrimitive& target, NiRay ray, uint32_t flags)
{
    NiHit hit;
    ray.id = context->rayCounter++;
    // A failure is not returned but added to the reported errors, so a caller has to look there as
    // well as at the hit.
    if (NiStatus status = NiIntersect(renderer->environment, target, {ray, flags}, hit))
        reported.push_back(status);
    return hit;
}

std::vector<std::string> Stage::Sketch() const
{
    std::vector<std::string> rows(output.height);
    for (size_t i = 0; i < pixels.size(); ++i) {
        const NiPixel p = pixels[i];
        rows[i / output.width] += p == kWhite ? '.' : p == kRed ? 'R' : p == kGreen ? 'G' : p == kBlue ? 'B' : '?';
    }
    return rows;
}

// Both pictures must have been rendered at the same size. Alpha is left out: in a picture of two
// pixels, one red value that differs by 60 gives 60 / 6 = 10.
double Stage::MeanDifference(const Stage& other) const
{
    double sum = 0;
    for (size_t i = 0; i < pixels.size(); ++i) {
        const NiPixel a = pixels[i], b = other.pixels[i];
        sum += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b);
    }
    return sum / (3.0 * pixels.size());
}

void Stage::Save(const std::string& name) const
{
    const std::string file = PictureFile(name);
    if (file.empty())
        return;
    PngImage image(output.width, output.height);
    // Packs red into the highest of three bytes and drops alpha, so kRed becomes 0xFF0000.
    std::ranges::transform(pixels, image.pixels.begin(), [](NiPixel p) { return p.r << 16 | p.g << 8 | p.b; });
    WritePng(file, image, 2);
}
