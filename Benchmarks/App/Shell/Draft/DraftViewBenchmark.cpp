/*
 * Measures how long the Draft view takes to show many rings while the view turns, the document
 * changes or one ring moves. Rings starts the program, shows one ring and clones it into a grid in
 * the Wireframe view, and switches to Draft last, so building the scene stays outside the clock.
 * The timed rounds then change the view or the document and update the window.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"

#include <benchmark/benchmark.h>
#include <complex>
#include <numbers>

namespace {

// A torus whose profile has five arcs, clockwise: 20 patches, or 640 triangles.
GObject* NewRing(double radius, double tubeRadius)
{
    constexpr int kArcs = 5;
    constexpr double kStep = -2 * std::numbers::pi / kArcs;
    // The length of a handle, as a part of the radius, with which a cubic curve follows one arc:
    // for 72 degrees it is 4/3 of the tangent of 18 degrees, or 0.433. It has the negative sign of
    // kStep, so the handles point clockwise too.
    const double handle = 4 * std::tan(kStep / 4) / 3;
    const auto point = [&](int arc, double along) {
        // The second factor moves the point along the tangent. The remainder turns arc 5 into arc
        // 0, so the outline ends on exactly the numbers it began with.
        const std::complex at = radius + std::polar(tubeRadius, arc % kArcs * kStep) * std::complex(1.0, along);
        return std::to_string(at.real()) + ' ' + std::to_string(at.imag()) + ' ';
    };
    std::string profile = point(0, 0) + "m ";
    for (int arc = 0; arc < kArcs; ++arc)
        profile += point(arc, handle) + point(arc + 1, -handle) + point(arc + 1, 0) + "c ";
    return RevolveParams().RevolveArt(*NewOutline({profile + 'z'}));
}

// The real program on a screen of 1920 by 1080, which a grid of rings fills.
class Rings : public MappedPictures {
public:
    Rings(int columns, int rows, bool hasArt)
    {
        SetUp();
        screen->Resize({1920, 1080}, false);
        KeepScriptRunning();
        // A ring reaches cell / 3 + cell / 6 from its centre, so it is just as wide as its cell.
        const float cell = 1700.f / static_cast<float>(columns);
        ShowAlone(NewRing(cell / 3, cell / 6), kShadePhong);
        ChooseViewType(kViewNameWireframe);
        if (hasArt)
            MapPaths(kRasterRGB);
        // Starts at 1 because the ring that is cloned counts as well.
        for (int index = 1; index < columns * rows; ++index) {
            Matrix4 place;
            place.RotateX(60);
            place.Translate((index % columns - columns / 2) * cell, (index / columns - rows / 2) * cell, 0);
            Object3D* const copy = Object(0).Clone();
            copy->SetMatrix(place);
            Doc().scene->AddNewChild(copy);
        }
        ChooseViewType(kViewNameDraft);
    }

private:
    void TestBody() override {}
};

void Turn50000TexturedTriangles(benchmark::State& state)
{
    // 84 rings of 640 triangles make 53,760.
    Rings program(12, 7, true);
    for (ViewAngles angles = StandardViewAngles[6]; auto _ : state) {
        angles.horizontal += 1;
        program.Doc().ApplyPreset(50, angles, 0);
        UpdateWindow(program.Doc().viewHandle);
    }
    program.SavePicture("draft-rings");
}
BENCHMARK(Turn50000TexturedTriangles)->Iterations(30)->Unit(benchmark::kMillisecond);

void Build500Solids(benchmark::State& state)
{
    Rings program(25, 20, false);
    for (auto _ : state) {
        program.Doc().DoCommand(new DocumentChangeNotice);
        UpdateWindow(program.Doc().viewHandle);
    }
}
BENCHMARK(Build500Solids)->Iterations(10)->Unit(benchmark::kMillisecond);

void MoveOneOf500(benchmark::State& state)
{
    Rings program(25, 20, false);
    // The selection is made before the clock starts. Each round then gives the same step of 1
    // along x.
    program.Object(0).Select(1, 0);
    program.Doc().scene->ChildSelectionChanged(0, nullptr);
    program.Doc().DoCommand(program.Doc().NewCommand<SelectCommand>());
    Matrix4 step;
    step.Translate(1, 0, 0);
    for (auto _ : state) {
        program.Doc().DoCommand(program.Doc().NewCommand<TransformCommand>(*program.Doc().scene, step, false, false));
        UpdateWindow(program.Doc().viewHandle);
    }
}
BENCHMARK(MoveOneOf500)->Iterations(30)->Unit(benchmark::kMillisecond);

} // namespace
