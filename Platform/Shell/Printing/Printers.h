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
DeviceNames ServicePrinter(const std::string& name);
bool IsFilePrinter(const DeviceNames& names);

// The default printer first. The service is asked anew; what it says is remembered for the two below.
std::vector<std::string> FindPrinters();
DeviceNames DefaultPrinter(); // the file when the service has none
bool IsPrinterThere(const std::string& name);
