/*
 * Draws clipped shapes, a ring used in two ways and an expanded pattern side by side on one page,
 * mainly to be looked at, and checks a few pixels on the way. Gallery holds the page and the
 * indexes of its paints. Shapes are made around the origin, clipped or expanded there, and only
 * then moved to their place by Show, which draws and deletes them. The picture is written at the
 * end, when the last shape has been drawn.
 */
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <sstream>

// A page to look at, written when the environment variable PICTURES names a folder.

namespace {

// Four curves with a radius of 40. The control points stand off by 22, about 0.55 of the radius,
// the usual approximation of a quarter circle.
const char* const kCircle = "40 0 m 40 22 22 40 0 40 c -22 40 -40 22 -40 0 c -40 -22 -22 -40 0 -40 c "
                            "22 -40 40 -22 40 0 c z";

// Alternates between the two radii in steps of half a point: with five points, (60, 0) is followed
// by an anchor at 36 degrees on the inner radius.
std::string Star(double radius, double inner, int points)
{
    std::ostringstream text;
    // Runs one step past the last corner. The remainder brings that step back to angle zero, so
    // the contour ends on the very numbers it started with.
    for (int i = 0; i <= 2 * points; i++) {
        const double angle = 3.14159265 * (i % (2 * points)) / points;
        const double reach = i % 2 ? inner : radius;
        text << reach * std::cos(angle) << ' ' << reach * std::sin(angle) << (i ? " L " : " m ");
    }
    return text.str() + "z";
}

class Gallery {
public:
    Gallery() : page(640, 400)
    {
        ColorValue blue, red;
        blue.SetRGB(0, 0, 1);
        red.SetRGB(0.8f, 0.2f, 0.1f);
        filled = page.table.AddForColor(blue);
        stroked = page.table.AddFillStroke(ColorValue(), red, 3);
        both = page.table.AddFillStroke(blue, red, 3);
        outline = page.table.AddFillStroke(ColorValue(), ColorValue::Gray(0.6f), 1);
    }

    // Takes over the art: it is moved, drawn and deleted, and must not be used afterwards. Null
    // fails the test but only leaves this method; the shapes after it are still drawn.
    void Show(Art* art, float x, float y)
    {
        ASSERT_TRUE(art);
        art->Translate({x, y}, false);
        DrawMode mode = kDrawPaint;
        art->DrawToPort(page, page.table, mode, nullptr);
        delete art;
    }
    void ShowOutline(const char* contour, float x, float y) { Show(Painted(contour, outline), x, y); }
    ArtPath* Painted(const char* contour, int32_t attribute)
    {
        ArtPath* const path = NewPath(contour);
        path->SetAttrIndex(&page.table, attribute, false);
        return path;
    }
    // The contour clipped to a star.
    void ShowClipped(const char* contour, int32_t attribute, float x)
    {
        const std::string region = Star(60, 25, 5);
        const std::unique_ptr<ArtPath> path(Painted(contour, attribute));
        // Clipping makes new art, which Show deletes, while the source path stays with its own
        // pointer. The star's outline follows, so that it lies over the result.
        Show(path->ClipToRegion(TextContour(region.c_str()), nullptr, nullptr, false), x, 330);
        ShowOutline(region.c_str(), x, 330);
    }

    PagePort page;
    int32_t filled, stroked, both, outline;
};

TEST(ArtPathPicture, ClipsExpandsAndCutsFaces)
{
    Gallery gallery;
    gallery.ShowClipped(kCircle, gallery.filled, 80);
    gallery.ShowClipped(kCircle, gallery.stroked, 220);
    gallery.ShowClipped(kCircle, gallery.both, 360);
    // An open curve whose ends, at 70, lie beyond the star's tips at 60, so the clip has to cut
    // the line itself.
    gallery.ShowClipped("-70 0 m -30 90 30 -90 70 0 c", gallery.stroked, 500);
    EXPECT_EQ(gallery.page.At(80, 330), 0x0000FFu);
    EXPECT_EQ(gallery.page.At(80 + 36, 330 + 20), 0xFFFFFFu) << "outside the star";

    // Through a ring, as an area and as a face.
    const std::string hole = Star(25, 12, 5);
    // The star lies within the circle and leaves a hole around the centre. The pixel 30 above the
    // centre is past the star's reach of 25 but within the circle's 40 and the box, so it is blue.
    PathSet ring;
    ring.Add(FlattenPathToContour(TextContour(kCircle), kVertexOfRegion));
    ring.Add(FlattenPathToContour(TextContour(hole.c_str()), kVertexOfRegion));
    const char* const kBox = "-50 -10 m -50 50 L 50 50 L 50 -10 L -50 -10 L z";
    std::unique_ptr<ArtPath> box(gallery.Painted(kBox, gallery.both));
    gallery.Show(box->ClipToRegion(TextContour(kCircle), &ring, nullptr, false), 80, 200);
    EXPECT_EQ(gallery.page.At(80, 200), 0xFFFFFFu);
    EXPECT_EQ(gallery.page.At(80, 230), 0x0000FFu);

    ArtCompound* const mask = new ArtCompound;
    mask->AppendChild(NewPath(kCircle));
    ArtPath* const inside = NewPath(hole.c_str());
    // Both contours are written counterclockwise. Turning the inner one makes them run opposite
    // ways, which marks it as a hole.
    inside->path.Reverse();
    mask->AppendChild(inside);
    mask->SetFlags(kArtMask);
    ArtList seen;
    // The mask has to come before the box, since it clips what follows it. The box is handed to
    // the list here, after its last use above.
    seen.Append(mask);
    seen.Append(box.release());
    seen.FlattenCollect();
    // Empties the list from the front, which keeps the order of drawing, and passes each piece on
    // to be deleted.
    while (Art* art = seen.PopFront())
        gallery.Show(art, 220, 200);
    // The same two places as in the ring before, now reached through a compound mask.
    EXPECT_EQ(gallery.page.At(220, 200), 0xFFFFFFu);
    EXPECT_EQ(gallery.page.At(220, 230), 0x0000FFu);

    // A pattern of small circles.
    Pattern* const pattern = new Pattern("circles");
    pattern->tileBounds = {0, 0, 14, 14};
    pattern->CreateArt();
    ArtPath* const dot = gallery.Painted(kCircle, gallery.filled);
    Matrix4 small;
    // Shrinks the radius from 40 to 4.8, so that a dot 9.6 wide fits a tile of 14 with a gap to
    // its neighbours.
    small.Scale(0.12, 0.12, 1);
    small.Translate(7, 7, 0);
    dot->Transform(small, false);
    pattern->artwork->AppendChild(dot);
    ColorValue color = ColorValue::Gray(0.5f);
    color.SetPattern(pattern);
    const int32_t tiled = gallery.page.table.AddForColor(color);
    // Given up before the expansion uses it: the attribute in the table keeps the pattern alive.
    pattern->Release();
    const std::unique_ptr<ArtPath> area(gallery.Painted(Star(60, 40, 7).c_str(), tiled));
    bool changed = false;
    gallery.Show(area->Expand(gallery.page.table, changed), 360, 200);

    gallery.page.page.Look("art-path");
}

} // namespace
