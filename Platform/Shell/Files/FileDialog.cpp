/*
 * Runs the window in which a file is chosen, from the first folder to the accepted path. Ask
 * builds the controls and runs the dialog; Take and TakeCommand pass its messages to the methods
 * that change folder, type or name. The vectors types, entries, places and ancestors run parallel
 * to the lists on screen, so a selected index is looked up in them and both must be refilled
 * together. Accept leads a name through ChosenPath, WithoutLeftover, Completed and MayTake, and
 * closes with IDOK only once path is set.
 */
#include "Platform/Shell/Files/FileDialog.h"

#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Platform/Shell/Files/NameDialog.h"
#include "Platform/Shell/MessageDialog.h"
#include "Platform/User/Input/Input.h"

#include <sys/stat.h>
#include <unistd.h>

// Outlives the single dialog: Accept writes it unless OFN_NOCHANGEDIR is set, and the next
// constructor reads it.
static std::string lastFolder; // where the user chose a file before

FileDialog::FileDialog(FileDialogRecord& record, bool saves)
    : filterIndex(std::max(1u, record.filterIndex)),
      record(record),
      saves(saves),
      types(ReadFileTypes(record.filter))
{
    const std::string given = record.file ? record.file : "";
    // Without a backslash the proposal is a bare name, and its folder is left out of the search
    // below.
    const bool hasFolder = given.find('\\') != std::string::npos;
    proposed = NamePart(given);
    // The first candidate that is a folder wins: the proposal's own, the record's, the one used
    // last, then "~". Once folder is set, the later ones are passed over.
    for (const std::string& start :
         {hasFolder ? FolderOf(given) : "", std::string(record.initialFolder ? record.initialFolder : ""), lastFolder,
          TypedPath("", "~")})
        if (folder.empty() && !start.empty() && IsFolder(start))
            folder = TypedPath(start, ".");
    // The other methods need a folder to start from, so the root stands in when no candidate is
    // there.
    if (folder.empty())
        folder = ProgramPath("/");
}

bool FileDialog::Ask()
{
    // With OFN_EXPLORER the hook belongs to the child dialog that MakeOwnControls creates; without
    // it the hook is set on this dialog, and that before Run.
    const bool isSideHook = record.flags & OFN_EXPLORER;
    if (!isSideHook && (record.flags & OFN_ENABLEHOOK))
        SetHook(record.hook, AsParam(&record));
    const char* const title = record.title ? record.title : saves ? "Save As" : "Open";
    std::vector<Control> controls = {
        {"STATIC", kNameLabel, SS_LEFT, "File &name:"},
        {"EDIT", kFileName, WS_BORDER | WS_TABSTOP | ES_AUTOHSCROLL | ES_FILENAME},
        {"STATIC", kTypeLabel, SS_LEFT, "File &type:"},
        {"COMBOBOX", kFileTypeCombo, CBS_DROPDOWNLIST | WS_TABSTOP},
        {"BUTTON", IDOK, BS_DEFPUSHBUTTON | WS_TABSTOP, saves ? "&Save" : "&Open"},
        {"BUTTON", IDCANCEL, BS_PUSHBUTTON | WS_TABSTOP, "Cancel"},
        {"LISTBOX", kPlaces, LBS_OWNERDRAWFIXED | LBS_HASSTRINGS | LBS_NOTIFY | WS_BORDER | WS_VSCROLL | WS_TABSTOP},
        {"STATIC", kPathLabel, SS_LEFT, saves ? "Save &in:" : "Look &in:"},
        {"COMBOBOX", kPath, CBS_DROPDOWNLIST | WS_TABSTOP},
        {"BUTTON", kUp, BS_PUSHBUTTON | WS_TABSTOP, "&Up"},
        {"BUTTON", kHeading, BS_OWNERDRAW | WS_DISABLED},
        {"LISTBOX", kFiles, LBS_OWNERDRAWFIXED | LBS_HASSTRINGS | LBS_NOTIFY | WS_BORDER | WS_VSCROLL | WS_TABSTOP}};
    // The last two controls are the heading and the file list, so the button lands right after
    // "Up", and the Tab key reaches it in that order.
    if (saves)
        controls.insert(controls.end() - 2, {"BUTTON", kNewFolder, BS_PUSHBUTTON | WS_TABSTOP, "New &Folder"});
    return Run(record.owner, title, controls, WS_THICKFRAME) == IDOK;
}

