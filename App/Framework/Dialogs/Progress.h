#pragma once

#include <cstdint>
#include <string>

// Long operations show a message, a bar and a Cancel button. They may run inside one another: only the outermost one is
// shown, and what the others report is ignored. The bar never moves back.
//
// Messages are a ProgressMessageId, titles a ProgressTitleId.

// In count mode the message counts items from `countOffset` on, and only ProgressStep moves the bar.
void ProgressBegin(int message, int32_t total, bool countMode = false, int32_t countOffset = 0);
void ProgressEnd();     // for every begin, shown or not
bool IsProgressShown(); // false also when the dialog could not be made; the user has been told then

constexpr int32_t kFirstProgressTotal = 100; // of a renderer, until it has counted

// From the begin to its end, on every way out.
class ProgressScope {
public:
    ProgressScope(int message, int32_t total, bool countMode = false, int32_t countOffset = 0)
    {
        ProgressBegin(message, total, countMode, countOffset);
    }
    ~ProgressScope() { ProgressEnd(); }
    ProgressScope(const ProgressScope&) = delete;
    ProgressScope& operator=(const ProgressScope&) = delete;
};

void ProgressSetMessage(int message);
void ProgressSetPhase(int message, int32_t total);
void ProgressSetMessageText(const std::string& text);
void ProgressSetTitle(const std::string& text);
void ProgressSetTitleFromString(int title);

void ProgressSetTotal(int32_t total);
void ProgressSetValue(int32_t value);
void ProgressAdd(int32_t steps);
void ProgressIncrement();
void ProgressStep();
int32_t ProgressGetValue();

// True once the user has pressed Cancel or Esc, for which it looks once a second. The operation then fails as
// cancelled.
bool ProgressPollCancel();
bool ProgressPollCancelNow(); // before a step that cannot be taken back
bool ProgressWasCancelled();  // the same of the last operation, which may have ended: plug-ins end theirs themselves
void ProgressAwaitFrame();    // returns once the dialog is on the screen: for work that then asks nothing for seconds

// Set by an operation that calls a plug-in whose progress is to be shown; otherwise that only turns the busy cursor.
inline bool plugInProgressSwitch = false;
