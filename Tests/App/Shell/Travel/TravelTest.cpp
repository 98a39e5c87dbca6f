/*
 * Builds solids, labels and placed artwork, sends them through a file or the clipboard, and
 * compares what comes back with what was there. Most tests take a snapshot or a measure, call
 * SaveAndRead, which puts the file's content in place of the document's, and measure again. Some
 * also change the solid and build it anew, which shows whether the file kept what the building
 * needs and not just the finished shape.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Native/NativeFormat.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/GObject.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Tests/App/Commands/Snapshot.h"
#include "Tests/App/Document/Files/ArtOnSolids.h"

// What is saved, copied, pasted or dragged arrives as it left.

namespace {

const std::string kStrokes = ArtworkOf("1 0 0 0 K 9 w 20 20 m (Roof) Vsc_ArtName 50 80 L 80 20 L S\n"
                                       "0 1 1 0 k 0 0 1 0 K 3 w 30 10 m 30 15 L 60 15 L 60 10 L 30 10 L b");

// Its neck leaves the lip without a handle.
const std::string kVase = ArtworkOf("0 0 1 0 k 0 150 m 40 150 L 40 150 70 60 70 0 C 0 0 L F");

class Travel : public ArtOnSolids {
public:
    Snapshot Tree() { return {Doc(), *Doc().scene->attributeTable, Snapshot::kAsDrawn}; }

    // Besides scaling, this turns everything about Z, so factors of 1 still change the objects.
    // All is selected first because the command works on the present selection.
    void Scale(const Vector3& factors)
    {
        Matrix4 matrix;
        matrix.Scale(factors.x, factors.y, factors.z);
        matrix.RotateZ(20);
        Doc().DoCommand(Doc().NewSelectAllCommand());
        Doc().DoCommand(new ScaleCommand(Doc().GetCommandTarget(), matrix));
    }

    void SaveAndRead()
    {
        // The same document is written and read, so whatever is looked at afterwards comes from
        // the file. A failed ASSERT_TRUE leaves only this method, and the calling test goes on.
        const FileSpec file(folder.Program("all.vsc").c_str());
        ASSERT_TRUE(Doc().WriteFile(file, kFileTypeZV3F) && Doc().ReadFile(file, 0));
    }

    void PlaceText(const std::string& artwork)
    {
        // The block is owned here and must outlive the command, which is given only a pointer to
        // it.
        const OwnedBlock text(BlockOf(artwork));
        Doc().DoCommand(NewImportCommand(Doc(), ImportSource::OfArtworkText(text.get())));
    }
};

// With strokes of its own on each kind of thing, as large as it was drawn or scaled since, once or twice.
TEST_F(Travel, ADocumentWithEverythingInItIsTheSameHoweverOftenItIsSaved)
{
    // The flag marks artwork whose strokes are turned into outlines, because the program then
    // raises an alert that needs an answer.
    const struct {
        const char* what;
        std::function<void()> make;
        bool hasStrokes = false;
    } things[] = {
        {"a revolved line", [&] { Revolve(ArtworkOf("1 0 0 0 K 4 w 20 0 m 60 90 L S")); }, true},
        {"an extruded line",
         [&] { Extrude(ArtworkOf("0 1 0 0 k 1 1 0 0 K 6 w 10 10 m 50 90 L 90 10 L 10 10 L b"), ""); }, true},
        {"a ball", [&] { Create<CreateSphereCommand, kGeneratorSphere>(); }},
        {"a box", [&] { Create<CreateBoxCommand, kGeneratorBox>(); }},
        {"a turned solid", [&] { Revolve(ArtworkOf("0 0 1 0 k 0 150 m 90 130 20 60 70 0 C F")); }},
        {"a vase with a lip", [&] { Revolve(kVase); }},
        {"placed artwork", [&] { PlaceText(kStrokes); }},
        {"a picture",
         [&] {
             // A picture of 2 by 2 pixels with 3 bytes each, which makes 12 bytes or 24 hex
             // digits.
             PlaceText(
                 ArtworkOf("%LM5_BeginRaster\n%Vsc_Resolution: 300\n[40 0 0 40 10 90] 0 0 2 2 2 2 8 3 0 0 0 0 XI\n"
                           "%FF000000FF000000FF000000\n%LM5_EndRaster\nF"));
         }},
    };
    // An empty list means that Scale isn't called at all. The factors of "locked" leave the size
    // alone, but the turn in Scale still applies before the object is locked. With eight things
    // this makes 32 documents.
    const std::pair<const char*, std::vector<Vector3>> scales[] = {
        {"as it was", {}},
        {"larger", {{1.2f, 1.2f, 1.2f}}},
        {"stretched", {{1.5f, 0.7f, 1}}},
        {"locked", {{1, 1, 1}}},
    };
    for (const auto& [how, factors] : scales)
        for (const auto& thing : things) {
            SCOPED_TRACE(std::string(thing.what) + ", " + how);
            KeepScriptRunning();
            NewDocument();
            // The answer has to be waiting before make() runs, as the alert appears in the middle
            // of it.
            if (thing.hasStrokes)
                AnswerAlert(kAlertYes); // that they have become outlines
            thing.make();
            // Placed artwork may be an object of another type, without surfaces to map onto.
            if (Object(0).GetType() == kTypeGObject)
                MapOntoEverySurface(kStrokes);
            for (const Vector3& each : factors)
                Scale(each);
            // One side is made a std::string because comparing two char pointers would compare
            // addresses.
            if (how == std::string("locked"))
                Choose(kMenuLockSelection);
            const Snapshot made = Tree();
            SaveAndRead();
            const Snapshot once = Tree();
            EXPECT_EQ(once.ContentDifference(made), "");
            // The second round starts from what was read, so it finds values that drift a little
            // with each saving, or that are read but not written again.
            SaveAndRead();
            EXPECT_EQ(Tree().ContentDifference(once), "");
            Choose(kMenuClose);
        }
}

TEST_F(Travel, TheSolidOfAStrokeStandsOutOfThatOfItsFillWhenItIsBuiltAnew)
{
    // The stroke's solid is tested inside the group and on its own. After ungrouping it is the
    // last object, which is why place() looks at the end of the list.
    for (const bool isByItself : {false, true}) {
        NewDocument();
        AnswerAlert(kAlertYes); // that the stroke has become an outline
        Extrude(ArtworkOf("0 1 0 0 k 1 1 0 0 K 6 w 10 10 m 50 90 L 90 10 L 10 10 L b"), "");
        if (isByItself)
            Choose(kMenuUngroup);
        // A lambda, because reading and building replace the object; its bounds have to be fetched
        // afresh each time.
        const auto place = [this] { return Object(ObjectCount() - 1).Bounds(); };
        const BBox3D made = place();
        SaveAndRead();
        // The group still has its stroke and asks again when it is built. The solid by itself is
        // already made from the outline, so no alert is expected.
        if (!isByItself)
            AnswerAlert(kAlertYes);
        Extrude("", "");
        EXPECT_TRUE(place().EqualWithin(made, 0.01f)) << isByItself;
    }
}

TEST_F(Travel, LabelsKeepTheirStrokesWhenTheirSolidIsStretchedAndThenBuiltAnew)
{
    const std::string profile = ArtworkOf("0 0 1 0 k 0 150 m 90 130 20 60 70 0 C F");
    // Four runs: each kind of solid gets its labels once before and once after the stretching.
    // Either way the comparison begins only after the solid has been built anew.
    for (const bool isRevolved : {true, false})
        for (const bool isStretchedFirst : {false, true}) {
            SCOPED_TRACE(testing::Message() << isRevolved << isStretchedFirst);
            NewDocument();
            isRevolved ? Revolve(profile) : Extrude(profile, "");
            if (isStretchedFirst)
                Scale({1.7f, 0.9f, 0.7f});
            MapOntoEverySurface(kStrokes);
            if (!isStretchedFirst)
                Scale({1.7f, 0.9f, 0.7f});
            // The new angle is set directly and shows only when Revolve runs below. The cast holds
            // for a revolved solid alone, hence the condition.
            if (isRevolved)
                static_cast<ArtExtension&>(*Object(0).extension).angle = 300;
            isRevolved ? Revolve("") : Extrude("", "");
            const Snapshot made = Tree();
            SaveAndRead();
            EXPECT_EQ(Tree().ContentDifference(made), "");
            Choose(kMenuClose);
        }
}

TEST_F(Travel, LabelsOfDocumentsThatTakeEachCurveForEvenStayInTheirPlace)
{
    Revolve(kVase);
    MapOntoEverySurface(ArtworkOf("0 g 0 20 m 0 30 L 100 30 L 100 20 L f"));
    SaveAndRead();
    const auto placeOnNeck = [this] {
        // The neck comes from the curve that falls from 150 to 0, so it is the patch mesh higher
        // than 100; the lip is flat at 150. The result is dereferenced unchecked, so the vase must
        // keep such a surface.
        const Surface3D& neck = **std::ranges::find_if(static_cast<GObject&>(Object(0)).surfaces, [](auto* surface) {
            return surface->IsPatchMesh() && surface->GetBounds().max.y - surface->GetBounds().min.y > 100;
        });
        Rect2D place;
        neck.GetEffectiveArt(0)->GetBounds(place, false, nullptr);
        return place;
    };
    const Rect2D drawn = placeOnNeck();

    std::string document = folder.Read("all.vsc");
    // Without this note the file is read as one whose curves are taken for even. If the note
    // weren't in the file, find would give npos and replace would throw, so the test can't pass by
    // accident.
    document.replace(document.find(kPacesNote), kPacesNote.length(), "# something else");
    folder.Write("all.vsc", document);
    ASSERT_TRUE(Doc().ReadFile(FileSpec(folder.Program("all.vsc").c_str()), 0));
    const Rect2D former = placeOnNeck();
    // The bar was drawn from 20 to 30, and read the former way it lies at 0.2 to 0.3 of the neck.
    // The check against drawn proves that the note makes a difference at all.
    EXPECT_NEAR(former.y0, 0.2, 1e-3);
    EXPECT_NEAR(former.y1, 0.3, 1e-3);
    EXPECT_GT(std::fabs(drawn.y0 - former.y0), 0.02);
    // Saving writes the document in today's form, and the label must not jump to the other place
    // because of it.
    SaveAndRead();
    EXPECT_LT((placeOnNeck().MinCorner() - former.MinCorner()).Length(), 1e-3);
}

TEST_F(Travel, ArtworkThatIsPastedHasItsNamesAndItsPicturesTheirPixels)
{
    PlaceText(
        ArtworkOf("u (House) Vsc_ArtName\n0 g 0 0 m (Roof) Vsc_ArtName\n50 50 L 99 0 L f\n"
                  "%LM5_BeginRaster\n(Photo) Vsc_ArtName\n%Vsc_Resolution: 300\n"
                  "[40 0 0 40 10 90] 0 0 2 2 2 2 8 3 0 0 0 0 XI\n%FF000000FF000000FF000000\n%LM5_EndRaster\nF\nU"));
    Choose(kMenuEditArtwork);
    Choose(kMenuSelectAll);
    // Cutting removes the originals, so the names and the resolution checked below can only have
    // come through the clipboard.
    Choose(kMenuCut);
    Choose(kMenuPaste);
    const ArtComplex& house = *AsInnerContainer(AsViewWindow(app->currentWindow)->GetArtwork()->children[0]);
    EXPECT_STREQ(house.GetName(), "House");
    EXPECT_STREQ(house.children[0]->GetName(), "Roof");
    EXPECT_STREQ(house.children[1]->GetName(), "Photo");
    EXPECT_EQ(static_cast<RasterArt&>(*house.children[1]).resolution, 300);
}

} // namespace
