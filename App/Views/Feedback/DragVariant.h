#pragma once

#include <cstdint>

// Shows by the cursor and by the name in the info bar what the keys make of a drag. Answers the tool that is named.
int32_t ShowDragVariant(bool isConstrained, bool copies, int32_t plainTool);
