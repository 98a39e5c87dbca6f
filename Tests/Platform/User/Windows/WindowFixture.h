#pragma once

#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <gtest/gtest.h>
#include <map>
#include <optional>

// A screen without a display, and windows that write down what they are told.
class WindowFixture : public ::testing::Test {
protected:
    // Answers in place of the default procedure, or nothing.
    using Handler = std::function<std::optional<LRESULT>(WindowHandle, uint32_t, WPARAM, LPARAM)>;

    WindowFixture();
    void TearDown() override;

    // Known by its title.
    WindowHandle Make(const char* title, uint32_t style, const PixelRect& frame, WindowHandle parent = nullptr,
                      Handler handler = {}, uint32_t exStyle = 0);
    // For a window that others create from this class, under its title.
    void Answer(const char* title, Handler handler) { handlers[title] = std::move(handler); }
    static constexpr char kClass[] = "RecorderClass";
    // The main window, shown, with what it was told on the way forgotten.
    WindowHandle MakeMain(Handler handler = {});

    void RunUntilIdle(); // until the program would wait and nothing is on its way

    // "title MESSAGE" for each message of the list since the last call.
    std::vector<std::string> Told(std::vector<uint32_t> messages);

    ScriptedScreen screen;

private:
    static LRESULT Procedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

    struct Entry {
        std::string title;
        uint32_t message;
    };
    std::vector<Entry> log;
    std::map<std::string, Handler> handlers;
};

std::string MessageName(uint32_t message);
