/*
 * Saves, opens, reverts and closes documents through menus, dialogs and direct calls, and compares
 * both the document in memory and the bytes on disk. SetUp gives each test a box and a sphere, so
 * two objects are the usual starting count. Answers to dialogs are queued before the command that
 * raises them, in the order in which the dialogs come. Failures last as long as a scoped object
 * such as FullDisk, FailingCall or AllocationFault, and a save after that scope shows that the
 * document has recovered. Through most of it runs one rule: a save that fails leaves the old
 * bytes, the changes and the undo history.
 */
#include "App/Art/Paint/CCDict.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/AllocationFault.h"
#include "App/System/ScopedValue.h"
#include "Platform/Kernel/Files/KeptCopy.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Framework/FrameworkFixture.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/Platform/Kernel/FailingCall.h"

#include <filesystem>
#include <fstream>
#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

constexpr int kDontSave = 3;

// While it exists, what files and folders permit counts for root too.
class OrdinaryUser {
public:
    OrdinaryUser()
    {
        syscall(SYS_capget, &header, before);
        __user_cap_data_struct fewer[2] = {before[0], before[1]};
        // Only the effective bit is cleared. The permitted one stays, and that is what allows the
        // destructor to raise the effective bit again. The capability's number is below 32, so it
        // lies in the first of the two structs.
        fewer[0].effective &= ~(1u << CAP_DAC_OVERRIDE);
        syscall(SYS_capset, &header, fewer);
    }
    ~OrdinaryUser() { syscall(SYS_capset, &header, before); }

private:
    // Version 3 of the interface spreads the capabilities over two structs of 32 bits each, hence
    // the arrays of two. The 0 stands for the calling thread.
    __user_cap_header_struct header = {_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct before[2] = {};
};

class DocumentFiles : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        AddBox({-100, 0, 0});
        AddSphere({100, 20, 0});
    }

    // Adds a third object with a curved profile, a fill and a stroke. It is put into the scene
    // directly and not by a command, so there is no step of its own to undo.
    void AddRoundedLid()
    {
        GObject* const lid = RevolveParams().RevolveArt(*NewOutline({"40 -60 m 40 -20 L 40 -9 31 0 20 0 c 0 0 L"}));
        PaintAttributeTable& paints = *Doc().scene->attributeTable;
        lid->SetAttrIndex(nullptr, paints.AddFillStroke(ColorValue::Gray(1), ColorValue::Gray(0), 1), false);
        Doc().scene->AddNewChild(lid);
    }

    // Expects the next save to fail. The caller must already have the failure in force and an
    // undoable change made, and passes the bytes that the file held before. The file is compared
    // inside the dialog, because a restoration that came only after the alert was closed would go
    // unnoticed later.
    void SaveInVain(const std::string& name, const std::string& old)
    {
        InNextDialog([&](WindowHandle alert) {
            EXPECT_NE(StaticTextsOf(alert).find(LoadUIString(kStringsFailures, kFailureCannotWrite)),
                      std::string::npos);
            EXPECT_TRUE(folder.Read(name) == old) << "it is back while the user reads";
            ClickItem(alert, kAlertYes);
        });
        Choose(kMenuSave);
        EXPECT_TRUE(Doc().IsDirty());
        EXPECT_TRUE(CanChoose(kMenuUndo));
    }

    // Makes a change that can be undone, then deselects, so that marks of the selection do not get
    // into pictures that are compared.
    void MoveAll()
    {
        Doc().DoCommand(Doc().NewSelectAllCommand());
        Press("Up");
        Choose(kMenuDeselectAll);
    }
};

