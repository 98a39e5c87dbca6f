/*
 * Draws a studio's scene a second time in a simple way, as a witness against the program's
 * renderer. Surfaces become rings of points in view space, which are cut at the near plane,
 * projected and filled row by row, with each pixel keeping the nearest depth. MarkDisagreement
 * compares the two pictures away from the witness's outlines, and CountGapsInPrint does so at
 * print resolution.
 */
#include "Tests/App/Render/DepthBuffer.h"

#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr int kSteps = 20;      // along a curve, and across a patch
constexpr double kFlush = 1e-6; // of the distance: of two faces in one plane, the later is in front

using Ring = std::vector<Vector3>; // in view space

// Keeps the points whose z is at least near and adds one where an edge passes through the plane:
// from z 5 to 20 with near 10, a third of the way along. The division is reached only when the
// ends lie on different sides, so the divisor is not zero. A ring wholly before the plane comes
// out empty.
Ring CutAtNear(const Ring& ring, float near)
{
    Ring cut;
    for (std::size_t i = 0; i < ring.size(); i++) {
        const Vector3 &from = ring[i], &to = ring[(i + 1) % ring.size()];
        if (from.z >= near)
            cut.push_back(from);
        if ((from.z >= near) != (to.z >= near))
            cut.push_back(Interpolate(from, to, (near - from.z) / (to.z - from.z)));
    }
    return cut;
}

Ring RingOf(const Path3D& path, const Matrix4& toView)
{
    Ring ring;
    // Each segment leaves out its end, which is the first point of the next. The ring closes
    // because its users wrap around from the last point to the first.
    for (int32_t i = 0; i < path.knots.Count(); i++)
        for (int step = 0; step < kSteps; step++)
            ring.push_back(TransformPoint3(path.knots[i]->Lerp(path.GetAnchor(i), 1.0 * step / kSteps), toView));
    return ring;
}

class DepthBuffer {
public:
    DepthBuffer(const Camera& camera, float reach, float scale)
        : image(static_cast<int>(2 * reach * scale), static_cast<int>(2 * reach * scale)),
          camera(camera),
          reach(reach),
          scale(scale),
          depths(image.pixels.size(), std::numeric_limits<double>::infinity())
    {
    }

    void Draw(const Surface3D& surface, const Matrix4& toView, uint32_t color);

    PngImage image;

private:
    struct Corner {
        double x, y, depth; // in pixels; on the page, depth runs evenly along a flat face
    };

    void Draw(const PatMesh& mesh, const Matrix4& toView, uint32_t color);
    void Fill(const std::vector<Ring>& rings, uint32_t color);
    void FillRow(int row, const std::vector<std::vector<Corner>>& rings, uint32_t color);

    const Camera& camera;
    const float reach;
    const float scale;
    // Sized from image, so it has to be declared after it.
    std::vector<double> depths;
};

void DepthBuffer::Draw(const Surface3D& surface, const Matrix4& toView, uint32_t color)
{
    if (surface.GetType() == kTypePolygon3D) {
        Ring ring;
        for (const Vector3& vertex : static_cast<const Polygon3D&>(surface).Vertices())
            ring.push_back(TransformPoint3(vertex, toView));
        Fill({ring}, color);
    } else if (surface.GetType() == kTypeRegion3D) {
        // The outline and its holes go into one Fill, where pairing the crossings of all rings
        // leaves the holes empty.
        const auto& region = static_cast<const Region3D&>(surface);
        std::vector<Ring> rings = {RingOf(region.outline, toView)};
        for (const Path3D* hole : region.holes)
            rings.push_back(RingOf(*hole, toView));
        Fill(rings, color);
    } else {
        // Whatever is neither polygon nor region is taken for a mesh, so a further type of surface
        // needs a branch of its own.
        Draw(static_cast<const PatMesh&>(surface), toView, color);
    }
}

void DepthBuffer::Draw(const PatMesh& mesh, const Matrix4& toView, uint32_t color)
{
    const auto at = [&](int u, int v) {
        return TransformPoint3(mesh.PointAt(1.0 * u / kSteps, 1.0 * v / kSteps), toView);
    };
    // A cell of a curved patch need not be flat, so it is split into two triangles, which are.
    for (int u = 0; u < mesh.columns * kSteps; u++) {
        for (int v = 0; v < mesh.rows * kSteps; v++) {
            Fill({{at(u, v), at(u + 1, v), at(u + 1, v + 1)}}, color);
            Fill({{at(u, v), at(u + 1, v + 1), at(u, v + 1)}}, color);
        }
    }
}

