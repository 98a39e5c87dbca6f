/*
 * Gives a face's glyphs as outlines in ems and as bitmaps, through two scalers that read the same
 * file in memory. One is set up once at a large size and runs without hints, so reading outlines
 * does not disturb the size of the other, which follows the matrix of the latest image. Both
 * select and fit a glyph before its points are used; for images, measuring and scanning follow in
 * that order.
 */
#include "Fonts/TrueType/TrueTypeGlyphs.h"

#include "Fonts/TrueType/CharacterMap.h"

namespace {

constexpr int32_t kLargestOutlineSize = 16384; // pixels; up to there, one for each unit of the font

void Check(ScalerError error)
{
    if (error)
        RaiseFontError(error);
}

// Between two points off the curve lies one on it. Each parabola is a cubic exactly. Writes at most two segments more
// than there are points, and answers their end.
OutlineSegment* WriteContour(std::span<const ZonePoint> points, double toEms, OutlineSegment* segment)
{
    const auto behind = [&](size_t index) { return index + 1 < points.size() ? index + 1 : 0; };
    const auto place = [&](size_t index) {
        return FontPoint{points[index].current.x * toEms, points[index].current.y * toEms};
    };
    const auto anchorBehind = [&](size_t control) {
        const size_t next = behind(control);
        return points[next].isOnCurve ? place(next) : (place(control) + place(next)) * 0.5;
    };
    // With no point on the curve the search ends at points.size(), which the remainder turns into
    // 0, and the pen starts halfway between points 0 and 1. The contour must not be empty, or the
    // remainder has no value.
    size_t at = (std::ranges::find_if(points, &ZonePoint::isOnCurve) - points.begin()) % points.size();
    FontPoint pen = points[at].isOnCurve ? place(at) : anchorBehind(at);
    *segment++ = {kSBMoveTo, {pen}};
    // Goes round once and ends on the starting point, so the last line or curve back to it is
    // written too.
    for (size_t left = points.size(); left > 0; --left) {
        const bool wasOnCurve = points[at].isOnCurve;
        at = behind(at);
        if (!points[at].isOnCurve) {
            // A pen at 0, a control at 3 and an end at 6 give cubic controls at 2 and 4.
            const FontPoint pull = place(at) * (2 / 3.0), end = anchorBehind(at);
            *segment++ = {kSBCurveTo, {pen * (1 / 3.0) + pull, end * (1 / 3.0) + pull, end}};
            pen = end;
        } else if (wasOnCurve) {
            *segment++ = {kSBLineTo, {pen = place(at)}};
        }
    }
    *segment++ = {kSBClosePath};
    return segment;
}

double AdvanceOf(const ScalerState& scaler)
{
    return double(scaler.advanceWidth) / scaler.unitsPerEm;
}

} // namespace

TrueTypeGlyphs::TrueTypeGlyphs(std::string bytes, std::string_view directory) : file(std::move(bytes))
{
    Open(forOutlines, directory);
    Open(forImages, directory);
    const Fixed size = std::min<int32_t>(forOutlines.unitsPerEm, kLargestOutlineSize) * kFixedOne;
    ScalerSetTransformation(forOutlines, {size, 0, 0, size}); // outlines can do without the font's programs
}

void TrueTypeGlyphs::Open(ScalerState& scaler, std::string_view directory)
{
    ScalerSetUp(scaler);
    // The scaler reads through this address, so the object has to stay where it is.
    Check(ScalerOpenFont(scaler, {this, ReadBytes}, directory));
}

const char* TrueTypeGlyphs::ReadBytes(void* self, uint64_t offset, uint32_t& length, const char* tag, uint32_t)
{
    const std::string& file = static_cast<TrueTypeGlyphs*>(self)->file;
    // Answers a pointer into the file, not a copy, and null for an empty tag or a range that runs
    // past the end.
    return *tag && offset + length <= file.size() ? file.data() + offset : nullptr;
}

uint32_t TrueTypeGlyphs::GlyphOf(char32_t character, uint8_t code) const
{
    const uint32_t glyph =
        LookUpCharacter(forOutlines.tables.GetSfntTable(kCharacterMapTable, TableNeed::required), character, code);
    return glyph < forOutlines.maxProfile.numGlyphs ? glyph : 0;
}

Outline TrueTypeGlyphs::ReadOutline(uint32_t glyph)
{
    Check(ScalerSelectGlyph(forOutlines, glyph));
    Check(ScalerFitGlyph(forOutlines, Hinting::off));
    const Zone& zone = forOutlines.glyph;
    const double toEms = 1 / (FixedToDouble(forOutlines.global.ppem) * kPixel);
    Outline outline = {{}, AdvanceOf(forOutlines)};
    // Room for the most that WriteContour can write, since it writes through a bare pointer: a
    // contour of 4 points takes up to 6 segments. The phantom points belong to no contour.
    outline.segments.resize(zone.points.size() - kPhantomPoints + 2 * zone.contours.size());
    OutlineSegment* end = outline.segments.data();
    for (const ZoneContour& contour : zone.contours) {
        if (contour.end > contour.start) // a point alone is only a mark for hints
            end = WriteContour(zone.PointsOf(contour), toEms, end);
    }
    outline.segments.resize(end - outline.segments.data());
    return outline;
}

bool TrueTypeGlyphs::DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image)
{
    // The size starts empty, which equals no matrix, so the first call sets the transformation.
    if (imageSize != toPixels) {
        imageSize = toPixels;
        ScalerSetTransformation(forImages, {FixedFromDouble(toPixels.a), FixedFromDouble(toPixels.b),
                                            FixedFromDouble(toPixels.c), FixedFromDouble(toPixels.d)});
    }
    // A glyph that fails with its hints is tried again without them.
    return ScalerSelectGlyph(forImages, glyph) == kScalerOk && (Draw(Hinting::on, image) || Draw(Hinting::off, image));
}

bool TrueTypeGlyphs::Draw(Hinting hinting, GlyphImage& image)
{
    if (ScalerFitGlyph(forImages, hinting) != kScalerOk || ScalerMeasureBitmap(forImages) != kScalerOk)
        return false;
    const GlyphBitmapInfo& info = forImages.bitmapInfo;
    image.advance = AdvanceOf(forImages);
    // Rows count upwards in the glyph and downwards in the image, so a top edge of 10 becomes -10.
    return image.Prepare(info.xMin, -info.Rows().high, info.RowBytes(), info.Rows().Height()) &&
           ScalerScanGlyph(forImages, image.Rows()) == kScalerOk;
}
