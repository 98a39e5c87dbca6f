/*
 * Times the opening of a dialog full of controls, from a template in memory to a finished picture.
 * DialogSource writes the template once; each iteration creates the dialog from it, shows it and
 * has it painted on a scripted screen. Destroying it is left out of the time.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/User/Dialogs/Dialogs.h"
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <benchmark/benchmark.h>

namespace {

// Twenty rows fill three columns and leave 17 controls for the fourth.
constexpr int32_t kControls = 77, kRows = 20;

// Four columns of texts, fields, boxes, buttons and lists.
std::string DialogSource()
{
    constexpr std::pair<const char*, uint32_t> kClasses[] = {{"STATIC", SS_LEFT},
                                                             {"EDIT", WS_BORDER | WS_TABSTOP},
                                                             {"BUTTON", BS_AUTOCHECKBOX | WS_TABSTOP},
                                                             {"BUTTON", BS_PUSHBUTTON},
                                                             {"COMBOBOX", CBS_DROPDOWNLIST | WS_TABSTOP}};
    RecordWriter record;
    // The order and width of these writes are the layout that CreateDialogIndirectParamA reads
    // back, so none can be moved. The count written in the header must match the number of
    // controls that follow.
    record.LongWord(WS_POPUP | WS_CAPTION | WS_SYSMENU);
    record.LongWord(0);
    for (const int32_t number : {0, 0, 400, 330, kControls})
        record.Word(static_cast<uint16_t>(number));
    record.Text("");
    record.Text("Settings");
    record.Word(8);
    record.Text("MS Sans Serif");
    for (int32_t i = 0; i < kControls; ++i) {
        const auto& [name, style] = kClasses[i % 5];
        record.LongWord(style | WS_CHILD | WS_VISIBLE);
        record.LongWord(0);
        // Position, size and a number that starts at 1. Control 45 is in column 2 and row 5, so it
        // lies at 205, 85 and gets number 46. The last row ends at 321 and the last column at 395,
        // within the 400 by 330 of the dialog.
        for (const int32_t number : {5 + i / kRows * 100, 5 + i % kRows * 16, 90, 12, i + 1})
            record.Word(static_cast<uint16_t>(number));
        record.Text(name);
        record.Text("Settings of it");
    }
    return record.Take();
}

// From the call to a dialog that is painted and answers the user.
void OpenDialog(benchmark::State& state)
{
    ScriptedScreen screen;
    SetScreen(&screen);
    const std::string source = DialogSource();
    // Returning true for WM_INITDIALOG lets the system set the first focus; zero for everything
    // else leaves it to the default handling.
    const DialogProcedure procedure = [](WindowHandle, uint32_t message, WPARAM, LPARAM) -> intptr_t {
        return message == WM_INITDIALOG;
    };
    for (auto _ : state) {
        const WindowHandle dialog = CreateDialogIndirectParamA(source.data(), nullptr, procedure, 0);
        ShowWindow(dialog, SW_SHOW);
        UpdateWindow(dialog);
        benchmark::DoNotOptimize(screen.Picture());
        // The old dialog has to go before the next is opened, but that is not part of what is
        // measured.
        state.PauseTiming();
        DestroyWindow(dialog);
        state.ResumeTiming();
    }
    SetScreen(nullptr);
}
BENCHMARK(OpenDialog)->Unit(benchmark::kMicrosecond);

} // namespace
