#pragma once

#include "Platform/Gdi/Printing.h"

#include <string>
#include <vector>

// The printers of the desktop's print service, and the one that is a file.

constexpr char kFileDriver[] = "File", kServiceDriver[] = "Print service"; // of DeviceNames

struct Paper {
    const char* name;
    int32_t width, height; // upright, in tenths of a millimetre
    bool isInInches;       // how people know it
};
const std::vector<Paper>& Papers();
void SetPaper(DeviceMode& mode, const Paper& paper);
DeviceMode UsualDeviceMode(); // on the locale's paper

DeviceNames FilePrinter();
DeviceNames ServicePrinter(const std::string& name); // without a name, its default printer
bool IsFilePrinter(const DeviceNames& names);

// The service may take its time, so it is asked on a thread of its own. The others tell what it said last.
void AskPrintService();
bool HasPrintServiceAnswered();           // since it was asked last
std::vector<std::string> KnownPrinters(); // the default printer first
DeviceNames DefaultPrinter(); // the file when the service has none; without a name until it has answered once
bool MayPrinterBeThere(const std::string& name);
