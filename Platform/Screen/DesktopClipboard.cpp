#include "Platform/Screen/DesktopClipboard.h"

#include "Platform/Kernel/TextCode.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/extensions/Xfixes.h>
#include <algorithm>
#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <poll.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;

static constexpr size_t kLargestPiece = 256 * 1024; // bigger data travels in pieces
static constexpr auto kPatience = 2s;               // with an owner that does not answer

static std::string Latin1ToUtf8(const std::string& text)
{
    std::string result;
    for (const unsigned char character : text)
        AppendUtf8(result, character);
    return result;
}

static std::string Utf8ToLatin1(std::string_view text)
{
    std::string result;
    while (!text.empty()) {
        const char32_t codePoint = TakeCodePoint(text);
        result += codePoint <= 0xFF ? static_cast<char>(codePoint) : '?';
    }
    return result;
}

class DesktopClipboard::Connection {
public:
    Connection(const char* selection, Listener listener);
    ~Connection();

    std::vector<ClipboardItem> offered;
    bool isOwner = false;
    uint32_t number = 1;
    Time askingTime = CurrentTime;
    std::map<std::string, std::string> read; // by target, until the owner changes
    std::mutex mutex;                        // guards everything above
    Window window = 0;

    void TakeOwnership(std::unique_lock<std::mutex>& lock);
    std::string Read(std::unique_lock<std::mutex>& lock, const std::string& target);

private:
    // What is being read from the owner, in pieces when there is much.
    struct Reading {
        std::string target;
        std::string data;
        bool isOpen = false;
        bool inPieces = false;
    };
    // What another program is taking in pieces.
    struct Sending {
        Window window;
        Atom property, type;
        std::string data;
        size_t sent = 0;
    };

    void Run();
    void Wake();
    void ObeyWishes();
    void Handle(XEvent& event);
    void OwnerChanged(Window owner);
    void StartReading(const std::string& target);
    void TakeProperty();
    void FinishReading();
    void Answer(const XSelectionRequestEvent& request);
    bool Provide(const XSelectionRequestEvent& request);
    void Send(const XSelectionRequestEvent& request, Atom type, const std::string& data);
    void SendNextPiece(Window window, Atom property);
    std::vector<Atom> OfferedTargets();

    Atom AtomOf(const std::string& name) { return XInternAtom(display, name.c_str(), False); }

    Display* display;
    const Listener listener;
    Atom clipboard, incremental, targets, property;
    int firstFixesEvent = 0;
    int wake[2] = {-1, -1};

    std::string wanted; // the target that the program waits for
    bool wantsOwnership = false;
    bool wantsEnd = false;
    std::condition_variable arrived;

    Reading reading; // of the thread alone, like the rest
    std::list<Sending> sending;
    std::thread thread;
};

DesktopClipboard::Connection::Connection(const char* selection, Listener listener)
    : display(XOpenDisplay(nullptr)),
      listener(std::move(listener))
{
    if (!display || pipe(wake) != 0)
        return; // the program's own copies are all there is
    window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XSelectInput(display, window, PropertyChangeMask);
    clipboard = AtomOf(selection);
    incremental = AtomOf("INCR");
    targets = AtomOf("TARGETS");
    property = AtomOf("CLIPBOARD_DATA");
    int firstError = 0;
    if (XFixesQueryExtension(display, &firstFixesEvent, &firstError))
        XFixesSelectSelectionInput(display, window, clipboard,
                                   XFixesSetSelectionOwnerNotifyMask | XFixesSelectionWindowDestroyNotifyMask |
                                       XFixesSelectionClientCloseNotifyMask);
    XSync(display, False); // other connections may use the window at once
    thread = std::thread([this] { Run(); });
}

DesktopClipboard::Connection::~Connection()
{
    if (thread.joinable()) {
        {
            const std::lock_guard lock(mutex);
            wantsEnd = true;
        }
        Wake();
        thread.join();
        close(wake[0]);
        close(wake[1]);
    }
    if (display)
        XCloseDisplay(display);
}

void DesktopClipboard::Connection::Wake()
{
    const char byte = 0;
    [[maybe_unused]] const ssize_t written = write(wake[1], &byte, 1);
}

// It returns when the display knows: another program may be told to ask right afterwards.
void DesktopClipboard::Connection::TakeOwnership(std::unique_lock<std::mutex>& lock)
{
    isOwner = wantsOwnership = true;
    ++number;
    read.clear();
    Wake();
    if (thread.joinable())
        arrived.wait_for(lock, kPatience, [&] { return !wantsOwnership; });
}

