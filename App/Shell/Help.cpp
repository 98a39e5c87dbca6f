/*
 * Shows the program's help, either in the WinHelp viewer or as a page in the user's browser.
 * OpenHelpPage prefers the browser and falls back on ShowHelp when none is found.
 */
#include "App/Shell/MainApplication.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Shell/WebBrowser.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/Browser.h"
#include "Platform/Shell/DesktopBrowser.h"
#include "Resources/StringIds.h"

bool MainApplication::ShowHelp(int32_t value, HelpCommand command)
{
    const auto ask = [this](uint32_t what, uintptr_t data) {
        return WinHelpA(frameWindow, dataFiles.help.FileSystemName(), what, data);
    };
    switch (command) {
    case kHelpContents:
        // The contents are opened first, so that the macro sent next has a help file to act on.
        // The answer is that of the macro alone.
        ask(HELP_CONTENTS, 0);
        return ask(HELP_COMMAND, AsParam(value ? "Search()" : "Contents()"));
    case kHelpTopic:
        return ask(HELP_CONTEXT, value);
    case kHelpQuit:
        return ask(HELP_QUIT, 0);
    case kHelpOnHelp:
        return ask(HELP_HELPONHELP, 0);
    }
    return false;
}

// An address without a scheme is that of a page beside the help.
static std::string HelpPageAddress()
{
    const std::string address = LoadUIString(kStringsAddresses, kAddressHelpPage);
    if (address.find("://") != std::string::npos)
        return address;
    const std::string help = RealPath(dataFiles.help.FileSystemName());
    // The slash is kept: "/opt/app/main.hlp" gives "/opt/app/" before the page is added. Without
    // any slash, rfind answers npos, which plus 1 is 0, and the folder part is empty.
    return FileAddress(help.substr(0, help.rfind('/') + 1) + address);
}

void MainApplication::OpenHelpPage()
{
    if (const std::string browser = FindBrowser(); !browser.empty())
        OpenURLInBrowser(HelpPageAddress(), browser);
    else
        ShowHelp(0, kHelpContents); // which says that there is none
}
