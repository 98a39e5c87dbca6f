/*
 * Decides which of a surface's two art lists a document gets, and makes both again from the one
 * that comes back. StoredArtOf outlines the drawn art under the object's matrix and compares its
 * path bounds with those of the shown art. Where they differ, it looks for an earlier matrix that
 * explains the difference, or else takes the shown art. ShowStoredArt maps the list that was read
 * to parameters, outlines a copy and keeps the matrix used in surface.drawnAt, where a later
 * search begins.
 */
#include "App/IO/Native/MappedArt.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/IO/Native/NativeFormat.h"
#include "App/IO/Native/StoredArt.h"
#include "App/Scene/Mesh/PatMesh.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr float kUnnoticed = 0.25f; // points
constexpr float kSamePlace = 0.02f;

std::unique_ptr<ArtList> MeasuredCopy(const ArtList& art, const Surface3D& surface, const Matrix4& matrix)
{
    std::unique_ptr<ArtList> copy(art.Clone());
    surface.MapParamsToArt(*copy, surface.GetMapMode(), &matrix); // changes nothing on a flat one
    return copy;
}

bool HasStrokes(const ArtList& art)
{
    return art.TestFlagsAll(kArtStroked) != kFlagsNowhere;
}

// Four numbers for a path, in list order, so that two lists can be compared place by place.
std::vector<float> SidesOfPaths(const ArtList& art)
{
    std::vector<float> sides;
    const auto add = [&sides](Art& path) {
        const Rect2D bounds = path.ExactBounds();
        sides.insert(sides.end(), {bounds.x0, bounds.y0, bounds.x1, bounds.y1});
        return 0;
    };
    for (Art* item : art)
        item->ForEachOfType(add, kTypeArtPath);
    return sides;
}

// Outlines and tiles grow with the object, the widths of strokes and patterns do not. So it shows what its drawing gave
// under the matrix that it had then.
class FormerMatrix {
public:
    FormerMatrix(const Surface3D& surface, PaintAttributeTable& attributes) : surface(surface), attributes(attributes)
    {
    }

    // Lists of different length are unequal. With a tolerance of 0.25, sides at 10 and 10.2 pass,
    // and sides at 10 and 10.3 do not.
    bool Is(const Matrix4& matrix, float tolerance) const
    {
        return std::ranges::equal(OutlinedSides(matrix), ShownSides(matrix),
                                  [tolerance](float a, float b) { return std::fabs(a - b) < tolerance; });
    }

    // Most objects still have the measures of then, or were scaled evenly since.
    std::optional<Matrix4> Find(const Matrix4& present) const
    {
        for (const Matrix4& matrix : {surface.drawnAt ? *surface.drawnAt : Matrix4(), present}) {
            if (Is(matrix, kSamePlace))
                return matrix;
            // The growth is only an estimate, so the smaller matrix counts only if outlining under
            // it gives the shown art again.
            if (const Matrix4 smaller = Scaled(matrix, 1 / GrowthSince(matrix)); Is(smaller, kSamePlace))
                return smaller;
        }
        return std::nullopt;
    }

private:
    std::vector<float> OutlinedSides(const Matrix4& matrix) const
    {
        return SidesOfPaths(*PrepareArt(*MeasuredCopy(*surface.GetEffectiveArt(0), surface, matrix), attributes).art);
    }
    std::vector<float> ShownSides(const Matrix4& matrix) const
    {
        return SidesOfPaths(*MeasuredCopy(*surface.GetArtB(0), surface, matrix));
    }

    static Matrix4 Scaled(Matrix4 matrix, double factor)
    {
        matrix.Scale(factor, factor, factor);
        return matrix;
    }

    static double SizeOf(const std::vector<float>& sides)
    {
        double size = 0;
        for (std::size_t i = 0; i + 3 < sides.size(); i += 4)
            size += sides[i + 2] - sides[i] + sides[i + 3] - sides[i + 1];
        return size;
    }

