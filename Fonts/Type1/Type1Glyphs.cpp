/*
 * Turns the charstrings of a Type 1 font into outlines in ems or into images. Interpreting a glyph
 * fills the one shared design, and the later steps read from there, so whatever is needed of an
 * accented letter must be taken out before its parts are read. For an image, DrawGlyph sets the
 * size and the transform, the driver places the stems and sends the hinted path to the rasterizer,
 * and the runs that come back become pixels.
 */
#include "Fonts/Type1/Type1Glyphs.h"

#include "Fonts/Glyphs.h"
#include "Fonts/Type1/CharstringInterpreter.h"
#include "Fonts/Type1/Hints/Flex.h"

namespace {

constexpr Fixed kLargestSize = 400 * kFixedOne - 1;
// Both are numbers of records: the buffer starts at about 8 KB, grows by as much, and stops just
// below 64 KB.
constexpr size_t kEdgeBufferGrowth = 8188 / sizeof(EdgeRecord), kLargestEdgeBuffer = 0xFFE0 / sizeof(EdgeRecord);

} // namespace

Type1Glyphs::Type1Glyphs(std::string_view privatePart, const FontMatrix& toEms)
    : charstrings(privatePart),
      toEms(toEms),
      hinter(FontHints(privatePart)),
      edgeBuffer(kEdgeBufferGrowth)
{
}

void Type1Glyphs::ReadPart(uint32_t glyph)
{
    // The work happens in the constructor, which leaves its result in design; the object itself is
    // not needed afterwards. A part that is accented in turn raises, so letters nest one level
    // deep.
    Type1CharstringInterpreter(charstrings, glyph, design);
    if (design.accented)
        RaiseFontError();
}

// ---- Outlines

Outline Type1Glyphs::ReadOutline(uint32_t glyph)
{
    Type1CharstringInterpreter(charstrings, glyph, design);
    Outline outline = {{}, FixedToDouble(design.advance) * toEms.a};
    // This has to be a copy, because ReadPart overwrites design. The advance above is taken early
    // for the same reason and stays that of the accented letter, not of its parts.
    if (const std::optional<GlyphDesign::AccentedLetter> parts = design.accented) {
        ReadPart(parts->letter);
        AddSegments({}, outline);
        ReadPart(parts->accent);
        AddSegments(parts->accentOrigin, outline);
    } else {
        AddSegments({}, outline);
    }
    return outline;
}

void Type1Glyphs::AddSegments(PVXPoint origin, Outline& outline) const
{
    const auto ems = [&](PVXPoint point) { return toEms.Map(ToFontPoint({point.x + origin.x, point.y + origin.y})); };
    const auto addCurve = [&](const PVXPoint* p) {
        outline.segments.push_back({kSBCurveTo, {ems(p[0]), ems(p[1]), ems(p[2])}});
    };
    outline.segments.reserve(outline.segments.size() + design.steps.size());
    design.ForSteps([&](GlyphDesign::Step step, const PVXPoint* p) {
        if (step == GlyphDesign::kMove || step == GlyphDesign::kLine) {
            outline.segments.push_back({step == GlyphDesign::kMove ? kSBMoveTo : kSBLineTo, {ems(p[0])}});
        } else if (step == GlyphDesign::kCurve) {
            addCurve(p);
        } else if (step == GlyphDesign::kFlex) {
            // A flex is two curves that meet in p[3]. Its reference point p[0] and the number in
            // p[7] matter only when pixels are drawn.
            addCurve(p + 1);
            addCurve(p + 4);
        } else if (step == GlyphDesign::kClose) {
            outline.segments.push_back({kSBClosePath});
        }
    });
}

// ---- Images

