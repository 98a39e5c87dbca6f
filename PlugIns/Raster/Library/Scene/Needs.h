#pragma once

#include <cstdint>

// What a procedure says of itself, and which fields of the shading context it reads. The same word is the variable
// mask of a primitive's vertices.
using NiNeeds = uint32_t;

constexpr NiNeeds PROC_ONE_SIDED = 0x8;
constexpr NiNeeds PROC_WIREFRAME = 0x10;      // only the outlines are drawn
constexpr NiNeeds PROC_AMBIENT_LIGHT = 0x100; // a light without a direction
constexpr NiNeeds PROC_ACTIVE = 0x200;        // the result varies from sample to sample
constexpr NiNeeds PROC_TRANSPARENT = 0x400;
constexpr NiNeeds NEED_LIGHTING = 0x800;
constexpr NiNeeds NEED_POINT = 0x1000;
constexpr NiNeeds NEED_NORMAL = 0x2000;
constexpr NiNeeds NEED_REFLECT = 0x4000;
constexpr NiNeeds NEED_NDOTV = 0x8000;
constexpr NiNeeds NEED_UV = 0x10000;
constexpr NiNeeds NEED_OBJECT_POINT = 0x20000;
constexpr NiNeeds NEED_VERTEX_COLOR = 0x40000;
constexpr NiNeeds NEED_TANGENTS = 0x80000;
constexpr NiNeeds NEED_EXTRAS = 0x100000;
constexpr NiNeeds NEED_UV_EXTENT = 0x200000;
constexpr NiNeeds NEED_RESULTS = 0x400000;
constexpr NiNeeds NEED_TRACE = 0x800000;
constexpr NiNeeds NEED_TRACE_POINT = 0x1000000;
constexpr NiNeeds NEED_REFRACT = 0x2000000;
constexpr NiNeeds NEED_TRACE_REFRACT = 0x8000000;
constexpr NiNeeds NEED_AFTER_ILLUMINATE = 0x10000000;
constexpr NiNeeds PROC_OWN_COSINES = 0x20000000;

// Only in what a light's Prepare is offered: the kinds of shadow that the renderer's options allow.
constexpr NiNeeds OFFER_SHADOW_VOLUMES = 0x40;
constexpr NiNeeds OFFER_SHADOW_MAPS = 0x80;
constexpr NiNeeds OFFER_RAY_SHADOWS = 0x4000000;
