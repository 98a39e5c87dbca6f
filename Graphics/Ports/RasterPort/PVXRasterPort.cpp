/*
 * Sets up and takes down a raster port, moves through its stack of graphics states, and passes
 * settings to the current state or the devices. The stack can be without a current state, so the
 * calls that need one check for it and otherwise do nothing or give an empty answer. Failures are
 * gathered in one error flag. Leaving a state also has to bring the clip up to date and finish a
 * transparency group that began with it.
 */
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include "Graphics/Devices/ContextDevice.h"
#include "Graphics/Devices/GlobalScreenDevices.h"

#include <algorithm>
#include <utility>

// A raster port's life, its graphics states and its settings.

namespace {

// Without a device or a context the first screen gives the matrix, if there is one; a context
// alone starts from the identity.
const PVXFixedMatrix& InitialMatrix(const PVXRasterDevice* device, const ContextDevice* context)
{
    if (!device && !context && gScreenDevices && gScreenDevices->Count() > 0)
        device = gScreenDevices->Device(0);
    return device ? device->matrix : kIdentityFixedMatrix;
}

} // namespace

PVXRasterPort::PVXRasterPort(const PVXMemRecord& memory, void* context, void* window)
    : PVXRasterPort(memory, nullptr, nullptr, PVXNew<ContextDevice>(&memory, &memory, context, window))
{
    // The other constructor has run by now and set the flag from the bottom state, so this may
    // only add an error, not clear one.
    if (!devices.context)
        error = true;
}

PVXRasterPort::PVXRasterPort(const PVXMemRecord& memory, PVXDeleteNotifyProc deleteNotify, PVXRasterDevice* device,
                             ContextDevice* context)
    : PVXPort(memory, kPVXRasterPort, deleteNotify),
      states(*this, InitialMatrix(device, context)),
      devices(*this, device, context),
      visibleRegion(Memory(), kWholePlane),
      effectiveClip(Memory(), kWholePlane),
      savedClip(Memory()),
      savedEffectiveClip(Memory()),
      movedRuns(Memory())
{
    error = !State()->valid;
}

PVXRasterPort::~PVXRasterPort()
{
    // Groups still open are discarded here, not ended as in GRestore. The loop stops at the bottom
    // state, which goes with the stack itself.
    while (states.Level() > 1) {
        if (State() && State()->group)
            DiscardGroup(State()->group);
        PopState();
    }
    if (modalDepth > 0)
        CloseModalUpdate();
    PVXDeletePtr(Memory(), maskRoom);
    PVXDeletePtr(Memory(), edgeRoom);
}

bool PVXRasterPort::GetError()
{
    // Reading clears the flag, so an error is reported once.
    return std::exchange(error, false);
}

void PVXRasterPort::SetError()
{
    error = true;
}

// ---- Graphics states

PVXGState* PVXRasterPort::CurrentGState()
{
    return State();
}

int32_t PVXRasterPort::CurrentGStateLevel()
{
    return states.Level();
}

void PVXRasterPort::GSave()
{
    // Without a state before the push, its failure is nothing new and raises no further error.
    const bool hadState = State();
    if (!states.Push() && hadState)
        SetError();
}

void PVXRasterPort::PopState()
{
    // Forgotten before the pop, as the pointer would otherwise outlive its state.
    if (State() == modalState)
        modalState = nullptr;
    states.Pop();
}

void PVXRasterPort::GRestore()
{
    if (states.Level() == 1)
        return;
    // Both are read before the pop, which takes the state away. The clip is brought up to date
    // next, so that the group ends in the outer state with its clip in force.
    const bool clipChanged = State() && State()->clipChanged;
    PVXRasterDevice* const group = State() ? State()->group : nullptr;
    PopState();
    ClipWasRestored(clipChanged);
    if (group)
        EndGroup(group);
}

void PVXRasterPort::GRestoreAll()
{
    // One level at a time, so that each group on the way is ended in its own outer state. The clip
    // is reset even when only the bottom state was there.
    while (states.Level() > 1)
        GRestore();
    ClipWasReset();
}

void PVXRasterPort::HintedMoveTo(const PVXHintedPoint* point)
{
    if (State())
        State()->HintedMoveTo(point);
}

void PVXRasterPort::HintedLineTo(const PVXHintedPoint* point)
{
    if (State())
        State()->HintedLineTo(point);
}

void PVXRasterPort::HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3)
{
    if (State())
        State()->HintedCurveTo(p1, p2, p3);
}

void PVXRasterPort::SetColorServerKeepPattern(PVXServer* server)
{
    if (State())
        State()->SetColorServerKeepPattern(server);
}

void PVXRasterPort::SetMatrix(const void* matrix, bool isFloat)
{
    if (State())
        State()->SetMatrix(matrix, isFloat);
}