    // The wider the strokes were for the object, the larger are their outlines.
    double GrowthSince(const Matrix4& matrix) const
    {
        // Outlining at half size and doubling the result gives strokes twice as wide on an object
        // of the same size. If the outlines measure 110, would measure 120 with doubled strokes
        // and are shown at 115, the growth is 1 + 5 / 10 = 1.5.
        const double asDrawn = SizeOf(OutlinedSides(matrix)), shown = SizeOf(ShownSides(matrix));
        const double twiceAsWide = 2 * SizeOf(OutlinedSides(Scaled(matrix, 0.5)));
        const double growth = 1 + (shown - asDrawn) / (twiceAsWide - asDrawn);
        // Where strokes add nothing to the bounds the divisor is 0; a growth of 1 then leaves the
        // matrix as it is.
        return growth > 0 && std::isfinite(growth) ? growth : 1;
    }

    const Surface3D& surface;
    PaintAttributeTable& attributes;
};

} // namespace

// The surface must have both lists, which are used unchecked.
StoredMappedArt StoredArtOf(const Surface3D& surface, const Matrix4& matrix, int32_t version,
                            PaintAttributeTable& attributes)
{
    const ArtList &shown = *surface.GetArtB(0), &drawn = *surface.GetEffectiveArt(0);
    const bool isMeasured = version >= kSinceMeasuredMeshArt || !surface.IsPatchMesh();
    const bool hasAreas = std::ranges::any_of(drawn, [&](Art* art) { return IsStoredAsAreas(*art, attributes); });
    const FormerMatrix former(surface, attributes);
    StoredMappedArt stored;
    bool takesShown = hasAreas && !isMeasured; // which can't be laid out in parameters
    if (!takesShown && (hasAreas || HasStrokes(drawn)) && !former.Is(matrix, kUnnoticed)) {
        // Only measured art of a patch mesh without areas can carry a former matrix. Otherwise, or
        // when Find has no answer, the shown list is stored.
        if (isMeasured && !hasAreas && surface.IsPatchMesh())
            stored.drawnAt = former.Find(matrix);
        takesShown = !stored.drawnAt;
    }
    const ArtList& art = takesShown ? shown : drawn;
    stored.art = isMeasured ? MeasuredCopy(art, surface, matrix) : std::unique_ptr<ArtList>(art.Clone());
    return stored;
}

bool HasPacedArt(const Surface3D& surface, const Matrix4& matrix)
{
    return surface.GetArtB(0) && surface.IsPatchMesh() && static_cast<const PatMesh&>(surface).HasPaces(matrix);
}

void ShowStoredArt(Surface3D& surface, const Matrix4& matrix, const std::optional<Matrix4>& drawnAt, MeshArtUnits units,
                   PaintAttributeTable& attributes)
{
    ArtList* const drawn = surface.GetArtB(0);
    const bool isMeasured = units != MeshArtUnits::kParameters && surface.IsPatchMesh();
    if (!drawn || !(surface.IsPatchMesh() || HasStrokes(*drawn)))
        return;
    const bool isMeasuredEvenly = isMeasured && units == MeshArtUnits::kEven && HasPacedArt(surface, matrix);
    surface.SetArtC(drawn, 0);
    // Copied before the mapping below changes the drawn list in place. Art measured as drawn,
    // under the present matrix, is then shown without a detour through the parameters.
    std::unique_ptr<ArtList> asMeasured(isMeasured ? drawn->Clone() : nullptr);
    if (isMeasuredEvenly)
        static_cast<PatMesh&>(surface).MapEvenArtToParams(*drawn, matrix);
    else if (isMeasured)
        surface.MapArtToParams(*drawn, surface.GetMapMode(), &matrix);
    if (!isMeasured || isMeasuredEvenly || drawnAt)
        asMeasured = MeasuredCopy(*drawn, surface, drawnAt.value_or(matrix));
    // Set before the last call, which has to map the outlined art back under the matrix that
    // measured it.
    surface.drawnAt = std::make_shared<const Matrix4>(drawnAt.value_or(matrix));
    ArtList* const shown = asMeasured.release();
    surface.SetArtB(shown, 0);
    shown->Release();
    OutlineStrokes(*shown, attributes, OutlinedItem::kGoesWhenMarked);
    surface.MapShownArtToParams(*shown, surface.GetMapMode(), surface.drawnAt.get());
}
