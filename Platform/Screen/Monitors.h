#pragma once

#include "Platform/Kernel/PixelRect.h"

typedef struct _XDisplay Display;

// One of the monitors that make up the display.
struct Monitor {
    PixelRect area;     // on the whole display, without the desktop's panels
    double density = 0; // dots per inch, as the user has set it, else as it says itself; 0 when nobody knows

    // How many of its pixels are one of the program's, across and down. A dense monitor on which too little of the
    // program would have room gets smaller ones.
    int32_t Scale() const;
};

// As they are now: the user may plug one in or turn it at any time. The one at that place, else the first.
Monitor MonitorAt(Display* display, PixelPoint point);

// The type of the display's event that tells of another arrangement; -1 for none.
int MonitorsChangedEvent(Display* display);
