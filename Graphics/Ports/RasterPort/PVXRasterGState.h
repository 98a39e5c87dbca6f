#pragma once

#include "Graphics/Ports/PVXGState.h"
#include "Graphics/Raster/ScanConvert.h"

// A graphics state of a raster port: with the clip in device pixels, and what the current path covers. That is kept
// until the path, or what shapes it, changes.
class PVXRasterGState final : public PVXGState {
public:
    PVXRasterGState(PVXPort& port, const PVXFixedMatrix& matrix);
    PVXRasterGState(PVXRasterGState& parent);

    // The path filled or stroked, as far as the limit and the clip's bounds reach; unclipped, as far as the limit does.
    // Null when the path, the dashes or the clip are broken, and without memory. `scratch` is the port's.
    const PVXRunSet* GetFillRuns(PVXFillRule rule, const PVXRect16& limit, bool unclipped, void*& scratch);
    const PVXRunSet* GetStrokeRuns(const PVXRect16& limit, bool unclipped, void*& scratch);
    // The same for one question that reaches no further than the limit: nothing of it is kept.
    bool FillMeets(PVXFillRule rule, const PVXRect16& rectangle, void*& scratch);
    bool StrokeMeets(const PVXRect16& rectangle, void*& scratch);

    PVXFillRule LastFillRule() const { return fillRule; }

    // Hands the pieces of the stroke to the output, to be filled with the rule. False when something failed.
    PVXFillRule StrokeRule() const { return IsThinLine() ? kThinLines : kNonZero; }
    bool FeedStroke(PVXSegmentSink& output, const PVXRect16& limit);

    // False, and no more painting in this state, when the clip could not be made.
    bool ClipTo(const PVXRunArray& runs);
    void BreakClip();
    void SetClip(const PVXRunSet& newClip); // not a change that a restore has to undo
    void InitClip();                        // everything; soft clips go too

    PVXRunSet clip;
    bool clipOk = true;
    bool clipChanged = false;    // in this state, not in the one it was copied from
    bool keepsThinParts = false; // in fills and clips
    bool isXOR = false;
    bool halftones = true;
    PVXRasterDevice* group = nullptr; // of the transparency group that began with this state

private:
    struct Cache {
        PVXRunSet runs;
        bool unclipped = false; // reaches beyond the clip

        bool Serves(bool wantsUnclipped) const { return unclipped || !wantsUnclipped; }
    };

    PVXRect16 Reach(const PVXRect16& limit, bool unclipped) const;
    bool ConvertStroke(const PVXRect16& bounds, void*& scratch);
    bool IsThinLine() const;
    bool NeedsDashes() const;

    Cache fillCache; // means something as long as the state knows its fill, and the other its stroke
    Cache strokeCache;
    PVXFillRule fillRule = kNonZero; // of the fill cache
    bool fillIsUnbroken = false;
};
