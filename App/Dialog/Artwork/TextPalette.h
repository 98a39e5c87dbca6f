#pragma once

#include "App/Art/Text/TextFont.h"
#include "App/Dialog/SelectivePalette.h"
#include "App/System/StringList.h"

class TextEditState;

// Shows and changes the font, the direction and the spacing of the text that is being typed in the window of an object.
class TextPalette final : public SelectivePalette {
public:
    static void Show(Application* owner);                // or hides it; nothing happens without fonts
    static void ShowField(Application* owner, int item); // a FontItem, which gets the focus
    static bool IsShown();

    // --- For the text editor. Without the palette they do nothing.

    static void ShowText(const TextFont& font);
    static bool GetStyle(TextFont& font); // false without the palette
    static void SetDirectionItem(bool horizontal);
    static bool IsDirectionFirst(); // horizontal; also without the palette
    // Of the `count` selected characters, in thousandths of the size. While they differ the field is empty.
    static void SetSpacingField(float spacing, int32_t count, bool isMixed);

    static constexpr PaletteNumber kIndex = kTextPalette;

    explicit TextPalette(Application* owner);

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    void SelectionChanged(Window* window) override;
    void DocumentClosed(int32_t drawMode) override;
    void DocumentChanged() override;

private:
    void Open() override;
    bool IsOfUse() const override { return Editor(); }
    TextEditState* Editor() const; // of the current window; may be null

    void SetFont(const TextFont& to);
    void ShowNames();
    void UpdateSpacingLabel();
    bool IsSpacingUsable() const;

    void ApplyChosenFont();
    bool IsReadable(const TextFont& chosen) const;
    void ApplyFont(const TextFont& chosen);
    void ApplyDirection();
    void ApplySpacing();
    void GoOnTyping();
    bool AcceptSize();
    bool AcceptSpacing();

    TextFont font;
    StringList families;          // in the order of their list
    bool isTypingSpacing = false; // the editor's report of it must not replace the text
    int32_t selectedCount = 0;
};
