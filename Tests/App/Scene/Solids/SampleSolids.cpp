/*
 * Makes the sample solids and outlines that the tests share. Outlines are written as text, turned
 * into a path or a compound by NewOutline, and then extruded, bevelled or revolved; boxes,
 * spheres, cones and cylinders come from the primitive builders instead. Tests compute expected
 * volumes from these same outlines, so a changed coordinate or contour count reaches beyond the
 * picture it draws.
 */
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include "App/Art/Paths/ArtCompound.h"
#include "App/Geometry/Matrix4.h"
#include "App/Scene/Solids/Primitives.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Tests/App/Art/Shapes.h"

#include <sstream>

namespace {

constexpr float kLetterDepth = 30;
// 4/3 * (sqrt(2) - 1), the handle length with which one cubic curve approximates a quarter of a
// unit circle.
constexpr float kQuarterHandle = 0.5522847f;

GObject* NewRevolved(const std::string& profile, const Vector3& center)
{
    // The profile is revolved about the y axis first and moved afterwards, so its x coordinates
    // are radii. It must be one that yields a solid, as the result is used at once.
    GObject* const object = RevolveParams().RevolveArt(*NewOutline({profile}));
    Matrix4 move;
    move.TranslateByVector(center);
    object->FreezeTransform(move);
    return object;
}

} // namespace

GObject* NewBox(const Vector3& center, const Vector3& size)
{
    return BuildBoxObject(center, size, 0);
}

GObject* NewSphere(const Vector3& center, float radius)
{
    return BuildSphereObject(center, {2 * radius, 2 * radius, 2 * radius}, 0);
}

GObject* NewCone(const Vector3& center, float radius, float height)
{
    return BuildConeObject(center, {2 * radius, height, 2 * radius}, 0);
}

GObject* NewCylinder(const Vector3& center, float radius, float height)
{
    return BuildCylinderObject(center, {2 * radius, height, 2 * radius}, 0);
}

GObject* NewTorus(const Vector3& center, float radius, float tubeRadius)
{
    // The tube has to stay off the axis: with the defaults it reaches from 60 - 20 = 40 to 80.
    return NewRevolved(CircleText(radius, 0, tubeRadius), center);
}

GObject* NewBottle(const Vector3& center)
{
    // The body has radius 40 and the neck 14. The profile is left open at both ends, and the
    // revolving closes them with discs.
    return NewRevolved("40 -100 m 40 10 L 40 45 14 40 14 75 C 14 100 L", center);
}

std::unique_ptr<Art> NewLetter(char letter)
{
    // Outer contours run clockwise and holes the other way. C and L have one contour and so are
    // plain paths, which tests rely on when an axis crosses them. Any letter not listed gives an
    // O.
    switch (letter) {
    case 'A':
        return NewOutline({"0 0 m 30 100 L 50 100 L 80 0 L 60 0 L 55 20 L 25 20 L 20 0 L 0 0 L z",
                           "30 38 m 50 38 L 40 72 L 30 38 L z"});
    case 'B':
        return NewOutline({"0 0 m 0 100 L 40 100 L 58 100 70 90 70 75 c 70 64 64 56 56 52 C 68 48 76 40 76 27 c "
                           "76 10 62 0 42 0 c 0 0 L z",
                           "18 16 m 40 16 L 50 16 57 20 57 29 c 57 38 50 42 40 42 c 18 42 L 18 16 L z",
                           "18 60 m 37 60 L 46 60 51 65 51 72 c 51 80 46 84 37 84 c 18 84 L 18 60 L z"});
    case 'C':
        return NewOutline({"50 0 m 22 0 0 22 0 50 c 0 78 22 100 50 100 c 80 100 L 80 80 L 50 80 L 33 80 20 67 20 50 c "
                           "20 33 33 20 50 20 c 80 20 L 80 0 L 50 0 L z"});
    case 'L':
        return NewOutline({"0 0 m 0 100 L 20 100 L 20 20 L 70 20 L 70 0 L 0 0 L z"});
    default:
        return NewOutline(
            {"0 50 m 0 78 18 100 40 100 c 62 100 80 78 80 50 c 80 22 62 0 40 0 c 18 0 0 22 0 50 c z",
             "20 50 m 20 33 29 20 40 20 c 51 20 60 33 60 50 c 60 67 51 80 40 80 c 29 80 20 67 20 50 c z"});
    }
}

GObject* NewExtrudedLetter(char letter)
{
    return SolidBuilder().BuildExtrusion(*NewLetter(letter), kLetterDepth);
}

GObject* NewBevelledLetter(char letter, bool round)
{
    SolidBuilder builder;
    // With the question marked as already asked, the builder goes ahead even if an outline crosses
    // itself.
    builder.flags = SolidBuilder::BevelInward | SolidBuilder::ConfirmationAsked;
    // The profile's x is the distance cut into the letter and its y the depth. The round corners
    // have radius 4, and 4 * 0.5523 is about 2.2, hence the handles at 2.2 and 26 + 2.2 = 28.2.
    const char* const profile =
        round ? "0 30 m 2.2 30 4 28.2 4 26 c 4 4 L 4 1.8 2.2 0 0 0 C" : "0 30 m 4 26 L 4 4 L 0 0 L";
    return builder.Build(*NewOutline({profile}), *NewLetter(letter));
}

std::unique_ptr<Art> NewOutline(std::initializer_list<std::string> contours)
{
    // A single contour must not be wrapped, since compounds are treated differently when revolved.
    if (contours.size() == 1)
        return std::unique_ptr<Art>(NewPath(contours.begin()->c_str()));
    auto compound = std::make_unique<ArtCompound>();
    for (const std::string& contour : contours)
        compound->AppendNew(NewPath(contour.c_str()));
    return compound;
}

std::string CircleText(float x, float y, float radius, bool clockwise)
{
    const Point2D center(x, y);
    Point2D out(0, radius);
    std::ostringstream text;
    text << center + out << " m";
    for (int quarter = 0; quarter < 4; quarter++) {
        // Turns the radius by 90 degrees. Clockwise with radius 10, (0, 10) leads to (10, 0), with
        // handles at about (5.52, 10) and (10, 5.52); the fourth turn ends at the top again.
        const Point2D next = clockwise ? Point2D(out.y, -out.x) : Point2D(-out.y, out.x);
        text << ' ' << center + out + next * kQuarterHandle << ' ' << center + next + out * kQuarterHandle << ' '
             << center + next << " c";
        out = next;
    }
    return text.str() + " z";
}
