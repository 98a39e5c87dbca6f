#pragma once

#include "Graphics/Raster/HintedPoint.h"
#include "Graphics/Raster/Matrix.h"
#include "Graphics/Raster/Memory.h"
#include "Graphics/Raster/SegmentStore.h"

// A path under construction: points come in user space, go through the matrix of their moment and are kept as
// device segments. What reaches beyond the device range is cut off along its border, so that everything inside keeps
// its shape. Every appending call answers false when memory is exhausted, and then leaves the path as it was; a call
// that needs a current point does nothing without one.
class PVXPath final : public PVXSegmentSink {
public:
    // The memory record must outlive the path.
    PVXPath(const PVXMemRecord* memory, const PVXMatrix& matrix);
    PVXPath(const PVXMemRecord* memory, const PVXFixedMatrix& matrix);
    // Shares the segments of the source. Copies go before their source, and the newest copy first.
    PVXPath(PVXPath& source);
    PVXPath(const PVXPath&) = delete;
    PVXPath& operator=(const PVXPath&) = delete;
    ~PVXPath();

    // The store takes over from the path's own; the path, which must be empty, adds a reference. Without this call a
    // path makes a store when it needs one.
    void AttachSegmentStore(PVXSegmentStore* store);

    void NewPath();
    bool MoveTo(PVXPoint point);
    bool MoveTo(float x, float y);
    bool RMoveTo(PVXPoint offset);
    bool LineTo(PVXPoint point);
    bool LineTo(float x, float y);
    bool CurveTo(PVXPoint control1, PVXPoint control2, PVXPoint end);
    bool CurveTo(float x1, float y1, float x2, float y2, float x3, float y3);
    // The first control point is the current point.
    bool CurveToV(PVXPoint control2, PVXPoint end);
    bool CurveToV(float x2, float y2, float x3, float y3);
    bool ClosePath();

    // In device space, past the matrix.
    bool DeviceMoveTo(PVXPoint point);
    bool Add(const PVXSegment* segments, int32_t count) override;

    bool HintedMoveTo(const PVXHintedPoint& point);
    bool HintedLineTo(const PVXHintedPoint& point);
    bool HintedCurveTo(const PVXHintedPoint& control1, const PVXHintedPoint& control2, const PVXHintedPoint& end);

    // The segments already there stay where they are.
    const PVXMatrix& Matrix() const { return matrix; }
    void SetMatrix(const PVXMatrix& newMatrix);
    void SetMatrix(const PVXFixedMatrix& newMatrix);
    void SetMatrix(const PVXFloatMatrix& newMatrix);
    void Concat(const PVXFixedMatrix& first);
    void Concat(const PVXFloatMatrix& first);
    // From device to user space, kept until the matrix changes; null when the matrix is singular.
    const PVXMatrix* InverseMatrix() const;

    // In device space; false when there is none.
    bool CurrentPoint(PVXPoint& out) const;
    // Valid until the path or one that shares its store changes.
    const PVXSegment* Segments() const;
    int32_t SegmentCount() const { return count; }
    bool IsEmpty() const { return count == 0; }
    // Of every segment point; false for an empty path.
    bool Bounds(PVXRect& out) const;

    // What closes the last subpath for a fill when the straight way between its ends is not within the device range;
    // else nothing. Returns the number of segments.
    static constexpr int32_t kMostBorderSegments = 5;
    int32_t BorderSegments(PVXSegment out[kMostBorderSegments]) const;

private:
    // A point as kept, and where it really lies when that is beyond the device range.
    struct Place {
        PVXPoint point;
        bool outside;
        PVXExactPoint exact;
    };
    enum class Inverse : uint8_t { unknown, known, singular };

    static PVXExactPoint ExactlyAt(const Place& place);

    PVXSegment* Extend(int32_t added);
    bool MakeRoom(int32_t added);
    bool Append(PVXPoint point, PVXSegmentKind kind);
    bool AppendMoveTo(PVXPoint point);
    bool AppendCurve(const PVXPoint points[3]);
    bool MapsInside(PVXPoint& point) const;
    bool StartSubpath(Place place);
    bool MoveToExactly(PVXExactPoint to);
    bool LineToExactly(PVXExactPoint to);
    bool CurveToExactly(PVXExactPoint control1, PVXExactPoint control2, PVXExactPoint end);
    bool CurvePiece(const PVXExactPoint curve[4], int depth);

    const PVXMemRecord* memory;
    PVXMatrix matrix;
    bool hasCurrent = false;
    Place current;
    Place start;
    PVXSegmentStore* store = nullptr;
    int32_t first = 0; // index into the store
    int32_t count = 0;
    int32_t copies = 0;
    PVXPath* source = nullptr; // the path this one shares the store of
    int32_t sourcePinned = 0;
    mutable Inverse inverseState = Inverse::unknown;
    mutable PVXMatrix inverse;
};
