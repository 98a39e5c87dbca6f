/*
 * Runs the dialogs behind GetOpenFileNameA and GetSaveFileNameA with input queued on a scripted
 * screen before each call, since the call returns after its dialog has closed. One record serves
 * both directions: its file buffer carries the starting folder or proposed name in and the chosen
 * path out, so a test that asks repeatedly has to refill it or accept the last answer as the
 * proposal. A hook reports through globals that the fixture resets. The last test answers from a
 * ShellScript in place of the user.
 */
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Registry.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Platform/Shell/ShellScript.h"
#include "Platform/User/Windows/WindowContexts.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Shell/PressKeys.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <cstring>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Pairs of label and patterns, each ended by a zero, with a semicolon between patterns of one
// type. The list ends at an empty string, for which the literal's own terminator supplies the last
// zero.
constexpr char kTypes[] = "Vertiscape (*.vsc)\0*.vsc\0PostScript (*.eps)\0*.eps;*.ps\0All\0*.*\0";
constexpr int32_t kOwnButton = 1024;

WindowHandle hookWindow = nullptr;
// The hook is a plain function without access to the fixture, so it leaves its findings in
// globals.
bool ownButtonPressed = false;
std::vector<uint32_t> typeChanges;

// What the program's hooks do.
intptr_t Hook(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // WM_INITDIALOG is the message that brings the record; later ones use lParam otherwise, so the
    // pointer is kept here. The branches below rely on that message having come first.
    static FileDialogRecord* record = nullptr;
    if (message == WM_INITDIALOG) {
        hookWindow = window;
        record = FromParam<FileDialogRecord*>(lParam);
    }
    if (message == WM_NOTIFY && FromParam<NotificationRecord*>(lParam)->code == CDN_TYPECHANGE) {
        // An Explorer-style hook gets a child window of the dialog, so the list of types is found
        // through the parent. CB_GETCURSEL counts from 0, but filterIndex from 1: the PostScript
        // type is 1 here and 2 in the record.
        const auto type = SendMessageA(GetDlgItem(GetParent(window), kFileTypeCombo), CB_GETCURSEL, 0, 0);
        typeChanges.push_back(static_cast<uint32_t>(type));
        record->defaultExtension = type == 0 ? "vsc" : "eps";
    }
    if (message == WM_COMMAND && LowWord(wParam) == kOwnButton) {
        ownButtonPressed = true;
        // Without OFN_EXPLORER the hook's window is the dialog itself; with it, the dialog is the
        // parent. WM_CLOSE has to reach the dialog, which then ends as if cancelled.
        SendMessageA(record->flags & OFN_EXPLORER ? GetParent(window) : window, WM_CLOSE, 0, 0);
    }
    // Nonzero claims a message as handled. Zero for the others lets the dialog go on with them.
    return message == WM_ERASEBKGND;
}

class FileDialogsTest : public WindowFixture {
protected:
    FileDialogsTest()
    {
        // Makes the test's folder the home folder, so that "~/House.vsc" and the place for home
        // lead into it.
        setenv("HOME", folder.Real("").c_str(), 1);
        SetRegistryFile(folder.Real("registry").c_str());
        std::strcpy(file, folder.Program("").c_str()); // starts here
        record.filter = kTypes;
        record.filterIndex = 1;
        record.file = file;
        // The sizes are right because file and title are arrays of the fixture; with pointers,
        // sizeof would give the size of the pointer.
        record.fileSize = sizeof file;
        record.fileTitle = title;
        record.fileTitleSize = sizeof title;
        record.flags = OFN_EXPLORER | OFN_PATHMUSTEXIST | OFN_FILEMUSTEXIST | OFN_OVERWRITEPROMPT;
        record.owner = MakeMain();
        hookWindow = nullptr;
        ownButtonPressed = false;
        typeChanges.clear();
    }
    // The registry file lies in the folder, a member that is destroyed after this body, so it is
    // let go of first.
    ~FileDialogsTest() override { SetRegistryFile(nullptr); }

    // The name that was chosen, from the test's folder on; "-" for none.
    std::string Open() { return Answer(GetOpenFileNameA(&record)); }
    std::string Save() { return Answer(GetSaveFileNameA(&record)); }

