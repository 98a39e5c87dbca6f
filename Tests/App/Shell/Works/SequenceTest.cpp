/*
 * Edits documents while a sequence is under way and checks that each object still travels from its
 * start to its end, and that undo and redo cover these edits. The cases run the same course:
 * Begin, a first move, the change under test, a last move, then a look at start, middle and end
 * through PlacesAfter. After that the sequence is ended and the three steps are undone and redone.
 */
#include "Resources/Dialogs/SolidsItems.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Tests/App/Shell/Works/Workshop.h"

namespace {

class Sequence : public Workshop {
public:
    void AnswerBoxDialog(const std::string& size)
    {
        // Runs when a dialog opens, after this method has returned, so the size is captured by
        // value. The call must come before whatever opens the dialog: the menu item in MakeBox, or
        // a double click on a box.
        InNextDialog([=, this](WindowHandle dialog) {
            ClickItem(dialog, kBoxCubeButton);
            FillIn(dialog, kBoxCubeSize, size);
            Press("Enter");
        });
    }

    void MakeBox(const std::string& size)
    {
        AnswerBoxDialog(size);
        Choose(kMenuCreateBox);
    }

    void OpenTwoBoxes()
    {
        Choose(kMenuNew);
        MakeBox("100 pt");
        MoveBy({-150, 0, 0});
        MakeBox("100 pt");
    }

    // Half of the 100 points of a box in front of its centre, which is the middle of its front
    // face.
    PixelPoint OnFirstBox() { return OnScreen(Object(0).Bounds().GetCenter() + Vector3(0, 0, 50)); }

    void Begin()
    {
        Choose(kMenuSelectAll);
        AnswerAlert(kAlertYes);
        Choose(kMenuSequence);
    }

    // Of the origins of all solids and artworks.
    std::vector<Vector3> PlacesAfter(double share)
    {
        std::vector<Vector3> places;
        Doc().scene->CloneOnItsWay(share)->Visit([&](Object3D& object) {
            if (object.GetType() == kTypeGObject || object.GetType() == kTypeArtGObject)
                places.push_back(TransformPoint3({}, object.matrix));
            return kVisitParts;
        });
        return places;
    }
};

TEST_F(Sequence, WhatIsChangedMeanwhileGoesTheWholeWay)
{
    // Gives back an action that the loop below runs later, hence captures by value at both levels.
    const auto apply = [this](int16_t menuItem, int palette, int field, const char* text, int button) {
        return [=, this] {
            InPalette(menuItem, palette, [=, this](WindowHandle dialog) {
                FillIn(dialog, field, text);
                ClickItem(dialog, button);
            });
        };
    };
    const struct {
        const char* what;
        const char* sample; // or null: two boxes
        std::function<void()> change;
        // Objects that the change adds; the copy adds two, as both boxes are still selected.
        int made;
    } cases[] = {
        {"a word gets another depth", "Title.vsc",
         apply(kMenuExtrudePalette, kExtrudePalette, kExtrudeDepth, "30 pt", kExtrudeApply), 0},
        {"a bottle is cut open", "Bottle.vsc",
         apply(kMenuRevolvePalette, kRevolvePalette, kRevolveAngle, "200", kRevolveApply), 0},
        {"a copy is put elsewhere", nullptr, apply(kMenuMovePalette, kMovePalette, kMoveFieldZ, "-90 pt", kMoveCopy),
         2},
        {"a box is made", nullptr, [this] { MakeBox("60 pt"); }, 1},
        {"a box gets another size", nullptr,
         [this] {
             AnswerBoxDialog("60 pt");
             DoubleClick(OnFirstBox());
         },
         0},
        {"a box goes behind the other", nullptr,
         [this] {
             Choose(kMenuDeselectAll);
             Click(OnFirstBox());
             Choose(kMenuSendToBack);
         },
         0},
    };
    // The moves go along different axes, so that neither can stand in for the other.
    constexpr Vector3 kFirstMove = {60, 0, 0}, kLastMove = {0, 80, 0};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.sample ? OpenSample(c.sample) : OpenTwoBoxes();
        Begin();
        const std::vector<Vector3> before = PlacesAfter(0);
        MoveBy(kFirstMove);
        c.change();
        // The change may have left one box selected, but the last move has to take everything
        // along.
        if (CanChoose(kMenuSelectAll))
            Choose(kMenuSelectAll);
        MoveBy(kLastMove);

        const std::vector<Vector3> first = PlacesAfter(0), halfWay = PlacesAfter(0.5), last = PlacesAfter(1);
        ASSERT_EQ(last.size(), before.size() + c.made);
        for (size_t i = 0; i < last.size(); ++i) {
            // What was there before starts from its old place, and what was made meanwhile from
            // where it stood before the last move. This needs the visit to give new objects after
            // the old ones.
            EXPECT_LT((first[i] - (i < before.size() ? before[i] : last[i] - kLastMove)).Length(), 0.01) << i;
            EXPECT_LT((halfWay[i] - Interpolate(first[i], last[i], 0.5)).Length(), 0.01) << i;
            // 80 is the last move alone, all that a new box makes. One that only goes along with
            // both moves covers 100, from 60 and 80 at a right angle.
            EXPECT_GE((last[i] - first[i]).Length(), 80);
        }

        InNextDialog([this](WindowHandle) { Press("Esc"); });
        Choose(kMenuSequence); // ends it
        // The first move, the change and the last move. Each has to be a single step, while
        // selecting and ending the sequence must add none.
        constexpr int kChanges = 3;
        for (int i = 0; i < kChanges; ++i)
            Choose(kMenuUndo);
        EXPECT_EQ(PlacesAfter(1), before);
        for (int i = 0; i < kChanges; ++i)
            Choose(kMenuRedo);
        EXPECT_EQ(PlacesAfter(1), last);
    }
}

} // namespace
