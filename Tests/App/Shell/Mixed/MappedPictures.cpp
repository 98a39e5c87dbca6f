/*
 * Puts known pictures and paths on the surfaces of the first object in the scene, so that tests
 * can tell from a color which part of the artwork they see. ShowAlone comes first and starts a new
 * document with one solid; MapPicture, MapPaths and MapChecks then differ only in the function
 * they give to Map, which runs the mapping command for each surface. Pictures and paths share the
 * colors of InksOf, so both look alike quarter by quarter.
 */
#include "Tests/App/Shell/Mixed/MappedPictures.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Solids/MapArtworkCommand.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"

using Inks = std::array<uint8_t, 4>;

// From the top left, row by row. These look the same in inks and in RGB.
static Inks InksOf(RasterColourMode mode, int quarter)
{
    // Red, a half gray, black and yellow. In gray mode the black ink grows by 85 a quarter: 0, 85,
    // 170, 255.
    constexpr Inks kColors[] = {{0, 255, 255, 0}, {0, 0, 0, 128}, {0, 0, 0, 255}, {0, 0, 255, 0}};
    return mode == kRasterGray ? Inks{0, 0, 0, static_cast<uint8_t>(85 * quarter)} : kColors[quarter];
}

static void WriteQuarters(RasterData& pixels, const MappedPictures::Form& form)
{
    pixels.AllocateRGB(form.side, form.side); // the rows of a gray one are longer than their pixels
    pixels.colourMode = form.mode;
    pixels.bitsPerPixel = form.mode == kRasterGray ? 8 : 32;
    for (int32_t y = 0; y < form.side; ++y) {
        uint8_t* next = pixels.pixels + y * pixels.rowBytes;
        for (int32_t x = 0; x < form.side; ++x) {
            // The integer divisions give 0 or 1 for each half, and the lower half adds 2: with a
            // side of 8, x 2 and y 5 make 10 / 8 * 2 + 4 / 8 = 2. Stripes use quarter 2 in every
            // fourth column and quarter 0 between.
            const int quarter = form.isStriped ? (x % 4 == 0) * 2 : 2 * y / form.side * 2 + 2 * x / form.side;
            const Inks inks = InksOf(form.mode, quarter);
            // Black takes light from all three channels, so quarter 1 gives 255 - 0 - 128 = 127.
            // No ink and black in the table add up to more than 255, which keeps this from
            // wrapping round.
            const auto light = [&](int ink) { return static_cast<uint8_t>(255 - inks[ink] - inks[3]); };
            if (form.mode == kRasterGray)
                *next++ = light(0);
            else if (form.mode == kRasterRGB)
                next = std::ranges::copy(Inks{0, light(0), light(1), light(2)}, next).out;
            else
                next = std::ranges::copy(inks, next).out;
        }
    }
}

int32_t MappedPictures::PaintOf(const ColorValue& fill, int32_t shader)
{
    PaintAttribute* const paint = new PaintAttribute;
    paint->fillColor = fill;
    paint->strokeColor = {};
    paint->shadeColor = ColorValue::Gray(0);
    paint->SetShader(shader);
    return Doc().scene->attributeTable->AddUnique(paint);
}

uint32_t MappedPictures::ColorAt(const Vector3& point)
{
    const PixelPoint at = OnScreen(point);
    // The mask drops the top byte, leaving the three bytes of the color.
    return screen->Picture().Row(at.y)[at.x] & 0xFFFFFF;
}

void MappedPictures::ShowAlone(Object3D* solid, int32_t shader)
{
    // The new document has to come before the paints, since PaintOf returns an index into the
    // table of the current document's scene.
    Choose(kMenuNew);
    Doc().ApplyPreset(50, StandardViewAngles[6], 0);
    for (Surface3D* const surface : static_cast<GObject*>(solid)->surfaces)
        surface->attrIndex = PaintOf(ColorValue::Gray(1), shader);
    Doc().scene->AddNewChild(solid);
    Doc().DoCommand(new DocumentChangeNotice);
    ChooseViewType(kViewNameVector);
}

