#pragma once

#include "App/Dialog/Transform/TransformPalette.h"

// Scales the selection by three percentages, along the scene's axes or an object's own.
class ScalePalette : public TransformPalette {
public:
    static void Show(Application* owner);

    static constexpr PaletteNumber kIndex = kScalePalette;

    explicit ScalePalette(Application* owner);

    static void SetValues(bool uniform, const Vector3& factors); // during a drag

private:
    void LoadFields(const Subject& subject) override;
    void ChoiceHit(int item) override;
    bool CheckField(int field) override;
    Command* NewCommand(const Subject& subject, bool copies) override;
    void SetUniform(bool on);
    void MakeUniform(int field); // the others take its value

    bool uniform = true;
    bool ownAxes = false; // the user's choice; it holds for a single object
};
