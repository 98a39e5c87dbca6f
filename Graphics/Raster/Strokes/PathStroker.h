#pragma once

#include "Graphics/Raster/ClientArray.h"
#include "Graphics/Raster/Strokes/PathStage.h"
#include "Graphics/Raster/Strokes/PenSight.h"
#include "Graphics/Raster/Strokes/Stroker.h"

// Builds the outline of a stroke from two borders, one on each side of the path, that grow together. Their winding is
// the sum of what each line and each join would have on its own, so a non-zero fill shows all of them.
class PVXPathStroker final : public PathStage<PVXPathStroker> {
public:
    explicit PVXPathStroker(const PVXMemRecord* memory) : memory(memory), left(memory), right(memory) {}

    void Begin(const PVXStrokeBlock& newBlock);
    bool End();

    const PVXMemRecord* const memory;

private:
    friend class PathStage<PVXPathStroker>;

    // A straight piece of the path: its direction in pen space, the way from it to the left border on the device, and
    // its length measured by the pen's radius.
    struct Leg {
        PVXExactPoint direction;
        PVXExactPoint offset;
        double length;
    };

    Leg LegOf(PVXExactPoint deviceWay) const;
    Leg AlongTangent(const Leg& chord, PVXExactPoint deviceTangent) const;
    bool AddLine(PVXExactPoint to,
                 bool smooth = false); // smooth: it goes on along a curve, so no join stands before it
    bool AddCurve(const PVXExactPoint curve[4]);
    bool FinishOpen();
    bool FinishClosed();
    void StartAt(PVXExactPoint point);
    bool PaintDot();
    bool HandOver();

    bool Join(PVXExactPoint corner, const Leg& in, const Leg& out, bool smooth);
    void JoinOutside(ClientArray<PVXSegment>& border, PVXExactPoint corner, const Leg& in, const Leg& out, double side,
                     bool round);
    void AddCap(PVXExactPoint end, PVXExactPoint direction, PVXExactPoint offset);
    void AddArc(ClientArray<PVXSegment>& border, PVXExactPoint centre, PVXExactPoint from, PVXExactPoint to,
                double turn);
    void AddCurvedArc(ClientArray<PVXSegment>& border, PVXExactPoint centre, PVXExactPoint from, PVXExactPoint to,
                      double turn);
    void AddReversed(const ClientArray<PVXSegment>& border, int32_t first, PVXSegmentKind begin);

    PVXStrokeBlock block;
    Pen pen;
    PVXExactPoint arcStep; // cosine and sine
    double miterCosine;    // turns with a smaller cosine are cut off
    PenSight sight;        // with miters

    // The left border, which becomes the whole outline at the end, and the right one. Their first points belong to the
    // start of an open path.
    ClientArray<PVXSegment> left;
    ClientArray<PVXSegment> right;
    Leg first;
    Leg last;
    PVXExactPoint startTangent = {0, 0}; // of a curve, until its first leg is made
    bool hasStart = false;
    bool hasLeg = false;
    bool hasDot = false; // lines without length only
};
