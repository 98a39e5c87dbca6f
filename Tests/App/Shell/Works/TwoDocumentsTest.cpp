/*
 * Carries a sphere with a colour of its own and a bottle from one document to another, by
 * clipboard and by dragging, then saves the result in three formats and reads each back after a
 * restart. Snapshots and pictures taken before a step are compared with what is there after it.
 * The helpers work on the document in front, so the test asserts which one that is before it
 * relies on it. Only values, no references to documents, are carried over a restart.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Tests/App/Commands/Snapshot.h"
#include "Tests/App/Shell/Works/Workshop.h"

namespace {

constexpr char kOwnColor[] = "House Violet";
constexpr uint32_t kViolet = 0x8030A0;

class TwoDocuments : public Workshop {
public:
    Snapshot Content(Snapshot::Extent extent = Snapshot::kWhole)
    {
        return {Doc(), *Doc().scene->attributeTable, extent};
    }

    bool HasOwnColor()
    {
        return std::ranges::any_of(Doc().GetColorDictionary()->entries,
                                   [](const ColorValue* color) { return !std::strcmp(color->GetName(), kOwnColor); });
    }

    void AddVioletSphere()
    {
        InNextDialog([this](WindowHandle dialog) {
            ClickItem(dialog, kCustomNew);
            ClickItem(dialog, kCustomProcessForm);
            // The text field is the item after the one that bears the name.
            FillIn(dialog, {{kCustomCyan + 1, "45"},
                            {kCustomMagenta + 1, "80"},
                            {kCustomYellow + 1, "0"},
                            {kCustomBlack + 1, "0"},
                            {kCustomName, kOwnColor}});
            SavePicture("two-1-color");
            ClickItem(dialog, kOkButton);
        });
        Choose(kMenuCustomColors);
        // The sphere takes the size that its dialog offers. Fill, MoveBy and the Copy in the test
        // then rely on it staying selected.
        AnswerWithOk();
        Choose(kMenuCreateSphere);
        Fill(kOwnColor);
        MoveBy({-150, 100, 0});
    }

    PixelPoint OnScreenIn(DocumentWindow& document, const Vector3& point)
    {
        // Goes from world to page, device, view and screen. The document is a parameter because a
        // drag between windows needs points in both, and only one can be in front.
        Vector3 onPage;
        document.GetCamera().WorldToScreen(point, onPage);
        return ToPixelPoint(document.ViewToScreen(document.cameraMapping->PageToDevice({onPage.x, onPage.y})));
    }

    int Repeat(int16_t command) // for as long as it is offered
    {
        // Counts until the command turns gray, so it is fit only for commands that run out, such
        // as undo and redo.
        int times = 0;
        for (; CanChoose(command); ++times)
            Choose(command);
        return times;
    }

    void UndoAndRedoEverything(const Snapshot& atFirst)
    {
        // The document ends up as it was found. atFirst has to date from before the first step
        // that can be undone.
        const Snapshot atLast = Content();
        const int steps = Repeat(kMenuUndo);
        EXPECT_EQ(Content().ContentDifference(atFirst), "");
        EXPECT_EQ(Repeat(kMenuRedo), steps);
        EXPECT_EQ(Content().ContentDifference(atLast), "");
        EXPECT_EQ(Content().fault, "");
    }

    void ShowWholePage()
    {
        // A double click on the title maximizes a window, but restores one that is maximized
        // already.
        DoubleClick(WindowRectOf(Doc().handle).TopLeft() + PixelPoint{200, 12}); // on its title
        Choose(kMenuZoomToFit);
    }

    void QuitAndComeBackWith(const std::string& file)
    {
        Choose(kMenuExit);
        ASSERT_TRUE(HasQuit());
        // The old run's documents end here, so references to them must not be used afterwards. The
        // folder stays, and the new run is told to open a file from it.
        End();
        Arrive(folder.Program(file));
        ASSERT_EQ(Doc().GetTitle(), file);
        ChooseViewType(kViewNameVector);
        ShowWholePage();
        SavePicture("two-4-" + file);
    }
};

TEST_F(TwoDocuments, WhatIsCopiedAndDraggedOverIsThereAfterARestart)
{
    OpenSample("Bottle.vsc");
    DocumentWindow& source = Doc();
    ChooseViewType(kViewNameVector);
    const Snapshot sourceAtFirst = Content();
    AddVioletSphere();
    Choose(kMenuCopy);

    Choose(kMenuNew);
    DocumentWindow& target = Doc();
    ChooseViewType(kViewNameVector);
    const Snapshot empty = Content();
    // Without this, finding the colour later would not prove that pasting has brought it along.
    ASSERT_FALSE(HasOwnColor());
    Choose(kMenuPaste);
    // Makes room for the bottle, which is dropped at x = 60.
    MoveBy({-150, 0, 0});

    Choose(kMenuTile);
    Click(OnScreenIn(source, {0, 40, 0}));
    SavePicture("two-2-tiled");
    HoldAndDrag(OnScreenIn(source, {0, 40, 0}), OnScreenIn(target, {60, 40, 0}));
    SavePicture("two-3-dragged");
    // Dragging into another document copies, so the bottle and the sphere are both still here.
    EXPECT_EQ(source.scene->children.Count(), 2);
    ASSERT_EQ(&Doc(), &target);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_STREQ(Object(1).GetName(), "Bottle");
    UndoAndRedoEverything(empty);
    EXPECT_TRUE(HasOwnColor());

    Choose(kMenuNextWindow);
    ASSERT_EQ(&Doc(), &source);
    UndoAndRedoEverything(sourceAtFirst);
    Choose(kMenuSave);
    // The reference named source must not be used after this; Doc() is the target again.
    Choose(kMenuClose);

    ShowWholePage();
    Choose(kMenuDeselectAll);
    const Vector3 place = Object(1).Bounds().GetCenter();
    const Snapshot left = Content(Snapshot::kAsStored);
    const ReadPicture shown = Shown();
    SavePicture("two-4-left");
    EXPECT_GT(shown.ShareNear(kViolet), 0.005);
    // The middle one has no names for surfaces; the oldest has none at all, no shade colours and no profiles.
    const struct {
        const char* file;
        bool holdsAll, holdsMaking;
    } variants[] = {{"Newest.vsc", true, true}, {"Older.vsc", false, true}, {"Oldest.vsc", false, false}};
    // All variants are saved before the first restart, because from then on the document comes
    // from a file that may hold less. The types count from one, in the order of the table.
    for (int type = 1; const auto& variant : variants)
        SaveAs(variant.file, type++);

    for (const auto& [file, holdsAll, holdsMaking] : variants) {
        SCOPED_TRACE(file);
        ASSERT_NO_FATAL_FAILURE(QuitAndComeBackWith(file));
        ASSERT_EQ(ObjectCount(), 2);
        const std::string difference = Content(Snapshot::kAsStored).ContentDifference(left);
        // Checked in both directions: the two older formats must really lose something.
        EXPECT_EQ(difference.empty(), holdsAll) << difference;
        EXPECT_EQ(Object(1).extension && Object(1).GetName() == std::string("Bottle"), holdsMaking);
        EXPECT_LT((Object(1).Bounds().GetCenter() - place).Length(), 0.1);
        EXPECT_TRUE(HasOwnColor());
        // Without its shade colours the oldest file may look twice as different.
        EXPECT_LT(Shown().Mismatch(shown), holdsMaking ? kAlike : 2 * kAlike);
    }
}

} // namespace
