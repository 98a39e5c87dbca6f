#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Dialog/Objects/ObjectTree.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Platform/Gdi/DeviceContexts.h"

// The objects of the current window as an outline, in which they are selected, hidden, locked, renamed and dragged.
// The rows are listed afresh for each use, so that none can outlive its object.
class ObjectsPalette final : public Dialog, private DragList {
public:
    // Pixels, in the list
    static constexpr int32_t kLockColumn = 15, kNameSeparator = 30, kNameColumn = 35, kHeaderLine = 17, kRowsTop = 21;
    static constexpr int32_t kRowHeight = 18, kIndent = 16, kTriangleWidth = 9, kNameOffset = 15, kMarkWidth = 21;

    static void Show(Application* owner); // or hides it
    static void Refresh();

    explicit ObjectsPalette(Application* owner) : Dialog(owner, true) {}

    uint16_t GetResourceId() const override;
    int PaletteIndex() const override;
    bool OnCreate() override;
    bool OnSize(int32_t width, int32_t height) override;
    void OnRectChanged(const IntRect& rect) override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool Help() override;
    void CommandDone(Command& command) override;
    void SelectionChanged(Window*) override { Reload(); }
    void DocumentChanged() override;

private:
    BaseObject* Root(); // null without a window
    std::vector<ObjectRow> Rows();
    int FirstShownRow() const;
    int RowAt(int32_t y) const;
    int32_t MarksLeft() const;
    static int32_t NameLeft(const ObjectRow& row) { return kNameColumn + row.depth * kIndent + kNameOffset; }
    IntRect LabelRect(const ObjectRow& row, int index) const;
    void Layout();
    void Reload();

    // ObjectsPaletteRows.cpp
    void DrawList(DeviceContext dc, const PixelRect& area);
    void DrawRow(DeviceContext dc, const ObjectRow& row, int index);
    void DrawDropMark(DeviceContext dc, const IntRect& label);

    // ObjectsPalettePresses.cpp
    CommandTarget Edited();
    void Run(Command* command);
    void Press(const IntPoint& point);
    bool TrackDoubleClick(const IntPoint& point);
    void HeaderClick(int32_t x);
    void StateClick(BaseObject& object, int32_t x);
    void EditColumnClick(BaseObject& object, int editor, bool isDouble);
    void NameClick(BaseObject& object, const IntPoint& point);
    void DeselectAll();
    void SelectAlone(BaseObject& object);
    void SelectRange(BaseObject& last);
    void BeginRename(BaseObject& object, const IntRect& label);
    void EndRename();
    void CancelRename();

    // ObjectsPaletteDragging.cpp
    ViewWindow* ShownWindow() override;
    IntRect SelectedRowsRect() override;
    void DrawDragFeedback(DragMessage message, const IntPoint& onScreen, uint32_t keys) override;
    Target GetDropTarget() override { return dropTarget; }
    void ActivateForDrop() override { ReleaseToApplication(); }
    Target TargetAt(int32_t y);

    const Window* listedWindow = nullptr;      // only ever compared
    const BaseObject* anchorObject = nullptr;  // likewise; where a range begins
    const BaseObject* renamedObject = nullptr; // likewise
    uint32_t lastPressTime = 0;
    IntPoint lastPress;

    DragDropHelper dragDrop{static_cast<DragList&>(*this)};
    Target dropTarget;
    bool showsDropMark = false;
};