TEST_F(DocumentFiles, EveryVariantComesBackAsItWasShown)
{
    AddRoundedLid();
    Doc().ApplyPreset(35, StandardViewAngles[6], 0);
    MoveAll();
    const std::vector<uint32_t> wires = ViewPixels();
    ChooseViewType(kViewNameVector);
    const std::vector<uint32_t> shown = ViewPixels();
    // SaveAs takes the variants as the numbers 1 to 3, in the order of this list. Each round saves
    // the document that the round before has opened, so the last one has been through all three
    // variants and is still compared with the first pictures.
    for (uint32_t format = 0; const FourCharCode variant : {kFileTypeZV3F, kFileTypeZV3E, kFileTypeZV3D}) {
        const std::string name = "variant" + std::to_string(++format) + ".vsc";
        SCOPED_TRACE(name);
        SaveAs(name, format);
        EXPECT_EQ(Doc().GetTitle(), name);
        Choose(kMenuClose);
        ASSERT_FALSE(app->CurrentDocument());

        Open(name);
        ASSERT_EQ(ObjectCount(), 3);
        Doc().Zoom();
        ChooseViewType(kViewNameWireframe);
        EXPECT_EQ(PixelsUnlike(wires), 0);
        ChooseViewType(kViewNameVector);
        EXPECT_EQ(Doc().GetKind(), variant);
        EXPECT_FALSE(Doc().IsDirty());
        EXPECT_TRUE(Object(0).GetName());
        EXPECT_EQ(Doc().lens, 35);
        EXPECT_EQ(PixelsUnlike(shown), 0);

        // The beginning of the file tells the variant. A plain save, which names no format, has to
        // leave it as it was.
        const std::string head = folder.Read(name).substr(0, 40);
        Doc().SetChanged();
        Choose(kMenuSave);
        EXPECT_EQ(folder.Read(name).substr(0, 40), head) << "it is saved in its variant";
    }
    EXPECT_EQ(Files(), "variant1.vsc variant2.vsc variant3.vsc");
}

TEST_F(DocumentFiles, CustomColorsThatNothingUsesComeBackToo)
{
    ColorValue brand = ColorValue::Process(0.25f, 0, 1, 0);
    brand.kind = kColorCustom;
    brand.SetName("Brand");
    for (uint32_t format = 1; format <= 3; ++format) {
        const std::string name = std::to_string(format) + ".vsc";
        Doc().GetColorDictionary()->Add(brand.Clone(), true);
        SaveAs(name, format);
        // The paint table still has its single entry, so the color can reach the file only by way
        // of the dictionary.
        EXPECT_EQ(Doc().scene->attributeTable->Count(), 1) << "they are not used by that";
        Choose(kMenuClose);
        Open(name);
        const CCDict& colors = *Doc().GetColorDictionary();
        ASSERT_GE(colors.Find(brand), 0) << name;
        EXPECT_TRUE(colors.entries[colors.Find(brand)]->SameComponents(brand)) << name;
        // The component is 0, 0.25 and 0.5 in the three rounds, so a color that is still as an
        // earlier round stored it does not pass for the one just saved.
        brand.m += 0.25f;
    }
}

TEST_F(DocumentFiles, ClosingAsksAndSaves)
{
    // Cancel must leave the document open. Yes then leads on to the file dialog, as the document
    // has no file yet, and the third answer must close without touching the bytes on disk.
    AnswerAlert(kAlertCancel);
    Choose(kMenuClose);
    ASSERT_TRUE(app->CurrentDocument());
    AnswerAlert(kAlertYes);
    AnswerFileDialog("a.vsc");
    Choose(kMenuClose);
    EXPECT_FALSE(app->CurrentDocument());

    const std::string saved = folder.Read("a.vsc");
    Open("a.vsc");
    MoveAll();
    AnswerAlert(kDontSave);
    Choose(kMenuClose);
    EXPECT_EQ(folder.Read("a.vsc"), saved);
}

