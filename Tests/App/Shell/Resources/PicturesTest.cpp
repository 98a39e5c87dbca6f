/*
 * Checks that the resource module has the cursors, icons, bitmaps and data that the enums name,
 * and that both tool palettes list the expected tools. Resources are looked up by type and number;
 * the images themselves are not examined.
 */
#include "Resources/ResourceIds.h"
#include "Tests/App/Shell/Resources/ResourceFixture.h"

namespace {

class ResourcePictures : public ResourceFixture {};

// Neither palette lists these, so the loop over the layouts doesn't reach their cursors.
const std::set<int> kToolsWithOrigin = {16, 19, 22, 36, 38, 40};

TEST_F(ResourcePictures, EveryNamedOneExists)
{
    const std::pair<const char*, int> kinds[] = {
        {"CursorId", RT_CURSOR}, {"IconId", RT_ICON}, {"BitmapId", RT_BITMAP}, {"DataResourceId", RT_RCDATA}};
    for (const auto& [names, type] : kinds)
        for (const auto& [name, id] : MembersOf(names))
            EXPECT_TRUE(Has(type, id) || id == kCursorArrow) << name;
    // Goes by number, so that frames between the two ends count whether an enum names them or not.
    for (int frame = kCursorFirstBusy; frame <= kCursorLastBusy; ++frame)
        EXPECT_TRUE(Has(RT_CURSOR, frame));
    for (int handle = kIconFirstHandle; handle <= kIconLastHandle; ++handle)
        EXPECT_TRUE(Has(RT_ICON, handle));
}

TEST_F(ResourcePictures, EachPaletteHasTheToolsOfItsWindowsWithTheirPicturesAndCursors)
{
    EXPECT_EQ(ToolsOf(kDataDocumentTools),
              (std::set{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 17, 18, 35, 37, 39}));
    EXPECT_EQ(ToolsOf(kDataObjectTools),
              (std::set{1, 2, 3, 5, 6, 7, 13, 14, 15, 20, 21, 23, 24, 25, 26, 27, 28, 29, 30, 31}));
    for (const int layout : {kDataDocumentTools, kDataObjectTools}) {
        for (const int tool : ToolsOf(layout)) {
            // A tool's number is its offset in three ranges: tool 5 needs both bitmap bases + 5
            // and the cursor base + 5.
            EXPECT_TRUE(Has(RT_BITMAP, kToolBitmapBase + tool) && Has(RT_BITMAP, kSelectedToolBitmapBase + tool))
                << tool;
            EXPECT_TRUE(Has(RT_CURSOR, kToolCursorBase + tool)) << tool;
        }
    }
    for (const int tool : kToolsWithOrigin)
        EXPECT_TRUE(Has(RT_CURSOR, kToolCursorBase + tool)) << tool;
}

} // namespace
