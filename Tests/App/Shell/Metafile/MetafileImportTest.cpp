/*
 * Feeds metafiles written as text, or made by the exporter, to the import message and checks the
 * solids, groups, paints and camera that result. Small functions put the text together from
 * groups, colors and matrices, and each ends its piece with a space so that the pieces can be
 * joined. An import adds to the current scene, so tests with several cases call Empty between
 * them. Proxy goes further and builds a binary file round a surface taken from the scene. The last
 * test sends damaged copies of such files through the same path.
 */
#include "App/PlugIn/Suites/SurfaceRecords.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "Tests/App/Shell/Metafile/MetafileFixture.h"

namespace {

using Type = MetafileType;

std::string Group(const std::string& members)
{
    return "BeginGroup ( DisplayGroup ( ) ) " + members + " EndGroup ( ) ";
}

std::string Color(const std::string& levels)
{
    return "Container ( AttributeSet ( ) DiffuseColor ( " + levels + " ) ) ";
}

// The last row is the translation, and the -1 reverses z. The import reverses z again for a
// matrix, so a box from 0 to 1 keeps its place with no move, while a move by 9 in z takes it to -9
// to -8.
std::string Moved(const std::string& by)
{
    return "Matrix ( 1 0 0 0  0 1 0 0  0 0 -1 0  " + by + " 1 ) ";
}

// Three axes of length 20 along y, 30 along z and 10 along x, then the origin. A box starts at the
// origin, so its center is (105, 210, 315); for round solids the second and third axes are radii.
const std::string kFrame = " ( 0 20 0  0 0 30  10 0 0  100 200 300 ) ";
const std::string kTriangle = "Polygon ( 3  0 0 0  4 0 0  0 4 0 ) ";
const std::string kViewHints = "Container ( ViewHints ( ) Container ( ViewAngleAspectCamera ( 25 1 ) "
                               "CameraPlacement ( 1 2 3  4 5 6  0 1 0 ) ) " +
                               Group("") + "CameraRange ( 7 800 ) ) ";

class MetafileImport : public MetafileFixture {
public:
    static std::string BoundsOf(const Object3D& object)
    {
        BBox3D box;
        object.GetBounds(box, false);
        return Describe(box);
    }

    // Writes a group's children in order, an o for an object and parentheses round the members of
    // a group, so (oo)o is a group of two followed by one object.
    static std::string Tree(const GGroup& group)
    {
        std::string text;
        for (const Object3D* const child : group.children)
            text += child->GetType() == kTypeGGroup ? '(' + Tree(*static_cast<const GGroup*>(child)) + ')' : "o";
        return text;
    }

    bool IsFilledWith(const Surface3D& surface, const Vector3& rgb)
    {
        ColorValue wanted;
        wanted.SetRGB(rgb.x, rgb.y, rgb.z);
        return FillOf(surface).kind == wanted.kind && FillOf(surface).SameComponents(wanted);
    }

    // RemoveFirstChild hands the child over, so it is deleted here; the loop ends when none is
    // left.
    void Empty()
    {
        while (Object3D* const child = Doc().scene->RemoveFirstChild())
            delete child;
    }