TEST_F(DocumentFiles, AreNotSavedOverOneThatIsOpen)
{
    SaveAs("first.vsc");
    Choose(kMenuNew);
    // The first name is refused because the other document has that file open. After the alert the
    // file dialog comes again, which is why a second name is queued behind the answer to the
    // alert.
    AnswerFileDialog("first.vsc");
    AnswerAlert(kAlertYes);
    AnswerFileDialog("second.vsc");
    Choose(kMenuSaveAs);
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureAlreadyOpen));
    EXPECT_EQ(Doc().GetTitle(), "second.vsc");
}

TEST_F(DocumentFiles, NothingTakesTheFileOfOneThatIsOpenWhateverItIsCalled)
{
    SaveAs("a.vsc");
    // The link points to its own folder, so the same file can be reached by a second path.
    // Comparing paths as text would miss that.
    std::filesystem::create_directory_symlink(".", folder.Real("linked"));
    const std::string saved = folder.Read("a.vsc");
    AnswerFileDialog("linked\\a.vsc");
    AnswerAlert(kAlertYes);
    shell.fileAnswers.push_back({}); // it asks again
    Choose(kMenuExport);
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureAlreadyOpen));
    EXPECT_TRUE(folder.Read("a.vsc") == saved);

    AnswerAlert(kAlertYes);
    EXPECT_FALSE(app->OpenDocument(FileSpec(folder.Program("linked\\a.vsc").c_str()), 0));
    // This name differs in case only and is a separate file here, so ignoring case when comparing
    // names would refuse it wrongly.
    folder.Write("A.vsc", saved);
    EXPECT_TRUE(app->OpenDocument(FileSpec(folder.Program("A.vsc").c_str()), 0)) << "it is another file";
}

TEST_F(DocumentFiles, WhatSomebodyElseHasSavedIsNotReplacedWithoutAQuestion)
{
    SaveAs("a.vsc");
    MoveAll();
    folder.Write("a.vsc", "somebody's work");
    // Refusing must keep both works: the other one on disk and the changes in memory. Only the
    // explicit answer below replaces the file.
    InNextDialog([&](WindowHandle question) {
        EXPECT_NE(StaticTextsOf(question).find("Somebody else has saved"), std::string::npos);
        Press("Esc");
    });
    Choose(kMenuSave);
    EXPECT_EQ(folder.Read("a.vsc"), "somebody's work");
    EXPECT_TRUE(Doc().IsDirty());
    InNextDialog([&](WindowHandle) { Press("Alt+R"); });
    Choose(kMenuSave);
    EXPECT_NE(folder.Read("a.vsc"), "somebody's work");
    // No answer is queued for this save. What the replacing save wrote has to count as the known
    // state of the file, or the question would come again.
    Doc().SetChanged();
    Choose(kMenuSave);
    EXPECT_FALSE(Doc().IsDirty()) << "it is ours again";
}

TEST_F(DocumentFiles, OneWhoseFileWasDeletedCountsAsChanged)
{
    SaveAs("a.vsc");
    const std::string saved = folder.Read("a.vsc");
    // The first round brings the file back by saving, the second by closing, which asks first. The
    // check at the top of the second round also shows that the new file has ended the changed
    // state. As nothing in the document was altered, the bytes must be the same as before.
    for (const bool closes : {false, true}) {
        EXPECT_FALSE(CanChoose(kMenuSave));
        std::filesystem::remove(folder.Real("a.vsc"));
        EXPECT_TRUE(CanChoose(kMenuSave));
        if (closes)
            AnswerAlert(kAlertYes);
        Choose(closes ? kMenuClose : kMenuSave);
        EXPECT_TRUE(folder.Read("a.vsc") == saved);
    }
}

