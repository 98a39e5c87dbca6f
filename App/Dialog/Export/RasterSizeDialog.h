#pragma once

#include "App/Dialog/Export/RasterSize.h"
#include "App/Dialog/ModalDialog.h"

#include <optional>

// Asks how many pixels a picture is to have, and shows how much memory that takes.
class RasterSizeDialog : public ModalDialog {
public:
    static bool Run(int32_t bytesPerPixel, PictureSize& size); // false unless the user has confirmed

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

private:
    RasterSizeDialog(int32_t bytesPerPixel, const PictureSize& proposal, std::optional<PictureSize>& result);

    // A field is followed by the list of its units.
    template<class Unit>
    Unit UnitOf(int field) const
    {
        return static_cast<Unit>(GetItem(field + 1)->GetValue());
    }

    void Reset();
    void ShowValues(int exceptField = 0);
    void Take(int field);
    bool CheckRange(int field);
    bool CheckSides();
    bool CheckWhole();

    const int32_t bytesPerPixel;
    const PictureSize proposal;
    std::optional<PictureSize>& result;
    RasterSize size;
};
