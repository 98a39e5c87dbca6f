#pragma once

#include "App/Framework/Controls/Control.h"

#include <optional>

// A field for a text, a whole number, a real number or a length, as its flags say. It limits what can be typed, and
// tells its dialog of every key and paste as a hit.
//
// A value that was set stays exact, however its text is rounded, for as long as the user leaves the text alone.
class NumericEditControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;

    void SetValue(int32_t number) override;
    int32_t GetValue() const override;
    void SetPointValue(float points) override;
    float GetFloat() const override;
    void SetFloat(float number, int32_t unit) override;
    void SetFloatCurrentUnits(float number) override;
    float GetRawFloat() const override { return value; }
    void ConvertTo(int32_t unit); // before the preferences take it

    void SetPrecision(int decimals) override { precision = decimals; }
    int GetPrecision() const override { return precision; }
    void SetMaxLength(int length) override { maxLength = length; }
    int GetMaxLength() const override { return maxLength; }
    void SetAlignment(int alignment) override { SetAlignmentStyle(alignment); }
    int GetAlignment() const override { return GetAlignmentStyle(); }

    void Cut() override;
    void Copy() override;
    void Paste() override;
    void Clear() override;

    struct Range {
        int32_t start = 0, end = 0;
    };
    Range GetSelection() const;
    void SetSelection(int32_t start, int32_t end);
    void FocusAndSelectAll();
    void CollapseSelection(); // onto its end

    void CommitText(); // the value becomes what the text says
    // Of a number that can't be read the user is told, and the last good one comes back.
    bool ValidateText();

    static int32_t ClipboardTextLength();

protected:
    LRESULT OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    // What the program has put into the field.
    struct Given {
        std::string text;
        float value = 0;
        std::optional<float> points; // when the value was converted from these
    };

    int32_t Unit() const;
    bool IsAsGiven() const;
    void Give(float number, std::string digits, int32_t unit);
    std::string TypedText() const;
    int32_t LongestText() const;
    bool HasRoomFor(int32_t added) const;
    bool AcceptsPastedText() const;
    bool AcceptsKey(uint32_t key);
    bool AcceptsCharacter(uint8_t character) const;

    int precision = 3;
    int maxLength = 31;
    float value = 0; // in the unit that is shown
    float lastAccepted = 0;
    std::optional<Given> given;
};

bool IsEditControlKey(uint8_t character); // one that a full field takes too
