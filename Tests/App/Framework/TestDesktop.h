#pragma once

#include "Platform/Shell/ShellScript.h"
#include "Platform/User/User.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <map>
#include <optional>

// While it exists, the program has a scripted screen, scripted printers and file dialogs, user folders that go with
// it, and settings and tools as at a first start. Nothing of the real user's is touched.
class TestDesktop {
public:
    TestDesktop();
    ~TestDesktop();

    // A new screen, and the program's globals as before its start. The folders keep what is in them.
    void Restart();

    TemporaryFolder folder; // holds "config", "data" and "runtime", and is free for a test's files
    std::optional<ScriptedScreen> screen;
    ShellScript shell;
    std::string complaints; // what DebugAlert has said; the test fails unless it is empty at the end

private:
    std::map<std::string, std::optional<std::string>> variablesBefore;
};

// Of a window, on the screen.
PixelPoint MiddleOf(WindowHandle window);
PixelPoint PointIn(WindowHandle window, PixelPoint inClientArea);
