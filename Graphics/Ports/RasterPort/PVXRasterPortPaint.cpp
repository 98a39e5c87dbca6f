#include "Graphics/Patterns/PVXPatternPort.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <algorithm>

// Painting and clipping with paths: a path becomes runs, and these go to every device.

namespace {

uint32_t PaintFlags(const PVXRasterGState& state)
{
    return (state.overPrint ? kPVXPaintOverPrint : 0u) | (state.isXOR ? kPVXPaintXOR : 0u) |
           (state.halftones ? kPVXPaintDither : 0u);
}

// Takes outlines and has each painted as soon as the next one begins. What is handed over together belongs together:
// a closed stroke has two borders.
template<class PaintPiece>
class PieceSink final : public PVXSegmentSink {
public:
    PieceSink(const PVXMemRecord* memory, PaintPiece paintPiece)
        : piece(memory, gIdentityMatrix),
          paintPiece(paintPiece)
    {
    }

    bool Add(const PVXSegment* segments, int32_t count) override
    {
        if (count > 0 && segments->kind == kMoveTo && !Finish())
            return false;
        return piece.Add(segments, count);
    }
    bool Finish()
    {
        const bool done = piece.SegmentCount() < 2 || paintPiece(piece);
        piece.NewPath();
        return done;
    }

private:
    PVXPath piece;
    PaintPiece paintPiece;
};

} // namespace

// ---- One device after the other

// The record that the paint's colours are read through; a server says whether it needs one.
void* PVXRasterPort::PaintCalibration() const
{
    const PVXRasterGState& state = *State();
    const PVXServer* server = state.colorServer;
    if (!server)
        return state.GetCalibration(state.paint.model);
    return server->flags & kPVXServerCalibrated ? state.GetCalibration(server->model & kPVXModelMask) : nullptr;
}

bool PVXRasterPort::PaintOn(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRunArray& clip,
                            void* calibration)
{
    const PVXRasterGState& state = *State();
    const PVXMatrix matrix = state.path.Matrix();
    return device->paintProc(device, &runs, &clip, &state.clipAlpha, state.softClips, state.alphaServer,
                             state.colorServer, &halftoneOrigin, &state.paint, calibration, PaintFlags(state), &matrix);
}

// With the state's paint, through its clip. The matrix is that of the state, also where the runs came from elsewhere.
void PVXRasterPort::PaintRuns(const PVXRunArray& runs)
{
    PVXRect16 area;
    if (!IntersectRects(runs.bounds, ClipRectangle(), area))
        return;
    if (PVXPatternPort::Of(*State()) && !MakePatternTile()) {
        PaintPatternCells(runs);
        return;
    }
    void* const calibration = PaintCalibration();
    PortDevices::Walk walk(devices, area);
    while (PVXRasterDevice* device = walk.Next()) {
        const PVXRunSet& clip = walk.IsOnScreen() ? effectiveClip : State()->clip;
        if (!PaintOn(device, runs, clip.Runs(), calibration))
            SetError();
        if (walk.IsOnScreen())
            devices.AddPainted(area);
    }
}

void PVXRasterPort::HideCursorFrom(Drawing& drawing, const PVXRect16& runBounds)
{
    PVXRect16 area;
    if (devices.DrawToScreen() && IntersectRects(runBounds, ClipRectangle(), area))
        drawing.HideCursor(area);
}

// ---- Fills and strokes. They consume the path.

// `paint` is called with the drawing, if there is anything to paint on.
template<class PaintPath>
void PVXRasterPort::PaintAndEndPath(PaintPath paint)
{
    if (!State())
        return;
    {
        Drawing drawing(*this);
        if (MayPaint())
            paint(drawing);
    }
    State()->NewPath();
}

void PVXRasterPort::FillPath(PVXFillRule rule)
{
    PaintAndEndPath([&](Drawing& drawing) {
        if (PVXRect16 pixels; State()->pathOk && IsRectangleOfPixels(State()->path, State()->keepsThinParts,
                                                                     pixels)) { // most of what windows paint
            PVXRunArray rectangle;
            rectangle.SetRectangle(pixels);
            HideCursorFrom(drawing, pixels);
            PaintRuns(rectangle);
        } else if (const PVXRunSet* runs = State()->GetFillRuns(rule, PaintLimit(), false, edgeRoom)) {
            HideCursorFrom(drawing, runs->Bounds());
            PaintRuns(runs->Runs());
        }
    });
}

void PVXRasterPort::Fill()
{
    FillPath(kNonZero);
}

void PVXRasterPort::EOFill()
{
    FillPath(kEvenOdd);
}

