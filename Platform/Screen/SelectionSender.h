#pragma once

#include "Platform/Screen/PlatformScreen.h"

#include <X11/Xlib.h>
#include <list>

// Gives other programs what this one offers in a selection. What is large travels in pieces.
class SelectionSender {
public:
    explicit SelectionSender(Display* display) : display(display) {}

    void Answer(const XSelectionRequestEvent& request, std::vector<ClipboardItem>* offered); // null: nothing
    // A window that takes pieces is ready for the next one, or gone.
    void Take(const XEvent& event);

private:
    struct Transfer {
        Window window;
        Atom property, type;
        std::string data;
        size_t sent = 0;
    };
    // Where an answer goes.
    struct Place {
        Window window;
        Atom property;
    };

    Atom AtomOf(const std::string& name) const { return XInternAtom(display, name.c_str(), False); }
    std::vector<Atom> TargetsOf(const std::vector<ClipboardItem>& offered) const;
    bool Provide(Atom target, const Place& place, std::vector<ClipboardItem>& offered);
    bool ProvideSeveral(const Place& place, std::vector<ClipboardItem>& offered);
    bool ProvideText(Atom target, const Place& place, ClipboardItem& text);
    void WriteAtoms(const Place& place, Atom type, const std::vector<Atom>& atoms) const;
    bool Send(const Place& place, Atom type, const std::string& data);
    void SendNextPiece(Transfer& transfer) const;

    Display* const display;
    std::list<Transfer> transfers;
};