TEST_F(DocumentFiles, AnOlderFormatAsksBeforeItLosesSomething)
{
    constexpr uint32_t kOldest = 3;
    constexpr int kKeepOlder = 3;
    SaveAs("a.vsc", kOldest);
    const std::string head = folder.Read("a.vsc").substr(0, 10);
    // The order matters: the first two answers leave the file in the oldest format, so the next
    // round can ask again, while Yes moves it to another format and therefore comes last.
    for (const int answer : {kAlertCancel, kKeepOlder, kAlertYes}) {
        SCOPED_TRACE(answer);
        Choose(kMenuClose);
        Open("a.vsc");
        Doc().SetChanged();
        Choose(kMenuSave); // it loses nothing
        EXPECT_FALSE(Doc().IsDirty());

        Object(0).SetName("Lid");
        Doc().SetChanged();
        AnswerAlert(answer);
        Choose(kMenuSave);
        EXPECT_EQ(Doc().IsDirty(), answer == kAlertCancel);
        // The first ten bytes tell the format: they stay after Cancel and after keeping the older
        // one, and change after Yes.
        EXPECT_EQ(folder.Read("a.vsc").starts_with(head), answer != kAlertYes);
        // The refused change is given up here, so that closing at the start of the next round does
        // not ask about it.
        if (answer == kAlertCancel)
            Doc().ClearChanged();
    }
    Doc().SetChanged();
    Choose(kMenuSave); // it does not ask again
    Choose(kMenuClose);
    Open("a.vsc");
    EXPECT_STREQ(Object(0).GetName(), "Lid");
}

TEST_F(DocumentFiles, AnOlderFormatAsksAboutAllThatItLoses)
{
    constexpr uint32_t kFormat17 = 2, kFormat9 = 3;
    // Changes a copy of the paint and gives the object the index of that copy. Altering the entry
    // in the table itself would repaint whatever else uses it.
    const auto paint = [this](const std::function<void(PaintAttribute&)>& change) {
        PaintAttributeTable& table = *Doc().scene->attributeTable;
        PaintAttribute attribute = table[Object(0).GetAttrIndex()];
        change(attribute);
        Object(0).SetAttrIndex(&table, table.AddUnique(attribute.Clone()), false);
    };
    const auto drawStroke = [&paint](float width) {
        paint([width](PaintAttribute& attribute) {
            attribute.strokeColor = ColorValue::Gray(0);
            attribute.lineWidth = width;
        });
    };
    // Whether something is lost depends on the pair of change and format: a stroke of width 5 is
    // lost in format 3 but kept in format 2, and one of width 1 is kept even in format 3.
    const struct {
        const char* what;
        uint32_t format;
        std::function<void()> change;
        bool isLost;
    } cases[] = {
        {"a plain stroke", kFormat9, [&] { drawStroke(1); }, false},
        {"a thick stroke", kFormat9, [&] { drawStroke(5); }, true},
        {"a thick stroke", kFormat17, [&] { drawStroke(5); }, false},
        {"a shade color", kFormat9, [&] { paint([](auto& it) { it.shadeColor = ColorValue::Gray(0.5f); }); }, true},
        {"the place of the page", kFormat9,
         [&] {
             Doc().SetPageRects({{0, 0, 612, 792}, {30, 30, 582, 762}});
         },
         true},
        {"a rolled camera", kFormat17, [&] { Doc().GetCamera().SetRoll(20); }, true},
        {"the name of a surface", kFormat17, [&] { static_cast<GObject&>(Object(0)).surfaces[0]->SetName("Lid"); },
         true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what + (' ' + std::to_string(c.format)));
        // Saving and opening in the format of the case drops what it cannot hold from the case
        // before, so a question can only be due to the change that follows.
        SaveAs("a.vsc", c.format);
        Choose(kMenuClose);
        Open("a.vsc");
        c.change();
        Doc().SetChanged();
        // An answer is queued only where a question is expected. Cancel leaves the document dirty,
        // while a save without loss cleans it, so the dirty flag tells which of the two happened.
        if (c.isLost)
            AnswerAlert(kAlertCancel);
        Choose(kMenuSave);
        EXPECT_EQ(Doc().IsDirty(), c.isLost);
        Doc().ClearChanged();
    }
}

