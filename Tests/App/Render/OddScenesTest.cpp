/*
 * Renders awkward scenes and asks for little more than that they finish, with finite bounds and
 * without a flood of tiny pieces. OddScene makes all its choices in the constructor from one seed,
 * so the seed printed with a failure is enough to build that scene again. The other tests stack
 * nearly equal solids and set surface flags at will.
 */
#include "App/Art/Art.h"
#include "Tests/App/Render/Studio.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/Setting.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

namespace {

// Solids that coincide, or are flat, mirrored, tiny or huge, under any lens and any preferences.
class OddScene : public Studio {
public:
    // Each choice takes one number from the generator, so a choice added or moved here changes
    // what every seed stands for.
    explicit OddScene(unsigned seed) : random(seed)
    {
        preferences.blendSteps = 3;
        preferences.keepBackFaces = OneOf({false, true});
        preferences.prefKeepCurvesRaw = OneOf({false, false, true});
        camera.SetLens(OneOf({0.0f, 5.0f, 57.0f, 160.0f}));
        camera.SetViewAngles({OneOf({0.0f, 45.0f, 90.0f, 17.0f}), OneOf({0.0f, 90.0f, 23.0f})});
        camera.ApplyViewAngles();

        const auto angle = [this] { return OneOf({0.0f, 0.0f, 90.0f, 0.01f, 33.0f}); };
        // Repeated values make a choice more likely: a scale of 1 comes up five times in nine. The
        // rest mirror, flatten, shrink or enlarge, and since each axis draws its own, a solid can
        // be flat one way and huge another.
        const auto scale = [this] { return OneOf({1.0f, 1.0f, 1.0f, 1.0f, 1.0f, -1.0f, 0.0f, 0.001f, 30.0f}); };
        for (int i = 0; i < 3; i++) {
            Matrix4 shape;
            shape.Scale(scale(), scale(), scale());
            const int32_t paint = Paint(ColorValue::Gray(0.5f), OneOf({kShadePhong, kShadeFlat}),
                                        OneOf({ColorValue(), ColorValue::Gray(0)}));
            // The solids move along x only, and often by little or nothing, so that many of them
            // share faces or pass through each other.
            Add(NewShape(), paint, shape * Placement({angle(), angle(), 0}, {OneOf({0.0f, 0.001f, 50.0f}), 0, 0}));
        }
    }

private:
    template<class Value>
    Value OneOf(std::initializer_list<Value> values)
    {
        // The list must not be empty, or the remainder would divide by zero.
        return values.begin()[random() % values.size()];
    }

    GObject* NewShape()
    {
        // Chooses among functions, not objects, so only the solid that was picked is ever made.
        // The type is spelled out because the lambdas all have different types.
        return OneOf<GObject* (*)()>({[] { return NewBox(); }, [] { return NewSphere({}, 50); },
                                      [] { return NewCone({}, 50, 100); }, [] { return NewCylinder({}, 50, 100); },
                                      [] { return NewTorus({}, 50, 25); }, [] { return NewExtrudedLetter('O'); }})();
    }

    std::mt19937 random;
};

// One sum tests all four: an infinite or undefined coordinate carries through, and two opposite
// infinities add up to an undefined value.
bool IsFinite(const Rect2D& rect)
{
    return std::isfinite(rect.x0 + rect.y0 + rect.x1 + rect.y1);
}

} // namespace

// ODD_SCENES asks for more of them.
TEST(OddScenes, BecomeArtWithFiniteCoordinates)
{
    for (unsigned seed = 0; seed < Setting("ODD_SCENES", 20); seed++) {
        OddScene scene(seed);
        ASSERT_TRUE(scene.Render()) << seed;
        for (Art* art : *scene.art)
            EXPECT_TRUE(IsFinite(art->Bounds())) << seed;
    }
}

TEST(OddScenes, SolidsThatLieOnEachOtherAreNotCutToShreds)
{
    // The plus turns each lambda into a plain function pointer, which gives the list a single
    // type.
    for (const auto make : {+[] { return NewSphere({}, 50); }, +[] { return NewCylinder({}, 50, 100); },
                            +[] { return NewCone({}, 50, 100); }, +[] { return NewTorus({}, 50, 25); }}) {
        for (const Matrix4& step :
             {Matrix4(), Placement({}, {0.0001f, 0, 0}), Placement({}, {0.01f, 0.01f, 0}), Placement({0, 7, 0})}) {
            Studio studio(57, 25, 20);
            const int32_t paint = studio.Paint(ColorValue::Gray(0.5f));
            Matrix4 place;
            // The step adds up from copy to copy: with a turn of 7 degrees they stand at 0, 7, 14
            // and 21. With the first step all four coincide.
            for (int copy = 0; copy < 4; copy++, place *= step)
                studio.Add(make(), paint, place);
            ASSERT_TRUE(studio.Render());
            // Surfaces this close can cross almost anywhere, and the limit catches cuts that
            // multiply because of it.
            EXPECT_LT(studio.art->CountLeavesAll(0), 400);
            EXPECT_EQ(studio.ColorAt(30, -20), ShownColor(ColorValue::Gray(0.5f)));
        }
    }
}

// Documents say what they like.
TEST(OddScenes, AnySurfaceMayBearAnyFlag)
{
    for (const auto make : {+[] { return NewBox(); }, +[] { return NewCone({}, 50, 100); },
                            +[] { return NewExtrudedLetter('O'); }, +[] { return NewSphere({}, 50); }}) {
        // The second value sets every bit, including combinations that contradict each other. Only
        // the completion of the render is checked, not the picture.
        for (const uint32_t flags : {kSurfaceCap | kSurfaceSingleSided, ~0u}) {
            Studio studio(57, 25, 20);
            GObject& solid = studio.Add(make(), studio.Paint(ColorValue::Gray(0.5f)));
            for (Surface3D* surface : solid.surfaces)
                surface->flags |= flags;
            EXPECT_TRUE(studio.Render());
        }
    }
}
