#pragma once

#include "Graphics/Ports/PVXShowRecord.h"

// Text for PostScript printers, as outlines in the output's device space: they need no font, and print what was seen.
// These are the font server's procs of the same names.

void CopyShow(const SBFontServer* server, const PVXShowRecord* record, const PVXMatrix* matrix, PVXPoint* position,
              PVXShowReplayProc* replayProc, void** copy);
void PSShow(const SBFontServer* server, const PVXShowRecord* record, PVXPort* port, const PVXMatrix* matrix,
            PVXPoint* position, PVXPSOutputRecord* output, PVXPSDevice* device, uint8_t* handled);