TEST_F(DocumentFiles, RevertingBringsBackWhatWasSaved)
{
    ChooseViewType(kViewNameVector);
    SaveAs("a.vsc");
    EXPECT_FALSE(CanChoose(kMenuRevert));
    const std::vector<uint32_t> saved = ViewPixels();
    MoveAll();
    AddBox({0, 150, 0});
    Choose(kMenuSelectAll);
    // Cancel must keep the third object, which is why the count is still 3. Yes then reads the
    // file with its two objects and empties the undo history, as the old commands refer to a scene
    // that is gone.
    AnswerAlert(kAlertCancel);
    Choose(kMenuRevert);
    EXPECT_EQ(ObjectCount(), 3);

    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_EQ(ObjectCount(), 2);
    EXPECT_LT(PixelsUnlike(saved), 10) << "the file rounds its numbers";
    EXPECT_FALSE(Doc().IsDirty() || CanChoose(kMenuUndo));
}

TEST_F(DocumentFiles, AFileWithoutLightsGetsOne)
{
    Doc().scene->lights->DeleteAll();
    SaveAs("dark.vsc");
    Choose(kMenuClose);
    Open("dark.vsc");
    // The light differs with the way the file is read: its x is near 0.149 after opening and near
    // 0.577 after reverting. In both cases the scene must not stay without one.
    EXPECT_NEAR((*Doc().scene->lights)[0]->direction.x, 0.149, 0.001);
    AnswerAlert(kAlertYes);
    Doc().Revert();
    ASSERT_EQ(Doc().scene->lights->Count(), 1);
    EXPECT_NEAR((*Doc().scene->lights)[0]->direction.x, 0.577, 0.001);
}

TEST_F(DocumentFiles, AFileThatIsRefusedCostsNothing)
{
    SaveAs("a.vsc");
    // The file knows nothing of this third object, so its presence shows that a refused read has
    // not touched the scene.
    AddBox({0, 150, 0});
    const std::string whole = folder.Read("a.vsc");
    // One text is no document at all, the other is a real document that has lost everything before
    // the word "version".
    for (const std::string& content : {std::string("Dear John"), whole.substr(whole.find("version"))}) {
        folder.Write("a.vsc", content);
        AnswerAlert(kAlertYes);
        EXPECT_FALSE(Doc().ReadFile(Doc().fileSpec, 0));
        EXPECT_TRUE(WasTold(kStringsErrors, kErrorUnknownFormat));
    }
    std::filesystem::remove(folder.Real("a.vsc"));
    // Two answers are needed: one for the question whether to revert, one for the alert that the
    // file is gone.
    AnswerAlert(kAlertYes);
    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_NE(Alerts().back().find(LoadUIString(kStringsFailures, kFailureFileGone)), std::string::npos);

    // Undo takes away the third object, so the command that added it has outlived all three failed
    // reads.
    Choose(kMenuUndo);
    EXPECT_EQ(ObjectCount(), 2);
    EXPECT_TRUE(Doc().IsDirty());
    Doc().fileSpec.RememberState(); // or closing would ask
}

TEST_F(DocumentFiles, NeitherDoesOneThatThereIsNoMemoryFor)
{
    struct : UserInterface {
        void NoMemoryAlert() override { ++told; }
        int told = 0;
    } user;
    SaveAs("a.vsc");
    AddBox({0, 150, 0});
    // Puts the counting interface in place of the real one until the test ends, so that running
    // out of memory is counted and no alert has to be answered.
    const ScopedValue<UserInterface*> playing(userInterface, &user);
    // Each round lets more allocations succeed before one fails. The steps grow with the number, 0
    // to 8 one by one and then 10, 12, 14, 16, 19, which covers the early ones closely and still
    // reaches the end soon. A failed read must tell the user exactly once and keep the three
    // objects.
    for (int successes = 0, failed = 0;; successes += 1 + successes / 8) {
        const AllocationFault fault(successes, 1);
        if (Doc().ReadFile(Doc().fileSpec, 0))
            break;
        ASSERT_EQ(user.told, ++failed);
        ASSERT_EQ(ObjectCount(), 3);
    }
    EXPECT_GT(user.told, 10);
    EXPECT_EQ(ObjectCount(), 2);
}

