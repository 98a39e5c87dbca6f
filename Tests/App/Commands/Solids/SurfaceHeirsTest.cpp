/*
 * Checks which surfaces of a rebuilt solid take over the paint and label of the old ones when the
 * profile of a revolved or extruded solid changes. The fixture builds a solid through a command,
 * gives surface i paint i and a label painted i, rebuilds it from another profile with the first
 * solid as the old object, and reads the numbers back as a string. A second test follows one label
 * through a rebuild by its place in space. Both find the solid through Solid(), so they need the
 * newest one to be the last child of the scene.
 */
#include "App/Commands/Solids/SurfaceHeirs.h"

#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/RefExtension.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Solids/RevolveCommand.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/TestWindow.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

// Holes stand behind their outline.
Art* NewShape(const char* paths)
{
    std::istringstream all(paths);
    auto shape = std::make_unique<ArtCompound>();
    for (std::string path; std::getline(all, path, '|');)
        shape->AppendChild(NewPath(path.c_str()));
    // A lone path is taken out, and the emptied compound dies with the unique_ptr. With two or
    // more paths the compound itself is released to the caller, its paths in the order written.
    return shape->children.Count() == 1 ? shape->children.PopFront() : shape.release();
}

class SurfaceHeirs : public testing::Test {
protected:
    // Looked up anew on each call, because a rebuild puts another object in this place. Take what
    // is needed from the old solid before calling Build again.
    GObject& Solid() { return static_cast<GObject&>(*scene.children[scene.children.Count() - 1]); }

    // A profile with an axis to the left, or a shape.
    void Build(const char* profile, bool isRevolved, Object3D* old, const char* bevel)
    {
        std::unique_ptr<ArtList> art(NewArtList({NewShape(profile)}));
        // The axis has to come before the profile and be a guide. It lies at x = 0, so a profile
        // point at x = 50 turns at radius 50 and one at x = 0 closes the solid.
        if (isRevolved)
            art->Prepend(NewPath("0 0 m 0 10 L", kArtGuide));
        ReplaceObjectCommand::Request request{nullptr, scene, view, old, std::move(art), "x"};
        if (isRevolved) {
            // A rebuild starts from a copy of the old solid's settings, so old must itself be a
            // revolved solid here.
            std::unique_ptr<ArtExtension> settings(old ? static_cast<ArtExtension&>(*old->extension).Clone()
                                                       : new ArtExtension(1, 360));
            window.DoCommand(new RevolveCommand(std::move(request), std::move(settings)));
        } else {
            auto settings = std::make_unique<RefExtension>(1);
            settings->depth = 50;
            window.DoCommand(
                new ExtrudeCommand(std::move(request), std::move(settings),
                                   std::unique_ptr<ArtList>(bevel ? NewArtList({NewPath(bevel)}) : nullptr)));
        }
    }

    // Paints each surface by its number, and gives it a label that is painted so.
    void MarkEach()
    {
        // The paint table belongs to the scene and is kept from case to case, so it grows only if
        // this solid has more surfaces than it has entries. Entry i must exist before a surface or
        // label refers to it.
        for (int32_t i = 0; i < Solid().surfaces.Count(); i++) {
            while (table.Count() <= i)
                table.AppendNew(new PaintAttribute);
            Solid().surfaces[i]->attrIndex = i;
            Art* const label = NewSquare(20, 20);
            label->SetAttrIndex(nullptr, i, false);
            ArtList* const art = NewArtList({label});
            Solid().surfaces[i]->SetArtB(art, 0);
            art->Release();
        }
    }

    // For each surface which it follows. New ones have no label, and the paint of one beside them.
    std::string Marks()
    {
        std::string marks;
        for (const Surface3D* surface : Solid().surfaces) {
            const ArtList* const art = surface->GetEffectiveArt(0);
            // Paint and label must have come from the same old surface. Paint 3 with a label
            // painted 3 gives "3 ", paint 1 with that label gives "? ", and no label gives "- ".
            // The space follows the last mark too, so expected strings end with one.
            const bool isSame = art && (*art)[0]->GetAttrIndex() == surface->attrIndex;
            marks += (isSame ? std::to_string(surface->attrIndex) : art ? "?" : "-") + " ";
        }
        return marks;
    }

    // The order of these members matters: view takes the address of port, scene refers into
    // window, and table refers into scene.
    TestSurroundings surroundings;
    RecordingPort port;
    CameraMapping view = FrontView(&port);
    TestWindow window{NewScene()};
    Scene3D& scene = *window.scene;
    PaintAttributeTable& table = *scene.attributeTable;
};

