#pragma once

#include "App/Dialog/Items/Ink.h"
#include "App/Dialog/Items/PercentRow.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Kernel/PixelRect.h"

#include <list>
#include <span>

// The rows of a dialog that edit a colour. Those of the colour's kind are visible, and each slider has a ramp of the
// colours that it would give.
class InkRows {
public:
    class Owner {
    public:
        virtual const ColorValue& EditedColor() const = 0;
        virtual void SetInk(Ink ink, float strength) = 0;
        virtual bool IsInkMixed(Ink /*ink*/) const { return false; }

    protected:
        ~Owner() = default;
    };

    struct Place {
        Ink ink;
        int slider;
    };

    explicit InkRows(Owner& owner) : owner(owner) {}
    void Attach(Dialog& dialog, std::span<const Place> places);

    void Load(); // the edited colour
    void Hide();
    void FocusFirst();

    bool ItemHit(int item); // false for the items of others
    bool IsFocusedAndBlank() const;
    bool CheckPercentField(); // the focused one; false when the user had to be told

private:
    struct Row : PercentRow {
        Row(Dialog& dialog, const Place& place, Listener listener)
            : PercentRow(dialog, place.slider, kOneDecimal, std::move(listener)),
              ink(place.ink)
        {
        }
        const Ink ink;
    };

    void DrawRamp(DeviceContext dc, const PixelRect& band, Ink ink) const;
    void RedrawRamps();

    Owner& owner;
    std::list<Row> rows;
};
