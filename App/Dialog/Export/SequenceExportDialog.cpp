#include "App/Dialog/Export/SequenceExportDialog.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

// Each field has its label before it.
enum Item { kFirstFrame = 4, kFrameCount = 6, kBaseName = 8, kFormat = 9, kRestore = 10, kOneFile = 11 };

constexpr int32_t kLastFrame = 9999;
constexpr int kFrameDigits = 4;
constexpr size_t kLongestBaseName = 25;

SequenceExportSettings settings;

} // namespace

void SequenceExportDialog::Open(DocumentWindow& document)
{
    if (document.scene->accumulatedMatrix == Matrix4() && !ConfirmAlert(kAskSequenceWithoutMotion))
        return;
    bool isConfirmed = false;
    RunDialog(new SequenceExportDialog(document.IsVectorViewType(), isConfirmed));
    if (isConfirmed && ExportFrames(document, settings))
        settings.firstFrame += settings.frameCount;
}

SequenceExportDialog::SequenceExportDialog(bool isVectorView, bool& isConfirmed)
    : Dialog(application, false),
      isVectorView(isVectorView),
      isConfirmed(isConfirmed)
{
    modal = true;
    defaultItem = kOkItem;
    if (settings.baseName.empty())
        settings.baseName = LoadUIString(kStringsFileNames, kFileNameSequence);
    restoreName = settings.baseName;
}

uint16_t SequenceExportDialog::GetResourceId() const
{
    return kTemplateSequence;
}

bool SequenceExportDialog::OnCreate()
{
    for (const int field : {kFirstFrame, kFrameCount}) {
        GetItem(field)->flags |= kFieldInteger;
        GetItem(field)->SetMaxLength(kFrameDigits);
    }
    GetItem(kBaseName)->SetMaxLength(kLongestBaseName);
    LoadItems();
    FocusItem(kBaseName, true);
    return true;
}

void SequenceExportDialog::LoadItems()
{
    GetItem(kFirstFrame)->SetValue(settings.firstFrame);
    GetItem(kFrameCount)->SetValue(settings.frameCount);
    GetItem(kBaseName)->SetText(settings.baseName);
    for (const FileFormat& format : owner->fileFormatRegistry->Formats(FileFormatRegistry::kExportable)) {
        if (format.GetType() != kFileType3DMF &&
            ItemAs<PopupListControl>(kFormat).AppendEntry(kChoicesSequenceFormats, format.PlainName()))
            formats.push_back(&format);
    }
    settings.restoreAfterExport = settings.oneFile = false;
    ChooseFormat();
    EnableItem(kOneFile, isVectorView);
}

void SequenceExportDialog::ChooseFormat()
{
    settings.format = formats[GetItem(kFormat)->GetValue() - 1];
    const bool isArtwork = settings.format->GetType() == kFileTypeText || settings.format->GetType() == kFileTypeEps;
    settings.oneFile &= isArtwork;
    GetItem(kOneFile)->SetValue(settings.oneFile);
    EnableItem(kOneFile, isArtwork);
}

bool SequenceExportDialog::Refuse(int error, int field)
{
    ClearFocusedField(); // the alert takes the focus, which must not check the field again
    ErrorAlert(error);
    FocusItem(field, true);
    return false;
}

bool SequenceExportDialog::StoreItems()
{
    const int32_t first = GetItem(kFirstFrame)->GetValue(), count = GetItem(kFrameCount)->GetValue();
    const std::string name = GetItem(kBaseName)->GetText();
    if (name.size() > kLongestBaseName) {
        GetItem(kBaseName)->SetText(name.substr(0, kLongestBaseName));
        return Refuse(kErrorBaseNameTooLong, kBaseName);
    }
    if (first < 0 || first > kLastFrame)
        return Refuse(kErrorFirstFrameRange, kFirstFrame);
    if (count < 1 || count > kLastFrame)
        return Refuse(kErrorFrameCountRange, kFrameCount);
    if (first + count - 1 > kLastFrame)
        return Refuse(kErrorLastFrameTooHigh, kFirstFrame);
    settings.firstFrame = first;
    settings.frameCount = count;
    settings.baseName = name.empty() ? restoreName : name;
    return true;
}

bool SequenceExportDialog::ValidateFocusedField(bool flag)
{
    if (!Dialog::ValidateFocusedField(flag))
        return false;
    if (!IsFocusedField(kBaseName))
        return true;
    DialogItem& name = *GetItem(kBaseName);
    if (name.GetText().empty()) {
        name.SetText(restoreName);
        return Refuse(kErrorBaseNameEmpty, kBaseName);
    }
    restoreName = name.GetText();
    return true;
}

bool SequenceExportDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    switch (item) {
    case kOkItem:
        return isConfirmed = ValidateFocusedField(true) && StoreItems();
    case kFirstFrame - 1:
    case kFrameCount - 1:
    case kBaseName - 1:
        GoToItem(item + 1);
        break;
    case kFormat:
        ChooseFormat();
        break;
    case kRestore:
    case kOneFile:
        bool& option = item == kRestore ? settings.restoreAfterExport : settings.oneFile;
        GetItem(item)->SetValue(option = !option);
    }
    return item == kCancelItem;
}

bool SequenceExportDialog::Help()
{
    return owner->ShowHelp(kCommandTopicBase + kMenuSequence, kHelpTopic);
}
