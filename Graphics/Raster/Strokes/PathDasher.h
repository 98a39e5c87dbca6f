#pragma once

#include "Graphics/Raster/ClientArray.h"
#include "Graphics/Raster/Strokes/PathStage.h"
#include "Graphics/Raster/Strokes/Stroker.h"

// Cuts a path into dashes. On a closed subpath that begins and ends inside a dash the two ends are one dash, so the
// first dash waits until its subpath has ended.
class PVXPathDasher final : public PathStage<PVXPathDasher> {
public:
    explicit PVXPathDasher(const PVXMemRecord* memory) : memory(memory), dashes(memory), firstDash(memory) {}

    void Begin(const PVXDashBlock& newBlock);
    bool End();
    bool Add(const PVXSegment* segments, int32_t count) override;

    const PVXMemRecord* const memory;

private:
    friend class PathStage<PVXPathDasher>;

    // A curve is measured by its chords, but its dashes are pieces of itself, so that their caps follow its tangents.
    struct CurveAtWork {
        const PVXExactPoint* points = nullptr; // null on a line
        double step;                           // of the parameter, along one chord
        double chordFrom;
        double at;       // the point reached
        double dashFrom; // where the dash has been put out to
    };

    void FindPeriod();
    void StartAt(PVXExactPoint point);
    bool AddLine(PVXExactPoint to); // or a chord of the curve at work
    bool AddCurve(const PVXExactPoint curve[4]);
    bool FinishOpen() { return Finish(false); }
    bool FinishClosed();
    bool Finish(bool closed);
    bool Put(PVXExactPoint point, PVXSegmentKind kind);
    bool PutDot(PVXExactPoint point, PVXExactPoint dot);
    bool NextDash(PVXExactPoint point, PVXExactPoint dot);
    bool HandOver();
    bool AddSolidLine(PVXExactPoint to);
    bool PutCurveUpTo(double parameter);
    bool EndDash(PVXExactPoint point, PVXExactPoint dot);
    double DashLength(int32_t index) const;
    bool HasOpenGap() const;
    void CloseGaps();
    bool IsOn() const { return (dashIndex & 1) == 0; }

    PVXDashBlock block;
    PVXMatrix toUser;
    bool solid;         // no pattern: everything passes as it is
    double period;      // of the pattern; in user space, as all lengths
    int32_t firstIndex; // of the dash, over two rounds when their number is odd
    double firstRemaining;
    int32_t dashIndex;
    double remaining;
    CurveAtWork bend = {};

    ClientArray<PVXSegment> dashes;    // on their way to the output
    ClientArray<PVXSegment> firstDash; // of this subpath, when it begins with one
    bool hasStart = false;
    bool hasLine = false;
    bool inFirstDash = false;
};
