#include "Tests/App/Render/DepthBuffer.h"
#include "Tests/App/Render/Gallery.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <gtest/gtest.h>

namespace {

constexpr float kPrintScale = 600.0f / 72;
// Of more than a million. Two curved surfaces that meet have their common edge fitted twice, each time to a tenth of a
// unit, which is nearly a pixel here.
constexpr int kGapsOfFitting = 300;

// The pixels at 600 dpi in which paper shows although the witness sees a surface all around them.
int CountGaps(Studio& studio, const char* name, float reach)
{
    EXPECT_TRUE(studio.Render());
    studio.Save(name, reach, 400 / reach);

    PngImage picture = studio.Picture(reach, kPrintScale);
    PngImage witness = DrawByDepthBuffer(studio, reach, kPrintScale);
    for (PngImage* image : {&picture, &witness})
        for (uint32_t& pixel : image->pixels)
            pixel = pixel == kPaper ? kPaper : 0;
    const int gaps = MarkDisagreement(witness, picture, 4);
    if (gaps && !PictureFile(name).empty())
        WritePng(PictureFile(name + std::string("Gaps")), witness);
    return gaps;
}

} // namespace

TEST(RenderedPictures, ABevelledWord)
{
    Studio studio(57, 25, 20);
    AddBevelledWord(studio, "COLA");
    EXPECT_LE(CountGaps(studio, "BevelledWord", 190), kGapsOfFitting);
}

TEST(RenderedPictures, ALabelledBottle)
{
    Studio studio(35, 20, 20);
    AddLabelledBottle(studio, 36);
    EXPECT_LE(CountGaps(studio, "LabelledBottle", 130), kGapsOfFitting);
}

TEST(RenderedPictures, ATorusThroughABox)
{
    Studio studio(57, 30, 25);
    AddTorusThroughBox(studio);
    EXPECT_LE(CountGaps(studio, "TorusThroughBox", 140), kGapsOfFitting);
}

TEST(RenderedPictures, ASceneCutByTheNearPlane)
{
    Studio studio(57, 30, 25);
    AddTorusThroughBox(studio);
    studio.camera.SetNear(static_cast<float>(studio.camera.GetEye().Length()) - 45);
    EXPECT_LE(CountGaps(studio, "CutByNear", 140), kGapsOfFitting);
}
