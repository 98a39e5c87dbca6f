#pragma once

#include "Platform/Screen/PlatformScreen.h"

#include <array>
#include <memory>

// What another program has sent to the window of a selection.
struct DesktopMessage {
    unsigned long kind = 0; // an atom, or what the selection itself has to tell
    std::array<long, 5> words = {};
};

constexpr unsigned long kOwnerEnded = 0, kOwnerIsNew = ~0ul,
                        kAnswerIsLate = ~1ul; // to a question that was given up

// What the desktop's programs copy and paste. It has a connection and a thread of its own, so that other programs get
// what they ask for while this one computes, and this one does not wait long for one that hangs.
class DesktopClipboard {
public:
    using Listener = std::function<void(const DesktopMessage&)>; // is called on that thread

    // Needs a display. Drags carry their data in a selection of another name.
    explicit DesktopClipboard(const char* selection = "CLIPBOARD", Listener listener = {});
    ~DesktopClipboard();

    // The calls of PlatformScreen.
    void Offer(std::vector<ClipboardItem> items);
    uint32_t Number();
    std::vector<std::string> Types();
    bool IsSilent();
    std::string Data(const std::string& type, const PlatformScreen::GivenUp& isGivenUp = {});

    unsigned long WindowId() const; // 0 without a display
    // Anew, of whoever had the selection at that time of the display, and whether it lists the type or not.
    std::string Fetch(const std::string& type, uint32_t time);

private:
    class Connection;
    std::unique_ptr<Connection> connection;
};

// Text has this type here; the other names that programs have for it are known.
inline const std::string kTextType = "text/plain;charset=utf-8";
