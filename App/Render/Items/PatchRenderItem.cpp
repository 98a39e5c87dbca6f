#include "App/Render/Items/PatchRenderItem.h"

PatchRenderItem* PatchRenderItem::Clone() const
{
    std::unique_ptr<PatchRenderItem> copy(new PatchRenderItem(nullptr));
    CopyShapeTo(*copy);
    return copy.release();
}
