/*
 * Collects the addresses of the surface, light, texture and combiner classes in one constant table
 * and hands it out as a read-only view.
 */
#include "PlugIns/Raster/Shaders/ProcClasses.h"

std::span<const NiProcClass* const> NiBuiltinProcClasses()
{
    static constexpr const NiProcClass* kClasses[] = {
        &kNiADSClass,          &kNiAmbientClass,       &kNiBumpmapClass,     &kNiBvecClass,        &kNiCinterpClass,
        &kNiDiffuseClass,      &kNiDirectedClass,      &kNiEnvironmentClass, &kNiErrorShaderClass, &kNiFlatClass,
        &kNiFogClass,          &kNiGraniteClass,       &kNiGroovesClass,     &kNiInfiniteClass,    &kNiInsetClass,
        &kNiLirpClass,         &kNiLocalClass,         &kNiMarbleClass,      &kNiMetalClass,       &kNiOpacityClass,
        &kNiOverlayClass,      &kNiPhongClass,         &kNiRampClass,        &kNiShadowClass,      &kNiSelectClass,
        &kNiSlideClass,        &kNiSphereLightClass,   &kNiSpotClass,        &kNiTextureClass,     &kNiTrueFlatClass,
        &kNiTrueGouraudRClass, &kNiTrueGouraudRTClass, &kNiWoodClass,        &kNiUserDefClass,
    };
    // The table is static, so the span stays valid after the return, and its length follows from
    // the entries.
    return kClasses;
}
