/*
 * Turns page positions into mouse actions on the front window, and its art into short strings that
 * tests can compare. Mouse positions go through the view's mapping at the moment of the call, so
 * one that was worked out before scrolling no longer fits. Coordinates are rounded to whole
 * numbers, which hides the small errors of a drag made in pixels.
 */
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

#include "App/Geometry/View/ViewMapping.h"

#include <cmath>

static std::string Rounded(const Point2D& point, const char* between)
{
    return std::to_string(std::lround(point.x)) + between + std::to_string(std::lround(point.y));
}

void ObjectWindowFixture::OpenNewArtwork()
{
    Choose(kMenuNewArtwork);
    ASSERT_TRUE(AsObjectWindow(app->currentWindow));
}

PixelPoint ObjectWindowFixture::At(const Point2D& point)
{
    const IntPoint onScreen = Front().ViewToScreen(Front().viewMapping->PageToDevice(point));
    return {onScreen.x, onScreen.y};
}

void ObjectWindowFixture::ClickAt(const Point2D& point)
{
    // Keeps enough distance from the click before, which would otherwise make this one a double
    // click.
    Wait(600);
    Click(At(point));
}

void ObjectWindowFixture::DragOnPage(const Point2D& from, const Point2D& to)
{
    Wait(600);
    HoldAndDrag(At(from), At(to));
}

void ObjectWindowFixture::Draw(int32_t shapeTool, const Point2D& from, const Point2D& to)
{
    Use(shapeTool);
    DragOnPage(from, to);
}

std::string ObjectWindowFixture::Anchors(int index)
{
    const Path2D& contour = Contour(index);
    std::string text = Rounded(contour.start, ",");
    // The mark before a point tells how it is reached: a line to 10,0 and a curve to 10,10 from
    // the origin give "0,0 10,0~10,10".
    for (const Segment2D* const segment : contour.segments)
        text += (segment->IsCurve() ? "~" : " ") + Rounded(segment->GetEndPoint(), ",");
    return contour.flags & kPathClosed ? text + " z" : text;
}

std::string ObjectWindowFixture::Extent()
{
    const Rect2D bounds = Front().artwork->ExactBounds();
    return Rounded(bounds.MinCorner(), " ") + " " + Rounded(bounds.MaxCorner(), " ");
}

int ObjectWindowFixture::StalePixelsInFront()
{
    // Pending drawing has to be finished before the pixels are taken, and the full redraw before
    // they are compared; otherwise the count would include work still under way.
    Wait();
    const std::vector<uint32_t> shown = ViewPixels();
    Front().FlushView();
    Wait();
    return PixelsUnlike(shown);
}
