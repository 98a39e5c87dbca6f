/*
 * Runs the system's dialogs for opening and saving files, and turns the answer into a FileSpec and
 * a format code. The methods of MainApplication build a FileDialog from a list of formats, adjust
 * it, run it and read the result back. Its filter entries stand in the order of the formats but
 * count from 1, which ties filterIndex to a format throughout. Ready fills in the system's record
 * just before the dialog runs, and Hook gets back to the object through the window.
 */
#include "App/Shell/MainApplication.h"

#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/PlaceWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/Window.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <span>

namespace {

using Formats = std::span<const FileFormat>;
using enum FileFormatRegistry::List;

constexpr uint16_t kCustomButton = 1024;

// One run of the system's dialog for opening or saving.
class FileDialog {
public:
    FileDialog(Formats formats, std::string title);
    // The record points into the buffers of this object and carries its address, so a copy would
    // still refer to the first one.
    FileDialog(const FileDialog&) = delete;
    FileDialog& operator=(const FileDialog&) = delete;

    void OfferAllTogether(bool atFirst); // one more entry, for the files of every format
    void UseTemplate(int id);
    void Propose(const std::string& fileName);
    void ProposeFormat(FourCharCode type); // the first one when there is none of that type
    void StartIn(std::string where) { folder = std::move(where); }
    void LeaveNoTrace() { record.flags |= OFN_NOCHANGEDIR; } // the next dialog does not start where this one ends

    bool AskToOpen() { return GetOpenFileNameA(Ready(OFN_FILEMUSTEXIST)); }
    bool AskToSave();
    bool AskForPlace() { return GetSaveFileNameA(Ready(OFN_NOTESTFILECREATE)); }

    void TakeFile(FileSpec& file) const;
    std::string Path() const { return path; }
    FourCharCode Format() const; // 0 for all together
    bool EndedWithCustomButton() const { return customButtonWasHit; }

private:
    FileDialogRecord* Ready(uint32_t flags);
    void AddEntry(const std::string& entryName, const std::string& patterns);
    void UseExtensionOf(std::size_t format);
    static intptr_t Hook(WindowHandle hooked, uint32_t message, WPARAM wParam, LPARAM lParam);

