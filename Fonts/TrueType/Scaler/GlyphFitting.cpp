/*
 * Recursively builds one glyph in a single stretch of room: a simple glyph is scaled and hinted
 * where it was read, while a composite lets each component do so behind the points it already has,
 * then runs its own instructions over the whole. Meanwhile the scaler's transform is that of the
 * component at work and is put back afterwards. Fitting happens in a stretched but unturned space,
 * and the rest of the matrix is applied once, after the outermost glyph has been moved to its
 * origin.
 */
#include "Fonts/TrueType/Scaler/GlyphData.h"
#include "Fonts/TrueType/Scaler/ScalerState.h"

#include <optional>

// One glyph from its data to its place on the pixel grid: read, scaled, hinted, put together from its components,
// and at last turned.

namespace {

constexpr int kCompositeContours = -1;
// The depth bounds the recursion, but a glyph that names many others at each level could still
// grow enormously, so the total is bounded as well.
constexpr int kDeepestComponent = 16, kMostComponents = 1000; // a glyph may name others, and these others, without end

struct GlyphHeader {
    HorizontalMetrics metrics;
    int16_t xMin = 0;
};

struct FittedGlyph {
    Zone zone;
    uint16_t advanceWidth;
};

// The metrics that a composite takes from one of its components.
struct SavedMetrics {
    ScalerVector origin, advance;
    uint16_t advanceWidth;
};

// While it lives, the scaler's matrix includes that of a component.
class ComponentTransform {
public:
    // Both the matrix and what was computed from it are saved, since the fitting reads the one as
    // well as the other and they must agree.
    ComponentTransform(ScalerState& state, const GlyphComponent& component)
        : state(state),
          outerMatrix(state.transform),
          outer(state.global.transform)
    {
        if (!component.IsTransformed())
            return;
        if (component.flags & kHasMatrix)
            state.transform.ConcatComponentMatrix(component.matrix);
        else
            state.transform.ScaleMatrixRows(component.matrix.m[0][0], component.matrix.m[1][1]);
        state.global.transform = ComputeTransformInfo(state.transform);
    }
    ~ComponentTransform()
    {
        state.transform = outerMatrix;
        state.global.transform = outer;
    }

    // A plain scale is in the stretch with which the component was fitted; all else is still to do.
    void ApplyComponentMatrix(const ScalerMatrix& matrix, const Zone& zone) const
    {
        if (matrix.IsPlainScale())
            return;
        // The points carry the stretch of the combined matrix. That is taken out, the component's
        // matrix applied in upright space, and the stretch of the surrounding glyph put in, so
        // that the points can stand beside those of the other components.
        for (ZonePoint& point : zone.points)
            point.current = outer.Stretched(matrix.TransformPoint(state.global.transform.Unstretched(point.current)));
    }

private:
    ScalerState& state;
    const ScalerMatrix outerMatrix;
    const TransformInfo outer;
};

void ShiftZonePoints(const Zone& zone, ScalerVector offset)
{
    if (offset == ScalerVector())
        return;
    for (ZonePoint& point : zone.points)
        point.current = point.current + offset;
}

void SaveOriginals(const Zone& zone)
{
    // Instructions measure from the originals, so this must follow any shift of the whole glyph
    // and precede the programs.
    for (ZonePoint& point : zone.points) {
        point.original = point.current;
        point.touched = 0;
    }
}

void SetPhantomPoints(const Zone& zone, const GlyphHeader& header)
{
    const auto set = [&](PhantomPoint which, int32_t x) {
        zone.Phantom(which) = {};
        zone.Phantom(which).unscaled.x = x;
    };
    // With xMin 50, a bearing of 40 and an advance of 600, the origin lies at 10, the advance at
    // 610 and the left edge at 50.
    const int32_t origin = header.xMin - header.metrics.leftSideBearing;
    set(kOriginPhantom, origin);
    set(kAdvancePhantom, origin + header.metrics.advanceWidth);
    set(kSecondOriginPhantom, origin);
    set(kLeftEdgePhantom, header.xMin);
}

// What is left of the room behind the points and contours of `used`.
Zone AdvanceZone(const Zone& room, const Zone& used)
{
    return {room.points.subspan(used.points.size()), room.contours.subspan(used.contours.size())};
}

class GlyphFitter {
public:
    GlyphFitter(ScalerState& state, TraceCallback trace, bool hints)
        : state(state),
          global(state.global),
          trace(trace),
          hints(hints)
    {
    }

