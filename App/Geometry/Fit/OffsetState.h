#pragma once

#include "App/Geometry/Fit/OffsetCurvePath.h"

#include <optional>

// An end of a piece of the offset curve, with the direction in which the piece runs there.
struct OffsetEnd {
    static OffsetEnd FromInput(const DVector2& point, const DVector2& inputTangent, bool isReversed)
    {
        return {point, isReversed ? -inputTangent : inputTangent, isReversed};
    }
    DVector2 InputTangent() const { return isReversed ? -tangent : tangent; }

    DVector2 point;
    DVector2 tangent;
    bool isReversed; // the piece runs against the input
};

// The offset curve of one contour as it grows: hands its pieces on, joins those that don't meet, and
// leaves out tiny ones.
class OffsetState {
public:
    // `distance` as for OffsetCurvePath. Ends closer than `tolerance` meet; what is smaller than `negligible`
    // can't start a contour.
    OffsetState(const OffsetSink& sink, const OffsetJoinSettings& joins, double distance, double tolerance,
                double negligible)
        : sink(sink),
          hold([this](const OffsetOutput& piece) { Hold(piece); }),
          joins(joins),
          distance(distance),
          tolerance(tolerance),
          negligible(negligible)
    {
    }

    OffsetState(const OffsetState&) = delete;
    OffsetState& operator=(const OffsetState&) = delete;

    void CloseContour(); // the input has come back to its start
    void EndContour();   // hands the last piece on; the next one starts a contour
    // The tangents are those of the input: a straight piece has none of its own that are exact.
    void EmitOffsetSegment(const DCubic2D& curve, const DVector2& startTangent, const DVector2& endTangent,
                           bool isReversed);
    // For a piece of input too small to be offset: the curve only turns around it, from one end to the other.
    void TurnInPlace(const DVector2& from, const DVector2& to, const DVector2& startTangent, const DVector2& endTangent,
                     bool isReversed);

private:
    bool HasStarted() const { return first.has_value(); }
    bool IsFarFromLast(const DVector2& point) const { return DVector2Distance(last->point, point) > tolerance; }
    double SmallestPiece() const { return HasStarted() ? tolerance : negligible; }

    void Hold(const OffsetOutput& piece);
    void JoinTo(const OffsetEnd& next);
    bool JoinOffsetEnds(const OffsetEnd& from, const OffsetEnd& to);
    void NoteTurn(const OffsetEnd& end, double gap);

    const OffsetSink& sink;
    const OffsetSink hold; // takes every piece
    const OffsetJoinSettings& joins;
    const double distance;
    const double tolerance;
    const double negligible;

    std::optional<OffsetEnd> first;   // where the offset contour started
    std::optional<OffsetEnd> last;    // where it has come to
    bool turnIsPending = false;       // a piece left out since then turned the curve
    std::optional<OffsetOutput> held; // the last piece, until it is known whether the contour closes with it
};
