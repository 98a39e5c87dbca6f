#pragma once

#include "Platform/User/Dialogs/Dialogs.h"

#include <string>

// Builds dialog templates as the resource compiler writes them. Places are in dialog units.
class DialogSource {
public:
    explicit DialogSource(PixelSize size, uint32_t style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME,
                          uint32_t exStyle = 0);

    // Visible and with a Tab stop, unless a style is added or taken away.
    DialogSource& Add(const char* className, int32_t id, const PixelRect& place, const char* text = "",
                      uint32_t style = WS_TABSTOP);
    const void* Data(); // valid until the next control is added

    std::string className; // the dialog's own; that of the system's dialogs when it is empty

private:
    PixelSize size;
    uint32_t style, exStyle;
    uint16_t count = 0;
    std::string controls, all;
};
