#pragma once

class Bezier3D;
class Camera;
class Vector3;

// What a camera shows of lines and curves in view space: nothing that lies nearer than `near`.

// Cuts the hidden part off; false when nothing is left.
bool ClipLineAtNear(Vector3& p1, Vector3& p2, float near);

// The visible parts, in order; answers their number.
int ClipCurveAtNear(const Bezier3D& curve, float near, Bezier3D (&parts)[4]);

// The picture of a cubic is a cubic only in parallel projection. In perspective its quarters come close
// enough. Answers the number of pieces, 4 or 1.
int SplitForProjection(const Bezier3D& curve, bool perspective, Bezier3D (&pieces)[4]);
// For a curve in view space: no more pieces than can be seen, which are 4, 2 or 1.
int SplitForProjection(const Bezier3D& curve, const Camera& camera, Bezier3D (&pieces)[4]);
