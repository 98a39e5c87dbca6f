/*
 * Fetches selection data without waiting: Ask sends a request and queues a question, and the
 * caller later passes its events to Take, which returns the answer once it is complete. Small data
 * come with one SelectionNotify. Large data are announced by the type INCR and then follow as
 * PropertyNotify events, one for each piece, until an empty one. The window must therefore have
 * property changes selected. Forgotten questions stay queued until their data have ended.
 */
#include "Platform/Screen/SelectionReader.h"

#include <algorithm>

SelectionReader::SelectionReader(Display* display, Window window, Atom selection)
    : display(display),
      window(window),
      selection(selection)
{
}

void SelectionReader::Ask(const std::string& target, Time time)
{
    constexpr uint32_t kProperties = 64; // the display keeps their names for ever
    // The names go round: the 65th question uses that of the first again.
    const std::string name = "CLIPBOARD_DATA_" + std::to_string(asked++ % kProperties);
    const Atom property = XInternAtom(display, name.c_str(), False);
    questions.push_back({target, property});
    // Removes what an earlier question may have left under this name, so that it can't be read as
    // the new answer.
    XDeleteProperty(display, window, property);
    XConvertSelection(display, selection, XInternAtom(display, target.c_str(), False), property, window, time);
}

bool SelectionReader::IsAsking(const std::string& target) const
{
    // A forgotten question doesn't count, so the same target can be asked of the new owner at
    // once.
    return std::ranges::any_of(
        questions, [&](const Question& question) { return question.target == target && !question.isForgotten; });
}

void SelectionReader::Forget()
{
    for (Question& question : questions)
        question.isForgotten = true;
}

bool SelectionReader::Answers(const XEvent& event, const Question& question) const
{
    // A refusal names no property, so only the target can tell which question it belongs to.
    if (event.type == SelectionNotify && !event.xselection.property) // a refusal
        return !question.isForgotten && event.xselection.target == XInternAtom(display, question.target.c_str(), False);
    if (event.type == SelectionNotify)
        return event.xselection.property == question.property;
    // Before INCR was seen, SelectionNotify announces the data and this event is passed over. Our
    // own deletions raise PropertyNotify too, but with another state.
    return event.type == PropertyNotify && event.xproperty.window == window &&
           event.xproperty.atom == question.property && event.xproperty.state == PropertyNewValue &&
           question.isInPieces;
}

bool SelectionReader::IsConcerned(const XEvent& event) const
{
    return std::ranges::any_of(questions, [&](const Question& question) { return Answers(event, question); });
}

std::optional<SelectionReader::Answer> SelectionReader::Take(const XEvent& event)
{
    const auto question = std::ranges::find_if(questions, [&](const Question& each) { return Answers(event, each); });
    if (question == questions.end())
        return {};
    const bool isRefused = event.type == SelectionNotify && !event.xselection.property;
    // A refusal has nothing to read and ends the question with empty data. Otherwise the question
    // stays until its last piece.
    if (!isRefused && !TakeProperty(*question))
        return {};
    const Question whole = std::move(*question);
    questions.erase(question);
    return whole.isForgotten ? std::nullopt : std::optional(Answer{whole.target, whole.data});
}

std::string SelectionReader::NamesOf(const Atom* atoms, size_t count) const
{
    std::string names;
    for (size_t i = 0; i < count; ++i) {
        if (char* const name = XGetAtomName(display, atoms[i])) {
            names += std::string(name) + '\n';
            XFree(name);
        }
    }
    return names;
}

// The whole answer, or one piece of it; an empty piece is the end.
bool SelectionReader::TakeProperty(Question& question) const
{
    // Counted in units of four bytes; the total still fits into 31 bits.
    constexpr long kAll = 0x1FFFFFFF;
    Atom type = 0;
    int bits = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* data = nullptr;
    // Reading also deletes the property (True), which is the sign for the sender to write the next
    // piece.
    XGetWindowProperty(display, window, question.property, 0, kAll, True, AnyPropertyType, &type, &bits, &count, &rest,
                       &data);
    bool isWhole = !question.isInPieces || count == 0;
    // The value that comes with INCR is only a size, so it is not added to the data.
    if (type == XInternAtom(display, "INCR", False)) {
        question.isInPieces = true;
        isWhole = false;
    } else if (bits == 32) { // a list of targets, which Xlib hands out as longs
        question.data = NamesOf(reinterpret_cast<const Atom*>(data), count);
    } else if (data && !question.isForgotten) { // what is sent without an end must not fill the memory
        question.data.append(reinterpret_cast<const char*>(data), count * (bits / 8));
    }
    if (data)
        XFree(data);
    return isWhole;
}
