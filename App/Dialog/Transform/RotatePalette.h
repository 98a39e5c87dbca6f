#pragma once

#include "App/Dialog/Transform/TransformPalette.h"

// Turns the selection by three angles, about the scene's axes or an object's own.
class RotatePalette : public TransformPalette {
public:
    static void Show(Application* owner);

    static constexpr PaletteNumber kIndex = kRotatePalette;

    explicit RotatePalette(Application* owner);

    static void SetAngles(const Vector3& degrees); // during a drag

private:
    void LoadFields(const Subject& subject) override;
    void ChoiceHit(int item) override;
    bool CheckField(int field) override;
    Command* NewCommand(const Subject& subject, bool copies) override;

    bool ownAxes = true; // the user's choice; it holds for a single object
};
