#pragma once

#include "App/Render/Cutters.h"
#include "App/Render/RenderFlags.h"

class Camera;
class PaintAttributeTable;
class RCFList;
class ShadeContext;

// What an object, copied into view space, is given to render its surfaces into faces.
//
// All rendering runs inside a FailureTrap: memory that runs out raises, like a cancel, and nothing answers
// null for want of it.
struct RenderJob {
    bool Has(uint32_t flag) const { return flags & flag; }
    RenderJob WithFlags(uint32_t others) const { return {camera, others, shading, faces, attributes, cutters}; }

    Camera& camera;
    uint32_t flags;                  // of RenderFlag
    ShadeContext& shading;           // knows the lights and the attributes of the scene
    RCFList& faces;                  // takes the items, once they are projected
    PaintAttributeTable& attributes; // of the art that is made
    Cutters& cutters;
};
