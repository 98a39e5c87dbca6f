/*
 * Carries out a drag from this program by telling the window under the pointer of enter, moves,
 * leave and drop. MoveTo and Drop run on the caller's thread and call Listen, which takes the
 * target's replies from the queue and renders the data that the selection's thread waits for in
 * AwaitRendering. While isServing is set, the queue belongs to the drag, and TakeEvents leaves it
 * alone.
 */
#include "Platform/Screen/DragLine.h"

#include <X11/Xatom.h>

using namespace std::chrono_literals;

static constexpr auto kPatience = 3s; // with a target that says nothing
static constexpr long kOldestVersion = 3;

class DragLine::Outgoing final : public OutgoingDrag {
public:
    Outgoing(DragLine& line, const std::vector<std::string>& types, Renderer render);
    ~Outgoing() override;

    Place MoveTo(PixelPoint point) override;
    bool Drop() override;

private:
    struct Target {
        Window window = 0;
        Window mailbox = 0; // itself, or its proxy
        long version = 0;
    };
    // What has been said to the target, and by it.
    struct Talk {
        std::optional<long> toldPlace;
        bool awaitsStatus = false;
        bool isWanted = false;
        std::optional<bool> wasTaken;
    };

    Target TargetAt(int x, int y) const;
    void GoTo(const Target& next);
    void Tell(const char* name, long flags, long second = 0, long third = 0, long fourth = 0) const;
    void TellPlace();
    bool Listen(std::chrono::milliseconds patience); // false when nothing has come

    DragLine& line;
    const Renderer render;
    std::vector<Atom> atoms;
    long place = 0; // both coordinates, on the whole display
    Target target;
    Talk talk;
};

DragLine::Outgoing::Outgoing(DragLine& line, const std::vector<std::string>& types, Renderer render)
    : line(line),
      render(std::move(render))
{
    std::vector<ClipboardItem> items;
    for (const std::string& type : types) {
        atoms.push_back(line.AtomOf(type));
        // The offer can outlive the drag, so this holds the line and not the Outgoing object.
        items.push_back({.type = type, .make = [&line, type] { return line.AwaitRendering(type); }});
    }
    line.SetWords(line.selection.WindowId(), "XdndTypeList", XA_ATOM, atoms);
    line.selection.Offer(std::move(items));
    const std::lock_guard lock(line.mutex);
    line.isServing = true;
}

DragLine::Outgoing::~Outgoing()
{
    // A target that got no drop is told of the leave. Clearing isServing then releases a
    // selection's thread that still waits for data.
    GoTo({});
    const std::lock_guard lock(line.mutex);
    line.isServing = false;
    line.changed.notify_all();
}

// The outermost window there that takes drags.
DragLine::Outgoing::Target DragLine::Outgoing::TargetAt(int x, int y) const
{
    const Window root = DefaultRootWindow(line.display);
    int innerX = 0, innerY = 0;
    // Each step goes one window deeper: the call puts the child under the point into `window`,
    // which the body then looks at. No child, or this program's own window, ends the search with a
    // target without a mailbox, to which Tell says nothing.
    for (Window window = root; XTranslateCoordinates(line.display, root, window, x, y, &innerX, &innerY, &window);) {
        if (!window || window == line.window)
            return {window};
        const std::vector<Window> proxy = line.Words(window, "XdndProxy");
        // A proxy counts only when it names itself, so a number left over from a window that is
        // gone is ignored.
        const Window mailbox = !proxy.empty() && line.Words(proxy[0], "XdndProxy") == proxy ? proxy[0] : window;
        const std::vector<unsigned long> version = line.Words(mailbox, "XdndAware");
        if (!version.empty() && version[0] >= kOldestVersion)
            return {window, mailbox, std::min(static_cast<long>(version[0]), kVersion)};
    }
    return {};
}

void DragLine::Outgoing::Tell(const char* name, long flags, long second, long third, long fourth) const
{
    if (target.mailbox)
        line.Send(target.mailbox, target.window, name,
                  {static_cast<long>(line.selection.WindowId()), flags, second, third, fourth});
}

