#pragma once

#include "Graphics/Color/PVXColor.h"
#include "Graphics/Images/PVXServer.h"
#include "Graphics/Ports/PVXStrokeParams.h"
#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/Path.h"

class PVXPort;

// Holds the calibration of one colour model for a graphics state. A copy shares the record of the state it was
// made from until it is given another one.
template<class Head, class Record, void (*Make)(const Head*, Record*), bool (*Same)(const Head*, const Head*)>
class PVXCalHolder {
public:
    explicit PVXCalHolder(const PVXMemRecord* memory) : memory(memory)
    {
        record = NewRecord();
        if (record)
            Make(nullptr, record);
    }
    PVXCalHolder(const PVXCalHolder& parent)
        : record(parent.record),
          shared(true),
          memory(parent.memory),
          changed(parent.changed)
    {
    }
    PVXCalHolder& operator=(const PVXCalHolder&) = delete;
    ~PVXCalHolder()
    {
        if (!shared)
            PVXDeletePtr(memory, record);
    }

    // Without a head: the library's default. False when there is no memory for a record of its own; the old one then
    // stays.
    bool Set(const Head* head)
    {
        changed = true;
        if (head && record && Same(head, record))
            return true;
        if (shared || !record) {
            Record* own = NewRecord();
            if (!own)
                return false;
            record = own;
            shared = false;
        }
        Make(head, record);
        return true;
    }

    Record* Get() const { return record; }
    bool IsChanged() const { return changed; }

private:
    Record* NewRecord() const { return static_cast<Record*>(PVXNewPtr(memory, sizeof(Record))); }

    Record* record;
    bool shared = false;
    const PVXMemRecord* memory;
    bool changed = false;
};

using PVXGrayCalHolder =
    PVXCalHolder<PVXGrayCalibrationHead, PVXGrayCalibration, MakeGrayCalibration, SameGrayCalibration>;
using PVXRGBCalHolder = PVXCalHolder<PVXRGBCalibrationHead, PVXRGBCalibration, MakeRGBCalibration, SameRGBCalibration>;
using PVXCMYKCalHolder =
    PVXCalHolder<PVXCMYKCalibrationHead, PVXCMYKCalibration, MakeCMYKCalibration, SameCMYKCalibration>;
using PVXLabCalHolder = PVXCalHolder<PVXLabCalibrationHead, PVXLabCalibration, MakeLabCalibration, SameLabCalibration>;

// One level of a port's graphics state: the path with its matrix, the stroke parameters, the paint and what
// it is painted through. A copy shares what is expensive with the state it was made from, which must outlive it.
// Failures are told to the port.
class PVXGState {
public:
    PVXGState(PVXPort& port, const PVXFixedMatrix& matrix);
    PVXGState(PVXGState& parent);
    PVXGState& operator=(const PVXGState&) = delete;

    // The path. After a failure nothing is added to it until NewPath.
    void NewPath();
    void MoveToFloat(float x, float y);
    void MoveTo(const PVXPoint& point);
    void RMoveTo(const PVXPoint& offset);
    void LineToFloat(float x, float y);
    void LineTo(const PVXPoint& point);
    void CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3);
    void CurveTo(const PVXPoint& p1, const PVXPoint& p2, const PVXPoint& p3);
    // The first control point is the current point.
    void CurveToVFloat(float x2, float y2, float x3, float y3);
    void CurveToV(const PVXPoint& p2, const PVXPoint& p3);
    void ClosePath();
    void DeviceMoveTo(const PVXPoint& devicePoint);
    void HintedMoveTo(const PVXHintedPoint* point);
    void HintedLineTo(const PVXHintedPoint* point);
    void HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3);
    // Lets go of the colour server and, when asked to, of the pattern.
    void ClearPaintSources(bool dropPattern);

    virtual ~PVXGState();

    void Translate(Fixed tx, Fixed ty);
    void TranslateFloat(float tx, float ty);
    void Scale(Fixed sx, Fixed sy);
    void ScaleFloat(float sx, float sy);
    // Six Fixed, or six floats with the flag.
    void Concat(const void* matrix, bool isFloat);
    void SetMatrix(const void* matrix, bool isFloat);

    void SetLineWidth(Fixed width);
    void SetLineDash(Fixed phase, int32_t count, const Fixed* values);
    void SetLineCap(int32_t cap);
    void SetLineJoin(int32_t join);
    void SetMiterLimit(Fixed limit);
    void SetStrokeAdjust(uint32_t flag);

    // Each drops the colour server and the pattern. Components outside their range are cut to it, except in
    // SetColor and SetColorAlpha, which keep the record as it is.
    void SetColor(const PVXColor* color);      // all but its alpha
    void SetColorAlpha(const PVXColor* color); // with its alpha; drops the alpha server too
    void SetGray(Fixed gray);
    void SetRGBColor(Fixed r, Fixed g, Fixed b);
    void SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k);
    void SetCalGray(Fixed gray);
    void SetCalRGBColor(Fixed r, Fixed g, Fixed b);
    void SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k);
    void SetLabColor(Fixed lightness, Fixed a, Fixed b);

    void SetOpacity(const Fixed* opacity);
    void SetAlphaServer(PVXServer* server);
    void SetColorServer(PVXServer* server);
    void SetColorServerKeepPattern(PVXServer* server);
    void ClipAlpha(const Fixed* factor);
    void ClipAlphaServer(PVXServer* server); // pushes a soft clip
    void PopClipAlphaServer();
    void ReleaseSoftClips();

    bool SetPattern(PVXPort* pattern, const void* matrix, bool isFloat);
    PVXPort* GetPattern() const { return pattern; }
    const PVXMatrix& GetPatternMatrix() const { return patternMatrix; }
    const PVXMatrix& GetPatternBaseMatrix() const { return patternBaseMatrix; }

    void SetGrayCalibration(const PVXGrayCalibrationHead* head);
    void SetRGBCalibration(const PVXRGBCalibrationHead* head);
    void SetCMYKCalibration(const PVXCMYKCalibrationHead* head);
    void SetLabCalibration(const PVXLabCalibrationHead* head);
    // The full record of a colour model, or null.
    void* GetCalibration(uint32_t model) const;

    PVXGState* const parent; // null for a bottom state
    PVXPort& port;
    const PVXMemRecord* const memory; // the port's
    PVXPath path;                     // holds the current matrix
    PVXStrokeParams stroke;
    PVXColor paint;
    Fixed clipAlpha = kFixedOne;
    PVXClipAlphaNode* softClips = nullptr; // the newest
    PVXServer* colorServer = nullptr;
    PVXServer* alphaServer = nullptr;
    uint32_t overPrint = 0;
    PVXGrayCalHolder gray;
    PVXRGBCalHolder rgb;
    PVXCMYKCalHolder cmyk;
    PVXLabCalHolder lab;
    bool valid; // the path got its store, and the calibrations their records
    bool pathOk = true;
    bool dashOk = true;
    bool postScript = false;

protected:
    // For a kind of state that keeps what the path covers: set once that is worked out, and reset here as soon as the
    // path, or what shapes its stroke, changes.
    bool knowsFill = false;
    bool knowsStroke = false;

private:
    static constexpr int kInlineName = 32;

    void CheckPath(bool added);
    void PathGrew(bool added);
    void SetProcessColor(uint32_t model, bool calibrated);
    void SetName(const char* name);
    void FreeName();

    char inlineName[kInlineName] = "";
    char* name = inlineName; // what the paint's name points to
    bool nameShared = false;
    PVXMatrix patternMatrix = {};
    PVXMatrix patternBaseMatrix = {};
    PVXPort* pattern = nullptr;
};
