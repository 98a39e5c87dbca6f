/*
 * Passes the printing calls for a context on to the PrinterTarget that it owns. Each call looks
 * its target up through PrinterOf and returns 0 when there is none, so a context without a printer
 * looks like a failed call.
 */
#include "Platform/Gdi/Printing.h"

#include "Platform/Gdi/ContextRecord.h"

DeviceContext CreatePrinterContext(std::unique_ptr<PrinterTarget> target)
{
    if (!target)
        return nullptr;
    const auto context = std::make_shared<ContextRecord>();
    context->printer = std::move(target);
    return AddContext(context);
}

PrinterTarget* PrinterOf(DeviceContext dc)
{
    const ContextRecord* context = ContextRecord::Of(dc);
    // The pointer stays owned by the context and must not be used beyond its life.
    return context ? context->printer.get() : nullptr;
}

int32_t StartDocA(DeviceContext dc, const PrintDocument* document)
{
    PrinterTarget* printer = PrinterOf(dc);
    // A null document gives 0 before the target is asked.
    return printer && document ? printer->StartDocument(*document) : 0;
}

int32_t StartPage(DeviceContext dc)
{
    PrinterTarget* printer = PrinterOf(dc);
    return printer ? printer->StartPage() : 0;
}

int32_t EndPage(DeviceContext dc)
{
    PrinterTarget* printer = PrinterOf(dc);
    return printer ? printer->EndPage() : 0;
}

int32_t EndDoc(DeviceContext dc)
{
    PrinterTarget* printer = PrinterOf(dc);
    return printer ? printer->EndDocument() : 0;
}

int32_t Escape(DeviceContext dc, int32_t escape, int32_t size, const void* input, void* output)
{
    PrinterTarget* printer = PrinterOf(dc);
    return printer ? printer->Escape(escape, size, input, output) : 0;
}
