// Where the method is known to fall short of the truth, each in the smallest scene that shows it. It may not get worse.

#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

constexpr float kReach = 70;
constexpr float kScale = 4; // and what lies within a quarter of a unit of an outline is right

int32_t Ink(Studio& studio, int number)
{
    return studio.Paint(ColorValue::Process(number == 0, number == 1, 0, 0));
}

void NearPlaneGrazesSphere(Studio& studio)
{
    studio.Add(NewSphere({}, 60), Ink(studio, 0));
    studio.Add(NewBox({}, {60, 60, 20}), Ink(studio, 1));
    studio.camera.SetNearDistance(static_cast<float>(studio.camera.GetEye().Length()) - 59);
}

void SphereBarelyShows(Studio& studio)
{
    studio.Add(NewSphere({}, 60), Ink(studio, 0), Placement({6, 6, 0}, {0, 0, 59.85f}));
    studio.Add(NewBox({0, 0, 65}, {130, 130, 130}), Ink(studio, 1));
}

void LargeSphereThroughBox(Studio& studio)
{
    studio.Add(NewSphere({0, 0, 80}, 100), Ink(studio, 0), Placement({0, 0, 30}));
    studio.Add(NewBox({0, 0, 110}, {220, 220, 220}), Ink(studio, 1));
}

void SpheresAlmostCoincide(Studio& studio)
{
    studio.Add(NewSphere({}, 60), Ink(studio, 0));
    studio.Add(NewSphere({}, 60), Ink(studio, 1), Placement({20, 30, 0}, {0.2f, 0, 0}));
}

void NotchedPolygonIsPierced(Studio& studio)
{
    studio.AddPolygon({{-60, -40, 0}, {-60, 40, 0}, {-30, 40, 0}, {0, -20, 0}, {30, 40, 0}, {60, 40, 0}, {60, -40, 0}},
                      Ink(studio, 0));
    studio.AddPolygon({{-65, 10, -40}, {-65, 10, 40}, {65, 10, 40}, {65, 10, -40}}, Ink(studio, 1));
}

} // namespace

TEST(LimitsOfTheMethod, StayAsSmallAsTheyAre)
{
    const struct {
        const char* name;
        void (*build)(Studio&);
        int mostWrong; // of 313,600 pixels
    } cases[] = {
        {"NearPlaneGrazesSphere", NearPlaneGrazesSphere, 60},         // a small cut is made of few facets
        {"SphereBarelyShows", SphereBarelyShows, 600},                // one that lies within a facet is lost
        {"LargeSphereThroughBox", LargeSphereThroughBox, 130},        // a cut is fitted to a hundredth of a patch
        {"SpheresAlmostCoincide", SpheresAlmostCoincide, 100'000},    // one of them is taken whole
        {"NotchedPolygonIsPierced", NotchedPolygonIsPierced, 22'000}, // it is cut between its first two crossings only
    };
    for (const auto& c : cases) {
        Studio studio(57, 10, 20);
        c.build(studio);
        ASSERT_TRUE(studio.Render());
        PngImage picture = studio.Picture(kReach, kScale), witness = DrawByDepthBuffer(studio, kReach, kScale);
        EXPECT_LE(MarkDisagreement(witness, picture, 1), c.mostWrong) << c.name;
        if (!PictureFile(c.name).empty()) {
            WritePng(PictureFile(c.name), picture);
            WritePng(PictureFile(c.name + std::string("Witness")), witness);
        }
    }
}
