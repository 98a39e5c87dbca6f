/*
 * Builds small trees of art for tests and turns them back into text that can be compared. Describe
 * calls itself through the list overload for containers and ends each object with its marks, so
 * one string holds structure, position and state. CountArtObjects adds up the elements in use in
 * several pools, and a test compares two such sums to find what was left behind.
 */
#include "Tests/App/Art/Shapes.h"

#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <sstream>

ArtPath* NewSquare(float x, float y, float size)
{
    ArtPath* const square = new ArtPath;
    square->SetRectangle(x, y, x + size, y + size);
    return square;
}

RasterArt* NewBlankPicture(const Rect2D& place)
{
    auto* const picture = new RasterArt;
    picture->SetRectangle(place.x0, place.y0, place.x1, place.y1);
    // For a place from 10,20 to 16,24 the matrix scales by 6 and 4 and then moves by 10 and 24,
    // that is to the x0, y1 corner. The picture has 3 by 2 pixels whatever the size of the place.
    picture->imageMatrix.Scale(place.x1 - place.x0, place.y1 - place.y0, 1);
    picture->imageMatrix.Translate(place.x0, place.y1, 0);
    picture->raster = new RasterData;
    picture->raster->AllocateRGB(3, 2);
    return picture;
}

ArtPath* NewPath(const char* contour, uint32_t flags)
{
    ArtPath* const path = new ArtPath;
    path->SetPath(TextContour(contour));
    path->flags |= flags;
    return path;
}

ArtGroup* NewGroup(std::initializer_list<Art*> children)
{
    ArtGroup* const group = new ArtGroup;
    for (Art* child : children)
        group->AppendChild(child);
    return group;
}

// The marks come in a fixed order, so an object that is selected and locked is "*L" and not "L*".
static std::string Marks(const Art& art)
{
    std::string marks;
    if (art.IsSelected())
        marks += art.IsFullySelected() ? "*" : "+";
    if (art.IsLocked())
        marks += "L";
    if (art.IsHidden())
        marks += "H";
    if (art.flags & kArtMask)
        marks += "M";
    return marks;
}

std::string Describe(const ArtList& list)
{
    std::string text;
    for (const Art* art : list)
        text += (text.empty() ? "" : " ") + Describe(*art);
    return text;
}

std::string Describe(const Art& art)
{
    std::ostringstream text;
    const int type = art.GetType();
    if (type == kTypeArtPath || type == kTypeRasterArt) {
        text << art.Bounds().x0 << ',' << art.Bounds().y0;
    } else {
        // Any type that is not a path, picture, compound or text is taken for a group and cast to
        // ArtComplex, so other kinds without children must not come here.
        const char* const brackets = type == kTypeArtCompound ? "{}" : type == kTypeArtText ? "\"\"" : "()";
        text << brackets[0] << Describe(static_cast<const ArtComplex&>(art).children) << brackets[1];
    }
    text << Marks(art);
    return text.str();
}

unsigned CountArtObjects()
{
    return CountGeometryObjects() + ArtPath::Pool().ElementsInUse() + ArtGroup::Pool().ElementsInUse() +
           Artwork::Pool().ElementsInUse() + RasterArt::Pool().ElementsInUse();
}
