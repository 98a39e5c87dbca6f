#pragma once

#include <cstdint>

class Art;
class PaintAttribute;
class PaintAttributeTable;

// Which of kArtStroked, kArtFilled and kArtHasWidth art has that is painted like this.
uint32_t PaintFlagsOf(const PaintAttribute& paint);
// Gives the object the flags of an attribute; a mask, of which files hold only the outline, is never painted. Without a
// table it keeps its own.
void FollowPaint(Art& art, const PaintAttributeTable* attributes, int32_t index);
