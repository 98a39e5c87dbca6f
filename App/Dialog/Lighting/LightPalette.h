#pragma once

#include "App/Dialog/DocumentPalette.h"
#include "App/Dialog/Lighting/LightSphere.h"
#include "App/System/OwningList.h"

#include <optional>

// Edits a copy of the current document's lights on a sphere; Apply hands it over.
class LightPalette : public DocumentPalette {
public:
    static void Show(Application* owner); // opens it, or hides it when it is visible
    static void Refresh();                // after the document's lights or its view have changed

    static constexpr PaletteNumber kIndex = kLightPalette;

    explicit LightPalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    void DocumentChanged() override;

private:
    // --- The document
    void Retarget() override;
    void FollowView(const DocumentWindow& document);
    bool LoadLights(); // false without memory; it is empty then
    void Apply();

    // --- The working lights
    Light* Selected() const;
    void NewLight();
    void DeleteLight();
    void FlipLight();
    void TakeIntensity();
    void TrackPress(IntPoint inPalette);
    bool DragLight(const IntPoint& press);

    // --- What is shown
    void SetEdited(bool edited);
    void ShowEdit();
    void ShowLightValues();
    void DrawPreview(DeviceContext dc, const PixelRect& area) const;

    const Window* targetWindow = nullptr; // only to be compared
    bool hasTarget = false;
    OwningList<Light> loadedLights; // as the document had them
    OwningList<Light> workingLights;
    int32_t selected = 0;
    std::optional<LightSphere> sphere;  // once the items exist
    std::optional<Vector3> draggedView; // of the selected light, during a drag
};