    // A view and not a copy: the list behind it has to outlive the dialog.
    Formats formats;
    std::string title;
    std::string filter;
    std::string folder; // empty for the one that was used last
    char path[kLongestPath] = "";
    char name[kLongestPath] = "";
    FileDialogRecord record;
    bool customButtonWasHit = false;
};

std::string WithoutLast(std::string text)
{
    if (!text.empty())
        text.pop_back();
    return text;
}

FileDialog::FileDialog(Formats formats, std::string title) : formats(formats), title(std::move(title))
{
    for (const FileFormat& format : formats)
        AddEntry(WithoutLast(format.GetName()), WithoutLast(format.GetExtension()));
    record.filterIndex = 1;
    record.flags = OFN_HIDEREADONLY | OFN_ENABLEHOOK | OFN_PATHMUSTEXIST;
    // With a hook installed, the system shows its old style of dialog unless this flag is set.
    if (application->newShell)
        record.flags |= OFN_EXPLORER;
}

void FileDialog::AddEntry(const std::string& entryName, const std::string& patterns)
{
    // The filter is a row of pairs, each string ended by a null. The additional null that ends the
    // whole row is the one that c_str() supplies.
    filter += entryName + '\0' + patterns + '\0';
}

void FileDialog::OfferAllTogether(bool atFirst)
{
    std::string patterns;
    for (const FileFormat& format : formats)
        patterns += WithoutLast(format.GetExtension()) + ';';
    // This entry goes behind those of the formats, so their numbers stay as they are: with three
    // formats it is number 4. WithoutLast takes off the final semicolon.
    AddEntry(LoadResourceString(kAllFormatsString), WithoutLast(patterns));
    if (atFirst)
        record.filterIndex = static_cast<uint32_t>(formats.size() + 1);
}

void FileDialog::UseTemplate(int id)
{
    record.flags |= OFN_ENABLETEMPLATE;
    record.instance = application->resourceModule;
    record.templateName = id;
}

void FileDialog::Propose(const std::string& fileName)
{
    // copy() writes no null but answers how many characters it took. One place is kept free for
    // the null, so a longer name is cut.
    path[fileName.copy(path, sizeof path - 1)] = '\0';
}

void FileDialog::ProposeFormat(FourCharCode type)
{
    if (const auto found = std::ranges::find(formats, type, &FileFormat::GetType); found != formats.end())
        record.filterIndex = static_cast<uint32_t>(found - formats.begin() + 1);
}

void FileDialog::UseExtensionOf(std::size_t format)
{
    // The entry for all formats together lies just past the end, and leaves the extension as it
    // was.
    if (format < formats.size())
        record.defaultExtension = formats[format].PlainExtension().c_str();
}

FileDialogRecord* FileDialog::Ready(uint32_t flags)
{
    record.owner = AlertOwner();
    if (!application->FindWindow(record.owner)) // a palette may have the keyboard
        application->ActivateWindow(nullptr);
    record.flags |= flags;
    // With a null title the system uses its own.
    record.title = title.empty() ? nullptr : title.c_str();
    record.filter = filter.c_str();
    record.initialFolder = folder.c_str();
    // This buffer works both ways: it holds the proposal at first and the chosen path afterwards.
    record.file = path;
    record.fileSize = sizeof path;
    record.fileTitle = name;
    record.fileTitleSize = sizeof name;
    record.hook = Hook;
    record.hookData = AsParam(this);
    return &record;
}

bool FileDialog::AskToSave()
{
    // Besides giving the first extension, this makes defaultExtension non-null, which is how Hook
    // knows that it has to follow a change of type.
    UseExtensionOf(record.filterIndex - 1);
    if (GetSaveFileNameA(Ready(OFN_OVERWRITEPROMPT | OFN_FILEMUSTEXIST)))
        return true;
    // The system refuses to show the dialog at all when the proposed name is invalid, so it is
    // tried again without one. After a cancel the error is 0, and the dialog does not come up
    // twice.
    if (CommDlgExtendedError() != FNERR_INVALIDFILENAME)
        return false;
    Propose("");
    return GetSaveFileNameA(&record);
}

void FileDialog::TakeFile(FileSpec& file) const
{
    file.SetName(name);
    file.SetFullPath(path);
}

FourCharCode FileDialog::Format() const
{
    // An index of 0 wraps round to a huge number, and so gives 0 like the entry for all formats.
    const std::size_t chosen = record.filterIndex - 1;
    return chosen < formats.size() ? formats[chosen].GetType() : 0;
}

intptr_t FileDialog::Hook(WindowHandle hooked, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // In the newer style the hook gets a child window inside the dialog, in the old style the
    // dialog itself.
    const WindowHandle whole = StyleOf(hooked) & WS_CHILD ? GetParent(hooked) : hooked;
    if (message == WM_INITDIALOG) {
        // At this message lParam points to the record that Ready filled in. The address of the
        // FileDialog is kept in the window, as later messages do not bring the record.
        SetWindowLongA(hooked, DWL_USER, FromParam<const FileDialogRecord*>(lParam)->hookData);
        PlaceWindow(whole, 0, 0);
        return true;
    }
    if (message == WM_ERASEBKGND) {
        const PixelRect all = ClientRectOf(hooked);
        return FillRect(FromParam<DeviceContext>(wParam), &all, application->FaceBrush());
    }

    auto* const dialog = FromParam<FileDialog*>(GetWindowLongA(hooked, DWL_USER));
    // Messages that come before WM_INITDIALOG find no address yet.
    if (!dialog)
        return false;
    if (message == WM_COMMAND && LowWord(wParam) == kCustomButton) {
        // Closing makes the dialog end as if cancelled; only this flag tells the two apart.
        dialog->customButtonWasHit = true;
        SendMessageA(whole, WM_CLOSE, 0, 0);
        return true;
    }
    // Only with WM_NOTIFY is lParam a pointer to a notification, so the message has to be tested
    // first. The combo box counts from 0, as the formats do, and its selection needs no
    // correction.
    if (message == WM_NOTIFY && FromParam<const NotificationRecord*>(lParam)->code == CDN_TYPECHANGE &&
        dialog->record.defaultExtension)
        dialog->UseExtensionOf(SendMessageA(GetDlgItem(whole, kFileTypeCombo), CB_GETCURSEL, 0, 0));
    return false;
}

Formats FormatsOf(FileFormatRegistry::List list, std::size_t atMost = SIZE_MAX)
{
    const Formats all = application->fileFormatRegistry->Formats(list);
    // first() must not be asked for more than there is, hence the minimum.
    return all.first(std::min(all.size(), atMost));
}

std::string Prompt(int index)
{
    return LoadUIString(kStringsFileDialogs, index);
}

// The braces build the dialog right in the caller's variable, as it cannot be copied. The plain
// case comes first and overrides the kind.
FileDialog DialogToOpen(OpenFileKind kind, bool plain)
{
    if (plain)
        return {FormatsOf(kDocumentChoice), Prompt(kPromptImportColors)};
    if (kind == kOpenDocument)
        return {FormatsOf(kOpenable), ""};
    if (kind == kOpenToImport)
        return {FormatsOf(kImportable), Prompt(kPromptImport)};
    return {FormatsOf(kImportable, 1), Prompt(kPromptImportBevel)};
}

Formats FormatsToSave(const std::string& title)
{
    constexpr std::size_t kArtworkFormats = 2; // the first ones; object windows export no pictures
    const Window* const window = application->currentWindow;
    // The title decides which formats are offered, so callers have to pass exactly the string that
    // is loaded here.
    if (title == Prompt(kPromptExport))
        return FormatsOf(kExportable,
                         window && window->GetResourceId() == kObjectWindowId ? kArtworkFormats : SIZE_MAX);
    return title == Prompt(kPromptExportColors) ? FormatsOf(kDocumentChoice, 1) : FormatsOf(kSavable);
}

} // namespace