    // Into the start of `room`.
    FittedGlyph ReadGlyph(uint32_t glyph, const Zone& room, int depth)
    {
        constexpr size_t kRestOfBox = 6;
        if (glyph >= state.maxProfile.numGlyphs)
            RaiseFontError(kNoSuchGlyph);
        GlyphHeader header = {state.tables.ReadHorizontalMetrics(glyph)};
        const FetchedBytes bytes = state.tables.GetGlyphData(glyph);
        FontBytes data(bytes);
        // The header's xMin stays 0 here, so the origin is put at minus the bearing.
        if (data.AtEnd())
            return FitSimpleGlyph(MakeEmptyGlyph(room), header);

        const int contourCount = data.S16();
        header.xMin = data.S16();
        data.Skip(kRestOfBox);
        if (contourCount >= 0)
            return FitSimpleGlyph(ParseSimpleGlyph(data, contourCount, state.maxProfile, room), header);
        // Negative counts other than -1 are refused. At the deepest level a simple glyph is still
        // accepted, but a composite is not.
        if (contourCount != kCompositeContours || depth >= kDeepestComponent)
            RaiseFontError(kBadComposite);
        return ReadComposite(data, header, room, depth);
    }

private:
    FittedGlyph FitSimpleGlyph(const SimpleGlyph& glyph, const GlyphHeader& header)
    {
        const Zone& zone = glyph.zone;
        SetPhantomPoints(zone, header);
        ScaleZone(zone.points);
        if (hints) {
            // The whole glyph moves with its origin, so its shape is unchanged: an origin at 40/64
            // of a pixel goes to 64/64 and each point moves by 24/64. RoundMetrics comes after,
            // because it saves the originals, which must include this shift.
            const F26Dot6 origin = zone.Phantom(kOriginPhantom).current.x;
            ShiftZonePoints(zone, {RoundToPixel(origin) - origin, 0});
            RoundMetrics(zone);
        }
        FitGlyphOutline(zone, glyph.instructions);
        return {zone, header.metrics.advanceWidth};
    }

    FittedGlyph ReadComposite(FontBytes& data, const GlyphHeader& header, const Zone& room, int depth)
    {
        // The phantom points of each component are dropped from the count, so that the next
        // component overwrites them. Components of 20 and 12 points make the whole 20, then 32
        // and, with its own phantom points, 36 at last.
        Zone whole = {room.points.first(0), room.contours.first(0)}; // so far without phantom points
        std::optional<SavedMetrics> saved;
        uint16_t flags = kMoreComponents;
        while (flags & kMoreComponents) {
            const GlyphComponent component(data);
            const Zone part = AddComponent(component, whole, AdvanceZone(room, whole), depth, saved);
            whole = {room.points.first(whole.points.size() + part.points.size() - kPhantomPoints),
                     room.contours.first(whole.contours.size() + part.contours.size())};
            flags = component.flags;
        }
        // This always fits: the loop runs at least once, and the last component had its own
        // phantom points in the same place.
        whole.points = room.points.first(whole.points.size() + kPhantomPoints);
        // Only the flags of the last component tell whether instructions follow.
        FitComposite(whole, header, flags & kInstructionsFollow ? ReadInstructions(data) : std::string_view());
        if (!saved)
            return {whole, header.metrics.advanceWidth};
        // The composite's program has run with its own phantom points; the component's metrics
        // replace them only now. If several components ask for this, the last one wins.
        whole.Phantom(kOriginPhantom).current = saved->origin;
        whole.Phantom(kAdvancePhantom).current = saved->advance;
        return {whole, saved->advanceWidth};
    }

