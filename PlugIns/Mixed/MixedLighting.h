#pragma once

#include "PlugIns/Mixed/MixedPicture.h"

constexpr int32_t kMixedLanes = 4;
using MixedLanes = float __attribute__((vector_size(kMixedLanes * sizeof(float))));

// The light on four pixels side by side.
struct MixedLight {
    MixedLanes level, specular;
};

// The lights of a scene and the material of one surface, as they change the colours of a picture on it.
class MixedLighting {
public:
    MixedLighting(ZVObject* surface, const ZVCamera* camera, ZVObject* scene);

    ZVPoint3D NormalInWorld(const ZVPoint3D& inView) const;
    MixedLight LightOn(MixedLanes x, MixedLanes y, MixedLanes z) const; // of their normals in the world, of any length
    MixedPixel ShadeLight(MixedLevels texel, float light, float specular) const;
    MixedPixel ShadeInks(MixedLevels texel, float light, float specular) const;

private:
    static constexpr int32_t kMostLights = 16;

    struct Light {
        ZVPoint3D direction;
        float intensity = 0;
    };

    static int32_t MixedAttrProc(ZVAttrDictEntry* entry, void* lighting);
    static int32_t MixedLightProc(ZVLight* light, void* lighting);

    ZVPoint3D right, up, viewDirection; // of the camera, in the world
    std::array<Light, kMostLights> lights;
    int32_t lightCount = 0;
    int32_t attrIndex, attrCounter = 0;
    // Where artwork is not to be shaded, and without an entry for the surface, the picture stays as it is.
    float ka = 1, kd = 0, ks = 0;
    int32_t specularExponent = 1;
};
