#pragma once

#include "Platform/Gdi/GdiObjects.h"

#include <memory>

// Printers are those of the print service, and a file, which is always there. They take PostScript as it is.

constexpr int32_t kPortrait = 1, kLandscape = 2;

// What the user chose for a printer; the program keeps it in a global memory block.
struct DeviceMode {
    char paper[32] = "A4";                   // the name that the print service and PostScript know
    int32_t paperWidth = 0, paperHeight = 0; // of the upright sheet, in tenths of a millimetre
    int32_t orientation = kPortrait;
    int32_t copies = 1;
};

// Names a printer; in a global memory block too.
struct DeviceNames {
    char driver[32] = "";
    char device[128] = "";
    char port[260] = ""; // the file's path for the printer that is a file
};

// Null when there is no such printer. `mode` may be null: the printer's own settings.
DeviceContext CreateDCA(const char* driver, const char* device, const char* port, const DeviceMode* mode);
DeviceContext CreateICA(const char* driver, const char* device, const char* port, const DeviceMode* mode); // only asks

struct PrintDocument {
    int32_t size = 20;
    const char* name = nullptr;
    const char* outputFile = nullptr;
};
// Above 0 when they succeed. Each job is one StartDocA and one EndDoc, each page one StartPage and one EndPage.
// When StartDocA or EndDoc fails, the user has cancelled or has been told why.
int32_t StartDocA(DeviceContext dc, const PrintDocument* document);
int32_t StartPage(DeviceContext dc);
int32_t EndPage(DeviceContext dc);
int32_t EndDoc(DeviceContext dc);

constexpr int32_t QUERYESCSUPPORT = 8, PASSTHROUGH = 19, POSTSCRIPT_PASSTHROUGH = 4115;
// QUERYESCSUPPORT: `input` is the escape asked about, as int32. The other two: a uint16 count, then that many bytes for
// the printer. Above 0 when it is supported and succeeds, 0 when it is not supported.
int32_t Escape(DeviceContext dc, int32_t escape, int32_t size, const void* input, void* output);

// A job's way to its printer, behind a context.
class PrinterTarget {
public:
    virtual ~PrinterTarget() = default;
    virtual int32_t Capability(int32_t item) = 0; // of GetDeviceCaps
    virtual int32_t StartDocument(const PrintDocument& document) = 0;
    virtual int32_t StartPage() = 0;
    virtual int32_t EndPage() = 0;
    virtual int32_t EndDocument() = 0;
    virtual int32_t Escape(int32_t escape, int32_t size, const void* input, void* output) = 0;
};
// Owned by the context, which DeleteDC ends. What is drawn on it goes nowhere: its pages are PostScript.
DeviceContext CreatePrinterContext(std::unique_ptr<PrinterTarget> target);
PrinterTarget* PrinterOf(DeviceContext dc); // null for other contexts