bool FileDialog::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_COMMAND:
        return TakeCommand(LowWord(wParam), HighWord(wParam));
    case WM_MEASUREITEM: {
        // The two lists have rows of different heights, and the control's id tells which one is
        // asking.
        auto& item = *FromParam<MeasureItemRecord*>(lParam);
        item.height = item.controlId == kPlaces ? kPlaceHeight : kEntryHeight;
        return true;
    }
    case WM_DRAWITEM:
        DrawItem(*FromParam<const DRAWITEMSTRUCT*>(lParam));
        return true;
    case WM_SIZE:
        Layout();
        return false;
    case WM_SIZING:
        KeepSize(*FromParam<PixelRect*>(lParam));
        return true;
    default:
        return false;
    }
}

bool FileDialog::TakeCommand(int32_t item, uint32_t code)
{
    // With nothing selected the answer is -1, which as size_t is larger than any list, so the
    // comparisons with size() below also refuse that case.
    const auto chosen = [&](uint32_t question) { return static_cast<size_t>(Send(item, question)); };
    switch (item) {
    case IDOK:
        Accept();
        return true;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        return true;
    case kUp:
        GoTo(FolderOf(folder));
        TypeName();
        return true;
    case kNewFolder:
        MakeFolder();
        TypeName(); // or Enter would make another
        return true;
    case kPath:
        // GoTo gets a copy because it refills ancestors, and after a failure it still needs the
        // path for its message. A reference into the vector would be dead by then.
        if (code == CBN_SELCHANGE && chosen(CB_GETCURSEL) < ancestors.size())
            GoTo(std::string(ancestors[chosen(CB_GETCURSEL)]));
        else if (code == CBN_CLOSEUP)
            TypeName();
        return true;
    case kPlaces:
        if (code == LBN_SELCHANGE && chosen(LB_GETCURSEL) < places.size())
            GoTo(places[chosen(LB_GETCURSEL)].path);
        else if (code == LBN_CLICKED) // who walks by keys stays
            TypeName();
        return true;
    case kFileTypeCombo:
        if (code == CBN_SELCHANGE)
            TypeChanged();
        return true;
    case kFiles:
        if (code == LBN_SELCHANGE)
            SelectionChanged();
        else if (code == LBN_DBLCLK)
            Accept();
        return true;
    default:
        return false;
    }
}

// In a folder that they have chosen, people go on with the name.
void FileDialog::TypeName()
{
    SetFocus(Item(kFileName));
}

void FileDialog::ProposeName()
{
    SetText(kFileName, proposed);
    ExchangeExtension();
    TypeName();
    // Selects the name up to its last dot: in "picture.bmp" the first 7 characters, so that typing
    // replaces "picture" and keeps ".bmp". Without a dot rfind gives npos, which becomes -1 and
    // selects everything up to the end, as when opening.
    Send(kFileName, EM_SETSEL, 0, saves ? static_cast<LPARAM>(proposed.rfind('.')) : -1);
}

void FileDialog::Complain(const std::string& text)
{
    ShowMessage(dialog, saves ? "Save" : "Open", text, IDI_EXCLAMATION);
    TypeName();
}

// Types.

const FileType* FileDialog::ChosenType() const
{
    // filterIndex counts from 1, so 2 means types[1]. The result is null when the program gave no
    // types, and callers have to allow for that.
    return filterIndex <= types.size() ? &types[filterIndex - 1] : nullptr;
}

