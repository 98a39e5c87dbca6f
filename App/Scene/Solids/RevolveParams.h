#pragma once

#include "App/Geometry/Point2D.h"
#include "App/Scene/Solids/CapNotices.h"

#include <cstdint>

class Art;
class GObject;

// How art is revolved about a vertical axis, and what came of it. One record may serve all profiles of a
// command, which sets the caps and `segments` again before each.
class RevolveParams {
public:
    // No revolution clears one of these.
    enum State : uint32_t {
        RightOfAxis = 0x1,
        LeftOfAxis = 0x2,
        ClosedSolid = 0x10,       // surfaces are single-sided from now on
        CrossesAxis = 0x20,       // a single path is cut there; a compound is refused
        DefaultAttribute = 0x40,  // set by the caller: all surfaces get attribute 0
        ConfirmationAsked = 0x80, // the user has been warned of a crossing, and is not asked again
        ProfileOnAxis = 0x100,    // there is nothing to revolve, and the user has been told
    };

    void SetAxis(const Point2D& p, const Point2D& q);
    void SetAngle(float degrees) { angle = degrees; }

    // Revolves path art or a compound of paths. The axis becomes the y axis: at the angle a the point (x, y)
    // lies at (r cos a, y, r sin a), with r = x - axisX.
    //
    // The object is the caller's. Null is the answer for the angle 0, for the reasons in `state` or, outside a
    // FailureTrap, when memory has run out; inside one the failure is raised.
    GObject* RevolveArt(const Art& art);

    bool endCaps = true;  // close the ends of an open profile
    bool sideCaps = true; // close the cut faces; a full turn clears it
    int32_t segments = 4; // arcs in a full turn; afterwards those of the sweep
    float angle = 360;    // degrees; a negative one sweeps the other way
    Point2D axisStart;    // the lower of the two
    Point2D axisEnd;
    uint32_t state = 0;

    // Of the last revolution.
    int32_t attrIndex = -1;
    float axisX = 0;
};
