#pragma once

class Point2D;

// Where art writes its paths as PostScript. The origin offset is added to every point.
class PsOutput {
public:
    virtual ~PsOutput() = default;

    virtual void MoveTo(const Point2D& point) = 0;
    virtual void LineTo(const Point2D& point, bool corner) = 0;
    virtual void CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner) = 0;

    // The painting operators leave the line open; NewLine ends it.
    virtual void Stroke(bool closed) = 0;
    virtual void FillStroke(bool closed) = 0;
    virtual void Fill(bool closed) = 0;
    virtual void NoPaint(bool closed) = 0;
    virtual void Clip() = 0;
    virtual void BeginGuide() = 0;
    virtual void EndGuide() = 0;
    virtual void NewLine() = 0;
};