std::string DesktopClipboard::Connection::Read(std::unique_lock<std::mutex>& lock, const std::string& target)
{
    if (!read.contains(target) && thread.joinable()) {
        wanted = target;
        Wake();
        arrived.wait_for(lock, kPatience, [&] { return read.contains(target); });
        wanted.clear();
    }
    return read[target]; // from an owner that hangs: nothing, until there is another one
}

void DesktopClipboard::Connection::Run()
{
    pollfd sources[] = {{ConnectionNumber(display), POLLIN, 0}, {wake[0], POLLIN, 0}};
    for (;;) {
        while (XPending(display)) {
            XEvent event;
            XNextEvent(display, &event);
            Handle(event);
        }
        poll(sources, 2, -1);
        if (sources[0].revents & (POLLERR | POLLHUP))
            return;
        if (sources[1].revents) {
            char bytes[16];
            [[maybe_unused]] const ssize_t count = ::read(wake[0], bytes, sizeof bytes);
            const std::lock_guard lock(mutex);
            if (wantsEnd)
                return;
            ObeyWishes();
        }
    }
}

void DesktopClipboard::Connection::ObeyWishes()
{
    if (wantsOwnership) {
        XSetSelectionOwner(display, clipboard, window, CurrentTime);
        XSync(display, False);
        wantsOwnership = false;
        arrived.notify_all();
    }
    if (!wanted.empty() && !(reading.isOpen && reading.target == wanted))
        StartReading(wanted);
    XFlush(display);
}

void DesktopClipboard::Connection::Handle(XEvent& event)
{
    const std::lock_guard lock(mutex);
    if (event.type == firstFixesEvent + XFixesSelectionNotify)
        OwnerChanged(reinterpret_cast<XFixesSelectionNotifyEvent&>(event).owner);
    else if (event.type == ClientMessage && listener)
        listener({event.xclient.message_type, std::to_array(event.xclient.data.l)});
    else if (event.type == SelectionRequest)
        Answer(event.xselectionrequest);
    else if (event.type == SelectionNotify && reading.isOpen && event.xselection.target == AtomOf(reading.target))
        event.xselection.property ? TakeProperty() : FinishReading();
    else if (event.type == PropertyNotify && event.xproperty.window != window &&
             event.xproperty.state == PropertyDelete)
        SendNextPiece(event.xproperty.window, event.xproperty.atom);
    else if (event.type == PropertyNotify && event.xproperty.atom == property && reading.inPieces &&
             event.xproperty.state == PropertyNewValue)
        TakeProperty();
    XFlush(display);
}

void DesktopClipboard::Connection::OwnerChanged(Window owner)
{
    if (owner == window || wantsOwnership)
        return;
    isOwner = false;
    offered.clear();
    read.clear();
    ++number;
    if (!wanted.empty())
        StartReading(wanted);
}

void DesktopClipboard::Connection::StartReading(const std::string& target)
{
    reading = {target, {}, true, false};
    XDeleteProperty(display, window, property);
    XConvertSelection(display, clipboard, AtomOf(target), property, window, askingTime);
}

// The whole answer, or one piece of it; an empty piece is the end.
void DesktopClipboard::Connection::TakeProperty()
{
    Atom type = 0;
    int bits = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, property, 0, 0x1FFFFFFF, True, AnyPropertyType, &type, &bits, &count, &rest,
                       &data);
    if (type == incremental) {
        reading.inPieces = true;
    } else if (bits == 32) { // a list of targets, which Xlib hands out as longs
        for (unsigned long i = 0; i < count; ++i)
            if (char* name = XGetAtomName(display, reinterpret_cast<Atom*>(data)[i])) {
                reading.data += std::string(name) + '\n';
                XFree(name);
            }
        FinishReading();
    } else {
        reading.data.append(reinterpret_cast<char*>(data), count * (bits / 8));
        if (!reading.inPieces || count == 0)
            FinishReading();
    }
    if (data)
        XFree(data);
}

void DesktopClipboard::Connection::FinishReading()
{
    read[reading.target] = std::move(reading.data);
    reading = {};
    arrived.notify_all();
}

std::vector<Atom> DesktopClipboard::Connection::OfferedTargets()
{
    std::vector<Atom> atoms = {targets};
    for (const ClipboardItem& item : offered) {
        atoms.push_back(AtomOf(item.type));
        if (item.type == kTextType)
            for (const char* name : {"UTF8_STRING", "TEXT", "STRING", "text/plain"})
                atoms.push_back(AtomOf(name));
    }
    return atoms;
}

