/*
 * Runs the program in nested layers, each of which undoes its own part before it returns. WinMain
 * reads the command line and tries to hand it over; if no instance takes it, RunFirstInstance
 * holds the resource module, and RunWithResources holds OLE and the application itself. The result
 * travels back out through the same layers, and a failure is printed where it is found.
 */
#include "App/Shell/Start/WinMain.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/Shell/MainApplication.h"
#include "App/Shell/Start/HandOver.h"
#include "App/Shell/Start/Registration.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/Exchange/Ole.h"

#include <cstdio>
#include <utility>

static ProgramEnd Fail(const std::string& reason)
{
    std::fprintf(stderr, "Vertiscape cannot start: %s.\n", reason.c_str());
    return ProgramEnd::kFailed;
}

static void NameMissingFiles(const StartupFileList& files)
{
    for (const std::string& name : files.missing)
        std::fprintf(stderr, "Vertiscape can't find or read %s\n", RealPath(name.c_str()).c_str());
}

static ProgramEnd RunWithResources(MainApplication& program, const std::string& commandTail)
{
    // Comes before OLE and the windows, so a start that only registers or unregisters shows
    // nothing.
    if (!HandleRegistrationSwitch(commandTail))
        return ProgramEnd::kOrdinary;
    NameMissingFiles(program.startupFiles);
    if (OleInitialize(nullptr) != S_OK)
        return Fail("dragging and dropping could not be set up");

    program.Initialize();
    const bool hasRun = program.RunSequence();
    // Also needed after a failed run, as it clears what StartUp left. OLE ends after it, once the
    // frame is gone.
    program.Shutdown();
    OleUninitialize();
    return hasRun ? ProgramEnd::kOrdinary : Fail("its main window could not be made");
}

static ProgramEnd RunFirstInstance(MainApplication& program, const std::string& commandTail)
{
    program.resourceModule = LoadLibraryA("ZVRes.dll");
    if (!program.resourceModule)
        return Fail("its resources are missing or damaged: " + RealPath((ProgramFolder() + "ZVRes").c_str()));
    const ProgramEnd end = RunWithResources(program, commandTail);
    FreeLibrary(std::exchange(program.resourceModule, nullptr));
    return end;
}

ProgramEnd WinMain(MainApplication& program, const std::string& commandTail, int32_t showCommand)
{
    // May be switched with blocks still in use, because each block's header tells where it came
    // from.
    const int poolsBefore = std::exchange(PoolsEnabled, 1);
    program.startupFiles = ParseCommandLine(commandTail);
    program.showCommand = showCommand;
    const bool isHandedOver = HandOverToRunningInstance(program.startupFiles, program.startTurn);
    // Only the files that exist are handed over, so this start has to name the missing ones
    // itself.
    if (isHandedOver)
        NameMissingFiles(program.startupFiles);
    const ProgramEnd end = isHandedOver ? ProgramEnd::kHandedOver : RunFirstInstance(program, commandTail);
    PoolsEnabled = poolsBefore;
    return end;
}