    // The dialog has already run when this begins, because its call is the argument; file
    // therefore holds the answer. A path outside the test's folder is returned whole, so a wrong
    // folder shows up in the failed comparison.
    std::string Answer(bool chosen)
    {
        RunUntilIdle();
        const std::string start = folder.Program("");
        return !chosen ? "-" : std::string(file).starts_with(start) ? std::string(file).substr(start.size()) : file;
    }

    TemporaryFolder folder;
    char file[261] = "", title[261] = "";
    FileDialogRecord record;
};

} // namespace

TEST_F(FileDialogsTest, NamesCanBeTypedAsUsersThinkOfThem)
{
    mkdir(folder.Real("Sub").c_str(), 0755);
    for (const char* name : {"House.vsc", "Picture.eps", "Sub/Inner.vsc", "plain"})
        folder.Write(name, "x");
    const struct {
        // A string and not a pointer, because one case is put together at run time from
        // folder.Real and has to outlive that expression.
        std::string typed;
        const char* chosen;
    } cases[] = {
        {"House.vsc", "House.vsc"},
        {"House", "House.vsc"},
        {" plain ", "plain"},
        {"Sub/Inner.vsc", "Sub\\Inner.vsc"},
        {"~/House.vsc", "House.vsc"},
        {folder.Real("Sub/Inner.vsc"), "Sub\\Inner.vsc"},
        {"Sub/../Picture.eps", "Picture.eps"},
    };
    for (const auto& c : cases) {
        // The previous pass left its chosen path here, which would otherwise be the next starting
        // point.
        std::strcpy(file, folder.Program("").c_str());
        screen.After(100).Type(c.typed).Key("Enter");
        EXPECT_EQ(Open(), c.chosen) << c.typed;
    }
    // The title is the bare name of the last case, without the "Sub/.." that was typed before it.
    EXPECT_STREQ(title, "Picture.eps");
}

TEST_F(FileDialogsTest, NamesInAnyScriptAreTypedEditedAndShownAsTheyAre)
{
    screen.After(100).Add({.kind = ScreenEvent::kText, .text = "żółw日本x語"});
    // Left steps back over 語, then the Backspaces remove x and 本, which leaves żółw日語. Each key
    // has to work on a whole character, however many bytes it takes.
    PressKeys(screen, {"Left", "Backspace", "Backspace", "Enter"});
    record.defaultExtension = "vsc";
    EXPECT_EQ(RealFileName(Save()), "żółw日語.vsc");

    const DeviceContext dc = GetDC(record.owner);
    PixelSize dotted, plain;
    const std::string name = ProgramFileName("żż");
    // The dots add neither width nor height, so żż must measure as zz does. Bytes drawn as
    // separate characters would give another size.
    GetTextExtentPoint32A(dc, name.c_str(), name.size(), &dotted);
    GetTextExtentPoint32A(dc, "zz", 2, &plain);
    ReleaseDC(record.owner, dc);
    EXPECT_EQ(dotted, plain);

    SetWindowTextA(record.owner, name.c_str());
    EXPECT_EQ(screen.Title(), "żż");
}

TEST_F(FileDialogsTest, FoldersAreEnteredAndTheListIsWalkedByKeys)
{
    mkdir(folder.Real("Sub").c_str(), 0755);
    for (const char* name : {"Sub/b 10.vsc", "Sub/B 9.vsc", "Sub/a.txt", "Sub/.c.vsc"})
        folder.Write(name, "x");
    screen.After(100).Type("Sub");
    // The first Down selects "B 9.vsc", the second "b 10.vsc". If case were ignored but digits
    // compared one by one, "b 10.vsc" would come first and the answer would be the other file.
    PressKeys(screen, {"Enter", "Shift+Tab", "Down", "Down", "Enter"}); // into the folder, then to its list
    EXPECT_EQ(Open(), "Sub\\b 10.vsc"); // 9 comes before 10; the others are of another type or hidden
}

TEST_F(FileDialogsTest, WhatCannotBeOpenedIsSaidAndTheDialogStays)
{
    folder.Write("House.vsc", "x");
    screen.After(100).Type("Mouse");
    // The first Enter is refused because OFN_FILEMUSTEXIST is set and there is no Mouse. Ctrl+A
    // selects the refused name, so that House replaces it and is not appended.
    PressKeys(screen, {"Enter", "Enter", "Ctrl+A"}); // the second one for the message
    screen.After(100).Type("House").Key("Enter");
    EXPECT_EQ(Open(), "House.vsc");
    screen.After(100).Type("House").Key("Esc");
    EXPECT_EQ(Open(), "-");
    // Zero tells a cancelled dialog from one that failed; both return false.
    EXPECT_EQ(CommDlgExtendedError(), 0u);
}

