/*
 * Makes random scenes, art and paint of the kinds the program can store, as input for tests of its
 * files. Filling a document first adds the paints, then builds objects down to a limited depth,
 * which in turn draw names, art and extensions from the same random source, and ends with camera,
 * lights and page. Art refers to paints by index, so `attributes` must hold at least one before
 * any art is made; filling a plain art list leaves that to the caller. hasInks, hasText and
 * hasBrokenStrokes switch off what a test can't take.
 */
#include "Tests/App/IO/RandomContent.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/RefExtension.h"
#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/ParamExtension.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <cmath>
#include <numbers>

// Begins with "n", so a name is never empty, and adds up to five pieces. These are awkward on
// purpose: single brackets, backslashes, comment signs, the word "end", and bytes beyond ASCII.
std::string RandomContent::Name()
{
    const char* const kPieces[] = {"a", "Gold", " ",    "(",    ")",  "\\", "%",
                                   "#", "end",  "\xE9", "\xFF", "12", "~",  "\x1A"};
    std::string name = "n";
    for (int count = Below(6); count > 0; --count)
        name += kPieces[Below(std::size(kPieces))];
    return name;
}

// --- Paint

ColorValue RandomContent::Color()
{
    // Without inks only greys come out, from 0 to 0.8 in steps of 0.1.
    if (!hasInks || Chance(30))
        return ColorValue::Gray(Below(9) / 10.0f);
    if (Chance(50))
        return ColorValue::Process(Between(0, 1), Between(0, 1), Between(0, 1), Between(0, 1));
    const std::string name = Name();
    // The inks follow from the name alone, so a name that turns up twice has the same recipe. A
    // name has at most 21 bytes, which keeps the first ink at or below 21/32. Only the last number
    // varies freely.
    const ColorValue color = CustomColor(name.c_str(), name.size() / 32.0f, 0.5f, 0, 0.25f, (1 + Below(10)) / 10.0f);
    if (attributes.dictionary)
        attributes.dictionary->Add(color.Clone(), true);
    return color;
}

void RandomContent::AddAttributes()
{
    for (int count = 0; count < 12; ++count) {
        PaintAttribute paint;
        // Numbers 3, 7 and 11 have no fill and the even ones no stroke. That leaves 1, 5 and 9
        // with both, and no paint without either.
        paint.fillColor = count % 4 == 3 ? ColorValue() : Color();
        paint.strokeColor = count % 2 == 0 ? ColorValue() : Color();
        paint.shadeColor = Color();
        paint.lineCap = Below(3);
        paint.lineJoin = Below(3);
        paint.lineWidth = Between(1, 4);
        paint.miterLimit = Between(1, 4);
        paint.flatness = Chance(50) ? 0.25f : 0.5f;
        paint.ka = Between(0, 1);
        paint.Sp = Below(100);
        paint.SetShader(Below(4));
        paint.SetBlends(Below(100));
        // Four lengths are at hand, and the count passed below is 1 to 4, so it can't run past
        // them.
        const float dashes[] = {Between(6, 12), Between(6, 12), 8, 9};
        if (Chance(25))
            paint.SetDash(Between(0, 5), dashes, 1 + Below(4));
        attributes.AddUnique(paint.Clone());
    }
}

// --- Art

