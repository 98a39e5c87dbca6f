/*
 * Builds faces and placed art from path texts, and turns contours, faces and lists into text that
 * tests can compare. The text is put in a fixed order at each level: a contour starts at the piece
 * that gives the smallest text, and holes and faces are sorted. Equal shapes thus match whatever
 * their starting point or order in a list, while the direction of a contour still matters.
 */
#include "Tests/App/PlanarMap/Faces.h"

#include "Tests/App/Geometry/Contour/TextContour.h"

#include <algorithm>
#include <sstream>
#include <vector>

namespace {

// Takes the parts by value, so sorting them leaves the caller's order alone.
std::string Join(std::vector<std::string> parts, const char* separator)
{
    std::sort(parts.begin(), parts.end());
    std::string text;
    for (const std::string& part : parts)
        text += (text.empty() ? "" : separator) + part;
    return text;
}

} // namespace

// The first text becomes the outline and later ones become holes. The caller owns the face.
FaceRecord* NewFace(std::initializer_list<const char*> contours)
{
    auto* face = new FaceRecord;
    for (const char* text : contours) {
        // The parsed contour is a temporary that ends with this statement, so the face gets a
        // clone of its own.
        Path2D* contour = TextContour(text).Clone();
        if (face->outline)
            face->AddHole(contour);
        else
            face->outline = contour;
    }
    return face;
}

FaceRecordList* NewFaces(std::initializer_list<const char*> outlines)
{
    auto* faces = new FaceRecordList;
    for (const char* outline : outlines)
        faces->Append(NewFace({outline}));
    return faces;
}

PlacedArt::PlacedArt(int type, std::initializer_list<const char*> contours) : type(type)
{
    for (const char* contour : contours)
        outlines.Append(TextContour(contour).Clone());
}

Rect2D PlacedArt::ExactBounds() const
{
    // Starts from the first outline's bounds, so at least one outline is required. An empty
    // rectangle at the origin could wrongly pull the origin into the union.
    Rect2D bounds = outlines[0]->GetExactBounds();
    for (const Path2D* outline : outlines)
        bounds.Union(outline->GetExactBounds());
    return bounds;
}

std::string Describe(const Path2D& contour)
{
    std::vector<std::string> pieces;
    // A piece holds its segment's start and any Bézier control points. The end is left out because
    // the next piece begins there.
    Point2D from = contour.start;
    for (const Segment2D* segment : contour.segments) {
        std::ostringstream piece;
        // The default of six digits would write 100.0001 and 100.0002 alike.
        piece.precision(9);
        piece << from.x << ',' << from.y;
        if (segment->GetType() == kTypeBezierSegment2D)
            piece << " c " << segment->GetPoint(0).x << ',' << segment->GetPoint(0).y << ' ' << segment->GetPoint(1).x
                  << ',' << segment->GetPoint(1).y;
        pieces.push_back(piece.str());
        from = segment->GetEndPoint();
    }
    std::string smallest;
    // Tries each piece as the first. For 8,8 8,12 12,12 12,8 the smallest text is 12,12 12,8 8,8
    // 8,12, since characters are compared and not numbers.
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        std::string text;
        for (const std::string& piece : pieces)
            text += (text.empty() ? "" : " ") + piece;
        if (smallest.empty() || text < smallest)
            smallest = text;
        std::rotate(pieces.begin(), pieces.begin() + 1, pieces.end());
    }
    return from == contour.start ? smallest : smallest + " open";
}

std::string Describe(const FaceRecord& face)
{
    std::string text = Describe(*face.outline);
    std::vector<std::string> holes;
    for (const Path2D* hole : face.holes)
        holes.push_back(Describe(*hole));
    if (!holes.empty())
        text += " - " + Join(holes, " - ");
    std::string ids;
    for (const int32_t id : face.faceIds)
        ids += (ids.empty() ? "" : " ") + std::to_string(id);
    // Ids keep their stored order, unlike the holes, so the same ids in another order give a
    // different text.
    return ids.empty() ? text : text + " [" + ids + ']';
}

std::string Describe(const FaceRecordList* faces)
{
    // A null list gives "none", which differs from the empty text of a list without faces.
    if (!faces)
        return "none";
    std::vector<std::string> texts;
    for (const FaceRecord* face : *faces)
        texts.push_back(Describe(*face));
    return Join(texts, "; ");
}

// Borders count as covered: a point on the outline or on the edge of a hole still belongs to the
// face.
bool Covers(const FaceRecord& face, const Point2D& point)
{
    return face.outline->Contains(point) != kPointOutside &&
           std::none_of(face.holes.begin(), face.holes.end(),
                        [&](const Path2D* hole) { return hole->Contains(point) == kPointInside; });
}

// The sum has meaning as a difference between two moments, since objects that were alive earlier
// are counted too.
unsigned CountFaceObjects()
{
    return FaceRecord::Pool().ElementsInUse() + CountGeometryObjects();
}
