/*
 * Fills the tables for memory, preferences, debug output, progress, strings, alerts and streams.
 * Most entries pass through Slot, which stops null references and memory failures; a few are plain
 * functions that the plug-in calls directly. Progress calls go either to the progress display or
 * to the busy cursor, as plugInProgressSwitch says. Stream calls work on the buffer of a std::ios
 * and record failures in its state, which later calls consult.
 */
#include "App/Art/UserInterface.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Core/KVAccess.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Resources/StringIds.h"

#include <cstdio>
#include <istream>
#include <ostream>

// Free takes its block by pointer, so null gets through to ReleaseBlock. GetSize is entered
// without a Slot and so has none of its checks.
const ZVMemorySuite kZVMemory = {
    .Allocate = Slot([](size_t size) { return AllocateBlock(size); }),
    .Free = Slot([](void* block) { ReleaseBlock(block); }),
    .GetSize = GetBlockSize,
};

// Each entry reads the global preferences when called, so a changed setting shows at the next
// call.
const ZVPreferenceSuite kZVPreference = {
    .GetViewSetting1 = [] { return preferences.viewSetting1; },
    .GetViewSetting2 = [] { return preferences.viewSetting2; },
    .GetRenderSetting = [] { return preferences.renderSetting; },
    .GetRenderFlag = [] { return preferences.renderFlag; },
    .GetBeepWhenDone = [] { return preferences.beepWhenDone; },
    .GetExportSetting = [] { return preferences.exportSetting; },
    .GetShadeMappedArt = [] { return preferences.renderOptionC; },
};

// Variadic, so that one function fits slots whose callers pass differing arguments.
static void* PutNothing(void*, ...)
{
    return nullptr;
}

// Built by a lambda called on the spot, because the table is const and its arrays have to be
// filled before that takes effect.
const ZVDebugSuite kZVDebug = [] {
    // The two arrays start out as null pointers; the fills below give every element a function
    // that can be called.
    ZVDebugSuite suite = {[]() -> void* { return nullptr; }, PutNothing, {}, PutNothing, {}};
    std::ranges::fill(suite.Put2To8, PutNothing);
    std::ranges::fill(suite.Put10To22, PutNothing);
    return suite;
}();

// The size LoadString assumes for the plug-in's buffer: up to 255 characters and the closing zero.
static constexpr int32_t kProgressTextSize = 256;

// The switch is read anew in each call and not remembered from Begin, so it must stay the same
// until End, or one kind of display is begun and the other ended. Where the busy cursor has no
// counterpart, void() gives the conditional a second arm of the same type.
const ZVProgressSuite kZVProgress = {
    .Begin = Slot([] {
        plugInProgressSwitch ? ProgressBegin(kProgressMessageRendering, kFirstProgressTotal) : BeginBusyCursor();
    }),
    .TestCancel = Slot([] { return plugInProgressSwitch && userInterface->ProgressPollCancel(); }),
    .SetTotal = Slot([](int32_t total) { plugInProgressSwitch ? ProgressSetTotal(total) : void(); }),
    .SetValue = Slot([](int32_t value) { plugInProgressSwitch ? ProgressSetValue(value) : SpinBusyCursor(); }),
    .Increment = Slot([](int32_t steps) { plugInProgressSwitch ? ProgressAdd(steps) : SpinBusyCursor(); }),
    .SetStatus = Slot([](const char& title) { plugInProgressSwitch ? ProgressSetTitle(&title) : void(); }),
    .SetText = Slot([](const char& text) { plugInProgressSwitch ? ProgressSetMessageText(&text) : void(); }),
    .End = Slot([] { plugInProgressSwitch ? ProgressEnd() : EndBusyCursor(); }),
    .LoadString = Slot([](char& buffer, int32_t group, int32_t index) {
        // The text goes through "%s" so that a percent sign in it is not taken for a format. With
        // the switch off the buffer receives an empty string.
        std::snprintf(&buffer, kProgressTextSize, "%s", plugInProgressSwitch ? LoadUIString(group, index).c_str() : "");
    }),
    .BeginBusyCursor = BeginBusyCursor,
    .SpinBusyCursor = SpinBusyCursor,
    .EndBusyCursor = EndBusyCursor,
    .ReportFailure = Slot([] { application->NoMemoryAlert(); }),
};