void FileDialog::FillTypes()
{
    // An index beyond the list falls back to the first type. After this, ChosenType is null only
    // if there are no types at all.
    if (filterIndex > types.size())
        filterIndex = 1;
    for (const FileType& type : types)
        Send(kFileTypeCombo, CB_ADDSTRING, 0, AsParam(type.name.c_str()));
    Send(kFileTypeCombo, CB_SETCURSEL, filterIndex - 1);
    Enable(kFileTypeCombo, !types.empty());
}

void FileDialog::TypeChanged()
{
    // The index is read first, since both the new extension and the filtered list depend on
    // ChosenType. The program's child hears of the change before either is updated.
    filterIndex = static_cast<uint32_t>(Send(kFileTypeCombo, CB_GETCURSEL)) + 1;
    NotificationRecord note = {dialog, 0, CDN_TYPECHANGE};
    if (ownChild)
        SendMessageA(ownChild, WM_NOTIFY, 0, AsParam(&note));
    ExchangeExtension();
    FillFolder();
}

// A name that is to be saved follows the type.
void FileDialog::ExchangeExtension()
{
    // Only an extension that belongs to one of the types is exchanged. With "tif" chosen, "a.bmp"
    // loses its last 3 characters and becomes "a." plus "tif", while an ending that no type knows
    // counts as part of the name and stays.
    const std::string name = TextOf(kFileName), before = ExtensionOf(name);
    const FileType* const type = ChosenType();
    if (!saves || !type || type->Extension().empty() || type->Fits(name) || !IsKnownExtension(before, types))
        return;
    SetText(kFileName, name.substr(0, name.size() - before.size()) + type->Extension());
}

// And the type follows a name that is typed: "picture.tif" is never saved as anything else.
void FileDialog::ChooseTypeOf(const std::string& name)
{
    const auto fitting =
        std::ranges::find_if(types, [&](const FileType& type) { return !type.Extension().empty() && type.Fits(name); });
    // The order of the tests matters: a fitting type proves that types is not empty, and only then
    // may ChosenType be used without a test for null. A chosen type that fits already is kept,
    // even if an earlier one fits too.
    if (!saves || fitting == types.end() || ChosenType()->Fits(name))
        return;
    // CB_SETCURSEL sends no CBN_SELCHANGE, so TypeChanged has to be called by hand.
    Send(kFileTypeCombo, CB_SETCURSEL, fitting - types.begin());
    TypeChanged();
}

// Folders.

void FileDialog::FillFolder()
{
    // The list box does not sort, so its rows keep the order of entries, and Selected and DrawItem
    // can use the row number as an index. Redrawing is off during the refill, so that no
    // half-filled list is painted.
    ReadFolder(folder, ChosenType(), entries);
    Send(kFiles, WM_SETREDRAW, false);
    Send(kFiles, LB_RESETCONTENT);
    for (const FolderEntry& entry : entries)
        Send(kFiles, LB_ADDSTRING, 0, AsParam(entry.name.c_str()));
    Send(kFiles, WM_SETREDRAW, true);
    InvalidateRect(Item(kFiles), nullptr, true);
    FillAncestors();
    Enable(kUp, ancestors.size() > 1);
    // Stays -1 when the folder is none of the places, which clears the selection there.
    int32_t current = -1;
    for (size_t i = 0; i < places.size(); ++i)
        if (places[i].path == folder)
            current = static_cast<int32_t>(i);
    Send(kPlaces, LB_SETCURSEL, static_cast<WPARAM>(current));
}

void FileDialog::FillAncestors()
{
    // Climbs until FolderOf gives back the same path, which is the root. For a folder two levels
    // down the list becomes root, parent, folder, and the last one is selected as the current one.
    ancestors = {folder};
    while (FolderOf(ancestors.front()) != ancestors.front())
        ancestors.insert(ancestors.begin(), FolderOf(ancestors.front()));
    Send(kPath, CB_RESETCONTENT);
    for (const std::string& path : ancestors)
        Send(kPath, CB_ADDSTRING, 0, AsParam(ShownPath(path.c_str()).c_str()));
    Send(kPath, CB_SETCURSEL, ancestors.size() - 1);
}