void DesktopClipboard::Connection::Answer(const XSelectionRequestEvent& request)
{
    XSelectionRequestEvent asked = request;
    if (!asked.property)
        asked.property = asked.target; // how old programs ask
    XEvent answer = {};
    answer.xselection = {SelectionNotify,
                         0,
                         True,
                         display,
                         asked.requestor,
                         asked.selection,
                         asked.target,
                         isOwner && Provide(asked) ? asked.property : Atom{None},
                         asked.time};
    XSendEvent(display, asked.requestor, False, 0, &answer);
}

bool DesktopClipboard::Connection::Provide(const XSelectionRequestEvent& request)
{
    if (request.target == targets) {
        const std::vector<Atom> atoms = OfferedTargets();
        XChangeProperty(display, request.requestor, request.property, XA_ATOM, 32, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(atoms.data()), static_cast<int>(atoms.size()));
        return true;
    }
    for (ClipboardItem& item : offered) {
        const bool isText = item.type == kTextType;
        if (isText && request.target == XA_STRING)
            return Send(request, XA_STRING, Utf8ToLatin1(item.Data())), true;
        if (isText && (request.target == AtomOf("UTF8_STRING") || request.target == AtomOf("TEXT")))
            return Send(request, AtomOf("UTF8_STRING"), item.Data()), true;
        if (request.target == AtomOf(item.type) || (isText && request.target == AtomOf("text/plain")))
            return Send(request, request.target, item.Data()), true;
    }
    return false;
}

void DesktopClipboard::Connection::Send(const XSelectionRequestEvent& request, Atom type, const std::string& data)
{
    if (data.size() <= kLargestPiece) {
        XChangeProperty(display, request.requestor, request.property, type, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(data.data()), static_cast<int>(data.size()));
        return;
    }
    const long size = static_cast<long>(data.size());
    XSelectInput(display, request.requestor, PropertyChangeMask);
    sending.push_back({request.requestor, request.property, type, data});
    XChangeProperty(display, request.requestor, request.property, incremental, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(&size), 1);
}

void DesktopClipboard::Connection::SendNextPiece(Window to, Atom taken)
{
    const auto it = std::find_if(sending.begin(), sending.end(),
                                 [&](const Sending& s) { return s.window == to && s.property == taken; });
    if (it == sending.end())
        return;
    const size_t size = std::min(kLargestPiece, it->data.size() - it->sent);
    XChangeProperty(display, to, taken, it->type, 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(it->data.data()) + it->sent, static_cast<int>(size));
    it->sent += size;
    if (size == 0)
        sending.erase(it);
}

DesktopClipboard::DesktopClipboard(const char* selection, Listener listener)
    : connection(std::make_unique<Connection>(selection, std::move(listener)))
{
}

DesktopClipboard::~DesktopClipboard() = default;

void DesktopClipboard::Offer(std::vector<ClipboardItem> items)
{
    std::unique_lock lock(connection->mutex);
    connection->offered = std::move(items);
    connection->TakeOwnership(lock);
}

uint32_t DesktopClipboard::Number()
{
    const std::lock_guard lock(connection->mutex);
    return connection->number;
}

std::vector<std::string> DesktopClipboard::Types()
{
    std::unique_lock lock(connection->mutex);
    std::vector<std::string> types;
    if (connection->isOwner) {
        for (const ClipboardItem& item : connection->offered)
            types.push_back(item.type);
        return types;
    }
    const std::string names = connection->Read(lock, "TARGETS");
    for (size_t start = 0, end; (end = names.find('\n', start)) != std::string::npos; start = end + 1)
        types.push_back(names.substr(start, end - start));
    const auto has = [&](const char* type) { return std::find(types.begin(), types.end(), type) != types.end(); };
    if (!has(kTextType.c_str()) && (has("UTF8_STRING") || has("STRING")))
        types.push_back(kTextType);
    return types;
}

std::string DesktopClipboard::Data(const std::string& type)
{
    const std::vector<std::string> types = Types();
    std::unique_lock lock(connection->mutex);
    if (connection->isOwner) {
        for (ClipboardItem& item : connection->offered)
            if (item.type == type)
                return item.Data();
        return "";
    }
    const auto has = [&](const std::string& name) {
        return std::find(types.begin(), types.end(), name) != types.end();
    };
    if (!has(type))
        return "";
    if (type != kTextType)
        return connection->Read(lock, type);
    const std::string text = connection->Read(lock, has("UTF8_STRING") ? "UTF8_STRING" : kTextType);
    return text.empty() && has("STRING") ? Latin1ToUtf8(connection->Read(lock, "STRING")) : text;
}

unsigned long DesktopClipboard::WindowId() const
{
    return connection->window;
}

std::string DesktopClipboard::Fetch(const std::string& type, uint32_t time)
{
    std::unique_lock lock(connection->mutex);
    connection->askingTime = time;
    connection->read.clear();
    return connection->Read(lock, type);
}
