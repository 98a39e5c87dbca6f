#pragma once

#include "App/Art/Paint/ColorValue.h"
#include "App/Dialog/ModalDialog.h"

#include <optional>

// The range of colours that a surface is shaded in.
struct ShadedRange {
    // As many as a printer of that resolution and screen can tell apart, from 1 to 256.
    int32_t ComputeSteps(int32_t outputResolution, int32_t screenFrequency) const;

    ColorValue fill;
    ColorValue shade;
    float blend;     // how much of the fill the side without light has
    float darkening; // how much of the fill's ink the brightest place lacks
};

// Asks for the printer's resolution and screen frequency, which the preferences keep, and shows the steps that suit.
class ShadeOptionsDialog : public ModalDialog {
public:
    static std::optional<int32_t> Run(Application* owner, const ShadedRange& range); // none after Cancel

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    ShadeOptionsDialog(Application* owner, const ShadedRange& range, std::optional<int32_t>& result);

    void LoadFromPreferences();
    int32_t NumberIn(int field) const; // held within its range
    int32_t Steps() const;
    void ShowSteps();
    bool CheckNumber(int field, int error);
    void Accept();

    const ShadedRange& range;
    std::optional<int32_t>& result;
};
