#pragma once

#include "App/Framework/Controls/DialogItem.h"
#include "App/Framework/Windows/Window.h"

#include <memory>
#include <vector>

class NumericEditControl;

// A dialog, palette or bar, made from the template that GetResourceId names. It knows its controls by their ids, which
// run from 1 without a gap, and hears what the user does with them through ItemHit.
//
// A subclass that sets `modal` runs to its end within Create. A dialog without a parent of its own joins the
// application's windows; a modal one is then deleted as it ends, so its results must lie elsewhere by that time.
class Dialog : public Window {
public:
    static constexpr int kOkItem = 1, kCancelItem = 2;

    Dialog(Application* owner, bool floating); // a floating one is a palette
    ~Dialog() override;

    // --- Life. OnCreate is called once the items exist.

    bool Create(WindowHandle parent = nullptr) override;
    uint16_t GetResourceId() const override;
    bool Close() override; // hides it
    bool IsFloating() const { return floating; }
    virtual bool IsProgressDialog() const { return false; }

    // --- What subclasses decide

    // A click, a key in a field, another entry of a list, the end of a drag. The point is the pointer's, in the client
    // area. True ends a modal dialog, unless it answers a key.
    virtual bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags);
    // Called when a field is left. False when its text is no number; it has the focus again then.
    virtual bool ValidateFocusedField();
    virtual bool Help(); // for F1 in a modal dialog, and for a click in help mode
    virtual void FocusArrived() {}
    virtual IntPoint GetSavedPosition() const; // (0, 0): none

    // --- Items, by their numbers (DialogItems.cpp). Numbers that none has are passed over.

    DialogItem* GetItem(int item) const;
    template<class Kind>
    Kind& ItemAs(int item) const // of one that the template is known to have
    {
        return static_cast<Kind&>(*GetItem(item));
    }
    int ItemCount() const { return static_cast<int>(items.size()); }
    void InvalidateItem(int item);
    void EnableItem(int item, bool on);
    void ShowItem(int item, bool on);
    // When it is the focused field, its length must be from 1 to 1000 points; otherwise the user gets that RangeString,
    // the field gets the limit, and the answer is false.
    bool GetItemValueChecked(int item, int message);
    void UnitsChanged(int32_t unit) override; // before the preferences take it

    // --- The focus (DialogFocus.cpp)

    void FocusItem(int item, bool on); // a field's text becomes selected
    void GoToItem(int item);           // likewise, unless the field that is left does not pass its check
    bool IsFocusedField(int item) const;
    static NumericEditControl* FocusedEditField(); // of any dialog
    static void ClearFocusedField();

    bool HasFocus() override;
    bool CanTakeFocus() override;
    bool TakeFocus() override;
    bool LoseFocus() override;
    void Activate(const EventRecord& /*event*/) override { TakeFocus(); }
    virtual void ReleaseFocus() { LoseFocus(); }
    virtual void ReleaseToApplication(); // the keyboard goes back to the current window
    virtual void ShowDefaultItem(bool show);

    bool DoMenuCommand(int16_t id) override; // those of the Edit menu, on the focused field
    void EnableMenuCommands(Menu& /*menu*/) override {}

    // --- Messages (DialogMessages.cpp). The first procedure sees them all, and passes on to the second.

    LRESULT WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) override;
    virtual bool DialogProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    RgbaColor GetBackColor() const override;
    void OnRectChanged(const IntRect& rect) override;

protected:
    void PostClose(); // it ends when the message that is being handled is done with

    bool finished = false;
    int32_t lastUnit = -1; // that the fields were converted to
    int defaultItem = 0;
    int fontKind;

private:
    static LRESULT ClassProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    static intptr_t ForwardToDialogProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    bool Initialize();
    void Settle();
    void End();

    void SubstituteCustomControls();
    std::unique_ptr<DialogItem> WrapControl(WindowHandle child);
    bool WrapControls();
    NumericEditControl* GetField(int item) const; // null for other items
    void ForgetField(int item);
    void Remember(NumericEditControl& field);
    bool OwnsFocusedField() const;

    void OnCloseBox();
    bool ExplainInHelpMode();
    bool Hit(int item);
    // These answer whether it is a hit.
    bool OnNotification(DialogItem& item, uint32_t code, LPARAM lParam);
    bool OnScroll(DialogItem& item, uint32_t code, int32_t position);
    void OnFieldNotification(NumericEditControl& field, uint32_t code);

    std::vector<std::unique_ptr<DialogItem>> items;
    WindowHandle explicitParent = nullptr;
    bool floating;
    bool hasEditFields = false;
};

// Creates a new dialog, which may be null. After a failure it is deleted, and the user has been told.
bool RunDialog(Dialog* dialog, WindowHandle parent = nullptr);