const ZVVDIUtilSuite kZVVDIUtil = {
    .LoadPluginString = Slot<1>([](KVPlugin* plugin, int32_t list, int32_t index, char& buffer, int32_t size) {
        // A plug-in's string has the id abs(list) + index: list -200 and index 3 give 203. Without
        // a plug-in the host's own strings serve, and a negative size is raised to 0, as it would
        // otherwise turn into a huge size_t. The answer is 0 even if no string was found.
        if (plugin)
            LoadStringA(GetPluginResourceHandle(plugin), std::abs(list) + index, &buffer, size);
        else
            std::snprintf(&buffer, std::max(size, 0), "%s", LoadUIString(std::abs(list), index).c_str());
        return 0;
    }),
    .ShowAlert = Slot(
        [](uint16_t templateId, const char& text, int32_t buttons) { return RunAlert(templateId, &text, buttons); }),
};

// Straight through the stream's buffer, which is the same for reading and for writing.

static std::ios* Read(std::ios& stream, void* buffer, int32_t count)
{
    // With 10 bytes wanted and 4 left, the 4 are stored, and 4 < 10 marks the stream as ended and
    // failed. A negative count asks for 0 bytes and succeeds; a null buffer fails whatever the
    // count.
    if (!buffer || !stream.good() || stream.rdbuf()->sgetn(static_cast<char*>(buffer), std::max(count, 0)) < count)
        stream.setstate(std::ios::eofbit | std::ios::failbit);
    return &stream;
}

static std::ios* Write(std::ios& stream, const void* buffer, int32_t count)
{
    // A short write sets badbit, after which good() is false and further writes fail without
    // touching the buffer.
    if (!buffer || !stream.good() ||
        stream.rdbuf()->sputn(static_cast<const char*>(buffer), std::max(count, 0)) < count)
        stream.setstate(std::ios::badbit);
    return &stream;
}

static std::ios::openmode DirectionOf(std::ios& stream)
{
    // A stream that can both read and write counts as an output stream here, so its write position
    // is the one used.
    return dynamic_cast<std::ostream*>(&stream) ? std::ios::out : std::ios::in;
}

// Slot needs a lambda, since it takes the types from operator(), which a plain function lacks.
static constexpr auto kReader =
    Slot([](std::ios& stream, void* buffer, int32_t count) { return Read(stream, buffer, count); });
static constexpr auto kWriter =
    Slot([](std::ios& stream, const void* buffer, int32_t count) { return Write(stream, buffer, count); });

const ZVStreamSuite kZVStream = {
    .Read = Slot([](std::ios& stream, void* buffer, int32_t count) {
        // sgetc looks at the next byte without consuming it. At the end of the data the first byte
        // becomes 0xFF, the low byte of EOF, before Read marks the failure; Read2 and Read3 leave
        // the buffer alone in that case.
        if (buffer && count > 0 && stream.good() && stream.rdbuf()->sgetc() == EOF)
            *static_cast<uint8_t*>(buffer) = 0xFF;
        return Read(stream, buffer, count);
    }),
    .Read2 = kReader,
    .Read3 = kReader,
    .IsGood = Slot([](std::ios& stream) { return stream.good(); }),
    .Tell = Slot([](std::ios& stream) -> std::streamoff {
        // An offset of 0 from the current place moves nothing and yields the position, or -1 if
        // the buffer cannot tell it.
        return stream.rdbuf()->pubseekoff(0, std::ios::cur, DirectionOf(stream));
    }),
    .Seek = Slot([](std::ios& stream, int32_t position) -> std::streamoff {
        const std::streamoff reached = stream.rdbuf()->pubseekoff(position, std::ios::beg, DirectionOf(stream));
        // After a short read has set eof and fail, a successful seek to 0 makes the stream good
        // again; a stream with badbit keeps its state.
        if (reached == position && stream.eof() && !stream.bad()) // having met the end is no failure of the file
            stream.clear();
        return reached;
    }),
    .Write = kWriter,
    .Write2 = kWriter,
    .Write3 = kWriter,
    .Flush = Slot([](std::ios& stream) {
        if (stream.rdbuf()->pubsync() != 0)
            stream.setstate(std::ios::badbit);
        return &stream;
    }),
};
