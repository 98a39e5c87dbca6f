#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Dialog/FloatingPalette.h"
#include "App/Dialog/Objects/ObjectTree.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "Platform/Gdi/DeviceContexts.h"

#include <map>

// The objects of the current window as an outline, in which they are selected, hidden, locked, renamed and dragged.
// The rows are listed afresh for each use, so that none can outlive its object.
class ObjectsPalette final : public FloatingPalette, private DragList {
public:
    // Pixels, in the list
    static constexpr int32_t kLockColumn = 15, kNameSeparator = 30, kNameColumn = 35, kHeaderLine = 17, kRowsTop = 21;
    static constexpr int32_t kTriangleWidth = 9, kNameOffset = 15, kMarkWidth = 21;

    static void Show(Application* owner);         // or hides it
    static void Refresh();                        // after the window's title or all its objects have changed
    static void GoOnRenaming(WindowHandle field); // after a shortcut that was pressed in it, if it was for renaming

    static constexpr PaletteNumber kIndex = kObjectsPalette;

    explicit ObjectsPalette(Application* owner);

    bool OnCreate() override;
    bool OnSize(int32_t width, int32_t height) override;
    void OnRectChanged(const IntRect& rect) override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override; // ends a renaming
    void CommandDone(Command& command) override;
    void SelectionChanged(Window*) override { RebuildRows(); }
    void DocumentChanged() override;

    int32_t RowHeight() const { return rowHeight; }
    int FirstShownRow() const;

private:
    void Open() override;
    BaseObject* Root(); // null without a window
    std::vector<ObjectRow> Rows();
    int RowAt(int32_t y) const;
    int32_t RowTop(int index) const { return kRowsTop + (index - FirstShownRow()) * rowHeight; }
    int32_t MarksLeft() const;
    int32_t NameLeft(const ObjectRow& row) const { return kNameColumn + row.depth * indentStep + kNameOffset; }
    IntRect LabelRect(const ObjectRow& row, int index) const;
    void InitMetrics();
    void Layout();
    void RebuildRows();
    void ScrollChanged();
    void NoteFirstShown(const std::vector<ObjectRow>& rows);

    // ObjectsPaletteRows.cpp
    void DrawList(DeviceContext dc, const PixelRect& area);
    void DrawRow(DeviceContext dc, const ObjectRow& row, int index);
    void DrawKindMarks(DeviceContext dc, const BaseObject& object, int32_t rowBottom) const;
    void DrawDropMark(DeviceContext dc, const IntRect& label);
    void RepaintNow();

    // ObjectsPalettePresses.cpp
    CommandTarget Edited();
    void Run(Command* command);
    void Press(const IntPoint& point);
    bool TrackDoubleClick(const IntPoint& point);
    bool IsAnyObject(bool (BaseObject::*test)() const);
    void HeaderClick(int32_t x);
    void StateClick(BaseObject& object, int32_t x);
    void EditColumnClick(BaseObject& object, int editor, bool isDouble);
    void NameClick(BaseObject& object, const IntPoint& point);
    void DeselectAll();
    void SelectAlone(BaseObject& object);
    void SelectRange(BaseObject& last);
    void BeginRename(BaseObject& object, const IntRect& label);
    void ShowNameField(const BaseObject& object, const IntRect& label);
    void EndRename();
    void CancelRename();

    // ObjectsPaletteDragging.cpp
    ViewWindow* ShownWindow() override;
    IntRect SelectedRowsBounds() override;
    void RowDragFeedback(DragMessage message, const IntPoint& onScreen) override;
    Target GetDropTarget() override { return dropTarget; }
    void ActivateForDrop() override { ReleaseToApplication(); }
    enum PartOfRow { kTopEdge, kUpperHalf, kLowerHalf };
    PartOfRow RowPart(int32_t offset) const; // from the row's top
    void StartRowDrag(const IntPoint& press);
    void TrackDropTarget(int32_t y);
    void ClearDropTarget() { dropTarget = {}; }

    IntRect savedRect;                     // of the last run, until it is first shown
    int32_t rowHeight = 0, indentStep = 0; // pixels, by the font

    struct Scrolled {
        int firstRow = 0;
        const BaseObject* firstObject = nullptr; // of that row; null for the first of all
    };

    // These are only ever compared.
    const Window* targetWindow = nullptr;
    std::map<const Window*, Scrolled> scrolled; // by window, to which the user may come back
    const BaseObject* anchorObject = nullptr;   // where a range begins
    const BaseObject* renamedObject = nullptr;
    const BaseObject* lastRenamedObject = nullptr;
    const BaseObject* openingObject = nullptr; // while its mark is shown pressed
    int openingEditor = 0;

    uint32_t lastPressTime = 0;
    IntPoint lastPress;

    DragDropHelper dragDrop{static_cast<DragList&>(*this)};
    Target dropTarget;
    bool showsDropMark = false;
};
