/*
 * Shows the user what has collected in the shared list of reading warnings. WarnOfOldFile puts
 * lines into that list, and ReportReadingWarnings takes them all out and hands them to a modal
 * dialog with a list. What is to be shown must therefore be added before the report.
 */
#include "App/Document/Files/WarningsDialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/IO/Streams/FileSpec.h"
#include "Platform/Kernel/Files/KeptCopy.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

class WarningsDialog : public Dialog {
public:
    WarningsDialog(Application* owner, std::vector<std::string> lines) : Dialog(owner, false), lines(std::move(lines))
    {
        modal = true;
        defaultItem = kOkItem;
    }

    uint16_t GetResourceId() const override { return kTemplateReadingWarnings; }
    bool ItemHit(int item, int32_t, int32_t, uint16_t) override { return item == kOkItem; }

    bool OnCreate() override
    {
        // The lines go in while the dialog is being created, before the base class finishes the
        // creation.
        for (const std::string& line : lines)
            ItemAs<OwnerDrawList>(kListItem).AddItem(line);
        return Dialog::OnCreate();
    }

private:
    static constexpr int kListItem = 3;

    const std::vector<std::string> lines;
};

} // namespace

bool WarnOfOldFile(const FileSpec& file)
{
    const std::vector<std::string> copies = BringOutKeptCopies(file.FileSystemName());
    if (!copies.empty())
        AddReadingWarning(LoadUIString(kStringsText, kReadingTextOldFile).c_str());
    for (const std::string& copy : copies)
        AddReadingWarning(copy.c_str());
    // Tells whether anything was added; showing it is left to the caller, through
    // ReportReadingWarnings.
    return !copies.empty();
}

void ReportReadingWarnings()
{
    if (std::vector<std::string> lines = TakeReadingWarnings(); !lines.empty())
        RunDialog(new WarningsDialog(application, std::move(lines)));
}