ArtPath* RandomContent::NewContour(const Point2D& center, float size, bool closed)
{
    const int corners = 3 + Below(4);
    // Each call draws new numbers, so asking twice for a corner gives two points. The loop
    // therefore takes the end of the path as its start, and path.start to close it.
    const auto cornerAt = [&](int i) {
        const double angle = 2 * std::numbers::pi * (i + Below(40) / 100.0) / corners;
        return center + Point2D(std::cos(angle), std::sin(angle)) * (size * (60 + Below(40)) / 100);
    };
    ArtPath* const art = new ArtPath(cornerAt(0));
    Path2D& path = art->path;
    // `closed` counts as one more segment, the one back to the start: three corners give two
    // segments open and three closed.
    for (int i = 1; i < corners + closed; ++i) {
        const Point2D from = path.GetEndPoint();
        const Point2D to = i < corners ? cornerAt(i) : path.start;
        // Points away from the centre, by 0.3 of the distance from there to the middle of the
        // segment. Added to both handles, it makes the curves swell outwards.
        const Point2D bulge = ((from + to) * 0.5f - center) * 0.3f;
        const uint32_t flags = (Chance(50) ? kSegCorner : 0u) | (hasBrokenStrokes && Chance(10) ? kSegNoStroke : 0u);
        if (Chance(50))
            path.AppendNew(new LineSegment2D(to, flags));
        else
            path.AppendNew(
                new BezierSegment2D(from + (to - from) * 0.3f + bulge, to + (from - to) * 0.3f + bulge, to, flags));
    }
    path.flags |= (closed ? kPathClosed : 0u) | (Chance(20) ? kPathWinding1 : Chance(20) ? kPathWinding2 : 0u);
    path.UpdateCornerFlags(1);
    return art;
}

Art* RandomContent::NewCompound()
{
    const Point2D center = Place();
    ArtCompound* const compound = new ArtCompound;
    compound->AppendChild(NewContour(center, 28, true));
    ArtPath* const hole = NewContour(center, 8, true);
    // Both contours are made in the same direction. Turning the hole round lets it stay open under
    // a winding rule that counts directions; the corner flags are then brought up to date for the
    // new order.
    hole->path.Reverse();
    hole->path.UpdateCornerFlags(1);
    compound->AppendChild(hole);
    return compound;
}

Matrix4 RandomContent::Placement()
{
    Matrix4 matrix;
    matrix.RotateZ(Between(0, 360));
    const Point2D place = Place();
    matrix.Translate(place.x, place.y, 0);
    return matrix;
}

Art* RandomContent::NewText()
{
    const bool isJapanese = Chance(20);
    // Both texts test escaping. The first has the byte 0x5C, ASCII for a backslash, inside it. The
    // second has a backslash before 101, which would be read as an octal number if it were not
    // escaped.
    const std::string bytes = isJapanese ? "A\x82\xA0\x83\x5CT" : "LO\\101" + Name();
    auto* const text =
        static_cast<ArtText*>(NewTextArt(bytes, isJapanese ? "Mincho" : "Courier", 8 + Below(9), Chance(70)));
    // Only part of the text gets the tracking, so it has to be stored in more than one run. Both
    // texts are long enough for this selection.
    text->buffer.SetSelection(1, 3);
    text->buffer.SetSelectionTracking(Chance(50) ? Between(-50, 200) : 0);
    // The outlines are made after the tracking is set, so that they show it, and before the text
    // is moved, so that they move along with it.
    const std::unique_ptr<ArtList> outlines(TextToOutlines(text->textFont, PaintAttribute(), text->buffer));
    text->ReplaceChildren(outlines.get());
    text->Transform(Placement(), false);
    return text;
}

// Its rows have bytes to spare.
Art* RandomContent::NewPicture()
{
    const int width = 1 + Below(11);
    const int height = 1 + Below(4);
    RasterData* const pixels = new RasterData;
    // Room is made for one pixel more than the picture shows, and the bounds are then set back. At
    // a width of 3 each row holds 4 pixels, and code that takes the row length for the width goes
    // wrong.
    pixels->AllocateRGB(width + 1, height);
    pixels->bounds.x1 = width;
    pixels->colourMode = Below(hasInks ? 3 : 2);
    pixels->bitsPerPixel = pixels->colourMode == kRasterGray ? 8 : 32;
    // The spare bytes are filled as well. In RGB the first byte of each four is no colour and
    // stays 0.
    for (int i = 0; i < pixels->rowBytes * height; ++i)
        pixels->pixels[i] = pixels->colourMode == kRasterRGB && i % 4 == 0 ? 0 : Below(256);

    RasterArt* const picture = new RasterArt;
    picture->RegisterRaster(pixels);
    pixels->Release();
    // A unit square is scaled to 4 by 5 for each pixel, so 11 by 4 pixels cover 44 by 20.
    picture->SetRectangle(0, -1, 1, 0);
    picture->Scale({4.0f * width, 5.0f * height});
    picture->Transform(Placement(), false);
    return picture;
}

