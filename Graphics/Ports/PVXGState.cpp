/*
 * Keeps one level of a port's graphics state: path building and matrix changes go to the path,
 * while stroke, paint, clip alpha, pattern and calibration are recorded beside it. A level made
 * from a parent borrows its name and calibration records and counts its references to servers,
 * soft clips and pattern, so it must go before the parent does. Path calls depend on pathOk, which
 * a failed addition clears and NewPath sets again. Changes also clear knowsFill or knowsStroke, so
 * that a derived state does not reuse stale coverage. Colour setters let go of the old colour
 * server and pattern before they write the paint.
 */
#include "Graphics/Ports/PVXGState.h"

#include "Graphics/Ports/PVXPort.h"

#include <algorithm>
#include <cstring>

namespace {

// Cuts a colour component to the range 0 to kFixedOne: 2 * kFixedOne becomes kFixedOne, and
// anything negative becomes 0.
Fixed ClampToOne(Fixed value)
{
    return std::clamp(value, 0, kFixedOne);
}

void Retain(PVXServer* server)
{
    if (server)
        server->AddRef(server);
}

// Nulls the holder after the release, so a second call on the same member does nothing.
void ReleaseServer(PVXServer*& server)
{
    if (server)
        server->Release(server);
    server = nullptr;
}

// The new one is taken first: it may be the very one that is held.
void ReplaceServer(PVXServer*& held, PVXServer* server)
{
    Retain(server);
    ReleaseServer(held);
    held = server;
}

// Gives up one state's hold on a node. The node has a single reference on its server, however many
// states share the node, so the server is released along with the last hold.
void ReleaseNode(const PVXMemRecord* memory, PVXClipAlphaNode* node)
{
    if (--node->refCount)
        return;
    node->server->Release(node->server);
    PVXDeletePtr(memory, node);
}

// Number is deduced from x and y, which picks the Fixed or the float form of the matrix function.
// The change is made on a copy and handed back through SetMatrix, so the path is told of it.
template<class Number>
void ChangeMatrix(PVXPath& path, void (*change)(PVXMatrix&, Number, Number), Number x, Number y)
{
    PVXMatrix matrix = path.Matrix();
    change(matrix, x, y);
    path.SetMatrix(matrix);
}

} // namespace

// The calibration holders are declared before valid, so its initializer can already read their
// records. The segment store is made in the body, which can then only lower valid.
PVXGState::PVXGState(PVXPort& port, const PVXFixedMatrix& matrix)
    : parent(nullptr),
      port(port),
      memory(port.Memory()),
      path(memory, matrix),
      stroke(memory),
      paint{inlineName, kFixedOne, kPVXGray, 1, {0, 0, 0, 0}, kFixedOne},
      gray(memory),
      rgb(memory),
      cmyk(memory),
      lab(memory),
      valid(gray.Get() && rgb.Get() && cmyk.Get() && lab.Get())
{
    PVXSegmentStore* const store = PVXSegmentStore::New(memory);
    if (store) {
        path.AttachSegmentStore(store);
        // Gives up the reference that came from New, now that the path has been given the store.
        store->Release();
    }
    valid = valid && store;
}

// The copied paint still points to the parent's name. nameShared keeps this state from overwriting
// or freeing that text until SetName moves to storage of its own.
PVXGState::PVXGState(PVXGState& parent)
    : parent(&parent),
      port(parent.port),
      memory(parent.memory),
      path(parent.path),
      stroke(parent.stroke),
      paint(parent.paint),
      clipAlpha(parent.clipAlpha),
      softClips(parent.softClips),
      colorServer(parent.colorServer),
      alphaServer(parent.alphaServer),
      overPrint(parent.overPrint),
      gray(parent.gray),
      rgb(parent.rgb),
      cmyk(parent.cmyk),
      lab(parent.lab),
      valid(parent.valid),
      pathOk(parent.pathOk),
      dashOk(parent.dashOk),
      postScript(parent.postScript),
      knowsFill(parent.knowsFill),
      knowsStroke(parent.knowsStroke),
      name(parent.name),
      nameShared(true),
      patternMatrix(parent.patternMatrix),
      patternBaseMatrix(parent.patternBaseMatrix),
      pattern(parent.pattern)
{
    // Each node gets one more hold, because ReleaseSoftClips later takes one from each. Two nodes
    // at 1 become 2 and 2; a clip that the copy then pushes starts at 1 and is freed when the copy
    // pops it.
    for (PVXClipAlphaNode* node = softClips; node; node = node->next)
        ++node->refCount;
    Retain(colorServer);
    Retain(alphaServer);
    if (pattern)
        pattern->AddRef();
}

