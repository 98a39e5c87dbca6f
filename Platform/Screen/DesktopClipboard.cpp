/*
 * Connects the program to one X selection, through a thread that runs the event loop of its own
 * display connection. Callers leave wishes under the mutex (`wanted`, `wantsOwnership`,
 * `wantsEnd`), wake the thread through a pipe and wait on `arrived`; ObeyWishes turns the wishes
 * into X requests, and Handle sorts the events that come back. Answers of the owner are kept in
 * `read` until the owner changes. Without a display the thread never starts, and only the
 * program's own offers can be read.
 */
#include "Platform/Screen/DesktopClipboard.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/SelectionReader.h"
#include "Platform/Screen/SelectionSender.h"

#include <X11/extensions/Xfixes.h>
#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <poll.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// With an owner from whom nothing comes
static constexpr std::chrono::milliseconds kGlance = 300ms, kPatience = 2s, kPatienceOfPaste = 30s;
static constexpr auto kPauseBetweenLooks = 50ms; // at the user, who may have had enough
static constexpr auto kFarewell = 1s;            // since the desktop last took something of what it is to keep

static std::string Latin1ToUtf8(const std::string& text)
{
    std::string result;
    // Latin-1 bytes equal their code points, so 0xE9 becomes C3 A9. ToUtf8 would read 0x80 to 0x9F
    // differently.
    for (const unsigned char character : text)
        AppendUtf8(result, character);
    return result;
}

// The answer of somebody who may look at the clipboard too.
static bool Unlocked(std::unique_lock<std::mutex>& lock, const PlatformScreen::GivenUp& ask)
{
    // The mutex is not recursive, so `ask` could not call this clipboard while it is held.
    // Whatever the caller knew of the guarded state may be outdated afterwards.
    lock.unlock();
    const bool answer = ask();
    lock.lock();
    return answer;
}

// The state that DesktopClipboard's methods and the thread share, and the thread itself.
// TakeOwnership, Read and Types expect the mutex to be held and may release it while they wait.
class DesktopClipboard::Connection {
public:
    Connection(const char* selection, Listener listener);
    ~Connection();

    std::vector<ClipboardItem> offered;
    bool isOwner = false;
    bool isSilent = false; // the owner, who has not answered in time
    // Grows when the program offers something, when the owner changes and when a late answer
    // comes, so a caller can compare it to see whether to look again.
    uint32_t number = 1;
    Time askingTime = CurrentTime;
    std::map<std::string, std::string> read; // by target, until the owner changes
    std::mutex mutex;                        // guards everything above
    Window window = 0;

    void TakeOwnership(std::unique_lock<std::mutex>& lock);
    std::string Read(std::unique_lock<std::mutex>& lock, const std::string& target, Clock::duration patience,
                     const PlatformScreen::GivenUp& isGivenUp = {});
    std::vector<std::string> Types(std::unique_lock<std::mutex>& lock, Clock::duration patience,
                                   const PlatformScreen::GivenUp& isGivenUp = {});

private:
    void Run();
    void Wake();
    bool ObeyWishes(); // false when it is to end
    void Handle(const XEvent& event);
    void OwnerChanged(Window owner);
    void TakeAnswer(const XEvent& event);
    bool HandOver();

    Atom AtomOf(const char* name) const { return XInternAtom(display, name, False); }

    Display* display;
    const Listener listener;
    Atom clipboard = 0;
    int firstFixesEvent = 0;
    int wake[2] = {-1, -1};

    // Empty while nobody waits.
    std::string wanted; // the target that the program waits for
    bool wantsOwnership = false;
    bool wantsEnd = false;
    Clock::time_point lastSign; // of the owner
    std::condition_variable arrived;

    // Of the thread alone
    std::optional<SelectionReader> reader;
    SelectionSender sender;
    // Set only once the end is wished and something is handed over; Run returns when it has
    // passed.
    std::optional<Clock::time_point> leavesAt;
    // Joinable only if display and pipe could be had, which is how the other methods tell whether
    // anybody will answer.
    std::thread thread;
};

DesktopClipboard::Connection::Connection(const char* selection, Listener listener)
    : display(XOpenDisplay(nullptr)),
      listener(std::move(listener)),
      sender(display)
{
    if (!display || pipe(wake) != 0)
        return; // the program's own copies are all there is
    // Never shown; it serves as owner of the selection and as the place where answers arrive as
    // properties, hence the mask.
    window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XSelectInput(display, window, PropertyChangeMask);
    clipboard = AtomOf(selection);
    reader.emplace(display, window, clipboard);
    int firstError = 0;
    // Without the extension firstFixesEvent stays 0, a type that no X event has.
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
        // The thread uses the pipe and the display to its last moment, so both are closed only
        // after it has ended. That may take a while when HandOver has found somebody to keep the
        // content.
        thread.join();
        close(wake[0]);
        close(wake[1]);
    }
    if (display)
        XCloseDisplay(display);
}

void DesktopClipboard::Connection::Wake()
{
    // The value means nothing; the byte only ends the poll in Run.
    const char byte = 0;
    [[maybe_unused]] const ssize_t written = write(wake[1], &byte, 1);
}

