#pragma once

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/Segment.h"

// The input of strokers and dashers. It puts the pieces of a path together again and hands them to the stage, which is
// the class that derives from it, as lines: through StartAt, AddLine, FinishOpen and FinishClosed.
template<class Stage>
class PathStage : public PVXSegmentSink {
public:
    bool Add(const PVXSegment* segments, int32_t count) override
    {
        for (const PVXSegment *segment = segments, *end = segments + count; segment < end; ++segment)
            if (!Take(*segment))
                return false;
        return true;
    }

protected:
    ~PathStage() = default;

    void BeginPath() { curvePoints = 0; }
    bool AddCurveAsLines(const PVXExactPoint points[4], Fixed flatness)
    {
        bool added = true;
        bool smooth = false;
        FlattenCurve(points, CurveSteps(points, std::max(flatness, 1)), [&](PVXExactPoint p) {
            added = added && Self().AddLine(p, smooth);
            smooth = true;
        });
        return added;
    }

    PVXExactPoint start; // of the subpath
    PVXExactPoint current;

private:
    Stage& Self() { return static_cast<Stage&>(*this); }
    bool Take(const PVXSegment& segment)
    {
        const PVXExactPoint point = {double(segment.x), double(segment.y)};
        switch (segment.kind) {
        case kMoveTo: {
            const bool done = Self().FinishOpen();
            Self().StartAt(point);
            return done;
        }
        case kLineTo:
        case kSmoothTo:
            return Self().AddLine(point, segment.kind == kSmoothTo);
        case kCurveTo:
            curve[++curvePoints] = point;
            if (curvePoints < 3)
                return true;
            curvePoints = 0;
            curve[0] = current;
            return Self().AddCurve(curve);
        case kClosePath:
            return Self().FinishClosed();
        }
        return true;
    }

    PVXExactPoint curve[4]; // points of one that has not arrived completely
    int32_t curvePoints = 0;
};
