/*
 * Times the saving, reading and scanning of documents and artwork, with throughput in bytes.
 * AddMeshes and AddPaths build the contents, which are turned into text before the timed loops of
 * the reading and scanning benchmarks. Several loops also check that the work succeeded or that
 * the count of objects survived, so a fast but failed read doesn't pass for a result.
 */
#include "App/IO/Export/WriteArtwork.h"
#include "App/IO/Import/LineamIO.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/FileFixtures.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <sstream>

namespace {

// As in the program, the pools serve while it runs.
[[maybe_unused]] const bool usesPools = (PoolsEnabled = 1);

// A mesh of side 30 also carries 29 squares of art along its diagonal; one of side 1 carries none.
PatMesh* NewWavyMesh(int32_t side)
{
    PatMesh* const mesh = new PatMesh;
    mesh->CreatePatches(side, side, false, false, 0);
    for (BezierPatch* patch : mesh->Patches())
        for (int row = 0; row < BezierPatch::kOrder; ++row)
            for (int column = 0; column < BezierPatch::kOrder; ++column) {
                // The height depends on the place alone, so control points of neighbouring patches
                // that share a place also share a height, and the surface has no gaps.
                const Point2D place = (patch->paramOrigin + Point2D(row, column) * (1 / 3.0f)) * 10.0f;
                patch->ControlPoint(row, column) = {place.x, place.y, std::sin(place.x) * std::cos(place.y)};
            }
    for (int32_t i = 0; i < side - 1; ++i)
        mesh->AddArtB(NewSquare(i + 0.25f, i + 0.5f, 1), 0);
    return mesh;
}

void AddMeshes(Document3D& document, int64_t count)
{
    document.attributes.AppendNew(new PaintAttribute);
    while (count-- > 0) {
        GObject* const solid = new GObject;
        solid->AddSurface(NewWavyMesh(30));
        document.scene.AddNewChild(solid);
    }
}

void AddPaths(Drawing2D& drawing, int64_t count, int64_t colors)
{
    for (int64_t i = 0; i < count; ++i) {
        // The remainder is taken before the division: with 1000 colours, path 1 gets 7919 % 1000 =
        // 919, and so 0.01 + 919 / 2500 = 0.3776. Neighbouring paths thus differ in colour, while
        // the number of colours stays bounded. It must not be 0.
        const ColorValue color = ColorValue::Process(0.01f + i * 7919 % colors / 2500.0f, 0.5f, 0, 0);
        // 611 and 797 have no common factor, so a position comes back only after 611 * 797 =
        // 486967 paths, more than any benchmark here adds.
        drawing.Add(NewSquare(i % 611 + 0.123f, i % 797 + 0.456f), drawing.attributes.AddForColor(color));
    }
}

void SaveMeshes(benchmark::State& state)
{
    Document3D document;
    AddMeshes(document, state.range(0));
    const TemporaryFolder folder;
    const auto write = [&](FileDraft& draft) {
        OStrm3D stream(draft.Open(kTextStream), kVersionZV3F);
        return FailureTrap::Run([&] { WriteNativeDocument(stream, document.Parts()); });
    };
    // A result other than zero means failure. Each round writes the same document to the same file
    // again.
    for (auto _ : state)
        if (WriteWholeFile(FileSpec(folder.Program("meshes.vsc").c_str()), write))
            state.SkipWithError("the file was not written");
    // All rounds write the same bytes, so the size of the last file stands for each of them.
    state.SetBytesProcessed(state.iterations() * std::filesystem::file_size(folder.Real("meshes.vsc")));
}
BENCHMARK(SaveMeshes)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond);

std::string TextOfMeshes(int64_t count)
{
    Document3D document;
    AddMeshes(document, count);
    return document.Write(kVersionZV3F);
}

void ReadMeshes(benchmark::State& state)
{
    const std::string text = TextOfMeshes(state.range(0));
    // The document belongs to the if statement, so its destruction is timed with the reading. A
    // failed read skips the count.
    for (auto _ : state)
        if (Document3D document; document.Read(text) || document.scene.children.Count() != state.range(0))
            state.SkipWithError("meshes were lost");
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(ReadMeshes)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond);

