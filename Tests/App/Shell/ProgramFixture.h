#pragma once

#include "App/Shell/MainApplication.h"
#include "Tests/App/Framework/TestDesktop.h"

#include <deque>
#include <gtest/gtest.h>

// The whole program on a scripted screen, with user folders of its own. A test plays the user:
//
//     Start();
//     AnswerAlert(kAlertYes);
//     Choose(kMenuClose);
//     EXPECT_EQ(Alerts().size(), 1u);
//
// Each action returns once the program has dealt with it. What is to happen in a modal dialog is said beforehand; a
// dialog that nobody expects fails the test, and is closed.
class ProgramFixture : public testing::Test, public TestDesktop {
public:
    ~ProgramFixture() override;

    void Start(const std::string& commandTail = "");
    void End(); // as after Exit, without asking to save; a Start after it is the user's next one
    // A script is over, and the program ends, after ten seconds without input; long drawing moves its clock that far.
    void KeepScriptRunning() { screen->At(INT32_MAX).Move({}); }
    bool HasQuit() const { return hasQuit; }

    // --- The user. Points are on the screen; PointIn and MiddleOf make them.

    void Choose(int16_t command); // fails the test when its item is gray
    bool CanChoose(int16_t command);
    std::string MenuText(int16_t command);
    void Click(PixelPoint at);
    void DoubleClick(PixelPoint at);
    void Drag(PixelPoint from, PixelPoint to);
    void Hold(const std::string& key); // "Shift", "Space"; until LetGo
    void LetGo(const std::string& key);
    void Press(const std::string& combination); // "Ctrl+Z"
    void Type(const std::string& text);
    void Wait(uint32_t milliseconds = 50);              // also for what was put into `screen` directly
    void RunUntil(const std::function<bool()>& isDone); // the program's own loop, which waits for input

    // --- Dialogs

    void InNextDialog(std::function<void(WindowHandle dialog)> act); // which has to end it
    void AnswerAlert(int button);
    void ForgetAnswers() { dialogActions.clear(); }                   // those for dialogs that need not have come
    const std::vector<std::string>& Alerts() const { return alerts; } // the texts of those answered
    void AnswerFileDialog(const std::string& name, uint32_t formatFromOne = 1); // a file in `folder`
    void ClickItem(WindowHandle dialog, int item);
    void PickEntry(WindowHandle dialog, int item, int entryFromOne);     // of a popup, with the keyboard
    void FillIn(WindowHandle dialog, int item, const std::string& text); // as typed over what the field has

    // Into the folder that VERTISCAPE_PICTURES names, as NAME.png; nothing happens without it.
    void SavePicture(const std::string& name);

    std::unique_ptr<MainApplication> app; // between Start and End
    std::function<std::unique_ptr<MainApplication>()> makeApplication = std::make_unique<MainApplication>;
    bool isInOwnLoop = false;    // RunUntil waits for a message
    bool takesAnyDialog = false; // it is left to the screen's script

private:
    ScriptedScreen& Now();
    void LookForDialog();
    void ReadQuestion();

    std::deque<std::function<void(WindowHandle)>> dialogActions;
    std::vector<WindowHandle> dialogsSeen;
    WindowHandle questionRead = nullptr; // the last one
    std::vector<std::string> alerts;
    bool hasQuit = false;
};
