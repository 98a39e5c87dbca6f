/*
 * Turns the current path into runs of covered pixels for fills and strokes, and holds the clip
 * that cuts them. Results stay in two caches that count only while knowsFill or knowsStroke is
 * set. A stroke that can't be converted directly flows from the path through the dasher and the
 * stroker into a shared outline, which is then scan converted. Changes that can widen the clip
 * drop both caches, since their runs may end at the old one.
 */
#include "Graphics/Ports/RasterPort/PVXRasterGState.h"

#include "Graphics/Ports/PVXPort.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

// The gap between two dashes of which their caps leave no more than a notch that is too small to see.
double ClosedGap(const PVXStrokeBlock& block)
{
    constexpr double kNotch = 1.0 / 16; // pixels
    if (block.cap == kButtCap)
        return 0;
    const double radius = FixedToDouble(block.lineWidth) / 2;
    // Two round caps of radius r whose centers are g apart leave a notch about g * g / (8 * r)
    // deep; this solves it for g. A width of 8 at scale 1 gives the root of 2, about 1.4 units.
    // The gap never exceeds the line width, beyond which the caps no longer touch.
    return kFixedOne * std::min(2 * radius, std::sqrt(8 * radius * kNotch / block.matrix.Scale()));
}

void LeaveOutUnseen(PVXDashBlock& dashes, const PVXStrokeBlock& stroke, bool isWide)
{
    // A thin line has no pen that could reach into view from outside, so the limit alone decides.
    if (!isWide) {
        dashes.sight = PenSight(stroke.limit, nullptr, 0);
        return;
    }
    const Pen pen(stroke);
    dashes.sight = PenSight(stroke.limit, &pen, kCapRadii);
    dashes.closedGap = ClosedGap(stroke);
}

} // namespace

PVXRasterGState::PVXRasterGState(PVXPort& port, const PVXFixedMatrix& matrix)
    : PVXGState(port, matrix),
      clip(memory, kWholePlane),
      fillCache{PVXRunSet(memory)},
      strokeCache{PVXRunSet(memory)}
{
}

// Runs are copied only when they are known, which spares copying stale ones. clipChanged and group
// are left at their defaults, as they belong to one state and not to its copies.
PVXRasterGState::PVXRasterGState(PVXRasterGState& parent)
    : PVXGState(parent),
      clip(parent.clip),
      clipOk(parent.clipOk),
      keepsThinParts(parent.keepsThinParts),
      isXOR(parent.isXOR),
      halftones(parent.halftones),
      fillCache{knowsFill ? parent.fillCache.runs : PVXRunSet(memory), parent.fillCache.unclipped},
      strokeCache{knowsStroke ? parent.strokeCache.runs : PVXRunSet(memory), parent.strokeCache.unclipped},
      fillRule(parent.fillRule),
      fillIsUnbroken(parent.fillIsUnbroken)
{
}

// ---- What it covers

PVXRect16 PVXRasterGState::Reach(const PVXRect16& limit, bool unclipped) const
{
    PVXRect16 reach = limit;
    if (!unclipped)
        IntersectRects(limit, clip.Bounds(), reach);
    return reach;
}

const PVXRunSet* PVXRasterGState::GetFillRuns(PVXFillRule rule, const PVXRect16& limit, bool unclipped, void*& scratch)
{
    if (!pathOk || !clipOk)
        return nullptr;
    // The limit is not compared: kept runs end where the call that made them was told to. Runs
    // made without the clip also serve a clipped request, but not the other way round.
    if (knowsFill && fillRule == rule && fillIsUnbroken == keepsThinParts && fillCache.Serves(unclipped))
        return &fillCache.runs;
    fillRule = rule;
    fillIsUnbroken = keepsThinParts;
    fillCache.unclipped = unclipped;
    const auto convert = keepsThinParts ? ScanConvertUnbroken : ScanConvertPath;
    knowsFill = convert(fillCache.runs, path, rule, Reach(limit, unclipped), scratch);
    if (!knowsFill)
        port.SetError();
    return knowsFill ? &fillCache.runs : nullptr;
}

const PVXRunSet* PVXRasterGState::GetStrokeRuns(const PVXRect16& limit, bool unclipped, void*& scratch)
{
    if (!pathOk || !dashOk || !clipOk)
        return nullptr;
    if (knowsStroke && strokeCache.Serves(unclipped))
        return &strokeCache.runs;
    strokeCache.unclipped = unclipped;
    knowsStroke = ConvertStroke(Reach(limit, unclipped), scratch);
    return knowsStroke ? &strokeCache.runs : nullptr;
}

bool PVXRasterGState::FillMeets(PVXFillRule rule, const PVXRect16& rectangle, void*& scratch)
{
    // If the fill was known, the call below returns it untouched and it stays known. If not, the
    // cache now holds runs cut to this small rectangle, and clearing the flag keeps them from
    // being used as the whole fill.
    const bool knew = knowsFill && fillRule == rule && fillIsUnbroken == keepsThinParts;
    const PVXRunSet* runs = GetFillRuns(rule, rectangle, false, scratch);
    knowsFill = knew;
    return runs && RunsMeetRect(runs->Runs(), rectangle);
}

bool PVXRasterGState::StrokeMeets(const PVXRect16& rectangle, void*& scratch)
{
    if (!clipOk)
        return false;
    const bool knew = knowsStroke;
    const PVXRunSet* runs = GetStrokeRuns(rectangle, false, scratch);
    knowsStroke = knew;
    // GetStrokeRuns reports no error by itself, unlike GetFillRuns; a broken clip has returned
    // above without a new one.
    if (!runs)
        port.SetError();
    return runs && RunsMeetRect(runs->Runs(), rectangle);
}

