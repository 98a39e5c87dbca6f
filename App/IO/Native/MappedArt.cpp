#include "App/IO/Native/MappedArt.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/IO/Native/NativeFormat.h"
#include "App/IO/Native/StoredArt.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

constexpr float kUnnoticed = 0.25f; // points

// These two change nothing on a flat surface.
std::unique_ptr<ArtList> MeasuredCopy(const ArtList& art, const Surface3D& surface, const Matrix4& matrix)
{
    std::unique_ptr<ArtList> copy(art.Clone());
    for (Art* item : *copy)
        surface.MapParamsToArt(*item, surface.GetMapMode(), &matrix);
    return copy;
}

void BringToParams(ArtList& art, const Surface3D& surface, const Matrix4& matrix)
{
    for (Art* item : art)
        surface.MapArtToParams(*item, surface.GetMapMode(), &matrix);
    art.DropBounds();
}

bool HasStrokes(const ArtList& art)
{
    return art.TestFlagsAll(kArtStroked) != kFlagsNowhere;
}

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

// Not so once the object has been scaled: outlines and tiles grow with it, the widths of strokes and patterns do not.
bool GivesWhatIsShown(const ArtList& measured, const Surface3D& surface, const Matrix4& matrix,
                      PaintAttributeTable& attributes)
{
    return std::ranges::equal(SidesOfPaths(*PrepareArt(measured, attributes).art),
                              SidesOfPaths(*MeasuredCopy(*surface.GetArtB(0), surface, matrix)),
                              [](float a, float b) { return std::fabs(a - b) < kUnnoticed; });
}

} // namespace

std::unique_ptr<ArtList> StoredArtOf(const Surface3D& surface, const Matrix4& matrix, int32_t version,
                                     PaintAttributeTable& attributes)
{
    const ArtList &shown = *surface.GetArtB(0), &drawn = *surface.GetEffectiveArt(0);
    const bool isMeasured = version >= kSinceMeasuredMeshArt || !surface.IsPatchMesh();
    const bool hasAreas = std::ranges::any_of(drawn, [&](Art* art) { return IsStoredAsAreas(*art, attributes); });
    const bool takesShown = (hasAreas && !isMeasured) || // which can't be laid out in parameters
                            ((hasAreas || HasStrokes(drawn)) &&
                             !GivesWhatIsShown(*MeasuredCopy(drawn, surface, matrix), surface, matrix, attributes));
    const ArtList& stored = takesShown ? shown : drawn;
    return isMeasured ? MeasuredCopy(stored, surface, matrix) : std::unique_ptr<ArtList>(stored.Clone());
}

void ShowStoredArt(Surface3D& surface, const Matrix4& matrix, int32_t version, PaintAttributeTable& attributes)
{
    ArtList* const drawn = surface.GetArtB(0);
    const bool isMeasured = version >= kSinceMeasuredMeshArt && surface.IsPatchMesh();
    if (!drawn || !(isMeasured || HasStrokes(*drawn)))
        return;
    surface.SetArtC(drawn, 0);
    ArtList* const shown = isMeasured ? drawn->Clone() : MeasuredCopy(*drawn, surface, matrix).release();
    surface.SetArtB(shown, 0);
    shown->Release();
    OutlineStrokes(*shown, attributes, OutlinedItem::kGoesWhenMarked);
    BringToParams(*shown, surface, matrix);
    if (isMeasured)
        BringToParams(*drawn, surface, matrix);
}
