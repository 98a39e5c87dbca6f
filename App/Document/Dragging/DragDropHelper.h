#pragma once

#include "App/Document/Dragging/DragList.h"
#include "Platform/Shell/Exchange/Ole.h"

#include <memory>
#include <optional>
#include <span>

class Command;
class InWindowDrag;

// Lets a window's selection be dragged, within it, to other windows and to other programs, and takes what is dropped
// on it. The window of a document, that of an object and the list of objects each have one.
class DragDropHelper {
public:
    explicit DragDropHelper(ViewWindow& window);
    explicit DragDropHelper(DragList& list);
    ~DragDropHelper();
    DragDropHelper(const DragDropHelper&) = delete;
    DragDropHelper& operator=(const DragDropHelper&) = delete;

    bool Register(WindowHandle viewOrList); // takes drops there for as long as it exists

    // From the press, in content coordinates or those of the list, until the drop. When that is in the view itself, the
    // answer is the command that moves or copies the selection, which the caller runs. The depth is that of what was
    // hit in a scene.
    Command* StartDrag(const IntPoint& press, float pressDepth = 0, bool depthOnly = false);

    // --- For its DropTarget (DragDropHelperTarget.cpp). Points are on the screen, keys are MK_...

    // Chooses the first of the formats that it takes, and answers the effect.
    uint32_t DropTargetDragOver(uint32_t keys, std::span<const uint16_t> offered, uint16_t& chosen) const;
    void OnDragMessage(DragMessage message, const IntPoint& point);
    uint32_t DropTargetDrop(const IntPoint& point, uint32_t keys, uint16_t format, IDataObject& data); // the effect

private:
    ViewWindow* ShownWindow() const { return list ? list->ShownWindow() : view; }
    bool IsSource() const { return source == this; }
    IntRect SelectionRect() const;
    void* RenderDragFormat(uint16_t format);
    void EndDrag();
    void DrawDropRect(const std::optional<IntRect>& rect); // in place of the one before
    bool Paste(const IntPoint& point, uint16_t format, IDataObject& data);

    static inline DragDropHelper* source = nullptr; // of the drag that is going on; null for another program's

    ViewWindow* const view = nullptr; // one of the two
    DragList* const list = nullptr;
    WindowHandle registered = nullptr;
    std::optional<IntRect> dropRect; // that is drawn

    // As the source
    IntPoint pressOffset; // from the centre of the selection
    std::unique_ptr<InWindowDrag> tracking;
    Command* commit = nullptr;
};
