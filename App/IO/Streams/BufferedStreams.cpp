/*
 * Ties a stream to the PrinterStreamBuf that it owns; the base gets the raw pointer before the
 * move, which leaves the object itself where it is.
 */
#include "App/IO/Streams/BufferedStreams.h"

BufferedInputStream::BufferedInputStream(std::unique_ptr<PrinterStreamBuf> opened)
    : std::istream(opened.get()),
      buffer(std::move(opened))
{
}

BufferedOutputStream::BufferedOutputStream(std::unique_ptr<PrinterStreamBuf> opened)
    : std::ostream(opened.get()),
      buffer(std::move(opened))
{
}

// A printer leaves an unfinished line for the next flush.
BufferedOutputStream::~BufferedOutputStream()
{
    // With one whole line and a part of the next pending, the first flush sends the line and the
    // second the part. A failed flush ends the loop through good().
    while (good() && buffer->HasPendingOutput())
        flush();
}

std::unique_ptr<std::ostream> OpenPrinterStream(DeviceContext printer)
{
    auto buffer = std::make_unique<PrinterStreamBuf>(PrinterStreamBuf::kWriting);
    if (buffer->Open())
        return nullptr;
    buffer->UsePrinter(printer);
    return std::make_unique<BufferedOutputStream>(std::move(buffer));
}
