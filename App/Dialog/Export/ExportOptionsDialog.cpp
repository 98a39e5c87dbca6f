#include "App/Dialog/Export/ExportOptionsDialog.h"

#include "App/Framework/Application/Application.h"
#include "Resources/ResourceIds.h"

// What the radio buttons stand for, from the first of each group on.
static constexpr int kFirstModeItem = 4, kFirstPreviewItem = 10;
static constexpr WriteMode kModes[] = {kWriteLM3, kWriteLM4, kWriteLM5, kWriteLM55, kWriteLM6};
static constexpr PreviewKind kPreviews[] = {kNoPreview, kBitmapPreview, kColorPreview};

bool ExportOptionsDialog::Run(WriteMode& mode, PreviewKind& preview)
{
    bool isConfirmed = false;
    RunDialog(new ExportOptionsDialog(mode, preview, isConfirmed));
    return isConfirmed;
}

ExportOptionsDialog::ExportOptionsDialog(WriteMode& mode, PreviewKind& preview, bool& isConfirmed)
    : Dialog(application, false),
      mode(mode),
      preview(preview),
      isConfirmed(isConfirmed)
{
    modal = true;
    defaultItem = kOkItem;
}

uint16_t ExportOptionsDialog::GetResourceId() const
{
    return preview == kPlainFile ? kTemplateExportOptions : kTemplateExportWithPreview;
}

bool ExportOptionsDialog::OnCreate()
{
    ShowChoices();
    return true;
}

void ExportOptionsDialog::ShowChoices()
{
    for (int i = 0; i < std::ssize(kModes); ++i)
        GetItem(kFirstModeItem + i)->SetValue(kModes[i] == mode);
    for (int i = 0; i < std::ssize(kPreviews) && preview != kPlainFile; ++i)
        GetItem(kFirstPreviewItem + i)->SetValue(kPreviews[i] == preview);
}

bool ExportOptionsDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item >= kFirstModeItem && item < kFirstModeItem + std::ssize(kModes))
        mode = kModes[item - kFirstModeItem];
    if (item >= kFirstPreviewItem && item < kFirstPreviewItem + std::ssize(kPreviews))
        preview = kPreviews[item - kFirstPreviewItem];
    ShowChoices();
    isConfirmed = item == kOkItem;
    return item == kOkItem || item == kCancelItem;
}

bool ExportOptionsDialog::Help()
{
    return owner->ShowHelp(kTopicExportOptions, kHelpTopic);
}
