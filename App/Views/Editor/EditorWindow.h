#pragma once

#include "App/Art/UserInterface.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Rect2D.h"

#include <optional>

class Matrix4;
class Vector3;

// What CenterView brings to the middle. Without contents, or without a selection, it is the pasteboard.
enum CenterTarget { kCenterOnView = 0, kCenterOnScene = 1, kCenterOnSelection = 2, kCenterOnPasteboard = 3 };

// What the window of a document and that of an object have in common: a view type draws their contents, a scene or an
// artwork, and most menu items and tools work on either.
//
// Points and rectangles are in content coordinates. The commands that it answers are the caller's; null is nothing to
// do, or a failure that the user has been told of.
class EditorWindow : public ViewWindow {
public:
    using ViewWindow::ViewWindow;

    // --- The view (EditorWindowView.cpp)
    void SelectViewType(int index);
    void CenterView(int target) override; // a CenterTarget
    void ComputeMargins() override;
    void ViewSizeChanged(int32_t width, int32_t height) override;
    void DrawContents(const IntRect& update, PaintRecord* paint) override;
    int DrawHighlight(const IntRect& rect) override; // into the alpha buffer

    // --- Menus (EditorWindowMenus.cpp)
    bool DoMenuCommand(int16_t id) override;
    void EnableMenuCommands(Menu& menu) override;
    void DocumentSetup() override;

    // --- Commands on the selection (EditorWindowCommands.cpp)
    bool CanTakeSelection() { return GetCommandTarget().HasFreeSelection(); }
    Command* NewClearCommand() override;
    Command* NewSelectAllCommand() override;
    Command* NewDeselectCommand() override;
    Command* NewDuplicateCommand() override;
    Command* NewGroupCommand() override;
    Command* NewUngroupCommand() override;
    Command* NewLockCommand();
    Command* NewLockOthersCommand();
    Command* NewUnlockCommand();
    Command* NewUnlockAllCommand();
    Command* NewAlignCommand();
    Command* NewAlignAlongAxis1Command(); // directions
    Command* NewAlignAlongAxis2Command(); // on an axis
    Command* NewAlignAlongAxis3Command(); // in a plane
    virtual Command* NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate);

    // Makes a command; without memory it tells the user and answers null.
    template<class Kind, class... Arguments>
    Kind* NewCommand(Arguments&&... arguments)
    {
        Kind* const command = new Kind(std::forward<Arguments>(arguments)...);
        if (!command)
            userInterface->NoMemoryAlert();
        return command;
    }

    // --- Tools (EditorWindowTools.cpp)
    void ViewMouseDown(const EventRecord& event) override;
    void AdjustCursor(int32_t x, int32_t y) override;
    int32_t ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers) override;

protected:
    // Where the contents lie, or what is selected of them; nowhere when there is none.
    virtual std::optional<IntRect> GetContentsRect(bool selectedOnly) = 0;
    void ScrollToMiddleOf(int target);
    bool DrawWithViewHandler(const IntRect& update, PaintRecord* paint); // false when the view type has failed
    virtual void DrawOverContents(const IntRect& /*rect*/) {}            // in the alpha buffer

    // A subclass passes on the tools that are not its own.
    virtual Command* UseTool(const EventRecord& event);
    virtual int CursorOfTool(const IntPoint& point);
    virtual int32_t ToolWithAlt(int32_t tool, const IntPoint& point);
    virtual Vector3 PositionAt(const IntPoint& point) const = 0;     // as the info bar shows it
    std::optional<Rect2D> TrackSelectionRect(const IntPoint& start); // on the page; none when it has no area

    DragDropHelper dragDrop{*this};
};
