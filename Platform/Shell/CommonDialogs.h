#pragma once

#include "Platform/Gdi/Printing.h"
#include "Platform/Kernel/GlobalMemory.h"
#include "Platform/User/Dialogs/Dialogs.h"

// Choosing files. The dialogs look like the rest of the program and show users /home/...; what they answer are the
// program's paths. A template brings controls of the program's own, which stand below the usual ones. A hook sees the
// messages of the dialog before it does, or with OFN_EXPLORER those of a child of it that holds the program's controls,
// and answers whether it has handled them.
constexpr uint32_t OFN_OVERWRITEPROMPT = 0x2, OFN_HIDEREADONLY = 0x4, OFN_NOCHANGEDIR = 0x8, OFN_ENABLEHOOK = 0x20,
                   OFN_ENABLETEMPLATE = 0x40, OFN_PATHMUSTEXIST = 0x800, OFN_FILEMUSTEXIST = 0x1000,
                   OFN_NOTESTFILECREATE = 0x10000, OFN_EXPLORER = 0x80000;

struct FileDialogRecord {
    uint32_t size = 76;
    WindowHandle owner = nullptr;
    ModuleHandle instance = nullptr; // holds the template
    const char* filter =
        nullptr;              // pairs of a name and patterns joined by ";", each ended by a NUL; one more at the end
    uint32_t filterIndex = 0; // from 1; becomes the chosen one
    char* file = nullptr;     // the name proposed; becomes the chosen path
    uint32_t fileSize = 0;
    char* fileTitle = nullptr; // becomes the name alone; may be null
    uint32_t fileTitleSize = 0;
    const char* initialFolder = nullptr;
    const char* title = nullptr; // null: "Open" or "Save As"
    uint32_t flags = 0;
    const char* defaultExtension = nullptr; // without its dot; the hook may change it while the dialog runs
    LPARAM hookData = 0;
    DialogProcedure hook = nullptr; // WM_INITDIALOG brings this record
    NameOrNumber templateName = 0;
};

// Whether a document that is open has this file, which then is not printed over. The program tells how to know, at its
// start.
bool IsFileOfDocument(const char* path);
void SetIsFileOfDocument(bool (*answer)(const char* path));
// Whether a file may be replaced. The reason to ask is a sentence that names it.
bool AskToReplace(WindowHandle owner, const std::string& reason);

// False when the user cancels and on failure.
bool GetOpenFileNameA(FileDialogRecord* record);
bool GetSaveFileNameA(FileDialogRecord* record);
// Why the last dialog failed; 0 after a cancel.
uint32_t CommDlgExtendedError();
constexpr uint32_t FNERR_INVALIDFILENAME = 0x3002; // the proposed name cannot be one
constexpr uint32_t PDERR_NODEFAULTPRN = 0x1008;

// WM_NOTIFY to the hook: the user chose another file type, in the combo box with the id 1136 of the hook window's
// parent.
constexpr uint32_t CDN_TYPECHANGE = 0xFFFFFDA1;
constexpr int32_t kFileTypeCombo = 1136;

// Printers.
constexpr uint32_t PD_PRINTSETUP = 0x40, PD_RETURNDC = 0x100, PD_RETURNDEFAULT = 0x400, PD_ENABLEPRINTHOOK = 0x1000,
                   PD_ENABLESETUPHOOK = 0x2000;
struct PRINTDLG {
    uint32_t size = sizeof(PRINTDLG);
    WindowHandle owner = nullptr;
    GlobalHandle deviceMode = nullptr;  // a DeviceMode and a DeviceNames: what the dialog starts with, made anew when
    GlobalHandle deviceNames = nullptr; // null, and what was chosen; the record's owner frees them
    DeviceContext dc = nullptr;         // with PD_RETURNDC; the caller deletes it
    uint32_t flags = 0;
    DialogProcedure printHook = nullptr, setupHook = nullptr;
};
// With PD_RETURNDEFAULT nothing is shown: the default printer, or the file on the locale's paper.
bool PrintDlgA(PRINTDLG* record);
