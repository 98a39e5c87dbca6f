/*
 * Connects one window to the X drag-and-drop protocol. The selection's thread queues each message
 * under the mutex, then wakes a waiting drag and calls `wake`; Send and SetWords write to other
 * windows and flush at once.
 */
#include "Platform/Screen/DragLine.h"

#include <X11/Xatom.h>
#include <algorithm>

DragLine::DragLine(Display* display, Window window, const int32_t& scale, std::function<void()> wake)
    : display(display),
      window(window),
      scale(scale),
      selection("XdndSelection", [this, wake = std::move(wake)](const DesktopMessage& message) {
          {
              const std::lock_guard lock(mutex);
              messages.push_back(message);
          }
          changed.notify_all();
          wake();
      })
{
    const Window proxy = selection.WindowId();
    if (!proxy)
        return;
    // The proxy names itself as well, because senders check for that before they use it: a stale
    // window number would not pass.
    for (const Window marked : {proxy, window}) {
        SetWords(marked, "XdndProxy", XA_WINDOW, {proxy});
        SetWords(marked, "XdndAware", XA_ATOM, {kVersion});
    }
}

void DragLine::Send(Window to, Window about, const char* name, const std::array<long, 5>& words) const
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    // With a proxy, the message goes to one window but names the other, which the drag is over.
    event.xclient.window = about;
    event.xclient.message_type = AtomOf(name);
    event.xclient.format = 32;
    std::ranges::copy(words, event.xclient.data.l);
    XSendEvent(display, to, False, NoEventMask, &event);
    XFlush(display);
}

void DragLine::SetWords(Window of, const char* property, Atom type, const std::vector<unsigned long>& words) const
{
    XChangeProperty(display, of, AtomOf(property), type, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(words.data()), static_cast<int>(words.size()));
    XFlush(display);
}