// Four sides after front and back make surfaces 0 to 5.
constexpr char kBox[] = "0 0 m 0 60 L 100 60 L 100 0 L 0 0 L z";
// Both ends lie on the axis, so the three lines give bottom 0, side 1 and top 2, and no caps are
// needed.
constexpr char kLid[] = "0 0 m 50 0 L 50 20 L 0 20 L";
constexpr char kRing[] = "50 0 m 50 20 L"; // a lid whose top and bottom are caps
// Bottom 0, foot 1, wall 2, shoulder 3, neck 4 and top 5.
constexpr char kJar[] = "0 0 m 30 0 L 40 10 L 40 70 L 25 85 L 25 100 L 0 100 L";
constexpr char kCup[] = "0 0 m 30 0 L 40 80 L 37 80 L 27 3 L 0 3 L";
// Front and back, four outer sides and four sides of the hole make ten surfaces. The case with a
// cut corner and a second hole has 2 + 5 + 4 + 4 = 15 marks.
constexpr char kPlate[] = "0 0 m 0 60 L 100 60 L 100 0 L 0 0 L z | 20 20 m 40 20 L 40 40 L 20 40 L 20 20 L z";
// Three lines, so a box with this bevel has 2 + 3 * 4 = 14 surfaces, numbered in three rounds of
// the outline: 2 to 5, 6 to 9 and 10 to 13.
constexpr char kFacet[] = "0 50 m 5 45 L 5 5 L 0 0 L";

