/*
 * Tests the copy of a selection from the scene to the picture and artwork made of it.
 * CopySelection gives a scene of its own, which is then drawn as lit art in a vector view or as
 * pixels in a raster view. The document itself must come through unharmed, also when drawing is
 * cancelled.
 */
#include "App/Document/Export/SelectionCopy.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "Tests/App/Document/PaintedPage.h"

namespace {

class SelectionCopy : public DocumentFixture {
public:
    std::unique_ptr<Scene3D> CopyOneOfTwo()
    {
        preferences.exportSetting = 144;
        AddBox({-100, 0, 0});
        AddBox({100, 0, 0}, {50, 100, 100});
        Choose(kMenuZoomIn);
        // The second box is 50 points wide around 100, so the click selects it alone.
        Click(OnScreen({100, -50, 0}));
        return CopySelection(Doc());
    }
};

TEST_F(SelectionCopy, AVectorViewGivesLitArtAndItsPicture)
{
    const std::unique_ptr<Scene3D> copy = CopyOneOfTwo();
    ASSERT_EQ(copy->children.Count(), 1);
    ChooseViewType(kViewNameVector);
    const WindowArt art = RenderCopy(Doc(), *copy);
    Wait(); // until what lay under the progress dialog is drawn
    EXPECT_TRUE(Doc().scene->lights && Doc().artwork);

    const std::unique_ptr<RasterArt> picture = RasterizeCopiedArt(art);
    const RasterData& raster = *picture->raster;
    // At 144 pixels to the inch the 50 points alone make 100 pixels.
    EXPECT_NEAR(raster.Width(), 104, 1);
    // A pixel has four bytes, with red in the second. Dividing by 8 and multiplying by 4 gives the
    // start of the middle pixel: 416 bytes to a row lead to 208, which is pixel 52.
    const uint8_t red = raster.pixels[raster.Height() / 2 * raster.rowBytes + raster.rowBytes / 8 * 4 + 1];
    EXPECT_NEAR(red, screen->PixelAt(OnScreen({100, 20, 0})) >> 16 & 0xFF, 2);

    const GlobalHandle block = WriteCopiedArt(Doc(), art);
    EXPECT_TRUE(std::string_view(static_cast<char*>(GlobalLock(block)), GlobalSize(block)).starts_with("%!PS-Zentu"));
    GlobalUnlock(block);
    GlobalFree(block);
}

TEST_F(SelectionCopy, RenderingItCanBeCancelled)
{
    const std::unique_ptr<Scene3D> copy = CopyOneOfTwo();
    constexpr int kCancelButton = 3;
    PixelPoint cancel;
    {
        // This dialog is opened just to learn where its cancel button lies, and is gone at the end
        // of the block.
        const ProgressScope progress(kProgressMessageRendering, kFirstProgressTotal);
        cancel = MiddleOf(GetDlgItem(ProgressDialog::Current()->handle, kCancelButton));
    }
    Wait();
    // The click is arranged beforehand, since RenderCopy does not return until it is done or
    // cancelled.
    screen->After(0).Click(cancel);
    EXPECT_FALSE(RenderCopy(Doc(), *copy));
    EXPECT_TRUE(Doc().scene->lights);
}

TEST_F(SelectionCopy, ARasterViewsPictureHasTheResolutionOfTheSettingsAtAnyZoom)
{
    TwoColorView::Open(*this);
    const std::unique_ptr<Scene3D> copy = CopyOneOfTwo();
    EXPECT_NEAR(PictureOfCopy(Doc(), *copy)->raster->Width(), 100, 1);
}

TEST_F(SelectionCopy, WhatIsSeenLessThanAPointHighHasAPictureToo)
{
    TwoColorView::Open(*this);
    AddBox({0, 0, 0}, {100, 0.3f, 100});
    Choose(kMenuSelectAll);
    const std::unique_ptr<RasterArt> picture = PictureOfCopy(Doc(), *CopySelection(Doc()));
    ASSERT_TRUE(picture);
    EXPECT_NEAR(picture->raster->Width(), 100, 1);
    // A height of 0.3 points is less than one pixel, yet must not be rounded to none.
    EXPECT_EQ(picture->raster->Height(), 1);
}

} // namespace
