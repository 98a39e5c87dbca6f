/*
 * Puts damaged documents and damaged artwork through ordinary use once the readers have made
 * something of them. The samples come from the program's own commands and from ready artwork,
 * ReadMutations hands over damaged texts made from them, and each text goes to WorkWith. How a
 * text is opened is passed in as a function, so documents and imported artwork share the same
 * showing, selecting, moving and saving. What was read may be anything, but it has to survive
 * being written and read again with the same number of objects.
 */
#include "App/Document/Placing/ImportCommand.h"
#include "App/Framework/Services/Alerts.h"
#include "Tests/App/Document/Files/ArtOnSolids.h"
#include "Tests/App/IO/ForeignArtwork.h"
#include "Tests/App/IO/MutatedText.h"

// Whatever the readers make of a damaged file, the rest of the program has to live with it.

namespace {

class DamagedFiles : public ArtOnSolids {
public:
    void WorkWith(const std::string& text, const std::function<void(const FileSpec&)>& open)
    {
        constexpr int kMostDialogs = 20;
        KeepScriptRunning();
        // How many alerts a damaged text raises is not known beforehand, so twenty answers are
        // queued and the rest are dropped at the end, before the next text is tried.
        for (int i = 0; i < kMostDialogs; ++i)
            InNextDialog([this](WindowHandle dialog) { ClickItem(dialog, kAlertYes); });
        folder.Write("damaged", text);
        open(FileSpec(folder.Program("damaged").c_str()));
        for (const int viewType : {kViewNameDraft, kViewNameVector, kViewNameWireframe})
            ChooseViewType(viewType);
        Doc().DoCommand(Doc().NewSelectAllCommand());
        Click(ToPixelPoint(Doc().ViewToScreen(Doc().CenterPoint())));
        Press("Up");
        // Counted only after the views, the click and the move, so it is the document in its used
        // state that must come back.
        const int count = ObjectCount();
        const FileSpec copy(folder.Program("copy.vsc").c_str());
        ASSERT_TRUE(Doc().WriteFile(copy, kFileTypeZV3F) && Doc().ReadFile(copy, 0));
        EXPECT_EQ(ObjectCount(), count);
        ForgetAnswers();
    }
};

TEST_F(DamagedFiles, DocumentsCanBeShownAndSavedAgain)
{
    const std::string label =
        ArtworkOf("1 0 0 0 K 5 w [3 2]0 d q 9 9 m 50 90 L 90 9 L h W n 0 0 m 9 60 99 60 99 0 C b Q "
                  "%LM5_BeginRaster\n[9 0 0 9 9 90] 0 0 2 1 2 1 8 1 0 0 0 0 XI\n%20C0\n%LM5_EndRaster\nF");
    const std::string profile = ArtworkOf("0 0 1 0 k 0 0 m 0 150 L 90 130 20 60 70 0 C 0 0 L f");
    const std::function<void()> makers[] = {
        [&] { Create<CreateBoxCommand, kGeneratorBox>(), WrapAroundBox(label); },
        [&] { Create<CreateConeCommand, kGeneratorCone>(), MapOntoEverySurface(label); },
        [&] { Extrude(profile, ""), AddBox({}), Choose(kMenuSelectAll), Choose(kMenuGroup); },
        [&] { Revolve(profile); },
        [&] { Place(SeaSquare()); },
    };
    KeepScriptRunning();
    std::vector<std::string> samples;
    for (const auto& make : makers) {
        // A new document for each maker keeps its samples free of the solids made before. Five
        // makers in two formats give ten samples, sample0 to sample9.
        NewDocument().ApplyPreset(50, StandardViewAngles[6], 0);
        make();
        for (const uint32_t format : {1, 3}) {
            SaveAs("sample" + std::to_string(samples.size()) + ".vsc", format);
            samples.push_back(folder.Read(Doc().GetTitle()));
        }
    }
    ReadMutations(samples, 20, [this](const std::string& text) {
        WorkWith(text, [this](const FileSpec& file) { Doc().ReadFile(file, 0); });
    });
}

TEST_F(DamagedFiles, SoCanArtworkThatWasPlaced)
{
    SaveAs("empty.vsc");
    const FileSpec empty = Doc().fileSpec;
    ReadMutations({kForeignArtwork, kForeignArtwork, PatternedSquare()}, 20, [&](const std::string& text) {
        WorkWith(text, [&](const FileSpec& file) {
            // Reading the empty document first removes what the text before has left in the scene.
            Doc().ReadFile(empty, 0);
            Doc().DoCommand(NewImportCommand(Doc(), ImportSource::OfFile(file, 0)));
        });
    });
}

TEST_F(DamagedFiles, TheHandlesOfArtMayLieBeyondAllPixels)
{
    WorkWith(ArtworkOf("0 1 0 0 k -1e12 0 m 1e12 0 L 0 9 L f"),
             [this](const FileSpec& file) { Doc().DoCommand(NewImportCommand(Doc(), ImportSource::OfFile(file, 0))); });
    EXPECT_EQ(ObjectCount(), 1);
}

} // namespace
