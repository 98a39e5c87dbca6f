#pragma once

#include "Platform/Gdi/Printing.h"
#include "Platform/Kernel/Files/FileDraft.h"

#include <ostream>
#include <string>

// A printer as the program sees it: it takes PostScript, and its pages begin with the device's own coordinates, pixels
// from the top left corner of what can be printed on.
class PrintJob : public PrinterTarget {
public:
    PrintJob(const DeviceNames& names, const DeviceMode& mode) : names(names), mode(mode) {}
    ~PrintJob() override;

    int32_t Capability(int32_t item) override;
    int32_t StartDocument(const PrintDocument& document) override;
    int32_t StartPage() override;
    int32_t EndPage() override;
    int32_t EndDocument() override;
    int32_t Escape(int32_t escape, int32_t size, const void* input, void* output) override;

private:
    enum class Delivery { kDone, kRefused, kCancelled };

    PixelSize Sheet() const; // in pixels
    bool FindPrinter();
    bool ChooseFile(const PrintDocument& document);
    std::unique_ptr<std::ostream> OpenOutput();
    void WriteHeader();
    Delivery Deliver();
    Delivery SendToService();
    void Abandon();

    DeviceNames names;
    const DeviceMode mode;
    std::string title;
    std::string file;                  // what a file printer makes
    std::unique_ptr<FileDraft> draft;  // of that, or of what goes to the print service
    std::unique_ptr<std::ostream> out; // null between jobs
    int32_t pages = 0;
    bool isOnPage = false;
};