TEST_F(FileDialogsTest, SavedNamesGetTheirExtension)
{
    folder.Write("there.eps", "x");
    const struct {
        const char *typed, *chosen;
    } cases[] = {{"House", "House.vsc"},
                 {"House 1.2", "House 1.2.vsc"}, // not an extension
                 {"House.vsc", "House.vsc"},
                 {"House.eps", "House.eps"}}; // the user means it
    // The filterIndex is not reset between the cases, so the one that switches it to 2 stands
    // last; a case after it would start with the PostScript type.
    record.defaultExtension = "vsc";
    for (const auto& c : cases) {
        std::strcpy(file, folder.Program("Untitled").c_str());
        screen.After(100).Type(c.typed).Key("Enter");
        EXPECT_EQ(Save(), c.chosen) << c.typed;
        EXPECT_EQ(record.filterIndex, std::string(c.chosen).ends_with(".eps") ? 2u : 1u) << "the type follows the name";
    }
}

TEST_F(FileDialogsTest, TheLongEndingOfTiffFilesIsKnownToo)
{
    record.filter = "Vertiscape (*.vsc)\0*.vsc\0TIFF (*.tif)\0*.tif\0";
    record.defaultExtension = "vsc";
    // The pattern names *.tif alone. The longer ending must still count as that type, or the name
    // would get .vsc appended.
    screen.After(100).Type("scan.tiff").Key("Enter");
    EXPECT_EQ(Save(), "scan.tiff");
    EXPECT_EQ(record.filterIndex, 2u);

    folder.Write("scan.tiff", "x");
    std::strcpy(file, folder.Program("").c_str());
    // The save left filterIndex at 2, so the list opens with the TIFF type and the first Down
    // lands on the scan.
    PressKeys(screen, {"Shift+Tab", "Down", "Enter"});
    EXPECT_EQ(Open(), "scan.tiff") << "it is listed";
}

TEST_F(FileDialogsTest, ANameCanBeTypedAtOnceInTheFolderAboveAndInAPlaceThatWasClicked)
{
    const auto clickHome = [&] {
        PixelRect places;
        // The focus is in a control of the open dialog, whose parent is the dialog. This can
        // therefore run only while the dialog is up.
        GetWindowRect(GetDlgItem(GetParent(GetFocus()), kPlaces), &places);
        screen.Click(places.TopLeft() + PixelPoint{20, 10});
    };
    mkdir(folder.Real("Sub").c_str(), 0755);
    folder.Write("House.vsc", "x");
    for (const std::function<void()>& go : {std::function<void()>([&] { screen.Key("Alt+U"); }), {clickHome}}) {
        std::strcpy(file, folder.Program("Sub\\").c_str());
        // Call puts this off until the dialog is open. House.vsc lies above Sub, so the name is
        // found only if the folder has changed, and it is typed without a Tab, so the focus must
        // be back in the name field.
        screen.After(100).Call([&] {
            go();
            screen.After(100).Type("House").Key("Enter");
        });
        EXPECT_EQ(Open(), "House.vsc");
    }
}

TEST_F(FileDialogsTest, EnterSavesIntoTheFolderJustMade)
{
    std::strcpy(file, folder.Program("House.vsc").c_str());
    screen.After(100).Key("Alt+F");
    screen.After(100).Type("Street");
    // The first Enter ends the naming of the folder, the second saves in it under the name
    // proposed before.
    PressKeys(screen, {"Enter", "Enter"});
    EXPECT_EQ(Save(), "Street\\House.vsc");
}

TEST_F(FileDialogsTest, AFolderTypedOverTheProposedNameBringsItBack)
{
    mkdir(folder.Real("Street").c_str(), 0755);
    const struct {
        const char *proposed, *typed;
    } cases[] = {{"House", "Street"}, {"House.vsc", "Street/"}};
    for (const auto& c : cases) {
        std::strcpy(file, folder.Program(c.proposed).c_str());
        screen.After(100).Type(c.typed);
        // The first Enter goes into Street and puts the proposed name back in the field, the
        // second saves. No default extension is set, so House stays without one.
        PressKeys(screen, {"Enter", "Enter"});
        EXPECT_EQ(Save(), std::string("Street\\") + c.proposed);
    }
}

