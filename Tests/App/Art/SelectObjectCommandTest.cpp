#include "App/Art/SelectObjectCommand.h"

#include "App/Art/Artwork.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

namespace {

constexpr auto kSelect = SelectObjectCommand::kSelect;
constexpr auto kDeselect = SelectObjectCommand::kDeselect;
constexpr auto kToggle = SelectObjectCommand::kToggle;

TEST(SelectObjectCommand, TheContainersFollow)
{
    const struct {
        const char* what;
        int target; // 0: the first path of the group, 1: the group, 2: the path beside it
        int mode;
        SelectObjectCommand::Change change;
        const char *before, *after;
    } cases[] = {
        {"a path takes its group along", 0, 1, kSelect, "((1,0 2,0) 3,0*)+", "((1,0* 2,0*)* 3,0)+"},
        {"and alone it does not", 0, 3, kSelect, "((1,0 2,0*)+ 3,0*)+", "((1,0* 2,0)+ 3,0)+"},
        {"one is selected already", 2, 1, kSelect, "((1,0 2,0*)+ 3,0*)+", "((1,0 2,0*)+ 3,0*)+"},
        {"so it is toggled", 2, 5, kSelect, "((1,0 2,0*)+ 3,0*)+", "((1,0 2,0*)+ 3,0)+"},
        {"one of two goes", 0, 1, kDeselect, "((1,0* 2,0*)* 3,0)+", "((1,0 2,0*)+ 3,0)+"},
        {"the last one goes", 0, 1, kDeselect, "((1,0* 2,0)+ 3,0)+", "((1,0 2,0) 3,0)"},
        {"a group goes", 1, 1, kDeselect, "((1,0* 2,0)+ 3,0*)+", "((1,0 2,0) 3,0*)+"},
        {"a group turns over", 1, 1, kToggle, "((1,0* 2,0)+ 3,0*)+", "((1,0 2,0*)+ 3,0*)+"},
    };
    for (const auto& c : cases) {
        ArtPath* const paths[] = {NewSquare(1, 0), NewSquare(2, 0), NewSquare(3, 0)};
        ArtGroup* const group = NewGroup({paths[0], paths[1]});
        Artwork artwork;
        artwork.AppendChild(group);
        artwork.AppendChild(paths[2]);
        // The starting state is read from the text itself: the path at 1,0 is selected if "1,0*"
        // occurs in it. This works because a path not yet selected is described without marks.
        for (ArtPath* path : paths)
            path->Select(std::string(c.before).find(Describe(*path) + "*") != std::string::npos, 0);
        // Path selection alone does not update the containers. One notice to the group does, and
        // the artwork above it is then right too, as the next check proves.
        group->ChildSelectionChanged(0, paths[0]);
        ASSERT_EQ(Describe(artwork), c.before) << c.what;

        Art* const targets[] = {paths[0], group, paths[2]};
        EXPECT_EQ(SelectObjectCommand(targets[c.target], c.mode, c.change).Do(), 0);
        EXPECT_EQ(Describe(artwork), c.after) << c.what;
        // The artwork counts its direct children, not the paths inside the group, so the count is
        // at most 2.
        EXPECT_EQ(artwork.SelectedCount(), group->IsSelected() + paths[2]->IsSelected()) << c.what;
    }
    // Without a target the command does nothing and still reports success.
    EXPECT_EQ(SelectObjectCommand(nullptr, 1, kSelect).Do(), 0);
}

TEST(SelectObjectCommand, SegmentsAreSelectedInTheirContour)
{
    Artwork artwork;
    ArtPath* const path = NewSquare(0, 0);
    artwork.AppendChild(path);
    for (const int index : {1, 3}) { // the last one ends where the contour starts
        Segment2D* const segment = path->path.segments[index];
        SelectObjectCommand(segment, 2, kSelect).Do();
        EXPECT_TRUE(segment->IsSelected());
        EXPECT_EQ(Describe(artwork), "(0,0+)+") << index;
        SelectObjectCommand(segment, 2, kDeselect).Do();
        // Passes if the segment is unselected or only partly selected; what must not remain is
        // full selection.
        EXPECT_FALSE(segment->IsSelected() && segment->IsFullySelected()) << index;
    }
}

// An object of the 3D model, and the group that holds it.
class Solid : public BaseObject {
public:
    explicit Solid(int type, Solid* parent = nullptr) : type(type), parent(parent) {}
    int GetType() const override { return type; }
    void Changed(int) override {}
    int ChildSelectionChanged(int mode, BaseObject* child) override
    {
        // A mesh keeps no notice but passes it up under its own name, so the group sees the mesh
        // as the child. A mesh therefore needs a parent here.
        if (type == kTypePatMesh)
            return parent->ChildSelectionChanged(mode, this);
        noticeMode = mode;
        notifier = child;
        return 0;
    }
    void Select(int mode, int) override { selected = mode; }
    bool IsSelected() const override { return selected; }
    bool IsFullySelected() const override { return selected; }

    const int type;
    Solid* const parent;
    bool selected = false;
    // No command sends -1, so it means that no notice has come.
    int noticeMode = -1;
    BaseObject* notifier = nullptr;
};

TEST(SelectObjectCommand, TellsTheOwnersOfSolidsAndSurfaces)
{
    // Both hooks treat every object as a Solid, so they must not outlive this test.
    GetParent3D = [](BaseObject& object) -> BaseObject* { return static_cast<Solid&>(object).parent; };
    ToggleSelection3D = [](BaseObject& object) { object.Select(!object.IsSelected(), 0); };
    for (const int type : {kTypeGObject, kTypePatMesh}) {
        Solid group(kTypeGGroup);
        Solid solid(type, &group);
        SelectObjectCommand(&solid, 2, kSelect).Do();
        EXPECT_TRUE(solid.selected && group.noticeMode == 2 && group.notifier == &solid) << type;
        SelectObjectCommand(&solid, 2, kDeselect).Do();
        EXPECT_TRUE(!solid.selected && group.noticeMode == 0 && group.notifier == &solid) << type;
        SelectObjectCommand(&solid, 1, kToggle).Do();
        // The step before left the solid unselected, so a toggle turns an object on, while a mesh
        // stays off.
        EXPECT_EQ(solid.selected, type == kTypeGObject) << "surfaces are left alone";
    }
    // A scene has no parent to tell, so the command may only select it.
    Solid scene(kTypeScene3D);
    SelectObjectCommand(&scene, 1, kSelect).Do();
    EXPECT_TRUE(scene.selected);
    EXPECT_EQ(scene.notifier, nullptr);
    GetParent3D = nullptr;
    ToggleSelection3D = nullptr;
}

} // namespace
