#pragma once

#include "PlugIns/Mixed/MixedPicture.h"

// The lights of a scene and the material of one surface, as they change the colours of a picture on it.
class MixedLighting {
public:
    MixedLighting(ZVObject* surface, const ZVCamera* camera, ZVObject* scene);

    ZVPoint3D NormalInWorld(const ZVPoint3D& inView) const;
    MixedPixel Shade(const MixedPixel& texel, const ZVPoint3D& normal, bool rgb) const; // the normal is the world's

private:
    static constexpr int32_t kMostLights = 16;

    struct Light {
        ZVPoint3D direction;
        float intensity = 0;
    };

    static int32_t MixedAttrProc(ZVAttrDictEntry* entry, void* lighting);
    static int32_t MixedLightProc(ZVLight* light, void* lighting);
    MixedPixel ShadeLight(const MixedPixel& texel, float light, float specular) const;
    MixedPixel ShadeInks(const MixedPixel& texel, float light, float specular) const;

    ZVPoint3D right, up, viewDirection; // of the camera, in the world
    std::array<Light, kMostLights> lights;
    int32_t lightCount = 0;
    int32_t attrIndex, attrCounter = 0;
    // Without an entry for the surface the picture stays as it is.
    float ka = 1, kd = 0, ks = 0;
    int32_t specularExponent = 1;
};