void DragLine::Outgoing::GoTo(const Target& next)
{
    if (next.window == target.window)
        return;
    Tell("XdndLeave", 0);
    target = next;
    talk = {};
    const auto type = [this](size_t index) { return index < atoms.size() ? static_cast<long>(atoms[index]) : 0; };
    // The version is in the top byte, and bit 0 sends the target to XdndTypeList: version 5 with
    // four types gives 0x05000001.
    Tell("XdndEnter", target.version << 24 | (atoms.size() > kTypesInMessage), type(0), type(1), type(2));
}

// One at a time, so that a slow target is not flooded.
void DragLine::Outgoing::TellPlace()
{
    // Moves made while a reply is pending are not queued; the next call after it sends just the
    // newest place.
    if (!target.mailbox || talk.awaitsStatus || talk.toldPlace == place)
        return;
    talk.toldPlace = place;
    talk.awaitsStatus = true;
    Tell("XdndPosition", 0, place, CurrentTime, static_cast<long>(line.AtomOf("XdndActionCopy")));
}

OutgoingDrag::Place DragLine::Outgoing::MoveTo(PixelPoint point)
{
    int x = 0, y = 0;
    Window child = 0;
    XTranslateCoordinates(line.display, line.window, DefaultRootWindow(line.display), point.x * line.scale,
                          point.y * line.scale, &x, &y, &child);
    // The unsigned casts keep a negative coordinate in its own half: -10, 100 gives 0xFFF60064.
    place = long{static_cast<uint16_t>(x)} << 16 | static_cast<uint16_t>(y);
    // Comes before TellPlace, which may speak again once a reply has been heard, and before GoTo,
    // which forgets the talk when the target changes.
    Listen(0ms);
    GoTo(TargetAt(x, y));
    TellPlace();
    return target.window == line.window ? kOverThisProgram : talk.isWanted ? kWantedElsewhere : kRefusedElsewhere;
}

bool DragLine::Outgoing::Drop()
{
    // A reply may concern an older place, so the newest is then sent and awaited in turn. What
    // counts is the answer for where the pointer is.
    while (talk.awaitsStatus && Listen(kPatience))
        TellPlace();
    if (talk.awaitsStatus || !talk.isWanted)
        return false;
    Tell("XdndDrop", 0, CurrentTime);
    // The target fetches the data in this time, and Listen renders it. Whatever comes starts the
    // patience anew.
    while (!talk.wasTaken && Listen(kPatience)) {
    }
    // Keeps the destructor from sending a leave after the drop.
    target = {};
    return talk.wasTaken.value_or(false);
}

bool DragLine::Outgoing::Listen(std::chrono::milliseconds patience)
{
    std::unique_lock lock(line.mutex);
    if (!line.changed.wait_for(lock, patience, [this] { return line.wanted || !line.messages.empty(); }))
        return false;
    for (const DesktopMessage& message : std::exchange(line.messages, {})) {
        const auto sender = static_cast<Window>(message.words[0]);
        const bool saysYes = message.words[1] & 1;
        // Late replies of an earlier target must not change the talk with this one.
        if (sender != target.window && sender != target.mailbox)
            continue;
        if (line.Is(message, "XdndStatus")) {
            talk.awaitsStatus = false;
            talk.isWanted = saysYes;
        } else if (line.Is(message, "XdndFinished")) {
            talk.wasTaken = saysYes || target.version < kVersion; // older ones do not say
        }
    }
    if (const std::optional<std::string> type = line.wanted) {
        // The renderer is the caller's code and runs without the mutex, which is not recursive.
        lock.unlock();
        std::string data = render(*type);
        lock.lock();
        line.rendered = std::move(data);
        line.wanted.reset();
        line.changed.notify_all();
    }
    return true;
}

std::string DragLine::AwaitRendering(const std::string& type)
{
    std::unique_lock lock(mutex);
    wanted = type;
    changed.notify_all();
    changed.wait(lock, [this] { return !wanted || !isServing; });
    // A question left by a drag that has ended would otherwise wake the next one's Listen.
    wanted.reset();
    return std::exchange(rendered, {});
}

std::unique_ptr<OutgoingDrag> DragLine::StartDrag(const std::vector<std::string>& types, OutgoingDrag::Renderer render)
{
    return selection.WindowId() ? std::make_unique<Outgoing>(*this, types, std::move(render)) : nullptr;
}
