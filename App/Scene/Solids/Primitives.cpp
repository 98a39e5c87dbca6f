#include "App/Scene/Solids/Primitives.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidAssembly.h"

#include <cmath>
#include <numbers>

namespace {

constexpr uint32_t kSurfaceOfBox = 0x80; // a surface flag that documents carry for the faces of boxes
constexpr double kSeamTurn = 15;         // degrees about y, so that the standard views do not look along patch borders
constexpr float kNarrowestProfile = 1;   // across the solid; a narrower one could snap onto the axis

// The side of the centre on which each vertex lies.
constexpr Vector3 kBoxFaces[][4] = {
    {{-1, -1, 1}, {-1, 1, 1}, {-1, 1, -1}, {-1, -1, -1}}, {{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}},
    {{1, -1, -1}, {1, 1, -1}, {1, 1, 1}, {1, -1, 1}},     {{1, -1, 1}, {1, 1, 1}, {-1, 1, 1}, {-1, -1, 1}},
    {{-1, 1, -1}, {-1, 1, 1}, {1, 1, 1}, {1, 1, -1}},     {{-1, -1, 1}, {-1, -1, -1}, {1, -1, -1}, {1, -1, 1}},
};

enum class Ends { kOnAxis, kCapped };

float ProfileDiameter(float wanted)
{
    return wanted == 0 ? 0 : std::copysign(std::max(std::abs(wanted), kNarrowestProfile), wanted);
}

// The ends are the same discs as before: artwork on them stays upright.
void TurnSeam(GObject& object)
{
    Matrix4 turn, back;
    turn.RotateY(kSeamTurn);
    back.RotateY(-kSeamTurn);
    object.FreezeTransform(turn);
    for (Surface3D* surface : object.surfaces)
        if (surface->GetType() == kTypeRegion3D) {
            auto& end = static_cast<Region3D&>(*surface);
            const MapFrame frame = end.GetFrame().Transformed(back);
            end.SetFrame(frame.origin, frame.up, frame.across);
        }
}

// The profile turns about x = 0 and gives a solid of that diameter, which is then brought to its size. One that ends
// on the axis is as high as it is wide.
std::unique_ptr<GObject> RevolvePrimitive(const ArtPath& profile, Ends ends, float diameter, const Vector3& center,
                                          const Vector3& size, int32_t attrIndex)
{
    if (diameter == 0 || !std::isfinite(diameter)) // the user, who has drawn no profile, is not to hear of one
        return nullptr;
    RevolveParams params;
    params.endCaps = ends == Ends::kCapped;
    params.sideCaps = false;
    params.state = RevolveParams::DefaultAttribute;
    std::unique_ptr<GObject> object(params.RevolveArt(profile));
    if (!object)
        return nullptr;

    TurnSeam(*object);
    Matrix4 placement;
    placement.Scale(size.x / diameter, ends == Ends::kOnAxis ? size.y / diameter : 1, size.z / diameter);
    placement.TranslateByVector(center);
    object->FreezeTransform(placement);
    object->SetAttrIndex(nullptr, attrIndex, false);
    object->center = center;
    object->size = size;
    return object;
}

// A cone or a cylinder: the top is that share of the base.
GObject* BuildUprightObject(float topShare, const Vector3& center, const Vector3& size, int32_t attrIndex)
{
    return BuildInTrap([&] {
        const float diameter = ProfileDiameter(size.x);
        ArtPath profile({diameter / 2, -size.y / 2});
        profile.path.AppendNew(new LineSegment2D({topShare * diameter / 2, size.y / 2}));
        return RevolvePrimitive(profile, Ends::kCapped, diameter, center, size, attrIndex);
    });
}

} // namespace

GObject* BuildBoxObject(const Vector3& center, const Vector3& size, int32_t attrIndex)
{
    return BuildInTrap([&] {
        SolidAssembly box;
        box.closed = true;
        const auto corner = [&](const Vector3& side) {
            return center + Vector3(side.x * size.x, side.y * size.y, side.z * size.z) * 0.5;
        };
        for (const auto& face : kBoxFaces)
            box.AddQuad({corner(face[0]), corner(face[1]), corner(face[2]), corner(face[3])}, kSurfaceOfBox);
        std::unique_ptr<GObject> object = box.Finish(attrIndex);
        object->center = center;
        object->size = size;
        object->SetFlags(kObjectMappedAsOne);
        return object;
    });
}

GObject* BuildSphereObject(const Vector3& center, const Vector3& size, int32_t attrIndex)
{
    return BuildInTrap([&] {
        const float diameter = ProfileDiameter(size.y), radius = diameter / 2;
        Bezier2D quarter;
        quarter.SetUnitArc(0, std::numbers::pi / 2);
        const float handle = quarter.p1.y * radius;
        ArtPath profile({0, radius});
        profile.path.AppendNew(new BezierSegment2D({handle, radius}, {radius, handle}, {radius, 0}));
        profile.path.AppendNew(new BezierSegment2D({radius, -handle}, {handle, -radius}, {0, -radius}));
        return RevolvePrimitive(profile, Ends::kOnAxis, diameter, center, size, attrIndex);
    });
}

GObject* BuildConeObject(const Vector3& center, const Vector3& size, int32_t attrIndex)
{
    return BuildUprightObject(0, center, size, attrIndex);
}

GObject* BuildCylinderObject(const Vector3& center, const Vector3& size, int32_t attrIndex)
{
    return BuildUprightObject(1, center, size, attrIndex);
}
