/*
 * Lets plug-ins create pictures, read and write their data, and take over the mapping of pictures
 * onto surfaces. Two procedures set by a plug-in are kept in static variables; the renderer's own
 * hooks, RasterMapProc and RasterForgetProc, then point to wrappers here that call them and catch
 * what they throw. Pixel rows are copied through Rows, which clips each request to the rows
 * actually allocated. A plug-in sets bounds and row bytes before it writes rows, because the block
 * is allocated at the first write.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/PlugIn/Core/KVExceptions.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/RasterPixels.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <span>

// Both are called without a null test. That holds because the hooks lead to the wrappers only
// while the procedure is set, so each pair must be changed together.
static ZVRasterMapProc plugInMapProc = nullptr;
static ZVRasterForgetProc plugInForgetProc = nullptr;

// True only if the procedure returns 0. An exception is recorded under a name and counts as a
// failure, so it does not travel on into the renderer.
static bool Maps(RasterArt& art, RasterArt& warped, const Surface3D& surface, const Camera& camera, Scene3D& scene)
{
    try {
        return plugInMapProc(ToFace(&art), ToFace(&warped), ToFace(&surface), ToFace(&camera), ToFace(&scene)) == 0;
    } catch (...) {
        KVNameException("The plug-in that maps pictures");
        return false;
    }
}

// A picture that could not be drawn would come out black, so the rendering fails.
static void MapThroughPlugIn(RasterArt& art, RasterArt& warped, ArtSurface& surface, const Camera& camera,
                             Scene3D& scene)
{
    // The procedure works on a Surface3D. For any other ArtSurface the cast gives null, nothing is
    // mapped, and that is not held to be a failure.
    const auto* const ofSolid = dynamic_cast<Surface3D*>(&surface);
    const bool hasFailed = ofSolid && !Maps(art, warped, *ofSolid, camera, scene);
    // The procedure tells only that it failed, so polling the progress decides between a cancel by
    // the user and want of memory. The failure is raised here, outside the try block in Maps,
    // whose catch would otherwise swallow it if it were thrown.
    if (hasFailed && GetScratchLevel() != 0)
        RaiseFailure(__FILE__, __LINE__, userInterface->ProgressPollCancel() ? kFailUserCancel : kFailOutOfMemory);
}

static void ForgetThroughPlugIn(const Scene3D& scene)
{
    const ScratchSuspension outsideAnyTrap; // a scene goes without failing
    try {
        plugInForgetProc(ToFace(&scene));
    } catch (...) {
        KVNameException("The plug-in that maps pictures");
    }
}

// Access through declval yields a reference type; stripping it leaves the plain type of the field,
// such as Rect2D for `bounds`.
template<auto field>
using DataField = std::remove_cvref_t<decltype(std::declval<RasterData>().*field)>;

template<auto field>
static constexpr auto kDataGetter = Slot([](RasterArt& art, DataField<field>& value) {
    // A picture without data yields an empty value, a null pointer for `pixels` and 0 for numbers,
    // so the caller's variable is always written.
    value = art.raster ? art.raster->*field : DataField<field>();
});

// Value is the field's own type unless another is named, as for the bounds, which arrive by const
// reference. Without data the call has no effect.
template<auto field, class Value = DataField<field>>
static constexpr auto kDataSetter = Slot([](RasterArt& art, Value value) {
    if (art.raster)
        art.raster->*field = value;
});

static std::span<uint8_t> Rows(const RasterData* data, int32_t first, int32_t end)
{
    // With 30 rows allocated, a request for 10 to 50 gives 20 rows, and one starting at 30 gives
    // none. A negative start is not clipped but yields nothing at all.
    const int32_t count = data && first >= 0 ? std::min(end, AllocatedRows(*data)) - first : 0;
    if (count <= 0)
        return {};
    // Widened to size_t so that the products below are not computed in 32 bits.
    const size_t rowBytes = data->rowBytes;
    return {data->pixels + first * rowBytes, count * rowBytes};
}

const ZVRasterTable kZVRasterTable = {
    .RasterSetCurrent =
        [](ZVRasterMapProc procedure) {
            // A null procedure also clears the hook, which takes the plug-in out of the rendering
            // again.
            plugInMapProc = procedure;
            RasterMapProc = procedure ? MapThroughPlugIn : nullptr;
        },
    .RasterNew = Slot([] {
        std::unique_ptr<RasterArt> art(new RasterArt);
        // Ownership passes to the plug-in only when the data is there too; otherwise the
        // unique_ptr deletes the art.
        return art && ResetRasterData(*art) ? art.release() : nullptr;
    }),
    .RasterDispose = Slot([](RasterArt* art) { delete art; }),
    .RasterGetBounds = kDataGetter<&RasterData::bounds>,
    .RasterGetPixels = kDataGetter<&RasterData::pixels>,
    .RasterGetRowBytes = kDataGetter<&RasterData::rowBytes>,
    .RasterGetDepth = kDataGetter<&RasterData::colourMode>,
    .RasterGetChannels = kDataGetter<&RasterData::bitsPerPixel>,
    .RasterSetBounds = kDataSetter<&RasterData::bounds, const Rect2D&>,
    .RasterSetPixels = Slot([](RasterArt& art, uint8_t* pixels) {
        // Setting the same block again must do nothing, as FreeBits would release the very pixels
        // about to be stored. The picture keeps the pointer itself, and AllocatedRows later asks
        // GetBlockSize about it, so it has to be a block that function can measure.
        if (art.raster && art.raster->pixels != pixels) {
            art.raster->FreeBits();
            art.raster->pixels = pixels;
        }
    }),
    .RasterSetRowBytes = kDataSetter<&RasterData::rowBytes>,
    .RasterSetDepth = kDataSetter<&RasterData::colourMode>,
    .RasterSetChannels = kDataSetter<&RasterData::bitsPerPixel>,
    .RasterGetArtBounds = Slot([](RasterArt& art, Point2D& min, Point2D& max) {
        Rect2D bounds;
        art.GetBounds(bounds, false, nullptr);
        min = bounds.MinCorner();
        max = bounds.MaxCorner();
    }),
    .RasterGetPlacement = Slot([](RasterArt& art, Point2D& a, Point2D& b) {
        a = art.placement[0];
        b = art.placement[1];
    }),
    .RasterGetRows = Slot([](RasterArt& art, int32_t first, int32_t end, uint8_t& buffer) {
        // Rows are packed from the start of the buffer, beginning with row `first`. Where the
        // request is clipped, the rest of the buffer stays as it was.
        std::ranges::copy(Rows(art.raster, first, end), &buffer);
    }),
    .RasterSetRows = Slot([](RasterArt& art, int32_t first, int32_t end, const uint8_t& buffer) {
        // The first write allocates the whole block filled with 0, so rows not yet written read as
        // zeros.
        if (!art.raster || !EnsurePixels(*art.raster, 0))
            return false;
        const std::span<uint8_t> rows = Rows(art.raster, first, end);
        // Copies as many bytes as the clipped range has, so true can also mean that only some
        // rows, or none, were in range.
        std::copy_n(&buffer, rows.size(), rows.data());
        return true;
    }),
    .RasterGetOutline = Slot([](RasterArt& art, ZVPath2D*& outline) { outline = ToFace(art.mapOutline); }),
    .RasterGetMatrix = Slot([](RasterArt& art, Matrix4& matrix) { matrix = art.imageMatrix; }),
    .RasterSetMatrix = Slot([](RasterArt& art, const Matrix4& matrix) { art.imageMatrix = matrix; }),
    .RasterGetWord57 = Slot([](RasterArt& art, int32_t& kind) { kind = art.imageKind; }),
    .RasterSetWord57 = kSetter<RasterArt, &RasterArt::imageKind>,
    .RasterGetResolution = Slot([](RasterArt& art, int32_t& resolution) { resolution = art.resolution; }),
    .RasterSetResolution = kSetter<RasterArt, &RasterArt::resolution>,
    .RasterResetPixels = Slot([](RasterArt& art) { ResetRasterData(art); }),
    .RasterSetForget =
        [](ZVRasterForgetProc procedure) {
            // Set and cleared in the same way as the mapping procedure, but independently of it.
            plugInForgetProc = procedure;
            RasterForgetProc = procedure ? ForgetThroughPlugIn : nullptr;
        },
};