PVXGState::~PVXGState()
{
    FreeName();
    ReleaseServer(alphaServer);
    PVXGState::ClearPaintSources(true);
    ReleaseSoftClips();
}

// A failure is reported once: with pathOk cleared, the path methods skip further additions,
// without another SetError, until NewPath.
void PVXGState::CheckPath(bool added)
{
    if (added)
        return;
    pathOk = false;
    port.SetError();
}

// For segments, which change what the path covers; a bare move goes straight to CheckPath and
// leaves both flags standing. The flags fall whether or not the addition worked.
void PVXGState::PathGrew(bool added)
{
    knowsFill = knowsStroke = false;
    CheckPath(added);
}

void PVXGState::NewPath()
{
    path.NewPath();
    pathOk = true;
    knowsFill = knowsStroke = false;
}

void PVXGState::MoveToFloat(float x, float y)
{
    if (pathOk)
        CheckPath(path.MoveTo(x, y));
}

void PVXGState::MoveTo(const PVXPoint& point)
{
    if (pathOk)
        CheckPath(path.MoveTo(point));
}

void PVXGState::RMoveTo(const PVXPoint& offset)
{
    if (pathOk)
        CheckPath(path.RMoveTo(offset));
}

void PVXGState::LineToFloat(float x, float y)
{
    if (pathOk)
        PathGrew(path.LineTo(x, y));
}

void PVXGState::LineTo(const PVXPoint& point)
{
    if (pathOk)
        PathGrew(path.LineTo(point));
}

void PVXGState::CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3)
{
    if (pathOk)
        PathGrew(path.CurveTo(x1, y1, x2, y2, x3, y3));
}

void PVXGState::CurveTo(const PVXPoint& p1, const PVXPoint& p2, const PVXPoint& p3)
{
    if (pathOk)
        PathGrew(path.CurveTo(p1, p2, p3));
}

void PVXGState::CurveToVFloat(float x2, float y2, float x3, float y3)
{
    if (pathOk)
        PathGrew(path.CurveToV(x2, y2, x3, y3));
}

void PVXGState::CurveToV(const PVXPoint& p2, const PVXPoint& p3)
{
    if (pathOk)
        PathGrew(path.CurveToV(p2, p3));
}

void PVXGState::ClosePath()
{
    if (pathOk)
        CheckPath(path.ClosePath());
    knowsStroke = false; // a fill closes every subpath anyway
}

void PVXGState::DeviceMoveTo(const PVXPoint& devicePoint)
{
    if (pathOk)
        CheckPath(path.DeviceMoveTo(devicePoint));
}

void PVXGState::HintedMoveTo(const PVXHintedPoint* point)
{
    if (pathOk)
        CheckPath(path.HintedMoveTo(*point));
}

void PVXGState::HintedLineTo(const PVXHintedPoint* point)
{
    if (pathOk)
        PathGrew(path.HintedLineTo(*point));
}

void PVXGState::HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3)
{
    if (pathOk)
        PathGrew(path.HintedCurveTo(*p1, *p2, *p3));
}

// The matrix shapes the stroke, so here and in the other matrix methods knowsStroke falls while
// knowsFill stands.
void PVXGState::Translate(Fixed tx, Fixed ty)
{
    ChangeMatrix(path, PVXTranslateMatrix, tx, ty);
    knowsStroke = false;
}

void PVXGState::TranslateFloat(float tx, float ty)
{
    ChangeMatrix(path, PVXTranslateMatrix, tx, ty);
    knowsStroke = false;
}

void PVXGState::Scale(Fixed sx, Fixed sy)
{
    ChangeMatrix(path, PVXScaleMatrix, sx, sy);
    knowsStroke = false;
}

void PVXGState::ScaleFloat(float sx, float sy)
{
    ChangeMatrix(path, PVXScaleMatrix, sx, sy);
    knowsStroke = false;
}

void PVXGState::Concat(const void* matrix, bool isFloat)
{
    // The flag alone tells the two layouts apart; a wrong one would read the six numbers as the
    // wrong type.
    if (isFloat)
        path.Concat(*static_cast<const PVXFloatMatrix*>(matrix));
    else
        path.Concat(*static_cast<const PVXFixedMatrix*>(matrix));
    knowsStroke = false;
}

void PVXGState::SetMatrix(const void* matrix, bool isFloat)
{
    if (isFloat)
        path.SetMatrix(*static_cast<const PVXFloatMatrix*>(matrix));
    else
        path.SetMatrix(*static_cast<const PVXFixedMatrix*>(matrix));
    knowsStroke = false;
}

