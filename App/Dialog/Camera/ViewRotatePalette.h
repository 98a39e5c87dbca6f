#pragma once

#include "App/Dialog/Camera/CameraValues.h"
#include "App/Dialog/DocumentPalette.h"

// Sets the current document's camera by a slider and a field for each of its angles; the view follows a slider while it
// is dragged.
class ViewRotatePalette : public DocumentPalette {
public:
    static void Show(Application* owner); // opens it, or hides it when it is visible
    static void Refresh();                // if it exists

    static constexpr PaletteNumber kIndex = kViewRotatePalette;

    explicit ViewRotatePalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    void DocumentChanged() override;

private:
    void Retarget() override { LoadFromCamera(); }
    void LoadFromCamera();
    void ApplyToWindow();
    void SliderMoved(int value);
    void SliderReleased();

    bool tracking = false; // a slider is being dragged
};
