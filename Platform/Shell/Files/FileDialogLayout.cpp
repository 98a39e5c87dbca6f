/*
 * Places the controls of the file dialog and adds those that the program brings along. Begin sets
 * everything up before the dialog is used; Layout runs then and after each change of size, and
 * KeepSize holds the frame above a minimum during sizing. MakeOwnControls either puts the
 * program's controls straight into the dialog or creates one child dialog for them. Their common
 * height, ownSize, is reserved at the bottom and enters all the vertical sums.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/Shell/Files/FileDialog.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Platform/User/Dialogs/DialogTemplate.h"

#include <cstring>

static constexpr int32_t kMargin = 12, kPlacesWidth = 146, kLabelWidth = 70, kLabelHeight = 15;
static constexpr int32_t kFieldHeight = 21, kLine = 32, kOpenHeight = 220, kUpWidth = 48, kNewFolderWidth = 84;
static constexpr PixelSize kButton = {88, 25};
static constexpr PixelSize kUsualSize = {660, 440}, kSmallestSize = {520, 320};

// Kept without the height of the program's own controls, so that a dialog with other controls, or
// none, opens with the same usual area.
static PixelSize lastSize = kUsualSize; // of the client area, as the user left it

void FileDialog::Layout()
{
    PixelRect client;
    GetClientRect(dialog, &client);
    lastSize = {client.right, client.bottom - ownSize.height};
    const int32_t left = kMargin + kPlacesWidth + kMargin, right = client.right - kMargin;
    // The rows are counted up from the bottom, and the list takes what is left. At 660 by 440
    // without own controls, typeTop is 440 - 12 - 25 = 403, nameTop 371 and listTop 63, so the
    // files reach from 63 to 359.
    const int32_t ownTop = client.bottom - ownSize.height, typeTop = ownTop - kMargin - kButton.height;
    const int32_t nameTop = typeTop - kLine, listTop = kMargin + kButton.height + 6 + kHeadingHeight;
    const int32_t field = left + kLabelWidth, fieldRight = right - kButton.width - kMargin;

    Place(kPlaces, {kMargin, kMargin, kMargin + kPlacesWidth, typeTop + kButton.height});

    // "Up" moves left to make room for "New Folder" when saving: with right at 648 it starts at
    // 510 instead of 600.
    const int32_t upLeft = right - (saves ? kNewFolderWidth + 6 : 0) - kUpWidth;
    Place(kPathLabel, RectAt({left, kMargin + 6}, {kLabelWidth, kLabelHeight}));
    // For a combo box the height includes the list that drops down, hence kOpenHeight and not
    // kFieldHeight.
    Place(kPath, RectAt({field, kMargin + 2}, {upLeft - 6 - field, kOpenHeight}));
    Place(kUp, RectAt({upLeft, kMargin}, {kUpWidth, kButton.height}));
    if (saves)
        Place(kNewFolder, RectAt({right - kNewFolderWidth, kMargin}, {kNewFolderWidth, kButton.height}));

    Place(kHeading, {left, listTop - kHeadingHeight, right, listTop});
    Place(kFiles, {left, listTop, right, nameTop - kMargin});

    Place(kNameLabel, RectAt({left, nameTop + 6}, {kLabelWidth, kLabelHeight}));
    Place(kFileName, RectAt({field, nameTop + 2}, {fieldRight - field, kFieldHeight}));
    Place(IDOK, RectAt({right - kButton.width, nameTop}, kButton));
    Place(kTypeLabel, RectAt({left, typeTop + 6}, {kLabelWidth, kLabelHeight}));
    Place(kFileTypeCombo, RectAt({field, typeTop + 2}, {fieldRight - field, kOpenHeight}));
    Place(IDCANCEL, RectAt({right - kButton.width, typeTop}, kButton));

    // The stored places are relative to the program's own area, and are never changed, so repeated
    // layouts do not add up.
    for (const auto& [control, place] : ownControls) {
        const PixelRect moved = place.Moved({left, ownTop});
        MoveWindow(control, moved.left, moved.top, moved.Width(), moved.Height(), true);
    }
}

// While the user sizes the dialog.
void FileDialog::KeepSize(PixelRect& frame) const
{
    const PixelSize least = {kSmallestSize.width, kSmallestSize.height + ownSize.height};
    PixelRect before;
    GetWindowRect(dialog, &before);
    // The edge that differs from the present window is the one being dragged, and it alone is
    // corrected; otherwise the window would wander. With the left edge dragged to 300 and the
    // right at 700, the width of 400 is below 520, and left becomes 180.
    if (frame.Width() < least.width)
        (frame.left != before.left ? frame.left : frame.right) =
            frame.left != before.left ? frame.right - least.width : frame.left + least.width;
    if (frame.Height() < least.height)
        (frame.top != before.top ? frame.top : frame.bottom) =
            frame.top != before.top ? frame.bottom - least.height : frame.top + least.height;
}

// The program's own controls.

static std::string TemplateBytes(const FileDialogRecord& record)
{
    if (!(record.flags & OFN_ENABLETEMPLATE))
        return {};
    const ResourceHandle found = FindResourceA(record.instance, record.templateName, RT_DIALOG);
    const void* const bytes = found ? LockResource(LoadResource(record.instance, found)) : nullptr;
    return bytes ? std::string(static_cast<const char*>(bytes), SizeofResource(record.instance, found)) : "";
}

static std::string EmptyTemplate()
{
    RecordWriter record;
    record.LongWord(0);
    record.LongWord(0);
    for (int i = 0; i < 5; ++i)
        record.Word(0);
    record.Text("");
    record.Text("");
    record.Word(8);
    record.Text("MS Sans Serif");
    return record.Take();
}

void FileDialog::MakeOwnControls()
{
    const bool isHooked = record.flags & OFN_ENABLEHOOK && record.hook;
    std::string bytes = TemplateBytes(record);
    DialogTemplate source;
    // Without a readable template ownSize stays zero and no space is reserved.
    if (!bytes.empty() && source.Read(bytes.data()))
        ownSize = source.place.Size();
    if (!(record.flags & OFN_EXPLORER)) {
        // Created without a size, since Layout gives them their places. They need the dialog's
        // font, which new windows do not take over by themselves.
        for (const DialogTemplate::Control& control : source.controls) {
            const WindowHandle window =
                CreateWindowExA(control.exStyle, control.className.c_str(), control.text.c_str(),
                                control.style | WS_CHILD, 0, 0, 0, 0, dialog, control.id, nullptr);
            SendMessageA(window, WM_SETFONT, static_cast<WPARAM>(SendMessageA(dialog, WM_GETFONT, 0, 0)), false);
            ownControls.emplace_back(window, control.place);
        }
        return;
    }
    if (bytes.empty() && !isHooked)
        return;
    if (bytes.empty())
        bytes = EmptyTemplate();
    // The style at the start of the template is overwritten to make the dialog a child. The bytes
    // are a copy, so the program's resource stays untouched. A child without width is no stop for
    // the Tab key.
    const uint32_t style = WS_CHILD | WS_VISIBLE | DS_CONTROL | (ownSize.width ? WS_TABSTOP : 0);
    std::memcpy(bytes.data(), &style, sizeof style);
    ownChild = CreateDialogIndirectParamA(bytes.data(), dialog, isHooked ? record.hook : nullptr, AsParam(&record));
    ownControls.emplace_back(ownChild, RectAt({}, ownSize));
}

void FileDialog::Begin()
{
    // The order matters: this sets ownSize, which the sizes below need. The places must be there
    // before FillFolder marks the current one, and FillTypes must correct filterIndex before the
    // folder is filtered by it. ProposeName comes last, as it uses the chosen type and sets the
    // focus.
    MakeOwnControls();
    places = UsualPlaces();
    for (const UserPlace& place : places)
        Send(kPlaces, LB_ADDSTRING, 0, AsParam(place.shown.c_str()));
    FillTypes();
    FillFolder();
    SetClientSize({lastSize.width, lastSize.height + ownSize.height});
    Layout();
    ProposeName();
}
