#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/RenderDriver.h"
#include "App/Render/RenderPreferences.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Tests/Graphics/Raster/PngWriter.h"

#include <memory>
#include <vector>

class ArtGObject;

// A scene with the camera and the light of a new document, rendered without a window. The scene's origin lies in
// the middle of the page, where a unit of the scene is a unit of the page. One exists at a time.
class Studio : public RenderWindow {
public:
    static constexpr float kPageSize = 1296;
    static constexpr float kMiddle = kPageSize / 2;

    explicit Studio(float lens = 0, float azimuth = 0, float elevation = 0); // lens 0 is parallel
    ~Studio() override;

    // --- The scene. It takes objects over.
    int32_t Paint(const ColorValue& fill, int32_t shader = kShadeFlat, const ColorValue& stroke = {}, float width = 1);
    GObject& Add(GObject* object, int32_t paint, const Matrix4& place = {});
    GObject& AddPolygon(const std::vector<Vector3>& vertices, int32_t paint); // seen from both sides
    GObject& AddRegion(const char* contour, int32_t paint, const Matrix4& place = {}, const char* hole = nullptr);
    ArtGObject& AddPlacedArt(Art* art, const Matrix4& place = {});
    Art* Painted(Art* art, int32_t paint) const;

    // --- What becomes of it
    bool Render(bool selectedOnly = false); // into `art`
    // Of the square that reaches so far from the middle of the page, or from a place measured from there.
    PngImage Picture(float reach, float scale = 1);
    PngImage PictureAround(const Point2D& place, float reach, float scale);
    uint32_t ColorAt(float x, float y);                        // 0xRRGGBB, from the middle of the page
    void Save(const char* name, float reach, float scale = 1); // smoothed, if pictures are wanted

    Scene3D& GetRenderScene() override { return scene; }
    Camera& GetRenderCamera() override { return camera; }
    const Matrix4& GetLightMatrix() const override { return lightMatrix; }
    bool ShowsRenderedArt() const override { return isShaded; }
    PaintAttributeTable* GetRenderAttributes() override { return attributes.get(); }
    void SetRenderAttributes(PaintAttributeTable* table) override { attributes.reset(table); }
    void RenderFailed() override { ++failures; }

    Scene3D scene;
    Camera camera;
    Matrix4 lightMatrix;
    bool isShaded = true;
    static inline RenderPreferences preferences;

    std::unique_ptr<PaintAttributeTable> attributes; // of the art
    std::unique_ptr<ArtList> art;
    int failures = 0;

private:
    PngImage Rasterize(const Rect2D& area, float scale);
};

constexpr uint32_t kPaper = 0xFFFFFF;
uint32_t ShownColor(const ColorValue& color); // in the pictures of a studio

// Turned about x, y and z by so many degrees, then moved.
Matrix4 Placement(const Vector3& angles, const Vector3& offset = {});
