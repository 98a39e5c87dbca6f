/*
 * Offers file levels and previews as radio buttons and writes each choice straight into the
 * caller's variables. Run answers whether OK ended the dialog; after Cancel the variables may
 * already have changed, so a caller must go by that answer. The buttons of a group must be
 * numbered in the order of its table.
 */
#include "App/Dialog/Export/ExportOptionsDialog.h"

#include "App/Framework/Application/Application.h"
#include "Resources/Dialogs/ExportItems.h"
#include "Resources/ResourceIds.h"

// What the radio buttons stand for, from the first of each group on.
static constexpr WriteMode kModes[] = {kWriteLM3, kWriteLM4, kWriteLM5, kWriteLM55, kWriteLM6};
static constexpr PreviewKind kPreviews[] = {kNoPreview, kBitmapPreview, kColorPreview};

bool ExportOptionsDialog::Run(WriteMode& mode, PreviewKind& preview)
{
    bool isConfirmed = false;
    RunDialog(new ExportOptionsDialog(mode, preview, isConfirmed));
    return isConfirmed;
}

ExportOptionsDialog::ExportOptionsDialog(WriteMode& mode, PreviewKind& preview, bool& isConfirmed)
    : ModalDialog(application, preview == kPlainFile ? kTemplateExportOptions : kTemplateExportWithPreview,
                  kTopicExportOptions),
      mode(mode),
      preview(preview),
      isConfirmed(isConfirmed)
{
}

bool ExportOptionsDialog::OnCreate()
{
    ShowVersionButtons();
    // A plain file has no choice of preview; the constructor picks its template by the same test.
    if (preview != kPlainFile)
        ShowPreviewButtons();
    return true;
}

void ExportOptionsDialog::ShowVersionButtons()
{
    for (int item = kOptionsFirstVersion; const WriteMode version : kModes)
        GetItem(item++)->SetValue(version == mode);
}

void ExportOptionsDialog::ShowPreviewButtons()
{
    for (int item = kOptionsFirstPreview; const PreviewKind kind : kPreviews)
        GetItem(item++)->SetValue(kind == preview);
}

bool ExportOptionsDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    // The third version button gives index 2 and so kWriteLM5. All five buttons are then set anew,
    // which turns the former choice off.
    if (const int index = item - kOptionsFirstVersion; index >= 0 && index < std::ssize(kModes)) {
        mode = kModes[index];
        ShowVersionButtons();
    }
    if (const int index = item - kOptionsFirstPreview; index >= 0 && index < std::ssize(kPreviews)) {
        preview = kPreviews[index];
        ShowPreviewButtons();
    }
    isConfirmed = item == kOkItem;
    return item == kOkItem || item == kCancelItem;
}
