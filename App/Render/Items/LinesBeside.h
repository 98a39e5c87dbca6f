#pragma once

#include "App/System/OwningList.h"

class PaintAttributeTable;
class RenderItem;

// The seam of a turned solid, or a cut that nobody sees, may run so close to an outline that the face between them is
// narrower than a pixel, or than the stroke, which is masked to its face. This gives the face on the other side what is
// missing there; and so where a curved face goes on in another, or in a flat one.
// Runs inside a FailureTrap, before the items become art.
void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes);