    Zone AddComponent(const GlyphComponent& component, const Zone& whole, const Zone& room, int depth,
                      std::optional<SavedMetrics>& saved)
    {
        // The count is shared by all levels of one glyph; a thousand components pass and the next
        // raises.
        if (componentsLeft-- == 0)
            RaiseFontError(kBadComposite);
        const Zone part = FitComponent(component, room, depth, saved);
        // At this point `whole` does not yet include the part, so a component can be attached only
        // to points of those before it.
        ShiftZonePoints(part, OffsetOf(component, whole, part));
        part.points[0].mayOverlap = !(component.flags & kDoesNotOverlap);
        const int32_t first = static_cast<int32_t>(whole.points.size());
        // Contours are numbered from 0 while a component is fitted, as its program expects, and
        // only then from its place in the whole. In nested composites each level adds its own
        // start.
        for (ZoneContour& contour : part.contours)
            contour = {contour.start + first, contour.end + first};
        return part;
    }

    // The metrics are those of the component where it was designed: placing it does not move the composite's origin.
    Zone FitComponent(const GlyphComponent& component, const Zone& room, int depth, std::optional<SavedMetrics>& saved)
    {
        // This must live until the component's matrix is applied, and be gone before OffsetOf,
        // which needs the stretch of the surrounding glyph.
        const ComponentTransform transform(state, component);
        const auto [part, advanceWidth] = ReadGlyph(component.glyph, room, depth + 1);
        if (component.flags & kUseMyMetrics)
            saved = {part.Phantom(kOriginPhantom).current, part.Phantom(kAdvancePhantom).current, advanceWidth};
        transform.ApplyComponentMatrix(component.matrix, part);
        return part;
    }

    ScalerVector OffsetOf(const GlyphComponent& component, const Zone& whole, const Zone& part) const
    {
        if (!(component.flags & kArgumentsAreOffsets)) {
            // Point numbers were read unsigned, so the conversion cannot meet a negative one. The
            // part's phantom points may be named, but the whole has none yet.
            const size_t ofWhole = component.arguments.x, ofPart = component.arguments.y;
            if (ofWhole >= whole.points.size() || ofPart >= part.points.size())
                RaiseFontError(kBadComposite);
            return whole.points[ofWhole].current - part.points[ofPart].current;
        }
        // The offset goes through the same steps as a point: scale, perhaps the component's
        // matrix, then stretch. Rounding comes last, as only there are its units those of the
        // pixel grid.
        ScalerVector offset = global.scale(component.arguments);
        if (component.flags & kScaledOffset)
            offset = component.matrix.TransformPoint(offset);
        offset = global.transform.Stretched(offset);
        const bool rounds = hints && (component.flags & kRoundOffsetToGrid);
        return rounds ? ScalerVector{RoundToPixel(offset.x), RoundToPixel(offset.y)} : offset;
    }

    void FitComposite(const Zone& whole, const GlyphHeader& header, std::string_view instructions)
    {
        SetPhantomPoints(whole, header);
        // The components' points are already scaled and hinted; scaling them again would undo the
        // hints and stretch them twice.
        ScaleZone(whole.points.last(kPhantomPoints));
        if (hints)
            RoundMetrics(whole);
        // RoundMetrics needs the advance in the font's units, so this must come after it.
        if (hints && !instructions.empty())
            UnscaleComposite(whole);
        FitGlyphOutline(whole, instructions);
    }

    void StretchUnscaled(std::span<ZonePoint> points) const
    {
        for (ZonePoint& point : points)
            point.unscaled = global.transform.Stretched(point.unscaled);
    }

    void ScaleZone(std::span<ZonePoint> points) const
    {
        // The stretch goes into the unscaled places themselves, so the advance and the
        // instructions measure it too. A point must therefore pass here only once.
        if (global.transform.IsStretched())
            StretchUnscaled(points);
        const UnitScaling scale = global.scale;
        for (ZonePoint& point : points)
            point.current = scale(point.unscaled);
    }

