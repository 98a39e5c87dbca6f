#pragma once

#include <cstdint>

// How a scene is to be rendered. The word travels from the driver down to every surface.
enum RenderFlag : uint32_t {
    kRenderShade = 0x1,        // faces take their colours from the lights
    kRenderCullBack = 0x2,     // faces of closed solids that turn away are left out
    kRenderFlat = 0x4,         // faces keep the plain colours of their attribute
    kRenderOption = 0x10,      // these two only travel
    kRenderPreview = 0x20,     //
    kRenderOutline = 0x40,     // quick: black outlines, in the order of the scene, with nothing hidden
    kRenderPatchLines = 0x100, // with the outlines, the inner lines of patches
    kRenderDropListB = 0x200,  // mapped art is shaded too; a mesh takes it into its bands and lets go of it
    kRenderDraftSteps = 0x400, // meshes are shaded in the draft steps of the preferences
    kRenderPlacedArt = 0x2000, // the polygon only carries art that lies in the scene by itself
    kRenderSelectedOnly = 0x40000,
};

// For a surface whose colour the light does not change.
constexpr uint32_t WithoutShading(uint32_t renderFlags)
{
    return renderFlags & kRenderShade ? (renderFlags & ~kRenderShade) | kRenderFlat : renderFlags;
}
