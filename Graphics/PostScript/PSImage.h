#pragma once

#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/PostScript/PSWriter.h"

// Writes a gray, RGB or CMYK image, without its alpha; others leave no trace. Where it is not known whether the printer
// has colours, a gray and a coloured version are written, of which it skips one. A gray image can be a mask instead,
// through whose dark pixels the printer's colour is painted.
void WritePSImage(PSWriter& writer, const PVXImageRecord& image, const PVXMatrix& toDevice, bool isMask);