void DepthBuffer::Fill(const std::vector<Ring>& rings, uint32_t color)
{
    std::vector<std::vector<Corner>> projected;
    // These start the wrong way round, so that rings cut away entirely give no rows.
    double top = image.height, bottom = 0;
    for (const Ring& ring : rings) {
        projected.emplace_back();
        for (const Vector3& point : CutAtNear(ring, camera.GetNear())) {
            const Vector3 page = camera.Project(point);
            // In perspective it is 1 / z that runs evenly across the picture. The minus makes
            // nearer smaller, as it is with z itself: 100 gives -0.01 and 200 gives -0.005.
            const Corner corner{(page.x - Studio::kMiddle + reach) * scale, (Studio::kMiddle + reach - page.y) * scale,
                                camera.IsPerspective() ? -1.0 / point.z : point.z};
            top = std::min(top, corner.y);
            bottom = std::max(bottom, corner.y);
            projected.back().push_back(corner);
        }
    }
    for (int row = static_cast<int>(std::max(top, 0.0)); row < std::min<double>(bottom, image.height); row++)
        FillRow(row, projected, color);
}

void DepthBuffer::FillRow(int row, const std::vector<std::vector<Corner>>& rings, uint32_t color)
{
    const double y = row + 0.5;
    std::vector<Corner> crossings;
    for (const std::vector<Corner>& ring : rings) {
        for (std::size_t i = 0; i < ring.size(); i++) {
            const Corner &a = ring[i], &b = ring[(i + 1) % ring.size()];
            const double t = (y - a.y) / (b.y - a.y);
            // A corner exactly on the row's centre line counts as lying on one side only, so that
            // crossings come in pairs. Level edges never pass this test, and their t goes unused.
            if ((a.y < y) != (b.y < y))
                crossings.push_back({std::lerp(a.x, b.x, t), y, std::lerp(a.depth, b.depth, t)});
        }
    }
    std::ranges::sort(crossings, {}, &Corner::x);
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
        const Corner &left = crossings[i], &right = crossings[i + 1];
        // A pixel belongs to a span if its centre does: a span from 3.2 to 6.5 gets pixels 3 to 5,
        // and a face that begins at 6.5 starts with pixel 6.
        const int first = static_cast<int>(std::clamp<double>(std::ceil(left.x - 0.5), 0, image.width));
        for (int x = first; x < image.width && x + 0.5 < right.x; x++) {
            const double depth = std::lerp(left.depth, right.depth, (x + 0.5 - left.x) / (right.x - left.x));
            double& nearest = depths[static_cast<std::size_t>(row) * image.width + x];
            if (depth < nearest + kFlush * std::fabs(nearest)) {
                nearest = depth;
                image.At(x, row) = color;
            }
        }
    }
}

} // namespace

PngImage DrawByDepthBuffer(const Studio& studio, float reach, float scale)
{
    DepthBuffer buffer(studio.camera, reach, scale);
    PtrList<Object3D> objects;
    for (Object3D* child : studio.scene.children)
        child->CollectVisible(objects, 0);
    for (const Object3D* object : objects)
        for (const Surface3D* surface : static_cast<const GObject*>(object)->surfaces)
            if (const ColorValue& fill = (*studio.scene.attributeTable)[surface->attrIndex].fillColor;
                fill.kind != kColorNone)
                buffer.Draw(*surface, object->matrix * studio.camera.GetViewMatrix(), ShownColor(fill));
    return buffer.image;
}

int MarkDisagreement(PngImage& witness, PngImage& picture, int margin)
{
    // A copy is needed because the red marks go into witness, where they would look like outlines
    // to the pixels checked later.
    PngImage truth = witness;
    const auto isNearOutline = [&](int x, int y) {
        for (int row = y - margin; row <= y + margin; row++)
            for (int column = x - margin; column <= x + margin; column++)
                if (truth.At(column, row) != truth.At(x, y))
                    return true;
        return false;
    };
    int count = 0;
    for (int y = margin; y < truth.height - margin; y++) {
        for (int x = margin; x < truth.width - margin; x++) {
            if (picture.At(x, y) != truth.At(x, y) && !isNearOutline(x, y)) {
                witness.At(x, y) = 0xFF0000;
                ++count;
            }
        }
    }
    return count;
}

int CountGapsInPrint(Studio& studio, const std::string& name, float reach)
{
    constexpr float kPrintScale = 600.0f / 72;
    PngImage picture = studio.Picture(reach, kPrintScale);
    PngImage witness = DrawByDepthBuffer(studio, reach, kPrintScale);
    // Reduces both pictures to paper or ink, so that differing colours do not count, only places
    // where one has ink and the other has none.
    for (PngImage* image : {&picture, &witness})
        for (uint32_t& pixel : image->pixels)
            pixel = pixel == kPaper ? kPaper : 0;
    const int gaps = MarkDisagreement(witness, picture, 4);
    if (gaps && !PictureFile(name).empty())
        WritePng(PictureFile(name + "Gaps"), witness);
    return gaps;
}
