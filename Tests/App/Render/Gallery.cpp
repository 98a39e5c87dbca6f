/*
 * Fills a given Studio with paints and solids that make up larger scenes, and leaves Render to the
 * caller. The functions share no state, so several can be used on one Studio. What looks random is
 * drawn from a fixed seed, which makes a scene come out alike on each run and its timings
 * comparable.
 */
#include "Tests/App/Render/Gallery.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <cmath>
#include <random>

void AddBevelledWord(Studio& studio, const std::string& word)
{
    constexpr float kAdvance = 90;
    const int32_t gold = studio.Paint(ColorValue::Process(0, 0.3f, 0.95f, 0), kShadeDiffuse);
    // Centres the row of advances on x = 0. Three letters start at -135, -45 and 45, and the last
    // advance ends at 135.
    float x = -kAdvance * static_cast<float>(word.size()) / 2;
    for (const char letter : word) {
        studio.Add(NewBevelledLetter(letter, true), gold, Placement({}, {x, -50, 0}));
        x += kAdvance;
    }
}

GObject& AddLabelledBottle(Studio& studio, int labelPaths)
{
    GObject& bottle = studio.Add(NewBottle(), studio.Paint(ColorValue::Process(0.8f, 0.1f, 0.9f, 0), kShadePhong));
    const int32_t paper = studio.Paint(ColorValue::Process(0, 0.03f, 0.2f, 0));
    const int32_t inks[] = {studio.Paint(ColorValue::Process(0, 0.9f, 0.8f, 0)),
                            studio.Paint(ColorValue::Process(0.9f, 0.6f, 0, 0))};

    const auto heightOf = [](const Surface3D* surface) {
        return surface->GetBounds().max.y - surface->GetBounds().min.y;
    };
    // The body is taken to be the surface that reaches farthest in y, and the first of them if
    // several are equal. The bottle must have at least one surface.
    Surface3D& body = **std::ranges::max_element(bottle.surfaces, {}, heightOf);
    const Point2D extent = body.GetMapExtent();
    const Rect2D label(0, 0.2f * extent.y, extent.x, 0.8f * extent.y);
    // The paper goes on before the dots, so that they lie over it.
    body.AddArtB(studio.Painted(MakeRectanglePath(label), paper), 0);

    // Four times as many columns as rows gives 4 * rows * rows cells, never fewer than there are
    // dots. For 10 dots the root of 2.5 is rounded up to 2 rows, with 8 columns and 16 cells. For
    // 0 dots the cell has no finite size, but the loop that would use it does not run.
    const int rows = static_cast<int>(std::ceil(std::sqrt(labelPaths / 4.0)));
    const Point2D cell(extent.x / static_cast<float>(4 * rows), (label.y1 - label.y0) / static_cast<float>(rows));
    for (int i = 0; i < labelPaths; i++) {
        const int column = i / rows, row = i % rows;
        const Point2D corner(cell.x * static_cast<float>(column), label.y0 + cell.y * static_cast<float>(row));
        // Leaves 0.15 of the cell free on each side, so neighbours never touch.
        const Rect2D dot(corner + cell * 0.15, corner + cell * 0.85);
        body.AddArtB(studio.Painted(MakeEllipsePath(dot), inks[(column + row) % 2]), 0);
    }
    return bottle;
}

void AddTorusThroughBox(Studio& studio)
{
    studio.Add(NewBox({-30, 0, 0}, {110, 110, 110}),
               studio.Paint(ColorValue::Process(0.6f, 0.2f, 0, 0), kShadeDiffuse));
    studio.Add(NewTorus({}, 70, 22), studio.Paint(ColorValue::Process(0, 0.7f, 0.9f, 0), kShadePhong),
               Placement({-15, 0, 15}, {35, 25, -25}));
}

void AddHeap(Studio& studio, int solids)
{
    // All draws come from one sequence, so a larger heap begins with the solids of a smaller one.
    std::mt19937 random(1);
    // Includes low but not high: within(20, 70) goes from 20 to 69.95 in steps of 0.05.
    const auto within = [&random](float low, float high) {
        return low + (high - low) * static_cast<float>(random() % 1000) / 1000;
    };
    const auto newSolid = [&]() -> GObject* {
        switch (random() % 5) {
        case 0:
            return NewBox({}, {within(20, 70), within(20, 70), within(20, 70)});
        case 1:
            return NewSphere({}, within(15, 35));
        case 2:
            return NewCone({}, within(15, 30), within(30, 70));
        case 3:
            return NewCylinder({}, within(10, 25), within(30, 70));
        default:
            return NewTorus({}, within(20, 30), within(5, 12));
        }
    };
    for (int i = 0; i < solids; i++) {
        GObject* const solid = newSolid();
        // Values in braces are drawn from left to right, and these are statements of their own, so
        // the draws do not hang on the order in which a call evaluates its arguments.
        const Vector3 angles{within(0, 360), within(0, 360), within(0, 360)};
        const Vector3 place{within(-50, 50), within(-50, 50), within(-50, 50)};
        const int32_t paint = studio.Paint(ColorValue::Process(within(0, 1), within(0, 1), within(0, 1), 0));
        studio.Add(solid, paint, Placement(angles, place));
    }
}
