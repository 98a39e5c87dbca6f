#pragma once

#include "App/Views/Artwork/ObjectWindow.h"
#include "Tests/App/Document/DocumentFixture.h"

// The whole program, for the palettes that work with the windows of objects.
class PaletteFixture : public DocumentFixture {
public:
    void OpenPalette(int16_t command, int index); // beside the windows
    void ClickOn(int item) { ClickItem(palette, item); }
    void Enter(int item, const std::string& text) { FillIn(palette, item, text); }
    std::string TextIn(int item) const;
    bool IsEnabled(int item) const { return IsWindowEnabled(GetDlgItem(palette, item)); }
    bool IsChecked(int item) const { return SendMessageA(GetDlgItem(palette, item), BM_GETCHECK, 0, 0); }

    // By commands. Contours are as TextContour reads them.
    void AddFlatArt(const char* name, const char* contour); // and selects it
    void SelectOnly(BaseObject* object);                    // null: nothing
    void Draw(const char* contour);                         // in the current window

    ObjectWindow* Front() { return AsObjectWindow(app->currentWindow); }
    void Activate(Window& window);
    int ObjectWindowCount();

    WindowHandle palette = nullptr;
};
