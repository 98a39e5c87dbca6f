/*
 * Draws a flex, a shallow bump made of two curves, so that it is either flat or at least about a
 * pixel deep. Bump works on the one axis in which the joint leaves the flat line, and on the
 * device axis that this becomes. RenderFlex first flattens a bump below the threshold, then moves
 * the joint of one that is still off the line, and at last draws a line or the curves.
 */
#include "Fonts/Type1/Hints/Flex.h"

namespace {

constexpr Fixed kLevel = 66; // a thousandth of a unit: so near to the flat line is on it

using Axis = Fixed PVXPoint::*;

class Bump {
public:
    Bump(FlexRecord& flex, const RasterTransform& transform) : flex(flex), transform(transform)
    {
        const bool isInY = Magnitude(flex.reference.x - flex.joint.x) < Magnitude(flex.reference.y - flex.joint.y);
        axis = isInY ? &PVXPoint::y : &PVXPoint::x;
        // When the transform is not upright, the two axes change places.
        deviceAxis = isInY == (transform.DirectionOfFlex() == FlexDirection::upright) ? &PVXPoint::y : &PVXPoint::x;
    }

    bool Exists() const { return flex.end.*axis != flex.joint.*axis; }
    bool IsOffTheLine() const { return Magnitude(flex.joint.*axis - flex.reference.*axis) > kLevel; }

    Fixed DeviceDepth() const
    {
        PVXPoint depth = {};
        // Whole units only, and nothing along the other axis, so that the vector holds just the
        // depth.
        depth.*axis = RoundToWhole(flex.joint.*axis - flex.reference.*axis);
        return transform.VectorToDevice(depth).*deviceAxis;
    }

    void Flatten()
    {
        const Fixed base = flex.end.*axis;
        // Exists() must hold, or this divides by zero. With the end at 0, the joint at 10 and the
        // reference at 2 the ratio is 0.2, and a control at 5 goes to 1.
        const Fixed ratio =
            SaturateToFixed(Magnitude(FontFixedDivide(flex.reference.*axis - base, flex.joint.*axis - base)));
        for (PVXPoint* const control :
             {flex.firstControls, flex.firstControls + 1, flex.secondControls, flex.secondControls + 1})
            control->*axis = base + FontFixedMultiply(control->*axis - base, ratio);
        flex.joint = flex.reference;
    }

    // The joint lies as far from the next pixel's edge as the flat line does, on the other side.
    void PlaceJoint(FlexRounding rounding)
    {
        // At least one pixel, in the direction of the bump.
        const Fixed depth = DeviceDepth(), pixels = RoundToWhole(depth) ? RoundToWhole(depth)
                                                    : depth < 0         ? -kFixedOne
                                                                        : kFixedOne;
        const Fixed lowering = rounding == FlexRounding::toCentres ? kFixedHalf : 0;
        PVXPoint device = transform.ToDevice(flex.reference);
        const Fixed place = device.*deviceAxis - lowering + pixels;
        // Mirrors the place within its pixel: 10.3 becomes 10 + 11 - 10.3 = 10.7, and a whole one
        // stays.
        device.*deviceAxis = FloorToWhole(place) + FloorToWhole(place + kFixedOne - 1) - place + lowering;
        const Fixed move = transform.ToCharacter(device).*axis - flex.joint.*axis;
        // The controls on both sides move with the joint, so the curves still meet there at the
        // same angle.
        for (PVXPoint* const point : {&flex.firstControls[1], &flex.joint, &flex.secondControls[0]})
            point->*axis += move;
    }

private:
    FlexRecord& flex;
    const RasterTransform& transform;
    Axis axis, deviceAxis;
};

} // namespace

void RenderFlex(FlexRecord flex, Fixed threshold, DevicePen& pen, FlexRounding rounding)
{
    if (Bump bump(flex, pen.transform); pen.transform.DirectionOfFlex() != FlexDirection::unknown && bump.Exists()) {
        // The threshold is in hundredths of a pixel: 50 flattens what is less than half a pixel
        // deep.
        if (Magnitude(bump.DeviceDepth()) < Magnitude(threshold) / 100)
            bump.Flatten();
        // Asked only now, because a flattened joint lies on the line and must stay there.
        if (bump.IsOffTheLine())
            bump.PlaceJoint(rounding);
    }
    if (flex.end.x == flex.joint.x || flex.end.y == flex.joint.y)
        pen.LineTo(flex.end);
    else
        DrawFlexCurves(flex, pen);
}

void DrawFlexCurves(const FlexRecord& flex, DevicePen& pen)
{
    pen.DrawBezierDevice(flex.firstControls[0], flex.firstControls[1], flex.joint);
    pen.DrawBezierDevice(flex.secondControls[0], flex.secondControls[1], flex.end);
}
