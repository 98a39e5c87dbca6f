/*
 * Times edits that go through a whole scene of cubes in groups of 25. The first benchmark takes a
 * scene through a chain of commands that change it, so each iteration gets a new one, built and
 * destroyed while the clock is paused. The second keeps one scene and resets the names before each
 * AssignNames.
 */
#include "Tests/App/Scene/SmallScenes.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kObjectsInGroup = 25;

// Each cube has a gray of its own, and as many grays are unused.
std::unique_ptr<Scene3D> CrowdedScene(int64_t objects)
{
    auto scene = NewScene();
    PaintAttributeTable& table = *scene->attributeTable;
    for (int64_t i = 0; i < objects; i++) {
        // A new group comes before cubes 0, 25, 50 and so on, and the cube is then added to the
        // last group.
        if (i % kObjectsInGroup == 0)
            scene->AddChild(new GGroup);
        GObject* const cube = NewCube("Box", {static_cast<float>(i), 0, 0});
        // The second colour replaces the first, which stays in the table unused for
        // CompactAttributes to find. Of 5,000 cubes, number 1 gets gray 0.0002, then 0.0003.
        for (const double part : {0.0, 0.5})
            cube->SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(static_cast<float>((i + part) / objects))),
                               false);
        AsGroup(scene->children[scene->children.Count() - 1])->AddChild(cube);
    }
    return scene;
}

// One by one, as a marquee does it.
void SelectEveryOther(Scene3D& scene)
{
    int met = 0;
    scene.Visit([&](Object3D& object) {
        // The counter moves on for GObjects alone, so groups do not disturb the alternation: the
        // second, fourth and sixth cubes are toggled.
        if (object.GetType() == kTypeGObject && met++ % 2)
            object.ToggleSelection();
        return kVisitParts;
    });
}

void SelectMoveSplitRestoreCompactAndClone(benchmark::State& state)
{
    Matrix4 turn;
    turn.RotateY(10);
    for (auto _ : state) {
        state.PauseTiming();
        auto scene = CrowdedScene(state.range(0));
        state.ResumeTiming();

        SelectEveryOther(*scene);
        scene->Transform(turn, true);
        GGroup holder;
        RecordList records, nested;
        scene->SplitChildrenCommand(nullptr, holder, records, nested);
        scene->RestoreChildren(holder, records, nested);
        holder.ForgetRestored(records);
        scene->CompactAttributes(nullptr, true);
        std::unique_ptr<Scene3D> copy(scene->Clone());

        state.PauseTiming();
        copy.reset();
        scene.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(SelectMoveSplitRestoreCompactAndClone)->Arg(5000)->Arg(10000)->Arg(20000)->Unit(benchmark::kMillisecond);

void AssignNamesToNamesakes(benchmark::State& state)
{
    const auto scene = CrowdedScene(state.range(0));
    scene->Select(1, 0);
    for (auto _ : state) {
        // Gives all objects the same name again, so that each iteration starts from the same
        // clash.
        scene->Visit([](Object3D& object) {
            object.SetName("Box");
            return kVisitParts;
        });
        scene->AssignNames();
    }
}
BENCHMARK(AssignNamesToNamesakes)->Arg(2000)->Arg(4000)->Unit(benchmark::kMillisecond);

} // namespace