bool FileDialog::GoTo(const std::string& where)
{
    // A trial read into a list of its own, without a type filter. The member folder changes only
    // after it succeeds, so a failure leaves the dialog where it was.
    std::vector<FolderEntry> found;
    if (!ReadFolder(where, nullptr, found)) {
        FillFolder(); // the lists show where we still are
        Complain("This folder cannot be opened:\n" + ShownPath(where.c_str()));
        return false;
    }
    folder = where;
    FillFolder();
    return true;
}

void FileDialog::MakeFolder()
{
    const std::string name = AskForName(dialog, "New Folder", "Name of the new folder:", "New folder");
    if (name.empty())
        return;
    const std::string path = TypedPath(folder, name);
    // No test comes beforehand: mkdir itself reports a name that is taken, through EEXIST. The
    // mode 0777 is still narrowed by the umask of the process.
    if (mkdir(RealPath(path.c_str()).c_str(), 0777) == 0)
        GoTo(path);
    else
        Complain("The folder \"" + name + (errno == EEXIST ? "\" is there already." : "\" cannot be made here."));
}

// Choosing.

const FolderEntry* FileDialog::Selected() const
{
    // No selection gives -1, which turns into a huge index and so into null. The pointer is good
    // only until entries is filled again.
    const auto index = static_cast<size_t>(Send(kFiles, LB_GETCURSEL));
    return index < entries.size() ? &entries[index] : nullptr;
}

void FileDialog::SelectionChanged()
{
    // When opening, choosing a folder empties the name, so that Accept takes the folder and not an
    // older name. When saving, the typed name must survive a look around the folders.
    const FolderEntry* const entry = Selected();
    if (entry && !entry->isFolder)
        SetText(kFileName, entry->name);
    else if (entry && !saves)
        SetText(kFileName, "");
}

void FileDialog::Accept()
{
    // A selected folder is entered only if the list has the focus or no name is typed. Otherwise
    // the name wins, although a folder is still marked in the list.
    const FolderEntry* const entry = Selected();
    const bool isInList = GetFocus() == Item(kFiles);
    if (entry && entry->isFolder && (isInList || TextOf(kFileName).empty())) {
        GoTo(JoinPath(folder, entry->name));
        return;
    }
    const std::string typed = WithoutLeftover(ChosenPath());
    if (typed.empty()) {
        MessageBeep(0);
        TypeName();
    } else if (IsFolder(typed)) {
        // GoTo has already shown its message, and the typed text stays for correction.
        if (!GoTo(typed))
            return;
        if (saves)
            ProposeName(); // the folder was typed over it
        else
            SetText(kFileName, "");
    } else if (const std::string chosen = Completed(typed); MayTake(chosen)) {
        // Matches the type to the name before closing, because AskForFile hands filterIndex back
        // to the program. This may rewrite the name field, but chosen is already fixed.
        ChooseTypeOf(NamePart(chosen));
        path = chosen;
        if (!(record.flags & OFN_NOCHANGEDIR))
            lastFolder = FolderOf(chosen);
        EndDialog(dialog, IDOK);
    }
}

std::string FileDialog::ChosenPath() const
{
    std::string text = TextOf(kFileName);
    // For a text of blanks alone, the first erase removes everything. The second then gets npos +
    // 1, which is 0, and is harmless on the empty text.
    text.erase(0, text.find_first_not_of(' '));
    text.erase(text.find_last_not_of(' ') + 1);
    // The name of a file that is there may begin or end with blanks.
    if (const FolderEntry* const entry = Selected(); entry && entry->name == TextOf(kFileName))
        return JoinPath(folder, entry->name);
    // An empty name stays empty, so that Accept can beep instead of taking the folder for an
    // answer.
    return text.empty() ? text : TypedPath(folder, text);
}

