/*
 * Draws fifteen solids as wireframes, one per cell of a five-by-three sheet, and checks that their
 * lines stay within the cell. Each solid gets a camera aimed at the middle of its bounding box and
 * a port that samples the curves it receives into the shared image. The checks run whether or not
 * the sheet is written to a file.
 */
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/Solids/BuilderFixture.h"
#include "Tests/Graphics/Raster/PngWriter.h"

namespace {

constexpr int kCell = 320; // pixels for each solid
constexpr int kCellsInRow = 5;

// Draws into one cell of a picture.
class CellPort : public RecordingPort {
public:
    CellPort(PngImage& image, int cell) : RecordingPort(kCell, kCell), image(image), cell(cell) {}

    void DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2) override
    {
        const Point2D from(static_cast<float>(x1), static_cast<float>(y1)),
            to(static_cast<float>(x2), static_cast<float>(y2));
        // Doubling the end points gives a straight curve, so lines share the bounds check and the
        // count.
        DrawBezier(from, from, to, to);
    }

    void DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3) override
    {
        for (double t = 0; t <= 1; t += 1.0 / kCell) {
            const Point2D p = Bezier2D(p0, p1, p2, p3).PointAt(t);
            // A failed assertion leaves the function before the pixel is written, so a stray point
            // can't land in a neighbouring cell. The limit of kCell - 1 keeps the truncated
            // coordinates within 0 to 319.
            ASSERT_TRUE(Rect2D(0, 0, kCell - 1, kCell - 1).Contains(p)) << "cell " << cell;
            // Cells fill row by row: cell 7 is in column 2 of row 1, so its corner is at (640,
            // 320).
            image.At(cell % kCellsInRow * kCell + static_cast<int>(p.x),
                     cell / kCellsInRow * kCell + static_cast<int>(p.y)) = 0;
        }
        curves++;
    }

    int curves = 0;

private:
    PngImage& image;
    int cell;
};

GObject* NewRevolved(char letter, float angle, float axisX)
{
    return RevolveParams{.angle = angle, .axisStart{axisX, 0}, .axisEnd{axisX, 1}}.RevolveArt(*NewLetter(letter));
}

GObject* NewBevelled(uint32_t side, const Art& profile, Art& item)
{
    return SolidBuilder{.flags = side}.Build(profile, item);
}

TEST(Wireframes, OfAllKindsOfSolidsAppearWhereTheCameraLooks)
{
    const std::unique_ptr<Art> bulge = NewOutline({"0 30 m 6 25 6 5 0 0 c"}),
                               hook = NewOutline({"0 0 m 0 50 L 0 80 30 100 60 90 c 80 40 L"});
    // These are owned by nobody until the loop below wraps each in a Solid, which frees it at the
    // end of its turn.
    GObject* const solids[] = {
        NewBox(),
        NewSphere(),
        NewCone(),
        NewTorus(),
        NewBottle(),
        NewExtrudedLetter('B'),
        NewBevelledLetter('A'),
        NewBevelledLetter('B', true),
        NewBevelled(SolidBuilder::BevelOutward, *bulge, *NewLetter('C')),
        NewBevelled(SolidBuilder::BevelOutward, *NewOutline({CircleText(0, 0, 9), CircleText(0, 0, 5, false)}), *hook),
        NewRevolved('B', 120, -10),
        NewRevolved('L', 360, 0),
        NewRevolved('C', 60, 65),
        NewRevolved('A', -90, 100),
        NewRevolved('L', 270, -20),
    };
    PngImage image(kCellsInRow * kCell, 3 * kCell);
    int cell = 0;
    for (GObject* object : solids) {
        const Solid solid(object);
        const BBox3D box = solid->Bounds();
        CellPort port(image, cell++);
        CameraMapping view(&port, Camera());
        view.camera.SetNearDistance(10);
        view.camera.SetLensAngle(24);
        view.camera.SetTarget(box.GetCenter());
        // The distance grows with the box's diagonal, about 2.49 times it, so large and small
        // solids fill their cells alike. Negative z puts the eye on the side of the front caps.
        view.camera.SetEye(box.GetCenter() + Vector3(1.1f, 1.0f, -2.0f) * (box.max - box.min).Length());
        EXPECT_EQ(solid->DrawInView(view, 0), 0);
        // Guards against a solid that passes the bounds check by drawing next to nothing.
        EXPECT_GE(port.curves, 2 * solid->surfaces.Count());
    }
    if (const std::string file = PictureFile("Wireframes"); !file.empty())
        WritePng(file, image);
}

} // namespace