int32_t PVXRasterPort::CurrentMatrix(PVXFixedMatrix* fixedMatrix, PVXFloatMatrix* floatMatrix)
{
    if (!State())
        return 0;
    // Only the output that fits the matrix is written: 2 stands for the float one, 1 for the fixed
    // one, and 0 for no state, with neither touched.
    const PVXMatrix& matrix = State()->path.Matrix();
    if (matrix.isFloat) {
        *floatMatrix = matrix.real;
        return 2;
    }
    *fixedMatrix = matrix.fixed;
    return 1;
}

bool PVXRasterPort::MapPoint(PVXPoint* point)
{
    return State() && State()->path.Matrix().Map(*point);
}

bool PVXRasterPort::InverseMapPoint(PVXPoint* point)
{
    const PVXMatrix* inverse = State() ? State()->path.InverseMatrix() : nullptr;
    return inverse && inverse->Map(*point);
}

void PVXRasterPort::IteratePathSegs(PVXPathPointProc moveTo, PVXPathPointProc lineTo, PVXPathCurveProc curveTo,
                                    PVXPathCloseProc closePath, void* data)
{
    if (!State())
        return;
    const PVXPath& path = State()->path;
    // A curve takes three segments: at index 4 it reads 4, 5 and 6 and leaves the index at 7. The
    // procs get copies of the points, so they can't alter the path through them. The walk ends as
    // soon as one returns false; border segments are passed over.
    const auto visit = [&](int32_t& i) {
        const PVXSegment segment = path.Segments()[i++];
        const PVXPoint point = segment.Point();
        switch (segment.kind) {
        case kMoveTo:
            return moveTo(&point, data);
        case kLineTo:
            return lineTo(&point, data);
        case kCurveTo: {
            const PVXPoint p2 = path.Segments()[i].Point(), p3 = path.Segments()[i + 1].Point();
            i += 2;
            return curveTo(&point, &p2, &p3, data);
        }
        case kClosePath:
            return closePath(data);
        case kBorderTo:
            return true;
        }
        return false;
    };
    for (int32_t i = 0; i < path.SegmentCount();)
        if (!visit(i))
            return;
}

bool PVXRasterPort::CurrentStrokeParams(Fixed* width, Fixed* phase, int32_t* count, const Fixed** values, int32_t* cap,
                                        int32_t* join, Fixed* limit, uint32_t* adjust)
{
    if (!State())
        return false;
    State()->stroke.GetParams(width, phase, count, values, cap, join, limit, adjust);
    return true;
}

void PVXRasterPort::KeepThinParts(uint32_t flag)
{
    if (State())
        State()->keepsThinParts = flag;
}

void PVXRasterPort::SetXORMode(uint32_t flag)
{
    if (State())
        State()->isXOR = flag;
}

void PVXRasterPort::EnableHalftoning(uint32_t flag)
{
    if (State())
        State()->halftones = flag;
}

const PVXColor* PVXRasterPort::CurrentSrcColor()
{
    // Points into the state, so it must not be used after that state is popped.
    return State() ? &State()->paint : nullptr;
}

void PVXRasterPort::CurrentDstColor(PVXRasterDevice* device, Fixed* out)
{
    if (State()) {
        device->spotColorProc(device, &State()->paint, State()->GetCalibration(State()->paint.model), out);
        return;
    }
    // Without a state the color is all zeros, as many as the device's color model has components;
    // `out` needs room for them.
    const uint32_t model = device->image->colorSpace & kPVXModelMask;
    std::fill_n(out, ComponentsOf(model), 0);
}

// ---- Settings

void PVXRasterPort::SetPortVerifyVisProc(PVXVerifyVisProc proc)
{
    devices.verifyVisible = proc;
}

void PVXRasterPort::SetPortCursorProc(PVXCursorProc proc)
{
    cursorProc = proc;
}

void PVXRasterPort::SetPortDevResourceProc(PVXDevResourceProc proc)
{
    devices.resourceProc = proc;
}

void PVXRasterPort::SetWinDCProc(PVXWinDCProc proc, void* clientData)
{
    if (devices.context)
        devices.context->SetProc(proc, clientData);
}

void PVXRasterPort::SetHalftoneOrigin(const PVXPoint16* origin)
{
    halftoneOrigin = *origin;
}

void PVXRasterPort::SetGlobalDeviceOffset(const PVXPoint16* offset)
{
    devices.SetOffset(*offset);
}

void PVXRasterPort::SetAntiAliasPolicy(uint32_t* policy, uint32_t* level)
{
    uint32_t plainLevel = 1;
    if (!level)
        level = &plainLevel;
    // Judged before the swaps, which hand the former settings back through the same pointers.
    // Policy 2 with level 4 is kept, with level 1 it turns into 0; policy 1 is kept with its level
    // set to 1, and any other policy becomes 0.
    const bool isOn = *policy == 1, hasLevel = *policy == 2 && *level > 1;
    std::swap(*policy, antiAliasPolicy);
    std::swap(*level, antiAliasLevel);
    if (!isOn && !hasLevel)
        antiAliasPolicy = 0;
    if (!hasLevel)
        antiAliasLevel = 1;
}