// The proposal's extension is not selected, and so stays behind a name that is typed with one of its own.
std::string FileDialog::WithoutLeftover(const std::string& typed) const
{
    // If the proposal was "picture.bmp" and "photo.bmp" is typed over the selected "picture", the
    // field holds "photo.bmp.bmp". Here leftover is ".bmp" and meant is "photo.bmp", which still
    // ends with it, so meant is returned.
    const std::string name = NamePart(typed), leftover = '.' + ExtensionOf(proposed);
    // Typing "pictures/" over the stem leaves "pictures/.bmp", whose name part is only a known
    // extension. It counts as the folder if that folder is there.
    if (saves && name.starts_with('.') && IsKnownExtension(name.substr(1), types) && IsFolder(FolderOf(typed)))
        return FolderOf(typed); // "pictures/" was typed
    // The untouched proposal and the name of an existing file are taken literally.
    if (!saves || !typed.ends_with(leftover) || name == proposed || IsFile(typed))
        return typed;
    const std::string meant = typed.substr(0, typed.size() - leftover.size());
    return meant.ends_with(leftover) ? meant : typed;
}

// With an extension where the user left it away.
std::string FileDialog::Completed(const std::string& typed) const
{
    const FileType* const type = ChosenType();
    if (saves) {
        // With the default "bmp", "photo" becomes "photo.bmp". So does a name whose ending is no
        // known extension and does not fit the type: "v1.2" becomes "v1.2.bmp". Without a default
        // the name stays as typed.
        const std::string usual = record.defaultExtension ? record.defaultExtension : "";
        const std::string name = NamePart(typed);
        const bool isComplete =
            !ExtensionOf(name).empty() && ((type && type->Fits(name)) || IsKnownExtension(ExtensionOf(name), types));
        return isComplete || usual.empty() ? typed : typed + '.' + usual;
    }
    // When opening, an extension is added only if that file exists; the patterns are tried in
    // their order. Otherwise the typed path goes on to MayTake, which judges it.
    if (!IsFile(typed) && type)
        for (const std::string& pattern : type->patterns)
            if (const std::string whole = typed + '.' + ExtensionOf(pattern); IsFile(whole))
                return whole;
    return typed;
}

bool FileDialog::MayTake(const std::string& chosen)
{
    // The first failed test gives the one message. The path must be shorter than fileSize, as the
    // closing zero needs a place too: 260 bytes hold 259 characters. The question about replacing
    // comes last, so that nobody confirms a path that is then refused.
    const std::string shown = ShownPath(chosen.c_str());
    if (!IsFolder(FolderOf(chosen)))
        Complain("There is no such folder:\n" + ShownPath(FolderOf(chosen).c_str()));
    else if (!saves && (record.flags & OFN_FILEMUSTEXIST) && !IsFile(chosen))
        Complain("There is no such file:\n" + shown);
    else if (!saves && IsFile(chosen) && access(RealPath(chosen.c_str()).c_str(), R_OK) != 0)
        Complain("You may not read this file:\n" + shown);
    else if (chosen.size() >= record.fileSize)
        Complain("The path of this file is too long:\n" + shown);
    else
        return !saves || MayReplace(chosen);
    return false;
}

bool FileDialog::MayReplace(const std::string& chosen)
{
    const std::string real = RealPath(chosen.c_str()), name = NamePart(chosen);
    const bool isThere = IsFile(chosen);
    // An existing file must be writable itself; for a new one the folder must be, unless
    // OFN_NOTESTFILECREATE waives that test. The user is asked only about an existing file, and
    // only with OFN_OVERWRITEPROMPT.
    if (isThere && access(real.c_str(), W_OK) != 0)
        Complain("The file \"" + name + "\" is read-only. Choose another name for yours.");
    else if (!isThere && !(record.flags & OFN_NOTESTFILECREATE) &&
             access(RealPath(FolderOf(chosen).c_str()).c_str(), W_OK) != 0)
        Complain("You may not save in this folder:\n" + ShownPath(FolderOf(chosen).c_str()));
    else
        return !isThere || !(record.flags & OFN_OVERWRITEPROMPT) ||
               AskToReplace(dialog, "The file \"" + name + "\" is there already.");
    return false;
}
