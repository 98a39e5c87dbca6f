#pragma once

#include "App/System/Scratch.h"

#include <new>
#include <stdexcept>
#include <utility>

// The program has one way of failing: RaiseFailure leaves every frame up to the outermost operation
// that can fail, which gives back all memory the operation took and answers the code.
enum FailureCode {
    kFailNone = 0,
    kFailOutOfMemory = 1,
    kFailDiskFull = 2,
    kFailUserCancel = 3,
};

// Carries the code to the trap. Nothing but FailureTrap catches it.
struct RaisedFailure {
    int code;
};

// Only inside a trap. File and line serve the reader of a debugger.
[[noreturn]] void RaiseFailure(const char* file, int line, int code);

class FailureTrap {
public:
    // Runs `work` in scratch mode and answers 0, or the code of the failure that ended it; then
    // everything allocated meanwhile is gone and the caller undoes the rest of its own changes.
    // Inside another trap it only goes one level deeper: a failure passes through to the outer one.
    template<class Work>
    static int Run(Work&& work)
    {
        if (GetScratchLevel() != 0) {
            BeginScratch();
            std::forward<Work>(work)();
            EndScratch();
            return kFailNone;
        }
        return RunOutermost(std::forward<Work>(work));
    }

private:
    template<class Work>
    static int RunOutermost(Work&& work)
    {
        BeginScratch();
        int code = kFailNone;
        try {
            std::forward<Work>(work)();
        } catch (const RaisedFailure& failure) {
            code = failure.code;
        } catch (const std::bad_alloc&) {
            code = kFailOutOfMemory;
        } catch (const std::length_error&) { // a container asked for more than there can ever be
            code = kFailOutOfMemory;
        }
        if (code == kFailNone)
            EndScratch();
        else
            AbortScratch();
        return code;
    }
};

// Sends the message to the debugger's output and stops in an attached debugger.
void DebugAlert(const char* message);

// Callers bracket alerts, saves and some dialogs with a nonzero and a zero flag.
void SetAllocNesting(int flag);
void SetFailureState(int value);
