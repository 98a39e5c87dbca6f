/*
 * Asks for the numbers, name, format and options of a sequence, and starts its export. The
 * settings are shared by all openings of the dialog and outlive it. Format and options go into
 * them as soon as they are chosen, while numbers and name are stored only when OK has found them
 * valid. The dialog tells Open of this through a reference to isConfirmed, and Open then hands the
 * settings to ExportFrames.
 */
#include "App/Dialog/Export/SequenceExportDialog.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/Dialogs/ExportItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

// The highest number that fits into the four digits of a file name.
constexpr int32_t kLastFrame = 9999;
constexpr int kFrameDigits = 4;
constexpr size_t kLongestBaseName = 25;

SequenceExportSettings settings;

// Answers whether it was longer.
bool TruncateString(std::string& text, size_t limit)
{
    const bool isLonger = text.size() > limit;
    text.resize(std::min(text.size(), limit));
    return isLonger;
}

} // namespace

void SequenceExportDialog::Open(DocumentWindow& document)
{
    if (!document.scene->HasMotion() && !ConfirmAlert(kAskSequenceWithoutMotion))
        return;
    bool isConfirmed = false;
    RunDialog(new SequenceExportDialog(document.IsVectorViewType(), isConfirmed));
    // Only a complete export moves the numbering on: 24 frames from 0 make the next start 24.
    // After a failure or a cancel the same numbers are offered again.
    if (isConfirmed && ExportFrames(document, settings))
        settings.firstFrame += settings.frameCount;
}

SequenceExportDialog::SequenceExportDialog(bool isVectorView, bool& isConfirmed)
    : ModalDialog(application, kTemplateSequence, kCommandTopicBase + kMenuSequence),
      isVectorView(isVectorView),
      isConfirmed(isConfirmed)
{
    // The name from the resources serves until the user has given one, so restoreName has a name
    // to put back from the start.
    if (settings.baseName.empty())
        settings.baseName = LoadUIString(kStringsFileNames, kFileNameSequence);
    restoreName = settings.baseName;
}

bool SequenceExportDialog::OnCreate()
{
    for (const int field : {kSequenceFirstFrame, kSequenceFrameCount}) {
        GetItem(field)->flags |= kFieldInteger;
        GetItem(field)->SetMaxLength(kFrameDigits);
    }
    GetItem(kSequenceName)->SetMaxLength(kLongestBaseName);
    LoadItems();
    FocusItem(kSequenceName, true);
    return true;
}

void SequenceExportDialog::LoadItems()
{
    GetItem(kSequenceFirstFrame)->SetValue(settings.firstFrame);
    GetItem(kSequenceFrameCount)->SetValue(settings.frameCount);
    GetItem(kSequenceName)->SetText(settings.baseName);
    // A format is kept only if the list has taken its entry. This keeps both in the same order, on
    // which ChooseFormat relies.
    for (const FileFormat& format : owner->fileFormatRegistry->Formats(FileFormatRegistry::kExportable)) {
        if (format.GetType() != kFileType3DMF &&
            ItemAs<PopupListControl>(kSequenceFormat).AppendEntry(kChoicesSequenceFormats, format.PlainName()))
            formats.push_back(&format);
    }
    // Unlike numbers and name, the options start anew each time. This comes before ChooseFormat,
    // which shows oneFile in its item.
    settings.restoreAfterExport = settings.oneFile = false;
    ChooseFormat();
    EnableItem(kSequenceOneFile, isVectorView);
}

void SequenceExportDialog::ChooseFormat()
{
    // The list counts from 1, the vector from 0.
    settings.format = formats[GetItem(kSequenceFormat)->GetValue() - 1];
    const bool isArtwork = settings.IsArtwork();
    // A picture format clears the option, and going back to artwork does not bring it back.
    settings.oneFile &= isArtwork;
    GetItem(kSequenceOneFile)->SetValue(settings.oneFile);
    EnableItem(kSequenceOneFile, isArtwork);
}

// Always false, so that a check can return it directly.
bool SequenceExportDialog::Refuse(int error, int field)
{
    ClearFocusedField(); // the alert takes the focus, which must not check the field again
    ErrorAlert(error);
    FocusItem(field, true);
    return false;
}

// All checks come before the first assignment, so a refusal leaves the settings as they were.
bool SequenceExportDialog::StoreItems()
{
    const int32_t first = GetItem(kSequenceFirstFrame)->GetValue(), count = GetItem(kSequenceFrameCount)->GetValue();
    std::string name = GetItem(kSequenceName)->GetText();
    // The shortened name is put into the field and still refused, so that the user sees it before
    // it is used.
    if (TruncateString(name, kLongestBaseName)) {
        GetItem(kSequenceName)->SetText(name);
        return Refuse(kErrorBaseNameTooLong, kSequenceName);
    }
    if (first < 0 || first > kLastFrame)
        return Refuse(kErrorFirstFrameRange, kSequenceFirstFrame);
    if (count < 1 || count > kLastFrame)
        return Refuse(kErrorFrameCountRange, kSequenceFrameCount);
    // 10 frames from 9990 end at 9999 and pass; 11 would need a fifth digit. The sum cannot
    // overflow, as both numbers have been limited above.
    if (first + count - 1 > kLastFrame)
        return Refuse(kErrorLastFrameTooHigh, kSequenceFirstFrame);
    settings.firstFrame = first;
    settings.frameCount = count;
    settings.baseName = name.empty() ? restoreName : name;
    return true;
}

bool SequenceExportDialog::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    if (!IsFocusedField(kSequenceName))
        return true;
    DialogItem& name = *GetItem(kSequenceName);
    // An emptied name is replaced by the last valid one before the user is told; any other becomes
    // the one to restore.
    if (name.GetText().empty()) {
        name.SetText(restoreName);
        return Refuse(kErrorBaseNameEmpty, kSequenceName);
    }
    restoreName = name.GetText();
    return true;
}

bool SequenceExportDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    switch (item) {
    case kOkItem:
        // The focused field is checked first, as its entry may not have been validated yet. Only
        // when both checks pass does the dialog answer true.
        return isConfirmed = ValidateFocusedField() && StoreItems();
    // The item before each field leads to it when hit.
    case kSequenceFirstFrame - 1:
    case kSequenceFrameCount - 1:
    case kSequenceName - 1:
        GoToItem(item + 1);
        break;
    case kSequenceFormat:
        ChooseFormat();
        break;
    case kSequenceRestore:
    case kSequenceOneFile:
        bool& option = item == kSequenceRestore ? settings.restoreAfterExport : settings.oneFile;
        GetItem(item)->SetValue(option = !option);
    }
    return item == kCancelItem;
}
