/*
 * Measures the export of an animation as a sequence of EPS files, in time and in peak memory.
 * TurningCubes starts the program, fills the scene, opens the sequence and turns all cubes;
 * WriteFrames then exports that turn with the number of frames asked for.
 */
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Dialog/Export/SequenceExport.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <benchmark/benchmark.h>

namespace {

// The real program with 300 small cubes, all of which have made a quarter turn.
class TurningCubes : public DocumentFixture {
public:
    TurningCubes()
    {
        constexpr int kRows = 15, kColumns = 20;
        // No test runner handles this fixture, so it has to set itself up before the document can
        // be used.
        SetUp();
        KeepScriptRunning();
        // 15 rows of 20 make the 300 cubes. Whole numbers this small are exact as floats, so the
        // loops end on time.
        for (float row = 0; row < kRows; ++row) {
            for (float column = 0; column < kColumns; ++column)
                Doc().scene->AddNewChild(NewBox({column * 10 - 100, row * 10 - 75, 0}, {6, 6, 6}));
        }
        // The selection must come before the rotation, which is to turn every cube.
        Doc().DoCommand(Doc().NewSelectAllCommand());
        ChooseViewType(kViewNameVector);
        AnswerAlert(kAlertYes);
        Choose(kMenuSequence);
        Matrix4 turn;
        turn.RotateY(90);
        Doc().DoCommand(Doc().NewCommand<RotateCommand>(*Doc().scene, turn));
    }

    bool Export(int32_t frames)
    {
        AnswerFileDialog("turn");
        const FileFormat* const eps =
            app->fileFormatRegistry->FindFormat(FileFormatRegistry::kExportable, kFileTypeEps);
        return ExportFrames(Doc(), {.format = eps, .frameCount = frames, .baseName = "turn"});
    }

private:
    void TestBody() override {}
};

// The peak of the memory is the same for few frames and for many.
void WriteFrames(benchmark::State& state)
{
    TurningCubes program;
    for (auto _ : state) {
        if (!program.Export(static_cast<int32_t>(state.range(0))))
            state.SkipWithError("the frames were not written");
    }
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    // Linux gives ru_maxrss in kilobytes. It is the peak of the whole process and never falls, so
    // the run with few frames has to come first.
    state.counters["peak MB"] = static_cast<double>(usage.ru_maxrss) / 1024;
}
BENCHMARK(WriteFrames)->Arg(24)->Arg(240)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
