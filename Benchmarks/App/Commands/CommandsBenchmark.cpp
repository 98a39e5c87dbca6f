/*
 * Times commands on documents with many objects, in the 3D scene and in the flat artwork. Crowd
 * fills a test window with equally named objects and selects some of them. The benchmarks that run
 * in both worlds then do, undo, redo and undo their commands, so that each round starts from the
 * same document. Deepen instead replaces one solid again and again in the same window, and
 * CloseWindow times only the destruction of a window with a long history.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <benchmark/benchmark.h>

namespace {

enum World { kScene, kArtwork };

// So many cubes or squares of one name, of which every `step`th is selected.
std::unique_ptr<TestWindow> Crowd(World world, int64_t count, int step)
{
    PoolsEnabled = 1;
    // The world passed here must also pick the objects below: the casts down to Object3D and Art
    // are valid only because the same test chose what was made.
    auto window = world == kScene ? std::make_unique<TestWindow>(NewScene()) : std::make_unique<TestWindow>();
    for (int64_t i = 0; i < count; i++) {
        const float x = static_cast<float>(i);
        // The cast gives both arms of the conditional a common type, since a cube and a square are
        // different classes.
        BaseObject* const object = world == kScene ? static_cast<BaseObject*>(NewCube("", {x, 0, 0})) : NewSquare(x, 0);
        object->SetName("Box");
        // A step of 1 selects all, a step of 2 the objects 0, 2, 4 and so on, which makes 25000 of
        // 50000. A step of 0 would divide by zero.
        object->Select(i % step == 0, 0);
        if (world == kScene)
            window->scene->AddChild(static_cast<Object3D*>(object));
        else
            window->artwork.AppendChild(static_cast<Art*>(object));
    }
    window->RecordSelection();
    return window;
}

// Leaves the document as it was.
void DoUndoRedoAndUndo(TestWindow& window, Command* command)
{
    // Three changes follow the first run, and the last is an undo, so a caller can loop over this
    // without the document growing.
    window.DoCommand(command);
    window.history->Undo();
    window.history->Redo();
    window.history->Undo();
}

void DuplicateNamesakes(benchmark::State& state, World world)
{
    const auto window = Crowd(world, state.range(0), 1);
    for (auto _ : state) {
        TransformCommand* const duplicate =
            new TransformCommand(window->Target(), Translation({50, -50, 0}), true, true);
        duplicate->PostDuplicate();
        DoUndoRedoAndUndo(*window, duplicate);
        // The next command acts on the selection, so everything is selected and recorded again
        // before the next round.
        window->Target().Root().Select(1, 0);
        window->RecordSelection();
    }
}

void Move(benchmark::State& state, World world)
{
    const auto window = Crowd(world, state.range(0), 1);
    // Both arms make a MoveCommand, but the scene takes an offset of three coordinates and the
    // artwork one of two.
    for (auto _ : state)
        DoUndoRedoAndUndo(*window, world == kScene ? new MoveCommand(*window->scene, {1, 2, 3})
                                                   : new MoveCommand(window->artwork, {1, 2}));
}

void ClearEveryOther(benchmark::State& state, World world)
{
    const auto window = Crowd(world, state.range(0), 2);
    for (auto _ : state)
        DoUndoRedoAndUndo(*window, new ClearCommand(window->Target()));
}

void LockGroupAndUngroupEveryOther(benchmark::State& state, World world)
{
    const auto window = Crowd(world, state.range(0), 2);
    for (auto _ : state) {
        // The lock ends undone, so the objects are unlocked again when they are grouped.
        DoUndoRedoAndUndo(*window, new LockCommand(window->Target(), LockCommand::kSelection));
        window->DoCommand(new GroupCommand(window->Target()));
        // This needs the group that the command before has just made and left selected. It ends
        // undone, which brings the group back, and the single undo after it then takes the
        // grouping back too.
        DoUndoRedoAndUndo(*window, new UngroupCommand(window->Target()));
        window->history->Undo();
    }
}

// Another depth for a comb whose edges are rounded in steps.
void Deepen(benchmark::State& state)
{
    // Each tooth adds two points, so an argument of 200 gives 100 teeth. Tooth 1 adds "8 90 L 12
    // 60 L": a tip at height 90, then a notch at 60.
    std::string comb = "0 0 m ";
    for (int64_t tooth = 0; tooth < state.range(0) / 2; tooth++)
        comb += std::to_string(8 * tooth) + " 90 L " + std::to_string(8 * tooth + 4) + " 60 L ";
    const TestSurroundings surroundings;
    RecordingPort port;
    const CameraMapping view = FrontView(&port);
    TestWindow window(NewScene());
    // Takes over the outline and the bevel, which are passed as bare pointers. Without an old
    // object it makes a new solid from the outline; later calls pass the old solid and null for
    // both lists.
    const auto extrude = [&](Object3D* old, float depth, ArtList* outline, ArtList* bevel) {
        auto settings = std::make_unique<RefExtension>();
        settings->depth = depth;
        window.DoCommand(new ExtrudeCommand({nullptr, *window.scene, view, old, std::unique_ptr<ArtList>(outline), ""},
                                            std::move(settings), std::unique_ptr<ArtList>(bevel)));
    };
    // The bevel's profile turns each of its two corners in four short lines, with one long line
    // between them.
    extrude(nullptr, 40, NewArtList({NewPath(comb.c_str())}),
            NewArtList({NewPath("0 100 m 4 99 L 7 97 L 9 94 L 10 90 L 10 10 L 9 6 L 7 3 L 4 1 L 0 0 L")}));
    // The depth goes 40, 50, 40 and so on, as 90 - 40 = 50 and 90 - 50 = 40, so every command has
    // a real change to make.
    float depth = 40;
    for (auto _ : state)
        extrude(window.scene->children[0], depth = 90 - depth, nullptr, nullptr);
}

// Half of its commands are undone.
void CloseWindow(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        auto window = Crowd(kScene, 10, 1);
        // With an argument of 5000, 2500 moves stay done and 2500 are undone when the window
        // closes, so the history has both kinds to free.
        for (int64_t i = 0; i < state.range(0); i++)
            window->DoCommand(new MoveCommand(*window->scene, {1, 0, 0}));
        for (int64_t i = 0; i < state.range(0) / 2; i++)
            window->history->Undo();
        state.ResumeTiming();
        window.reset();
    }
}

} // namespace

// Runs the work at one size and at twice that size in each world, so that growth faster than the
// size shows. The last line has no semicolon, because the use of the macro supplies it.
#define IN_BOTH_WORLDS(work, size)                                                                                     \
    BENCHMARK_CAPTURE(work, scene, kScene)->Arg(size)->Arg(2 * size)->Unit(benchmark::kMillisecond);                   \
    BENCHMARK_CAPTURE(work, artwork, kArtwork)->Arg(size)->Arg(2 * size)->Unit(benchmark::kMillisecond)

IN_BOTH_WORLDS(DuplicateNamesakes, 2000);
IN_BOTH_WORLDS(Move, 20000);
IN_BOTH_WORLDS(ClearEveryOther, 50000);
IN_BOTH_WORLDS(LockGroupAndUngroupEveryOther, 50000);
BENCHMARK(Deepen)->Arg(200)->Arg(400)->Unit(benchmark::kMillisecond);
// The count of rounds is fixed because the library would otherwise repeat until the timed part
// alone was long enough, with the far longer untimed building in each round.
BENCHMARK(CloseWindow)->Arg(5000)->Arg(10000)->Iterations(20)->Unit(benchmark::kMillisecond);
