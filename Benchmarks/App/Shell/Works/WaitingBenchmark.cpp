/*
 * Times the whole program at starting, opening, dragging, rendering, saving and exporting. Sample
 * opens a document in a chosen view and sends commands directly, while Start runs the executable
 * as a process and watches one pixel of its display. File names and dialog answers are set up
 * before the command that asks for them. The benchmarks are registered by the initializer at the
 * end, because their names are put together from the operation and the sample.
 */
#include "App/Commands/Notices.h"
#include "App/Framework/Application/DataFiles.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Tests/App/Shell/Works/Workshop.h"
#include "Tests/Platform/Screen/Process.h"
#include "Tests/Platform/Screen/VirtualDisplay.h"

#include <benchmark/benchmark.h>

// What people wait for, with the documents of Samples in the whole program.

namespace {

using benchmark::State;

// Commands go straight to the program, so that opening the menus is not counted.
class Sample : public Workshop {
public:
    Sample(const std::string& file, int viewType)
    {
        Arrive();
        OpenSample(file);
        ChooseViewType(viewType);
    }

    // The qualified names call the functions of ProgramFixture itself, whatever Workshop declares
    // under the same names.
    void Run(int16_t command) { ProgramFixture::Choose(command); }
    void Name(const std::string& file) { ProgramFixture::AnswerFileDialog(file); }

