#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Dialog/Objects/ObjectEditHelper.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

constexpr int32_t kEye = 7, kLock = 22, kTriangle = 39, kName = 56, kHeader = -1;

class ObjectList : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        for (const float x : {-120.f, 0.f, 120.f}) {
            AddBox({x, 0, 0});
            Object(ObjectCount() - 1).SetName(x < 0 ? "Left" : x > 0 ? "Right" : "Middle");
        }
        OpenPalette(kMenuObjectsPalette, kObjectsPalette);
    }
    PixelPoint At(int32_t x, int row, int32_t offset = 9)
    {
        const PixelRect list = WindowRectOf(GetDlgItem(palette, kObjectsList));
        return {list.left + x, list.top + ObjectsPalette::kRowsTop + row * ObjectsPalette::kRowHeight + offset};
    }
    void ClickWith(const char* key, PixelPoint at)
    {
        Hold(key);
        Click(at);
        LetGo(key);
    }
};

TEST_F(ObjectList, SelectsRowsRangesAndSurfaces)
{
    Click(At(kName, 0));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetSummary(), "Left");
    ClickWith("Shift", At(kName, 2));
    EXPECT_EQ(ObjectEditHelper(Doc()).GetSummary(), "3 objects");
    ClickWith("Ctrl", At(kName, 1));
    EXPECT_FALSE(Object(1).IsSelected());
    EXPECT_EQ(ObjectEditHelper(Doc()).ListEntries().size(), 2u);
    Click(At(kName, 5));
    EXPECT_FALSE(Doc().HasSelection());
    Click(At(kName, 1));
    Click(At(kTriangle, 1));
    EXPECT_EQ(ListRows(*Doc().scene, Listing::kExpandedRows).size(), 9u);
    SavePicture("objects");
}

TEST_F(ObjectList, HidesAndLocksRowsAndAll)
{
    Click(At(kEye, 1));
    EXPECT_TRUE(Object(1).IsHidden() && !Object(0).IsHidden());
    Click(At(kEye, 1));
    EXPECT_FALSE(Object(1).IsHidden());
    Click(At(kLock, kHeader));
    EXPECT_TRUE(Object(0).IsLocked() && Object(1).IsLocked());
    Choose(kMenuUndo);
    EXPECT_FALSE(Object(0).IsLocked());
}

TEST_F(ObjectList, RenamesInPlace)
{
    DoubleClick(At(kName, 1));
    Type("Hub");
    Press("Enter");
    EXPECT_STREQ(Object(1).GetName(), "Hub");
    Choose(kMenuUndo);
    EXPECT_STREQ(Object(1).GetName(), "Middle");
}

TEST_F(ObjectList, DragsARowBehindAnother)
{
    HoldAndDrag(At(kName, 0), At(kName, 2, 14));
    ASSERT_EQ(ObjectCount(), 3);
    EXPECT_STREQ(Object(2).GetName(), "Left");
}

TEST_F(ObjectList, AGroupsRowsStandBelowIt)
{
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    Click(At(kEye, 2));
    const std::vector<BaseObject*> members = PartsOf(Object(0));
    EXPECT_TRUE(members[1]->IsHidden() && !members[0]->IsHidden());
    Click(At(kTriangle, 0));
    EXPECT_EQ(ListRows(*Doc().scene, Listing::kExpandedRows).size(), 1u);
}

TEST_F(ObjectList, ForgetsTheRangeAndTheRenamingOfADocumentThatCloses)
{
    Click(At(kName, 0));
    DoubleClick(At(kName, 1));
    Type("Hub");
    Doc().ClearChanged();
    Choose(kMenuClose);
    Click(At(kName, 0));
    Choose(kMenuNew);
    AddBox({0, 0, 0});
    AddBox({100, 0, 0});
    ClickWith("Shift", At(kName, 1));
    EXPECT_EQ(Selected(), "1");
    EXPECT_STRNE(Object(1).GetName(), "Hub");
}

} // namespace
