/*
 * Puts sample artwork onto solids or straight into the scene, takes a picture of the view, and
 * then writes and reads the document in one file variant after another, comparing each result with
 * that first picture. A test builds its scene, usually turns it with TurnAndScale, and hands it to
 * ExpectToComeBack, which closes the document at the end, so the next scene needs a new one from
 * Begin. The variants to go through are kept in a member that a test may shorten before the call.
 * Two tests look at the stored art itself, because equal pixels would not show whether strokes are
 * still strokes or whether a picture has lost detail.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Tests/App/Document/Files/ArtOnSolids.h"

// Art on solids and in the scene looks the same when its document has been saved and opened.

namespace {

struct Sample {
    const char* what;
    std::string text;
};

// Each lies within a square of 100 points.
const Sample kSamples[] = {
    {"stroke", ArtworkOf("1 0 0 0 K 12 w 10 10 m 50 90 L 90 10 L S")},
    {"frame", ArtworkOf("0 1 0 0 k 1 1 0 0 K 8 w 10 10 m 10 90 L 90 90 L 90 10 L 10 10 L b")},
    {"guide", ArtworkOf("1 1 0 0 K 9 w 0 0 m 99 99 L (S)* 0 0 1 0 k 40 10 m 90 60 L 90 10 L f")},
    {"text", ArtworkOf("0 1 1 0 k 0 To 0.9 0.3 -0.3 0.9 15 15 0 Tp TP /_DejaVuSans 60 Tf (Ag) Tx TO")},
    {"stroked-text", ArtworkOf("1 0 0 0 k 1 1 0 0 K 3 w 0 To 1 0 0 1 5 25 0 Tp TP /_DejaVuSans 70 Tf 2 Tr (Ag) Tx TO")},
    {"picture", ArtworkOf("%LM5_BeginRaster\n[40 0 0 40 10 90] 0 0 2 2 2 2 8 3 0 0 0 0 XI\n"
                          "%FF000000FF000000FF000000\n%LM5_EndRaster\nF")},
    {"mask", ArtworkOf("q 10 10 m 50 90 L 90 10 L 10 10 L h W n 1 1 0 0 k 0 0 m 0 60 L 99 40 L 99 0 L f Q")},
    {"pattern", PatternedSquare()},
    {"dashes", ArtworkOf("0 1 0 0 k 1 1 0 0 K 1 J 8 w [15 12 ]5 d 10 10 m 10 90 L 90 90 L 90 10 L 10 10 L b "
                         "0 J [6 4 ]0 d 25 50 m 40 90 60 10 75 50 C S")},
};

// These are bound by position, so inserting or moving a sample above them would silently change
// which one they mean.
const Sample& kFrame = kSamples[1];
const Sample& kText = kSamples[3];
const Sample& kPicture = kSamples[5];
const Sample& kPattern = kSamples[7];
const Sample& kDashes = kSamples[8];

class StoredArt : public ArtOnSolids {
public:
    void Begin()
    {
        KeepScriptRunning();
        NewDocument().ApplyPreset(50, StandardViewAngles[6], 0);
    }

    // The scale is applied first and then the turn by 25 degrees, to everything in the document. A
    // scale of {1, 1, 1} leaves a pure turn, which keeps the sizes.
    void TurnAndScale(const Vector3& scale)
    {
        Matrix4 matrix;
        matrix.Scale(scale.x, scale.y, scale.z);
        matrix.RotateZ(25);
        Doc().DoCommand(Doc().NewSelectAllCommand());
        Doc().DoCommand(new ScaleCommand(Doc().GetCommandTarget(), matrix));
    }

    // Through each variant, from the one that keeps the most. Those that keep the object's record can build it anew.
    void ExpectToComeBack(const std::string& name, const std::function<void()>& rebuild = nullptr)
    {
        constexpr int kFewPixels = 250; // stored numbers are rounded: a long edge may be fitted a pixel aside
        // Marks of the selection would count as unlike pixels, so nothing may be selected when a
        // picture is taken.
        Doc().DoCommand(Doc().NewDeselectCommand());
        ChooseViewType(kViewNameVector);
        const std::vector<uint32_t> shown = ViewPixels();
        SavePicture(name);
        const FileSpec file(folder.Program("art.vsc").c_str());
        for (int step = 1; const FourCharCode variant : variants) {
            // Each step writes what the step before has read, so the losses of the variants add
            // up, but all are measured against the picture of the original.
            ASSERT_TRUE(Doc().WriteFile(file, variant) && Doc().ReadFile(file, 0));
            // Happens in one step only, and the solid built anew must look like the original too.
            // The step after it stores the rebuilt solid.
            if (rebuild && variant == kFileTypeZV3E) {
                rebuild();
                Doc().DoCommand(Doc().NewDeselectCommand());
            }
            Wait();
            SavePicture(name + std::to_string(step));
            EXPECT_LT(PixelsUnlike(shown), kFewPixels) << name << ", step " << step;
            ++step;
        }
        Choose(kMenuClose);
    }

    template<class Creation, GeneratorKind kKind>
    void ExpectAllToComeBackOn(const std::string& solid)
    {
        // Each sample gets its own document, as ExpectToComeBack has closed the one before.
        for (const Sample& sample : kSamples) {
            Begin();
            Create<Creation, kKind>();
            MapOntoEverySurface(sample.text);
            TurnAndScale({1, 1, 1});
            ExpectToComeBack(solid + '-' + sample.what);
        }
    }

    std::vector<FourCharCode> variants = {kFileTypeZV3F, kFileTypeZV3E, kFileTypeZV3D};
};

TEST_F(StoredArt, OnFlatFaces)
{
    ExpectAllToComeBackOn<CreateBoxCommand, kGeneratorBox>("box");
}

TEST_F(StoredArt, OnAMesh)
{
    ExpectAllToComeBackOn<CreateSphereCommand, kGeneratorSphere>("sphere");
}

TEST_F(StoredArt, OnAMeshThatGoesStraightIntoTheOldestVariant)
{
    // With one variant only, the mesh is stored as it was made, without having been read from
    // another variant first.
    variants = {kFileTypeZV3D};
    ExpectAllToComeBackOn<CreateCylinderCommand, kGeneratorCylinder>("oldest");
}

TEST_F(StoredArt, AroundABox)
{
    Begin();
    Create<CreateBoxCommand, kGeneratorBox>();
    WrapAroundBox(kSamples[0].text);
    ExpectToComeBack("wrapped");
}

TEST_F(StoredArt, OnASolidThatWasStretchedAfterwards)
{
    const auto expectToComeBack = [this](const char* what, const Vector3& scale) {
        for (const Sample* sample : {&kFrame, &kText, &kPicture, &kPattern, &kDashes}) {
            Begin();
            Create<CreateConeCommand, kGeneratorCone>();
            MapOntoEverySurface(sample->text);
            TurnAndScale(scale);
            ExpectToComeBack(what + std::string(sample->what));
        }
    };
    expectToComeBack("stretched-", {1.5, 0.7, 1});
    variants = {kFileTypeZV3F, kFileTypeZV3E}; // the oldest keeps no matrix, which tells a solid that is mirrored
    expectToComeBack("mirrored-", {1.5, 0.7, -1});
}

TEST_F(StoredArt, StrokesCanStillBeEditedWhereTheSolidKeptItsSize)
{
    const std::string curves = ArtworkOf("1 0 0 0 K 3 w 5 5 m 9 160 120 -40 95 90 C S 20 20 m 20 70 70 70 70 20 C s");
    Create<CreateSphereCommand, kGeneratorSphere>();
    MapOntoEverySurface(curves);
    Revolve(ArtworkOf("0 0 1 0 k 0 150 m 90 130 20 60 70 0 C F"));
    MapOntoEverySurface(curves);
    // A pure turn: the solids keep their size, which is the condition for strokes to stay strokes.
    TurnAndScale({1, 1, 1});
    const FileSpec file(folder.Program("art.vsc").c_str());
    // The last round stores in the first variant what came back from the oldest, so strokes that
    // had been turned into filled outlines on the way would be noticed.
    for (const FourCharCode variant : {kFileTypeZV3F, kFileTypeZV3D, kFileTypeZV3F}) {
        ASSERT_TRUE(Doc().WriteFile(file, variant) && Doc().ReadFile(file, 0));
        for (const int solid : {0, 1})
            for (const Surface3D* surface : static_cast<GObject&>(Object(solid)).surfaces)
                EXPECT_EQ(surface->GetEffectiveArt(0)->TestFlagsAll(kArtStroked), kFlagsEverywhere) << solid;
    }
}

TEST_F(StoredArt, AFinePictureOnUnequalPatchesLosesNothingHoweverOftenItIsSaved)
{
    // The picture has 2000 by 200 pixels of three bytes each, and its matrix makes it 80 by 80
    // points. Its rows are alternately all 0 and all F, so resampling would blend neighboring rows
    // into middle levels, far outside the tolerance below.
    std::string stripes = "%LM5_BeginRaster\n[0.04 0 0 0.4 10 90] 0 0 2000 200 2000 200 8 3 0 0 0 0 XI\n";
    for (int row = 0; row < 200; ++row)
        stripes += '%' + std::string(2000 * 6, row % 2 ? 'F' : '0') + '\n';
    Revolve(ArtworkOf("0 0 1 0 k 40 200 m 40 190 45 180 50 170 c 55 160 90 100 70 0 C F"));
    MapOntoEverySurface(ArtworkOf(stripes + "%LM5_EndRaster\nF"));
    // Looks the picture up anew on each call, because reading a file replaces the objects and a
    // reference kept from before would no longer be valid.
    const auto picture = [this]() -> RasterArt& {
        const Surface3D* const mesh =
            *std::ranges::find_if(static_cast<GObject&>(Object(0)).surfaces, &Surface3D::IsPatchMesh);
        return *static_cast<RasterArt*>((*mesh->GetEffectiveArt(0))[0]);
    };
    const auto firstColumn = [&] {
        std::vector<int> levels;
        // Takes one byte from the first pixel of each row, which is enough to see the stripes.
        // Stepping by rowBytes allows for rows that are padded.
        for (int32_t row = 0; row < picture().raster->Height(); ++row)
            levels.push_back(picture().raster->pixels[row * picture().raster->rowBytes + 1]);
        return levels;
    };
    picture().resolution = 300;
    const std::vector<int> levels = firstColumn();
    const Rect2D place = picture().Bounds();

    const FileSpec file(folder.Program("art.vsc").c_str());
    for (const FourCharCode variant : variants) {
        // Three variants with three saves each make nine in a row. All are compared with the
        // levels and the place from before the first, so even a small loss in each save would add
        // up and show.
        for (int time = 0; time < 3; ++time)
            ASSERT_TRUE(Doc().WriteFile(file, variant) && Doc().ReadFile(file, 0));
        EXPECT_TRUE(std::ranges::equal(firstColumn(), levels, [](int a, int b) { return std::abs(a - b) < 3; }));
        EXPECT_NEAR(picture().Bounds().x1, place.x1, 0.0005);
        EXPECT_NEAR(picture().Bounds().y0, place.y0, 0.0005);
        EXPECT_EQ(picture().resolution, 300);
    }
}

TEST_F(StoredArt, OnGeneratedSolidsWhichCanStillBeBuiltAnew)
{
    Begin();
    Extrude(
        ArtworkOf("0 0 1 0 k *u 0 0 m 0 150 L 100 250 200 100 150 0 C 0 0 L f 40 40 m 90 40 L 40 90 L 40 40 L f *U"),
        ArtworkOf("0 0 m 8 8 L S"));
    MapOntoEverySurface(kFrame.text);
    // The function is run once, after the second variant has been read, and the picture must still
    // be the same then.
    ExpectToComeBack("extruded", [this] { Extrude("", ""); });

    Begin();
    Revolve(ArtworkOf("-30 0 m -30 99 L (N)* 0 0 1 0 k 0 0 m 0 150 L 90 130 20 60 70 0 C 0 0 L f"));
    MapOntoEverySurface(kFrame.text);
    ExpectToComeBack("revolved", [this] { Revolve(""); });
}

TEST_F(StoredArt, InTheScene)
{
    for (const Sample& sample : kSamples) {
        OwnedBlock text = NewSharedBlock(sample.text.size());
        // The temporary lock lasts until the end of this statement, so the bytes are copied while
        // the block is locked. The block itself belongs to this round of the loop and outlives the
        // import.
        std::ranges::copy(sample.text, LockedBlock(text.get()).bytes.begin());
        Begin();
        Doc().DoCommand(NewImportCommand(Doc(), ImportSource::OfArtworkText(text.get())));
        TurnAndScale({2, 2, 2});
        ExpectToComeBack(std::string("placed-") + sample.what);
    }
}

} // namespace
