#pragma once

#include "Platform/User/Windows/Windows.h"

#include <string>
#include <utility>

// Alerts are dialogs of the resources with one text put in. They answer the id of the button that ended them.

constexpr int kAlertClosed = 0, kAlertYes = 1, kAlertCancel = 2; // the last also when it can't be shown

// The first text item of the template shows `text`, in the place of its "%s" when it has words of its own.
int RunAlert(uint16_t templateId, const std::string& text, int focusButton);

void ShowMessage(const std::string& text);
bool ConfirmAlert(int index);                          // a question of the confirmation texts
void ErrorAlert(int index);                            // one of the error texts
void NoteAlert(int index);                             // one of them that tells of nothing wrong
void ValueAlert(int index, float first, float second); // a message with two values, as a rule lengths in points

// Shows ValueAlert with the limits and answers true when the value, in points, is visibly outside them.
bool RangeAlert(int index, float value, float low, float high, int decimals);

// While one exists, messages wait for its end, and only the first is shown: the program must not stand still while the
// old file is out of its place.
class MessageDelay {
public:
    MessageDelay() : outer(std::exchange(current, this)) {}
    MessageDelay(const MessageDelay&) = delete;
    MessageDelay& operator=(const MessageDelay&) = delete;
    ~MessageDelay();

private:
    friend void ShowMessage(const std::string& text);
    static inline MessageDelay* current = nullptr;

    MessageDelay* const outer;
    std::string first;
};

// A difference counts only when that many decimals show it; of millimetres one is shown.
bool IsAboveLimit(float value, float limit, int decimals); // both in the user's unit
bool IsBelowLimit(float value, float limit, int decimals);
bool ExceedsInUnits(float first, float second, int decimals); // both in points

// Tells what the reader of a file has dropped or failed at. True when the caller is to stop.
bool ShowStatusAlerts(uint32_t status);

// The window that alerts and the system's dialogs belong to.
WindowHandle AlertOwner();

inline WindowHandle currentAlertWindow = nullptr; // while one is shown
