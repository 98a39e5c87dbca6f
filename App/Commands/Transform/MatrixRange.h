#pragma once

class BBox3D;
class CommandTarget;
class Matrix4;
class Rect2D;

// Whether the matrix leaves a point, or all corners, where single precision is off by less than 10 units. One that
// holds something that is no number does not.
bool MatrixKeepsPointInRange2(float x, float y, const Matrix4& matrix);
bool MatrixKeepsPointInRange3(float x, float y, float z, const Matrix4& matrix);
bool MatrixKeepsRectInRange(const Rect2D& rect, const Matrix4& matrix);
bool MatrixKeepsBoxInRange(const BBox3D& box, const Matrix4& matrix);
bool MatrixKeepsSelectionInRange(const CommandTarget& target, const Matrix4& matrix);