void PVXGState::SetLineWidth(Fixed width)
{
    stroke.SetLineWidth(width);
    knowsStroke = false;
}

void PVXGState::SetLineDash(Fixed phase, int32_t count, const Fixed* values)
{
    // The outcome stays in dashOk until the next call; it neither clears pathOk nor calls SetError
    // here.
    dashOk = stroke.SetLineDash(phase, count, values);
    knowsStroke = false;
}

void PVXGState::SetLineCap(int32_t cap)
{
    stroke.SetLineCap(cap);
    knowsStroke = false;
}

void PVXGState::SetLineJoin(int32_t join)
{
    stroke.SetLineJoin(join);
    knowsStroke = false;
}

void PVXGState::SetMiterLimit(Fixed limit)
{
    stroke.SetMiterLimit(limit);
    knowsStroke = false;
}

void PVXGState::SetStrokeAdjust(uint32_t flag)
{
    stroke.strokeAdjust = flag;
    knowsStroke = false;
}

void PVXGState::ClearPaintSources(bool dropPattern)
{
    ReleaseServer(colorServer);
    if (dropPattern && pattern) {
        pattern->Release();
        pattern = nullptr;
    }
}

void PVXGState::SetColor(const PVXColor* color)
{
    // Copying the record overwrites alpha, which SetColor must leave as it was.
    const Fixed alpha = paint.alpha;
    ClearPaintSources(true);
    const char* newName = color->name;
    paint = *color;
    paint.alpha = alpha;
    // After the copy, paint.name is the caller's pointer. SetName copies the text and points the
    // paint to the state's own storage.
    SetName(newName);
}

void PVXGState::SetColorAlpha(const PVXColor* color)
{
    ReleaseServer(alphaServer);
    const Fixed alpha = color->alpha;
    SetColor(color);
    // Must follow SetColor, which puts the old alpha back.
    paint.alpha = alpha;
}

// Starts a colour without a name and at full tint, and leaves alpha alone. The old components also
// stay until the caller writes those its model uses: after SetGray, elements 1 to 3 still hold
// earlier values.
void PVXGState::SetProcessColor(uint32_t model, bool calibrated)
{
    ClearPaintSources(true);
    paint.model = model;
    paint.calibrated = calibrated;
    paint.tint = kFixedOne;
    SetName("");
}

void PVXGState::SetGray(Fixed gray)
{
    SetProcessColor(kPVXGray, false);
    paint.component[0] = ClampToOne(gray);
}

void PVXGState::SetRGBColor(Fixed r, Fixed g, Fixed b)
{
    SetProcessColor(kPVXRGB, false);
    paint.component[0] = ClampToOne(r);
    paint.component[1] = ClampToOne(g);
    paint.component[2] = ClampToOne(b);
}

void PVXGState::SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k)
{
    SetProcessColor(kPVXCMYK, false);
    paint.component[0] = ClampToOne(c);
    paint.component[1] = ClampToOne(m);
    paint.component[2] = ClampToOne(y);
    paint.component[3] = ClampToOne(k);
}

void PVXGState::SetCalGray(Fixed gray)
{
    SetGray(gray);
    // Must come after SetGray, which clears the flag through SetProcessColor. The RGB and CMYK
    // forms follow the same order.
    paint.calibrated = true;
}

void PVXGState::SetCalRGBColor(Fixed r, Fixed g, Fixed b)
{
    SetRGBColor(r, g, b);
    paint.calibrated = true;
}

void PVXGState::SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k)
{
    SetCMYKColor(c, m, y, k);
    paint.calibrated = true;
}

void PVXGState::SetLabColor(Fixed lightness, Fixed a, Fixed b)
{
    SetProcessColor(kPVXLab, true);
    paint.component[0] = std::clamp(lightness, 0, 100 * kFixedOne);
    paint.component[1] = a;
    paint.component[2] = b;
    if (const PVXLabCalibration* calibration = lab.Get()) {
        const Fixed* range = calibration->range; // a client's, so it may be upside down
        // std::clamp needs ordered bounds; this nesting gives a defined result without them. With
        // a range of 10 to -10 and a at 0, min gives -10 and max then gives 10.
        paint.component[1] = std::max(range[0], std::min(a, range[1]));
        paint.component[2] = std::max(range[2], std::min(b, range[3]));
    }
}

// Frees a block of this state's own, but not a borrowed name or the inline array. paint.name is
// not touched, so SetName has to set it afterwards.
void PVXGState::FreeName()
{
    if (!nameShared && name != inlineName)
        PVXDeletePtr(memory, name);
    name = inlineName;
    nameShared = false;
}

