/*
 * Checks that a document survives being written to the native text format and read back, and that
 * damaged or odd text still yields a usable document. The tests fill `written` or compose text
 * from the small pieces below, and pass it through Read, which replaces `read` and sets `losses`.
 * Then they compare objects, art and paint in `read` with what went in. Several tests go round
 * twice, writing what was read, because a conversion done on reading must not be done again on the
 * next file.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Lists/PreparedArt.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/RefExtension.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/ParamExtension.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/IO/FileFixtures.h"
#include "Tests/App/IO/ForeignArtwork.h"
#include "Tests/App/Scene/SmallScenes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace {

// Gives `count` zeros with a space before each and one after, so Zeros(2) is " 0 0 ". Spaces at
// both ends let the pieces be joined without two numbers running together. A count of zero or less
// gives a single space.
std::string Zeros(int count)
{
    std::string text;
    while (count-- > 0)
        text += " 0";
    return text + " ";
}

const std::string kXform = " xform 1 0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 ";
// Thirty numbers make ten points: the lowest and highest corner, then the eight corners of the
// box, as AreWrittenFieldByField shows. All are zero here, so a solid built from it understates
// its own size.
const std::string kBBox = " bbox" + Zeros(30);
// Three vertices, (0,0,0), (0,1,0) and (1,0,0), then artwork with nothing in it. The bounds
// therefore reach up to (1, 1, 0).
const std::string kTriangle = " 3 0 0 0 0 1 0 1 0 0 artwork end ";

// These are of version 19.
const std::string kPolygon = " polygon3D (p) 0 0 0 0 1 1" + kTriangle;

// The count is text of its own and isn't taken from `surfaces`, so that a test can claim more
// surfaces than follow. The solid has no flags and the box of zeros.
std::string Solid(const std::string& count, const std::string& surfaces)
{
    return " gobject" + kXform + kBBox + "0 (solid) 0 " + count + " " + surfaces;
}

// `place` is the patch's column and row in the mesh. `neighbours` are four numbers of patches in
// the order the file lists them, with -1 for none.
std::string Patch(const std::string& place, const std::string& neighbours = "-1 -1 -1 -1")
{
    return " 0 0 " + neighbours + " " + place + Zeros(48);
}

// Holds both ends of a round trip. Whatever a test takes from `read` by reference or pointer is
// gone after the next Read or WriteAndRead, so it must be fetched again then.
class DocumentFiles : public testing::Test {
protected:
    // This paint takes index 0, which the writer leaves out of the file; paints added by the tests
    // are numbered from 1.
    DocumentFiles() { written.attributes.AppendNew(new PaintAttribute); }

    // Starts from a new document each time, so nothing of an earlier reading can pass for a result
    // of this one.
    Document3D& Read(const std::string& text)
    {
        read = std::make_unique<Document3D>();
        losses = read->Read(text);
        return *read;
    }
    // `written` is turned into text before `read` is replaced, and a test may change it and call
    // this again.
    Document3D& WriteAndRead(int32_t version = kVersionZV3F) { return Read(written.Write(version)); }

    // The cast is unchecked and the index too: the caller must name the class that really stands
    // there, after a reading that left at least `index` + 1 objects.
    template<class Kind = GObject>
    Kind& Child(int index = 0)
    {
        return static_cast<Kind&>(*read->scene.children[index]);
    }

    // Declared before both documents, so it is set up ahead of them and taken down after them.
    FileSurroundings surroundings;
    Document3D written;
    std::unique_ptr<Document3D> read;
    // A set of flags, 0 when nothing was lost. Tests compare for equality when just one kind of
    // loss may occur, and mask with & when others may come along.
    uint32_t losses = 0;
};

TEST_F(DocumentFiles, AreWrittenFieldByField)
{
    written.lights.Append(Light::New());
    // The brackets without a partner are dropped in the file while the pair stays: "G)o(l)d("
    // becomes (Go(l)d). Otherwise the first stray bracket would end the name early.
    written.attributes.AddForColor(CustomColor("G)o(l)d(", 0, 0.2f, 1, 0, 0.5f));
    // The second polygon has one vertex at a height of 1e-7. That shows two ways of writing
    // numbers: the box has 1e-007, with three digits in the exponent, while the polygon falls back
    // to six fixed decimals and shows 0.000000.
    written.scene.AddNewChild(
        NewSolid(nullptr, {NewPolygon({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}), NewPolygon({{0, 0, 1e-7f}})}));
    std::string text = written.Write(kVersionZV3F);
    // Line ends become bars so that the expected text can be broken up by meaning; each | below
    // stands for one line end, and || for an empty line.
    std::ranges::replace(text, '\n', '|');
    const std::string identity = " 1 0 0 0| 0 1 0 0| 0 0 1 0| 0 0 0 1|||";
    EXPECT_EQ(
        text,
        "%!Zentu-Vertiscape |version | 19|pagerect|-306 -396 306 396|printrect|-276 -366 276 366|"
        "camera| 0 0 -16384| 0 0 1| 0 1 0| 16384| 57| 384| 48384| 640| 480| 1| 0 0| 0|" +
            identity +
            "camera2| 0| 0||"
            "light|infinite | 0 0 -1 # direction| 0 0 0 # position| 60 # innerCone| 80 # outerCone|"
            " 1 1 1 # light color|"
            "attribute| 2 0 0.2 1 0 0.5 (Go(l)d) # fill color| 4 0 0 0 0 # stroke color|"
            " 3 0 0 0 0 # shade color| 0.2 0.8 0.6 # ka, kd, ks| 10 # Sp|diffuse  # shader| -1 # nBlends|"
            " 1| 1| 4| 1| 1| 0| 0| 0| 0| 0| 0| 0| 0||"
            "gobject|xform|" +
            identity +
            "bbox| 0 0 0| 1 1 1e-007| 1 1 1e-007| 0 1 1e-007| 1 0 1e-007| 0 0 1e-007| 1 1 0| 0 1 0| 1 0 0| 0 0 0||"
            " 0 # flags|()| 0| 2 # gprim count|"
            "polygon3D|()| 0 # flags| 0 # attrIndex| 0 0| 1 1| 3 # nverts| 0 0 0| 0 1 0| 1 0 0|artwork|end||"
            "polygon3D|()| 0 # flags| 0 # attrIndex| 0.000000 0.000000| 1.000000 1.000000| 1 # nverts|"
            " 0.000000 0.000000 0.000000|artwork|end||"
            "# gobject end|");
}

// The word that marks a file may stand behind 99 spaces but not behind 100. "Version" and
// "version" are accepted without the %! line, "VERSION" is not, nor is a word with something other
// than space before it. Recognition and the check of the header are separate: "version 19" without
// the %! line is taken for kFileTypeZV3E, and then fails the check.
TEST_F(DocumentFiles, AreKnownByTheirFirstLines)
{
    const struct {
        std::string text;
        FourCharCode variant;
        bool passes;
    } cases[] = {
        {written.Write(kVersionZV3D), kFileTypeZV3D, true},
        {written.Write(kVersionZV3E), kFileTypeZV3E, true},
        {std::string(99, ' ') + written.Write(kVersionZV3F), kFileTypeZV3F, true},
        {std::string(100, ' ') + written.Write(kVersionZV3F), 0, false},
        {"Version\r\n 16", kFileTypeZV3E, true},
        {"version\n 19", kFileTypeZV3E, false},
        {"VERSION\n 17", 0, false},
        {"3 version\n 17", 0, false},
    };
    for (const auto& c : cases) {
        // Each function gets a stream of its own, since the first would leave the position moved
        // for the second. The check is given the expected variant, not the recognized one, so one
        // failure doesn't bring on the other.
        std::istringstream first(c.text), second(c.text);
        EXPECT_EQ(RecognizeNativeFile(first), c.variant) << c.text;
        EXPECT_EQ(CheckNativeHeader(second, c.variant), c.passes) << c.text;
    }
}

TEST_F(DocumentFiles, GoThroughTheDisk)
{
    const TemporaryFolder folder;
    written.scene.AddNewChild(NewPlacedArt("placed", {NewTextArt("A")}));
    // The inner trap turns a failure during writing into a code, which the callback hands to
    // WriteWholeFile. The stream lives inside the callback and is therefore closed off before
    // WriteWholeFile goes on with the draft.
    const auto save = [&](const std::string& name) {
        return WriteWholeFile(FileSpec(folder.Program(name).c_str()), [&](FileDraft& draft) {
            OStrm3D stream(draft.Open(kTextStream), kVersionZV3F);
            return FailureTrap::Run([&] { WriteNativeDocument(stream, written.Parts()); });
        });
    };
    // `losses` is assigned only when ReadObject returns. If a failure ended it early, the value of
    // the reading before would still stand there.
    const auto open = [&](const std::string& name) {
        read = std::make_unique<Document3D>();
        FailureTrap::Run(
            [&] { losses = NativeReader(FileSpec(folder.Program(name).c_str())).ReadObject(read->Parts()); });
        return DescribeScene(read->scene);
    };
    // The folder "missing" was not created, so the draft cannot be placed there.
    EXPECT_EQ(save("missing/a.vsc"), kFailNotWritable);
    EXPECT_EQ(save("a.vsc"), kFailNone);
    // On disk the lines end in \r\n, while Write gives a string with \n alone.
    EXPECT_TRUE(folder.Read("a.vsc").starts_with("%!Zentu-Vertiscape \r\nversion \r\n"));
    EXPECT_EQ(open("a.vsc"), "(placed)");
    EXPECT_EQ(losses, 0u);
    EXPECT_EQ(open(""), "()");
    EXPECT_EQ(losses, kLostEnd) << "a folder cannot be read";
}

// Builds one document for each version from 0 to 19, with just the fields that version has. The
// reader knows a field only by its position, so one number too many or too few would shift all
// that follows. The page rectangle stands last for that reason: it comes out as 1 2 3 16 only if
// the reader is still in step there.
TEST_F(DocumentFiles, OfEveryOldVersionAreReadInStep)
{
    for (int version = 0; version <= 19; ++version) {
        // Gives `text` for versions from `first` up to but not including `end`, and otherwise a
        // space. For example, from(8, Zeros(25), 11) is there in versions 8, 9 and 10. The default
        // of 99 lies beyond the last version, so such a field stays once introduced.
        const auto from = [version](int first, const std::string& text, int end = 99) {
            return version >= first && version < end ? " " + text + " " : " ";
        };
        const std::string common = kBBox + from(4, "64") + from(11, "(named) 0") + from(8, Zeros(25), 11);
        const std::string polygon = " polygon3D" + from(19, "(1)") + "0 1" + from(9, "0 0 2 2") + kTriangle;
        // Some fields replace others: the single "3" of versions 7 to 17 gives way to "90 0" from
        // 18, and both must mean a horizontal angle of 90. Version 0 has the fill as 1 0 0, later
        // ones as the inks 0 1 1 0, and both must give the same process colour.
        Read("version " + std::to_string(version) + " camera 0 0 -9 0 0 0 0 1 0 9 40 1 99 9 9 1" + from(7, "3", 18) +
             from(18, "90 0") + from(7, "44") + Zeros(16) + "light spot" + Zeros(11) + "attribute" +
             from(0, "1 0 0 0.5", 1) + from(1, "1 0 1 1 0 4 0 0 0 0") + from(12, "3 0 0 0 0") + "0 0 0 7 metal" +
             from(2, "5") + from(0, "0 @NULL 0 0 0 0 0 (x) 0 0 0 0", 6) + from(11, "2 2") + from(17, "9") +
             from(11, "3 1 0 0" + Zeros(6)) + "ggroup" + common + from(3, kBBox + "0", 8) + "2 capobject" + kXform +
             common + "1" + polygon + "7 artgobject" + kXform + from(5, kXform, 11) + common + "0 0 m 1 1 l F end " +
             "pagerect 1 2 3 0x10\n");
        SCOPED_TRACE(version);
        EXPECT_EQ(losses, 0u);
        // The last number was written as 0x10, so hexadecimal has to be understood too.
        EXPECT_EQ(read->pageRect, (IntRect{1, 2, 3, 16}));
        EXPECT_EQ(read->camera.GetViewAngles().horizontal, version >= 7 ? 90 : 0);
        // The 44 is in the file from version 7 but counts only from 13. Before that it must be
        // read past and ignored.
        EXPECT_EQ(read->camera.GetCustomLens(), version >= 13 ? 44 : 0);
        EXPECT_EQ(read->lights[0]->kind, kLightSpot);
        const PaintAttribute& paint = read->attributes[1];
        EXPECT_TRUE(paint.fillColor.Equals(ColorValue::Process(0, 1, 1, 0)));
        EXPECT_EQ(paint.GetShader(), kShadeMetal);
        EXPECT_EQ(paint.lineWidth, version >= 11 ? 3 : 1);
        ASSERT_EQ(Child<GGroup>().children.Count(), 2);
        const auto& solid = static_cast<GObject&>(*Child<GGroup>().children[0]);
        // The flags came with version 4, where 64 stands for locked; older solids are never
        // locked.
        EXPECT_EQ(solid.IsLocked(), version >= 4);
        // Before version 19 a polygon has no name in the file, yet it must come out with "1" as
        // well.
        EXPECT_STREQ(solid.surfaces[0]->GetName(), "1");
        EXPECT_EQ(solid.surfaces[0]->GetBounds().max, Vector3(1, 1, 0));
        EXPECT_EQ(static_cast<ArtGObject&>(*Child<GGroup>().children[1]).GetArt()->Count(), 1);
    }
}

// --- Damage

TEST_F(DocumentFiles, LoseOnlyTheSurfacesThatMakeNoSense)
{
    // In turn: two patches in one place, a negative place, one far out, three patches that leave a
    // corner of their 2 by 2 grid empty, four of which two coincide, a negative count of patches,
    // a negative count of vertices, and a region with nothing in it.
    const std::string surfaces[] = {
        "patchmesh () 0 0 2" + Patch("0 0") + Patch("0 0"),
        "patchmesh () 0 0 2" + Patch("0 0") + Patch("-1 0"),
        "patchmesh () 0 0 2" + Patch("0 0") + Patch("1e9 0"),
        "patchmesh () 0 0 3" + Patch("0 0") + Patch("1 0") + Patch("1 1"),
        "patchmesh () 0 0 4" + Patch("0 0") + Patch("1 0") + Patch("1 1") + Patch("1 1"),
        "patchmesh () 0 0 -5",
        "polygon3D () 0 0 0 0 1 1 -1",
        "region3D () 0 0 0 0 1 1 0 0 0 0 0",
    };
    for (const std::string& surface : surfaces) {
        // The bad surface has artwork, and a good polygon and a second solid follow it. They come
        // through only if the reader gets past that artwork to the right spot, so one surface must
        // be left in the first solid and two solids in the scene.
        Read("version 19" + Solid("2", surface + " artwork 0 0 m 1 1 l S end" + kPolygon) + Solid("1", kPolygon));
        EXPECT_EQ(losses, kLostSurfaces) << surface;
        ASSERT_EQ(read->scene.children.Count(), 2) << surface;
        EXPECT_EQ(Child().surfaces.Count(), 1) << surface;
    }
}

// The file numbers patches as they come, but PatchSlot goes by place. The first patch, at 2 0,
// names patch 2 (at 1 0) and patch 1 (at 0 0, where the ring of three closes), and both links
// hold. Its 9 is no patch and gives none. The patch at 0 0 names patch 2 on its lower side, but
// that one lies on the other side, so the link is dropped.
TEST_F(DocumentFiles, LinkPatchesOnlyToThoseBesideThem)
{
    Read("version 19" + Solid("1", "patchmesh () 0 -3 3" + Patch("2 0", "2 1 9 -1") + Patch("0 0", "2 2 -1 -1") +
                                       Patch("1 0") + "artwork end"));
    const auto& mesh = static_cast<PatMesh&>(*Child().surfaces[0]);
    // The file says -3, which is no paint, so the index falls back to 0.
    EXPECT_EQ(mesh.attrIndex, 0);
    EXPECT_EQ(mesh.PatchSlot(2)->neighbours[kEdgeU0], mesh.PatchSlot(1));
    EXPECT_EQ(mesh.PatchSlot(2)->neighbours[kEdgeU1], mesh.PatchSlot(0));
    EXPECT_EQ(mesh.PatchSlot(2)->neighbours[kEdgeV1], nullptr);
    EXPECT_EQ(mesh.PatchSlot(0)->neighbours[kEdgeU0], nullptr);
}

TEST_F(DocumentFiles, AreNotFollowedBeyondTheirEnd)
{
    // The largest 32-bit count, with little or nothing behind it. The reader must stop where the
    // text ends and must neither reserve room for the count nor loop up to it.
    const std::string many = "2147483647";
    for (const std::string& text : {Solid(many, kPolygon), Solid("1", "patchmesh () 0 0 " + many),
                                    Solid("1", "polygon3D () 0 0 0 0 1 1 " + many + " 1 2 3"),
                                    Solid("1", "region3D () 0 0 0 0 1 1 " + many + " 0 0 0"),
                                    "ggroup" + kBBox + "0 () 0 " + many, "camera2 0 " + many}) {
        Read("version 19 " + text);
        EXPECT_TRUE(losses & kLostEnd) << text;
    }
}

// Groups below the deepest level allowed are dissolved and their objects go to the last group
// kept. The scene adds a bracket of its own, hence the + 1: with a limit of 2 the result would be
// "(((solid)) solid)". The second solid comes after all the groups' single children and so belongs
// to the scene.
TEST_F(DocumentFiles, KeepTheObjectsOfGroupsThatLieTooDeep)
{
    std::string text = "version 19 ";
    for (int depth = 0; depth < 20000; ++depth)
        text += "ggroup" + kBBox + "0 () 0 1 ";
    Read(text + Solid("1", kPolygon) + Solid("1", kPolygon));
    EXPECT_EQ(DescribeScene(read->scene),
              std::string(kDeepestNesting + 1, '(') + "solid" + std::string(kDeepestNesting, ')') + " solid)");
}

TEST_F(DocumentFiles, GetACameraThatCanSeeAndDashesThatFit)
{
    // Neither 0 nor 180 degrees can span a picture, and the limits 99 and 1 stand in reverse. Eye,
    // lens and far limit then come from a standard camera, while the view size of 9 makes sense
    // and is kept.
    const Camera standard;
    for (const char* lens : {"0", "180"}) {
        const Camera& camera =
            Read("camera 1 1 1 1 1 1 0 1 0 9 " + std::string(lens) + " 99 1 9 9 1" + Zeros(16)).camera;
        EXPECT_EQ(camera.GetEye(), standard.GetEye());
        EXPECT_EQ(camera.GetLensAngle(), standard.GetLensAngle());
        EXPECT_EQ(camera.GetFar(), standard.GetFar());
        EXPECT_EQ(camera.GetViewSize(), 9);
    }
    // A negative count means no dashes and 7 is cut to 6, so that the count can't lead past the
    // stored lengths.
    for (const auto& [count, kept] : {std::pair("-1", 0), {"7", 6}})
        EXPECT_EQ(Read("version 11 attribute" + Zeros(21) + count + Zeros(6)).attributes[1].DashCount(), kept);
}

TEST_F(DocumentFiles, GetLightsThatShineSomewhere)
{
    // A direction of zero can't be brought to unit length, nor can 1e-30, whose square of 1e-60 is
    // below what a float can hold. Both turn into 0 0 -1. The third is sound and keeps its length
    // of 3.
    Read("version 19 light infinite 0 0 0" + Zeros(8) + "light infinite 0 1e-30 0" + Zeros(8) + "light infinite 0 3 0" +
         Zeros(8));
    const Vector3 expected[] = {{0, 0, -1}, {0, 0, -1}, {0, 3, 0}};
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(read->lights[i]->direction, expected[i]) << i;
}

TEST_F(DocumentFiles, AreMeasuredWhateverTheySayOfTheirSize)
{
    // The box in the text is all zeros, so a maximum of (1, 1, 0) can only come from the vertices.
    Read("version 19" + Solid("1", kPolygon));
    EXPECT_EQ(Child().Bounds().max, Vector3(1, 1, 0));
}

// What is too far out to be reckoned with has no place, and would come back from the next file as a point.
TEST_F(DocumentFiles, BringFarNumbersIntoRange)
{
    std::string text = "version 19" + Solid("1", kPolygon);
    // Only the first number of the first matrix is changed, which stretches x by 1e38. Reading
    // brings it to 1e9, and the second round shows that the limited value is stored and read
    // without changing further.
    text.replace(text.find("xform 1"), 7, "xform 1e38");
    Read(Read(text).Write(kVersionZV3F));
    EXPECT_EQ(Child().GetMatrix().m[0], 1e9f);
    EXPECT_EQ(Child().Bounds().max, Vector3(1e9f, 1, 0));
}

TEST_F(DocumentFiles, GetAPageThatCanBeMeasured)
{
    // The width would be 4294967295, more than 32 bits can hold with a sign. The test itself
    // subtracts in 64 bits for that reason. The vertical edges were reasonable and must stay.
    const IntRect page = Read("pagerect -2147483648 -396 2147483647 396").pageRect;
    EXPECT_LT(int64_t{page.right} - page.left, INT32_MAX / 100);
    EXPECT_EQ(page.bottom, 396);
}

// --- Art

TEST_F(DocumentFiles, GiveStrokesTheirOutlinesAgain)
{
    const ColorValue black = ColorValue::Gray(0);
    for (const int32_t index :
         {written.attributes.AddFillStroke(black, black, 1), written.attributes.AddForColor(black)}) {
        ArtPath* const square = NewSquare(0, 0);
        square->SetAttrIndex(&written.attributes, index, false);
        written.scene.AddNewChild(NewPlacedArt("placed", {square}));
    }
    WriteAndRead(kVersionZV3E);
    EXPECT_TRUE(Describe(*Child<ArtGObject>(0).GetArt()).starts_with("0,0 {-0.5,-0.5 "));
    EXPECT_EQ(Describe(*Child<ArtGObject>(0).replacementArt), "0,0");
    EXPECT_EQ(Child<ArtGObject>(1).replacementArt, nullptr);
}

// A width of 0 gives no area to outline. Such a path must keep its stroke, even when a wide stroke
// in the same art is being outlined beside it.
TEST_F(DocumentFiles, LeaveHairlinesAsTheyAreDrawn)
{
    const auto stroked = [this](float width) {
        ArtPath* const square = NewSquare(0, 0);
        square->SetAttrIndex(&written.attributes,
                             written.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0), width), false);
        return square;
    };
    written.scene.AddNewChild(NewPlacedArt("alone", {stroked(0)}));
    written.scene.AddNewChild(NewPlacedArt("beside a wide stroke", {stroked(0), stroked(2)}));
    WriteAndRead();
    for (const int placed : {0, 1})
        EXPECT_TRUE((*Child<ArtGObject>(placed).GetArt())[0]->flags & kArtStroked) << placed;
    EXPECT_EQ(Child<ArtGObject>(0).replacementArt, nullptr);
}

// The square's corner at 1 1 appears unchanged in the text of kVersionZV3D but not in that of
// kVersionZV3E, which stores a mesh's art in another measure. Reading has to convert it back: artB
// gets the fill and the outline, artC the one path as drawn, with its right edge at 1 again.
TEST_F(DocumentFiles, StoreTheArtOfAMeshInItsOwnMeasure)
{
    GObject* const torus = NewTorus();
    written.scene.AddNewChild(torus);
    ArtPath* const square = NewSquare(0, 0, 1);
    square->SetAttrIndex(&written.attributes,
                         written.attributes.AddFillStroke(ColorValue::Gray(1), ColorValue::Gray(0), 2), false);
    torus->surfaces[0]->AddArtB(square, 0);
    const std::string corner = "\n1.0000 1.0000 L\n";
    EXPECT_EQ(written.Write(kVersionZV3E).find(corner), std::string::npos);
    // The comma makes the reading happen before Child looks into `read`; the surface belongs to
    // the new document.
    const Surface3D& mesh = *(WriteAndRead(), Child().surfaces[0]);
    EXPECT_EQ(mesh.artB[0]->Count(), 2);
    ASSERT_EQ(mesh.artC[0]->Count(), 1);
    EXPECT_NEAR((*mesh.artC[0])[0]->Bounds().x1, 1, 1e-3);
    EXPECT_NE(written.Write(kVersionZV3D).find(corner), std::string::npos);
}

// On a mesh a straight line needs extra points to follow the surface. Those belong in GetArtB,
// which is shown, while GetEffectiveArt must still have the single segment that was drawn.
TEST_F(DocumentFiles, ShowTheLinesOfALabelStraightWithoutStoringPointsForThat)
{
    // The return type is spelled out because plain deduction would copy the surface. The solid
    // must have a patch mesh, as the result of the search is used unchecked.
    const auto meshOf = [](GObject& solid) -> Surface3D& {
        return **std::ranges::find_if(solid.surfaces, &Surface3D::IsPatchMesh);
    };
    GObject* const letter = NewExtrudedLetter('B');
    written.scene.AddNewChild(letter);
    auto* const line = new ArtPath;
    line->path.AppendNew(new LineSegment2D(meshOf(*letter).GetMapExtent()));
    line->SetFlags(kArtFilled);
    meshOf(*letter).AddArtB(line, 0);
    for (const int32_t version : {kVersionZV3F, kVersionZV3D}) {
        const Surface3D& mesh = (WriteAndRead(version), meshOf(Child()));
        const auto countSegments = [](const ArtList& art) {
            return static_cast<const ArtPath*>(art[0])->path.segments.Count();
        };
        EXPECT_EQ(countSegments(*mesh.GetEffectiveArt(0)), 1) << version;
        EXPECT_GT(countSegments(*mesh.GetArtB(0)), 1) << version;
    }
}

// All six faces hold the same list, not equal copies, and after reading they must do so again,
// which comparing the pointers proves.
TEST_F(DocumentFiles, StoreSharedArtOnce)
{
    GObject* const cube = NewCube("cube");
    written.scene.AddNewChild(cube);
    cube->flags |= kObjectMappedAsOne | kObjectSharesArt;
    cube->surfaces[0]->AddArtB(NewSquare(0, 0), 0);
    for (Surface3D* surface : cube->surfaces)
        surface->SetArtB(cube->surfaces[0]->GetArtB(0), 0);
    for (int i = 1; i < 6; ++i)
        cube->surfaces[i]->SetArtC(cube->surfaces[0]->GetArtB(0), 0);
    const std::string text = written.Write(kVersionZV3F);
    // The first and the last "m" are the same one, so the path was written once. That there was
    // one at all is settled by the assertion after the reading.
    EXPECT_EQ(text.find(" m\n"), text.rfind(" m\n"));
    Read(text);
    ASSERT_TRUE(Child().surfaces[0]->GetArtB(0));
    EXPECT_EQ(Child().surfaces[5]->GetArtB(0), Child().surfaces[0]->GetArtB(0));
}

TEST_F(DocumentFiles, StorePatternsAsTheirTilesWithAllTheirPaint)
{
    Drawing2D foreign;
    foreign.Read(kForeignArtwork);
    ColorValue dots =
        foreign.attributes[static_cast<ArtGroup*>((*foreign.art)[0])->children[1]->GetAttrIndex()].fillColor;
    // The tile's two parts get greys 0.1 and 0.2, and the paint beside the pattern gets 0.3. Each
    // grey thus tells where a path came from.
    dots.pattern->artwork->children[0]->SetAttrIndex(nullptr, written.attributes.AddForColor(ColorValue::Gray(0.1f)),
                                                     false);
    dots.pattern->artwork->children[1]->SetAttrIndex(nullptr, written.attributes.AddForColor(ColorValue::Gray(0.2f)),
                                                     false);
    ArtPath* const square = NewSquare(0, 0, 30);
    written.scene.AddNewChild(NewPlacedArt("placed", {square}));
    const int32_t inPattern = written.attributes.AddFillStroke(ColorValue::Gray(0.3f), dots, 4);
    const int32_t aroundPattern = written.attributes.AddFillStroke(dots, ColorValue::Gray(0.3f), 4);

    // The pattern is once the stroke, in two versions, and once the fill. Either way the filled
    // paths read back must show exactly these three greys: one missing means lost paint, one more
    // means something was added.
    for (const auto& [version, paint] :
         {std::pair(kVersionZV3F, inPattern), {kVersionZV3D, inPattern}, {kVersionZV3F, aroundPattern}}) {
        square->SetAttrIndex(&written.attributes, paint, false);
        WriteAndRead(version);
        std::set<float> grays;
        for (Art* art : *Child<ArtGObject>().GetEffectiveArt())
            art->ForEachOfType(
                [&](Art& path) {
                    if (path.flags & kArtFilled)
                        grays.insert(read->attributes[path.GetAttrIndex()].fillColor.c);
                    return 0;
                },
                kTypeArtPath);
        EXPECT_EQ(grays, (std::set{0.1f, 0.2f, 0.3f})) << version << ' ' << paint;
    }
    // Writing breaks patterns and strokes down into paths, but on a copy: the square in `written`
    // must still have its stroke.
    EXPECT_TRUE(square->flags & kArtStroked);
}

// Two of the three items have strokes, so the art as built has five children: the three and one
// outline for each stroke. The outline of the 30 wide picture reaches 32, half the stroke's width
// of 4 further. The art as drawn must be back to three, without taking the separate frame for an
// outline of the picture before it.
TEST_F(DocumentFiles, GivePicturesTheirStrokesBack)
{
    RasterArt* const picture = NewBlankPicture({0, 0, 30, 20});
    ArtPath* const frame = NewSquare(0, 0); // somebody's own, right behind another picture
    for (ArtPath* const art : {static_cast<ArtPath*>(picture), frame})
        art->SetAttrIndex(&written.attributes,
                          written.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0.3f), 4), false);
    auto* const group = new ArtGroup;
    for (Art* const art : std::initializer_list<Art*>{picture, NewBlankPicture({0, 0, 10, 10}), frame})
        group->AppendChild(art);
    written.scene.AddNewChild(NewGroup3D("group", {NewPlacedArt("placed", {group})}));

    const auto paint = [this](const Art& art) { return read->attributes[art.GetAttrIndex()]; };
    for (const int32_t version : {kVersionZV3F, kVersionZV3D}) {
        WriteAndRead(version);
        const auto& placed = static_cast<ArtGObject&>(*Child<GGroup>().children[0]);
        const auto& drawn = static_cast<ArtGroup&>(*(*placed.GetEffectiveArt())[0]).children;
        const auto& built = static_cast<ArtGroup&>(*(*placed.sourceArt)[0]).children;
        ASSERT_EQ(drawn.Count(), 3) << version;
        EXPECT_TRUE(drawn[0]->flags & kArtStroked);
        EXPECT_EQ(paint(*drawn[0]).strokeColor.c, 0.3f);
        ASSERT_EQ(built.Count(), 5) << "an outline behind each stroke";
        EXPECT_NEAR(built[1]->ExactBounds().x1, 32, 1e-3);
        EXPECT_EQ(paint(*built[1]).fillColor.c, 0.3f);
    }
}

TEST_F(DocumentFiles, RememberWhichArtIsHiddenOrLocked)
{
    GObject* const cube = NewCube("cube");
    written.scene.AddNewChild(cube);
    ArtPath *const hidden = NewSquare(20, 0), *const locked = NewSquare(40, 0);
    cube->surfaces[0]->AddArtB(NewGroup({NewSquare(0, 0), hidden}), 0);
    cube->surfaces[0]->AddArtB(locked, 0);
    hidden->SetFlags(kArtHidden);
    locked->SetFlags(kArtLocked);
    // The H and L in the description stand for hidden and locked, which must hold inside a group
    // as well as beside it.
    for (const int32_t version : {kVersionZV3F, kVersionZV3E, kVersionZV3D})
        EXPECT_EQ(Describe(*WriteAndRead(version).scene.children[0]->NextSurface()->GetArtB(0)), "(0,0 20,0H) 40,0L");
}

// If all the art in a hidden object is hidden, that is taken as the object's own state, and the
// art is shown again while the object stays hidden. If some of it is visible, as in the first
// reading, the hidden part was hidden by itself and remains so.
TEST_F(DocumentFiles, ShowTheArtOfHiddenObjectsAgainWithThem)
{
    ArtPath *const first = NewSquare(0, 0), *const second = NewSquare(20, 0);
    written.scene.AddNewChild(NewPlacedArt("placed", {first, second}));
    written.scene.children[0]->SetFlags(kObjectHidden);
    first->SetFlags(kArtHidden);
    EXPECT_EQ(Describe(*(WriteAndRead(), Child<ArtGObject>()).GetArt()), "0,0H 20,0");
    second->SetFlags(kArtHidden);
    EXPECT_EQ(Describe(*(WriteAndRead(), Child<ArtGObject>()).GetArt()), "0,0 20,0");
    EXPECT_TRUE(Child<ArtGObject>().IsHidden());
}

// On the back of an extruded solid they have it mirrored. There it stays so, but what comes next isn't.
TEST_F(DocumentFiles, ShowOlderArtBehindAsItWas)
{
    // The region is 40 wide and its art is shifted by -100, so the square from 105 to 115 lies at
    // 5 to 15. Mirrored within 40 that is 25 to 35, and with the shift 125 to 135, hence the
    // corner at 125.
    Region3D* const back = NewRegion("0 0 m 40 0 L 40 20 L 0 20 L 0 0 L");
    back->flags |= kSurfaceCap;
    back->SetMapScale({1 / 40.0f, 1 / 20.0f});
    back->SetMapOffset({-100, 0});
    back->AddArtB(NewSquare(105, 5, 10), 0);
    written.scene.AddNewChild(NewSolid("board", {back}));
    std::string text = written.Write(kVersionZV3F);
    for (int times = 0; times < 2; ++times) {
        const auto& cap = static_cast<Region3D&>(*Read(text).scene.children[0]->NextSurface());
        EXPECT_EQ(cap.frame.origin, Vector3(40, 0, 0));
        EXPECT_EQ(cap.frame.across, Vector3());
        EXPECT_EQ(cap.frame.up, Vector3(40, 20, 0));
        EXPECT_LT(((*cap.GetArtB(0))[0]->Bounds().MinCorner() - Point2D(125, 5)).Length(), 1e-3);
        // The second round starts from what was read. Mirroring again would bring the square back
        // to 105.
        text = read->Write(kVersionZV3F);
    }
}

TEST_F(DocumentFiles, KeepStrokesAsWideAsTheyHaveBecomeOnAFace)
{
    GObject* const cube = NewCube("cube");
    written.scene.AddNewChild(cube);
    ArtPath* const drawn = NewSquare(0, 0, 20);
    drawn->SetAttrIndex(&written.attributes, written.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0.3f), 4),
                        false);
    ArtList* const list = NewArtList({drawn});
    // The drawn square with its stroke of 4 covers -2 to 22, but what is shown covers -10 to 30.
    // Making the outline anew from the drawn one would shrink it to the former.
    cube->surfaces[0]->AddArtB(NewSquare(-10, -10, 40), 0); // what was drawn has been stretched since
    cube->surfaces[0]->SetArtC(list, 0);
    // The surface must have its own hold on the list by now, as the list is still needed for
    // writing.
    list->Release();
    Rect2D shown;
    WriteAndRead().scene.children[0]->NextSurface()->GetArtB(0)->GetBounds(shown, false, nullptr);
    EXPECT_EQ(shown, Rect2D(-10, -10, 30, 30));
}

// The art is drawn while the solid is scaled by `before`, and then the solid is scaled by `since`.
// With kStretched and kLarger the matrix ends up at 1.8, 0.84 and 1.2. The outlines must still lie
// where they were made, not where the final matrix would put them.
TEST_F(DocumentFiles, KeepTheStrokesOfALabelHoweverItsSolidWasScaledSince)
{
    const auto scaled = [](const Vector3& factors) {
        Matrix4 matrix;
        matrix.Scale(factors);
        return matrix;
    };
    const auto place = [](const ArtList& art) {
        Rect2D bounds;
        art.GetBoundsExact(bounds, false, nullptr);
        return bounds;
    };
    constexpr Vector3 kAsItWas = {1, 1, 1}, kLarger = {1.2f, 1.2f, 1.2f}, kStretched = {1.5f, 0.7f, 1};
    const std::pair<Vector3, Vector3> cases[] = {
        {kAsItWas, kAsItWas}, {kAsItWas, kLarger},   {kAsItWas, kStretched}, {kStretched, kAsItWas},
        {kLarger, kLarger},   {kStretched, kLarger}, {kLarger, kStretched},  {kStretched, kStretched}};
    for (const auto& [before, since] : cases)
        for (GObject* const solid : {NewTorus(), NewCone(), NewBottle()}) {
            SCOPED_TRACE(testing::Message() << solid->surfaces.Count() << ": " << before.x << ", " << since.x);
            written.scene.DeleteChildren();
            written.scene.AddNewChild(solid);
            Surface3D& mesh = **std::ranges::find_if(solid->surfaces, &Surface3D::IsPatchMesh);
            const Matrix4 then = scaled(before);
            ArtPath* const line = NewPath("10 10 m 30 45 L 50 10 L");
            line->SetAttrIndex(&written.attributes,
                               written.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0.3f), 4), false);
            ArtList* const drawn = NewArtList({line});
            // `drawn` keeps its stroke and `shown` is the copy with outlines. Both are brought
            // into the mesh's own coordinates with the matrix of the time of drawing, which the
            // mesh then remembers.
            ArtList* const shown = PrepareArt(*drawn, written.attributes).art.release();
            for (ArtList* const list : {drawn, shown})
                mesh.MapArtToParams(*list, mesh.GetMapMode(), &then);
            mesh.SetArtB(shown, 0);
            mesh.SetArtC(drawn, 0);
            mesh.drawnAt = std::make_shared<const Matrix4>(then);
            // These rectangles are measured after the mapping and serve as the standard for both
            // rounds, so small errors can't add up unseen.
            const Rect2D drawnAt = place(*drawn), shownAt = place(*shown);
            drawn->Release();
            shown->Release();
            solid->matrix = then * scaled(since);

            std::string text = written.Write(kVersionZV3F);
            for (int times = 0; times < 2; ++times) {
                const auto& surfaces = static_cast<GObject&>(*Read(text).scene.children[0]).surfaces;
                const Surface3D& again = **std::ranges::find_if(surfaces, &Surface3D::IsPatchMesh);
                ASSERT_EQ(again.GetEffectiveArt(0)->TestFlagsAll(kArtStroked), kFlagsEverywhere) << times;
                EXPECT_EQ(again.GetArtB(0)->TestFlagsAll(kArtStroked), kFlagsNowhere);
                for (const auto& [was, is] :
                     {std::pair(drawnAt, place(*again.GetEffectiveArt(0))), {shownAt, place(*again.GetArtB(0))}}) {
                    EXPECT_LT((was.MinCorner() - is.MinCorner()).Length(), 2e-3) << times;
                    EXPECT_LT((was.MaxCorner() - is.MaxCorner()).Length(), 2e-3) << times;
                }
                text = read->Write(kVersionZV3F);
            }
        }
}

// The third cube holds only an outline, without the line it came from. It serves as the measure
// for the others: their built profiles must read back just like it, and their drawn ones like
// `drawn`.
TEST_F(DocumentFiles, KeepProfilesAsTheyWereDrawnAndAsTheyAreBuilt)
{
    ArtPath* const line = NewPath("0 0 m 9 0 L");
    line->SetAttrIndex(&written.attributes, written.attributes.AddFillStroke(ColorValue(), ColorValue::Gray(0), 2),
                       false);
    const std::unique_ptr<ArtList> drawn(NewArtList({line}));
    std::unique_ptr<ArtList> outlined(drawn->Clone());
    OutlineStrokes(*outlined, written.attributes, OutlinedItem::kGoesUnlessFilled);

    auto revolved = std::make_unique<ArtExtension>();
    revolved->profile.reset(outlined->Clone());
    revolved->replacementProfile.reset(drawn->Clone());
    revolved->seamTurn = 0.2f;
    auto extruded = std::make_unique<RefExtension>();
    extruded->artList.reset(outlined->Clone());
    extruded->memoryList.reset(drawn->Clone());
    for (const char* name : {"revolved", "extruded", "the stroke by itself"})
        written.scene.AddNewChild(NewCube(name));
    written.scene.children[0]->extension = std::move(revolved);
    written.scene.children[1]->extension = std::move(extruded);
    auto part = std::make_unique<RefExtension>();
    // Moved last, since the other two extensions were cloned from it above.
    part->artList = std::move(outlined);
    written.scene.children[2]->extension = std::move(part);

    WriteAndRead();
    const auto& turned = static_cast<const ArtExtension&>(*Child(0).extension);
    const auto& raised = static_cast<const RefExtension&>(*Child(1).extension);
    const auto& stroke = static_cast<const RefExtension&>(*Child(2).extension);
    for (const ArtList* list : {turned.replacementProfile.get(), raised.memoryList.get()})
        EXPECT_EQ(Describe(*list), Describe(*drawn));
    EXPECT_EQ(Describe(*turned.profile), Describe(*stroke.artList));
    EXPECT_EQ(Describe(*raised.artList), Describe(*stroke.artList));
    EXPECT_EQ(stroke.memoryList, nullptr);
    EXPECT_TRUE((*stroke.artList)[0]->flags & kArtStrokeOutline) << "its solid stands out of others";
    EXPECT_EQ(turned.seamTurn, 0.2f);
}

TEST_F(DocumentFiles, GiveGeneratorsTheirEditors)
{
    GObject* const cube = NewCube("cube");
    cube->extension = std::make_unique<ParamExtension>(kGeneratorCone);
    written.scene.AddNewChild(cube);
    static constexpr ObjectExtension::EditCallback kEditor = [](ObjectExtension&, DocumentWindow&, BaseObject&) {};
    // The hook is global. It is cleared before the check, so that other tests don't find this
    // editor.
    EditorOfGenerator = [](GeneratorKind kind) { return kind == kGeneratorCone ? kEditor : nullptr; };
    WriteAndRead();
    EditorOfGenerator = nullptr;
    EXPECT_EQ(Child().extension->editCallback, kEditor);
}

} // namespace
