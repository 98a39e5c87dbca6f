/*
 * Turns the surfaces of clumps into lit polygons in pixels for a filler, and picks by sending
 * single surfaces down the same path to an image of one pixel. The steps share state and need
 * their order: the camera is set first, Place derives a clump's axes from it, and Add uses both to
 * light, project and clip. The filler has to begin before the first Add and draws after the last.
 */
#include "PlugIns/Draft/Kit/KitRenderer.h"

#include <algorithm>
#include <ranges>

constexpr KitColor kWhite = 0xFFFFFF;

static ZVPoint3D Combined(const std::array<ZVPoint3D, 3>& axes, const ZVPoint3D& shares)
{
    return axes[0] * shares.x + axes[1] * shares.y + axes[2] * shares.z;
}

void KitRenderer::Render(const KitScene& scene, const KitCamera& seenBy, const KitImage& image)
{
    camera = seenBy;
    filler.Begin(image);
    // From the last clump to the first, as in Pick.
    for (const Clump* const clump : std::views::reverse(scene.clumps)) {
        Place(*clump);
        for (const KitSurface& surface : clump->surfaces)
            Add(surface, scene.lights);
    }
    filler.Draw(kWhite);
}

// By drawing that pixel alone, so that picking and seeing can't differ.
std::optional<KitHit> KitRenderer::Pick(const KitScene& scene, const KitCamera& camera)
{
    KitRenderer one;
    one.camera = camera;
    KitColor pixel = 0;
    // In parallel projection nearness is minus the depth and can be any negative number, so 0
    // would not do as a start.
    float nearest = -INFINITY;
    std::optional<KitHit> hit;
    for (const Clump* const clump : std::views::reverse(scene.clumps)) {
        one.Place(*clump);
        for (int32_t index = 0; index < std::ssize(clump->surfaces); ++index) {
            // Each surface is filled by itself, so that the nearness found is surely its own.
            // Lights are left out, since the colour is not used.
            one.filler.Begin({&pixel, 1, 1, 1});
            one.Add(clump->surfaces[index], {});
            one.filler.Draw(kWhite);
            // A later find has to be nearer by more than the slack, so of two surfaces that
            // coincide the first one tried keeps the hit.
            if (const float found = one.filler.FirstNearness(); found - SlackAt(found) > nearest) {
                nearest = found;
                hit = {clump, index, {}};
            }
        }
    }
    if (hit) {
        // Undoes Project for the middle of the pixel. In perspective a nearness of 0.005 is a
        // depth of 200; with centerX -99.5 and scaleX 1000, x is (0.5 + 99.5) / 1000 * 200 = 20.
        const float z = camera.isPerspective ? 1 / nearest : -nearest;
        const float spread = camera.isPerspective ? z : 1;
        hit->point = {(0.5f - camera.centerX) / camera.scaleX * spread,
                      (camera.centerY - 0.5f) / camera.scaleY * spread, z};
    }
    return hit;
}

void KitRenderer::Place(const Clump& clump)
{
    const float* const m = clump.transform.m;
    const ZVPoint3D x = {m[0], m[1], m[2]}, y = {m[4], m[5], m[6]}, z = {m[8], m[9], m[10]};
    origin = camera.TurnedToView(ZVPoint3D{m[12], m[13], m[14]} - camera.eye);
    // Points go straight to view space, but the axes for normals stay in the world, where the
    // directions of the lamps are.
    axes = {camera.TurnedToView(x), camera.TurnedToView(y), camera.TurnedToView(z)};
    const float sign = Dot(x, Cross(y, z)) < 0 ? -1 : 1; // the inverse transpose, but for its size
    // Cross products need no division, so a flattened clump is no special case. Stretched to twice
    // its size along x, a normal (1, 1, 0) becomes (1, 2, 0), still square to the edge (1, -1, 0),
    // which is now (2, -1, 0). The sign keeps normals outward in a mirrored clump.
    normalAxes = {Cross(y, z) * sign, Cross(z, x) * sign, Cross(x, y) * sign};
}

