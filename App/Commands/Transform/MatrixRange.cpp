/*
 * Tests a matrix by computing each transformed coordinate in single and in double precision and
 * comparing the two. Far from the origin single precision grows coarse: from 2^28 on, neighbouring
 * values lie at least 32 apart, so rounding alone can miss by 16, more than the limit of 10.
 * Rectangles and boxes are tested at their corners, and the first corner that fails ends the test.
 */
#include "App/Commands/Transform/MatrixRange.h"

#include "App/Art/Artwork.h"
#include "App/Commands/CommandTarget.h"
#include "App/Scene/Objects/Scene3D.h"

#include <cmath>
#include <initializer_list>

static bool IsInRange(const Vector3& point, const Matrix4& matrix, int axes)
{
    constexpr double kLargestError = 10;
    const Vector3 rounded = TransformPoint3(point, matrix);
    for (int axis = 0; axis < axes; axis++) {
        // Picks the element for this axis out of each group of four; the group from index 12 holds
        // the translation.
        const float* const column = matrix.m + axis;
        const double exact =
            double{column[0]} * point.x + column[12] + double{column[4]} * point.y + double{column[8]} * point.z;
        // Written as a negated less-than, because a comparison with NaN is false and has to end in
        // a refusal.
        if (!(std::fabs(rounded[axis] - exact) < kLargestError))
            return false;
    }
    return true;
}

bool MatrixKeepsPointInRange2(float x, float y, const Matrix4& matrix)
{
    return IsInRange({x, y, 0}, matrix, 2);
}

bool MatrixKeepsPointInRange3(float x, float y, float z, const Matrix4& matrix)
{
    return IsInRange({x, y, z}, matrix, 3);
}

bool MatrixKeepsRectInRange(const Rect2D& rect, const Matrix4& matrix)
{
    for (const float x : {rect.x0, rect.x1})
        for (const float y : {rect.y0, rect.y1})
            if (!MatrixKeepsPointInRange2(x, y, matrix))
                return false;
    return true;
}

bool MatrixKeepsBoxInRange(const BBox3D& box, const Matrix4& matrix)
{
    for (const float x : {box.min.x, box.max.x})
        for (const float y : {box.min.y, box.max.y})
            for (const float z : {box.min.z, box.max.z})
                if (!MatrixKeepsPointInRange3(x, y, z, matrix))
                    return false;
    return true;
}

bool MatrixKeepsSelectionInRange(const CommandTarget& target, const Matrix4& matrix)
{
    if (target.artwork) {
        Rect2D bounds;
        target.artwork->GetBounds(bounds, true, nullptr);
        return MatrixKeepsRectInRange(bounds, matrix);
    }
    BBox3D bounds;
    target.scene->GetBounds(bounds, true);
    return MatrixKeepsBoxInRange(bounds, matrix);
}
