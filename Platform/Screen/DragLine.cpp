#include "Platform/Screen/DragLine.h"

#include <X11/Xatom.h>
#include <algorithm>

DragLine::DragLine(Display* display, Window window, int32_t scale, std::function<void()> wake)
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
    for (const Window marked : {proxy, window}) {
        SetWords(marked, "XdndProxy", XA_WINDOW, {proxy});
        SetWords(marked, "XdndAware", XA_ATOM, {kVersion});
    }
}

void DragLine::Send(Window to, Window about, const char* name, const std::array<long, 5>& words) const
{
    XEvent event = {};
    event.xclient.type = ClientMessage;
    event.xclient.window = about;
    event.xclient.message_type = AtomOf(name);
    event.xclient.format = 32;
    std::ranges::copy(words, event.xclient.data.l);
    XSendEvent(display, to, False, NoEventMask, &event);
    XFlush(display);
}

std::vector<unsigned long> DragLine::Words(Window of, const char* property) const
{
    constexpr long kMostWords = 1024;
    Atom type = 0;
    int bits = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, of, AtomOf(property), 0, kMostWords, False, AnyPropertyType, &type, &bits, &count,
                       &rest, &data);
    if (!data)
        return {};
    const auto* const first = reinterpret_cast<const unsigned long*>(data);
    std::vector<unsigned long> words(first, first + (bits == 32 ? count : 0));
    XFree(data);
    return words;
}

void DragLine::SetWords(Window of, const char* property, Atom type, const std::vector<unsigned long>& words) const
{
    XChangeProperty(display, of, AtomOf(property), type, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(words.data()), static_cast<int>(words.size()));
    XFlush(display);
}