bool Type1Glyphs::DrawGlyph(uint32_t glyph, const FontMatrix& toPixels, GlyphImage& image)
{
    const FontMatrix unitsToPixels = toPixels.After(toEms);
    // Zero, infinite, denormal and NaN determinants are turned away before the transform is set
    // from such a matrix.
    if (!std::isnormal(static_cast<float>(unitsToPixels.Determinant())))
        return false;
    size = FixedFromDouble(toPixels.Size());
    transform.SetMatrix(unitsToPixels);
    Type1CharstringInterpreter(charstrings, glyph, design);
    image.advance = FixedToDouble(design.advance) * toEms.a;
    // The parts are passed by value, as reading them replaces design.accented.
    return (design.accented ? FinishSeacAccent(*design.accented) : Type1GlyphDriver(runs)) == kRasterOk &&
           runs.ToImage(image);
}

// The accent moves by whole pixels, so it looks the same on every letter.
RasterResult Type1Glyphs::FinishSeacAccent(GlyphDesign::AccentedLetter parts)
{
    for (const auto& [glyph, result] : {std::pair(parts.letter, &letterRuns), std::pair(parts.accent, &accentRuns)}) {
        ReadPart(glyph);
        if (const RasterResult failure = Type1GlyphDriver(*result))
            return failure;
    }
    // The limit keeps the offset within 16000 pixels either way before it is rounded.
    const PVXPoint offset = Type1Rasterizer::Limited(transform.VectorToDevice(parts.accentOrigin));
    MergeRunLists(letterRuns, accentRuns, RoundToInteger(offset.x), RoundToInteger(offset.y), runs);
    return kRasterOk;
}

// A glyph that runs out of edge records is drawn again with more.
RasterResult Type1Glyphs::Type1GlyphDriver(RunList& result)
{
    if (size > kLargestSize)
        return kRasterTooLarge;
    // Stems are placed once, outside the loop, because another attempt changes nothing but the
    // buffer.
    hinter.PlaceStems(design, transform);
    for (;;) {
        // This stands whenever an error cuts the drawing short, so errors other than a full buffer
        // are reported as lack of memory too.
        RasterResult outcome = kRasterOutOfMemory;
        const ScalerError error = Trapped([&] {
            // The request holds a span of edgeBuffer. Resizing may move the records, so each
            // attempt must begin the glyph anew.
            rasterizer.RasterBeginGlyph({.edgeBuffer = edgeBuffer, .size = size, .patternCorrection = &transform});
            DrawPath();
            // Pattern correction is given this same transform, so the hints are removed before the
            // runs are finished.
            transform.ClearHints();
            outcome = rasterizer.FinishGlyphRuns(result);
        });
        if (error != kEdgeMemoryExhausted || edgeBuffer.size() == kLargestEdgeBuffer)
            return outcome;
        edgeBuffer.resize(std::min(edgeBuffer.size() + kEdgeBufferGrowth, kLargestEdgeBuffer));
    }
}

void Type1Glyphs::DrawPath()
{
    const auto useHints = [&](const StemSet& set) {
        hinter.Apply(design.hasHintingFailed ? StemSet() : set, transform);
    };
    // The design must hold one hint set to start with and another for every kNextHints step; the
    // iterator is not checked.
    auto hintSet = design.hintSets.begin();
    useHints(*hintSet);
    DevicePen pen(transform, rasterizer);
    design.ForSteps([&](GlyphDesign::Step step, const PVXPoint* p) {
        switch (step) {
        case GlyphDesign::kMove:
            return pen.MoveTo(p[0]);
        case GlyphDesign::kLine:
            return pen.LineTo(p[0]);
        case GlyphDesign::kCurve:
            return pen.DrawBezierDevice(p[0], p[1], p[2]);
        case GlyphDesign::kFlex: {
            const FlexRecord flex = {p[0], {p[1], p[2]}, p[3], {p[4], p[5]}, p[6]};
            return design.hasHintingFailed ? DrawFlexCurves(flex, pen) : RenderFlex(flex, p[7].x, pen);
        }
        case GlyphDesign::kClose:
            return rasterizer.RasterClosePath();
        case GlyphDesign::kNextHints:
            return useHints(*++hintSet);
        }
    });
}
