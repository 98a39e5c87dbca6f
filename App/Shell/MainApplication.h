#pragma once

#include "App/Framework/Application/Application.h"
#include "App/Shell/Start/HandOver.h"
#include "Platform/User/Input/MessageLoop.h"

class ProgramServices;
class ToolPalette;

// The program: the application with its main frame, its message loop, its palettes and its commands.
class MainApplication : public Application {
public:
    MainApplication();
    ~MainApplication() override;

    // --- From the start to the end (RunSequence.cpp). The resources are loaded before, and freed afterwards.

    void Initialize();
    bool RunSequence(); // StartUp, Run and WindUp; false when it could not start
    void Shutdown();

    bool StartUp();
    void WindUp();

    // --- The main frame (MainFrame.cpp)

    void Quit() override;
    void ShowInfoBar(bool show);
    void ShowToolName(int32_t tool) override;

    // --- The message loop (MessageLoop.cpp)

    void Run();
    void HandleMessage(WindowMessage& message);

    // --- Menus (MenuCommands.cpp, MenuEnabling.cpp)

    void DoMenuCommand(int16_t id) override;
    void EnableMenuCommands() override;
    void About() override;

    // --- Palettes (MainPalettes.cpp)

    void ShowPalette(int index) override;
    void SwitchToolPalette() override;
    void ToggleToolPalette() override;
    void ResetToolPalette() override;
    void SelectPaletteTool(int32_t tool, bool select) override;
    bool IsToolPaletteVisible() const override;

    // --- Files (FileDialogs.cpp)

    ViewWindow* NewDocument() override; // MainDocuments.cpp, as the next two
    void ExportClipboard() override;
    void ImportClipboard() override;
    bool AskOpenFile(FileSpec& file, FourCharCode& format, OpenFileKind kind, bool* customButton, bool plain) override;
    bool AskSaveFile(FileSpec& file, FourCharCode& format, const std::string& title) override;
    bool AskSaveFileName(FileSpec& folder, const std::string& prompt, const std::string& proposal) override;

    // --- Help (Help.cpp)

    bool ShowHelp(int32_t value, HelpCommand command) override;
    void OpenHelpPage(); // in the user's browser

    StartupFileList startupFiles;
    StartTurn startTurn; // until the frame is there
    int32_t showCommand = SW_SHOW;

    // Among the windows; null when they could not be made
    ToolPalette* objectToolPalette = nullptr;
    ToolPalette* documentToolPalette = nullptr;
    ToolPalette* currentToolPalette = nullptr; // one of the two

protected:
    virtual Window* NewInfoBar(); // yet to be created; null: the frame has none
    void RecordOpenPalettes() override;

private:
    bool InitInstance();
    void ExitInstance();
    void OpenStartupFiles();

    static LRESULT FrameWindowProc(WindowHandle frame, uint32_t message, WPARAM wParam, LPARAM lParam);
    bool CreateFrame();
    void DestroyFrame();
    bool OnCreateFrame(WindowHandle frame);
    bool CreateInfoBar();
    void LayOutFrame();
    void RememberFrame();
    bool RenewBrushes();
    bool MayEnd(bool isAnswered); // that it may, and nothing was changed since
    void End();
    LRESULT TakeHandedOverFiles(uint32_t message, WPARAM list);
    void OpenWaitingFiles();

    void Dispatch(WindowMessage& message);
    bool FilterKey(const WindowMessage& message); // these answer true when the message is used up
    bool DoFrameKey(const WindowMessage& message);
    bool PreTranslateMessage(const WindowMessage& message);
    bool TranslateShortcut(const WindowMessage& message);

    void EnableForHelp();
    void EnablePaletteItems();
    void EnableForCurrentWindow();

    void RestorePalettes();
    void CreateToolPalettes();

    struct WaitingFile {
        std::string path;
        bool print;
    };

    std::vector<WaitingFile> waitingFiles; // handed over, and not opened yet
    std::unique_ptr<ProgramServices> services;
    uintptr_t paletteTimer = 0;
    uint64_t changesAnsweredFor = 0; // so many there were when the user last said what to save
};
