#pragma once

#include "App/IO/Streams/PrinterStreamBuf.h"

#include <istream>
#include <memory>
#include <ostream>

// Streams that own an open PrinterStreamBuf.

class BufferedInputStream : public std::istream {
public:
    explicit BufferedInputStream(std::unique_ptr<PrinterStreamBuf> opened);

private:
    std::unique_ptr<PrinterStreamBuf> buffer;
};

class BufferedOutputStream : public std::ostream {
public:
    explicit BufferedOutputStream(std::unique_ptr<PrinterStreamBuf> opened);
    ~BufferedOutputStream() override; // flushes

private:
    std::unique_ptr<PrinterStreamBuf> buffer;
};

// Passes PostScript through to the printer's page. Null without memory.
std::unique_ptr<std::ostream> OpenPrinterStream(DeviceContext printer);