TEST_F(DocumentFiles, WithoutMemoryADocumentIsSavedWholeOrNotAtAll)
{
    ColorValue brand = ColorValue::Process(0.25f, 0, 1, 0);
    brand.kind = kColorCustom;
    brand.SetName("Brand");
    Doc().scene->attributeTable->AddForColor(brand);
    // The table had one entry, so the color just added has index 1. With the box using it, saving
    // has to write a custom color as well.
    Object(0).SetAttrIndex(nullptr, 1, false);
    SaveAs("a.vsc");
    const std::string saved = folder.Read("a.vsc");
    // The failing saves may raise alerts, and how many depends on where the memory runs out.
    takesAnyDialog = true;
    for (int successes = 0;; successes += 1 + successes / 8) {
        // Written before the fault is in force, so that it cannot hit the test's own marker.
        // Afterwards the file must hold either this or the complete document, never a part.
        folder.Write("a.vsc", "before");
        const AllocationFault fault(successes);
        const bool isSaved = Doc().WriteFile(Doc().fileSpec, kFileTypeZV3F);
        ASSERT_EQ(folder.Read("a.vsc"), isSaved ? saved : "before") << successes;
        // A save that the fault did not reach had all the memory it wanted, so trying larger
        // numbers would show nothing new.
        if (!fault.Struck())
            break;
    }
}

TEST_F(DocumentFiles, AFileThatIsCutOffOpensWithAWarning)
{
    SaveAs("a.vsc");
    const std::string whole = folder.Read("a.vsc");
    folder.Write("cut.vsc", whole.substr(0, whole.size() - 500));
    char line[200] = "";
    InNextDialog([&](WindowHandle dialog) {
        // The list can be read only while the dialog exists, so its first entry is copied here and
        // compared after the dialog is gone.
        SendMessageA(GetDlgItem(dialog, 3), LB_GETTEXT, 0, AsParam(line));
        SavePicture("reading-warnings");
        ClickItem(dialog, 1);
    });
    Open("cut.vsc");
    EXPECT_EQ(line, LoadUIString(kStringsText, kReadingTextIncomplete));
    // The box was centered at -100 with edges of 100, which gives -150 to -50. It was read whole
    // although the end of the file is missing.
    EXPECT_EQ(Describe(Object(0).Bounds()), "-150 -50 -50 to -50 50 50");
}

TEST_F(DocumentFiles, WhatWasKeptOfAFileIsToldWhenItIsOpened)
{
    SaveAs("a.vsc");
    const std::string whole = folder.Read("a.vsc");
    Choose(kMenuClose);
    // The temporary is gone at the end of this statement, yet the copy it made has to stay, for
    // the file is overwritten next and only the copy still has the document.
    KeptCopy(folder.Real("a.vsc")); // and its program ends
    folder.Write("a.vsc", "");
    char place[200] = "";
    InNextDialog([&](WindowHandle dialog) {
        // The second entry of the list is the path of the copy, which is opened below to compare
        // its content.
        SendMessageA(GetDlgItem(dialog, 3), LB_GETTEXT, 1, AsParam(place));
        ClickItem(dialog, 1);
    });
    Open("a.vsc");
    std::ifstream kept(place);
    EXPECT_TRUE(std::string(std::istreambuf_iterator<char>(kept), {}) == whole) << place;
}

