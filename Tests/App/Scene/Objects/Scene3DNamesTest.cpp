/*
 * Checks how objects get names that nothing else in the scene bears. A name that is taken has its
 * number counted up until it is free, and new names also avoid those of open object windows. The
 * last test compares naming all selected objects at once with a slow search for each in turn.
 */
#include "App/Art/ObjectNames.h"
#include "App/Art/UserInterface.h"
#include "App/Scene/SceneWindows.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <random>
#include <utility>

namespace {

// Installs itself as both global interfaces for its lifetime. The member before is initialised
// ahead of the constructor body and keeps the old sceneWindows for the destructor to put back.
class WindowNamedOne : public SceneWindows, public UserInterface {
public:
    WindowNamedOne() { userInterface = this; }
    ~WindowNamedOne() override
    {
        sceneWindows = before;
        userInterface = &nobody;
    }
    std::string LoadUIString(int, int) override { return "Thing"; }
    bool HasObjectWindowNamed(const char* name) override { return name == std::string("Thing1"); }

private:
    SceneWindows* const before = std::exchange(sceneWindows, this);
};

TEST(Scene3DNames, ANameIsCountedOnUntilNothingElseHasIt)
{
    const std::string longest(kLongestObjectName, 'x');
    const std::pair<std::string, std::string> cases[] = {
        {"Cup", "Cup"},
        {"Lid", "Lid1"},
        {"Box2", "Box4"},
        {"Set", "Set1"},
        {longest, longest.substr(1) + "1"},
        {longest + "yz", longest.substr(1) + "1"},
    };
    // Box2 and Box3 are taken, so Box2 becomes Box4. A name of full length loses its first
    // character to make room for the number, and a longer one is cut at its end beforehand. Cup
    // keeps its name even inside the scene, as an object does not clash with itself.
    for (const auto& [name, unique] : cases) {
        for (const bool isInScene : {true, false}) {
            const auto scene = NewScene(
                {NewCube("Lid"), NewGroup3D("Set", {NewCube("Box2"), NewCube("Box3")}), NewCube(longest.c_str())});
            GGroup elsewhere;
            GObject* const object = NewCube(name.c_str());
            (isInScene ? *scene : elsewhere).AddChild(object);
            EXPECT_EQ(scene->AssignUniqueName(object, kNameOfBox), unique);
            EXPECT_EQ(object->GetName(), unique);
        }
    }
}

TEST(Scene3DNames, ANewNameAvoidsTheWindowsInWhichSuchObjectsAreMade)
{
    WindowNamedOne window;
    const auto scene = NewScene({NewCube("Thing2")});
    EXPECT_EQ(scene->AssignUniqueName(nullptr, kNameOfBox), "Thing1");
    // Thing1 belongs to a window and Thing2 to a cube. For a box the window does not count, so
    // Thing1 was free above.
    EXPECT_EQ(scene->AssignUniqueName(nullptr, kNameOfExtrusion), "Thing3");
}

TEST(Scene3DNames, NamingAllAtOnceGivesWhatSearchingForEachWould)
{
    // The fixed seed gives the same names in each run.
    std::mt19937 random(5);
    const auto scene = NewScene();
    for (int i = 0; i < 300; i++) {
        const std::string name = random() % 2 ? "Box" : "Box" + std::to_string(random() % 200);
        GObject* const object = NewCube(name.c_str());
        object->Select(random() % 4 != 0, 0);
        scene->AddChild(object);
    }
    const std::unique_ptr<Scene3D> expected(scene->Clone());
    for (Object3D* object : expected->children) {
        std::string name = object->GetName();
        // The name is taken off first, or the search would find the object itself. Objects that
        // are not selected get their old name back, even if it is a duplicate.
        object->SetName(nullptr);
        while (object->IsSelected() && expected->FindByName(name.c_str()))
            AppendNumberToName(name);
        object->SetName(name.c_str());
    }
    scene->AssignNames();
    EXPECT_EQ(DescribeScene(*scene), DescribeScene(*expected));
}

} // namespace
