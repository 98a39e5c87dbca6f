/*
 * Prints one page on a printer's device context, as PostScript where the driver passes that
 * through and as ordinary drawing otherwise. PrintDocumentWindow gets the context, picks the art
 * with its attributes and hands them to a PageJob, which brackets the page with the calls of a
 * print job. Both ways of making the page go through PrintEach, which keeps progress and
 * cancelling going. Failures raised on the way are caught in PrintPage and travel back as message
 * numbers, shown once the context is deleted.
 */
#include "App/Document/Printing/Printing.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/ModalUpdate.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Printing/PrinterChoice.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "App/Framework/Drawing/LibraryPort.h"
#include "App/IO/Streams/BufferedStreams.h"
#include "App/Render/RenderProgress.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Platform/Gdi/Printing.h"
#include "Resources/StringIds.h"

namespace {

constexpr int kNothingToTell = 0; // in place of a FailureString

// Polls once before the loop too, so that a cancel is noticed even when the list is empty.
// Progress goes up by one for each object, to match the total that PrintPage gives the dialog.
template<class Print>
void PrintEach(const ArtList& art, Print print)
{
    PollRenderCancel();
    for (Art* const object : art) {
        ProgressIncrement();
        PollRenderCancel();
        print(*object);
        userInterface->SpinBusyCursor();
    }
}

// One page on its way to a printer. Its steps answer what the user is still to be told: of a job that does not
// start or end, the platform tells.
class PageJob {
public:
    // Keeps references to the window, the art and the attributes, so these must outlive the job.
    // The context stays the caller's to delete.
    PageJob(ViewWindow& window, DeviceContext printer, const ArtList& art, PaintAttributeTable& attributes)
        : window(window),
          printer(printer),
          art(art),
          attributes(attributes)
    {
    }

    int Run()
    {
        const std::string title = window.GetTitle();
        const PrintDocument document = {.name = title.c_str()};
        // Zero or less is an error from each of StartDocA, StartPage and EndPage. Here it ends the
        // run without a message; from the other two it becomes kFailureCannotWrite.
        if (StartDocA(printer, &document) <= 0)
            return kNothingToTell;

        const int trouble = StartPage(printer) > 0 ? PrintPage() : kFailureCannotWrite;
        if (trouble || isCancelled) // a job that is not ended goes with its context: no half page replaces a file
            return trouble;
        if (EndPage(printer) <= 0)
            return kFailureCannotWrite;
        EndDoc(printer);
        return kNothingToTell;
    }

private:
    int PrintPage()
    {
        const BusyCursorGuard busy;
        const ProgressScope progress(kProgressMessagePrinting, art.Count());
        if (!IsProgressShown())
            return kFailureNoMemory;
        ProgressSetTitleFromString(kProgressTitlePrinting);

        int trouble = kNothingToTell;
        // Two results come out of this: `failure` is what was raised and caught, `trouble` is what
        // DrawPageToDC answered by itself. The PostScript way tells of trouble by raising alone
        // and leaves `trouble` at 0.
        const int failure = FailureTrap::Run([&] {
            if (TakesPostScript())
                WritePostScript();
            else
                trouble = DrawPageToDC(window, PrintableArea(), printer, art, attributes);
        });
        isCancelled = failure == kFailUserCancel || ProgressPollCancelNow(); // the whole page may be one object
        if (failure == kFailNone || isCancelled)
            return trouble;
        return failure == kFailOutOfMemory ? kFailureNoMemory : kFailureCannotWrite;
    }

    bool TakesPostScript() const
    {
        // QUERYESCSUPPORT takes the number of another escape as its input and answers above zero
        // when the driver supports that one.
        const int32_t escape = POSTSCRIPT_PASSTHROUGH;
        return Escape(printer, QUERYESCSUPPORT, sizeof escape, &escape, nullptr) > 0;
    }

    IntRect PrintableArea() const
    {
        return Moved({0, 0, GetDeviceCaps(printer, HORZRES), GetDeviceCaps(printer, VERTRES)},
                     GetDeviceCaps(printer, PHYSICALOFFSETX), GetDeviceCaps(printer, PHYSICALOFFSETY));
    }

