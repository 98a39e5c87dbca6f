/*
 * Divides a texture among the pieces of a mesh by their lengths. LengthsOfPieces cuts each patch
 * into kPieces in both directions and keeps the largest length for each column and row of pieces.
 * ShareTexture joins these into at most 32 runs per axis, and the constructor of MeshTexture
 * derives the borders of single pieces from the runs. Parts and At therefore describe the same
 * mapping, one as boxes, the other point by point.
 */
#include "PlugIns/Common/Facets/MeshTexture.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"

#include <algorithm>
#include <numeric>

constexpr int32_t kPieces = 8; // of a patch, in each direction

// Measures the pieces in s.
static void ExtendPieces(std::span<float, kPieces> lengths, const PatchPoints& patch)
{
    // Both edges and the middle stand for the whole patch. Only larger chords replace what is in
    // `lengths`, so it must come in with zeros or with earlier measurements.
    for (const float t : {0.f, 0.5f, 1.f}) {
        const std::array<ZVPoint3D, 4> curve = patch.CurveAt(t);
        ZVPoint3D from = curve[0];
        for (int32_t piece = 0; piece < kPieces; ++piece) {
            const ZVPoint3D to = EvalBezier3D(curve, static_cast<float>(piece + 1) / kPieces);
            lengths[piece] = std::max(lengths[piece], std::sqrt(Dot(to - from, to - from)));
            from = to;
        }
    }
}

std::array<std::vector<float>, 2> LengthsOfPieces(const MeshPatches& mesh, const ZVMatrix& transform)
{
    std::array<std::vector<float>, 2> lengths;
    for (const int axis : {0, 1})
        lengths[axis].resize(mesh.counts[axis] * kPieces);
    for (int32_t column = 0; column < mesh.counts[0]; ++column) {
        for (int32_t row = 0; row < mesh.counts[1]; ++row) {
            // The transposed copy lets ExtendPieces measure along t with the code for s.
            PatchPoints patch(mesh.At({column, row})), turned = patch;
            for (size_t i = 0; i < patch.rows.size(); ++i) {
                for (size_t j = 0; j < patch.rows.size(); ++j) {
                    Host<ZVMatrix4Suite>().TransformPoint(&patch.rows[i][j], &patch.rows[i][j], &transform);
                    turned.rows[j][i] = patch.rows[i][j];
                }
            }
            // Patches of one column share this slice, and those of one row the next, so the
            // longest piece decides.
            ExtendPieces(std::span<float, kPieces>(&lengths[0][column * kPieces], kPieces), patch);
            ExtendPieces(std::span<float, kPieces>(&lengths[1][row * kPieces], kPieces), turned);
        }
    }
    return lengths;
}

// Takes neighbours together that are alike, or short as long as none loses much of its own share, or `negligible`.
static std::vector<TextureRun> JoinPieces(std::span<const float> lengths, float total, float negligible)
{
    constexpr float kAlike = 0.9f, kShort = 1 / 16.f;
    constexpr float kFair = 0.6f; // of its own share, for the largest piece
    std::vector<TextureRun> runs;
    float largest = 0; // share in the last run
    for (int32_t piece = 0; piece < std::ssize(lengths); ++piece) {
        const float share = lengths[piece] / total;
        const TextureRun last = runs.empty() ? TextureRun{} : runs.back();
        const float before = last.to - last.from, together = before + share;
        // The divisor is at least 1 because there is no last run before the first piece.
        const float mean = before / static_cast<float>(std::max(last.end - last.first, 1));
        const float newMean = together / static_cast<float>(piece + 1 - last.first);
        const bool isAlike = std::min(share, mean) >= kAlike * std::max(share, mean);
        // Shares of 0.01 and 0.03 have a mean of 0.02, above 0.6 * 0.03 = 0.018, so they may join
        // as short ones. With 0.005 and 0.04 the mean of 0.0225 is below 0.024, and only
        // `negligible` can join them.
        const bool isFair = newMean >= kFair * std::max(largest, share);
        // Lengths 1, 1, 2 have shares 0.25, 0.25, 0.5: the second is like the first and joins it,
        // the third starts a run from 0.5 to 1.
        if (runs.empty() || !(isAlike || together <= std::max(isFair ? kShort : 0, negligible))) {
            runs.push_back({piece, piece, last.to, last.to});
            largest = 0;
        }
        largest = std::max(largest, share);
        runs.back().end = piece + 1;
        runs.back().to += share;
    }
    runs.back().to = 1; // whatever rounding has left
    return runs;
}

std::vector<TextureRun> ShareTexture(std::span<const float> lengths)
{
    constexpr size_t kMostRuns = 32;
    constexpr float kPixel = 1 / 256.f; // of a small texture
    const float total = std::accumulate(lengths.begin(), lengths.end(), 0.f);
    // Written so that NaN fails too. An empty list also ends here, which JoinPieces could not
    // take, since it needs a last run.
    if (!(total > 0 && std::isfinite(total)))
        return {{0, static_cast<int32_t>(lengths.size()), 0, 1}};
    // This ends because a limit above the whole sum of shares, about 1, joins everything into one
    // run.
    for (float negligible = kPixel;; negligible *= 2) {
        std::vector<TextureRun> runs = JoinPieces(lengths, total, negligible);
        if (runs.size() <= kMostRuns)
            return runs;
    }
}

MeshTexture::MeshTexture(ZVObject* surface)
{
    if (!HasMappedArt(surface))
        return;
    const auto lengths = LengthsOfPieces(MeshPatches(surface));
    for (const int axis : {0, 1}) {
        runs[axis] = ShareTexture(lengths[axis]);
        for (const auto& [first, end, from, to] : runs[axis]) {
            for (int32_t piece = first; piece < end; ++piece)
                borders[axis].push_back(
                    std::lerp(from, to, static_cast<float>(piece - first) / static_cast<float>(end - first)));
        }
        // Closes the last piece: At reads the border after the one it finds.
        borders[axis].push_back(1);
    }
}

std::vector<MeshTexture::Part> MeshTexture::Parts() const
{
    // In units of patches: piece 12 begins at 1.5, the middle of the second patch.
    const auto inMap = [](int32_t piece) { return static_cast<float>(piece) / kPieces; };
    std::vector<Part> parts;
    for (const TextureRun& row : runs[1]) {
        for (const TextureRun& column : runs[0])
            parts.push_back({{inMap(column.first), inMap(row.first), inMap(column.end), inMap(row.end)},
                             {column.from, row.from, column.to, row.to}});
    }
    return parts;
}

ZVPoint2D MeshTexture::At(const MeshPatches::Place& place, float s, float t) const
{
    if (borders[0].empty())
        return {};
    const auto along = [&](int axis, float inPatch) {
        // At 0.3 this is piece 2, and the point lies 0.4 into it. At 1 the clamp gives piece 7
        // instead of 8, and the point falls on its far border.
        const int32_t piece = std::clamp(static_cast<int32_t>(inPatch * kPieces), 0, kPieces - 1);
        const float* const border = &borders[axis][place[axis] * kPieces + piece];
        return std::lerp(border[0], border[1], inPatch * kPieces - static_cast<float>(piece));
    };
    return {along(0, s), along(1, t)};
}
