/*
 * Turns the text form of a script into calls on a ScriptedScreen. ReadScript splits the text into
 * lines, ReadLine takes the time and the command's name off each, and the function that kCommands
 * holds for that name pulls its operands through Arguments from the same stream. Failures gather
 * in isGood, which ReadLine hands back once the command has run.
 */
#include "Platform/Screen/Keys.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <sstream>

namespace {

// What follows a command. Reading past what is there is remembered, so that a line is judged as a whole.
class Arguments {
public:
    explicit Arguments(std::istream& words) : words(words) {}

    // A failure goes to isGood and not to the caller. The stream stays failed after it, so later
    // numbers of the line fail too.
    int32_t Number()
    {
        int32_t number = 0;
        isGood &= static_cast<bool>(words >> number);
        return number;
    }

    PixelPoint Point()
    {
        const int32_t x = Number();
        return {x, Number()};
    }

    // Keeps inner spaces, so that "type Hello you" types both words. Blanks before the text are
    // skipped, and a command with nothing after it counts as bad.
    std::string Rest()
    {
        std::string rest;
        isGood &= static_cast<bool>(std::getline(words >> std::ws, rest));
        return rest;
    }

    int32_t Button()
    {
        std::string name;
        // The result of this read is not checked, because no name means the left button. Another
        // word, such as "left-most", makes the line bad.
        words >> name;
        isGood &= name.empty() || name == "left" || name == "right" || name == "middle";
        return name == "right" ? VK_RBUTTON : name == "middle" ? VK_MBUTTON : VK_LBUTTON;
    }

    int32_t Key()
    {
        const int32_t key = ScriptedScreen::KeyNamed(Rest());
        isGood &= key != 0;
        return key;
    }

    bool isGood = true;

private:
    std::istream& words;
};

using Command = void (*)(ScriptedScreen& screen, Arguments& arguments);

// The kind is a template argument, so that each instance is a plain function that fits Command.
template<ScreenEvent::Kind kind>
void AddPlain(ScriptedScreen& screen, Arguments&)
{
    screen.Add({.kind = kind});
}

const std::map<std::string, Command> kCommands = {
    {"move", [](ScriptedScreen& screen, Arguments& arguments) { screen.Move(arguments.Point()); }},
    {"press", [](ScriptedScreen& screen, Arguments& arguments) { screen.Press(arguments.Button()); }},
    {"release", [](ScriptedScreen& screen, Arguments& arguments) { screen.Release(arguments.Button()); }},
    {"click",
     [](ScriptedScreen& screen, Arguments& arguments) {
         // The point is read in a statement of its own: C++ does not fix the order in which a
         // call's arguments are evaluated, and the button's name comes after the point in the
         // line.
         const PixelPoint at = arguments.Point();
         screen.Click(at, arguments.Button());
     }},
    {"drag",
     [](ScriptedScreen& screen, Arguments& arguments) {
         const PixelPoint from = arguments.Point();
         screen.Drag(from, arguments.Point());
     }},
    {"wheel",
     [](ScriptedScreen& screen, Arguments& arguments) {
         const PixelPoint at = arguments.Point();
         screen.Wheel(at, arguments.Number());
     }},
    {"key", [](ScriptedScreen& screen, Arguments& arguments) { arguments.isGood &= screen.Key(arguments.Rest()); }},
    {"down", [](ScriptedScreen& screen, Arguments& arguments) { screen.KeyDown(arguments.Key()); }},
    {"up", [](ScriptedScreen& screen, Arguments& arguments) { screen.KeyUp(arguments.Key()); }},
    {"type", [](ScriptedScreen& screen, Arguments& arguments) { screen.Type(arguments.Rest()); }},
    {"picture", [](ScriptedScreen& screen, Arguments& arguments) { screen.SavePicture(arguments.Rest()); }},
    {"resize", [](ScriptedScreen& screen,
                  Arguments& arguments) { screen.Add({.kind = ScreenEvent::kResized, .point = arguments.Point()}); }},
    {"activate", AddPlain<ScreenEvent::kActivated>},
    {"deactivate", AddPlain<ScreenEvent::kDeactivated>},
    {"close", AddPlain<ScreenEvent::kClose>},
    {"logout", AddPlain<ScreenEvent::kSessionEnds>},
    {"end", AddPlain<ScreenEvent::kEnd>},
};

bool ReadLine(ScriptedScreen& screen, const std::string& line)
{
    std::istringstream words(line);
    char sign = 0;
    uint32_t time = 0;
    std::string name;
    // The sign is taken off by itself, since reading an unsigned number would accept "+20" as 20
    // and lose that it is relative. Without one, `sign` stays 0 and the time counts from the
    // start.
    if ((words >> std::ws).peek() == '+')
        words.get(sign);
    // Judged before the time is set, so that an unknown command leaves the script's time as it
    // was.
    if (!(words >> time >> name) || !kCommands.contains(name))
        return false;
    sign ? screen.After(time) : screen.At(time);
    Arguments arguments(words);
    kCommands.at(name)(screen, arguments);
    return arguments.isGood;
}

} // namespace

bool ScriptedScreen::ReadScript(const std::string& text, std::string* problem)
{
    std::istringstream lines(text);
    int number = 1;
    // Blank lines and comments count too, so that the number fits the text as written. The first
    // bad line ends the reading.
    for (std::string line; std::getline(lines, line); ++number) {
        const size_t first = line.find_first_not_of(" \t\r");
        if (first == std::string::npos || line[first] == '#')
            continue;
        if (!ReadLine(*this, line)) {
            *problem = "line " + std::to_string(number) + ": " + line;
            return false;
        }
    }
    return true;
}
