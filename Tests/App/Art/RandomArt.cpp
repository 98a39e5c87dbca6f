#include "Tests/App/Art/RandomArt.h"

#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Text/ArtText.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <cmath>

static ColorValue NewTiles(const PaintAttributeTable& table)
{
    Pattern* const pattern = new Pattern("tiles");
    pattern->tileBounds = {0, 0, 9, 7};
    pattern->CreateArt();
    ArtPath* const dot = new ArtPath;
    dot->SetRectangle(2, 2, 5, 5);
    dot->SetAttrIndex(&table, 0, false);
    pattern->artwork->AppendChild(dot);
    ColorValue color = ColorValue::Gray(0.5f);
    color.SetPattern(pattern);
    pattern->Release();
    return color;
}

RandomArt::RandomArt(unsigned seed) : random(seed * 7919 + 1)
{
    random.discard(10);
    for (const uint32_t rgb : {0xFF0000u, 0x00A000u, 0x0000FFu, 0xC0C000u, 0x000000u}) {
        ColorValue color;
        color.SetRGB(float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255);
        table.AddForColor(color);
    }
    fills = table.Count();
    for (const float width : {0.5f, 3.0f}) {
        table.AddFillStroke(table[0].fillColor, table[2].fillColor, width);
        table.AddFillStroke(ColorValue(), table[1].fillColor, width);
    }
    table.AddForColor(ColorValue()); // no paint at all
    table.AddForColor(NewTiles(table));
}

// --- Leaves

// A star-shaped contour, so that it does not cross itself.
ArtPath* RandomArt::NewContour(float x, float y, float size)
{
    const int corners = 3 + Below(5);
    std::vector<Point2D> points;
    for (int i = 0; i < corners; i++) {
        const double angle = 2 * 3.14159265 * (i + Below(60) / 100.0) / corners;
        const double reach = size * (0.4 + Below(60) / 100.0);
        points.emplace_back(float(x + reach * std::cos(angle)), float(y + reach * std::sin(angle)));
    }
    ArtPath* const path = new ArtPath(points[0]);
    for (int i = 1; i <= corners; i++) {
        const Point2D from = points[std::size_t(i) - 1];
        const Point2D to = points[std::size_t(i % corners)];
        if (Chance(70))
            path->path.AppendNew(new LineSegment2D(to));
        else
            path->path.AppendNew(new BezierSegment2D(from + (to - from) * 0.3f, from + (to - from) * 0.7f, to));
    }
    path->path.flags |= kPathClosed;
    path->path.UpdateCornerFlags(0);
    return path;
}

ArtPath* RandomArt::NewPentagram(float x, float y, float size)
{
    const auto corner = [=](int i) {
        const double angle = 2 * 3.14159265 * 2 * i / 5;
        return Point2D(float(x + size * std::cos(angle)), float(y + size * std::sin(angle)));
    };
    ArtPath* const path = new ArtPath(corner(0));
    for (int i = 1; i <= 5; i++)
        path->path.AppendNew(new LineSegment2D(corner(i % 5)));
    path->path.flags |= kPathClosed;
    return path;
}

ArtPath* RandomArt::NewClosedPath()
{
    if (hasCrossings && Chance(30))
        return NewPentagram(Coordinate(), Coordinate(), float(10 + Below(30)));
    if (Chance(70))
        return NewContour(Coordinate(), Coordinate(), float(3 + Below(30)));
    ArtPath* const path = new ArtPath;
    const float x = Coordinate();
    const float y = Coordinate();
    path->SetRectangle(x, y, x + float(2 + Below(30)), y + float(2 + Below(30)));
    path->path.flags |= Chance(50) ? kPathRect : 0u;
    return path;
}

ArtPath* RandomArt::NewPath()
{
    if (Chance(75) || !hasStrokes)
        return NewClosedPath();
    ArtPath* const path = new ArtPath({Coordinate(), Coordinate()});
    for (int i = Below(5); i > 0; i--)
        if (Chance(50))
            path->path.AppendNew(new LineSegment2D({Coordinate(), Coordinate()}));
        else
            path->path.AppendNew(new BezierSegment2D({Coordinate(), Coordinate()}, {Coordinate(), Coordinate()},
                                                     {Coordinate(), Coordinate()}));
    return path;
}