void PVXRasterPort::CacheFill(const PVXCacheRecord* record)
{
    PaintAndEndPath([&](Drawing& drawing) {
        if (const PVXRunArray* runs = RunsOf(*record)) {
            HideCursorFrom(drawing, runs->bounds);
            PaintRuns(*runs);
        }
    });
}

// With the paint that the image has become.
void PVXRasterPort::FillImageRectangle(const PVXRect16& bounds, const PVXMatrix& toDevice)
{
    PaintAndEndPath([&](Drawing& drawing) {
        PVXRunSet covered(Memory());
        if (!covered.SetMappedRectangle(bounds, toDevice, PaintLimit())) {
            SetError();
            return;
        }
        HideCursorFrom(drawing, covered.Bounds());
        PaintRuns(covered.Runs());
    });
}

void PVXRasterPort::Stroke()
{
    PaintAndEndPath([&](Drawing& drawing) {
        if (const PVXRunSet* runs = State()->GetStrokeRuns(PaintLimit(), false, edgeRoom)) {
            HideCursorFrom(drawing, runs->Bounds());
            PaintRuns(runs->Runs());
        } else if (State()->pathOk && State()->dashOk) {
            PaintStrokeInPieces(drawing);
        }
    });
}

// For a stroke whose whole outline found no memory.
void PVXRasterPort::PaintStrokeInPieces(Drawing& drawing)
{
    if (PVXPatternPort::Of(*State()) && !MakePatternTile()) { // the cells would need the stroker, which is at work
        SetError();
        return;
    }
    const PVXRect16 limit = PaintLimit();
    HideCursorFrom(drawing, limit);
    PVXRunSet runs(Memory());
    PieceSink sink(Memory(), [&](const PVXPath& piece) {
        if (!ScanConvertPath(runs, piece, State()->StrokeRule(), limit, edgeRoom))
            return false;
        PaintRuns(runs.Runs());
        return true;
    });
    if (!State()->FeedStroke(sink, limit) || !sink.Finish())
        SetError();
}

// ---- Clips. They leave the path, but for that of a stroke.

void PVXRasterPort::ClipToRuns(const PVXRunArray* runs)
{
    if (!State()->clipOk)
        return;
    if (!runs)
        State()->BreakClip();
    else
        State()->ClipTo(*runs);
    ClipHasShrunk();
}

void PVXRasterPort::ClipToPath(PVXFillRule rule)
{
    if (!State())
        return;
    const PVXRunSet* runs = State()->GetFillRuns(rule, kWholePlane, false, edgeRoom);
    ClipToRuns(runs ? &runs->Runs() : nullptr);
}

void PVXRasterPort::Clip()
{
    ClipToPath(kNonZero);
}

void PVXRasterPort::EOClip()
{
    ClipToPath(kEvenOdd);
}

void PVXRasterPort::StrokePathClip()
{
    if (!State())
        return;
    const PVXRunSet* runs = State()->GetStrokeRuns(kWholePlane, false, edgeRoom);
    ClipToRuns(runs ? &runs->Runs() : nullptr);
    State()->NewPath();
}

void PVXRasterPort::CacheClip(const PVXCacheRecord* record)
{
    if (State())
        ClipToRuns(RunsOf(*record));
}

void PVXRasterPort::InitClip()
{
    if (!State())
        return;
    State()->InitClip();
    ClipWasReset();
}

int8_t PVXRasterPort::ClipClass(const PVXRect* userRectangle)
{
    const auto within = [](int32_t pixel) { return int16_t(std::clamp(pixel, -kDeviceLimit, kDeviceLimit)); };
    const PVXRect16 whole = {within(FixedFloor(userRectangle->x0)), within(FixedFloor(userRectangle->y0)),
                             within(FixedCeil(userRectangle->x1)), within(FixedCeil(userRectangle->y1))};
    PVXRect16 mapped;
    if (!State())
        return 0;
    if (!PVXMapInt16RectToBounds(whole, State()->path.Matrix(), mapped))
        return ClipClassDev(&kWholePlane); // it reaches further than any clip
    return ClipClassDev(&mapped);
}

int8_t PVXRasterPort::ClipClassDev(const PVXRect16* deviceRectangle)
{
    constexpr int8_t kInside = 1, kPartly = 0, kOutside = -1;
    if (!State() || !State()->clipOk)
        return kPartly;
    const PVXRunSet& clip = State()->clip;
    if (!RunsMeetRect(clip.Runs(), *deviceRectangle))
        return kOutside;
    if (!clip.Bounds().Contains(*deviceRectangle))
        return kPartly;
    if (clip.Runs().IsRectangle())
        return kInside;
    PVXRunSet part(Memory(), *deviceRectangle);
    if (!part.Intersect(clip))
        return kOutside;
    return part.Runs().IsRectangle() && part.Bounds() == *deviceRectangle ? kInside : kPartly;
}