Art* RandomContent::NewGroup(int depth)
{
    ArtGroup* const group = new ArtGroup;
    if (Chance(40)) {
        // The mask has to be the first child, and the group is marked as well as the mask. The
        // flag is set deep because a compound has paths of its own.
        Art* const mask = Chance(50) ? NewContour({100, 100}, 80, true) : NewCompound();
        mask->SetAttrIndex(nullptr, Below(attributes.Count()), false);
        mask->SetFlagsDeep(kArtMask);
        group->AppendChild(mask);
        group->SetFlags(kArtMask);
    }
    for (int count = 1 + Below(3); count > 0; --count)
        group->AppendChild(NewArt(depth - 1));
    return group;
}

Art* RandomContent::NewArt(int depth)
{
    // Kinds 0 to 3 are contours, 4 and 5 compounds or text, 6 a picture, and 7 to 9 groups. At
    // depth 0 the last three can't come up, which ends the recursion between NewArt and NewGroup.
    const int kind = Below(depth > 0 ? 10 : 7);
    Art* art;
    if (kind < 4)
        art = NewContour(Place(), Between(10, 28), Chance(70));
    else if (kind < 6)
        art = kind == 5 && hasText ? NewText() : NewCompound();
    else
        art = kind == 6 ? NewPicture() : NewGroup(depth);
    // Pictures and groups are left without paint here.
    if (kind < 6)
        art->SetAttrIndex(&attributes, Below(attributes.Count()), false);
    if (kind == 0 && Chance(30))
        art->SetFlags(kArtGuide);
    if (Chance(50))
        art->SetName(Name().c_str());
    return art;
}

void RandomContent::Fill(ArtList& art, int count)
{
    for (; count > 0; --count)
        art.AppendNew(NewArt(2));
}

// Gives one or two items. The caller owns the list and must hand it on or release it.
ArtList* RandomContent::NewList()
{
    ArtList* const list = new ArtList;
    Fill(*list, 1 + Below(2));
    return list;
}

// --- Scenes

// What a mesh bends does not come back to the digit unless it is made of lines and lies on the mesh.
void RandomContent::MapArt(Surface3D& surface)
{
    // A flat surface doesn't bend its art, so anything may lie on it, with any shift and scale.
    if (!surface.IsPatchMesh()) {
        ArtList* const list = NewList();
        surface.SetArtB(list, 0);
        list->Release();
        surface.SetMapOffset(Place());
        surface.SetMapScale({Between(1, 2) / 256, Between(1, 2) / 256});
        return;
    }
    ArtPath* const patch = new ArtPath;
    const Point2D extent = surface.GetMapExtent();
    // Keeps well inside the mesh: an extent of 100 by 50 gives 20, 15 to 70, 30.
    patch->SetRectangle(0.2f * extent.x, 0.3f * extent.y, 0.7f * extent.x, 0.6f * extent.y);
    patch->SetAttrIndex(&attributes, Below(attributes.Count()), false);
    surface.AddArtB(patch, 0);
}

GObject* RandomContent::NewSolid()
{
    const int kind = Below(5);
    GObject* const solid = kind == 0   ? NewBox(Position())
                           : kind == 1 ? NewCone(Position())
                           : kind == 2 ? NewCylinder(Position())
                           : kind == 3 ? NewTorus(Position())
                                       : NewExtrudedLetter('O');
    solid->Transform(Placement(), false);
    for (Surface3D* surface : solid->surfaces) {
        surface->attrIndex = Below(attributes.Count());
        // The temporary name lives just until SetName returns.
        surface->SetName(Chance(80) ? Name().c_str() : nullptr);
        if (Chance(25))
            MapArt(*surface);
    }
    return solid;
}