// In the marks, the position is the new surface and the number the old one it follows. An old
// number that is absent has no heir: the jar without a neck lacks 4.
TEST_F(SurfaceHeirs, AreWhereTheOldSurfacesWere)
{
    // Curves that join smoothly count as one surface: the two in "bulging" meet at 40 70 in the
    // same direction, so six segments give five marks. A curve running smoothly into a line stays
    // separate, as in "rounded".
    const struct {
        const char* what;
        bool isRevolved;
        const char *before, *after, *marks;
        const char* bevel = nullptr;
    } cases[] = {
        // From the bottom to the top
        {"lid, its edge cut", true, kLid, "0 0 m 50 0 L 50 14 L 42 20 L 0 20 L", "0 1 - 2 "},
        {"far", true, kLid, "0 0 m 50 0 L 50 5 L 25 20 L 0 20 L", "0 1 - 2 "},
        {"both edges", true, kLid, "0 0 m 45 0 L 50 5 L 50 14 L 42 20 L 0 20 L", "0 - 1 - 2 "},
        {"rounded", true, kLid, "0 0 m 50 0 L 50 10 L 50 16 46 20 40 20 C 0 20 L", "0 1 - 2 "},
        {"with a rim", true, kLid, "0 0 m 50 0 L 50 20 L 45 20 L 45 17 L 0 17 L", "0 1 - - 2 "},
        {"jar, another shoulder and foot", true, kJar, "0 0 m 25 0 L 30 3 L 40 10 L 40 70 L 25 90 L 25 100 L 0 100 L",
         "0 - 1 2 3 4 5 "},
        {"without a neck", true, kJar, "0 0 m 30 0 L 40 12 L 40 85 L 25 100 L 0 100 L", "0 1 2 3 5 "},
        {"with a groove and a wider neck", true, kJar,
         "0 0 m 30 0 L 40 10 L 40 30 L 38 35 L 40 40 L 40 70 L 28 85 L 28 100 L 0 100 L", "0 1 - - - 2 3 4 5 "},
        {"bulging", true, kJar, "0 0 m 30 0 L 40 10 L 44 30 44 50 40 70 C 38 80 25 80 25 85 C 25 100 L 0 100 L",
         "0 1 2 4 5 "},
        {"twice as large", true, kJar, "0 0 m 60 0 L 80 20 L 80 140 L 50 170 L 50 200 L 0 200 L", "0 1 2 3 4 5 "},
        {"cup, wider and with a lip", true, kCup, "0 0 m 30 0 L 50 80 L 52 82 L 50 84 L 47 80 L 27 3 L 0 3 L",
         "0 1 - 2 - 3 4 "},
        // Top and bottom, which are caps, come first
        {"ring, its edge cut", true, kRing, "50 0 m 50 14 L 42 20 L", "0 1 2 - "},
        {"its top drawn", true, kRing, "50 0 m 50 20 L 0 20 L", "1 2 0 "},
        {"its bottom drawn", true, kRing, "0 0 m 50 0 L 50 20 L", "0 1 2 "},
        {"lid, its top no longer drawn", true, kLid, "0 0 m 50 0 L 50 20 L", "2 0 1 "},
        // Front and back, left, top, right and bottom
        {"box, a corner cut, another moved", false, kBox, "0 0 m 0 50 L 10 60 L 100 60 L 110 0 L 0 0 L z",
         "0 1 2 - 3 4 5 "},
        {"two corners cut", false, kBox, "0 0 m 0 50 L 10 60 L 90 60 L 100 50 L 100 0 L 0 0 L z", "0 1 2 - 3 - 4 5 "},
        {"all", false, kBox, "5 0 m 0 5 L 0 55 L 5 60 L 95 60 L 100 55 L 100 5 L 95 0 L 5 0 L z",
         "0 1 - 2 - 3 - 4 - 5 "},
        {"longer, with a notch", false, kBox, "0 0 m 0 60 L 40 60 L 40 50 L 50 50 L 50 60 L 120 60 L 120 0 L 0 0 L z",
         "0 1 2 - - - - 3 4 5 "},
        {"without its first corner", false, kBox, "0 60 m 100 60 L 100 0 L 0 60 L z", "0 1 3 4 5 "},
        {"begun at another", false, kBox, "100 60 m 100 0 L 0 0 L 0 60 L 100 60 L z", "0 1 4 5 2 3 "},
        {"drawn the other way round, a corner cut", false, kBox, "0 0 m 100 0 L 100 60 L 10 60 L 0 50 L 0 0 L z",
         "0 1 2 - 3 4 5 "},
        {"its top a curve, a side moved", false, kBox, "0 0 m 0 60 L 30 80 70 80 100 60 C 110 0 L 0 0 L z",
         "0 1 2 3 4 5 "},
        {"drawn elsewhere, a corner cut", false, kBox, "200 0 m 200 50 L 210 60 L 300 60 L 300 0 L 200 0 L z",
         "0 1 2 - 3 4 5 "},
        {"plate, a corner cut and another hole", false, kPlate,
         "0 0 m 0 50 L 10 60 L 100 60 L 100 0 L 0 0 L z | 20 20 m 40 20 L 40 40 L 20 40 L 20 20 L z |"
         "60 20 m 80 20 L 80 40 L 60 40 L 60 20 L z",
         "0 1 3 4 - 5 2 6 7 8 9 - - - - "},
        {"box with a bevel, two corners cut", false, kBox, "0 0 m 0 50 L 10 60 L 90 60 L 100 50 L 100 0 L 0 0 L z",
         "0 1 2 - 3 - 4 5 6 - 7 - 8 9 10 - 11 - 12 13 ", kFacet},
    };
    // All cases share one scene, and solids of earlier cases are not removed by the test. Marking
    // has to come between the two builds, as the first solid is the source of the numbers.
    for (const auto& c : cases) {
        Build(c.before, c.isRevolved, nullptr, c.bevel);
        MarkEach();
        // No bevel is passed for the rebuild, yet the last case expects 2 + 3 * 6 = 20 marks, so
        // the bevel must be carried over from the old solid.
        Build(c.after, c.isRevolved, &Solid(), nullptr);
        EXPECT_EQ(Marks(), c.marks) << c.what;
    }
}

// A drawn disc counts its art from another side than a cap.
TEST_F(SurfaceHeirs, ShowALabelTheSameWayRound)
{
    // Turns the centre of a label from the surface's own art coordinates into a point in space, by
    // adding the map offset, scaling, and going along the frame's axes. Offsets alone could not be
    // compared, since each surface has its own frame. The surface must be flat and have a label.
    const auto placeOnTop = [this](int32_t top) {
        const auto& surface = static_cast<const FlatSurface&>(*Solid().surfaces[top]);
        const MapFrame frame = surface.GetFrame();
        const Point2D label = (*surface.GetEffectiveArt(0))[0]->Bounds().GetCenter() + surface.GetMapOffset();
        const Point2D scale = surface.GetMapScale();
        return frame.origin + frame.Across() * (label.x * scale.x) + frame.Up() * (label.y * scale.y);
    };
    Build(kRing, true, nullptr, nullptr);
    MarkEach();
    // The top is surface 0 while it is a cap, and surface 2 once it is drawn, as the marks "1 2 0
    // " above show.
    const Vector3 before = placeOnTop(0);
    Build("50 0 m 50 20 L 0 20 L", true, &Solid(), nullptr);
    const Vector3 after = placeOnTop(2);
    EXPECT_LT((after - before).Length(), 1) << after.x << " " << after.z << ", not " << before.x << " " << before.z;
}

} // namespace
