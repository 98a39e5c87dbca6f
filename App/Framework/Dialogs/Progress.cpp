/*
 * Keeps the state of the outermost long operation and shows it in the one progress dialog. The
 * first begin resets the state and opens the dialog; the matching end closes it and remembers
 * whether it was cancelled. Reports in between change `operation`, and Update brings them to the
 * dialog. Cancelling is noticed when a caller polls or the dialog closes. Without a dialog the
 * calls still work, but show nothing.
 */
#include "App/Framework/Dialogs/Progress.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/System/Scratch.h"
#include "Platform/Kernel/Clock.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <optional>

namespace {

constexpr uint32_t kTicksBetweenPolls = 60;

// Of the outermost operation.
struct Operation {
    int32_t value = 0;
    int32_t total = 0;
    bool countMode = false;
    int32_t countOffset = 0;
    std::optional<uint32_t> lastPoll;
    bool wasCancelled = false; // known once its dialog has closed
} operation;

// Begins that still await their end, counted even if the dialog could not be opened.
int depth = 0;

bool IsOutermost()
{
    return depth <= 1;
}

bool TakesReports()
{
    return IsOutermost() && !operation.countMode;
}

// The dialog, for the operation that it shows.
ProgressDialog* OwnDialog()
{
    return IsOutermost() ? ProgressDialog::Current() : nullptr;
}

std::string MessageText(int message)
{
    // Message 0 is string 1 of its list; titles are looked up without this shift.
    return LoadUIString(kStringsProgressMessages, message + 1);
}

void Update()
{
    ProgressDialog* dialog = OwnDialog();
    if (!dialog)
        return;
    auto& [value, total, countMode, countOffset, lastPoll, wasCancelled] = operation;
    // The cut value is stored, not just shown: 120 of 100 becomes 100, and later steps go on from
    // there.
    value = std::min(value, total);
    // With an offset of 1, a value of 3 and a total of 10, the message gets 4 and 7.
    if (countMode) {
        dialog->ShowMessage(FillInText(MessageText(kProgressMessageCount),
                                       {std::to_string(countOffset + value), std::to_string(total - value)}));
    }
    // 25 of 100 gives 0.25. A total of 0 gives an empty bar rather than a division by zero.
    dialog->ShowFraction(total > 0 ? static_cast<double>(std::max(value, 0)) / total : 0);
}

void OpenDialog(int message)
{
    const ScratchSuspension outlivesAFailure;
    const int title = operation.countMode ? kProgressTitleRendering : kProgressTitleWorking;
    auto* dialog = new ProgressDialog(application, LoadUIString(kStringsProgressTitles, title), MessageText(message));
    if (!dialog || !RunDialog(dialog))
        return;
    // Filled in before it is shown, then painted at once, since the operation may not return to a
    // message loop for long.
    Update();
    dialog->Show();
    UpdateWindow(dialog->handle);
}

void CloseDialog(ProgressDialog& dialog)
{
    dialog.TakeWaitingAnswer(); // it was meant for no other window
    // Must be read before the window goes: ProgressWasCancelled relies on this copy afterwards.
    operation.wasCancelled = dialog.IsCancelled();
    operation.value = operation.total;
    Update();
    application->CloseWindow(&dialog);
    application->RemoveWindow(&dialog);
}

} // namespace

void ProgressBegin(int message, int32_t total, bool countMode, int32_t countOffset)
{
    if (++depth > 1)
        return;
    operation = {0, total, countMode, countOffset, std::nullopt, false};
    OpenDialog(message);
}

void ProgressEnd()
{
    // An end without a begin is ignored. After two begins, the first end takes the depth from 2 to
    // 1 and returns; the second closes the dialog.
    if (depth == 0 || --depth > 0)
        return;
    if (ProgressDialog* dialog = ProgressDialog::Current())
        CloseDialog(*dialog);
    // Left on, it would make TakesReports refuse values until the next begin.
    operation.countMode = false;
}

bool IsProgressShown()
{
    return ProgressDialog::Current() != nullptr;
}

// --- Words

void ProgressSetMessage(int message)
{
    if (ProgressDialog* dialog = OwnDialog())
        dialog->ShowMessage(MessageText(message));
}

void ProgressSetPhase(int message, int32_t total)
{
    if (!TakesReports())
        return;
    ProgressSetMessage(message);
    ProgressSetTotal(total);
}

void ProgressSetMessageText(const std::string& text)
{
    if (ProgressDialog* dialog = OwnDialog(); dialog && TakesReports())
        dialog->ShowMessage(text);
}

void ProgressSetTitle(const std::string& text)
{
    if (ProgressDialog* dialog = OwnDialog())
        dialog->SetTitle(text);
}

void ProgressSetTitleFromString(int title)
{
    ProgressSetTitle(LoadUIString(kStringsProgressTitles, title));
}

// --- The bar

void ProgressSetTotal(int32_t total)
{
    if (!IsOutermost())
        return;
    operation.total = total;
    Update();
}

void ProgressSetValue(int32_t value)
{
    if (!TakesReports())
        return;
    operation.value = value;
    Update();
}

void ProgressAdd(int32_t steps)
{
    // Added in 64 bits, so a step past INT32_MAX stays there instead of overflowing, and a
    // negative sum stops at 0.
    ProgressSetValue(static_cast<int32_t>(std::clamp<int64_t>(int64_t{operation.value} + steps, 0, INT32_MAX)));
}

void ProgressIncrement()
{
    ProgressAdd(1);
}

void ProgressStep()
{
    if (!IsOutermost())
        return;
    ++operation.value;
    Update();
}

int32_t ProgressGetValue()
{
    return operation.value;
}

bool ProgressPollCancel()
{
    // Not OwnDialog: an inner operation must notice the cancelling as well.
    ProgressDialog* dialog = ProgressDialog::Current();
    if (!dialog)
        return false;
    // The first poll after a begin always looks. The unsigned difference stays right when the
    // counter wraps round.
    if (const uint32_t now = TickCount(); !operation.lastPoll || now - *operation.lastPoll > kTicksBetweenPolls) {
        operation.lastPoll = now;
        dialog->TakeWaitingAnswer();
    }
    return dialog->IsCancelled();
}

bool ProgressWasCancelled()
{
    return ProgressDialog::Current() ? ProgressPollCancelNow() : operation.wasCancelled;
}

void ProgressAwaitFrame()
{
    constexpr uint32_t kFrameTime = 20; // milliseconds
    const uint32_t start = GetTickCount();
    // Each round repaints the dialog through TakeWaitingAnswer.
    while (ProgressDialog::Current() && GetTickCount() - start < kFrameTime)
        ProgressPollCancelNow();
}

bool ProgressPollCancelNow()
{
    // An empty time makes the poll below look at once, whatever the interval.
    operation.lastPoll.reset();
    return ProgressPollCancel();
}
