/*
 * Drives a glyph from font to bitmap through stages kept in the state: each step checks that those
 * before it are done, runs its work with errors trapped, and on success discards the later stages.
 * The font's own programs run lazily and outside the stages: the font program with the first
 * transformation, the control value program before the first hinted glyph of each transformation.
 * Their errors are remembered and answered again, without a second run.
 */
#include "Fonts/TrueType/Scaler/Scaler.h"

#include "Fonts/FontBytes.h"
#include "Fonts/TrueType/FontHeader.h"

#include <utility>

namespace {

// Each includes those before it.
enum Stage : uint32_t {
    // Each value is a row of ones, so shifting it right gives the stage before, and a larger value
    // is a later stage.
    kIsSetUp = 1,
    kHasFont = 3,
    kHasTransformation = 7,
    kHasGlyph = 15,
    kIsFitted = 31,
    kIsMeasured = 63,
};

enum ScanControl : uint32_t {
    kSizeLimit = 0xFF, // all ones stand for every size
    kOnWhenSmall = 0x100,
    kOnWhenRotated = 0x200,
    kOnWhenStretched = 0x400,
    kOnlyWhenSmall = 0x800,
    kOnlyWhenRotated = 0x1000,
    kOnlyWhenStretched = 0x2000,
};

// Takes the scaler from the stage before to that one; what was done beyond is forgotten.
template<class Work>
ScalerError Step(ScalerState& state, Stage stage, Work work)
{
    // To set a transformation, stage 7, the bits of 3 must be there. Success leaves exactly 7, so
    // a glyph chosen earlier is gone; failure leaves 3.
    const uint32_t before = stage >> 1;
    if ((state.stages & before) != before)
        return kStepOutOfOrder;
    const ScalerError error = Trapped(work);
    state.stages = error ? before : stage;
    return error;
}

MaxProfile ReadMaxProfile(std::string_view table)
{
    FontBytes words(table, sizeof(Fixed)); // behind the version
    const auto next = [&] { return words.U16(); };
    // Braces evaluate from left to right, so the members of MaxProfile must stay in the order of
    // the table.
    return {next(), next(), next(), next(), next(), next(), next(), next(), next(), next(), next()};
}

ScalerError RunPendingControlValueProgram(ScalerState& state, TraceCallback trace)
{
    if (state.fontProgramError)
        return state.fontProgramError;
    // The mark is cleared before the run, so a program that fails is not tried again until the
    // next transformation.
    if (std::exchange(state.isControlValueProgramPending, false))
        state.controlValueProgramError = Trapped([&] { state.RunControlValueProgram(trace); });
    return state.controlValueProgramError;
}

} // namespace

void ScalerSetUp(ScalerState& state)
{
    // Built once, at the first call, and shared by all scalers.
    static const InstructionTable table = BuildInstructionTable();
    state.global.instructions = &table;
    state.stages = kIsSetUp;
}

ScalerError ScalerOpenFont(ScalerState& state, const SfntClient& client, std::string_view directory)
{
    return Step(state, kHasFont, [&] {
        SfntTables& tables = state.tables;
        tables.IndexSfntDirectory(client, directory);
        const FontHeader header(tables.GetSfntTable(kHeadTable, TableNeed::required),
                                tables.GetSfntTable(kHorizontalHeaderTable, TableNeed::required));
        tables.hasLongOffsets = header.hasLongOffsets;
        tables.numberOfHMetrics = header.numberOfHMetrics;
        state.unitsPerEm = header.unitsPerEm;
        state.wantsWholeSizes = header.wantsWholeSizes;
        state.maxProfile = ReadMaxProfile(tables.GetSfntTable(kMaxProfileTable, TableNeed::required));
        state.AllocatePrivateFontSpace();
        state.AllocateWorkSpace();
        // The program waits for ScalerSetTransformation, which gives it a size to run at.
        state.isFontProgramPending = true;
    });
}

ScalerError ScalerSetTransformation(ScalerState& state, const TransformationRequest& request)
{
    const ScalerError error = Step(state, kHasTransformation, [&] {
        constexpr Fixed kLargestSize = INT16_MAX * kFixedOne;
        GlobalGraphicsState& global = state.global;
        state.transform = request.matrix;
        state.pixelDiameter = request.pixelDiameter;
        // Normalizing takes the size out of the matrix and must precede the work on the transform
        // below.
        state.workingScale = std::min(state.transform.NormalizeTransform(), kLargestSize);
        // The exact size stays in workingScale for the unhinted metrics: a font that wants whole
        // sizes is fitted at 12 for 12.4, but measured at 12.4.
        global.ppem = state.wantsWholeSizes ? RoundToWhole(state.workingScale) : state.workingScale;
        global.pointSize = RoundToInteger(request.pointSize);
        global.scale = UnitScaling(global.ppem, state.unitsPerEm);
        global.transform = ComputeTransformInfo(state.transform);
        global.SetDefaultParameters();
        state.isControlValueProgramPending = true;
    });
    if (error)
        return error;
    // This is outside the step on purpose: a failure leaves the transformation valid, and unhinted
    // glyphs can still be fitted.
    if (std::exchange(state.isFontProgramPending, false))
        state.fontProgramError = Trapped([&] { state.RunFontProgram(request.trace); });
    return request.trace ? RunPendingControlValueProgram(state, request.trace) : state.fontProgramError;
}

