#pragma once

#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/Screen/WindowProperty.h"

#include <X11/Xlib.h>
#include <array>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>

// The messages and the selection of the X drag-and-drop protocol, for one window. The library that made the window
// would answer drags itself, so other programs are told to write to the selection's window instead.
class DragLine {
public:
    static constexpr long kVersion = 5;
    static constexpr size_t kTypesInMessage = 3; // any more are in a property of the source's window

    // `wake` is called from another thread when a message has come. The scale is that of the program's picture, and
    // may change.
    DragLine(Display* display, Window window, const int32_t& scale, std::function<void()> wake);

    // Turns the messages of other programs' drags into events (DragLineIncoming.cpp).
    std::vector<ScreenEvent> TakeEvents();
    std::unique_ptr<OutgoingDrag> StartDrag(const std::vector<std::string>& types, // DragLineOutgoing.cpp
                                            OutgoingDrag::Renderer render);

private:
    class Incoming;
    class Outgoing;

    Atom AtomOf(const std::string& name) const { return XInternAtom(display, name.c_str(), False); }
    bool Is(const DesktopMessage& message, const char* name) const { return message.kind == AtomOf(name); }
    void Send(Window to, Window about, const char* name, const std::array<long, 5>& words) const;
    std::vector<unsigned long> Words(Window of, const char* property) const { return WordsOf(display, of, property); }
    void SetWords(Window of, const char* property, Atom type, const std::vector<unsigned long>& words) const;
    std::string AwaitRendering(const std::string& type); // on the selection's thread: the program has only one

    Display* const display;
    const Window window;
    const int32_t& scale;
    std::shared_ptr<Incoming> incoming;

    // Shared with the selection's thread
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<DesktopMessage> messages;
    bool isServing = false;            // an outgoing drag answers questions
    std::optional<std::string> wanted; // the type that another program waits for
    std::string rendered;

    DesktopClipboard selection; // the last, so that its thread ends first
};