    // From the click that ends the last dialog.
    void MeasureExport(State& state, const std::string& file, const Entries& options)
    {
        for (auto _ : state) {
            state.PauseTiming();
            // Removed while the clock stands, so each round writes a new file.
            std::remove(folder.Real(file).c_str());
            AnswerFileDialog(file);
            // This only leaves the answer ready; it runs once Run below has brought up the dialog.
            // Filling in the fields is not timed, as the clock resumes just before the click on
            // OK.
            InNextDialog([&](WindowHandle dialog) {
                FillIn(dialog, options);
                state.ResumeTiming();
                ClickItem(dialog, kOkButton);
            });
            Run(kMenuExport);
        }
    }

private:
    void TestBody() override {}
};

// The executable on a display of its own, until it shows the page of a new document. The first round makes the list of
// fonts.
void Start(State& state)
{
    constexpr PixelPoint kOnPage = {640, 720}; // below the picture that is shown meanwhile, and clear of palettes
    constexpr uint32_t kWhite = 0xFFFFFF;
    // Locals are destroyed in reverse order, so the process, declared last, ends before its
    // display and its folders go.
    const TestDesktop userFolders;
    const VirtualDisplay display;
    // Waits for the pixel to turn white, or with false to stop being white, and tells whether it
    // did.
    const auto wait = [&](bool isThere) {
        const auto isSo = [&] { return (display.PixelAt(kOnPage) == kWhite) == isThere; };
        return Eventually(isSo, std::chrono::milliseconds(1));
    };
    std::unique_ptr<Process> program;
    const auto start = [&] {
        program = std::make_unique<Process>(RealPath((ProgramFolder() + "Vertiscape").c_str()));
        return wait(true);
    };
    // An untimed start, so the timed ones find what the first one has made.
    bool isShown = start();
    for (auto _ : state) {
        state.PauseTiming();
        program.reset();
        // The old page must have left the display, or the next wait would take it for the new one.
        // After a failure the conditions skip further waits and starts, and the error is reported
        // at the end.
        isShown = isShown && wait(false);
        state.ResumeTiming();
        isShown = isShown && start();
    }
    if (!isShown)
        state.SkipWithError("the page has not shown");
}

void Open(State& state, const char* file)
{
    Sample program(file, kViewNameWireframe);
    for (auto _ : state) {
        // The constructor has already opened the document, so each round first closes it off the
        // clock. Only the command to open it again is timed.
        state.PauseTiming();
        program.Run(kMenuClose);
        program.Name(file);
        state.ResumeTiming();
        program.Run(kMenuOpen);
    }
}

// The package is held by an edge of its box, and goes to and fro.
void DragStep(State& state, int viewType)
{
    constexpr uint32_t kHoldingTime = 400, kStepTime = 20; // milliseconds
    Sample program("Package.vsc", viewType);
    const BBox3D box = program.Object(0).FindByName("Carton")->Bounds();
    // The lowest x and z at half the height in y: the middle of one edge of the carton.
    const PixelPoint grip = program.OnScreen({box.min.x, box.GetCenter().y, box.min.z});
    program.Click(grip);

    ScriptedScreen& screen = *program.screen;
    int32_t steps = 0;
    // Each call moves the pointer and schedules the next call of itself, so it has to be a named
    // function that outlives the script. The offsets alternate between 20 and 10 pixels, so every
    // step is a real move.
    const std::function<void()> step = [&] {
        // The rounds happen in calls from the script, where no loop over the state can stand. A
        // round lasts from one call to the next and includes the pause of kStepTime.
        if (state.KeepRunning())
            screen.Move(grip + PixelPoint{10 + ++steps % 2 * 10, 0}).After(kStepTime).Call(step);
        else
            screen.Release();
    };
    screen.Move(grip).Press().After(kHoldingTime).Call(step);
    program.Wait(2 * kHoldingTime);
    // A grip that missed the package would leave the document unchanged, and the times would be
    // worthless.
    if (!program.Doc().IsDirty())
        state.SkipWithError("nothing has moved");
}

void Render(State& state, const char* file, int viewType)
{
    Sample program(file, viewType);
    for (auto _ : state) {
        // The wait is part of the round, not only the command.
        program.Doc().DoCommand(new DocumentChangeNotice);
        program.Wait();
    }
}

void VectorPreview(State& state, const char* file)
{
    Render(state, file, kViewNameVector);
}

void RasterPicture(State& state, const char* file)
{
    Render(state, file, kViewNameRaster);
}

void Save(State& state, const char* file)
{
    Sample program(file, kViewNameWireframe);
    for (auto _ : state) {
        program.Name(file);
        program.Run(kMenuSaveAs);
    }
}

void ExportEps(State& state, const char* file)
{
    // The temporary program lives until the end of the statement, and so through all rounds. No
    // options are given, so the dialog is accepted as it comes up.
    Sample(file, kViewNameVector).MeasureExport(state, "Export.eps", {});
}

void ExportTiff(State& state, int viewType, int32_t width)
{
    Sample("Package.vsc", viewType).MeasureExport(state, "Export.tif", {{kPictureWidthField, std::to_string(width)}});
}

template<class Measure, class... Arguments>
void Add(const std::string& name, Measure measure, Arguments... arguments)
{
    // The library keeps the arguments until the benchmark runs, after this call has returned. The
    // file names are literals, so their pointers stay valid.
    benchmark::RegisterBenchmark(name.c_str(), measure, arguments...)->Unit(benchmark::kMillisecond);
}

void AddForEachSample(const std::string& name, void (*measure)(State&, const char*))
{
    for (const char* file : {"Title.vsc", "Bottle.vsc", "Package.vsc"})
        Add(name + '/' + file, measure, file);
}

// Runs while the program initializes its globals, before main, so the benchmarks are known when
// the library looks for them.
const bool areRegistered = [] {
    benchmark::RegisterBenchmark("Start", Start)->Iterations(5)->Unit(benchmark::kMillisecond);
    AddForEachSample("Open", Open);
    Add("DragStep/Wireframe", DragStep, kViewNameWireframe);
    Add("DragStep/Draft", DragStep, kViewNameDraft);
    Add("DragStep/Vector", DragStep, kViewNameVector);
    Add("DragStep/Raster", DragStep, kViewNameRaster);
    AddForEachSample("VectorPreview", VectorPreview);
    AddForEachSample("RasterPicture", RasterPicture);
    AddForEachSample("Save", Save);
    AddForEachSample("ExportEps", ExportEps);
    Add("ExportTiff/Vector/5000", ExportTiff, kViewNameVector, 5000);
    Add("ExportTiff/Raster/2000", ExportTiff, kViewNameRaster, 2000);
    return true;
}();

} // namespace