KitRenderer::ViewVertex KitRenderer::InView(const KitVertex& vertex, const KitLook& look,
                                            std::span<const KitLight> lights) const
{
    const ZVPoint3D normal = Normalized(Combined(normalAxes, vertex.normal));
    std::array<float, 2> light = {look.ka, look.ka};
    for (const KitLight& lamp : lights) {
        const float arriving = look.kd * lamp.intensity * Dot(normal, lamp.direction);
        // A lamp lights one side only: with ka 0.3, kd 0.7, intensity 1 and a cosine of 0.5, the
        // outer side gets 0.65 and the inner keeps 0.3.
        light[kOuter] += std::max(0.f, arriving);
        light[kInner] += std::max(0.f, -arriving);
    }
    const ZVPoint3D point = origin + Combined(axes, vertex.point);
    const ZVPoint3D sight = camera.isPerspective ? point : ZVPoint3D{0, 0, 1};
    // The eye is the origin of view space, so the point itself is the line of sight. A normal
    // against it shows the outside.
    return {point, vertex.uv, light, Dot(camera.TurnedToView(normal), sight) < 0 ? kOuter : kInner};
}

ScreenVertex KitRenderer::Project(const ViewVertex& vertex, Side side) const
{
    // The limit keeps vertices at or behind the eye from dividing by zero or turning over. Add
    // projects them too, but no triangle uses them unclipped.
    const float w = camera.isPerspective ? 1 / std::max(vertex.point.z, camera.Near()) : 1;
    // Rows count downwards, so y is subtracted. In perspective uv does not change evenly across
    // the image, but uv * w and w do, so these are passed on.
    return {camera.centerX + vertex.point.x * w * camera.scaleX,
            camera.centerY - vertex.point.y * w * camera.scaleY,
            {camera.isPerspective ? w : -vertex.point.z, vertex.light[side], w, vertex.uv.x * w, vertex.uv.y * w}};
}

void KitRenderer::Add(const KitSurface& surface, std::span<const KitLight> lights)
{
    const KitLook& look = surface.look;
    if (surface.vertices.empty() || !(look.isFilled || look.texture))
        return;
    inView.resize(surface.vertices.size());
    std::ranges::transform(surface.vertices, inView.begin(),
                           [&](const KitVertex& v) { return InView(v, look, lights); });
    if (surface.triangles.empty())
        return AddClipped(inView, inView.front().seen, look);

    const uint32_t first = filler.VertexCount();
    for (const ViewVertex& vertex : inView)
        filler.AddVertex(Project(vertex, vertex.seen));
    // What the outside hides costs neither texels nor light. Triangles on the silhouette belong to it.
    for (const Side side : {kOuter, kInner}) {
        for (const auto& [a, b, c] : surface.triangles) {
            const ViewVertex &atA = inView[a], &atB = inView[b], &atC = inView[c];
            // A triangle with mixed corners passes for just one of the two sides, so it is added
            // once.
            if ((atA.seen & atB.seen & atC.seen) != side)
                continue;
            // The shared vertices were projected with the light of the side each one shows. Mixed
            // corners therefore need vertices of their own, all lit for one side, even if nothing
            // is to be cut.
            const bool isOneSided = (atA.seen | atB.seen | atC.seen) == side;
            if (isOneSided && std::min({atA.point.z, atB.point.z, atC.point.z}) >= camera.Near())
                filler.AddTriangle({first + a, first + b, first + c}, look);
            else
                AddClipped(std::array{atA, atB, atC}, side, look);
        }
    }
}

void KitRenderer::AddClipped(std::span<const ViewVertex> polygon, Side side, const KitLook& look)
{
    const float near = camera.Near();
    const auto isShown = [near](const ViewVertex& vertex) { return vertex.point.z >= near; };
    const uint32_t first = filler.VertexCount();
    // Starts with the edge from the last vertex to the first, so that the outline is closed.
    for (const ViewVertex* from = &polygon.back(); const ViewVertex& to : polygon) {
        if (isShown(*from) != isShown(to)) {
            const ViewVertex &in = isShown(to) ? to : *from, &out = isShown(to) ? *from : to;
            // Measured from the visible end, whichever way the edge runs. With near at 50, ends at
            // 80 and 30 give t = -30 / -50 = 0.6. The ends lie on different sides of near, so the
            // divisor is never 0.
            const float t = (near - in.point.z) / (out.point.z - in.point.z);
            ViewVertex between = in;
            between.point = Between(in.point, out.point, t);
            between.uv = {std::lerp(in.uv.x, out.uv.x, t), std::lerp(in.uv.y, out.uv.y, t)};
            between.light[side] = std::lerp(in.light[side], out.light[side], t);
            filler.AddVertex(Project(between, side));
        }
        if (isShown(to))
            filler.AddVertex(Project(to, side));
        from = &to;
    }
    // A triangle that loses two corners is a triangle again; one that loses a single corner has
    // four vertices and goes on as a polygon.
    if (filler.VertexCount() == first + 3)
        filler.AddTriangle({first, first + 1, first + 2}, look);
    else
        filler.AddPolygon(first, look);
}
