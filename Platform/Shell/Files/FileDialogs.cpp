/*
 * Answers the program's calls for a file name to open or save. Both go through AskForFile, which
 * takes a prepared answer from the shell script if there is one and otherwise shows the dialog.
 * Either way FillRecord writes the result into the caller's record, which stays unchanged on
 * cancel or error.
 */
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/DialogError.h"
#include "Platform/Shell/Files/FileDialog.h"
#include "Platform/Shell/MessageDialog.h"
#include "Platform/Shell/ShellScript.h"

#include <algorithm>
#include <cstring>

// No file has such a name.
static bool IsInvalidProposal(const char* file)
{
    const std::string name = NamePart(file ? file : "");
    // The cast keeps characters above 127 from turning negative and counting as control
    // characters.
    return name == "." || name == ".." ||
           std::any_of(name.begin(), name.end(), [](char character) { return static_cast<uint8_t>(character) < ' '; });
}

static void FillRecord(FileDialogRecord& record, const std::string& path, uint32_t filterIndex)
{
    // Cuts the text to room - 1 characters and always closes it with a zero. A missing buffer or
    // one of size 0 is skipped.
    const auto copy = [](char* to, uint32_t room, const std::string& text) {
        if (to && room)
            to[text.copy(to, room - 1)] = 0;
    };
    copy(record.file, record.fileSize, path);
    copy(record.fileTitle, record.fileTitleSize, NamePart(path));
    record.filterIndex = filterIndex;
}

static bool TakeScriptedAnswer(ShellScript& script, FileDialogRecord& record)
{
    // Copied, because pop_front destroys the element.
    const ShellScript::FileAnswer answer = script.fileAnswers.front();
    script.fileAnswers.pop_front();
    SetDialogError(answer.error);
    if (answer.error || answer.path.empty())
        return false;
    FillRecord(record, answer.path, answer.filterIndex);
    return true;
}

static bool AskForFile(FileDialogRecord& record, bool saves)
{
    // Cleared first, so that a plain cancel leaves error 0.
    SetDialogError(0);
    if (ShellScript* const script = CurrentShellScript()) {
        script->dialogs.push_back(saves ? "save" : "open");
        // A script without answers left still records the dialog, which then opens for real.
        if (!script->fileAnswers.empty())
            return TakeScriptedAnswer(*script, record);
    }
    if (IsInvalidProposal(record.file)) {
        SetDialogError(FNERR_INVALIDFILENAME);
        return false;
    }
    FileDialog dialog(record, saves);
    if (!dialog.Ask())
        return false;
    FillRecord(record, dialog.path, dialog.filterIndex);
    return true;
}

static bool (*isFileOfDocument)(const char* path) = nullptr;

bool IsFileOfDocument(const char* path)
{
    return isFileOfDocument && isFileOfDocument(path);
}

void SetIsFileOfDocument(bool (*answer)(const char* path))
{
    isFileOfDocument = answer;
}

bool AskToReplace(WindowHandle owner, const std::string& reason)
{
    // The answer is the index of the button, and 0 is "Replace".
    return ShowMessage(owner, "Save", reason + " Do you want to replace it?", IDI_EXCLAMATION,
                       {"&Replace", "Cancel"}) == 0;
}

bool GetOpenFileNameA(FileDialogRecord* record)
{
    return AskForFile(*record, false);
}

bool GetSaveFileNameA(FileDialogRecord* record)
{
    return AskForFile(*record, true);
}
