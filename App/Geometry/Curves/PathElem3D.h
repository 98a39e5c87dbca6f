#pragma once

#include "App/Geometry/Contour/Segment2D.h"
#include "App/Geometry/Vector3.h"

class Camera;

// One piece of an outline in space. Like a Segment2D, whose flags it shares, it stores only the points
// behind its start, which is the end of the element before it and which operations take as `start`.
// Those that make something answer null, or 1, without memory.
class PathElem3D : public BaseObject {
public:
    void Changed(int) override {}
    int ChildSelectionChanged(int, BaseObject*) override { return 0; }
    bool IsLocked() const override { return flags & kSegLocked; }
    void Select(int mode, int toggle) override;
    bool IsSelected() const override { return flags & kSegSelected; }
    bool IsFullySelected() const override { return flags & kSegSelected; }

    virtual PathElem3D* New() const = 0; // of the same class
    virtual PathElem3D* Clone() const = 0;
    PathElem3D* Duplicate() const { return Clone(); }
    virtual PathElem3D* Reversed(const Vector3& start) const = 0; // only a curve keeps its flags
    virtual Segment2D* To2D() const = 0;                          // without z

    // 0 and 1 are the handles, 2 is the end. A straight element answers its end for all.
    virtual const Vector3& GetPoint(int index) const = 0;
    virtual Vector3& GetPoint(int index) = 0;
    const Vector3& GetEndPoint() const { return GetPoint(2); }
    Vector3& GetEndPoint() { return GetPoint(2); }
    // Of the points stored here, handles included; and of these together with one more.
    virtual Vector3 GetMax() const = 0;
    virtual Vector3 GetMin() const = 0;
    Vector3 ExtendMax(const Vector3& point) const;
    Vector3 ExtendMin(const Vector3& point) const;

    virtual void Translate(const Vector3& vector) = 0;
    virtual void Transform(const Matrix4& matrix) = 0;
    virtual void Project(const Camera& camera) = 0; // from view space to the page

    // In the middle. The halves have the flags of new elements.
    virtual int Split(const Vector3& start, PathElem3D*& first, PathElem3D*& second) const = 0;
    virtual Vector3 Lerp(const Vector3& start, double t) const = 0;
    virtual float DistanceTo(const Vector3& start) const = 0; // a curve answers 0
    virtual Vector3 StartDirection(const Vector3& start) const = 0;
    virtual Vector3 EndDirection(const Vector3& start) const = 0;
    virtual int CrossingAt(const Point2D& start, const Point2D& point) const = 0; // see Segment2D
    virtual void WriteLM(PathOutput& output) const = 0;

    bool IsCurve() const { return GetType() == kTypePathCurve3D; }

    uint32_t flags = 0;

protected:
    // The end of a split: hands both halves out and answers 0, or neither and 1 when one is missing.
    static int HandOutHalves(PathElem3D* half1, PathElem3D* half2, PathElem3D*& first, PathElem3D*& second);
};

// Where two elements first cross when z is left out; curves count as four chords. A crossing at the very start of
// a chord is none.
bool IntersectPathElemsXY(const Vector3& startA, const Vector3& startB, const PathElem3D& a, const PathElem3D& b,
                          float& tA, float& tB);