TEST_F(FileDialogsTest, ReplacingAFileIsAskedFor)
{
    folder.Write("House.vsc", "x");
    record.defaultExtension = "vsc";
    std::strcpy(file, folder.Program("House.vsc").c_str());
    // Three rounds: Enter asks and Esc declines; Enter asks and Enter takes the default, which
    // declines too; Enter asks and Alt+R replaces.
    PressKeys(screen, {"Enter", "Esc", "Enter", "Enter", "Enter", "Alt+R"}); // no, no again, then yes
    EXPECT_EQ(Save(), "House.vsc");

    chmod(folder.Real("House.vsc").c_str(), 0444);
    if (access(folder.Real("House.vsc").c_str(), W_OK) == 0)
        return; // root may write everything
    // The read-only file is refused, the second Enter answers what comes up, and Esc leaves the
    // dialog that is still open.
    PressKeys(screen, {"Enter", "Enter", "Esc"});
    EXPECT_EQ(Save(), "-");
}

TEST_F(FileDialogsTest, ANewTypeReachesTheHookAndTheName)
{
    record.flags |= OFN_ENABLEHOOK;
    record.hook = Hook;
    record.defaultExtension = "vsc";
    std::strcpy(file, folder.Program("House.vsc").c_str());
    // Tab goes to the types and Down picks the second one. The hook then sets the extension to
    // eps, and the name follows before Enter saves.
    PressKeys(screen, {"Tab", "Down", "Enter"});
    EXPECT_EQ(Save(), "House.eps");
    EXPECT_EQ(typeChanges, std::vector<uint32_t>{1});
    EXPECT_EQ(record.filterIndex, 2u);
}

TEST_F(FileDialogsTest, ControlsOfTheProgramReachItsHook)
{
    const ModuleHandle resources = LoadLibraryA("TestProgram.dll");
    ASSERT_TRUE(resources);
    record.flags |= OFN_ENABLEHOOK | OFN_ENABLETEMPLATE;
    record.hook = Hook;
    record.instance = resources;
    record.templateName = 962;
    for (const uint32_t explorer : {OFN_EXPLORER, 0u}) {
        // Clears the style bit before setting it again, so that the second pass runs the old style
        // with the other flags unchanged.
        record.flags = (record.flags & ~OFN_EXPLORER) | explorer;
        ownButtonPressed = false;
        hookWindow = nullptr;
        PressKeys(screen, {"Shift+Tab", "Space"}); // the last one in the dialog
        EXPECT_EQ(Open(), "-");
        EXPECT_TRUE(ownButtonPressed) << explorer;
    }
    FreeLibrary(resources);
}

TEST_F(FileDialogsTest, ScriptedAnswersFillTheRecord)
{
    ShellScript script;
    // Path, type and error, used up in this order by the calls below: a failure, a cancelled
    // dialog and a chosen file.
    script.fileAnswers = {{"", 1, FNERR_INVALIDFILENAME}, {"", 1}, {"C:\\x\\a.eps", 2}};
    SetShellScript(&script);
    EXPECT_FALSE(GetSaveFileNameA(&record));
    EXPECT_EQ(CommDlgExtendedError(), FNERR_INVALIDFILENAME);
    EXPECT_FALSE(GetOpenFileNameA(&record));
    EXPECT_EQ(CommDlgExtendedError(), 0u);
    EXPECT_TRUE(GetOpenFileNameA(&record));
    SetShellScript(nullptr);
    EXPECT_STREQ(file, "C:\\x\\a.eps");
    EXPECT_STREQ(title, "a.eps");
    EXPECT_EQ(record.filterIndex, 2u);
    EXPECT_EQ(script.dialogs, (std::vector<std::string>{"save", "open", "open"}));

    // A tab cannot be part of a name. The script is gone and no key is queued, so the call has to
    // fail before a dialog waits for input.
    std::strcpy(file, "a\tb");
    EXPECT_FALSE(GetSaveFileNameA(&record));
    EXPECT_EQ(CommDlgExtendedError(), FNERR_INVALIDFILENAME);
}
