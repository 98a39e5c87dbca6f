#pragma once

#include "App/Geometry/IntPoint.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/View/RgbaColor.h"
#include "App/System/Allocation.h"

class Bezier2D;
class DrawingPortBase;
class Matrix4;

// Maps the page (y up) onto a rectangle of a drawing port's pixels (y down) with one scale, draws
// there, and tests what lies within three pixels of the mouse.
class ViewMapping : public Allocated {
public:
    // On the whole port. Without one it only converts and tests, for 512 by 512 pixels.
    explicit ViewMapping(DrawingPortBase* port);
    virtual ~ViewMapping() = default;

    virtual void SetPageRect(const Point2D& min, const Point2D& max);
    void SetDeviceRect(const IntPoint& origin, const IntPoint& corner);

    Matrix4 GetMatrix() const;
    IntPoint PageToDevice(const Point2D& page) const;
    Point2D PageToDeviceF(const Point2D& page) const;   // not rounded
    IntRect PageRectToDevice(const Rect2D& page) const; // with a margin of 4 pixels
    Point2D DeviceToPage(const IntPoint& device) const;

    void SetColor(const RgbaColor& color);
    void DrawLine(const Point2D& from, const Point2D& to);
    void DrawCross(const Point2D& page);
    void DrawHandle(const Point2D& page, bool selected, bool locked, bool corner);
    void DrawLineWithDot(const Point2D& from, const Point2D& to);
    void PaintPolygon(const Point2D* points, int count);
    void DrawCurve(const Bezier2D& curve);

    bool HitPoint(const Point2D& test, const Point2D& point) const;
    bool HitSegment(const Point2D& test, const Point2D& start, const Point2D& end) const;
    // On a hit `parameter` is where along the segment or curve it lies.
    bool HitSegmentParam(const Point2D& test, const Point2D& start, const Point2D& end, float& parameter) const;
    bool HitBezier(const Point2D& test, const Bezier2D& curve, float& parameter) const;
    bool HitBezierBoxed(const Point2D& test, const Bezier2D& curve) const;

    // How far the rectangle must move to have its centre in the middle of the port, or at the pixel.
    Point2D OffsetToViewCentre(const Rect2D& page) const;
    Point2D OffsetToDevicePoint(const Rect2D& page, const Point2D& device) const;

    DrawingPortBase* Port() const { return port; }

protected:
    IntRect PageRectToDevice(const Rect2D& page, int16_t margin) const;
    IntPoint PortCentre() const;

    DrawingPortBase* port; // not owned

private:
    void ComputeMapping();

    IntRect deviceRect;
    Point2D pageMin;
    Point2D pageMax;
    float scaleX = 1; // pixels for a page unit
    float scaleY = -1;
    float offsetX = 0;
    float offsetY = 0;
};
