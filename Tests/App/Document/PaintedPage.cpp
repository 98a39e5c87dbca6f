/*
 * Has Ghostscript paint a PostScript file into one PPM picture per page, keeps the first in memory
 * and gives out its pixels as 0xRRGGBB numbers. Beside it stands a view type with a renderer of
 * its own: Open registers that and selects it in a new document, and the renderer notes the size
 * of the picture it had to fill.
 */
#include "Tests/App/Document/PaintedPage.h"

#include "App/Art/Picture/PixelMap.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"

PaintedPage::PaintedPage(const TemporaryFolder& folder, const std::string& name, int32_t width, int32_t height)
    : width(width)
{
    const std::string command = "cd " + folder.Real("") + " && gs -q -dBATCH -dNOPAUSE -dNOEPS -dFIXEDMEDIA -r72 -g" +
                                std::to_string(width) + 'x' + std::to_string(height) +
                                " -dUseFastColor -sDEVICE=ppmraw -sOutputFile=page%d.ppm " + name;
    EXPECT_EQ(std::system(command.c_str()), 0);
    const std::size_t size = std::size_t{3} * width * height;
    // The pixels are taken from the end of the file, which drops the header whatever its length:
    // 612 x 792 pixels are the last 1454112 bytes. The zeros in front keep the length right when
    // the file is too short.
    pixels = std::string(size, 0) + folder.Read("page1.ppm");
    pixels.erase(0, pixels.size() - size);
    // Pages are removed as they are counted, so that a later job in the same folder does not count
    // them again.
    while (std::remove(folder.Real("page" + std::to_string(pages + 1) + ".ppm").c_str()) == 0)
        ++pages;
}

uint32_t PaintedPage::At(int32_t x, int32_t y) const
{
    const auto* const pixel = reinterpret_cast<const uint8_t*>(&pixels.at(3 * (y * width + x)));
    return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
}

static int32_t RenderTwoColors(ZVView*, const ZVRect*, ZVPixelWorld* world, int32_t, float, float)
{
    PixelMap& map = *reinterpret_cast<PixelMap*>(world);
    const IntPoint size = TwoColorView::lastSize = map.GetSize();
    for (int32_t y = 0; y < size.y; ++y)
        std::fill_n(reinterpret_cast<uint32_t*>(map.GetBits() + y * map.GetRowBytes()), size.x,
                    y < size.y / 2 ? TwoColorView::kAbove : TwoColorView::kBelow);
    return TwoColorView::answer;
}

void TwoColorView::Open(DocumentFixture& program)
{
    ViewTypeList& types = program.app->viewTypeRegistry->viewTypes;
    ViewTypeRecord record = *types.At(1); // the wireframe
    std::strcpy(record.name, "Two colours");
    record.RenderToPixelWorld = RenderTwoColors;
    types.Add(record);
    answer = 0;

    // The document is made after the type was added, and its last handler is taken for the new
    // type.
    program.Choose(kMenuNew);
    program.Doc().ApplyCameraSettings(DocumentWindow::kParallelLens, {0, 0}, 0);
    program.Doc().SelectViewType(program.Doc().viewHandlers->Count() - 1);
}
