#pragma once

#include "Platform/Gdi/Surface.h"

// The picture of one of the system's icons; without pixels when there is none of that number.
IconPicture DrawSystemIcon(int number);