// It returns when the display knows: another program may be told to ask right afterwards.
void DesktopClipboard::Connection::TakeOwnership(std::unique_lock<std::mutex>& lock)
{
    isOwner = wantsOwnership = true;
    ++number;
    read.clear();
    isSilent = false;
    Wake();
    // Waiting releases the mutex, which the thread needs to fulfil the wish.
    if (thread.joinable())
        arrived.wait_for(lock, kPatience, [&] { return !wantsOwnership; });
}

// An owner that hangs is asked nothing more until it answers after all, or there is another one, or somebody pastes.
std::string DesktopClipboard::Connection::Read(std::unique_lock<std::mutex>& lock, const std::string& target,
                                               Clock::duration patience, const PlatformScreen::GivenUp& isGivenUp)
{
    if (!read.contains(target) && !isSilent && thread.joinable()) {
        wanted = target;
        lastSign = Clock::now();
        Wake();
        bool isWanted = true;
        // Patience counts from the last sign, which TakeAnswer renews with every event of the
        // answer. With 2 s, an owner that sends a piece every 1.5 s is heard to the end, however
        // long it takes.
        while (isWanted && !read.contains(target) && Clock::now() < lastSign + patience) {
            arrived.wait_until(lock, std::min(lastSign + patience, Clock::now() + kPauseBetweenLooks));
            // An answer that is there already wins over a user who gives up.
            isWanted = !isGivenUp || read.contains(target) || !Unlocked(lock, isGivenUp);
        }
        wanted.clear();
        // Giving up counts as silence too. Without `isGivenUp` the question stays open, and
        // TakeAnswer takes a late answer.
        isSilent = !read.contains(target);
        if (isSilent && isGivenUp)
            reader->Forget(); // the answer may never come, so the next time it is asked anew
    }
    const auto answer = read.find(target);
    return answer == read.end() ? "" : answer->second;
}

std::vector<std::string> DesktopClipboard::Connection::Types(std::unique_lock<std::mutex>& lock,
                                                             Clock::duration patience,
                                                             const PlatformScreen::GivenUp& isGivenUp)
{
    std::vector<std::string> types;
    if (isOwner) {
        for (const ClipboardItem& item : offered)
            types.push_back(item.type);
        return types;
    }
    const std::string names = Read(lock, "TARGETS", patience, isGivenUp);
    // Each name ends with a line break: \"A\\nB\\n\" gives A and B.
    for (size_t start = 0, end; (end = names.find('\n', start)) != std::string::npos; start = end + 1)
        types.push_back(names.substr(start, end - start));
    const auto has = [&](const char* type) { return std::find(types.begin(), types.end(), type) != types.end(); };
    // Callers need to know just one name for text; Data picks the target that the owner really
    // has.
    if (!has(kTextType.c_str()) && (has("UTF8_STRING") || has("STRING")))
        types.push_back(kTextType);
    return types;
}

void DesktopClipboard::Connection::Run()
{
    pollfd sources[] = {{ConnectionNumber(display), POLLIN, 0}, {wake[0], POLLIN, 0}};
    for (;;) {
        // This sends what was written, too. Sending it later might fetch an event that nobody would look for.
        while (XPending(display)) {
            XEvent event;
            XNextEvent(display, &event);
            // Locked for one event at a time, so that waiting callers get their turn in between.
            const std::lock_guard lock(mutex);
            Handle(event);
        }
        // A negative time lets poll wait without limit. Rounding up keeps a rest of 0.4 ms from
        // becoming 0, with which the loop would spin.
        const auto left = leavesAt ? *leavesAt - Clock::now() : -1ms;
        if (leavesAt && left <= 0ms)
            return;
        poll(sources, 2, static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(left).count()));
        if (sources[0].revents & (POLLERR | POLLHUP))
            return;
        if (sources[1].revents) {
            // Several wake-ups may be read as one, since the wishes are state and not messages;
            // bytes left over merely end the next poll early.
            char bytes[16];
            [[maybe_unused]] const ssize_t count = ::read(wake[0], bytes, sizeof bytes);
            const std::lock_guard lock(mutex);
            if (!ObeyWishes())
                return;
        }
    }
}

bool DesktopClipboard::Connection::ObeyWishes()
{
    if (wantsOwnership) {
        XSetSelectionOwner(display, clipboard, window, CurrentTime);
        // Waits until the server has dealt with the claim, as TakeOwnership's caller may rely on
        // it as soon as it is told.
        XSync(display, False);
        wantsOwnership = false;
        arrived.notify_all();
    }
    // Every wake-up comes by here, so a question already under way must not be put again.
    if (!wanted.empty() && !reader->IsAsking(wanted))
        reader->Ask(wanted, askingTime);
    return !wantsEnd || HandOver();
}

