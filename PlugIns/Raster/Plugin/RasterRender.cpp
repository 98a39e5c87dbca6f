/*
 * Turns a host scene into one picture: a library renderer gets a camera made from the host's,
 * SceneExport hands it the scene, and the finished rows are copied into the host's pixels.
 * RenderScene is the way in and sets up the progress and the RowCopier; Run then attaches the row,
 * makes the cache, camera and renderer, exports and renders, in that order. During the render the
 * library calls back into the RowCopier for its rows, where a cancel is noticed. The context comes
 * from the caller, who may use it for further renders.
 */
#include "PlugIns/Raster/Plugin/RasterRender.h"

#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Raster/Plugin/SceneExport.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <bit>
#include <cstring>
#include <numbers>

namespace {

constexpr float kHither = 10, kYon = 100000;
constexpr int64_t kMostKeptTexels = 1 << 25; // 128 MB

// In perspective, depths are the coarser the nearer this plane is: from far away, what pierces a surface would have the
// edge of a saw. It still keeps well off the scene, as coordinates on a surface grow towards it. In parallel projection
// the eye could stand anywhere, and the plane lies before all of the scene, behind the eye if it must.
float HitherBefore(ZVObject* scene, const ZVPoint3D& eye, const ZVPoint3D& aim, bool isPerspective)
{
    constexpr float kShare = 0.25f;
    ZVBox3D box;
    Objects().object3D->Object3DGetBounds(scene, &box);
    const ZVPoint3D ahead = Normalized(aim - eye), min = box.min - eye, max = box.max - eye;
    // The least depth of the box along the line of sight, without a walk over its corners: on each
    // axis the smaller product is the nearest corner's share. Looking along -z at a box from z
    // -300 to -100, the products are 300 and 100, and the depth is 100.
    const float nearest = std::min(ahead.x * min.x, ahead.x * max.x) + std::min(ahead.y * min.y, ahead.y * max.y) +
                          std::min(ahead.z * min.z, ahead.z * max.z);
    // A scene that begins at 500 gives 10, one that begins at -200 gives -210, and nothing goes
    // below -100000.
    if (!isPerspective)
        return std::fmax(std::fmin(nearest - kHither, kHither), -kYon);
    // A scene that begins at 1000 gives 250, one at 20 gives 10 and not 5, and the plane never
    // lies beyond 25000.
    return std::fmin(std::fmax(nearest * kShare, kHither), kYon * kShare); // 10 also for what is no number
}

NiCamera CameraFor(const ZVCamera* host, ZVObject* scene, float field)
{
    constexpr double kHalfRadiansPerDegree = std::numbers::pi / 360;
    const auto& cameras = Host<ZVCameraSuite>();
    const auto pointFrom = [&](auto get) {
        ZVPoint3D point;
        get(host, &point);
        return point;
    };
    const ZVPoint3D eye = pointFrom(cameras.GetPosition), aim = pointFrom(cameras.GetDirection);
    int32_t projection = 0;
    cameras.GetProjection(host, &projection);

    NiCamera camera;
    camera.projection = projection == kZVPerspective ? NiProjection::Perspective : NiProjection::Parallel;
    camera.flags = 0;
    camera.eye = std::bit_cast<NiVector>(eye);
    camera.aim = std::bit_cast<NiVector>(aim);
    camera.up = std::bit_cast<NiVector>(pointFrom(cameras.GetUp));
    cameras.GetViewAngle(host, &camera.viewAngle);
    cameras.GetEyeDistance(host, &camera.viewSize);
    camera.viewSize *= field;
    // The picture's width goes with the tangent of half the angle, not with the angle: 90 degrees
    // and a field of 2 make about 126.9 degrees, not 180. At a field of 1 the host's angle stays
    // free of rounding.
    if (field != 1)
        camera.viewAngle =
            float(std::atan(std::tan(camera.viewAngle * kHalfRadiansPerDegree) * field) / kHalfRadiansPerDegree);
    camera.hither = HitherBefore(scene, eye, aim, camera.IsPerspective());
    camera.yon = kYon;
    return camera;
}

// Takes each row that the library has finished to the host.
class RowCopier {
public:
    RowCopier(const ZVRect& window, const HostPixels& target, RenderProgress& progress)
        : window(window),
          target(target),
          progress(progress)
    {
    }

    // False without memory.
    bool Attach(RasterOutputDesc& output)
    {
        // One row serves for the whole image, as the library is given the address of just this
        // buffer. The descriptor then points into the copier, which must neither move nor go away
        // before the render has ended.
        if (!row.Resize(output.width))
            return false;
        rowAddress = row.data();
        output.rows = &rowAddress;
        output.appData = this;
        return true;
    }

    static int32_t RasterOutputBegin(RasterOutputDesc& output)
    {
        static_cast<RowCopier*>(output.appData)->RasterClearRow();
        return 0;
    }

    // Answers 1 once the user has cancelled.
    static int32_t RasterOutputRow(RasterOutputDesc& output, int32_t rowsFinished, int32_t)
    {
        return static_cast<RowCopier*>(output.appData)->Take(rowsFinished) ? 0 : 1;
    }

private:
    void RasterClearRow() { std::ranges::fill(row, NiPixel{0xFF, 0xFF, 0xFF, 0xFF}); }

