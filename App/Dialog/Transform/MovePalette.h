#pragma once

#include "App/Dialog/Transform/TransformPalette.h"

#include <optional>

// Moves the selection by three offsets, or its centre to a position.
class MovePalette : public TransformPalette {
public:
    static void Show(Application* owner);

    static constexpr PaletteNumber kIndex = kMovePalette;

    explicit MovePalette(Application* owner);

    // --- During a drag
    static void SetOffsets(const Vector3& center);
    static void UseDropOffsets(); // they count from where the selection is now
    static void EndDropOffsets();

private:
    void LoadFields(const Subject& subject) override;
    void ChoiceHit(int item) override;
    bool CheckField(int field) override;
    Command* NewCommand(const Subject& subject, bool copies) override;

    bool isByOffsets = true;
    std::optional<Vector3> dropBase;
};
