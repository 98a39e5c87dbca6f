/*
 * Finds the point and the direction that the collected items are lined up with. Locked items, if
 * there are any, decide alone; without them the normals of all items give the direction, and items
 * are marked as looking along it or against it. The list must not be empty, and the direction has
 * to be chosen before isFlipped is read.
 */
#include "App/Commands/Transform/AlignItem.h"

#include <algorithm>

constexpr double kNoLength = 1e-6;

static Vector3 Unit(const Vector3& vector)
{
    const double length = vector.Length();
    return length > kNoLength ? vector * (1 / length) : vector;
}

const AlignItem* AlignItems::FirstLocked() const
{
    const auto locked = std::find_if(begin(), end(), [](const AlignItem* item) { return item->isLocked; });
    return locked == end() ? nullptr : *locked;
}

Vector3 AlignItems::CommonPoint() const
{
    const bool hasLocked = FirstLocked();
    Vector3 sum;
    int32_t count = 0;
    for (const AlignItem* item : *this) {
        if (item->isLocked == hasLocked) {
            sum += item->centre;
            count++;
        }
    }
    return sum * (1.0 / count);
}

Vector3 AlignItems::ChooseDirection(bool isPlanar)
{
    const AlignItem* const locked = FirstLocked();
    Vector3 sum;
    for (const AlignItem* item : *this)
        if (item->isLocked == (locked != nullptr))
            sum += locked ? -item->normal : item->normal; // the others come to face what is locked
    const bool cancelsOut = sum.Length() < kNoLength;
    if (locked)
        return cancelsOut ? locked->normal : Unit(sum);

    const Vector3 first = (*this)[0]->normal;
    // The normals (1, 0, 0) and (-1, 0, 0) cancel out: the first becomes the direction, the second
    // is flipped, and neither has to turn.
    if (cancelsOut) {
        FlipThoseAgainst(first);
        return first;
    }
    if (Count() > 2)
        return isPlanar ? ChooseForEdges(Unit(sum)) : ChooseForFaces(Unit(sum));

    (*this)[1]->isFlipped = true; // two come to face each other
    // For (1, 0, 0) and (0, 1, 0) this is (1, -1, 0), brought to unit length, and each item turns
    // by 45 degrees. Equal normals leave no difference; then the first stays and the second makes
    // a half turn.
    const Vector3 difference = first - (*this)[1]->normal;
    return difference.Length() > kNoLength ? Unit(difference) : first;
}

void AlignItems::FlipThoseAgainst(const Vector3& direction)
{
    for (AlignItem* item : *this)
        item->isFlipped = Dot(item->normal, direction) < 0;
}

// Across the mean of the normals.
Vector3 AlignItems::ChooseForEdges(const Vector3& mean)
{
    const Vector3 across(mean.y, -mean.x, 0);
    bool areAllParallel = true;
    for (AlignItem* item : *this) {
        const double side = Dot(item->normal, across);
        item->isFlipped = side > 0;
        areAllParallel &= side == 0;
    }
    if (!areAllParallel)
        return across;
    FlipThoseAgainst(mean);
    return mean;
}

// Across the mean too, towards where the faces lean.
Vector3 AlignItems::ChooseForFaces(const Vector3& mean)
{
    const auto leanOf = [&mean](const AlignItem& item) {
        // The two cross products leave the part of the normal that lies across the mean: with the
        // mean (0, 0, 1), the normal (0.6, 0, 0.8) leans by (0.6, 0, 0).
        const Vector3 axis = Cross(item.normal, mean);
        return axis.Length() >= kNoLength ? Cross(mean, axis) : Vector3();
    };
    Vector3 sum;
    Vector3 firstLean;
    for (const AlignItem* item : *this) {
        sum += leanOf(*item);
        if (firstLean == Vector3())
            firstLean = leanOf(*item);
    }
    if (firstLean == Vector3()) {
        FlipThoseAgainst(mean);
        return mean;
    }
    // When the leans cancel out, the first one found decides.
    const Vector3 direction = Unit(sum.Length() > kNoLength ? sum : firstLean);
    for (AlignItem* item : *this)
        item->isFlipped = Dot(leanOf(*item), direction) <= 0;
    return direction;
}