void ReadSmallObjects(benchmark::State& state)
{
    Document3D written;
    written.attributes.AppendNew(new PaintAttribute);
    for (int64_t i = 0; i < state.range(0); ++i) {
        GObject* const solid = new GObject;
        // One patch without art for each solid, so the cost of the objects themselves outweighs
        // that of their geometry.
        solid->AddSurface(NewWavyMesh(1));
        written.scene.AddNewChild(solid);
    }
    const std::string text = written.Write(kVersionZV3F);
    for (auto _ : state)
        Document3D().Read(text);
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(ReadSmallObjects)->Arg(10'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

std::string TextOfPaths(int64_t count)
{
    Drawing2D drawing;
    // One colour for every hundred paths. A count from 1 to 99 would give 0 colours and a
    // remainder by zero in AddPaths.
    AddPaths(drawing, count, count / 100);
    return drawing.WriteBody();
}

void ReadPaths(benchmark::State& state)
{
    const std::string text = TextOfPaths(state.range(0));
    for (auto _ : state)
        if (Drawing2D drawing; drawing.Read(text) || drawing.art->Count() != state.range(0))
            state.SkipWithError("paths were lost");
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(ReadPaths)->Arg(100'000)->Arg(200'000)->Unit(benchmark::kMillisecond);

// Copy and paste, of so many megabytes.
void ThroughMemory(benchmark::State& state)
{
    // Only a rough measure to choose the number of paths, 150000 for an argument of 20. The
    // throughput comes from the real size of each block.
    constexpr int64_t kPathsOfMegabyte = 7'500;
    Drawing2D drawing;
    AddPaths(drawing, state.range(0) * kPathsOfMegabyte, 1'000);
    int64_t bytes = 0;
    for (auto _ : state) {
        // The block starts empty and movable, so it can grow under the same handle while the
        // artwork is written to it.
        const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
        WriteArtListAsEps(*drawing.art, drawing.attributes, false, {}, block);
        Drawing2D pasted;
        LineamIO().Import(pasted.attributes, pasted.art, *FileSpec::OpenInputStream(block), kImportCheckHeader);
        if (pasted.art->Count() != drawing.art->Count())
            state.SkipWithError("paths were lost");
        // The size has to be read before the block is freed.
        bytes += GlobalSize(block);
        GlobalFree(block);
    }
    // The bytes are already summed over the rounds, so they aren't multiplied by the iterations as
    // elsewhere.
    state.SetBytesProcessed(bytes);
}
BENCHMARK(ThroughMemory)->Arg(20)->Arg(40)->Unit(benchmark::kMillisecond);

// Takes a temporary of either scanner class, as both offer the same calls. Numbers are also
// converted, as a real reader would do, and DoNotOptimize keeps the compiler from dropping the
// unused result.
template<class AnyScanner>
void ScanToEnd(AnyScanner&& scanner)
{
    for (int token = scanner.NextToken(); token != kTokenEnd; token = scanner.NextToken())
        if (IsNumber(token))
            benchmark::DoNotOptimize(scanner.TokenToFloat());
}

void ScanArtwork(benchmark::State& state)
{
    std::istringstream stream(TextOfPaths(100'000));
    for (auto _ : state)
        ScanToEnd(TextScanner(stream.seekg(0)));
    // The view gives the length from the stream's own buffer, without copying the text.
    state.SetBytesProcessed(state.iterations() * stream.view().size());
}
BENCHMARK(ScanArtwork)->Unit(benchmark::kMillisecond);

void ScanDocument(benchmark::State& state)
{
    const std::string text = TextOfMeshes(20);
    // The reader takes over its stream, so each round makes a new one, and the copying of the text
    // into it is part of the time.
    for (auto _ : state)
        ScanToEnd(NativeReader(std::make_unique<std::istringstream>(text)));
    state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(ScanDocument)->Unit(benchmark::kMillisecond);

} // namespace
