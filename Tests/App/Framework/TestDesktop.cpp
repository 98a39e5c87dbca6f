/*
 * Puts the program on a scripted screen with folders and settings of its own, and gives the
 * environment back afterwards. The constructor redirects folders, registry, locale and complaints
 * first, and then lets Restart make the screen and reset the globals. The destructor takes the
 * screen away before it looks at the complaints.
 */
#include "Tests/App/Framework/TestDesktop.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Kernel/Debugger.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/Kernel/Registry.h"
#include "Platform/User/ScreenAccess.h"

#include <filesystem>
#include <gtest/gtest.h>

TestDesktop::TestDesktop()
{
    const std::pair<const char*, const char*> userFolders[] = {
        {"XDG_CONFIG_HOME", "config"}, {"XDG_DATA_HOME", "data"}, {"XDG_RUNTIME_DIR", "runtime"}};
    for (const auto& [variable, name] : userFolders) {
        const char* const before = std::getenv(variable);
        // No value stands for a variable that wasn't set, which differs from an empty one: the
        // destructor removes the first and sets the second again.
        variablesBefore[variable] = before ? std::optional<std::string>(before) : std::nullopt;
        std::filesystem::create_directory(folder.Real(name));
        setenv(variable, folder.Real(name).c_str(), 1);
    }
    SetRegistryFile(folder.Real("registry").c_str());
    SetLocaleSettings({.decimalSeparator = '.'});
    SetShellScript(&shell);
    RecordDebuggerText(&complaints);
    Restart();
}

TestDesktop::~TestDesktop()
{
    SetScreen(nullptr);
    RecordDebuggerText(nullptr);
    EXPECT_EQ(complaints, "");
    SetShellScript(nullptr);
    SetLocaleSettings({});
    SetRegistryFile(nullptr);
    dataFiles = {};
    for (const auto& [variable, before] : variablesBefore) {
        if (before)
            setenv(variable.c_str(), before->c_str(), 1);
        else
            unsetenv(variable.c_str());
    }
}

void TestDesktop::Restart()
{
    // emplace destroys the old screen, so the program has to let go of it first.
    SetScreen(nullptr);
    SetScreen(&screen.emplace());
    preferences = {};
    dataFiles = {};
    CurrentTool = LastSelectionTool = kSelectionTool;
    SavedTool = kNoTool;
    DecimalSeparator = '.';
    AltGrDown = false;
}

PixelPoint MiddleOf(WindowHandle window)
{
    const PixelRect rect = WindowRectOf(window);
    return {rect.left + rect.Width() / 2, rect.top + rect.Height() / 2};
}

PixelPoint PointIn(WindowHandle window, PixelPoint inClientArea)
{
    // Converts its own copy in place, so the caller's point stays as it was.
    ClientToScreen(window, &inClientArea);
    return inClientArea;
}
