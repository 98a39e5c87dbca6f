#pragma once

#include <X11/Xlib.h>
#include <list>
#include <optional>
#include <string>

// Asks the owner of a selection. Each question has a property of its own, so that an answer that comes late, or never
// ends, is not taken for that to another.
class SelectionReader {
public:
    struct Answer {
        std::string target;
        std::string data; // of a list of targets their names, each with a line end
    };

    SelectionReader(Display* display, Window window, Atom selection);

    void Ask(const std::string& target, Time time);
    bool IsAsking(const std::string& target) const;
    void Forget(); // all questions: the owner is another one. What still comes is taken, so that its sender can end.

    bool IsConcerned(const XEvent& event) const;     // something has come from the owner
    std::optional<Answer> Take(const XEvent& event); // when it is whole

private:
    struct Question {
        std::string target;
        Atom property;
        std::string data = {};
        bool isInPieces = false;
        bool isForgotten = false;
    };

    bool Answers(const XEvent& event, const Question& question) const;
    bool TakeProperty(Question& question) const; // true when that was all
    std::string NamesOf(const Atom* atoms, size_t count) const;

    Display* const display;
    const Window window;
    const Atom selection;
    std::list<Question> questions;
    uint32_t asked = 0;
};