// What was copied outlives the program where the desktop has somebody who keeps it. That one asks for it now, and then
// answers.
bool DesktopClipboard::Connection::HandOver()
{
    const Atom manager = AtomOf("CLIPBOARD_MANAGER");
    // With nothing of its own to keep, for a selection other than the clipboard, or with no
    // manager running, the thread ends at once.
    if (!isOwner || offered.empty() || clipboard != AtomOf("CLIPBOARD") || !XGetSelectionOwner(display, manager))
        return false;
    XConvertSelection(display, manager, AtomOf("SAVE_TARGETS"), AtomOf("CLIPBOARD_SAVED"), window, CurrentTime);
    leavesAt = Clock::now() + kFarewell;
    return true;
}

// Runs with the mutex held, and so does the listener: if it called Number() or Data() from here,
// it would wait for its own thread.
void DesktopClipboard::Connection::Handle(const XEvent& event)
{
    if (event.type == firstFixesEvent + XFixesSelectionNotify) {
        OwnerChanged(reinterpret_cast<const XFixesSelectionNotifyEvent&>(event).owner);
    } else if (event.type == ClientMessage && listener) {
        listener({event.xclient.message_type, std::to_array(event.xclient.data.l)});
    } else if (event.type == SelectionNotify && event.xselection.selection != clipboard) {
        // Answers to Read's questions name `clipboard`; this one names the manager that HandOver
        // asked. Run ends at its next look at the time.
        leavesAt = Clock::now(); // the desktop has it
    } else if (reader->IsConcerned(event)) {
        TakeAnswer(event);
    } else {
        if (event.type == SelectionRequest)
            sender.Answer(event.xselectionrequest, isOwner ? &offered : nullptr);
        else
            sender.Take(event);
        // Each such event during the farewell grants another second.
        if (leavesAt)
            leavesAt = Clock::now() + kFarewell;
    }
}

void DesktopClipboard::Connection::OwnerChanged(Window owner)
{
    // News of the program's own claim, or of an earlier owner while a claim is pending, would
    // otherwise clear what Offer has just stored.
    if (owner == window || wantsOwnership)
        return;
    isOwner = false;
    offered.clear();
    isSilent = false;
    read.clear();
    // What the former owner still sends must not pass for the new one's answer.
    reader->Forget();
    ++number;
    if (listener)
        listener({owner ? kOwnerIsNew : kOwnerEnded});
    // A Read that is still waiting gets its answer from the new owner instead.
    if (!wanted.empty())
        reader->Ask(wanted, askingTime);
}

void DesktopClipboard::Connection::TakeAnswer(const XEvent& event)
{
    lastSign = Clock::now();
    std::optional<SelectionReader::Answer> answer = reader->Take(event);
    if (!answer)
        return;
    read[answer->target] = std::move(answer->data);
    arrived.notify_all();
    // Read had given up on this owner. The higher number and the message tell the program that
    // asking is worthwhile again.
    if (!std::exchange(isSilent, false))
        return;
    ++number;
    if (listener)
        listener({kAnswerIsLate});
}

DesktopClipboard::DesktopClipboard(const char* selection, Listener listener)
    : connection(std::make_unique<Connection>(selection, std::move(listener)))
{
}

// Defined here because the unique_ptr needs the whole Connection to delete it.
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
    return connection->Types(lock, kGlance);
}

bool DesktopClipboard::IsSilent()
{
    const std::lock_guard lock(connection->mutex);
    return connection->isSilent;
}

std::string DesktopClipboard::Data(const std::string& type, const PlatformScreen::GivenUp& isGivenUp)
{
    const Clock::duration patience = isGivenUp ? kPatienceOfPaste : kPatience;
    std::unique_lock lock(connection->mutex);
    if (isGivenUp)
        connection->isSilent = false; // who pastes may ask again
    const std::vector<std::string> types = connection->Types(lock, patience, isGivenUp);
    // Looked at only after Types, which may have released the mutex while the owner changed.
    if (connection->isOwner) {
        for (ClipboardItem& item : connection->offered)
            if (item.type == type)
                return item.Data();
        return "";
    }
    const auto has = [&](const std::string& name) {
        return std::find(types.begin(), types.end(), name) != types.end();
    };
    const auto read = [&](const std::string& target) { return connection->Read(lock, target, patience, isGivenUp); };
    if (!has(type))
        return "";
    if (type != kTextType)
        return read(type);
    // UTF-8 under either name comes first; STRING, which is Latin-1, is asked only when that
    // brings nothing.
    const std::string text = read(has("UTF8_STRING") ? "UTF8_STRING" : kTextType);
    return text.empty() && has("STRING") ? Latin1ToUtf8(read("STRING")) : text;
}

unsigned long DesktopClipboard::WindowId() const
{
    // Needs no lock, as the window is set before the thread starts and does not change.
    return connection->window;
}

std::string DesktopClipboard::Fetch(const std::string& type, uint32_t time)
{
    std::unique_lock lock(connection->mutex);
    connection->askingTime = time;
    // Dropping the kept answers makes Read ask again, even for a type it has just fetched, and
    // clearing the silence keeps it from returning at once.
    connection->read.clear();
    connection->isSilent = false;
    return connection->Read(lock, type, kPatience);
}
