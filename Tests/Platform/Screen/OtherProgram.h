/*
 * Plays a second X client with a connection and a window of its own, for tests of selections and
 * messages. As an owner it calls Own, awaits a SelectionRequest and answers with Write and then
 * Notify; as a receiver it calls Ask and then Take. All waiting goes through Await, which reads
 * the connection's single queue of events.
 */
#pragma once

#include <X11/Xlib.h>
#include <algorithm>
#include <array>
#include <chrono>
#include <string>
#include <thread>

// Another program of the desktop, as plain as the protocol allows.
class OtherProgram {
public:
    OtherProgram()
        : display(XOpenDisplay(nullptr)),
          window(XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0))
    {
        // Take learns of each further piece by a PropertyNotify on this window.
        XSelectInput(display, window, PropertyChangeMask);
    }
    // Closing the connection also destroys the window and gives up the selections it owns.
    ~OtherProgram() { XCloseDisplay(display); }

    Atom AtomOf(const char* name) const { return XInternAtom(display, name, False); }

    void Own(const char* selection)
    {
        XSetSelectionOwner(display, AtomOf(selection), window, CurrentTime);
        // Waits until the server has handled the change, so that who asks next already finds this
        // owner.
        XSync(display, False);
    }

    void Tell(Window to, const char* message, const std::array<long, 5>& words)
    {
        XEvent event = {};
        event.xclient.type = ClientMessage;
        event.xclient.window = to;
        event.xclient.message_type = AtomOf(message);
        // Words of format 32 are passed as longs in Xlib, even where a long has 64 bits.
        event.xclient.format = 32;
        std::ranges::copy(words, event.xclient.data.l);
        // Without an event mask the message goes to the client that made the window.
        XSendEvent(display, to, False, NoEventMask, &event);
        XSync(display, False);
    }

    void Ask(const char* selection, const char* target)
    {
        XConvertSelection(display, AtomOf(selection), AtomOf(target), AtomOf("ANSWER"), window, CurrentTime);
        XFlush(display);
    }

    // One of type 0 when none comes for so long that none will.
    XEvent Await(int type)
    {
        // 2000 waits of 10 milliseconds, so about 20 seconds at most.
        for (int waits = 0; waits < 2000; ++waits) {
            while (XPending(display)) {
                XEvent event;
                XNextEvent(display, &event);
                // Events of other types are dropped on the way: who needs two kinds has to await
                // them in the order they come.
                if (event.type == type)
                    return event;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return {};
    }

    // The data of an answer, in pieces or not.
    std::string Take()
    {
        const Atom property = Await(SelectionNotify).xselection.property;
        std::string data;
        // No property means a refusal, or no answer at all. Taking the INCR property also deletes
        // it, which asks the owner for the first piece.
        if (!property || TakeProperty(property, data) != AtomOf("INCR"))
            return data;
        // Starts at 1 because data is still empty: 0 would end the loop before the first piece.
        for (size_t before = 1; before != data.size();) { // until an empty piece
            // Passes over the deletions made by TakeProperty itself. An event of type 0 has state
            // 0, which is PropertyNewValue, so a silent owner ends the loop too.
            while (Await(PropertyNotify).xproperty.state != PropertyNewValue) {
            }
            before = data.size();
            TakeProperty(property, data);
        }
        return data;
    }

    // The count is in units of the given bits, not in bytes; for 32 bits the data has to be an
    // array of longs.
    void Write(const XSelectionRequestEvent& to, Atom type, int bits, const void* data, size_t count)
    {
        XChangeProperty(display, to.requestor, to.property, type, bits, PropModeReplace,
                        static_cast<const unsigned char*>(data), static_cast<int>(count));
        XFlush(display);
    }

    void Notify(const XSelectionRequestEvent& to)
    {
        XEvent answer = {};
        // Repeats the request's property, which tells the receiver where the data is; Write has to
        // come before.
        answer.xselection = {SelectionNotify, 0,         True,        display, to.requestor,
                             to.selection,    to.target, to.property, to.time};
        XSendEvent(display, to.requestor, False, 0, &answer);
        XFlush(display);
    }

    // Declared before window, whose initializer already needs the connection.
    Display* const display;
    const Window window;

private:
    Atom TakeProperty(Atom property, std::string& data)
    {
        Atom type = 0;
        int bits = 0;
        unsigned long count = 0, rest = 0;
        unsigned char* bytes = nullptr;
        // Deletes what it reads; for an owner that sends in pieces this is the sign to write the
        // next one.
        XGetWindowProperty(display, window, property, 0, 1 << 28, True, AnyPropertyType, &type, &bits, &count, &rest,
                           &bytes);
        // The size announced with INCR has 32 bits and is thus kept out of the data.
        if (bytes && bits == 8)
            data.append(reinterpret_cast<char*>(bytes), count);
        XFree(bytes);
        return type;
    }
};
