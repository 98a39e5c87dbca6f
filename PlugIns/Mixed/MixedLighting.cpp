#include "PlugIns/Mixed/MixedLighting.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"

#include <algorithm>

constexpr float kFull = 255;

static float Power(float base, int32_t exponent)
{
    float power = 1;
    for (auto left = static_cast<uint32_t>(std::abs(int64_t{exponent})); left != 0; left >>= 1, base *= base) {
        if (left & 1)
            power *= base;
    }
    return exponent < 0 ? 1 / power : power;
}

static uint8_t ByteOf(float value)
{
    return static_cast<uint8_t>(value > 0 ? std::min(value, kFull) : 0);
}

MixedLighting::MixedLighting(ZVObject* surface, const ZVCamera* camera, ZVObject* scene)
    : attrIndex(Objects().surface->SurfaceGetAttrIndex(surface))
{
    constexpr float kShortest = 0.001f;
    ZVPoint3D eye, target;
    Host<ZVCameraSuite>().GetPosition(camera, &eye);
    Host<ZVCameraSuite>().GetDirection(camera, &target);
    Host<ZVCameraSuite>().GetUp(camera, &up);
    viewDirection = Normalized(target - eye, kShortest);
    right = Normalized(Cross(up, viewDirection), kShortest);
    up = Normalized(Cross(viewDirection, right), kShortest);

    Objects().scene->SceneForEachAttribute(scene, MixedAttrProc, this);
    Objects().scene->SceneForEachLight(scene, MixedLightProc, this);
}

int32_t MixedLighting::MixedAttrProc(ZVAttrDictEntry* entry, void* lighting)
{
    MixedLighting& self = *static_cast<MixedLighting*>(lighting);
    if (self.attrCounter++ != self.attrIndex)
        return 0;
    const auto& material = Host<ZVAttrDictEntrySuite>();
    if (const int32_t shader = material.GetShader(entry); shader != kZVFlatShader) {
        self.ka = material.GetAmbient(entry);
        self.kd = material.GetDiffuse(entry);
        self.ks = shader == kZVDiffuseShader ? 0 : material.GetSpecular(entry);
        self.specularExponent = material.GetSpecularExponent(entry);
    }
    return 1;
}

int32_t MixedLighting::MixedLightProc(ZVLight* light, void* lighting)
{
    MixedLighting& self = *static_cast<MixedLighting*>(lighting);
    Light& taken = self.lights[self.lightCount++];
    Host<ZVLightSuite>().GetDirection(light, &taken.direction);
    Host<ZVLightSuite>().GetIntensity(light, &taken.intensity);
    return self.lightCount == kMostLights;
}

ZVPoint3D MixedLighting::NormalInWorld(const ZVPoint3D& inView) const
{
    return Normalized(right * inView.x + up * inView.y + viewDirection * inView.z);
}

MixedPixel MixedLighting::Shade(const MixedPixel& texel, const ZVPoint3D& normal, bool rgb) const
{
    const ZVPoint3D unit = Normalized(normal);
    const ZVPoint3D reflected = viewDirection - unit * (2 * Dot(unit, viewDirection));
    float diffuse = 0, specular = 0;
    for (int32_t i = 0; i < lightCount; ++i) {
        const float cosine = std::max(0.f, Dot(unit, lights[i].direction));
        diffuse += cosine * cosine * lights[i].intensity;
        if (ks > 0)
            specular +=
                lights[i].intensity * Power(std::max(0.f, Dot(reflected, lights[i].direction)), specularExponent);
    }
    const float light = std::clamp(ka + kd * std::min(diffuse, 1.f), 0.f, 1.f);
    return rgb ? ShadeLight(texel, light, specular) : ShadeInks(texel, light, specular);
}

MixedPixel MixedLighting::ShadeLight(const MixedPixel& texel, float light, float specular) const
{
    const auto lit = [&](uint8_t byte) { return ByteOf((byte * light / 256 + ks * specular) * kFull); };
    return {255, lit(texel[1]), lit(texel[2]), lit(texel[3])};
}

// A highlight takes ink away, a shadow adds black.
MixedPixel MixedLighting::ShadeInks(const MixedPixel& texel, float light, float specular) const
{
    const float brightness = light * 0.5f * (1 - specular) + specular;
    const float highlight = brightness > 0.5f ? std::sqrt((brightness - 0.5f) * 2) : 0;
    const float left = 1 - ks * highlight, black = texel[3];
    const uint8_t shaded =
        ByteOf(highlight > 0 ? ks * black * left + kd * black : (1 - light) * (kFull - black) * kd + black);
    if (shaded == 255)
        return {0, 0, 0, shaded};
    return {ByteOf(texel[0] * left), ByteOf(texel[1] * left), ByteOf(texel[2] * left), shaded};
}
