#include "App/Art/Lists/ArtList.h"
#include "App/Render/Mesh/MeshShading.h"
#include "App/Render/RenderFlags.h"
#include "App/Render/RenderPreferences.h"
#include "App/Scene/Mesh/PatMesh.h"

// The kinds of ArtList::CountLeavesAll.
constexpr int kAllLeaves = 0;
constexpr int kPictureLeaves = 1;

// An estimate: each pass over the mesh shades it in bands, and art is mapped once for each side that shows or,
// in batches, once for each band.
int32_t PatMesh::CountMappedArt(const Camera&, uint32_t renderFlags, const ShadeContext& shading)
{
    const int32_t leaves = artB[0] ? artB[0]->CountLeavesAll(kAllLeaves) : 0;
    if (!(renderFlags & kRenderShade))
        return progressUnits = leaves + 1;

    const int32_t pictures = artB[0] ? artB[0]->CountLeavesAll(kPictureLeaves) : 0;
    const int32_t paths = leaves - pictures;
    const int32_t steps = CountShadingSteps(shading, attrIndex);
    const int32_t sides = (renderFlags & kRenderCullBack) && (flags & kSurfaceSingleSided) ? 1 : 2;
    const int32_t passes = sides + 1;

    progressUnits = passes * (steps + 2) + paths * (GetRenderPreferences().prefKeepCurvesRaw ? steps : sides);
    if (pictures > 0)
        progressUnits += passes * (pictures + 2 * steps + 4);
    return progressUnits;
}
