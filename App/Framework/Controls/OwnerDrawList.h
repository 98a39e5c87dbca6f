#pragma once

#include "App/Framework/Controls/Control.h"
#include "App/System/PtrList.h"
#include "Platform/User/Controls/Controls.h"

// A list box in which several rows can be selected. It has a row for each item of its source, and its callback draws
// them; or it has the texts given to AddItem.
class OwnerDrawList : public Control {
public:
    static constexpr int32_t kSeveralSelected = -1, kNoneSelected = -2;

    using Control::Control;

    bool Attach(WindowHandle child) override;

    // The source stays the caller's, and must outlive its use here.
    template<class T>
    void SetSource(const PtrList<T>& list)
    {
        countSource = [&list] { return list.Count(); };
        Refill();
    }
    void Refill(); // after the source has changed; nothing is selected then
    void AddItem(const std::string& text);

    void SetSelectedIndex(int32_t index); // only that row; none below 0
    int32_t GetSelectedIndex() const;     // or one of the constants above
    void SetValue(int32_t value) override { SetSelectedIndex(value); }
    int32_t GetValue() const override { return GetSelectedIndex(); }
    void SelectItem(int32_t index, bool on); // and scrolls it to the top
    bool IsItemSelected(int32_t index) const;

    void OnItemNotify(const DRAWITEMSTRUCT& request);

    // What the callback is to draw.
    struct Row {
        DeviceContext dc = nullptr;
        IntRect rect; // in the list's client area
        int32_t index = 0;
        bool isSelected = false;
    } row;
    bool doubleClicked = false; // set before such a hit; the dialog clears it

private:
    int32_t SourceCount() const { return countSource ? countSource() : 0; }

    std::function<int32_t()> countSource;
};
