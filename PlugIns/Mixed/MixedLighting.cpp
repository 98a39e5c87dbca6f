/*
 * Works out how the lights of a scene and the material of a surface change the colours of a
 * picture. The constructor gathers what that takes: the axes of the camera, the material and the
 * lights. LightOn then gives the light for four normals at once, and ShadeLight or ShadeInks
 * applies a level and a highlight to one texel.
 */
#include "PlugIns/Mixed/MixedLighting.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>
#include <span>

constexpr float kFull = 255;

static MixedLanes AtLeastZero(MixedLanes values)
{
    return values > 0 ? values : 0;
}

static MixedLanes AtMostOne(MixedLanes values)
{
    return values < 1 ? values : 1;
}

static MixedLanes Power(MixedLanes base, int32_t exponent)
{
    MixedLanes power = MixedLanes{} + 1;
    // Goes through the binary digits of the exponent, squaring the base at each: 5 is 101, so the
    // base and its fourth power are multiplied. Widening before std::abs keeps the least int32_t
    // from overflowing.
    for (auto left = static_cast<uint32_t>(std::abs(int64_t{exponent})); left != 0; left >>= 1, base *= base) {
        if (left & 1)
            power *= base;
    }
    return exponent < 0 ? 1 / power : power;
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
    // Built anew from the other two axes, since the camera's own need not be at a right angle to
    // the view.
    up = Normalized(Cross(viewDirection, right), kShortest);

    if (Host<ZVPreferenceSuite>().GetShadeMappedArt())
        Objects().scene->SceneForEachAttribute(scene, MixedAttrProc, this);
    Objects().scene->SceneForEachLight(scene, MixedLightProc, this);
}

int32_t MixedLighting::MixedAttrProc(ZVAttrDictEntry* entry, void* lighting)
{
    MixedLighting& self = *static_cast<MixedLighting*>(lighting);
    // The material is found by counting: entries before the surface's index are passed over.
    if (self.attrCounter++ != self.attrIndex)
        return 0;
    const auto& material = Host<ZVAttrDictEntrySuite>();
    // A flat shader leaves the initial values, with which the picture stays unshaded.
    if (const int32_t shader = material.GetShader(entry); shader != kZVFlatShader) {
        self.ka = material.GetAmbient(entry);
        self.kd = 1 - self.ka; // as for all that lies around the picture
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
    // Not zero once the array is full, to end the walk before a light would be written past it.
    return self.lightCount == kMostLights;
}

ZVPoint3D MixedLighting::NormalInWorld(const ZVPoint3D& inView) const
{
    return Normalized(right * inView.x + up * inView.y + viewDirection * inView.z);
}

MixedLight MixedLighting::LightOn(MixedLanes x, MixedLanes y, MixedLanes z) const
{
    const MixedLanes squares = x * x + y * y + z * z;
    const MixedLanes lengths = {std::sqrt(squares[0]), std::sqrt(squares[1]), std::sqrt(squares[2]),
                                std::sqrt(squares[3])};
    // A normal of no length gets zero here, so that its cosines are zero and not NaN.
    const MixedLanes perLength = lengths > 0 ? 1 / lengths : 0;
    const auto cosineTo = [&](const ZVPoint3D& v) { return (x * v.x + y * v.y + z * v.z) * perLength; };
    const MixedLanes toView = cosineTo(viewDirection);
    MixedLanes diffuse = {}, specular = {};
    for (const auto& [direction, intensity] : std::span(lights).first(lightCount)) {
        const MixedLanes cosine = cosineTo(direction), facing = AtLeastZero(cosine);
        // The cosine counts squared: at 60 degrees, a light of intensity 1 adds 0.25, not 0.5.
        diffuse += facing * facing * intensity;
        if (ks > 0) {
            // The cosine between the mirrored light and the way back to the eye, without building
            // the mirrored vector. With the eye and the light both straight above the surface it
            // is -1 - 2 * -1 * 1 = 1.
            const MixedLanes toReflectedView = Dot(viewDirection, direction) - 2 * toView * cosine;
            specular += intensity * Power(AtLeastZero(toReflectedView), specularExponent);
        }
    }
    return {AtLeastZero(AtMostOne(ka + kd * AtMostOne(diffuse))), specular};
}

MixedPixel MixedLighting::ShadeLight(MixedLevels texel, float light, float specular) const
{
    constexpr MixedWholeLevels kCovered = {255, 0, 0, 0};
    // Texels count in 256ths, so full light without a highlight turns 255 into 254. The first lane
    // becomes 255 whatever the texel's coverage was.
    return PixelOf(Limited((texel * light / 256 + ks * specular) * kFull) | kCovered);
}

// As ShadeLight changes the colours: a shadow adds black, a highlight takes ink away.
MixedPixel MixedLighting::ShadeInks(MixedLevels texel, float light, float specular) const
{
    // With 100 of an ink, black 55 and light 0.5, lit is 100: the ink stays 100 and black rises to
    // 155. A highlight worth 50 makes shown 150, so the ink falls to 66 and black to 105.
    const float lit = light * (kFull - texel[3]), glossy = lit + ks * specular * kFull; // white paper behind the black
    const float shown = std::min(glossy, kFull);
    MixedLevels inks = texel * (lit / shown) - (glossy - shown);
    inks[3] = kFull - shown;
    // When nothing is shown, lit / shown is 0 / 0, so plain black replaces the result. This also
    // keeps shading from giving four full inks, the mark of an empty pixel.
    return inks[3] >= kFull ? MixedPixel{0, 0, 0, 255} : PixelOf(Limited(inks));
}
