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

void Light::ReadNative(NativeReader& reader)
{
    kind = static_cast<LightKind>(reader.ReadLightKind(kind));
    direction = reader.ReadVector3();
    position = reader.ReadPoint3();
    innerConeAngle = reader.ReadFloat();
    outerConeAngle = reader.ReadFloat();
    color = reader.ReadPoint3();
}
