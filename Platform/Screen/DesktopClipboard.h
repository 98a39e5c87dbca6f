#pragma once

#include "Platform/Screen/PlatformScreen.h"

#include <memory>

// What the desktop's programs copy and paste. It has a connection and a thread of its own, so that other programs get
// what they ask for while this one computes, and this one does not wait long for one that hangs.
class DesktopClipboard {
public:
    DesktopClipboard(); // needs a display
    ~DesktopClipboard();

    // The calls of PlatformScreen.
    void Offer(std::vector<ClipboardItem> items);
    uint32_t Number();
    std::vector<std::string> Types();
    std::string Data(const std::string& type);

private:
    class Connection;
    std::unique_ptr<Connection> connection;
};

// Text has this type here; the other names that programs have for it are known.
inline const std::string kTextType = "text/plain;charset=utf-8";