ScalerError ScalerSelectGlyph(ScalerState& state, uint32_t glyph)
{
    return Step(state, kHasGlyph, [&] {
        if (glyph >= state.maxProfile.numGlyphs)
            RaiseFontError(kNoSuchGlyph);
        state.glyphIndex = glyph;
    });
}

ScalerError ScalerGlyphMetrics(ScalerState& state, ScalerMetrics& metrics)
{
    // Only a check and no step, so an outline already fitted is kept.
    if (state.stages < kHasGlyph)
        return kStepOutOfOrder;
    const auto inEms = [&](int32_t units) { return MultiplyDivide(kFixedOne, units, state.unitsPerEm); };
    const auto inPixels = [&](int32_t units) {
        // At 12 pixels per em, 1024 of 2048 units make 6 pixels along x, which the matrix then
        // turns if it isn't near the identity.
        const ScalerVector upright = {MultiplyDivide(state.workingScale, units, state.unitsPerEm), 0};
        return state.global.transform.isNearIdentity ? upright : state.transform.TransformVector(upright);
    };
    return Trapped([&] {
        const auto [advance, bearing] = state.tables.ReadHorizontalMetrics(state.glyphIndex);
        metrics = {inPixels(advance), inPixels(bearing), inEms(advance), inEms(bearing)};
    });
}

ScalerError ScalerFitGlyph(ScalerState& state, Hinting hinting, TraceCallback trace)
{
    // When a stage is missing, the program is left alone and the step below gives the answer.
    if (hinting == Hinting::on && state.stages >= kHasGlyph) {
        if (const ScalerError error = RunPendingControlValueProgram(state, nullptr)) {
            // As with a failed step, an outline from an earlier fit must not pass for this one.
            state.stages = kHasGlyph;
            return error;
        }
    }
    return Step(state, kIsFitted, [&] { state.GridFitGlyph(trace, hinting); });
}

ScalerError ScalerMeasureBitmap(ScalerState& state)
{
    // Measuring twice would move the points below a second time.
    if (state.stages == kIsMeasured)
        return kScalerOk;
    return Step(state, kIsMeasured, [&] {
        if (state.global.transform.isNear45Degrees) { // else whole diagonals would lie on the centres of pixels
            for (ZonePoint& point : state.glyph.points)
                ++point.current.x;
        }
        state.bitmapInfo = MeasureGlyphBitmap(state.glyph);
    });
}

ScalerError ScalerScanGlyph(ScalerState& state, uint8_t* bitmap, RowBand band)
{
    if (state.stages != kIsMeasured)
        return kStepOutOfOrder;
    const RowBand all = state.bitmapInfo.Rows();
    // Clipping comes before the comparison with all rows, so a band larger than the bitmap also
    // counts as the whole.
    band = band.IsEmpty() ? all : RowBand{std::max(band.low, all.low), std::min(band.high, all.high)};
    return Trapped([&] {
        state.scanConverter.ScanConvertGlyph(state.glyph, state.bitmapInfo, band,
                                             band == all ? DropoutMode(state) : Dropouts::ignored, bitmap);
    });
}

Dropouts DropoutMode(const ScalerState& state)
{
    const uint32_t control = state.scanControl, type = control >> kScanTypeShift;
    const TransformInfo& transform = state.global.transform;
    // Sizes above 255 are taken as 255, so a limit of 255 holds for 300 pixels per em, while one
    // of 254 does not.
    const bool isSmall = std::min<uint32_t>(RoundToInteger(state.global.ppem), kSizeLimit) <= (control & kSizeLimit);
    const uint32_t holding = (isSmall ? kOnWhenSmall | kOnlyWhenSmall : 0) |
                             (transform.isRotated ? kOnWhenRotated | kOnlyWhenRotated : 0) |
                             (transform.IsStretched() ? kOnWhenStretched | kOnlyWhenStretched : 0);
    // One condition that holds is enough to switch the control on, but each "only" condition that
    // is set must hold. With 0x11FF a small upright glyph is switched on by its size, yet refused
    // because it isn't rotated.
    const bool isEnabled = control & holding & (kOnWhenSmall | kOnWhenRotated | kOnWhenStretched);
    const bool isRestricted = control & ~holding & (kOnlyWhenSmall | kOnlyWhenRotated | kOnlyWhenStretched);
    if (!isEnabled || isRestricted || type == kScanWithoutDropoutControl)
        return Dropouts::ignored;
    return type == kScanWithoutStubs ? Dropouts::filledButStubs : Dropouts::filled;
}
