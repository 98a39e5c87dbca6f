#pragma once

#include "App/System/OwningList.h"

class PaintAttributeTable;
class RenderItem;

// The seam of a turned solid, or a cut that nobody sees, may run so close to an outline that the face between them is
// narrower than the stroke, which is masked to its face. This gives the face on the other side what is missing there.
// Runs inside a FailureTrap, before the items become art.
void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes);
