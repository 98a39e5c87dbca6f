#pragma once

#include "Tests/App/Shell/ProgramFixture.h"

#include <map>
#include <random>

// Somebody who presses, drags, types and chooses without a plan, with nothing but the mouse and the keys. Each step
// looks at what is on the screen and adds to its script; it ends with all keys and buttons released.
class RandomUser {
public:
    RandomUser(ProgramFixture& program, uint32_t seed) : program(program), random(seed) {}

    void TakeStep();
    void BackOut(); // of a menu, a dialog or long work

    int32_t Between(int32_t least, int32_t most) { return least + static_cast<int32_t>(random() % (most - least + 1)); }
    bool OneIn(int32_t chances) { return Between(1, chances) == 1; }

    std::string lastStep; // in words

private:
    template<class List>
    auto OneOf(const List& choices)
    {
        return *(std::begin(choices) + Between(0, static_cast<int32_t>(std::size(choices)) - 1));
    }

    void ChooseFromMenu();
    void ChooseTool();
    void UseToolInView();
    void UsePalette();
    void UseWindowPart();
    void UseControlOf(WindowHandle window);
    void MoveWindowByFrame();
    void PressKey();
    void TypeText();
    void TurnWheel();
    void LetDesktopInterfere();
    void UseModalDialog(WindowHandle dialog);

    void PrepareAnswers();
    void Gesture(PixelPoint from, PixelPoint to);
    void DragSlowly(PixelPoint from, PixelPoint to);
    PixelPoint PlaceIn(WindowHandle window);
    PixelPoint PlaceInView();
    PixelPoint PlaceElsewhere();
    WindowHandle ModalDialog() const;
    ScriptedScreen& Script() { return *program.screen; }
    void Note(const std::string& words) { lastStep += words + ' '; }

    ProgramFixture& program;
    std::mt19937 random;
    std::map<uint32_t, int> timesChosen; // by the command of the menu item
    std::vector<PixelPoint> usedPlaces;  // of the view: something may be there now
};
