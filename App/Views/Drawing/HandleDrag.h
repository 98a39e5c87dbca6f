#pragma once

#include "App/Commands/Paths/Anchors.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/IntRect.h"

class ObjectWindow;

// The two segments that meet at an anchor, on the page, while one of its handles follows the mouse.
class HandleDrag {
public:
    enum OtherHandle { kStays, kOpposite, kAlongside, kMirrored }; // the two in the middle keep their length
    enum Snap {
        kNearAnchor, // there the handle is retracted
        kUntilLeft,  // nothing changes until the mouse has left the press
    };

    explicit HandleDrag(const Point2D& anchor); // without neighbours or handles
    HandleDrag(const Path2D& contour, int32_t anchor);

    void ComeFromEndOf(const Path2D& contour); // that is the neighbour before
    void TurnRound();                          // incoming becomes outgoing
    void Track(ObjectWindow& window, const IntPoint& press);

    AnchorPoints Points() const { return {incoming.p2, outgoing.p0, outgoing.p1}; }
    OtherHandle Relation() const; // as the handles lie now

    Bezier2D incoming, outgoing;
    bool isCorner = false;
    OtherHandle otherHandle = kMirrored;
    Snap snap = kUntilLeft;
    bool pullsBackwards = false; // the mouse shows where the other handle would be

private:
    void Draw(ViewMapping& mapping) const;
};

// The point at the nearest multiple of 45 degrees from the origin.
Point2D ConstrainedAbout(const Point2D& origin, const Point2D& point);