    // A file with the surface in the program's own form, beside another form of it.
    std::string Proxy(Surface3D& surface, int times = 1)
    {
        const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
        EXPECT_TRUE(WriteObjectNative(surface, block, *Doc().scene->attributeTable));
        // The text gives the proxy group a matrix, a triangle as the other form, and an object of
        // type -1 that only holds a place. That one is found again as unknown and gets the
        // surface's own record as its content.
        MetafileObjects objects = ReadMetafile("3DMetafile ( 1 0 Normal toc> ) " +
                                               Group("BeginGroup ( IOProxyDisplayGroup ( ) ) " + Moved("1000 0 0") +
                                                     Group(kTriangle) + "-1 ( ) EndGroup ( )"))
                                      .objects;
        const auto place = std::ranges::find(objects, Type::kUnknown, &MetafileObject::type);
        MetafileObject& own = *place;
        // The code tells the reader which kind of surface the record holds, a patch mesh or
        // another one.
        own.code = static_cast<int32_t>(surface.IsPatchMesh() ? 0xE2706174 : 0xE272676E);
        own.bytes.assign(static_cast<const char*>(GlobalLock(block)), GlobalSize(block));
        GlobalFree(block);
        // A copy is passed because own refers to an element of the very list that the insertion
        // shifts. With times at 1 nothing is added.
        objects.insert(place, times - 1, MetafileObject(own));
        return WrittenMetafile(MetafileEncodingSwapped, objects).content;
    }
};

TEST_F(MetafileImport, ExportedPolygonsComeBackInPlaceAndColor)
{
    AddBox({10, 20, 30}, {20, 40, 60});
    AddSphere({}); // is passed over
    Object(0).Translate({0, 0, 100}, false);
    for (int face = 0; Surface3D* const surface : Solid(0).surfaces) {
        // The bits of the face's number switch cyan, magenta and yellow on or off, so the six
        // faces differ: face 5 gets 1, 0, 1. Face 0 has no fill at all, which must survive the
        // journey too.
        Paint(*surface, face ? ColorValue::Process(face / 4, face / 2 % 2, face % 2, 0) : ColorValue());
        ++face;
    }
    ASSERT_EQ(Import(Exported()), 0);

    // The box and the sphere are still there, and the import adds one group with a solid for each
    // face of the box. The sphere's grids yield nothing.
    ASSERT_EQ(Tree(*Doc().scene), "oo(oooooo)");
    EXPECT_EQ(BoundsOf(Object(2)), "0 0 100 to 20 40 160");
    for (int face = 0; const Object3D* const child : static_cast<GGroup&>(Object(2)).children) {
        const Surface3D &back = *static_cast<const GObject*>(child)->surfaces[0], &first = *Solid(0).surfaces[face];
        EXPECT_EQ(Describe(back.GetBounds()), Describe(first.GetBounds())) << face;
        // Inks come back as the RGB color they had on the screen, so the fill is compared with
        // AsShown and not with the inks.
        EXPECT_TRUE(face ? IsFilledWith(back, AsShown(FillOf(first))) : FillOf(back).kind == kColorNone) << face;
        ++face;
    }
}

TEST_F(MetafileImport, GroupsOfOneOrNoneAreDissolved)
{
    // Objects outside a group give nothing, and an outermost group stands for the scene itself.
    // Inside it a group remains only if it ends up with two members or more; a single member moves
    // up a level, through several levels if need be. The torus is passed over. The last case lacks
    // its closing objects and still gives its group.
    const std::pair<std::string, const char*> cases[] = {
        {"Box ( ) " + kTriangle, ""},
        {Group("Box ( ) Torus ( )" + kTriangle) + Group("Cone ( )"), "ooo"},
        {Group(Group("") + Group(Group("Box ( )"))), "o"},
        {Group(Group(Group("Box ( ) Box ( )")) + "Box ( )"), "(oo)o"},
        {Group(Group(kTriangle + kTriangle) + kTriangle), "(oo)o"},
        {"BeginGroup ( Group ( ) ) BeginGroup ( Group ( ) ) Box ( ) Box ( )", "(oo)"},
    };
    for (const auto& [file, tree] : cases) {
        Empty();
        EXPECT_EQ(Import(file), 0) << file;
        EXPECT_EQ(Tree(*Doc().scene), tree) << file;
    }
}

TEST_F(MetafileImport, PrimitivesHaveTheirSizeAndTheirFacesColors)
{
    const std::string colors = Color("1 0 0") + Color("0 1 0") + Color("0 0 1");
    const struct {
        // The faces tell which surface gets the first, second and third color of the list. A cone
        // has two surfaces to color and an ellipsoid one, so the colors left over are not looked
        // for.
        const char* type;
        Vector3 center, size;
        std::vector<int> faces; // red, green, blue
    } cases[] = {
        {"Box", {105, 210, 315}, {10, 20, 30}, {0, 2, 1}},
        {"Cone", {100, 210, 300}, {20, 20, 60}, {0, 1}},
        {"Cylinder", {100, 210, 300}, {20, 20, 60}, {1, 2, 0}},
        {"Ellipsoid", {100, 200, 300}, {20, 40, 60}, {0}},
    };
    for (const auto& c : cases) {
        Empty();
        // The inner parentheses are needed: two plain character pointers can't be added, so the
        // type is first joined to a string.
        ASSERT_EQ(Import(Group("Container ( " + (c.type + kFrame) + colors + ")")), 0);
        ASSERT_EQ(ObjectCount(), 1);
        EXPECT_EQ(Solid(0).center, c.center) << c.type;
        EXPECT_EQ(Solid(0).size, c.size) << c.type;
        for (std::size_t set = 0; set < c.faces.size(); ++set)
            EXPECT_TRUE(IsFilledWith(*Solid(0).surfaces[c.faces[set]], Vector3(set == 0, set == 1, set == 2)))
                << c.type;
    }
}

TEST_F(MetafileImport, ATinySolidIsBuiltAndOneWithoutThicknessLeftOut)
{
    // The ellipsoid has half axes of 0.1, so its top is at 0.1. The cone's third axis is zero, and
    // it is left out without an error.
    ASSERT_EQ(Import(Group("Ellipsoid ( 0 .1 0  0 0 .1  .1 0 0  0 0 0 ) Cone ( 0 1 0  0 0 1  0 0 0  0 0 0 )")), 0);
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_NEAR(Solid(0).surfaces[0]->GetBounds().max.y, 0.1, 0.001);
}

TEST_F(MetafileImport, AMatrixHoldsForItsOwnLevelUntilTheNext)
{
    // The first matrix holds for the box and the triangle after it, but not for the box in the
    // inner group, which stays at 0 to 1. Back on the outer level the second matrix replaces the
    // first instead of adding to it: the last box starts at x 0, not 5.
    ASSERT_EQ(Import(Group(Moved("5 0 0") + "Box ( )" + kTriangle + Group("Box ( )") + Moved("0 0 9") + "Box ( )")), 0);
    ASSERT_EQ(ObjectCount(), 4);
    EXPECT_EQ(BoundsOf(Object(0)), "5 0 0 to 6 1 1");
    EXPECT_EQ(BoundsOf(Object(1)), "5 0 0 to 9 4 0");
    EXPECT_EQ(BoundsOf(Object(2)), "0 0 0 to 1 1 1");
    EXPECT_EQ(BoundsOf(Object(3)), "0 0 -9 to 1 1 -8");
}

TEST_F(MetafileImport, OfAProxyOnlyTheProgramsOwnSurfaceIsTaken)
{
    ASSERT_EQ(Import(Group("Cone" + kFrame + Color("1 0 0") + Color("0 1 0"))), 0);
    for (Surface3D* const surface : Solid(0).surfaces) {
        ASSERT_EQ(Import(Proxy(*surface)), 0);
        const GObject& solid = Solid(ObjectCount() - 1);
        // One surface means that the triangle beside it wasn't taken as well.
        ASSERT_EQ(solid.surfaces.Count(), 1);
        EXPECT_EQ(solid.surfaces[0]->GetType(), surface->GetType());
        // An equal index shows that the import found the paint already in the scene's table.
        EXPECT_EQ(solid.surfaces[0]->attrIndex, surface->attrIndex);
        BBox3D moved = surface->GetBounds();
        moved.Offset({1000, 0, 0});
        EXPECT_EQ(BoundsOf(solid), Describe(moved));
    }
    EXPECT_EQ(ObjectCount(), 3);
    // The cone's two surfaces differ in type, so more than one kind of record has been tried.
    EXPECT_NE(Solid(1).surfaces[0]->GetType(), Solid(2).surfaces[0]->GetType());
}

TEST_F(MetafileImport, AProxyWithSeveralSurfacesIsMovedOnce)
{
    ASSERT_EQ(Import(Group("Ellipsoid" + kFrame)), 0);
    for (const int times : {1, 3})
        ASSERT_EQ(Import(Proxy(*Solid(0).surfaces[0], times)), 0);
    EXPECT_EQ(Solid(2).surfaces.Count(), 3);
    // Had the matrix been applied again for each of the three surfaces, the bounds would lie
    // beyond the single move by 1000.
    EXPECT_EQ(BoundsOf(Object(2)), BoundsOf(Object(1)));
}

TEST_F(MetafileImport, ViewHintsSetTheCamera)
{
    const Camera& camera = Doc().GetCamera();
    // The range after the hints stands outside them and must not replace 7 and 800. The empty
    // group within the hints must not end them either.
    ASSERT_EQ(Import(kViewHints + "CameraRange ( 1 2 )"), 0);
    EXPECT_TRUE(camera.IsPerspective());
    EXPECT_EQ(camera.GetEye(), Vector3(1, 2, 3));
    EXPECT_EQ(camera.GetTarget(), Vector3(4, 5, 6));
    EXPECT_EQ((Vector3{camera.GetLensAngle(), camera.GetNearDistance(), camera.GetFar()}), Vector3(25, 7, 800));

    ASSERT_EQ(Import("ViewHints ( ) OrthographicCamera ( 0 0 1 1 ) " + Group("Box ( )")), 0);
    EXPECT_FALSE(camera.IsPerspective());
    EXPECT_EQ(ObjectCount(), 1);
}

TEST_F(MetafileImport, AFailureEndsItAndLeavesWhatWasComplete)
{
    // Only the first box was complete when the polygon failed. The cone goes with its unfinished
    // group, and the box after that group isn't reached.
    EXPECT_EQ(Import(Group("Box ( ) " + Moved("0 0 0") + Group("Cone ( ) Polygon ( 2 )") + "Box ( )")),
              kMetafileTooFewVertices);
    EXPECT_EQ(Import(Group("Polygon ( 3  0 0 0  nan 0 0  0 1 0 )")), kMetafileMalformed);
    // The radius of 3e38 still fits a float, but twice that, 6e38, is beyond its largest value of
    // about 3.4e38.
    EXPECT_EQ(Import(Group("Cylinder ( 0 1 0  0 0 1  3e38 0 0  0 0 0 )")), kMetafileMalformed); // its diameter is none
    EXPECT_EQ(Tree(*Doc().scene), "o");
}

TEST_F(MetafileImport, ASpoiledFileGivesAnErrorOrAScene)
{
    const std::string text =
        "3DMetafile ( 1 0 Normal toc> ) " + kViewHints +
        Group(Moved("1 2 3") + Group("Container ( Cylinder" + kFrame + Color("1 0 0") + ") Cone" + kFrame) + "Box" +
              kFrame + "Ellipsoid" + kFrame + "Container ( " + kTriangle +
              "Container ( VertexAttributeSetList ( 3 Exclude 0 ) Container ( AttributeSet ( ) Normal ( 0 0 1 ) ) ) "
              "FillStyle ( Empty ) " +
              Color("0 1 0") + ")");
    // The undamaged text must import in full, or the damaged copies would be turned away early and
    // try little of the reader.
    ASSERT_EQ(Import(text), 0);
    ASSERT_EQ(Tree(*Doc().scene), "(oo)ooo");
    const auto& cone = *static_cast<GObject*>(static_cast<GGroup&>(Object(0)).children[1]);
    // The samples are finished strings before the first damaged import, as Empty then deletes the
    // cone whose surfaces the proxies are made from.
    const std::vector samples = {text, Transcoded(text, MetafileEncodingNative),
                                 Transcoded(text, MetafileEncodingSwapped), Proxy(*cone.surfaces[0]),
                                 Proxy(*cone.surfaces[1])};
    ReadMutatedMetafiles(samples, 500, [&](const std::string& content) {
        const KVErr error = Import(content);
        Empty();
        return error;
    });
}

} // namespace
