/*
 * Picks the factor from artwork units to the engine's integers and stores it with its inverse in
 * shared state that feeders and collector read. An InputExtent gathers the bounds and the farthest
 * coordinate of the inputs, then ChooseScale weighs them: a small area asks for a fine grid, a far
 * coordinate limits it.
 */
#include "App/PlanarMap/PlanarMapScale.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int32_t kFinestScale = 65536;
constexpr double kAreaAtScale1 = 429496729.6; // 2^32 / 10
constexpr double kLargestCoordinate = 536870909;
constexpr double kFarthestExact = 1 << 26; // farther out, crossings would multiply that nobody can tell apart

// How much room the inputs of a run need.
class InputExtent {
public:
    // Holes lie inside the outlines, but their control points need not.
    void Add(const FaceRecord& face)
    {
        Add(*face.outline);
        for (const Path2D* hole : face.holes)
            Reach(*hole);
    }
    void Add(const Path2D& contour)
    {
        Add(contour.GetExactBounds());
        Reach(contour);
    }
    void Add(const Rect2D& rect)
    {
        // The first rectangle replaces the default one, which would otherwise be part of the
        // union.
        if (isEmpty)
            bounds = rect;
        bounds.Union(rect);
        isEmpty = false;
    }
    template<class Item>
    void Add(const PtrList<Item>& items)
    {
        for (const Item* item : items)
            Add(*item);
    }

    void Reach(const Path2D& contour)
    {
        const Rect2D& box = contour.GetBounds(); // control points included
        farthest = std::max({farthest, std::fabs(box.x0), std::fabs(box.y0), std::fabs(box.x1), std::fabs(box.y1)});
    }

    void ChooseScale() const
    {
        // For inputs 1000 by 1000 with the farthest coordinate at 1000, the area gives 429.5, cut
        // to 429, well below the limit of about 536870. Beyond 2^26 the scale may fall under 1: a
        // coordinate of 2^27 gives 0.5.
        const double largest = kLargestCoordinate / farthest;
        // What has no end gives 0, and the engine refuses it.
        PlanarMapScale = farthest > kFarthestExact && largest > 0
                             ? kFarthestExact / farthest
                             : std::max(std::floor(std::min(ScaleForArea(), largest)), 1.0);
        PlanarMapInverseScale = static_cast<float>(1.0 / PlanarMapScale);
    }

private:
    double ScaleForArea() const
    {
        const double width = static_cast<double>(bounds.x1) - bounds.x0;
        const double height = static_cast<double>(bounds.y1) - bounds.y0;
        // A flat extent has area 0; the division then gives infinity, which is not below the
        // finest scale, so 65536 is used.
        const double scale = kAreaAtScale1 / (width * height);
        return scale < kFinestScale ? static_cast<float>(scale) : kFinestScale;
    }

    Rect2D bounds;
    bool isEmpty = true;
    float farthest = 0; // the largest coordinate, whatever its sign
};

template<class... Inputs>
void ChooseScaleFor(const Inputs&... inputs)
{
    // One extent takes all inputs, so that they share a grid.
    InputExtent extent;
    (extent.Add(inputs), ...);
    extent.ChooseScale();
}

} // namespace

void ChooseScaleForPaths(const PtrList<Path2D>& paths)
{
    ChooseScaleFor(paths);
}

void ChooseScaleForTwoFaces(const FaceRecord& a, const FaceRecord& b)
{
    ChooseScaleFor(a, b);
}

void ChooseScaleForFaceAndPaths(const FaceRecord& face, const PtrList<Path2D>& paths)
{
    ChooseScaleFor(face, paths);
}

void ChooseScaleForFaceAndFaces(const FaceRecord& face, const PtrList<FaceRecord>& faces)
{
    ChooseScaleFor(face, faces);
}

void ChooseScaleForTwoFaceLists(const PtrList<FaceRecord>& a, const PtrList<FaceRecord>& b)
{
    ChooseScaleFor(a, b);
}

void ChooseScaleForFacesAndArt(const PtrList<FaceRecord>& faces, const PlanarMapArt& art)
{
    InputExtent extent;
    extent.Add(faces);
    // Without faces the art's bounds stay out of the area, but its outlines below still limit the
    // scale. Art without outlines counts by its bounds alone.
    if (!faces.IsEmpty())
        extent.Add(art.ExactBounds());
    for (int32_t i = 0; art.HasOutlines() && i < art.CountOutlines(); ++i)
        extent.Reach(art.GetOutline(i));
    extent.ChooseScale();
}