bool PVXRasterGState::ConvertStroke(const PVXRect16& bounds, void*& scratch)
{
    const PVXFillRule rule = StrokeRule();
    // Thin lines without dashes need no outline: the path itself is scanned with the rule for thin
    // lines.
    if (rule == kThinLines && !NeedsDashes())
        return ScanConvertPath(strokeCache.runs, path, rule, bounds, scratch);
    if (PVXRect16 outer, hole; !NeedsDashes() && IsFrameOfPixels(path, stroke.StrokeBlock(path.Matrix()), outer, hole))
        return SetFrame(strokeCache.runs, outer, hole, bounds);
    PVXPath* outline = stroke.OutlinePath();
    if (!outline)
        return false;
    // The outline belongs to the bottom state and is shared by its copies, so it may still hold an
    // earlier stroke.
    outline->NewPath();
    return FeedStroke(*outline, bounds) &&
           ScanConvertSegments(strokeCache.runs, outline->Segments(), outline->SegmentCount(), rule, bounds, scratch);
}

// In all directions: turned lines are as wide as others.
bool PVXRasterGState::IsThinLine() const
{
    // One and a half pixels, not included. Both diagonals are tested because a skewed matrix can
    // shorten one while it stretches the other. A width of 1 turned by 45 degrees reaches about
    // 1.41 and is still thin.
    constexpr Fixed kThin = kFixedOne + kFixedHalf;
    const auto isThin = [this](PVXPoint diagonal) {
        path.Matrix().MapVector(diagonal);
        return diagonal.x > -kThin && diagonal.x < kThin && diagonal.y > -kThin && diagonal.y < kThin;
    };
    return isThin({stroke.lineWidth, stroke.lineWidth}) && isThin({stroke.lineWidth, -stroke.lineWidth});
}

// Dashes that nobody could see are drawn as a line.
bool PVXRasterGState::NeedsDashes() const
{
    if (stroke.dashCount == 0)
        return false;
    const PVXMatrix& matrix = path.Matrix();
    if (matrix.isFloat)
        return true;
    const Fixed longest = *std::max_element(stroke.dashArray, stroke.dashArray + stroke.dashCount);
    // Square caps add half a line width at both ends, so they close any gap up to the full width.
    // The longest entry stands for all gaps.
    if (stroke.lineCap == kSquareCap && longest <= stroke.lineWidth)
        return false;
    const auto& [a, b, c, d, tx, ty] = matrix.fixed;
    const int64_t scale =
        std::max({std::abs(int64_t(a)), std::abs(int64_t(b)), std::abs(int64_t(c)), std::abs(int64_t(d))});
    // The largest matrix entry serves as the scale: entries of up to 4 units at a scale of 0.2
    // stay under one pixel and are drawn solid, at 0.25 they reach it and are dashed.
    return longest * scale / kFixedOne >= kFixedOne;
}

bool PVXRasterGState::FeedStroke(PVXSegmentSink& output, const PVXRect16& limit)
{
    PVXPathStroker* const stroker = IsThinLine() ? nullptr : stroke.Stroker();
    PVXPathDasher* const dasher = NeedsDashes() ? stroke.Dasher() : nullptr;
    // A null tool is fine when it isn't needed; this tells that case from one that could not be
    // made.
    if ((!stroker && !IsThinLine()) || (!dasher && NeedsDashes()))
        return false;

    // The chain is built from its end: each stage put in front writes to the one that was first
    // before it.
    PVXSegmentSink* first = &output;
    PVXStrokeBlock strokeBlock = stroke.StrokeBlock(path.Matrix());
    strokeBlock.limit = limit;
    strokeBlock.output = &output;
    if (stroker) {
        if (!PVXBeginStrokePath(stroker, strokeBlock))
            return false;
        first = StrokerInput(stroker);
    }
    bool done = true;
    if (dasher) {
        PVXDashBlock dashBlock = stroke.DashBlock(path.Matrix());
        dashBlock.output = first;
        LeaveOutUnseen(dashBlock, strokeBlock, stroker != nullptr);
        done = PVXBeginDashPath(dasher, dashBlock);
        first = DasherInput(dasher);
    }
    done = done && first->Add(path.Segments(), path.SegmentCount());
    // The dasher ends before the stroker, which must still be open for what the dasher passes on.
    // Each end call stands before `&& done`, so it runs even after a failure.
    if (dasher)
        done = PVXEndDashPath(dasher) && done;
    if (stroker)
        done = PVXEndStrokePath(stroker) && done;
    return done;
}

// ---- The clip

bool PVXRasterGState::ClipTo(const PVXRunArray& runs)
{
    // Set even if the intersection fails, so that a restore knows that the outer clip differs.
    // Kept runs remain usable, as the clip only shrinks.
    clipChanged = true;
    if (!clip.Intersect(runs))
        BreakClip();
    return clipOk;
}

void PVXRasterGState::BreakClip()
{
    clipOk = false;
    port.SetError();
}

void PVXRasterGState::SetClip(const PVXRunSet& newClip)
{
    clip = newClip;
    knowsFill = knowsStroke = false; // they may end at the old one
}

void PVXRasterGState::InitClip()
{
    clip.SetRectangle(kWholePlane);
    clipChanged = true;
    knowsFill = knowsStroke = false;
    ReleaseSoftClips();
}
