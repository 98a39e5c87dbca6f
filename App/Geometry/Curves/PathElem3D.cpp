#include "App/Geometry/Curves/PathElem3D.h"

void PathElem3D::Select(int mode, int toggle)
{
    const bool selected = toggle ? !IsSelected() : mode != 0;
    flags = selected ? flags | kSegSelected : flags & ~kSegSelected;
}
