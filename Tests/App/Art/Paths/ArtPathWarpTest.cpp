/*
 * Checks how a path is shown through a surface. WarpThroughPatchMesh hands the contour to the
 * surface, which answers with a new path, and the result takes over the flags and the attribute
 * index of its source. The test surface doubles every contour, records whether a smooth result was
 * asked for, and lets a test choose its kind and its answer to shading. The results belong to the
 * caller.
 */
#include "App/Art/ArtSurface.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/View/Camera.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <string>

namespace {

// Shows every contour twice as large, marked as cut where the source was.
class DoublingSurface : public ArtSurface {
public:
    bool IsPatchMesh() const override { return isPatchMesh; }
    Scene3D* GetScene() const override { return nullptr; }
    Point2D GetMapOffset() const override { return {}; }
    Point2D GetMapScale() const override { return {1, 1}; }
    Art* ProjectMappedPath(const Camera&, bool smooth, int, const Path2D& contour) override
    {
        keptSmooth = smooth;
        ArtPath* const shown = new ArtPath;
        shown->SetPath(contour);
        shown->Scale({2, 2});
        return shown;
    }
    int ProjectMappedPathClipped(GfxPort&, const Camera&, bool, int, const Path2D&) override { return 0; }
    int ShadeMappedArt(Art&, ShadeContext&, PaintAttributeTable*) override { return shadingAnswer; }

    bool isPatchMesh = true;
    bool keptSmooth = false;
    // With 0 the warp goes on; with 1 it gives up its result.
    int shadingAnswer = 0;
};

TEST(ArtPathWarp, TakesTheLookOfItsSource)
{
    DoublingSurface surface;
    const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L 10 10 L 0 0 L z", kArtFilled | kArtNoRefit));
    path->attrIndex = 4;
    const std::unique_ptr<Art> warped(path->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
    EXPECT_EQ(ToText(static_cast<ArtPath&>(*warped).path), "0 0 m 20 0 L 20 20 L 0 0 L z");
    EXPECT_EQ(warped->flags, path->flags);
    EXPECT_EQ(warped->GetAttrIndex(), 4);
    EXPECT_EQ(warped->Bounds(), Rect2D(0, 0, 20, 20));
    EXPECT_FALSE(surface.keptSmooth);
}

TEST(ArtPathWarp, ShortPiecesBecomeSmoothOnPatchMeshes)
{
    std::string arc = "100 0 m";
    // Sixty chords of 0.025 radians on a radius of 100 are each about 2.5 long and end at 1.5
    // radians, just short of a quarter circle.
    for (int i = 1; i <= 60; i++)
        arc += " " + std::to_string(100 * std::cos(i * 0.025)) + " " + std::to_string(100 * std::sin(i * 0.025)) + " l";
    for (const bool isPatchMesh : {false, true}) {
        DoublingSurface surface;
        surface.isPatchMesh = isPatchMesh;
        const std::unique_ptr<ArtPath> path(NewPath(arc.c_str(), kArtStroked));
        const std::unique_ptr<Art> warped(path->WarpThroughPatchMesh(surface, Camera(), nullptr, nullptr));
        // On a patch mesh fewer than ten segments must do for the sixty short lines; elsewhere at
        // least ten have to remain.
        const int32_t segments = static_cast<ArtPath&>(*warped).path.segments.Count();
        EXPECT_EQ(segments < 10, isPatchMesh) << segments;
    }
}

TEST(ArtPathWarp, ArtThatCannotBeShadedIsGivenUp)
{
    DoublingSurface surface;
    surface.shadingAnswer = 1;
    const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L 10 10 L", kArtStroked));
    int unused = 0;
    ShadeContext& shading = reinterpret_cast<ShadeContext&>(unused); // only handed on
    const unsigned before = CountArtObjects();
    // The path that the surface had already made must be deleted as well, or the count below would
    // be one higher.
    EXPECT_EQ(path->WarpThroughPatchMesh(surface, Camera(), nullptr, &shading), nullptr);
    EXPECT_EQ(CountArtObjects(), before);
}

} // namespace