    bool Take(int32_t y)
    {
        constexpr int32_t kRowsPerStep = 10;
        if (y >= window.top && y < window.bottom) {
            // One call stands for ten rows, made at the window's rows 0, 10, 20 and so on; a
            // window of 25 rows thus counts 30. It comes before the copy, so the row at which a
            // cancel is noticed is not copied.
            if ((y - window.top) % kRowsPerStep == 0 && !progress.Advance(kRowsPerStep))
                return false;
            Copy(target.first + ptrdiff_t(y - window.top) * target.rowBytes);
        }
        // The next row is drawn into the same buffer, so what this one left must go, also for rows
        // outside the window.
        RasterClearRow();
        return true;
    }

    // The window's columns must lie within the row, as the span is not checked. Just the pixels
    // are written; what the target's rows have beyond them stays as it was.
    void Copy(uint8_t* out) const
    {
        using Bytes = std::array<uint8_t, 4>;
        const bool isRedFirst = target.order == HostPixels::ZeroRedGreenBlue;
        for (const NiPixel& pixel : std::span(row).subspan(window.left, WidthOf(window))) {
            const Bytes bytes = isRedFirst ? Bytes{0, pixel.r, pixel.g, pixel.b} : Bytes{pixel.b, pixel.g, pixel.r, 0};
            out = std::ranges::copy(bytes, out).out;
        }
    }

    const ZVRect window;
    const HostPixels target;
    RenderProgress& progress;
    NiArray<NiPixel> row;
    NiPixel* rowAddress = nullptr;
};

// Degenerate geometry is logged like the rest, but is the one failure that answers 0.
int32_t RasterErrorCallback(NiStatus status, intptr_t)
{
    LogStatus(status);
    return NiStatusCode(status) != DEGENERATE_GEOMETRY;
}

int64_t TexelsIn(const NiTableCache& cache)
{
    int64_t count = 0;
    for (const NiTableCache::Entry* entry = cache.entries; entry; entry = entry->next)
        count += int64_t(entry->table->size[0]) * entry->table->size[1];
    return count;
}

// The descriptor is taken by value, since Attach writes this render's row and copier into it; the
// caller's stays as it was.
NiStatus Run(const RenderSubject& subject, RasterOutputDesc output, RowCopier& copier, RenderProgress& progress)
{
    NiTableCache* cache = nullptr;
    if (!copier.Attach(output) || NfTableCacheNew(cache))
        return NO_MEMORY;
    // Owned from here on, so that an early return frees the cache. As it is declared before the
    // renderer, it is also destroyed after it.
    NiOwnedTableCache textures(cache);
    const NiCamera camera = CameraFor(subject.camera, subject.scene, subject.field);
    NiRef<NiRenderer> renderer;
    if (const NiStatus status =
            NfRenderNew(subject.context, NiRendererKind::Scanline, renderer, nullptr, &output, &camera, cache, ""))
        return status;
    NfSetProgressCallbacks(*renderer, RowCopier::RasterOutputBegin, RowCopier::RasterOutputRow, nullptr);

    SceneExport scene(*renderer, subject.camera, subject.field, subject.artSampler,
                      subject.textures ? subject.textures->get() : nullptr, progress);
    if (scene.ExportScene(subject.scene, subject.selectedOnly))
        return NO_MEMORY;
    progress.SceneExported();
    const NiStatus status = NfRender(*renderer);
    LogNumber("Total Polygons Rendered = ", scene.PolygonCount());
    // Not before this point, because the export was given the earlier textures and they are freed
    // by this assignment. Two textures of 4096 by 4096 are just the most that is kept; with one
    // texel more the whole cache goes. After an early return above, the earlier ones stay.
    if (subject.textures)
        *subject.textures = TexelsIn(*cache) <= kMostKeptTexels ? std::move(textures) : nullptr;
    return status;
}

bool IsLackOfMemory(NiStatus status)
{
    constexpr NiStatus kCodes[] = {NO_MEMORY,         NO_SPANS,         NO_EDGE_TRACKERS,
                                   NO_YSORT_ELEMENTS, NO_PASSIVE_EDGES, NO_INSTANCE_MARKERS,
                                   NO_YSORT_MARKERS};
    // The flag is looked for in the whole status, before that is reduced to its code. The
    // library's own pools running out counts as lack of memory too.
    return (status & TERMINATE) || std::ranges::count(kCodes, NiStatusCode(status));
}

} // namespace

NiOwnedContext NewRasterContext()
{
    NiContext* context = nullptr;
    if (const NiStatus status = NfContextNew(context)) {
        LogStatus(status);
        return nullptr;
    }
    NfSetErrorCallback(*context, RasterErrorCallback);
    return NiOwnedContext(context);
}

RenderResult RenderScene(const RenderSubject& subject, const RasterOutputDesc& output, const ZVRect& window,
                         const HostPixels& target)
{
    RenderProgress progress(subject.scene, HeightOf(window));
    RowCopier copier(window, target, progress);
    const NiStatus status = Run(subject, output, copier, progress);
    // Asked before the status, since a cancel also comes out of Run as a failure, and during the
    // export as NO_MEMORY.
    if (progress.IsCancelled())
        return kRenderCancelled;
    if (!status)
        return kRenderDone;
    LogStatus(status);
    return IsLackOfMemory(status) ? kRenderNoMemory : kRenderFailed;
}
