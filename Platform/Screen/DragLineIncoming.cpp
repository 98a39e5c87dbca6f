/*
 * Turns the queued messages of another program's drag into screen events. An enter message makes
 * the Incoming object, later ones from the same source update its point and time, and a drop or a
 * leave hands it over with the last event. The receiver answers through that object, which writes
 * back to the source and fetches data from the selection. It refers to the line, which must
 * outlive it.
 */
#include "Platform/Screen/DragLine.h"

class DragLine::Incoming final : public IncomingDrag {
public:
    Incoming(DragLine& line, const DesktopMessage& entry);

    const std::vector<std::string>& Types() const override { return types; }
    std::string Data(const std::string& type) override { return line.selection.Fetch(type, time); }

    void Answer(bool wouldTake) override
    {
        constexpr long kTellsOfEveryMove = 2;
        // Bit 0 carries the answer, so a yes sends 3 and a no sends 2.
        line.Send(source, source, "XdndStatus", {Self(), wouldTake | kTellsOfEveryMove, 0, 0, Action(wouldTake)});
    }

    void Finish(bool wasTaken) override
    {
        line.Send(source, source, "XdndFinished", {Self(), wasTaken, Action(wasTaken)});
    }

    // Both coordinates in one word, on the whole display.
    void MoveTo(long place)
    {
        int x = 0, y = 0;
        Window child = 0;
        // The high half is x and the low half y, each signed: 0x01900064 is 400, 100, and a half
        // of 0xFFF6 is -10. The result is relative to the window, still in the display's pixels.
        XTranslateCoordinates(line.display, DefaultRootWindow(line.display), line.window,
                              static_cast<int16_t>(place >> 16), static_cast<int16_t>(place), &x, &y, &child);
        point = {x / line.scale, y / line.scale};
    }

    const Window source;
    PixelPoint point;
    uint32_t time = CurrentTime; // of its last message

private:
    long Self() const { return static_cast<long>(line.window); }
    long Action(bool takes) const { return takes ? static_cast<long>(line.AtomOf("XdndActionCopy")) : 0; }

    DragLine& line;
    std::vector<std::string> types;
};

DragLine::Incoming::Incoming(DragLine& line, const DesktopMessage& entry) : source(entry.words[0]), line(line)
{
    const bool hasList = entry.words[1] & 1;
    // Without a list, the types are the message's last three words. An unused one is 0, which
    // names no atom and is skipped below.
    const std::vector<Atom> atoms = hasList ? line.Words(source, "XdndTypeList")
                                            : std::vector<Atom>(entry.words.end() - kTypesInMessage, entry.words.end());
    for (const Atom atom : atoms) {
        if (char* const name = atom ? XGetAtomName(line.display, atom) : nullptr) {
            types.emplace_back(name);
            XFree(name);
        }
    }
}

std::vector<ScreenEvent> DragLine::TakeEvents()
{
    std::unique_lock lock(mutex);
    if (isServing || messages.empty()) // they are answers to the program's own drag
        return {};
    const std::deque<DesktopMessage> taken = std::exchange(messages, {});
    // What follows asks the display, and should not hold up the selection's thread meanwhile.
    lock.unlock();

    std::vector<ScreenEvent> events;
    for (const DesktopMessage& message : taken) {
        if (Is(message, "XdndEnter"))
            incoming = std::make_shared<Incoming>(*this, message);
        const bool hasEnded = message.kind == kOwnerEnded; // the program that it came from
        if (!incoming || (!hasEnded && incoming->source != static_cast<Window>(message.words[0])))
            continue;
        if (Is(message, "XdndPosition")) {
            incoming->MoveTo(message.words[2]);
            incoming->time = static_cast<uint32_t>(message.words[3]);
            events.push_back({.kind = ScreenEvent::kDragMoved, .point = incoming->point, .drag = incoming});
        } else if (Is(message, "XdndDrop")) {
            incoming->time = static_cast<uint32_t>(message.words[2]);
            // The initializers run in order, so the point is read before the move empties
            // `incoming`. Later messages of this drag are then skipped until another enter.
            events.push_back(
                {.kind = ScreenEvent::kDragDropped, .point = incoming->point, .drag = std::move(incoming)});
        } else if (hasEnded || Is(message, "XdndLeave")) {
            events.push_back({.kind = ScreenEvent::kDragLeft, .drag = std::move(incoming)});
        }
    }
    return events;
}
