#pragma once

#include <functional>
#include <optional>

class Dialog;
class SliderControl;

// Four items of a dialog that edit one number from 0 to 100: a label, a slider, a field and a unit.
class PercentRow {
public:
    static constexpr float kFull = 100;

    enum Digits { kWholeNumbers, kOneDecimal };
    using Listener = std::function<void(float percent)>;

    // The listener hears each new number at once: during a drag, and with every key.
    PercentRow(Dialog& dialog, int slider, Digits digits, Listener listener);
    PercentRow(const PercentRow&) = delete;
    PercentRow& operator=(const PercentRow&) = delete;

    void SetPercent(float percent, bool isMixed); // the field of a mixed value is empty
    void Show(bool on);
    void Enable(bool on);
    void Focus();
    SliderControl& Slider() const;

    bool ItemHit(int item); // false for the items of others
    bool IsFocused() const;
    bool IsFocusedAndBlank() const; // it is mixed, and nothing was typed
    // A focused field with a number out of range gets the limit, the user that ErrorString, and the answer is false.
    bool CheckRange(int error);

private:
    int Field() const { return slider + 1; }
    void ShowInField(float percent);
    void Take(float percent);

    Dialog& dialog;
    const int slider;
    const Listener listener;
    std::optional<float> known; // what the listener has; none while it is mixed
};

// The same check for any field with one decimal, or with whole numbers.
bool CheckPercentField(Dialog& dialog, int field, int error);
