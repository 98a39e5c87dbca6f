#include "App/PlanarMap/FaceRecordList.h"

#include <memory>

namespace {

// A copy of the contour that runs against the face's outline; null without memory.
Path2D* CloneAsHole(const Path2D& contour, const Path2D& outline)
{
    return contour.IsClockwise() == outline.IsClockwise() ? contour.Reversed() : contour.Clone();
}

int AddNestedHole(FaceRecord& face, const Path2D& contour)
{
    Path2D* const hole = CloneAsHole(contour, *face.outline);
    if (!hole)
        return 1;
    if (!face.AddHole(hole)) {
        delete hole;
        return 1;
    }
    return 0;
}

} // namespace

FaceRecordList* FaceRecordList::Clone() const
{
    std::unique_ptr<FaceRecordList> copy(new FaceRecordList);
    if (!copy || copy->Reserve(Count()))
        return nullptr;
    for (const FaceRecord* face : *this) {
        FaceRecord* const faceCopy = face->CloneContours();
        if (!faceCopy)
            return nullptr;
        copy->Append(faceCopy);
    }
    return copy.release();
}

int FaceRecordList::AddNestedHoles(const Point2D* points, const float* areas)
{
    for (int32_t i = 0; i < Count(); ++i) {
        FaceRecord& face = *(*this)[i];
        for (int32_t j = 0; j < Count(); ++j) {
            // The point of a thin neighbour may count as lying on the border.
            const bool nested = areas[i] > areas[j] && face.outline->Contains(points[j]) == kPointInside;
            if (nested && AddNestedHole(face, *(*this)[j]->outline))
                return 1;
        }
    }
    return 0;
}
