#pragma once

#include "App/Geometry/IntRect.h"
#include "Platform/User/Windows/Windows.h"

#include <functional>
#include <string>

enum DialogItemKind {
    kItemOther = 0,
    kItemButton = 1,
    kItemCheckBox = 2,
    kItemText = 3,
    kItemField = 4,
    kItemFrame = 5,
    kItemRadioButton = 6,
    kItemRange = 7, // a scroll bar, a slider, a trackbar or a progress bar
    kItemIcon = 9,
    kItemPicture = 10,
    kItemPopup = 13,
    kItemList = 14,
    kItemGrowBox = 15,
};

enum DialogItemFlags : uint32_t {
    kItemVisible = 0x1,
    kItemEnabled = 0x2,
    kItemMarked = 0x4, // for the dialog's own use
    kItemIsDefault = 0x8,

    // What a field holds; its dialog sets them. With none of the first three it is text.
    kFieldInteger = 0x40,
    kFieldReal = 0x80,
    kFieldHasUnit = 0x200,   // a length, shown in the user's unit
    kFieldInPoints = 0x2000, // and always in points
    kFieldNumeric = kFieldInteger | kFieldReal | kFieldHasUnit,
};

// One control of a dialog. Any item can be asked for a value, a range or a text: those that have none do nothing and
// answer 0.
class DialogItem {
public:
    DialogItem() = default;
    DialogItem(const DialogItem&) = delete;
    DialogItem& operator=(const DialogItem&) = delete;
    virtual ~DialogItem() = default;

    // --- State

    void SetDefaultFlag() { flags |= kItemIsDefault; }
    void SetMarkFlag() { flags |= kItemMarked; }
    void ClearMarkFlag() { flags &= ~kItemMarked; }
    virtual void Show() {}
    virtual void Hide() {}
    virtual void Enable() {}
    virtual void Disable() {}
    virtual void Focus() {}
    virtual void Unfocus() {}
    virtual void Invalidate() {}

    // --- Whole numbers: a check mark, an entry of a list, a thumb's position

    virtual void SetValue(int32_t /*value*/) {}
    virtual int32_t GetValue() const { return 0; }
    virtual void SetMin(int32_t /*value*/) {}
    virtual int32_t GetMin() const { return 0; }
    virtual void SetMax(int32_t /*value*/) {}
    virtual int32_t GetMax() const { return 0; }

    // --- Real numbers

    virtual void SetPointValue(float /*value*/) {} // these two have lengths in points
    virtual float GetFloat() const { return 0; }
    virtual void SetFloat(float /*value*/, int32_t /*unit*/) {} // and these three as they are shown
    virtual void SetFloatCurrentUnits(float /*value*/) {}
    virtual float GetRawFloat() const { return 0; }
    virtual void SetPrecision(int /*decimals*/) {}
    virtual int GetPrecision() const { return 0; }

    // --- Text

    virtual void SetText(const std::string& /*text*/) {}
    virtual std::string GetText() const { return {}; }
    virtual void SetMaxLength(int /*length*/) {}
    virtual int GetMaxLength() const { return 0; }
    virtual void SetFont(int /*kind*/) {} // a UIFontKind
    virtual int GetFont() const { return 0; }
    virtual void SetAlignment(int /*alignment*/) {} // a TextAlignment
    virtual int GetAlignment() const { return 0; }
    virtual void Cut() {}
    virtual void Copy() {}
    virtual void Paste() {}
    virtual void Clear() {}

    // --- The entries of a drop-down list, from a menu of the resources

    virtual void SetMenu(int /*id*/) {}
    virtual int GetMenu() const { return 0; }

    // --- Place, in the dialog's client area

    virtual IntRect GetRect() const { return rect; }
    virtual void SetRect(const IntRect& to) { rect = to; }
    virtual void MoveTo(int32_t /*left*/, int32_t /*top*/, int32_t /*width*/, int32_t /*height*/) {}
    virtual void SetPosition(int32_t /*x*/, int32_t /*y*/) {}

    void RunCallback()
    {
        if (callback)
            callback(*this);
    }

    uint32_t flags = kItemVisible | kItemEnabled;
    WindowHandle window = nullptr;
    DialogItemKind kind = kItemOther;
    // Of a range: hears each value that the user gives it, also during a drag. Of a list: draws a row.
    std::function<void(DialogItem&)> callback;

private:
    IntRect rect; // of an item without a window
};
