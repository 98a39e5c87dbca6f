/*
 * Builds a scene in memory, renders it to art and turns the art into pixels that a test can count
 * or compare. Paint gives the index that Add and its relatives take, Render fills the art, and the
 * picture methods all come down to Rasterize. That one reads both the art and its attributes, so a
 * successful Render has to come first, and again after a call of Paint, which drops the
 * attributes. The preferences are shared by all studios, which is why the constructor and the
 * destructor both reset them.
 */
#include "Tests/App/Render/Studio.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <cmath>

namespace {

// Skips the first of the four bytes and packs the other three as 0xRRGGBB: 255, 128, 0 become
// 0xFF8000.
uint32_t Packed(const uint8_t* pixel)
{
    return static_cast<uint32_t>(pixel[1] << 16 | pixel[2] << 8 | pixel[3]);
}

// Averages blocks of factor by factor pixels. Division rounds down, so two samples of 255 and two
// of 0 give 127, and columns or rows beyond the last whole block are dropped.
PngImage Shrunk(PngImage large, int factor)
{
    PngImage small(large.width / factor, large.height / factor, 0);
    for (int y = 0; y < small.height; y++) {
        for (int x = 0; x < small.width; x++) {
            // The channels are summed one by one, as a sum over whole pixels would carry from one
            // channel into the next.
            for (const int shift : {0, 8, 16}) {
                uint32_t sum = 0;
                // Goes through the block row by row: with a factor of 4, i = 6 is column 2 of row
                // 1.
                for (int i = 0; i < factor * factor; i++)
                    sum += large.At(x * factor + i % factor, y * factor + i / factor) >> shift & 0xFF;
                small.At(x, y) |= sum / static_cast<uint32_t>(factor * factor) << shift;
            }
        }
    }
    return small;
}

GObject* NewObjectOf(Surface3D* surface)
{
    GObject* const object = new GObject;
    // Flat surfaces have no inside to hide, so they are to be seen from behind as well.
    surface->flags &= ~kSurfaceSingleSided;
    object->AddSurface(surface);
    return object;
}

} // namespace

Studio::Studio(float lens, float azimuth, float elevation)
{
    preferences = {};
    // The lambda captures nothing, since the preferences are static. It thus reads changes that a
    // test makes later.
    GetRenderPreferences = [] { return preferences; };

    scene.InitAttributes();
    Light* const light = new Light;
    light->direction = Normalized({0.15f, 0.65f, -0.75f});
    scene.lights->Append(light);

    camera.SetViewportSize(kPageSize, kPageSize);
    camera.SetViewSize(kPageSize);
    camera.SetNearDistance(50);
    camera.SetLens(lens);
    camera.SetViewAngles({azimuth, elevation});
    camera.ApplyViewAngles();
}

Studio::~Studio()
{
    // Keeps what one test has set, such as the number of blend steps, from reaching the next.
    preferences = {};
}

int32_t Studio::Paint(const ColorValue& fill, int32_t shader, const ColorValue& stroke, float width)
{
    PaintAttribute* const paint = new PaintAttribute;
    paint->fillColor = fill;
    paint->strokeColor = stroke;
    paint->shadeColor = ColorValue::Gray(0);
    paint->lineWidth = width;
    paint->SetShader(shader);
    attributes.reset(); // it would lack the new one
    return scene.attributeTable->AddUnique(paint);
}

// The returned object stays in the scene, so a test can go on to give its surfaces paints of their
// own.
GObject& Studio::Add(GObject* object, int32_t paint, const Matrix4& place)
{
    object->SetAttrIndex(scene.attributeTable.get(), paint, false);
    object->Transform(place, false);
    scene.AddChild(object);
    return *object;
}

GObject& Studio::AddPolygon(const std::vector<Vector3>& vertices, int32_t paint)
{
    Polygon3D* const polygon = new Polygon3D;
    polygon->SetVertices(static_cast<int32_t>(vertices.size()), vertices.data());
    return Add(NewObjectOf(polygon), paint);
}

GObject& Studio::AddRegion(const char* contour, int32_t paint, const Matrix4& place, const char* hole)
{
    Region3D* const region = new Region3D;
    region->SetFromPath2D(TextContour(contour));
    if (hole) {
        Path3D* const inner = new Path3D;
        inner->FromPath2D(TextContour(hole));
        region->AddHole(inner);
    }
    return Add(NewObjectOf(region), paint, place);
}

ArtGObject& Studio::AddPlacedArt(Art* placed, const Matrix4& place)
{
    ArtGObject* const object = new ArtGObject;
    ArtList* const list = new ArtList;
    list->Append(placed);
    object->SetArt(list);
    object->Transform(place, false);
    scene.AddChild(object);
    return *object;
}

Art* Studio::Painted(Art* unpainted, int32_t paint) const
{
    unpainted->SetAttrIndex(scene.attributeTable.get(), paint, false);
    return unpainted;
}

bool Studio::Render(bool selectedOnly)
{
    // Emptied first, so that a failed render leaves no art of an earlier one behind.
    art.reset();
    art.reset(RenderSceneToArt(*this, selectedOnly));
    return art != nullptr;
}

PngImage Studio::Rasterize(const Rect2D& area, float scale)
{
    const RasterPorts ports;
    const std::unique_ptr<RasterArt> picture(RasterizeArtList(*art, *attributes, scale, scale, &area));
    const RasterData& raster = *picture->raster;
    // Four bytes make a pixel, and rows are read as following each other without padding.
    PngImage image(raster.Width(), raster.Height());
    for (std::size_t i = 0; i < image.pixels.size(); i++)
        image.pixels[i] = Packed(raster.pixels + 4 * i);
    return image;
}

PngImage Studio::Picture(float reach, float scale)
{
    return PictureAround({}, reach, scale);
}

PngImage Studio::PictureAround(const Point2D& place, float reach, float scale)
{
    const Point2D middle(kMiddle + place.x, kMiddle + place.y);
    return Rasterize({middle.x - reach, middle.y - reach, middle.x + reach, middle.y + reach}, scale);
}

// Two units at a scale of 2 make four pixels across. Pixel 1, 1 is the one that ends at the place
// itself, covering x - 0.5 to x.
uint32_t Studio::ColorAt(float x, float y)
{
    return PictureAround({x, y}, 1, 2).At(1, 1);
}

// Draws four times as large and averages 16 samples into a pixel. Nothing is drawn when there is
// no file name.
void Studio::Save(const char* name, float reach, float scale)
{
    constexpr int kSamples = 4;
    const std::string file = PictureFile(name);
    if (!file.empty())
        WritePng(file, Shrunk(Picture(reach, scale * kSamples), kSamples));
}

// Rounds to the nearest step, 0.5 to 128, so that the result can be compared with pixels for
// equality.
uint32_t ShownColor(const ColorValue& color)
{
    const RasterPorts ports;
    float red, green, blue;
    color.GetRenderedRGB(red, green, blue);
    return static_cast<uint32_t>(std::lround(red * 255) << 16 | std::lround(green * 255) << 8 |
                                 std::lround(blue * 255));
}

Matrix4 Placement(const Vector3& angles, const Vector3& offset)
{
    Matrix4 matrix;
    matrix.RotateX(angles.x);
    matrix.RotateY(angles.y);
    matrix.RotateZ(angles.z);
    matrix.TranslateByVector(offset);
    return matrix;
}