void PVXGState::SetName(const char* newName)
{
    if (!newName)
        newName = "";
    // A borrowed name is dropped without being freed, and before the copy below could write into
    // the parent's text.
    if (nameShared) {
        name = inlineName;
        nameShared = false;
    }
    const size_t size = std::strlen(newName) + 1;
    // A block from an earlier long name is reused while it is large enough. Inline, 31 characters
    // and the closing zero just fit; 32 characters need a block.
    const size_t capacity = name == inlineName ? sizeof(inlineName) : PVXPtrSize(name);
    if (size > capacity) {
        FreeName();
        if (void* block = PVXNewPtr(memory, size)) {
            name = static_cast<char*>(block);
        } else {
            port.SetError();
            // FreeName has already gone back to the inline array, so the colour ends up with an
            // empty name there.
            newName = "";
        }
    }
    std::memmove(name, newName, std::strlen(newName) + 1); // it may be the name that stands there
    paint.name = name;
}

void PVXGState::SetOpacity(const Fixed* opacity)
{
    ReleaseServer(alphaServer);
    paint.alpha = *opacity;
}

void PVXGState::SetAlphaServer(PVXServer* server)
{
    ReplaceServer(alphaServer, server);
}

void PVXGState::SetColorServer(PVXServer* server)
{
    // Taken before the old sources go, since it may be the server already held, whose last
    // reference could otherwise be dropped.
    Retain(server);
    ClearPaintSources(true);
    colorServer = server;
}

void PVXGState::SetColorServerKeepPattern(PVXServer* server)
{
    Retain(server);
    // The pattern stays beside the new server, unlike in SetColorServer.
    ClearPaintSources(false);
    colorServer = server;
}

void PVXGState::ClipAlpha(const Fixed* factor)
{
    // Factors accumulate: one half followed by one half leaves a quarter.
    clipAlpha = PVXFixMul(clipAlpha, *factor);
}

void PVXGState::ClipAlphaServer(PVXServer* server)
{
    if (!server)
        return;
    // The block comes first, so a failure leaves the server's count and the list as they were.
    void* block = PVXNewPtr(memory, sizeof(PVXClipAlphaNode));
    if (!block) {
        port.SetError();
        return;
    }
    Retain(server);
    softClips = new (block) PVXClipAlphaNode{server, 1, softClips};
}

void PVXGState::PopClipAlphaServer()
{
    if (PVXClipAlphaNode* newest = softClips) {
        // The link is read before ReleaseNode, which may delete the node. Only this state's list
        // gets shorter; another state that shares the node keeps it.
        softClips = newest->next;
        ReleaseNode(memory, newest);
    }
}

void PVXGState::ReleaseSoftClips()
{
    while (softClips)
        PopClipAlphaServer();
}

// Null removes the pattern, but the matrix is read all the same. The new pattern is referenced
// before the old one goes, as they may be the same port.
bool PVXGState::SetPattern(PVXPort* newPattern, const void* matrix, bool isFloat)
{
    if (newPattern)
        newPattern->AddRef();
    ClearPaintSources(true);
    pattern = newPattern;
    if (isFloat)
        PVXSetPVXMatrixFloat(patternMatrix, *static_cast<const PVXFloatMatrix*>(matrix));
    else
        PVXSetPVXMatrix(patternMatrix, *static_cast<const PVXFixedMatrix*>(matrix));
    // A snapshot: later changes to the current matrix do not move the pattern.
    patternBaseMatrix = path.Matrix();
    return true;
}

void PVXGState::SetGrayCalibration(const PVXGrayCalibrationHead* head)
{
    // Set fails only when a record of its own cannot be allocated; the state then goes on with the
    // record it had.
    if (!gray.Set(head))
        port.SetError();
}

void PVXGState::SetRGBCalibration(const PVXRGBCalibrationHead* head)
{
    if (!rgb.Set(head))
        port.SetError();
}

void PVXGState::SetCMYKCalibration(const PVXCMYKCalibrationHead* head)
{
    if (!cmyk.Set(head))
        port.SetError();
}

void PVXGState::SetLabCalibration(const PVXLabCalibrationHead* head)
{
    if (!lab.Set(head))
        port.SetError();
}

// The record still belongs to its holder, or to an ancestor's while it is shared. Null means an
// unknown model or a record that could not be allocated.
void* PVXGState::GetCalibration(uint32_t model) const
{
    switch (model) {
    case kPVXGray:
        return gray.Get();
    case kPVXRGB:
        return rgb.Get();
    case kPVXCMYK:
        return cmyk.Get();
    case kPVXLab:
        return lab.Get();
    }
    return nullptr;
}
