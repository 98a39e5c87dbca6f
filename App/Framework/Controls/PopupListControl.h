#pragma once

#include "App/Framework/Controls/Control.h"

// A drop-down list. Its value is the chosen entry, counted from 1; 0 for none.
class PopupListControl : public Control {
public:
    using Control::Control;

    bool Attach(WindowHandle child) override;
    void SetValue(int32_t value) override;
    int32_t GetValue() const override;

    // The entries become the items of the menu's first submenu. This and AppendEntry choose the first entry.
    void SetMenu(int id) override;
    int GetMenu() const override { return menuId; }
    bool AppendEntry(int id, const std::string& text); // only when that menu has a submenu
    void ClearEntries();

    void SelectText(const std::string& text); // the first entry that begins so
    std::string GetSelectedText() const;

    int32_t valueWhenOpened = 0;

private:
    void AddEntry(const std::string& text);
    int32_t HeightWhenOpen() const;
    void SetHeightWhenOpen(int32_t height);
    void ChooseFirst();

    int menuId = 0;
    size_t longestEntry = 0;
};
