#pragma once

#include "App/Scene/Solids/CapNotices.h"

#include <cstdint>

class Art;
class GObject;

// Extrudes art along +z. An item is path art, or a compound of an outer contour and its holes; with outer
// contours that run clockwise and holes that run the other way, all normals point outward.
//
// One builder serves all items of a command. The objects are the caller's. Null is the answer when the user
// has declined a question or, outside a FailureTrap, when memory has run out; inside one the failure is raised.
class SolidBuilder {
public:
    enum Flag : uint32_t {
        BevelOutward = 0x1,       // the bevel grows out of the outline
        BevelInward = 0x2,        // it is cut into the shape
        ConfirmationAsked = 0x80, // the user has been warned of a crossing, and is not asked again
    };

    // From z = 0 to z = depth.
    GObject* BuildExtrusion(Art& item, float depth);

    // Sweeps the profile along the item's contours; one of the bevel flags must be set. The profile's x runs
    // across the outline, its y becomes z. What lies at its largest x stays on the outline.
    GObject* Build(const Art& profileArt, Art& itemArt);

    bool capEnds = true;
    uint32_t flags = 0;
};