// An outline with up to four holes side by side. With crossings, perhaps contours that run either way and lie anywhere.
Art* RandomArt::NewCompound()
{
    ArtCompound* const compound = new ArtCompound;
    const float x = Coordinate();
    const float y = Coordinate();
    const float size = float(8 + Below(20));
    if (hasCrossings && Chance(50)) {
        for (int i = 2 + Below(3); i > 0; i--) {
            const float left = x + float(Below(30)), low = y + float(Below(30));
            ArtPath* const contour = Chance(30) ? NewPentagram(left, low, size) : NewContour(left, low, size);
            if (Chance(50))
                contour->path.Reverse();
            if (Chance(20)) { // painting closes it
                auto& segments = contour->path.segments;
                segments.SetCursor(segments.Count() - 1);
                delete segments.RemoveAtCursor();
                contour->path.flags &= ~kPathAnyBoundsValid;
            }
            compound->AppendChild(contour);
        }
        return compound;
    }
    ArtPath* const outline = new ArtPath;
    outline->SetRectangle(x, y, x + size, y + size);
    compound->AppendChild(outline);
    for (int i = Below(5); i > 0; i--) {
        ArtPath* const hole =
            NewContour(x + size * (i & 1 ? 0.25f : 0.75f), y + size * (i & 2 ? 0.25f : 0.75f), size * 0.2f);
        if (hole->path.IsClockwise() == outline->path.IsClockwise())
            hole->path.Reverse();
        compound->AppendChild(hole);
    }
    return compound;
}

Art* RandomArt::NewText()
{
    ArtText* const text = new ArtText;
    for (int i = 1 + Below(3); i > 0; i--) {
        text->AppendChild(NewCompound());
        text->buffer.InsertChar(static_cast<uint16_t>('A' + i));
    }
    return text;
}

Art* RandomArt::NewPicture()
{
    RasterArt* const picture = new RasterArt;
    const float x = Coordinate();
    const float y = Coordinate();
    picture->SetRectangle(x, y, x + 8, y + 4);
    picture->imageMatrix.Scale(8, 4, 1);
    picture->imageMatrix.Translate(x, y + 4, 0);
    RasterData* const pixels = new RasterData;
    pixels->AllocateRGB(4, 2);
    picture->RegisterRaster(pixels);
    pixels->Release();
    return picture;
}

// --- Trees

Art* RandomArt::NewArt(int depth)
{
    if (depth > 0 && Chance(35))
        return NewGroup(depth - 1);
    const int kind = Below(100);
    Art* const art = kind < 60                   ? NewPath()
                     : kind < 80                 ? NewCompound()
                     : kind < 90 || !hasPictures ? NewText()
                                                 : NewPicture();
    art->SetAttrIndex(&table, Below(hasStrokes ? table.Count() : fills), false);
    if (hasLocks && Chance(10))
        art->SetFlagsDeep(Chance(50) ? kArtLocked : kArtHidden);
    if (hasGuides && Chance(5))
        art->SetFlagsDeep(kArtGuide);
    if (Chance(10))
        art->SetName(Chance(50) ? "art" : "more art");
    return art;
}

void RandomArt::Fill(ArtComplex& container, int count, int depth)
{
    for (; count > 0; count--)
        container.AppendChild(NewArt(depth));
}

ArtGroup* RandomArt::NewGroup(int depth)
{
    ArtGroup* const group = new ArtGroup;
    if (hasClippingGroups && Chance(30)) {
        Art* const mask = Chance(50) ? NewClosedPath() : NewCompound();
        mask->SetFlagsDeep(kArtMask);
        group->AppendChild(mask);
        group->SetFlags(kArtMask);
        if (Chance(50))
            group->SetFlags(kArtClippingGroup);
        if (Chance(50))
            group->SetFlags(kArtKeepMask);
    }
    Fill(*group, Below(5), depth);
    return group;
}

static void Gather(const ArtComplex& container, std::vector<Art*>& all)
{
    for (Art* child : container.children) {
        all.push_back(child);
        if (const ArtComplex* const inner = AsInnerContainer(child))
            Gather(*inner, all);
    }
}

Art& RandomArt::Pick(ArtComplex& root)
{
    std::vector<Art*> all;
    Gather(root, all);
    return all.empty() ? root : *all[std::size_t(Below(int(all.size())))];
}

// --- What a tree is