TEST_F(DocumentFiles, AFullDiskLeavesTheOldFileAndTheChanges)
{
    folder.Write("other.vsc", "somebody's work");
    SaveAs("a.vsc");
    const std::string old = folder.Read("a.vsc");
    AddBox({0, 150, 0});
    // Saved once under another name just to learn how many bytes the document with three objects
    // takes.
    SaveAs("size.vsc");
    const std::size_t size = folder.Read("size.vsc").size();
    std::filesystem::remove(folder.Real("size.vsc"));
    SaveAs("a.vsc");
    // Puts the two-object version back under the document's name. Its state must be remembered, or
    // the saves below would take it for somebody else's work and ask, and the document must count
    // as changed again after the save above.
    folder.Write("a.vsc", old);
    Doc().fileSpec.RememberState();
    Doc().SetChanged();

    // The room runs from nothing to one byte too few, so the write breaks off at its start, in the
    // middle and at its very end. Each time three targets are tried: the document's own file, one
    // that exists already and one that does not, of which no trace may remain.
    for (const std::size_t room : {std::size_t{0}, std::size_t{1}, size / 2, size - 1}) {
        const FullDisk disk(room);
        for (const char* const name : {"", "other.vsc", "new.vsc"}) {
            AnswerAlert(kAlertYes);
            *name ? SaveAs(name, 1) : Choose(kMenuSave);
            EXPECT_TRUE(WasTold(kStringsFailures, kFailureCannotWrite)) << room << name;
        }
    }
    EXPECT_EQ(Files(), "a.vsc other.vsc");
    EXPECT_TRUE(folder.Read("a.vsc") == old);
    EXPECT_EQ(folder.Read("other.vsc"), "somebody's work");
    EXPECT_STREQ(Doc().fileSpec.GetName(), "a.vsc");
    EXPECT_TRUE(Doc().IsDirty());
}

TEST_F(DocumentFiles, APrivateFileStaysPrivateAndALinkStaysALink)
{
    namespace fs = std::filesystem;
    constexpr fs::perms kPrivate = fs::perms::owner_read | fs::perms::owner_write;
    folder.Write("real.vsc", "old");
    fs::permissions(folder.Real("real.vsc"), kPrivate);
    // Saving has to go through the link to the file behind it. Putting a new file in the place of
    // the link would leave the old content in real.vsc and lose the permissions set above.
    fs::create_symlink("real.vsc", folder.Real("link.vsc"));
    SaveAs("link.vsc");
    const std::string first = folder.Read("real.vsc");
    EXPECT_NE(first, "old");

    MoveAll();
    {
        const FullDisk disk(1);
        AnswerAlert(kAlertYes);
        Choose(kMenuSave);
    }
    EXPECT_TRUE(folder.Read("link.vsc") == first);
    // With room on the disk again the same save succeeds, and neither a temporary file nor a
    // changed permission is left behind.
    Choose(kMenuSave);
    EXPECT_FALSE(folder.Read("real.vsc") == first);
    EXPECT_EQ(Files(), "link.vsc real.vsc");
    EXPECT_TRUE(fs::is_symlink(folder.Real("link.vsc")));
    EXPECT_EQ(fs::status(folder.Real("real.vsc")).permissions(), kPrivate);
}

TEST_F(DocumentFiles, WhatMayNotBeWrittenStays)
{
    SaveAs("a.vsc");
    const std::string old = folder.Read("a.vsc");
    // The folder still permits new files, and replacing a file by renaming asks only the folder.
    // The save therefore has to heed the permission of the file itself.
    std::filesystem::permissions(folder.Real("a.vsc"), std::filesystem::perms::owner_read);
    MoveAll();
    AnswerAlert(kAlertYes);
    Choose(kMenuSave);
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureCannotWrite));
    EXPECT_TRUE(folder.Read("a.vsc") == old);
    EXPECT_EQ(Files(), "a.vsc");
    EXPECT_TRUE(CanChoose(kMenuUndo));
}

