#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/Scene/Light.h"

// Documents keep infinite lights only.
void Light::WriteNative(OStrm3D& stream) const
{
    if (kind != kLightInfinite)
        return;
    stream.BeginRecord(kTagLight);
    stream.WriteLightKind(kind);
    stream.WriteVector3(direction, "direction");
    stream.WritePoint3(position, "position");
    stream.WriteFloat(innerConeAngle, "innerCone");
    stream.WriteFloat(outerConeAngle, "outerCone");
    stream.WritePoint3(color, "light color");
}

// One that shines nowhere keeps the direction of a new light.
static Vector3 DirectionOr(const Vector3& otherwise, const Vector3& direction)
{
    constexpr double kShortest = 1e-18; // whose square is still a float
    return direction.Length() > kShortest ? direction : otherwise;
}

void Light::ReadNative(NativeReader& reader)
{
    kind = static_cast<LightKind>(reader.ReadLightKind(kind));
    direction = DirectionOr(direction, reader.ReadVector3());
    position = reader.ReadPoint3();
    innerConeAngle = reader.ReadFloat();
    outerConeAngle = reader.ReadFloat();
    color = reader.ReadPoint3();
}
