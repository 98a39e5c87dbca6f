#include "Fonts/FontLibraryLock.h"
#include "Fonts/FontTrap.h"
#include "Fonts/Server/GlyphCache.h"
#include "Fonts/Server/PostScriptText.h"
#include "Fonts/Server/ShowText.h"
#include "Graphics/PVX.h"

#include <utility>

// Text for the ports of the graphics library: hinted images of one bit, and outlines for text that is large or smooth.

// The cache is by font and matrix, so the library makes no instances of a font at one size.
struct SBFontInstance {};

namespace {

constexpr double kLargestImageSize = 256; // pixels to the em; beyond it, hints no longer show and images are costly

// False when it covers nothing of the clip.
bool PlaceImage(const GlyphImage& image, const FontPoint& origin, const PVXRect16& clip, PVXGlyphEntry& entry)
{
    const double left = std::floor(origin.x + 0.5) + image.left, top = std::floor(origin.y + 0.5) + image.top;
    const PVXGlyphMap& map = image.Map();
    if (map.height == 0 || !(left < clip.x1 && top < clip.y1 && left + map.rowBytes * 8 > clip.x0 &&
                             top + map.height > clip.y0 && left >= INT16_MIN && top >= INT16_MIN))
        return false;
    entry = {static_cast<int16_t>(left), static_cast<int16_t>(top), &map};
    return true;
}

int32_t RasterShow(void** glyphLock, const PVXShowRecord* record, const PVXMatrix* matrix, const PVXRect16* clip,
                   int32_t* count, PVXGlyphEntry* entries, PVXPoint* position, uint32_t flags, int32_t, int32_t,
                   int32_t)
{
    const ShowText text(*record);
    const FontMatrix toDevice = ToFontMatrix(*matrix).After(FromEms(record->fontMatrix));
    const size_t room = std::exchange(*count, 0);
    *glyphLock = nullptr;
    if ((flags & kPVXRasterShowAntiAlias) || !(toDevice.Size() <= kLargestImageSize) || toDevice.Determinant() == 0)
        return kPVXGlyphsTooLarge;
    if (text.Length() > room) {
        *count = static_cast<int32_t>(text.Length());
        return kPVXGlyphsNeedRoom;
    }

    const FontLibraryLock lock;
    GlyphCache& cache = GlyphCache::OfLibrary();
    cache.Hold();
    *glyphLock = &cache;
    const FontMatrix toPixels = FontMatrix{1, 0, 0, -1}.After(toDevice);
    const FontPoint offset = ToFontMatrix(*matrix).Map(text.Offset());
    FontPoint pen = ToFontPoint(*position);
    for (size_t i = 0; i < text.Length(); ++i) {
        const GlyphImage* image = nullptr;
        Trapped([&] { image = cache.Find(text.Font(), text.GlyphAt(i), toPixels); });
        if (!image)
            return kPVXGlyphsTooLarge;
        *count += PlaceImage(*image, pen + offset, *clip, entries[*count]);
        pen = pen + toDevice.Map({image->advance, 0});
    }
    if (flags & kPVXRasterShowAdvance)
        *position = ToFixedPoint(pen);
    return kPVXGlyphs1;
}

void ReleaseShowGlyphMaps(void* glyphLock, const PVXShowRecord*)
{
    const FontLibraryLock lock;
    if (glyphLock)
        static_cast<GlyphCache*>(glyphLock)->Release();
}

// The iterator holds all there is, so it stands for the glyphs too.
void NewShowOutlineIter(const PVXShowRecord* record, PVXPoint* position, void** iterator, void** glyphs)
{
    const FontLibraryLock lock;
    *iterator = *glyphs = nullptr;
    Trapped([&] {
        FontPoint pen = ToFontPoint(*position);
        *iterator = *glyphs = new SBOutlineIter{ShowText(*record).Outlines({}, pen)};
        *position = ToFixedPoint(pen);
    });
}

void ShowOutlineToPath(PVXPort* port, void* iterator, uint32_t)
{
    PVXPoint p[3];
    while (const int32_t kind = SBNextOutlineSegment(static_cast<SBOutlineIter*>(iterator), p)) {
        if (kind == kSBMoveTo)
            PVXMoveTo(port, &p[0]);
        else if (kind == kSBLineTo)
            PVXLineTo(port, &p[0]);
        else if (kind == kSBCurveTo)
            PVXCurveTo(port, &p[0], &p[1], &p[2]);
        else
            PVXClosePath(port);
    }
}

void DeleteShowOutlineIter(const PVXShowRecord*, void* iterator, void*)
{
    SBDeleteOutlineIter(static_cast<SBOutlineIter*>(iterator));
}

} // namespace

void SBDeleteFontInstance(SBFontInstance* instance)
{
    delete instance;
}

const SBFontServer* SBGetPVXFontServer()
{
    static constexpr SBFontServer server = {
        .RasterShow = RasterShow,
        .ReleaseShowGlyphMaps = ReleaseShowGlyphMaps,
        .CopyShow = CopyShow,
        .PSShow = PSShow,
        .ShowBounds = nullptr, // no port calls these two
        .GDIShow = nullptr,
        .NewShowOutlineIter = NewShowOutlineIter,
        .ShowOutlineToPath = ShowOutlineToPath,
        .DeleteShowOutlineIter = DeleteShowOutlineIter,
    };
    return &server;
}
