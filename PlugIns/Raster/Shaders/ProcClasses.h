/*
 * Declares the class objects of the surfaces, lights, textures and combiners for use beyond the
 * files that define them. They need the extern: a const object at namespace scope otherwise has
 * internal linkage, and the table of built-in classes could not take its address.
 */
#pragma once

#include "PlugIns/Raster/Library/Scene/Procedure.h"

// What a descriptor's first word can name.

// Surfaces/
extern const NiProcClass kNiADSClass, kNiMetalClass, kNiPhongClass, kNiUserDefClass;
extern const NiProcClass kNiDiffuseClass, kNiErrorShaderClass, kNiFlatClass, kNiShadowClass;
extern const NiProcClass kNiBvecClass, kNiCinterpClass, kNiRampClass;
extern const NiProcClass kNiTrueFlatClass, kNiTrueGouraudRClass, kNiTrueGouraudRTClass;

// Lights/
extern const NiProcClass kNiAmbientClass, kNiDirectedClass, kNiInfiniteClass, kNiLocalClass;
extern const NiProcClass kNiSlideClass, kNiSphereLightClass, kNiSpotClass;

// Textures/
extern const NiProcClass kNiBumpmapClass, kNiEnvironmentClass, kNiOpacityClass, kNiTextureClass;
extern const NiProcClass kNiGraniteClass, kNiGroovesClass, kNiMarbleClass, kNiWoodClass;

// Combiners/
extern const NiProcClass kNiFogClass, kNiInsetClass, kNiLirpClass, kNiOverlayClass, kNiSelectClass;
