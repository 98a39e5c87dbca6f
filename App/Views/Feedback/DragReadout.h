#pragma once

class Vector3;

// Where drags show their numbers: the palettes and the info bar. By itself it stands for a program without them.
class DragReadout {
public:
    virtual ~DragReadout() = default;

    virtual void ShowCentre(const Vector3& /*centre*/) {}     // of the selection, in the move palette
    virtual void ShowPosition(const Vector3& /*position*/) {} // in the info bar
    virtual void ShowSize(const Vector3& /*size*/) {}         // in the info bar
    // These two in their palettes and in the info bar. A factor of 1 changes nothing; the angles are radians, as
    // Matrix4::GetEulerAngles gives them.
    virtual void ShowScale(const Vector3& /*factors*/, bool /*uniform*/) {}
    virtual void ShowAngles(double /*aboutZ*/, double /*aboutY*/, double /*aboutX*/) {}
    // Between these two the selection is being dragged, and the move palette shows how far.
    virtual void UseDropOffsets() {}
    virtual void EndDropOffsets() {}
};

inline DragReadout noDragReadout;
// Never null. The program sets it at its start.
inline DragReadout* dragReadout = &noDragReadout;
