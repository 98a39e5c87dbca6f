#pragma once

#include "Platform/Gdi/Gdi.h"
#include "Platform/Shell/Shell.h"
#include "Platform/User/User.h"

#include <memory>
#include <string>
#include <vector>

// A small program that uses the platform as the real one does: documents in a frame with menu bar and accelerators, a
// floating palette, a modal dialog with every control, a popup menu, drags that poll the mouse, and the dialogs for
// files and printers. It runs on any screen.

enum TestCommand : uint16_t {
    kNewDocument = 200,
    kOpenFile = 201,
    kCloseDocument = 203,
    kSaveFile = 206,
    kPageSetup = 209,
    kPrint = 210,
    kExit = 212,
    kUndo = 300,
    kCut = 302,
    kCopy = 303,
    kPaste = 304,
    kShowPalette = 401,
    kShowControls = 402,
    kCascade = 603,
    kTile = 604,
    kFirstTool = 1001, // rectangles; the tools are in the popup menu of a document, too
    kEllipseTool = 1002,
    kSmoothTool = 1003,
    kLastTool = kSmoothTool,
};

class TestDocument;
class TestPalette;

class TestProgram {
public:
    explicit TestProgram(ModuleHandle resources);
    ~TestProgram();

    bool Start(); // shows the frame with a document
    void Run();   // until it is closed

    void Note(const std::string& what) { notes.push_back(what); }

    ModuleHandle resources;
    WindowHandle frame = nullptr, client = nullptr;
    std::vector<std::unique_ptr<TestDocument>> documents;
    std::unique_ptr<TestPalette> palette;
    std::vector<std::string> notes; // what happened, for those who look on
    int32_t tool = kFirstTool;

    TestDocument* ActiveDocument() const;
    void DoCommand(uint32_t command);
    void CloseDocument(TestDocument* document); // which is gone afterwards

private:
    static LRESULT FrameProcedure(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleFrame(uint32_t message, WPARAM wParam, LPARAM lParam);
    bool CreateClient();
    void EnableCommands();
    void ChooseFile(bool save);
    void ChoosePrinter(uint32_t flags);
    bool TakeKeys(const WindowMessage& message);

    AcceleratorHandle accelerators = nullptr;
    PRINTDLG printer;
    bool isSwitching = false; // activation goes to the frame and back within one message
};
