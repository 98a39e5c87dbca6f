/*
 * Hands contours from one list to another, reserving room before the first append, and clears
 * kPathJoiner across a list.
 */
#include "App/Geometry/Contour/PtrListOfPath2D.h"

int PtrListOfPath2D::TakeAll(PtrListOfPath2D& other)
{
    if (Reserve(other.Count()))
        return 1;
    for (Path2D* contour : other)
        Append(contour);
    other.Clear();
    return 0;
}

void PtrListOfPath2D::ClearFlag40000()
{
    for (Path2D* contour : *this)
        contour->flags &= ~kPathJoiner;
}