void MappedPictures::Map(const std::function<void(ArtList& art, const Rect2D& frame)>& fill)
{
    // The first object must be a GObject. The frame of each surface is measured from the current
    // camera and handed to the function to fill; the guides drawn along with it are dropped.
    for (Surface3D* const surface : static_cast<GObject&>(Object(0)).surfaces) {
        MapArtworkCommand::FaceRects rects;
        ArtList guides;
        surface->AddMapFrameArt(Doc().GetCamera(), Object(0).matrix, guides, rects[0], surface->GetMapMode());
        auto art = std::make_unique<ArtList>();
        fill(*art, rects[0]);
        Doc().DoCommand(new MapArtworkCommand(*Doc().scene, Object(0), surface, std::move(art), false, rects,
                                              surface->GetMapMode()));
    }
    Doc().DoCommand(new DocumentChangeNotice); // the commands redraw only what is selected
    Wait();
}

RasterArt* MappedPictures::NewPicture(const Form& form)
{
    RasterArt* const picture = new RasterArt;
    WriteQuarters(*(picture->raster = new RasterData), form);
    picture->resolution = form.resolution;
    // The picture is set from -1 to 0 in height and then moved up by 1, so it fills the unit
    // square that MapPicture scales.
    picture->SetRectangle(0, -1, 1, 0);
    Matrix4 up;
    up.Translate(0, 1, 0);
    picture->Transform(up, false);
    return picture;
}

void MappedPictures::MapPicture(const Form& form)
{
    Map([&](ArtList& art, const Rect2D& frame) {
        RasterArt* const picture = NewPicture(form);
        Matrix4 toFrame;
        // Scaling comes before the move, or the offset would be scaled too: for a frame from 10 to
        // 50 the unit square grows to 40 and then starts at 10.
        toFrame.Scale(frame.x1 - frame.x0, frame.y1 - frame.y0, 1);
        toFrame.Translate(frame.x0, frame.y0, 0);
        picture->Transform(toFrame, false);
        art.Append(picture);
    });
}

void MappedPictures::AppendSquare(ArtList& art, const Rect2D& place, const ColorValue& fill)
{
    Art* const path = MakeRectanglePath(place);
    path->SetAttrIndex(Doc().scene->attributeTable.get(), PaintOf(fill, kShadeFlat), false);
    art.Append(path);
}

void MappedPictures::MapPaths(RasterColourMode mode)
{
    Map([&](ArtList& art, const Rect2D& frame) {
        const Point2D half = (frame.MaxCorner() - frame.MinCorner()) * 0.5;
        for (int quarter = 0; quarter < 4; ++quarter) {
            // Heights grow upwards but the quarters count from the top, so the first two start at
            // half the height. The squares are appended in that order, which makes the red one the
            // first in the list.
            const Point2D corner = frame.MinCorner() + Point2D(quarter % 2 ? half.x : 0, quarter < 2 ? half.y : 0);
            const auto [c, m, y, k] = InksOf(mode, quarter);
            AppendSquare(art, {corner, corner + half}, ColorValue::Process(c / 255.f, m / 255.f, y / 255.f, k / 255.f));
        }
    });
}

void MappedPictures::MapChecks(int perSide)
{
    Map([&](ArtList& art, const Rect2D& frame) {
        const Point2D side = (frame.MaxCorner() - frame.MinCorner()) * (1.0 / perSide);
        for (int square = 0; square < perSide * perSide; ++square) {
            const int column = square % perSide, row = square / perSide;
            const Point2D corner = frame.MinCorner() + Point2D(column * side.x, row * side.y);
            // Only squares with an even sum are drawn, starting at the lowest corner, so 3 a side
            // gives 5 red squares and 4 gaps.
            if ((column + row) % 2 == 0)
                AppendSquare(art, {corner, corner + side}, ColorValue::Process(0, 1, 1, 0));
        }
    });
}
