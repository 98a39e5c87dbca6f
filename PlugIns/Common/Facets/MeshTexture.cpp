#include "PlugIns/Common/Facets/MeshTexture.h"

#include "PlugIns/Common/Facets/Curves.h"
#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"

#include <algorithm>
#include <numeric>

static float LengthOf(const std::array<ZVPoint3D, 4>& curve)
{
    float length = 0;
    for (size_t i = 1; i < curve.size(); ++i)
        length += std::sqrt(Dot(curve[i] - curve[i - 1], curve[i] - curve[i - 1]));
    return length;
}

std::array<std::vector<float>, 2> LengthsOfPatches(const MeshPatches& mesh, const ZVMatrix& transform)
{
    std::array<std::vector<float>, 2> lengths;
    for (const int axis : {0, 1})
        lengths[axis].resize(mesh.counts[axis]);
    for (int32_t column = 0; column < mesh.counts[0]; ++column) {
        for (int32_t row = 0; row < mesh.counts[1]; ++row) {
            PatchPoints points(mesh.At({column, row}));
            for (auto& curve : points.rows) {
                for (ZVPoint3D& point : curve)
                    Host<ZVMatrix4Suite>().TransformPoint(&point, &point, &transform);
            }
            const auto& [first, second, third, last] = points.rows;
            for (size_t i = 0; i < first.size(); ++i) {
                lengths[0][column] = std::max(lengths[0][column], LengthOf({first[i], second[i], third[i], last[i]}));
                lengths[1][row] = std::max(lengths[1][row], LengthOf(points.rows[i]));
            }
        }
    }
    return lengths;
}

std::vector<TextureRun> ShareTexture(std::span<const float> lengths)
{
    constexpr float kTiny = 1 / 16.f, kAlike = 0.9f;
    const float total = std::accumulate(lengths.begin(), lengths.end(), 0.f);
    const auto count = static_cast<int32_t>(lengths.size());
    if (!(total > 0 && std::isfinite(total)))
        return {{0, count, 0, 1}};
    std::vector<TextureRun> runs;
    for (int32_t patch = 0; patch < count; ++patch) {
        const float share = lengths[patch] / total, start = runs.empty() ? 0 : runs.back().end;
        const float before =
            runs.empty() ? 0 : (start - runs.back().start) / static_cast<float>(patch - runs.back().firstPatch);
        const bool isAlike = std::min(share, before) >= kAlike * std::max(share, before);
        if (runs.empty() || !(isAlike || start + share - runs.back().start <= kTiny))
            runs.push_back({patch, patch, start, start});
        runs.back().endPatch = patch + 1;
        runs.back().end = start + share;
    }
    runs.back().end = 1; // whatever rounding has left
    return runs;
}

MeshTexture::MeshTexture(const MeshPatches& mesh)
{
    const auto lengths = LengthsOfPatches(mesh);
    for (const int axis : {0, 1}) {
        runs[axis] = ShareTexture(lengths[axis]);
        for (const auto& [firstPatch, endPatch, start, end] : runs[axis]) {
            for (int32_t patch = firstPatch; patch < endPatch; ++patch)
                borders[axis].push_back(std::lerp(
                    start, end, static_cast<float>(patch - firstPatch) / static_cast<float>(endPatch - firstPatch)));
        }
        borders[axis].push_back(1);
    }
}

std::vector<MeshTexture::Part> MeshTexture::Parts() const
{
    std::vector<Part> parts;
    for (const TextureRun& row : runs[1]) {
        for (const TextureRun& column : runs[0])
            parts.push_back({{static_cast<float>(column.firstPatch), static_cast<float>(row.firstPatch),
                              static_cast<float>(column.endPatch), static_cast<float>(row.endPatch)},
                             {column.start, row.start, column.end, row.end}});
    }
    return parts;
}

ZVPoint2D MeshTexture::At(const MeshPatches::Place& place, float s, float t) const
{
    const auto along = [&](int axis, float inPatch) {
        const float* const border = &borders[axis][place[axis]];
        return std::lerp(border[0], border[1], inPatch);
    };
    return {along(0, s), along(1, t)};
}