TEST_F(DocumentFiles, TheOldFileIsBackBeforeAFailureIsTold)
{
    SaveAs("a.vsc");
    const std::string old = folder.Read("a.vsc");
    MoveAll();
    // Room for half the old size makes the save break off after part of the document has been
    // written.
    const FullDisk disk(old.size() / 2);
    SaveInVain("a.vsc", old);
    EXPECT_EQ(Files(), "a.vsc");
}

TEST_F(DocumentFiles, OneThatIsBackAfterAFailureIsNobodyElses)
{
    SaveAs("a.vsc");
    const std::string old = folder.Read("a.vsc");
    std::filesystem::create_hard_link(folder.Real("a.vsc"), folder.Real("b.vsc")); // so it is written in place
    MoveAll();
    {
        // The failing call belongs to this file only and ends with the scope. Putting the old
        // bytes back touches the file, and the save after the scope must not mistake that for a
        // change by somebody else.
        const FailingCall failing(folder.Real("a.vsc"), 1, FailingCall::kFails);
        SaveInVain("a.vsc", old);
    }
    Choose(kMenuSave); // it does not ask
    EXPECT_FALSE(Doc().IsDirty());
    // Both names show the new content, so the file was written in place and the link between them
    // is whole.
    EXPECT_TRUE(folder.Read("b.vsc") == folder.Read("a.vsc") && folder.Read("a.vsc") != old);
}

TEST_F(DocumentFiles, AfterAFailureWhatIsUndoneHasItsPaintStill)
{
    PaintAttributeTable& table = *Doc().scene->attributeTable;
    const auto grays = [&] {
        return std::pair(table[Object(0).GetAttrIndex()].fillColor.c, table[Object(1).GetAttrIndex()].fillColor.c);
    };
    Object(0).SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(0.25f)), false);
    Object(1).SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(0.75f)), false);
    const auto painted = grays();
    SaveAs("a.vsc");
    Doc().DoCommand(Doc().NewSelectAllCommand());
    // With both objects cleared, nothing in the scene uses the two paints while saving is tried.
    // Their entries have to outlast the failed save, since undo brings back objects that refer to
    // them by index.
    Doc().DoCommand(Doc().NewClearCommand());
    {
        const FullDisk disk(100);
        SaveInVain("a.vsc", folder.Read("a.vsc"));
    }
    Choose(kMenuUndo);
    EXPECT_EQ(grays(), painted);
}

TEST_F(DocumentFiles, WhereNoNewFileMayBeMadeTheOldOneIsWritten)
{
    namespace fs = std::filesystem;
    SaveAs("a.vsc");
    const std::string old = folder.Read("a.vsc");
    const fs::path place = folder.Real("a.vsc"), other = folder.Real("other"), copies = folder.Real("data/vertiscape");
    fs::create_hard_link(place, other); // shows whether it is the same file
    setenv("XDG_CACHE_HOME", folder.Real("data").c_str(), 1);
    // Without write permission the folder takes no new file, so the save cannot write beside the
    // old one and swap them. Root would not be held by this, which is why OrdinaryUser follows.
    fs::permissions(folder.Real(""), fs::perms::owner_read | fs::perms::owner_exec);
    {
        const OrdinaryUser user;
        AddBox({0, 150, 0});
        {
            // Three objects need more room than two, so the new content does not fit, while the
            // old content still does and can be put back.
            const FullDisk disk(old.size());
            SaveInVain("a.vsc", old);
        }
        Choose(kMenuSave);
        EXPECT_FALSE(Doc().IsDirty());
    }
    fs::permissions(folder.Real(""), fs::perms::owner_all);
    unsetenv("XDG_CACHE_HOME");
    EXPECT_GT(folder.Read("a.vsc").size(), old.size());
    EXPECT_TRUE(fs::equivalent(place, other));
    // Neither the failed save nor the successful one may leave a copy behind once the file is
    // whole.
    EXPECT_TRUE(fs::is_empty(copies));
}

} // namespace