bool MainApplication::AskOpenFile(FileSpec& file, FourCharCode& format, OpenFileKind kind, bool* customButton,
                                  bool plain)
{
    FileDialog dialog = DialogToOpen(kind, plain);
    dialog.OfferAllTogether(kind == kOpenToImport || plain);
    if (kind == kOpenWithCustomButton)
        dialog.UseTemplate(newShell ? kTemplateOpenWithButton : kTemplateOpenWithButtonOld);

    const bool isChosen = dialog.AskToOpen();
    // This is told before the early return, because the custom button ends the dialog without a
    // file.
    if (customButton)
        *customButton = dialog.EndedWithCustomButton();
    if (!isChosen)
        return false;
    dialog.TakeFile(file);
    format = kind == kOpenDocument && !plain ? 0 : dialog.Format(); // a document tells its variant itself
    return true;
}

bool MainApplication::AskSaveFile(FileSpec& file, FourCharCode& format, const std::string& title)
{
    FileDialog dialog(FormatsToSave(title), title);
    dialog.Propose(file.GetName());
    // AskToSave takes the default extension from the format selected here, so this has to come
    // before it.
    dialog.ProposeFormat(format);
    dialog.StartIn(FolderPart(file.GetFullPath()));
    if (title == Prompt(kPromptExportColors)) // they go to a hidden folder, where nobody would look for a document
        dialog.LeaveNoTrace();
    if (!dialog.AskToSave())
        return false;
    dialog.TakeFile(file);
    format = dialog.Format();
    return true;
}

bool MainApplication::AskSaveFileName(FileSpec& folder, const std::string& prompt, const std::string& proposal)
{
    FileDialog dialog(FormatsOf(kExportable), prompt); // so that it shows the frames that are there already
    dialog.OfferAllTogether(true);
    dialog.UseTemplate(kTemplateChooseFolder);
    dialog.Propose(proposal);
    if (!dialog.AskForPlace())
        return false;
    const std::string path = dialog.Path();
    folder = FileSpec();
    // Only the folder of the answer counts, and it is stored as the name of a fresh FileSpec:
    // "/a/b/x" leaves the part up to b. After a cancel the caller's value is untouched.
    folder.SetName(FolderPart(path).c_str());
    return true;
}