    void WritePostScript()
    {
        const std::unique_ptr<std::ostream> stream = OpenPrinterStream(printer);
        if (!stream)
            RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
        PsOutput output;
        SetUpForWindow(output, window, kWritePrint, kPlainFile);
        output.resolutionX = GetDeviceCaps(printer, LOGPIXELSX);
        output.resolutionY = GetDeviceCaps(printer, LOGPIXELSY);
        const Rect2D bounds = ShownBoundsOf(art, attributes);

        const ScopedValue lent(attributes.dictionary, window.GetColorDictionary()); // for the header
        // Locals are destroyed in reverse order, so the attachment ends while `output`, the stream
        // and the lent dictionary are still there. Keep it declared after them.
        const PsOutput::Attachment attachment(output, *stream);
        output.BeginDocument(&art, &attributes, bounds.MinCorner(), bounds.MaxCorner());
        PrintEach(art, [&](const Art& object) { object.WriteLM(output, &attributes); });
        output.EndDocument();
    }

    ViewWindow& window;
    const DeviceContext printer;
    const ArtList& art;
    PaintAttributeTable& attributes;
    bool isCancelled = false;
};

// The page has its y upwards, a device downwards.
Matrix4 PageToDevice(ViewWindow& window, const IntRect& deviceRect)
{
    // Moves to the print origin, scales to device size with y turned over, then moves to the lower
    // left corner of the rectangle. With an origin of 0, a print rectangle of 600 by 800 and a
    // device rectangle from (0, 0) to (2400, 3200), the scales are 4 and -4: (0, 0) lands on (0,
    // 3200) and (600, 800) on (2400, 0).
    const Point2D origin = PrintOrigin(window);
    Matrix4 matrix;
    matrix.Translate(origin.x, origin.y, 0);
    matrix.Scale(static_cast<double>(WidthOf(deviceRect)) / WidthOf(window.printRect),
                 -static_cast<double>(HeightOf(deviceRect)) / HeightOf(window.printRect), 1);
    matrix.Translate(deviceRect.left, deviceRect.bottom, 0);
    return matrix;
}

} // namespace

void PrintDocumentWindow(ViewWindow& window, bool askUser, const WindowArt* art)
{
    if (!window.printSetup)
        return;
    const DeviceContext printer = askUser ? AskForPrinter(window) : window.OpenPrinter(CreateDCA);
    if (!printer)
        return;

    const ArtList noArt;
    PaintAttributeTable noAttributes;
    const ArtList* const list = art ? art->list : window.GetArtList();
    PaintAttributeTable* const attributes = art ? art->attributes : window.GetArtworkAttributes();
    const int trouble = PageJob(window, printer, list ? *list : noArt, attributes ? *attributes : noAttributes).Run();
    // Also discards a job that Run has left unended. The alert comes afterwards, so the context is
    // not held while the user reads it.
    DeleteDC(printer);
    if (trouble != kNothingToTell)
        window.owner->ErrorAlert(kStringsFailures, trouble);
}

int DrawPageToDC(ViewWindow& window, const IntRect& deviceRect, DeviceContext dc, const ArtList& art,
                 PaintAttributeTable& attributes)
{
    LibraryPort port;
    if (!PrinterOf(dc)) // what is drawn on a context without pixels goes nowhere
        port.port = PVXNewBitmapPort(&graphicsMemory, dc);
    if (!port.port)
        return kFailurePrinterUnusable;
    const ModalUpdate update(port);
    // The clip and the background take deviceRect in device units, hence the plain matrix first.
    // The page's own matrix is set after them, for the art.
    port.SetMatrix(Matrix4());
    port.ClipRect(deviceRect);
    PVXSetGray(port.port, kFixedOne);
    port.FillRect(deviceRect);

    port.SetMatrix(PageToDevice(window, deviceRect));
    PrintEach(art, [&](Art& object) {
        DrawMode mode = kDrawPaint;
        object.DrawToPort(port, attributes, mode, nullptr);
    });
    return kNothingToTell;
}

void DocumentWindow::Print(bool askUser, int)
{
    if (const WindowArt art = WindowArt::Of(*this))
        PrintDocumentWindow(*this, askUser, &art);
}
