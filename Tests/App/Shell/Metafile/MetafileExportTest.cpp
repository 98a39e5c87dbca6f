/*
 * Builds small scenes, exports them as metafiles and checks the objects, numbers and pixels that
 * come out. Tests of content go through Exported, which chooses the menu command, or send the
 * plug-in its write message with a stream of their own when they need its return code or want to
 * disturb the writing. ReadMetafile then turns the bytes into a list of typed objects, whose order
 * and numbers are compared with the scene. Expected pixel colors come from AsShown by way of
 * PixelFor, so they follow the program's own conversion from inks to the screen.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Solids/Primitives.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/Metafile/MetafileFixture.h"

#include <set>
#include <sstream>

namespace {

using Type = MetafileType;
using Pixel = std::array<uint8_t, 4>;

const ColorValue kYellow = ColorValue::Process(0, 0, 1, 0), kGreen = ColorValue::Process(1, 0, 1, 0);

// At that fraction of its width and of its rows.
Pixel PixelOf(const MetafileObject& pixmap, float across, float down)
{
    // The first three numbers of a pixmap are its width, height and bytes per row, and a pixel
    // takes four bytes. At a quarter of a 256 by 256 picture with rows of 1024 bytes this reads
    // from 64 * 1024 + 64 * 4 = 65792. Both fractions must stay below 1, as 1 would point past the
    // last column or row.
    const auto [width, height, rowBytes] = pixmap.Get<std::array<uint32_t, 3>>();
    Pixel pixel;
    std::memcpy(&pixel, &pixmap.bytes.at(uint32_t(down * height) * rowBytes + uint32_t(across * width) * 4), 4);
    return pixel;
}

class MetafileExport : public MetafileFixture {
public:
    // Puts the surface into a new solid under the parent. The solid is returned so that a test can
    // paint its surface or add a second one.
    GObject& AddSolid(Surface3D* surface, GGroup& parent)
    {
        GObject* const solid = new GObject;
        solid->AddSurface(surface);
        parent.AddNewChild(solid);
        return *solid;
    }

    static Pixel PixelFor(const ColorValue& color, uint8_t first = 0)
    {
        // Levels run from 0 to 1 and are cut, not rounded, to bytes. The byte before red, green
        // and blue isn't part of the color, so the caller says what it expects there.
        const Vector3 levels = AsShown(color) * 255;
        return {first, uint8_t(levels.x), uint8_t(levels.y), uint8_t(levels.z)};
    }

    static Polygon3D* NewPolygon(int32_t vertices)
    {
        // There are three points, so at most 3 vertices may be asked for; 2 give a polygon without
        // area. In this order the normal of the triangle points to negative z.
        const Vector3 points[] = {{0, 0, 0}, {0, 10, 0}, {10, 0, 0}};
        Polygon3D* const polygon = new Polygon3D;
        polygon->SetVertices(vertices, points);
        return polygon;
    }
};

TEST_F(MetafileExport, IsOfferedForWritingAlone)
{
    EXPECT_FALSE(app->fileFormatRegistry->FindFormat(FileFormatRegistry::kOpenable, FourCC("3DMF")));
    std::stringstream stream;
    // The message to place is answered without an error, yet nothing may reach the stream.
    EXPECT_EQ(Send(kLMPlace, stream), 0);
    EXPECT_EQ(stream.str(), "");
    EXPECT_EQ(Send(kLMWrite, stream), 0);
    // The signature 3DMF appears with its four bytes reversed, which shows that the file is
    // written in swapped byte order.
    EXPECT_TRUE(stream.str().starts_with("FMD3"));
    EXPECT_EQ(ReadMetafile(stream.str()).Types(), "3DMetafile BeginGroup EndGroup");
}

TEST_F(MetafileExport, GroupsNestAsInTheSceneAndWhatHasNoAreaIsLeftOut)
{
    GGroup* const group = new GGroup;
    Doc().scene->AddNewChild(group);
    Paint(*AddSolid(NewPolygon(3), *group).surfaces[0], {});
    // Neither surface of this solid has an area: one polygon has two vertices and the region has
    // no outline. The solid itself still leaves an empty group, the last BeginGroup EndGroup pair
    // inside the outer one.
    AddSolid(NewPolygon(2), *Doc().scene).AddSurface(new Region3D);

    const ReadMetafile file(Exported());
    const std::string vertex = "Container AttributeSet SurfaceUV ShadingUV Normal ) ";
    EXPECT_EQ(file.Types(), "3DMetafile BeginGroup BeginGroup BeginGroup BeginGroup Matrix Container Polygon "
                            "Container VertexAttributeSetList " +
                                vertex + vertex + vertex +
                                ") FillStyle Container AttributeSet ) ) EndGroup EndGroup EndGroup "
                                "BeginGroup EndGroup EndGroup");
    EXPECT_EQ(file.All(Type::kFillStyle).at(0).Get<uint32_t>(), 3u);
    // The triangle spans 0 to 10 both ways, so its second vertex (0, 10, 0) lies at 0 across and 1
    // up.
    EXPECT_EQ(file.All(Type::kSurfaceUV).at(1).Get<Point2D>(), Point2D(0, 1));
    EXPECT_EQ(file.All(Type::kNormal).at(2).Get<Vector3>(), Vector3(0, 0, -1));
}

TEST_F(MetafileExport, HiddenObjectsAreLeftOut)
{
    AddSphere({100, 0, 0});
    AddSphere({-100, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    AddSphere({0, 100, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuHideSelection);
    // Not even empty groups remain of the hidden group and the hidden sphere; the one pair left is
    // the outer group of the file. The sphere added next shows that the export still writes what
    // is visible.
    EXPECT_EQ(ReadMetafile(Exported()).Types(), "3DMetafile BeginGroup EndGroup");
    AddSphere({});
    EXPECT_FALSE(ReadMetafile(Exported()).All(Type::kTriGrid).empty());
}

TEST_F(MetafileExport, ASphereIsRoundAndFacesOutwardsAlsoAtItsPoles)
{
    AddSphere({10, 20, 30});
    Object(0).Translate({0, 0, 100}, false);
    Paint(*Solid(0).surfaces[0], ColorValue::Process(0, 1, 1, 0));

    const ReadMetafile file(Exported());
    const MetafileObjects normals = file.All(Type::kNormal);
    const auto matrix = file.All(Type::kMatrix).at(0).Get<Matrix4>();
    std::size_t vertex = 0;
    for (const MetafileObject& grid : file.All(Type::kTriGrid)) {
        // Two counts come first, then 9 by 9 points of three numbers, which makes eight steps
        // along each side of a patch.
        ASSERT_EQ(grid.numbers.size(), 2 + 9 * 9 * 3u);
        for (std::size_t number = 2; number < grid.numbers.size(); number += 3) {
            const auto point = grid.Get<Vector3>(number);
            // The sphere was built at z 30 and moved by 100, and z is reversed in the file, hence
            // -130. The grid's points are local and need the matrix first.
            const Vector3 radius = TransformPoint3(point, matrix) - Vector3(10, 20, -130);
            // A normal is a direction, so it is taken as the difference of two transformed points,
            // in which the matrix's translation cancels out. Normals stand in the file in the
            // order of the grid points, so one counter runs on through all grids.
            const Vector3 normal =
                TransformPoint3(point + normals.at(vertex++).Get<Vector3>(), matrix) - TransformPoint3(point, matrix);
            ASSERT_NEAR(std::sqrt(Dot(radius, radius)), 50, 0.5);
            // With a radius of 50 and a normal of length 1 the product is 50 only if both point
            // the same way. An inward normal would give -50, and one that vanished where a patch
            // shrinks to a point would give 0.
            ASSERT_NEAR(Dot(radius, normal), 50, 0.5);
        }
    }
    EXPECT_EQ(vertex, normals.size());
    EXPECT_EQ(file.All(Type::kDiffuseColor).at(0).Get<Vector3>(), Vector3(1, 0, 0));

    // The set sorts by the first coordinate and then by the second, so its ends show that the
    // patches together span the whole square from (0, 0) to (1, 1) rather than each starting anew.
    std::set<std::pair<float, float>> places;
    for (const MetafileObject& uv : file.All(Type::kSurfaceUV))
        places.emplace(uv.Get<float>(0), uv.Get<float>(1));
    EXPECT_EQ(*places.begin(), std::pair(0.f, 0.f));
    EXPECT_EQ(*places.rbegin(), std::pair(1.f, 1.f));
}

TEST_F(MetafileExport, APatchHasTwoPointsWhereItIsStraight)
{
    Doc().scene->AddNewChild(BuildCylinderObject({}, {100, 40, 100}, 0));
    const MetafileObjects grids = ReadMetafile(Exported()).All(Type::kTriGrid);
    ASSERT_FALSE(grids.empty());
    for (const MetafileObject& grid : grids) {
        ASSERT_EQ(grid.numbers.size(), 2 + 2 * 9 * 3u);
        // Either the rows or the columns number two, depending on how the patch lies. In a 2 by 9
        // grid the last row starts at number 2 + 9 * 3 = 29; in a 9 by 2 grid the first row ends
        // with the point at 2 + 3 = 5. The chosen point lies straight across from the first one,
        // at the cylinder's height of 40.
        const std::size_t lastRow = 2 + (grid.numbers[0] - 1) * grid.numbers[1] * 3,
                          rowEnd = 2 + (grid.numbers[1] - 1) * 3;
        const Vector3 side = grid.Get<Vector3>(grid.numbers[0] == 2 ? lastRow : rowEnd) - grid.Get<Vector3>(2);
        EXPECT_NEAR(std::abs(side.y), 40, 0.01);
        EXPECT_NEAR(std::hypot(side.x, side.z), 0, 0.01);
    }
}

TEST_F(MetafileExport, ARegionHasItsHolesAndEightChordsForACurve)
{
    Region3D* const region = new Region3D;
    // The temporary pointer lives until the end of the whole statement, so the path it owns is
    // still there while the region reads it.
    region->SetFromPath2D(std::unique_ptr<ArtPath>(MakeRectanglePath({-20, -20, 20, 20}))->path);
    Path3D* const hole = new Path3D;
    hole->FromPath2D(std::unique_ptr<ArtPath>(MakeEllipsePath({-10, -10, 10, 10}))->path);
    region->AddHole(hole);
    // A hole without points must not count as a contour.
    region->AddHole(new Path3D);
    AddSolid(region, *Doc().scene);
    Paint(*region, {});

    const ReadMetafile file(Exported());
    const MetafileObject polygon = file.All(Type::kGeneralPolygon).at(0);
    // Two counts and the five points of the outline come before the hole's own count: the
    // rectangle's four corners and the first one again. The hole has 4 curves * 8 chords + 1 = 33
    // points, and 5 + 33 gives the 38 normals below.
    constexpr std::size_t kHole = 2 + 5 * 3;
    EXPECT_EQ((std::array{polygon.numbers[0], polygon.numbers[1], polygon.numbers.at(kHole)}),
              (std::array{2u, 5u, 33u}));
    for (std::size_t number = kHole + 1; number < polygon.numbers.size(); number += 3)
        EXPECT_NEAR(Dot(polygon.Get<Vector3>(number), polygon.Get<Vector3>(number)), 100, 1);
    EXPECT_EQ(file.All(Type::kNormal).size(), 38u);
    EXPECT_EQ(file.All(Type::kTransparencyColor).size(), 1u);
}

TEST_F(MetafileExport, MappedArtworkBecomesTextures)
{
    ShowAlone(BuildBoxObject({}, {100, 100, 100}, 0), kShadeFlat);
    MapPaths(kRasterRGB);
    const MetafileObjects pixmaps = ReadMetafile(Exported()).All(Type::kPixmapTexture);
    ASSERT_EQ(pixmaps.size(), 6u);
    for (const MetafileObject& pixmap : pixmaps) {
        // A row takes 256 * 4 = 1024 bytes. Each of the six faces of the box has a picture of its
        // own.
        EXPECT_EQ(pixmap.numbers, (std::vector<uint32_t>{256, 256, 1024, 32, 3, 0, 0}));
        EXPECT_EQ(PixelOf(pixmap, 0.25f, 0.25f), (Pixel{0, 255, 0, 0}));
        EXPECT_EQ(PixelOf(pixmap, 0.25f, 0.75f), (Pixel{0, 0, 0, 0}));
        EXPECT_EQ(PixelOf(pixmap, 0.75f, 0.75f), PixelFor(kYellow));
    }
}

TEST_F(MetafileExport, AMeshHasOneTextureWithItsOwnColorBehindTheArtwork)
{
    ShowAlone(BuildSphereObject({}, {100, 100, 100}, 0), kShadeFlat);
    MapPaths(kRasterRGB);
    Surface3D& mesh = *Solid(0).surfaces[0];
    // The squares were appended from the top left, so the first one is red. Without it the mesh's
    // own color shows through there, and the removed path is the caller's to delete.
    delete mesh.artB[0]->PopFront(); // the red quarter
    Paint(mesh, ColorValue::Process(1, 1, 0, 0));

    const ReadMetafile file(Exported());
    const MetafileObjects pixmaps = file.All(Type::kPixmapTexture), references = file.All(Type::kReference);
    ASSERT_EQ(pixmaps.size(), 1u);
    ASSERT_TRUE(pixmaps[0].label);
    // There are as many references as grids but just one pixmap, so the picture is stored once and
    // the patches point to it by its label.
    EXPECT_EQ(references.size(), file.All(Type::kTriGrid).size());
    EXPECT_EQ(references.back().Get<int32_t>(), pixmaps[0].label->id);
    EXPECT_EQ(pixmaps[0].numbers[0], 512u);
    // The first byte is 1 where the mesh's own color shows and 0 where artwork covers it.
    EXPECT_EQ(PixelOf(pixmaps[0], 0.25f, 0.25f), PixelFor(FillOf(mesh), 1));
    EXPECT_EQ(PixelOf(pixmaps[0], 0.75f, 0.75f), PixelFor(kYellow));
}

TEST_F(MetafileExport, FlatArtworkIsAQuadWithItsPicture)
{
    PaintAttributeTable& paints = *Doc().scene->attributeTable;
    Art* const disc = MakeEllipsePath({10, 20, 50, 80});
    disc->SetAttrIndex(&paints, paints.AddForColor(kGreen), false);
    ArtGObject* const placed = new ArtGObject;
    placed->SetArt(new ArtList);
    placed->GetArt()->Append(disc);
    Doc().scene->AddNewChild(placed);

    const ReadMetafile file(Exported());
    // The corners of the artwork's bounds, 40 wide and 60 high, go round from the lower left by
    // way of the upper left. AddCounted puts their number in front, as a polygon in the file has
    // it.
    EXPECT_EQ(
        file.All(Type::kPolygon).at(0).numbers,
        MetafileObject().AddCounted(std::vector<Vector3>{{10, 20, 0}, {10, 80, 0}, {50, 80, 0}, {50, 20, 0}}).numbers);
    const MetafileObject pixmap = file.All(Type::kPixmapTexture).at(0);
    EXPECT_EQ(PixelOf(pixmap, 0.5f, 0.5f), PixelFor(kGreen));
    // The corner of the picture lies outside the ellipse, where nothing was drawn.
    EXPECT_EQ(PixelOf(pixmap, 0, 0), (Pixel{255, 255, 255, 255}));
}

TEST_F(MetafileExport, AFullDiskIsToldAndLeavesNoFile)
{
    AddSphere({});
    std::ostringstream whole;
    Send(kLMWrite, whole);
    const std::string before = Files();
    // With 1000 bytes the disk fills early; with one byte less than the whole file only the end
    // fails to fit, so an error that shows as late as the last bytes must be noticed too.
    for (const std::size_t room : {std::size_t{1000}, whole.str().size() - 1}) {
        const FullDisk disk(room);
        AnswerFileDialog("a.3dmf", FormatInDialog());
        AnswerAlert(kAlertYes);
        Choose(kMenuExport);
    }
    EXPECT_EQ(Alerts(), std::vector<std::string>(2, LoadUIString(kStringsFailures, kFailureCannotWrite)));
    // The partly written file must be gone again after both rounds.
    EXPECT_EQ(Files(), before);
}

TEST_F(MetafileExport, ACancelStopsIt)
{
    // Presses Cancel from inside the export each time bytes are written, then passes them on, so
    // that the stream itself reports no failure. Before a progress dialog exists there is nothing
    // to press.
    struct Impatient : std::stringbuf {
        std::streamsize xsputn(const char* bytes, std::streamsize count) override
        {
            constexpr int kCancelButton = 3;
            if (ProgressDialog* const dialog = ProgressDialog::Current())
                dialog->ItemHit(kCancelButton, 0, 0, 0);
            return std::stringbuf::xsputn(bytes, count);
        }
    } buffer;
    AddBox({});
    AddBox({200, 0, 0});
    const ScopedValue showsProgress(plugInProgressSwitch, true);
    std::ostream stream(&buffer);
    EXPECT_EQ(Send(kLMWrite, stream), kLMStopped);
    // One matrix for two boxes shows that the export ended before it got to the second.
    EXPECT_EQ(ReadMetafile(buffer.str()).All(Type::kMatrix).size(), 1u);
    EXPECT_FALSE(IsProgressShown());
}

} // namespace
