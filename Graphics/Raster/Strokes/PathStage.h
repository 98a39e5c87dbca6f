#pragma once

#include "Graphics/Raster/Flatten.h"
#include "Graphics/Raster/Segment.h"

// The input of strokers and dashers. It puts the pieces of a path together again and hands them to the stage, which is
// the class that derives from it: through StartAt, AddLine, AddCurve, FinishOpen and FinishClosed.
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
            return Self().AddLine(point);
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
