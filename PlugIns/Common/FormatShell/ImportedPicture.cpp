/*
 * Places a picture of a given shape in the host's document as raster art and takes its pixels in
 * strips of rows. Create makes the art, then gives it its record and matrix; StoreRows needs that
 * art, so it may only follow a Create that answered 0. Until Keep clears the pointer the
 * destructor disposes of the art, so an import that fails halfway leaves none behind.
 */
#include "PlugIns/Common/FormatShell/ImportedPicture.h"

#include "PlugIns/Common/HostSuites.h"

#include <algorithm>

constexpr int16_t kPlaceInside = 3;
constexpr int16_t kBitmapFlag = 2;
enum ColorSpace : int16_t { kGraySpace, kRGBSpace, kCMYKSpace };

static LMRasterRecord RecordOf(const PictureShape& shape)
{
    return {
        .flags = shape.kind == PixelKind::kBitmap ? kBitmapFlag : int16_t{0},
        .right = static_cast<int32_t>(shape.width),
        .bottom = static_cast<int32_t>(shape.height),
        .byteWidth = static_cast<int32_t>(shape.RowBytes()),
        .colorSpace = shape.kind == PixelKind::kCMYK  ? kCMYKSpace
                      : shape.kind == PixelKind::kRGB ? kRGBSpace
                                                      : kGraySpace,
        .bitsPerPixel = static_cast<int16_t>(shape.kind),
    };
}

// Zero and negative values fail here as well, so PointsPerPixel never divides by them.
static bool CanBeMeant(int32_t resolution)
{
    constexpr int32_t kUnknown = 1 * kFixedOne;    // as programs write it that know of none
    constexpr int32_t kFinest = 20000 * kFixedOne; // beyond all scanners and typesetters
    return resolution > kUnknown && resolution <= kFinest;
}

static int32_t PointsPerPixel(int32_t resolution, int32_t ofOtherSide)
{
    const int32_t meant = CanBeMeant(resolution)    ? resolution
                          : CanBeMeant(ofOtherSide) ? ofOtherSide
                                                    : kDefaultResolution;
    return Host<LMFixedMathSuite>().FixedDivide(kDefaultResolution, meant);
}

// In whole pixels, and no more of them than a fixed number holds.
static int32_t HalfOf(uint32_t side)
{
    // The whole part of a 16.16 number ends at 32767, so the half is capped before it is scaled:
    // 101 gives 50, 100000 gives 32767.
    return static_cast<int32_t>(std::min<uint32_t>(side / 2, INT16_MAX)) * kFixedOne;
}

// A picture 200 pixels wide at 144 per inch gets a = 72 / 144 = 0.5 and tx = 0.5 * -100 = -50
// points, so it reaches from -50 to 50.
static LMFixedMatrix CentringMatrix(const PictureShape& shape)
{
    const int32_t across = PointsPerPixel(shape.horizontalResolution, shape.verticalResolution);
    const int32_t down = PointsPerPixel(shape.verticalResolution, shape.horizontalResolution);
    return {
        .a = across,
        .d = down,
        .tx = Host<LMFixedMathSuite>().FixedMultiply(across, -HalfOf(shape.width)),
        .ty = Host<LMFixedMathSuite>().FixedMultiply(down, HalfOf(shape.height)),
    };
}

ImportedPicture::~ImportedPicture()
{
    if (art)
        Host<LMArtSuite>().DisposeArt(art);
}

KVErr ImportedPicture::Create()
{
    ZVObject* group = nullptr;
    if (const KVErr error = Host<LMArtSuite>().GetInsertionGroup(nullptr, &group))
        return error;
    if (const KVErr error = Host<LMArtSuite>().NewRasterArt(kLMRasterArt, kPlaceInside, group, &art))
        return error;
    // The art exists from here on; when a later step fails, the destructor takes it out.
    const LMRasterRecord record = RecordOf(shape);
    if (const KVErr error = Host<LMRasterSuite>().SetRasterInfo(art, &record))
        return error;
    const LMFixedMatrix matrix = CentringMatrix(shape);
    return Host<LMRasterSuite>().SetRasterMatrix(art, &matrix);
}

KVErr ImportedPicture::StoreRows(uint32_t first, uint32_t count, uint8_t* rows)
{
    // `bottom` is exclusive: first 16 and count 8 mean rows 16 to 23, and `rows` begins with row
    // 16.
    const LMSlice slice = {
        .top = static_cast<int32_t>(first),
        .bottom = static_cast<int32_t>(first + count),
        .right = static_cast<int32_t>(shape.width),
        .back = shape.Channels(),
    };
    const LMTile tile = {rows, slice, static_cast<int32_t>(shape.RowBytes()), shape.Channels()};
    return Host<LMRasterSuite>().SetRasterTile(art, &slice, &tile, &slice);
}
