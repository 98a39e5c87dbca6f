#pragma once

#include "Platform/Shell/Exchange/Counted.h"

class DragDropHelper;

// What the platform tells of a drag over a window goes to that window's helper, which revokes it before it ends.
class DropTarget final : public Counted<IDropTarget, IID_IDropTarget> {
public:
    explicit DropTarget(DragDropHelper& helper) : helper(helper) {}

    OleResult DragEnter(IDataObject* dragged, uint32_t keys, PixelPoint point, uint32_t* effect) override;
    OleResult DragOver(uint32_t keys, PixelPoint point, uint32_t* effect) override;
    OleResult DragLeave() override;
    OleResult Drop(IDataObject* dropped, uint32_t keys, PixelPoint point, uint32_t* effect) override;

private:
    uint32_t QueryEffect(uint32_t keys);

    DragDropHelper& helper;
    IDataObject* data = nullptr; // the platform keeps it alive until the drag leaves or drops
    uint16_t format = 0;         // that a drop would take
    PixelPoint last;
};
