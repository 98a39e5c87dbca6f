#pragma once

#include "App/System/OwningList.h"

class PaintAttributeTable;
class RenderItem;

// A stroke lies on the inside of its line, and is masked to its face. Near a side without a stroke, as the seam of a
// turned solid, it may be wider than the face: then it goes on in the next one, and from there in others, as far as it
// reaches. This gives them the lines that they need for it. A common mask for all faces of a surface would not do:
// where the surface hides a part of itself, the outline would show on both sides of the line. Runs inside a
// FailureTrap, before the items become art.
void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes);