    // The instructions of a composite take its hinted components for the design.
    void UnscaleComposite(const Zone& zone) const
    {
        const int32_t em = state.unitsPerEm << kFixedTo26Dot6;
        // The reverse of scaling: at 10 pixels per em and 1000 units per em, 320/64 of a pixel
        // becomes 500 units.
        for (ZonePoint& point : zone.points)
            point.unscaled = {MultiplyDivide(point.current.x, em, global.ppem),
                              MultiplyDivide(point.current.y, em, global.ppem)};
    }

    // The origin and the advance become whole pixels.
    void RoundMetrics(const Zone& zone) const
    {
        SaveOriginals(zone);
        ZonePoint &origin = zone.Phantom(kOriginPhantom), &advance = zone.Phantom(kAdvancePhantom);
        // The width comes from the font's units and not from the scaled points: 1229 of 2048 units
        // at 12 pixels per em make 461/64 of a pixel, rounded to 7 whole pixels when the origin is
        // at 0.
        const Fixed width = MultiplyDivide(global.ppem, advance.unscaled.x - origin.unscaled.x, state.unitsPerEm);
        origin.current.x = origin.original.x = RoundToPixel(origin.current.x);
        advance.current.x = RoundToPixel(origin.current.x + ShiftRounding(width, kFixedTo26Dot6));
    }

    void FitGlyphOutline(const Zone& zone, std::string_view instructions)
    {
        // Each glyph and component starts from the defaults, so what one program sets does not
        // reach the next.
        global.working = global.defaults;
        if (hints && !instructions.empty())
            state.RunGlyphProgram(zone, instructions, trace);
        // A composite gets here after its components, so the outermost glyph's setting is the one
        // that remains.
        state.scanControl = global.working.scanControl;
    }

    ScalerState& state;
    GlobalGraphicsState& global;
    const TraceCallback trace;
    const bool hints;
    int componentsLeft = kMostComponents;
};

void ApplyFinalTransform(const ScalerState& state)
{
    const TransformInfo& info = state.global.transform;
    if (info.isNearIdentity)
        return;
    ScalerMatrix rest = state.transform;
    if (state.outlineFilter || rest.HasPerspective()) {
        // A filter has to see the outline without the stretch, and perspective also uses the third
        // column, which the shortcut below leaves alone.
        for (ZonePoint& point : state.glyph.points)
            point.current = info.Unstretched(point.current);
        if (state.outlineFilter)
            state.outlineFilter(state.glyph, !info.scalesDiffer);
    } else {
        // A point's x meets row 0 and its y row 1, so taking the stretch out of the rows once does
        // the same as taking it out of every point.
        for (const int column : {0, 1}) {
            const ScalerVector unstretched = info.Unstretched({rest.m[0][column], rest.m[1][column]});
            rest.m[0][column] = unstretched.x;
            rest.m[1][column] = unstretched.y;
        }
    }
    for (ZonePoint& point : state.glyph.points)
        point.current = rest.TransformPoint(point.current);
}

} // namespace

// The glyph ends up with its origin at (0, 0).
void ScalerState::GridFitGlyph(TraceCallback trace, Hinting hinting)
{
    // The font's own control value program can switch hinting off through the defaults, even when
    // the caller asks for it.
    const bool hints = hinting == Hinting::on && !(global.defaults.instructionControl & kInhibitHinting);
    global.RenewBudget();
    const FittedGlyph fitted = GlyphFitter(*this, trace, hints).ReadGlyph(glyphIndex, glyphLayout.BindZone(), 0);
    glyph = fitted.zone;
    advanceWidth = fitted.advanceWidth;
    const F26Dot6 origin = glyph.Phantom(kOriginPhantom).current.x;
    // A program may have moved the origin off the grid. Rounding the shift keeps hinted points
    // where they lie within their pixels. It has to precede the final transform, which turns the
    // glyph about (0, 0).
    ShiftZonePoints(glyph, {-(hints ? RoundToPixel(origin) : origin), 0});
    ApplyFinalTransform(*this);
}
