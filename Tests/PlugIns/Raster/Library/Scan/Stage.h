#pragma once

#include "PlugIns/Raster/Library/Geometry/Sphere.h"
#include "PlugIns/Raster/Library/Geometry/TriangleMesh.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Tables/Context.h"

#include <functional>
#include <list>
#include <string>
#include <vector>

// A renderer with its picture. Unless the camera is changed, a unit of the scene is a pixel, (0, 0) is the picture's
// bottom left corner, and z grows away from the eye. Whatever fails for lack of memory leaves a null.
class Stage {
public:
    using Ref = NiRef<NiPrimitive>;
    using Descriptors = std::vector<const char*>;

    static constexpr NiPixel kWhite = {255, 255, 255, 255}, kRed = {255, 0, 0, 255}, kGreen = {0, 255, 0, 255},
                             kBlue = {0, 0, 255, 255};
    // The attributes that a renderer starts with: flat colours.
    enum Attribute : uint16_t { Red, Green, Blue, HalfBlue };

    Stage(int width, int height, int filterType = 1);
    ~Stage();

    void LookAt(const NiVector& eye, const NiVector& target, float viewAngle = 40);
    void Crop(int x, int y, int width, int height);

    // Makes the renderer, for the camera and the output as they are now.
    NiStatus Open(const char* options = "", NiRendererKind kind = NiRendererKind::Scanline);
    NiStatus Render();

    Ref Polygon(const std::vector<float>& vertices, int size, uint16_t layout, uint16_t attribute);
    Ref Polygon(const std::vector<NiVector>& corners, uint16_t attribute = Red);
    // Its front faces the eye.
    Ref Rectangle(float x0, float y0, float x1, float y1, float z = 0, uint16_t attribute = Red);
    Ref Sphere(const NiVector& center, float radius, uint16_t attribute = Red, int resolution = 16);
    // A square in the plane z = 0, of 2 * cells * cells triangles, with coordinates on its surface.
    Ref Mesh(float x0, float y0, float side, int cells, uint16_t attribute = Red);
    Ref Container(NiPrimClassId classId, const std::vector<Ref>& children);

    NiStatus Add(const Ref& primitive);
    NiStatus AddBounded(const Ref& primitive);
    // `supply` adds the object's primitives when the renderer asks.
    NiStatus Defer(std::function<NiStatus()> supply, const NiBox* bound = nullptr);
    // A square image of squares, black and white, in the cache.
    NiStatus AddChessboard(const char* name, int side, int squares);

    // Before or after a render with rays.
    NiHit Trace(NiPrimitive& target, NiRay ray, uint32_t flags = RAY_NEAREST | RAY_REFLECTED);

    NiPixel At(int x, int y) const { return pixels[size_t(output.height - 1 - y) * output.width + x]; }
    // The top row first: R, G or B for those colours, a dot for white, a question mark for any other.
    std::vector<std::string> Sketch() const;
    // Of the channels of two pictures.
    double MeanDifference(const Stage& other) const;
    // If the variable PICTURES names a folder.
    void Save(const std::string& name) const;

    static inline std::vector<NiStatus> reported;
    static inline bool stopsAtFailure;

    NiOwnedContext context;
    NiTableCache* tables = nullptr;
    RasterOutputDesc output;
    NiCamera camera;
    NiRef<NiRenderer> renderer;
    NiPixel background = kWhite;
    std::vector<NiPixel> pixels; // the top row first
    std::vector<int> rowsReported;
    int stopAtRow = -1;

private:
    static int32_t TakeRow(RasterOutputDesc& output, int32_t rowsFinished, int32_t total);

    std::vector<NiPixel> row;
    NiPixel* rowStart = nullptr;
    std::list<std::function<NiStatus()>> supplies;
};
