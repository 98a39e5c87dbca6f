#pragma once

#include "Platform/Kernel/PixelRect.h"

#include <string>
#include <sys/types.h>
#include <vector>

// An X server of the test's own without a monitor; DISPLAY names it until it ends.
class VirtualDisplay {
public:
    explicit VirtualDisplay(PixelSize size = {1280, 1024});
    ~VirtualDisplay();

    bool IsRunning() const { return server > 0; }
    // As if the user did it: xdotool's commands, such as "mousemove 10 20 click 1 key ctrl+s". False when it fails.
    bool Do(const std::string& actions) const;
    bool StartWindowManager() const; // which ends with the display
    // As `setxkbmap` takes them ("us,de"), and which of them is switched on, from 0.
    void SetKeyboard(const std::string& layouts, uint32_t current = 0) const;
    // As if it were made up of these.
    void SetMonitors(const std::vector<PixelRect>& monitors) const;
    // A setting of the desktop, as a line of its resource database.
    void SetResource(const std::string& line) const;
    // What the user sees there, 0x00rrggbb.
    uint32_t PixelAt(PixelPoint point) const;

private:
    pid_t server = 0;
    std::string before; // of DISPLAY
};

// Runs a command line and answers what it prints.
std::string OutputOf(const std::string& command);
