/*
 * Keeps the coordinates and matrix elements of selected art as one flat row of floats. Save walks
 * the art twice, to count and then to copy; Restore and Exchange repeat the walk and match values
 * by position alone. Between the calls, the selection, the order of the art and the kind of each
 * segment must therefore stay the same.
 */
#include "App/Commands/Paths/SavedGeometry.h"

#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Text/ArtText.h"

#include <utility>

namespace {

template<class Visitor>
void ForEachValue(Path2D& contour, Visitor& visit)
{
    const auto visitPoint = [&visit](Point2D& point) {
        visit(point.x);
        visit(point.y);
    };
    for (Point2D* point : {&contour.start, &contour.startHandle, &contour.endHandle})
        visitPoint(*point);
    // A line has just its end, point 2, to visit. A path of one line and one curve gives 6 + 2 + 6
    // = 14 floats, the first six from the points above.
    for (Segment2D* segment : contour.segments)
        for (int i = segment->IsCurve() ? 0 : 2; i <= 2; i++)
            visitPoint(segment->GetPoint(i));
    contour.NotifyChanged(kBoundsChangedBack);
}

Matrix4* MatrixOf(Art& art)
{
    if (art.GetType() == kTypeArtText)
        return &static_cast<ArtText&>(art).textMatrix;
    return art.GetType() == kTypeRasterArt ? &static_cast<RasterArt&>(art).imageMatrix : nullptr;
}

template<class Visitor>
void ForEachValue(ArtComplex& container, Visitor&& visit)
{
    for (Art* art : container.children) {
        if (!art->IsSelected())
            continue;
        if (Matrix4* const matrix = MatrixOf(*art))
            for (float& element : matrix->m)
                visit(element);
        if (ArtComplex* const inner = AsInnerContainer(art))
            ForEachValue(*inner, visit);
        else
            ForEachValue(static_cast<ArtPath*>(art)->path, visit);
    }
}

} // namespace

int SavedGeometry::Save(Artwork& artwork)
{
    count = 0;
    ForEachValue(artwork, [this](float&) { count++; });
    // The extra element keeps the request above zero when nothing is selected, and values then
    // still tells that a save took place.
    values = AllocateArray<float>(count + 1);
    if (!values)
        return 1;
    float* next = values.get();
    ForEachValue(artwork, [&next](float& value) { *next++ = value; });
    return 0;
}

void SavedGeometry::Restore(Artwork& artwork) const
{
    std::size_t next = 0;
    // The bound keeps a longer walk from reading past the saved values.
    ForEachValue(artwork, [&](float& value) {
        if (next < count)
            value = values[next++];
    });
}

void SavedGeometry::Exchange(Artwork& artwork)
{
    std::size_t next = 0;
    ForEachValue(artwork, [&](float& value) {
        if (next < count)
            std::swap(value, values[next++]);
    });
}
