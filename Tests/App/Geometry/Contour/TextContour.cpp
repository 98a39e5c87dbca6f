/*
 * Turns operator text into contours and back, and does the same for pictures of the selection, so
 * that tests can state shapes as strings. The parser collects coordinate pairs until a letter
 * comes, then lets that operator use them. An operator therefore follows its points: m and l need
 * one pair, c needs three.
 */
#include "Tests/App/Geometry/Contour/TextContour.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/CountedSelection.h"

#include <algorithm>
#include <cctype>
#include <sstream>
#include <vector>

TextContour::TextContour(const char* text)
{
    std::istringstream stream(text);
    std::vector<Point2D> points;
    // White space is skipped before the test for the end, so blanks after the last operator do not
    // start another round.
    while (stream >> std::ws, !stream.eof()) {
        const int next = stream.peek();
        if (!std::isalpha(next)) {
            Point2D point;
            stream >> point;
            points.push_back(point);
            continue;
        }
        stream.get();
        if (next == 'z') {
            flags |= kPathClosed;
        } else if (next == 'm') {
            start = points[0];
        } else {
            Segment2D* segment;
            if (std::tolower(next) == 'l')
                segment = new LineSegment2D(points[0]);
            else
                segment = new BezierSegment2D(points[0], points[1], points[2]);
            // A capital letter builds the same segment as a small one and marks its end as a
            // corner.
            if (std::isupper(next))
                segment->flags |= kSegCorner;
            AppendNew(segment);
        }
        // Operators read from the front of the list, so points left over would be taken for those
        // of the next one.
        points.clear();
    }
}

std::string ToText(const Path2D& contour)
{
    std::ostringstream stream;
    stream << contour.start << " m\n";
    for (const Segment2D* segment : contour.segments)
        segment->WriteText(stream);
    if (contour.flags & kPathClosed)
        stream << "z\n";
    // Newlines become spaces to match the notation of the tests, and the one after the last
    // operator is dropped. The m of the start is always written, so the text is never empty here.
    std::string text = stream.str();
    std::replace(text.begin(), text.end(), '\n', ' ');
    text.pop_back();
    return text;
}

void SetSelected(Path2D& contour, const char* picture)
{
    const auto take = [&picture](uint32_t& flags, uint32_t flag, char on) {
        flags = *picture == on ? flags | flag : flags & ~flag;
        // Stops at the terminating zero, which equals neither mark, so whatever a short picture
        // leaves out is cleared.
        picture += *picture != 0;
    };
    take(contour.flags, kPathStartSelected, '*');
    for (Segment2D* segment : contour.segments) {
        take(segment->flags, kSegSelected, '=');
        take(segment->flags, kSegEndSelected, '*');
    }
}

std::string GetSelected(const Path2D& contour)
{
    std::string picture = contour.IsStartSelected() ? "*" : "o";
    for (const Segment2D* segment : contour.segments) {
        picture += segment->flags & kSegSelected ? '=' : '-';
        picture += segment->flags & kSegEndSelected ? '*' : 'o';
    }
    return picture;
}

unsigned CountGeometryObjects()
{
    // Counts the elements in use across these pools, including those of the test itself, so only
    // the difference between two calls tells of a leak.
    return LineSegment2D::Pool().ElementsInUse() + BezierSegment2D::Pool().ElementsInUse() +
           Path2D::Pool().ElementsInUse() + Selection::Pool().ElementsInUse() +
           CountedSelection::Pool().ElementsInUse() + SelectionState::Pool().ElementsInUse();
}
