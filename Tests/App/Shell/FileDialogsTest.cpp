/*
 * Asks for files through the program's open and save dialogs and checks the name, folder and
 * format that come back. The dialogs are either answered in advance or worked by a script of
 * typing and clicks. Both must be set up before the call, which returns once the dialog has ended.
 * The file and the format are fields shared by the calls of a test and carry values both ways: for
 * saving, what they hold beforehand is the proposal.
 */
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/PlainProgram.h"

#include <filesystem>
#include <fstream>

namespace {

class FileDialogsTest : public PlainProgram {
protected:
    FileDialogsTest() { Start(); }

    FileSpec file;
    // None of the formats expected below, so an expected 0 has to be written by the call.
    FourCharCode format = 1;
};

TEST_F(FileDialogsTest, OpeningAnswersTheFormatOfTheChosenEntry)
{
    // The same entry means different things in different lists: the second one for importing is
    // EPS, but in the plain list it is ZV3F. A format of 0 stands for an entry that names no
    // single format.
    const struct {
        OpenFileKind kind;
        bool plain;
        uint32_t entry;
        FourCharCode format;
    } cases[] = {
        {kOpenDocument, false, 2, 0},
        {kOpenToImport, false, 2, kFileTypeEps},
        {kOpenToImport, true, 2, kFileTypeZV3F},
        {kOpenToImport, true, 3, 0}, // all together
        {kOpenWithCustomButton, false, 1, kFileTypeText},
    };
    for (const auto& c : cases) {
        AnswerFileDialog("a b.x", c.entry);
        ASSERT_TRUE(app->AskOpenFile(file, format, c.kind, nullptr, c.plain));
        EXPECT_EQ(format, c.format) << c.kind << ' ' << c.entry;
        EXPECT_TRUE(file.Equals(FileSpec(folder.Program("a b.x").c_str())));
    }
}

TEST_F(FileDialogsTest, ImportingColorsShowsDocumentsAndColorFilesAtOnce)
{
    std::ofstream(folder.Real("a.vsc")) << "x";
    InNextDialog([this](WindowHandle) {
        Type(folder.Real("a.vsc"));
        Press("Enter");
    });
    ASSERT_TRUE(app->AskOpenFile(file, format, kOpenDocument, nullptr, true));
    EXPECT_EQ(format, 0) << "of any kind";
}

TEST_F(FileDialogsTest, TheCustomButtonEndsTheDialog)
{
    InNextDialog([this](WindowHandle dialog) {
        SavePicture("OpenBevel");
        // GetDlgItem looks among direct children only, and the button sits one level deeper, in a
        // child window of the dialog. The search ends at the first part that has it.
        for (WindowHandle part = GetTopWindow(dialog); part; part = GetWindow(part, GW_HWNDNEXT))
            if (GetDlgItem(part, 1024))
                return ClickItem(part, 1024);
    });
    bool customButton = false;
    // The answer is false, as no file was chosen; the flag is what tells the button from a plain
    // cancel.
    EXPECT_FALSE(app->AskOpenFile(file, format, kOpenWithCustomButton, &customButton, false));
    EXPECT_TRUE(customButton);
}

TEST_F(FileDialogsTest, AnotherTypeBringsItsExtension)
{
    InNextDialog([this](WindowHandle dialog) {
        Type(folder.Real("picture"));
        // The focus has to leave the name field first, so that Down changes the type and not
        // something in the name.
        SetFocus(GetDlgItem(dialog, kFileTypeCombo));
        Press("Down");
        Press("Enter");
    });
    ASSERT_TRUE(app->AskSaveFile(file, format, LoadUIString(kStringsFileDialogs, kPromptExport)));
    EXPECT_STREQ(file.GetName(), "picture.eps");
    EXPECT_EQ(format, kFileTypeEps);
}

TEST_F(FileDialogsTest, SavingProposesTheFormatThatTheWindowHas)
{
    const struct {
        int prompt;
        FourCharCode type;
        const char* name;
    } cases[] = {{kPromptExport, kFileTypeEps, "a.eps"}, {kPromptSaveAs, kFileTypeZV3E, "a.vsc"}};
    for (const auto& c : cases) {
        InNextDialog([this](WindowHandle) {
            Type(folder.Real("a"));
            Press("Enter");
        });
        // The script never touches the list of types, so the format that comes back is the one
        // proposed here.
        format = c.type;
        // Clears the name that the case before has left.
        file = {};
        ASSERT_TRUE(app->AskSaveFile(file, format, LoadUIString(kStringsFileDialogs, c.prompt)));
        EXPECT_EQ(format, c.type);
        EXPECT_STREQ(file.GetName(), c.name);
    }
}

TEST_F(FileDialogsTest, SavingStartsBesideTheDocumentOrWhereWorkWasSavedLast)
{
    // The file is a copy that hides the field of the same name, so a call starts from just the
    // place it is given. The typed text may be captured by reference because the dialog ends
    // within the call.
    const auto save = [this](FileSpec file, int prompt, const std::string& typed) {
        InNextDialog([&](WindowHandle) {
            Type(typed);
            Press("Enter");
        });
        EXPECT_TRUE(app->AskSaveFile(file, format, LoadUIString(kStringsFileDialogs, prompt)));
        return std::string(file.GetFullPath());
    };
    std::filesystem::create_directory(folder.Real("work"));
    const FileSpec house(folder.Program("work\\House.vsc").c_str());
    EXPECT_EQ(save(house, kPromptSaveAs, "Hut"), folder.Program("work\\Hut.vsc"));
    EXPECT_EQ(save(house, kPromptSaveAs, "Barn.vsc"), folder.Program("work\\Barn.vsc")) << "one extension is enough";
    EXPECT_EQ(save({}, kPromptExportColors, folder.Real("Colors")), folder.Program("Colors.lm"));
    // With no file to start from, this goes to the folder of the last saved work. The colors saved
    // in between went to the folder above and must not have changed that.
    EXPECT_EQ(save({}, kPromptSaveAs, "Shed"), folder.Program("work\\Shed.vsc"));
}

TEST_F(FileDialogsTest, SavingAsksOnceMoreWhenTheProposedNameIsNone)
{
    // The first dialog fails as Windows does when the name handed to it is invalid. The program
    // has to ask again, and gets the next answer, with the third entry as its type.
    shell.fileAnswers.push_back({.path = "", .error = FNERR_INVALIDFILENAME});
    AnswerFileDialog("old.vsc", 3);
    ASSERT_TRUE(app->AskSaveFile(file, format, LoadUIString(kStringsFileDialogs, kPromptSaveAs)));
    EXPECT_EQ(format, kFileTypeZV3D);
}

TEST_F(FileDialogsTest, AFolderIsThePathWithoutItsLastPart)
{
    AnswerFileDialog("Frame");
    ASSERT_TRUE(app->AskSaveFileName(file, "Where?", "Frame"));
    // The name that comes back is the folder's path with its closing separator, so adding the last
    // part gives the whole path again.
    EXPECT_EQ(file.GetName() + std::string("Frame"), folder.Program("Frame"));
}

} // namespace