// Kinds without a branch here leave the object with no extension. Profiles and art are sometimes
// null, since a file must be able to do without them.
void RandomContent::AddExtension(Object3D& object)
{
    const auto kind = static_cast<GeneratorKind>(Below(9));
    if (kind == kGeneratorRevolve) {
        auto revolution = std::make_unique<ArtExtension>(Below(2), Between(0, 360));
        revolution->axisStart = Place();
        revolution->axisEnd = Place();
        revolution->axisX = Between(0, 9);
        revolution->profile.reset(Chance(80) ? NewList() : nullptr);
        object.extension = std::move(revolution);
    } else if (kind == kGeneratorExtrude) {
        auto extrusion = std::make_unique<RefExtension>(Below(2));
        extrusion->setting2 = Below(5);
        extrusion->depth = Between(1, 99);
        extrusion->artList.reset(Chance(80) ? NewList() : nullptr);
        extrusion->art.reset(Chance(50) ? NewArt(1) : nullptr);
        object.extension = std::move(extrusion);
    } else if (kind >= kGeneratorBox && kind <= kGeneratorSphere)
        object.extension = std::make_unique<ParamExtension>(kind, Below(9), Position(), Position());
}

Object3D* RandomContent::NewObject(int depth)
{
    Object3D* object;
    // Depth falls by one with each group, so at 0 only solids and placed art are left.
    if (depth > 0 && Chance(30)) {
        GGroup* const group = new GGroup;
        for (int count = 1 + Below(2); count > 0; --count)
            group->AddNewChild(NewObject(depth - 1));
        object = group;
    } else {
        if (Chance(35)) {
            ArtGObject* const placed = new ArtGObject;
            placed->SetArt(NewList());
            placed->Transform(Placement(), false);
            object = placed;
        } else
            object = NewSolid();
        // Locked or hidden, but not both, and never for a group.
        object->flags |= Chance(15) ? kObjectLocked : Chance(15) ? kObjectHidden : 0u;
    }
    object->SetName(Chance(80) ? Name().c_str() : nullptr);
    AddExtension(*object);
    return object;
}

void RandomContent::Fill(Document3D& document, int count)
{
    // Takes index 0 and comes before the objects, which choose their paints by the count reached
    // so far.
    PaintAttribute first;
    first.SetDefaultColors();
    attributes.AppendNew(first.Clone());
    AddAttributes();
    for (; count > 0; --count)
        document.scene.AddNewChild(NewObject(2));

    Camera& camera = document.camera;
    camera.SetLens(Chance(30) ? 0 : Between(20, 90));
    camera.SetViewAngles(Camera::GetStandardViewAngles(Below(10)));
    camera.SetRoll(Between(0, 90));
    // Comes after angles and roll are set, so that both take effect.
    camera.ApplyViewAngles();
    for (int views = Below(3); views > 0; --views) {
        NamedView view;
        view.SetA(Between(20, 90));
        view.SetB(Between(0, 90));
        view.SetC(Between(0, 90));
        view.SetD(Between(0, 90));
        view.SetName(Name().c_str());
        camera.GetViews().Append(view.Clone());
    }
    for (int lights = Below(4); lights > 0; --lights) {
        Light light;
        light.kind = static_cast<LightKind>(Below(3));
        // Makes the directions very short, which a fixed number of decimals would round to
        // nothing.
        light.direction = Position() * 1e-9f;
        light.color = {Between(0, 1), Between(0, 1), Between(0, 1)};
        document.lights.Append(light.Clone());
    }
    // Left and top are at most 0, right and bottom at least 0, so the page is never inside out.
    document.pageRect = {-Below(500), -Below(500), Below(500), Below(500)};
}
