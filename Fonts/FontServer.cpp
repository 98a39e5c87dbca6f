#include "Fonts/Glyphs.h"
#include "Graphics/PVX.h"

// Text for the ports of the graphics library. At every size it is drawn from its outlines, so there are no glyph maps
// and no instances of a font at one size.

struct SBFontInstance {};

void SBDeleteFontInstance(SBFontInstance* instance)
{
    delete instance;
}

static int32_t RasterShow(void** glyphLock, const PVXShowRecord*, const PVXMatrix*, const PVXRect16*, int32_t* count,
                          PVXGlyphEntry*, PVXPoint*, uint32_t, int32_t, int32_t, int32_t)
{
    *glyphLock = nullptr;
    *count = 0;
    return kPVXGlyphsTooLarge;
}

// The position is in user space, and moves to the end of the text.
static SBOutlineIter* OutlinesOf(const PVXShowRecord& record, PVXPoint& position)
{
    auto* const font = static_cast<SBFont*>(record.font);
    int32_t count = record.byteLength;
    std::vector<SBGlyph> glyphs(record.byteLength);
    if (SBGetGlyphIDs(font, static_cast<const uint8_t*>(record.glyphs), count,
                      static_cast<SBEncoding*>(record.encoding), false, glyphs.data(), &count) != 0 ||
        SBGetGlyphLocations(font, glyphs.data(), count, record.fontMatrix, nullptr) != 0)
        return nullptr;

    const FontPoint offset = ToFontPoint({record.fontOffset[0], record.fontOffset[1]});
    FontPoint pen = ToFontPoint(position);
    for (SBGlyph& glyph : glyphs) {
        glyph.location = ToFixedPoint(pen + offset);
        pen = pen + ToFontPoint(glyph.advance);
    }
    position = ToFixedPoint(pen);
    return SBCreateOutlineIter(font, record.fontMatrix, nullptr, glyphs.data(), count, 0);
}

static void ShowOutlineToPath(PVXPort* port, void* iterator, uint32_t)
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

const SBFontServer* SBGetPVXFontServer()
{
    static const SBFontServer server = [] {
        SBFontServer procs = {};
        procs.RasterShow = RasterShow;
        procs.ReleaseShowGlyphMaps = [](void*, const PVXShowRecord*) {};
        procs.NewShowOutlineIter = [](const PVXShowRecord* record, PVXPoint* position, void** iterator, void** glyphs) {
            *iterator = *glyphs = OutlinesOf(*record, *position); // the iterator holds all there is
        };
        procs.ShowOutlineToPath = ShowOutlineToPath;
        procs.DeleteShowOutlineIter = [](const PVXShowRecord*, void* iterator, void*) {
            SBDeleteOutlineIter(static_cast<SBOutlineIter*>(iterator));
        };
        return procs;
    }();
    return &server;
}
