#pragma once

#include "App/Dialog/FloatingPalette.h"
#include "App/Dialog/Items/ColorList.h"
#include "App/Dialog/Items/InkRows.h"
#include "App/Dialog/Paint/ColorPreview.h"
#include "App/Dialog/Paint/MaterialEdit.h"

class ViewWindow;

// Edits the material of what is selected in the current window. It works on a copy: nothing reaches the document
// before Apply. Below its swatches it shows one page, that of a colour or that of the shading; the flat art of an
// object window has neither a shade colour nor shading.
class ColorPalette : public FloatingPalette, private InkRows::Owner {
public:
    static void Show(Application* owner); // opens it, or hides it when it is visible

    // --- For commands. They do nothing, and answer null, unless it is visible.

    static void Refresh(); // loads the selection anew
    static void RefreshCustomColors();
    static PaintAttribute* GetMaterial();
    static void MaterialChanged(); // after that was written to

    static constexpr PaletteNumber kIndex = kColorPalette;

    explicit ColorPalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    void SelectionChanged(Window* window) override;
    void DocumentChanged() override;
    void SetChanged() override;
    void ClearChanged() override;
    void UnitsChanged(int32_t unit) override;
    void Scrolled(const Preferences&) override { LoadBlendSteps(); } // which are those of the settings unless chosen

private:
    // In the order of their buttons and captions.
    enum KindSelection { kKindNone, kKindWhite, kKindGray, kKindProcess, kKindCustom, kKindCount };

    // --- The selection (ColorPalette.cpp)
    void Open() override;
    ViewWindow* Target() const;
    void LoadSelection();
    void LoadCustomColors();
    void Apply();
    void WarnOfWhatIsNotShown(const DocumentWindow& document) const;

    // --- What is shown (ColorPaletteLayout.cpp)
    void SetUpPictures();
    void UpdateControls();
    void UpdateSwatches();
    void DrawPreview(DeviceContext dc, const PixelRect& area) const;
    void FocusCurrentField();
    bool HitPageButton(int item);
    void MaterialEdited();

    // --- The page of a colour (ColorPaletteColors.cpp)
    const ColorValue& EditedColor() const override { return edit.ColorIn(slot); }
    void SetInk(Ink ink, float strength) override;
    bool IsInkMixed(Ink ink) const override { return edit.IsInkMixed(slot, ink); }
    void SetUpColorPage();
    void UpdateColorPage();
    void UpdateKind();
    KindSelection Kind() const;
    bool HitColorPage(int item);
    void ChooseKind(KindSelection kind);
    ColorValue ChosenCustomColor() const;
    void ChooseCustomColor();
    void SetColor(const ColorValue& color);
    void OpenCustomColors(int32_t index);
    bool IsDoubleClickOn(int item);
    bool IsStrokeWidthBlank() const;
    void TakeStrokeWidth();
    bool CheckStrokeWidth();

    // --- The page of the shading (ColorPaletteShading.cpp)
    void SetUpShadingPage();
    void LoadShadingValues();
    void LoadBlendSteps();
    void UpdateShadingItems();
    bool HitShadingPage(int item);
    void ChooseModel(Shader model);
    int32_t ShownBlendSteps() const;
    void SetBlendSteps(int32_t steps);
    void ComputeBlendSteps();
    bool IsShadingFieldBlank() const;
    bool CheckShadingField();

    const Window* loadedWindow = nullptr; // only to be compared; null too after a notice was missed
    MaterialEdit edit;
    CCDict customColors; // a copy of the document's, which may go while the palette is hidden

    bool artMode = false;
    bool showsShading = false;
    ColorSlot slot = kFillSlot;

    ColorPreview preview;
    InkRows inkRows{*this};
    std::optional<ColorList> colorList; // these exist once the items do
    std::optional<PercentRow> ambientRow, matteRow, glossRow;

    int lastHitItem = 0;
    uint32_t lastHitTime = 0; // ticks
};
